/*
 * Brings granted awards to the player, either credited at once or shown as awards that fly on the
 * map or inside a window. The static GiveAwards picks the way, and the other methods build an
 * award, add the resources and release it. Release is the step that sets an award going, and three
 * lists keep those not yet done: held for a busy building, waiting for windows to close, and in
 * flight.
 */
#include "city/profile/award_controller.h"

#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/awards/award.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

namespace {

bool CanBePlacedFromHand(const Resource& award) {
  const auto* item = dynamic_cast<const ItemResource*>(&award);
  // Three things must hold: the award is an item with data, that item stands for an entity, and
  // the entity is allowed in the current location.
  const auto entity = item && item->Data() ? item->ToEntityResource() : std::nullopt;
  return entity && entity->IsAllowedInLocation(TheMap().CurrentLocation->Id);
}

// Empty unless it is on the screen.
Ptr<Entity> ShownBuilding(int sceneId, bool ofFriend) {
  // The map shows either one's own city or a friend's, so a building of the other one cannot be on
  // the screen.
  if (TheMap().IsFriend != ofFriend) return {};
  const Ptr<Entity> building = CityOf(ofFriend).Entities.TryGetEntityBySceneId(sceneId);
  return building && building->EntityBehaviour ? building : nullptr;
}

void ReportEarnings(const Resources& awards) {
  using namespace Vestra::AnalyticsController;
  for (const Ptr<Resource>& award : awards) {
    if (award->Type == AwardType::money)
      LogEvent_Currency_CoinEarned(award->Count(), CoinEarnedBy::GiveBuildingAwards, true);
    if (award->Type == AwardType::cash)
      LogEvent_Currency_JewelEarned(award->Count(), true, JewelEarnedBy::GiveBuildingAwards);
  }
}

}  // namespace

// The awards of a building that is still busy with the deed that earned them.
class AwardController::HeldAwards final : public Counted {
 public:
  explicit HeldAwards(Entity& busy) : building(busy) {
    // Either event lets the awards go: the building's view changes its state, or the view is
    // destroyed. Without the second, awards of a building removed while busy would stay held.
    busy.OnDestroyEventView.Add(this, &HeldAwards::ReleaseEntityAwards);
    busy.EntityBehaviour->EntityView->OnViewStateChange.Add(this, &HeldAwards::ReleaseEntityAwards);
  }

  Ref<Entity> building;  // empty once they are released
  std::vector<Ptr<MapAward>> awards;

 private:
  void ReleaseEntityAwards() {
    // Comes first, so that the other event cannot start a second release.
    Untie();
    // Marks this entry as spent; HoldUntilReady erases such entries on its next call.
    building = nullptr;
    // The list is emptied before the first Release, so nothing that a release sets off finds these
    // awards here again.
    for (const auto& award : std::exchange(awards, {})) award->Release();
  }
};

AwardController::AwardController() : FullScreenAwardController(New<Ostrel::FullScreenAwardController>()) {
  Instance = *this;
  TheWindows().OnLastWindowClosed.Add(this, &AwardController::OnLastWindowClosed);
}

void AwardController::GiveAwards(const Resources& awards, ShowAwardType showType,
                                 const ManualDrop& onManualDrop) {
  using enum ShowAwardType;
  // A window that goes with the whole city gives too; the next session begins with its awards.
  if (showType == none || !MapController::Instance) return;
  if (showType == immediately) return TheProfile().AddResources(awards);
  if (showType == window) {
    return RewardWindow::Show(
        RewardWindow::PromotionData(awards, {.Callback = RewardWindow::AddResourcesCallback()}));
  }
  // On an expedition nothing is placed from the hand; the awards fall through and drop like the
  // others.
  if (showType == hand && !TheMap().IsExpedition()) {
    GiveAwardsInHand(awards);
    return;
  }
  // The receiver gets an award that is filled but not released, and has to release it. The ways
  // above return earlier and do not call onManualDrop.
  if (onManualDrop) return onManualDrop(Instance->GiveAwards(awards, /*release=*/false));
  // The handler keeps its own copy of the awards, since the parts may be released long after this
  // call has returned.
  Instance->GiveAwards(
      awards, true, {Instance, [awards] { InTimeTutorialController::PlaceFromWarehouseTutorial(awards); }});
}

bool AwardController::GiveAwardsInHand(const Resources& awards) {
  std::vector<int> chain;
  Resources dropped;
  for (const Ptr<Resource>& award : awards) {
    if (!CanBePlacedFromHand(*award)) {
      dropped.push_back(award);
      continue;
    }
    const int itemId = award->ResourceType().Id.value();
    // The id is repeated once for each piece: item 7 with a count of 3 adds 7, 7, 7. A count below
    // zero adds nothing, where a plain conversion to a size would ask for a huge number.
    chain.insert(chain.end(), std::max(0, award->Count()), itemId);
    // The items enter the inventory before the placing below begins.
    TheInventory().Receive(itemId, award->Count());
  }
  if (!chain.empty()) TheMap().EntityPlaceManager->PlaceEntityFromItemOneByOne(chain);
  Instance->GiveAwards(dropped);
  return !chain.empty();
}

// --- On the map

