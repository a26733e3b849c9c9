/*
 * Leads the player from a promotion's window to the places and quests that belong to it. A
 * LocationTravelWidget finds its place in the quest chain, follows the lock state of that place,
 * and on a tap closes its owner before it travels, opens a quest or shows what unlocks the place.
 * The tutorial step looks up such a widget by its place and points at the button that fits the
 * state. Another widget links one promotion's window to that of a second, and the window class
 * reports opening and closing to the analytics when travel locations are set.
 */
#include "city/offer_windows/chains/travel_widgets.h"

#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/states/production_queue_state.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/windows/loading/loader_manager.h"
#include "core/time/step_timing.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

// Both arguments are taken by value, so the coroutine holds its own copies while it waits for the
// location to load.
Task<> TravelForQuests(Ptr<QuestChainPromotion> chain, std::string location) {
  co_await TheLoader().LoadLocationAsync(location, false)->Returned();
  // Checked only after loading, since the quests may have been started or the promotion may have
  // ended in the meantime.
  if (!chain->QuestsStarted && chain->IsActive()) chain->EnableQuests();
}

}  // namespace

DESCRIBE(ComponentPromoWindow) { BASE(BaseWindow); }

void ComponentPromoWindow::Init(const Ptr<Promotion>& promotion) {
  promotion->StartIfShown();
  ComponentWindow::Init(promotion);
  promotion->OnStatusChanged.Add(this, [this, shown = Ref(promotion)] {
    if (shown->HasEnded()) Close();
  });
  if (IsTracked()) Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Opened);
}

void ComponentPromoWindow::OnClose() {
  // The same test as in Init, so that a tracked opening is matched by a tracked closing.
  if (IsTracked()) Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Closed);
}

// --- Travelling

DESCRIBE(LocationTravelWidget) {
  BASE(Component);
  FIELDS(location, lockedLayout, travelLayout, profitsMark, currentLocationMark, travelLayoutButton,
         lockedLayoutButton, chestsCount);
}

void LocationTravelWidget::Init(IOwner& owner) {
  owner_ = owner;
  chain_ = ThePromotions().GetPromotion<QuestChainPromotion>(owner.GetModel<QuestChainPromotion>().Id);
  const std::vector<std::string>& places = chain_->TravelLocations;
  // A location set on the widget wins over the chain's first place. It must still be one of the
  // chain's places, and a chain without places fails the check below whatever the widget says.
  targetLocation = location.value_or(places.empty() ? "" : places.front());
  if (std::ranges::count(places, targetLocation) == 0) {
    Raise("PromoTravelButton: Init: location specified in ui ({}) does not exist in config [{}]",
          location.value_or(""), Joined(places, ", "));
  }
  model = TheProfile().LocationsController->GetLocationModel(targetLocation);
  model->OnStateChanged.Add(this, &LocationTravelWidget::UpdateState);
  // The event only reports later changes, so the present state is applied by hand.
  UpdateState(model->State());
  currentLocationMark->SetActive(TheMap().CurrentLocation->Id == targetLocation);
  travelLayoutButton->OnClick.Add(this, &LocationTravelWidget::Travel);
  lockedLayoutButton->OnClick.Add(this, &LocationTravelWidget::ShowHowToUnlock);
}

// A state that is neither Locked nor CanBeVisited keeps the locked layout, yet its profits mark
// and chest count are still brought up to date.
void LocationTravelWidget::UpdateState(LocationState state) {
  lockedLayout->SetActive(state != LocationState::CanBeVisited);
  travelLayout->SetActive(state == LocationState::CanBeVisited);
  profitsMark->SetActive(state != LocationState::Locked && CheckHaveProfits());
  if (state == LocationState::Locked) return;
  chestsCount->SetText(
      ChestsCountText(GetFoundChestsCount(), static_cast<int>(model->Data->ChestEditorIds.size())));
}

// For 3 of 5 only the 3 is coloured and "/5" keeps the label's own colour. For 5 of 5 the whole
// text takes the second colour, and so it does for 0 of 0.
std::string LocationTravelWidget::ChestsCountText(int count, int total) {
  if (count < total) return Format("<color={}> {}</color>/{}", "#FFFF00", count, total);
  return Format("<color={}> {}/{}</color>", "#BAE622", count, count);
}

