/*
 * Builds the steps that bring the player to another location, and answers what tutorials ask about
 * the city and its config. AddTravelStepsIfNeeded compares the goal with the location on show,
 * picks one of three routes by whether the goal or the present place is an expedition, and closes
 * the route with a wait for loading. Those steps are appended to the caller's list and act only
 * when played, while the questions read the state at the moment of the call. The tests for what an
 * entity produces go through GetProductionByResource, and the remaining functions act at once on
 * windows, the HUD or the open tooltip.
 */
#include "city/tutorials/tutorial_library_helper.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/ground/locations_db.h"
#include "city/entities/entity.h"
#include "city/feature_windows/locations/map_window.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/feature_windows/tutorial/tutorial_windows.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/quest_hud.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/move_tooltips.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/chains/travel_widgets.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"

namespace Ostrel::TutorialLibraryHelper {

using namespace platform;

namespace {

void AddWayOverMap(TutorialSteps& steps, const std::string& location) {
  // This step ends when a window opens, not on the tap itself, so the next one finds the map
  // window there to point into.
  steps.push_back(
      New<HudTutorialStep>(HudPath::Map, HudStepOptions{.endCallbackType = EndCallbackType::onWindowOpen}));
  BaseTutorial::AddStepWithAssist(steps, New<MapWindow::Step>(true, std::vector{location}),
                                  TutorialAssistData::PointerOnly(HoleType::Arrow));
}

void AddWayToExpedition(TutorialSteps& steps, const std::string& location) {
  // Only a promotion that is active now and names the location among its travel targets can serve
  // as the way in.
  const Ptr<Promotion> host = ThePromotions().Find([&](const Promotion& one) {
    return one.IsActive() && std::ranges::count(one.TravelLocations, location) > 0;
  });
  // One that no promotion leads to lies on the map with the other places.
  if (!host) return AddWayOverMap(steps, location);
  // The promotion is captured by pointer so that it is still there when the step is played. Its
  // window has to be asked for before the travel widget step, which works inside it.
  steps.push_back(New<TStepDelayed>([host] { host->ShowWindow(); }));
  steps.push_back(New<LocationTravelWidget::Step>(host->WindowPrefabPath(), location));
}

void AddWayFromExpedition(TutorialSteps& steps, const std::string& location) {
  // The home button leads to the default location alone. Any other goal is loaded directly, with
  // nothing for the player to tap.
  if (location == LocationData::def)
    return steps.push_back(New<HudTutorialStep>(HudPath::HomeFromExpedition));
  // The name is captured by value, since the step runs after this function has returned and a
  // reference could dangle.
  steps.push_back(New<TStepDelayed>([location] { TheLoader().LoadLocationAsync(location); }));
}

void SetQuestButton(bool isShown) {
  // Without a HUD the request is dropped and not remembered for later.
  if (auto* hud = OwnHud()) hud->QuestButton->Object().SetActive(isShown);
}

}  // namespace

void Track(TrackCode key) {
  TheEvents().TutorStepEnd(key);
  CityServer().Track(key);
}

void OpenShopCategory(ShopPage pageType) {
  TheWindows().OpenWindowOnTop(ShopWindow::PREFAB_PATH, pageType, true);
}

// When it returns false onFinished is not called either, so the caller has to go on by itself.
bool AddTravelStepsIfNeeded(TutorialSteps& steps, std::string_view location, Vestra::Callback<> onFinished) {
  if (location == TheMap().CurrentLocation->Id) return false;
  // The location must be known to the database, as the result is used without a test.
  const Ptr<LocationData> goal = TheDataBase().GetLocationData(location);
  // The goal is tested before the present place. From one expedition to another the way therefore
  // leads through a promotion or the map, not through the home button.
  if (goal->IsExpedition)
    AddWayToExpedition(steps, goal->Id);
  else if (TheMap().IsExpedition())
    AddWayFromExpedition(steps, goal->Id);
  else
    AddWayOverMap(steps, goal->Id);
  steps.push_back(New<WaitLocationLoadStep>(false, false, std::move(onFinished)));
  return true;
}

bool AddTravelStepsIfNeeded(TutorialSteps& steps, const Entity& entity, Vestra::Callback<> onFinished) {
  return AddTravelStepsIfNeeded(steps, entity.Location, std::move(onFinished));
}

bool IsOpenToWork(std::string_view location) {
  const LocationLockModel& place = TheProfile().LocationsController->GetLocationModel(location);
  return !place.Data->IsExpedition && !place.LockObject();
}

// The result may be a view into the id of the current location, so copy it if it has to outlast a
// change of location.
std::string_view NearestWorkplace() {
  const std::string& shown = TheMap().CurrentLocation->Id;
  return IsOpenToWork(shown) ? std::string_view(shown) : LocationData::def;
}

const Productions* ProduceProductions(const EntityData& entityData) {
  return entityData.BuildingData ? &entityData.BuildingData->Productions : nullptr;
}

Ptr<Production> GetProductionByResource(const EntityData& entityData, const ResourceType& resource) {
  const Productions* productions = ProduceProductions(entityData);
  if (!productions) return {};
  for (const auto& [id, production] : *productions) {
    for (const Loot& loot : production->Outcoming) {
      const ResourceType yielded = loot.Resource->ResourceType();
      // Without an id the type alone decides: a search for any item accepts item 5. With id 7 only
      // item 7 matches, and a yield without an id does not.
      if (yielded.Type == resource.Type && (!resource.Id || yielded.Id == resource.Id)) return production;
    }
  }
  return {};
}

bool ProducesItem(const EntityData& entityData, AwardType type) {
  return GetProductionByResource(entityData, ResourceType(type)) != nullptr;
}

bool ProducesItem(const EntityData& entityData, int itemId) {
  return GetProductionByResource(entityData, ItemResourceType(itemId)) != nullptr;
}

bool CostsOnlyMoney(const EntityData& entityData) {
  if (!entityData.ShopData || !entityData.ShopData->Price) return false;
  const Resources& price = *entityData.ShopData->Price;
  // The size is tested first, which also keeps front() off an empty price. 100 money passes; 100
  // money and one item makes two entries and fails.
  return price.size() == 1 && price.front()->Type == AwardType::money;
}

bool VisibleInShop(const EntityData& entityData) {
  return entityData.ShopData && entityData.ShopData->ShopView != ShopView::hidden;
}

bool IsWithinReach(const Entity& entity) {
  // Where the map has no zone manager everything is within reach, and the test for zones is not
  // made.
  return !TheMap().ZoneManager || ZoneInputManager::CanClickOnMapObject(entity, *TheMap().ZoneManager);
}

bool IsOnShow(const Promotion& promotion) {
  return promotion.Status() == PromotionStatus::showed || promotion.Status() == PromotionStatus::started;
}

void QueueWindowOf(Promotion& promotion) {
  if (!TheWindows().IsWindowInQueueOrOpen(promotion.WindowPrefabPath())) promotion.ShowWindow();
}

void StartFirstStep() {
  // Nothing here brings the button back; that is left to a call of ShowQuestButton.
  HideQuestButton();
  TheWindows().OpenWindowOnTop(TutorialInfoWindow::PATH_PREFAB,
                               TutorialInfoData{{"#INITIAL_PLOT_GUIDANCE", "#INITIAL_PLOT_GUIDANCE_2",
                                                 "#INITIAL_PLOT_GUIDANCE_4", "#INITIAL_PLOT_GUIDANCE_5"},
                                                "#MOBILE_DIALOG_TUTORIAL_4_HEADER"});
}

void HideQuestButton() { SetQuestButton(false); }
void ShowQuestButton() { SetQuestButton(true); }

void HideSideArrows() {
  const Ref<ActionTooltip> open = TheActionTooltips().Tooltip();
  // The cast gives null for a tooltip of another kind as well as for none, so both cases do
  // nothing.
  if (auto* moving = dynamic_cast<MapActionTooltip*>(open.Get())) moving->HideSideArrows();
}

}  // namespace Ostrel::TutorialLibraryHelper