Ptr<MapAward> AwardController::GiveAwards(const Resources& awards, bool release,
                                          Vestra::Callback<> onAllPartsReleased) {
  const auto award = New<MapAward>();
  award->Add(awards);
  // With release false the callback is not used, and the caller must release the returned award.
  if (release) award->Release(std::move(onAllPartsReleased));
  return award;
}

void AwardController::GiveAwards(const Resources& awards, Vector3 position) {
  const auto award = New<MapAward>(position);
  award->Add(awards);
  award->Release();
}

Ptr<MapAward> AwardController::GiveSingleAward(Ptr<Resource> resource, std::optional<Vector3> position) {
  const auto award = position ? New<MapAward>(*position) : New<MapAward>();
  award->AddSingle(std::move(resource));
  award->Release();
  return award;
}

Ptr<MapAward> AwardController::GiveStickerAward(int stickerId) {
  const auto award = New<MapAward>();
  award->AddSticker(stickerId);
  award->Release();
  return award;
}

Ptr<MapAward> AwardController::GiveFakeAwards(const Resources& awards, Vestra::Callback<> onFirstPartReleased,
                                              bool release) {
  if (!onFirstPartReleased) return {};
  const Ptr<MapAward> award = GiveAwards(awards, /*release=*/false);
  if (release) award->FakeRelease(std::move(onFirstPartReleased));
  return award;
}

void AwardController::GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend) {
  const Ptr<Entity> building = ShownBuilding(sceneId, ofFriend);
  // Nothing to fly from, so the awards are credited directly.
  if (!building) return TheProfile().AddResources(awards);
  const auto award = New<MapAward>(*building);
  award->Add(awards);
  // A building still preparing keeps its award back until its view changes; otherwise the award
  // flies right away.
  if (building->IsIn(EntityStateType::Preparing)) {
    HoldUntilReady(*building, *award);
  } else {
    award->Release();
  }
  ReportEarnings(awards);
}

void GiveBuildingAwards(const Resources& awards, int sceneId, bool ofFriend) {
  if (!awards.empty()) AwardController::Instance->GiveBuildingAwards(awards, sceneId, ofFriend);
}

void AwardController::HoldUntilReady(Entity& building, MapAward& award) {
  // Sweeps before the search, because erasing afterwards would invalidate the iterator found.
  std::erase_if(entitiesAwards, [](const auto& held) { return !held->building; });
  auto held =
      std::ranges::find_if(entitiesAwards, [&](const auto& one) { return one->building == &building; });
  // One entry serves each building: a second award for the same busy building joins the first and
  // goes with it. The insert returns the place of the new entry, so held is valid either way.
  if (held == entitiesAwards.end()) held = entitiesAwards.insert(held, New<HeldAwards>(building));
  (*held)->awards.emplace_back(award);
}

// --- Inside a window

void AwardController::GiveAwards(const Resources& awards, BaseWindow& window, std::optional<Vector3> position,
                                 Ptr<AwardRoute> route) {
  const auto award = New<WindowAward>(window, position, std::move(route));
  award->Add(awards);
  award->Release();
}

void AwardController::GiveSingleAwards(const Resources& awards, BaseWindow& window,
                                       std::optional<Vector3> position, Ptr<AwardRoute> route) {
  // All resources share one award and one release, though each is added as a single piece.
  const auto award = New<WindowAward>(window, position, std::move(route));
  for (const Ptr<Resource>& resource : awards) award->AddSingle(resource);
  award->Release();
}

// --- Those that wait, and those that fly

void AwardController::AddWaitingAward(MapAward& award) {
  // An award without parts has nothing to show, and one that already waits is not queued twice.
  if (award.HaveParts()) Vestra::AddIfNotContained(waitingAwards, Ptr(award));
}

// Each begins when the one before it is on its way.
void AwardController::OnLastWindowClosed() {
  if (waitingAwards.empty()) return;
  // A Ptr of its own, since the erase below drops the one in the list.
  const Ptr<MapAward> oldest = waitingAwards.front();
  // Taken out before the release, whose callback comes back to this method and must find the next
  // award at the front. With A, B and C waiting, the closing window releases A, then A's callback
  // releases B, and B's releases C.
  waitingAwards.erase(waitingAwards.begin());
  oldest->Release({this, &AwardController::OnLastWindowClosed});
}

bool AwardController::IsAnyOnItsWay() const {
  // The flights are asked one by one, because finished ones may remain in the list until
  // KeepInFlight clears them.
  return !waitingAwards.empty() ||
         !std::ranges::all_of(flyingAwards, [](const auto& flown) { return flown->IsComplete(); });
}

// Sums over all three lists, so pieces held for a busy building count as well, though
// IsAnyOnItsWay does not look at those.
int AwardController::CountOnItsWay(int itemId) const {
  int count = 0;
  for (const auto& award : waitingAwards) count += award->CountNotYetHis(itemId);
  for (const auto& award : flyingAwards) count += award->CountNotYetHis(itemId);
  for (const auto& held : entitiesAwards) {
    for (const auto& award : held->awards) count += award->CountNotYetHis(itemId);
  }
  return count;
}

void AwardController::KeepInFlight(Award& award) {
  // Finished flights are dropped when a new one joins, so the list does not pile up over a long
  // session.
  std::erase_if(flyingAwards, [](const auto& flown) { return flown->IsComplete(); });
  flyingAwards.emplace_back(award);
}

}  // namespace Ostrel