int LocationTravelWidget::GetFoundChestsCount() const {
  // The count below takes an absent chest for a found one, so a place without entities would look
  // fully searched if he had never been there.
  if (!MapController::Instance->IsTraveledToLocation(targetLocation)) return 0;
  const Vestra::SimpleLogProfiler profiler("get-chests-" + targetLocation);
  const std::vector<int>& chests = model->Data->ChestEditorIds;
  // Starts from all chests and takes off those that still stand in the city: 5 ids with 2 entities
  // left make 3 found. This relies on each id belonging to at most one entity of the place.
  int found = static_cast<int>(chests.size());
  for (const auto& entity : OwnCity().Entities)
    found -= entity->Location == targetLocation && std::ranges::count(chests, entity->EditorId) > 0;
  return found;
}

bool LocationTravelWidget::CheckHaveProfits() const {
  for (const Ptr<Entity>& entity : OwnCity().Entities) {
    if (entity->Location != targetLocation) continue;
    // An entity in another state gives a null queue, hence the check before asking for completed
    // production. One entity with loot or finished goods is enough.
    const auto* queue = entity->StateAs<ProductionQueueState>();
    if (entity->IsIn(EntityStateType::Loot) || (queue && queue->IsAnyComplete())) return true;
  }
  return false;
}

void LocationTravelWidget::Travel() {
  if (model->State() != LocationState::CanBeVisited) {
    Raise(
        "LocationTravelWidget: travelLayoutButton: travel called on location which is not available to "
        "travel: {}",
        ToText(model->State()));
  }
  owner_->CloseOwner();
  if (TheMap().CurrentLocation->Id != targetLocation) {
    // The task belongs to the MapController and not to this widget, whose window has just been
    // told to close.
    TravelForQuests(chain_, targetLocation).OwnedBy(MapController::Instance);
    return;
  }
  // He may have come by another way.
  if (!chain_->QuestsStarted && chain_->IsActive()) chain_->EnableQuests();
  // Already at the place, so only the first quest that is active or can be activated opens. If
  // there is none, closing the window was all.
  for (const int id : chain_->QuestIds()) {
    if (TheQuests().IsQuestActiveOrCanActivateQuestHolder(id)) return QuestsWindow::OpenWindow(id);
  }
}

void LocationTravelWidget::ShowHowToUnlock() {
  if (model->State() == LocationState::CanBeVisited) {
    Raise("LocationTravelWidget: lockedLayoutButton: show how to unlock called when nothing locks. State: {}",
          ToText(model->State()));
  }
  owner_->CloseOwner();
  QuestsWindow::ShowAnyActiveQuest(model->LockingQuests, false);
}

void LocationTravelWidget::Step::OnStartWindowStep() {
  const auto widgets = window->Object().FindAllBelow<LocationTravelWidget>();
  // Serves both as the key of the search and as the text of each widget in the error message. The
  // place is only known after the widget's Init, so that has to come before this step.
  const auto placeOf = [](const auto& widget) { return widget->targetLocation; };
  const auto found = std::ranges::find(widgets, targetLocation, placeOf);
  if (found == widgets.end()) {
    return AssertAndEnd(
        Format("PromoTravelButton.Step: OnStartWindowStep: requested location={} not found in ui [{}]",
               targetLocation, Joined(widgets, ", ", placeOf)));
  }
  LocationTravelWidget& widget = **found;
  // The same condition by which UpdateState picks the layout, so the step points at the button
  // that is on view.
  const bool isOpen = widget.model->State() == LocationState::CanBeVisited;
  Button& button = isOpen ? *widget.travelLayoutButton : *widget.lockedLayoutButton;
  button.OnClick.Add(this, isOpen ? &Step::Finish : &Step::EndCurrentTutorial);
  UnlockChildren({widget.Object()});
  CreateHole().SetTo(button, {.side = 90, .canPass = CanPass});
}

// --- Linking

DESCRIBE(OpenLinkedPromoWindow) { BASE(Component); }

void OpenLinkedPromoWindow::Init(IOwner& owner) {
  const auto& promotion = owner.GetModel<Promotion>();
  if (promotion.LinkedPromo.empty())
    Raise("OpenLinkedPromoWindow: Start: missing linkedPromo in config of promo: {}", promotion.ToString());
  // The prefix is copied into the handler, which looks up the promotion only on the tap.
  Object().Find<Button>()->OnClick.Add(this, [window = Ref(owner), promoToOpen = promotion.LinkedPromo] {
    const Ptr<Promotion> linked = ThePromotions().GetPromotionByPrefabsPrefix(promoToOpen);
    // Checked before the owner closes, so a prefix that matches nothing is reported while the
    // window is still open.
    if (!linked) Raise("There is no promotion with the prefix {}", promoToOpen);
    window->CloseOwner();
    linked->ShowWindow();
  });
}

}  // namespace Ostrel
