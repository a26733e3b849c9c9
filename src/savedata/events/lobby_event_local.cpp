/*
 * Keeps a record for each lobby event, with its points, shop, rewards, booster and pass.
 * LobbyEventLocal finds the record by the event's key and passes the call on to it; many of its
 * methods make the record when it is missing, while those that use GetLobbyEventData answer with a
 * default instead. Optional members tell apart what an event doesn't have from what is merely
 * empty, and Begin fills those of the pass only for events of that type. Changes to shop entries
 * are written back to the map as a whole, and points are changed through a shared property.
 */
#include "savedata/events/lobby_event_local.h"

#include "core/collections/sequences.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "platform/object/described.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

DESCRIBE(LobbyEventShopData) { FIELDS(PurchaseCount, LatestPurchaseTime, LatestResetTime); }
DESCRIBE(LobbyEventShopGroup) { FIELDS(GroupKey, OpenTime, EndTime, OpenType); }
DESCRIBE(LobbyEventData) {
  // Begin needs the key to look up the event's type, so the key is read ahead of the other
  // members. What Begin sets are starting values, which the members read after it replace; a save
  // that lacks them keeps these.
  FIELD(EventKey).ReadFirst();
  FIELDS(EventStartTime, EventPoint, PassDialogue, FlowerCount, BoosterOnOff, BoosterCount, BoosterStartTime);
  FIELDS(MultipleEndTime, EventEndTime, LobbyEventShopDatas, GetReward, GetRewardGroup, ShopGroups, IsVip);
  FIELDS(GetRewardStep, GetRewardStepVip, LastTicketEnd, HadTicket, Exchanged, PaidFor, Left);
  AFTER_FIRST(Begin);
}
DESCRIBE(LobbyEventLocal) { FIELDS(HasSeenHalloweenNotice, LobbyEventDatas); }

bool LobbyEventShopGroup::AfterOpen() const { return OpenTime <= GetGameTime(); }
// The end is exclusive: a group that ends at 12:00 is no longer on at 12:00.
bool LobbyEventShopGroup::IsProgress() const { return AfterOpen() && GetGameTime() < EndTime; }

// --- One event

LobbyEventData::LobbyEventData(std::string eventKey) : EventKey(std::move(eventKey)) { Begin(); }

void LobbyEventData::Begin() {
  EventStartTime = GetGameTime();
  // Other events keep these three members without a value, and GetObservablePassReceived takes
  // that as a sign that there is no pass.
  if (!IsSeasonPassType()) return;
  IsVip.Set(false);
  GetRewardStep.emplace();
  GetRewardStepVip.emplace();
}

bool LobbyEventData::IsSeasonPassType() const {
  const auto event = GDEDataManager::Get<GDELobbyEventData>(EventKey);
  // An event that is not in the tables counts as one without a pass.
  return event && event->EventType == LobbyEventType::EventPass;
}

void LobbyEventData::AddPurchaseCount(const std::string& shopKey) {
  const LobbyEventShopData* known = LobbyEventShopDatas.Find(shopKey);
  // Find gives only a view that can't be changed, so a copy is altered and put back with Set. The
  // first purchase starts from an empty entry.
  LobbyEventShopData data = known ? *known : LobbyEventShopData();
  ++data.PurchaseCount;
  data.LatestPurchaseTime = GetGameTime();
  LobbyEventShopDatas.Set(shopKey, data);
}

// The daily reset takes place here, on reading, which is why this method is not const. Someone who
// needs today's count must come through here: IsPurchased and the lists of lobby objects see the
// stored count as it is.
int LobbyEventData::GetPurchaseCount(const std::string& shopKey) {
  constexpr int everyDay = 1;
  const LobbyEventShopData* known = LobbyEventShopDatas.Find(shopKey);
  LobbyEventShopData data = known ? *known : LobbyEventShopData();
  const auto entry = GDEDataManager::Get<GDELobbyEventShopData>(shopKey);
  // Dates are compared, not spans of 24 hours. A reset on Monday at 23:00 is followed by the next
  // one on Tuesday at 0:00, an hour later.
  const bool isNewDay = data.LatestResetTime.Date() < GetGameTime().Date();
  const bool isReset = entry && entry->ResetType == everyDay && isNewDay;
  if (isReset) {
    data.PurchaseCount = 0;
    data.LatestResetTime = GetGameTime();
  }
  // Written only after a reset or for a new key, so that reading an unchanged count causes no
  // change in the map.
  if (isReset || !known) LobbyEventShopDatas.Set(shopKey, data);
  return data.PurchaseCount;
}

DateTime LobbyEventData::GetLatestResetTime(const std::string& shopKey) {
  // Makes the entry first, so that Find on the next line can't come back empty.
  if (!LobbyEventShopDatas.Contains(shopKey)) LobbyEventShopDatas.Set(shopKey, {});
  return LobbyEventShopDatas.Find(shopKey)->LatestResetTime;
}

bool LobbyEventData::IsPurchased(std::string_view shopKey) const {
  const LobbyEventShopData* data = LobbyEventShopDatas.Find(shopKey);
  return data && data->PurchaseCount > 0;
}

std::vector<std::string> LobbyEventData::GetLobbyObjectShopDatas() const {
  std::vector<std::string> keys;
  for (const auto& [key, data] : LobbyEventShopDatas) {
    const auto entry = GDEDataManager::Get<GDELobbyEventShopData>(key);
    // Entries whose row has gone from the tables are left out, which the other overload relies on.
    if (data.PurchaseCount > 0 && entry && entry->LobbyObject) keys.push_back(key);
  }
  return keys;
}

std::vector<std::string> LobbyEventData::GetLobbyObjectShopDatas(std::string_view eventKey,
                                                                 std::string_view groupKey) const {
  auto keys = GetLobbyObjectShopDatas();
  std::erase_if(keys, [&](const std::string& key) {
    const auto entry = GDEDataManager::Get<GDELobbyEventShopData>(key);
    // No test for a missing row is needed, since the keys come from the overload above, which lets
    // through only those with one.
    return entry->LobbyEvent != eventKey || entry->GroupKey != groupKey;
  });
  return keys;
}

bool LobbyEventData::IsGetReward(int level) const { return GetReward && Contains(*GetReward, level); }

void LobbyEventData::AddGetReward(int level) {
  // The list comes into being with the first reward; until then IsGetReward answers no.
  if (!GetReward) GetReward.emplace();
  AddIfNotContained(*GetReward, level);
}

bool LobbyEventData::IsGetReward(const std::string& groupKey, int level) const {
  if (!GetRewardGroup) return false;
  const auto levels = GetRewardGroup->find(groupKey);
  return levels != GetRewardGroup->end() && Contains(levels->second, level);
}

void LobbyEventData::AddGetReward(const std::string& groupKey, int level) {
  if (!GetRewardGroup) GetRewardGroup.emplace();
  // Each group has levels of its own, so level 3 of one group leaves level 3 of another open. A
  // group without a list gets one here.
  AddIfNotContained((*GetRewardGroup)[groupKey], level);
}

// Tells whether the reward is still to be had, not whether the player has reached the step: that
// is for the caller to check against GetRewardPassStep. The VIP row also needs IsVip, and no value
// there counts as no.
bool LobbyEventData::CanGetRewardStep(int step, bool isVip) const {
  if (isVip && !IsVip.Get().value_or(false)) return false;
  const auto& taken = isVip ? GetRewardStepVip : GetRewardStep;
  return !taken || !taken->Contains(step);
}

// True means that the step has just been marked as taken. A second call for the same step and row
// gives false, so a caller that hands out the reward only on true does so once.
bool LobbyEventData::AddGetRewardStep(int step, bool isVip) {
  if (!CanGetRewardStep(step, isVip)) return false;
  auto& taken = isVip ? GetRewardStepVip : GetRewardStep;
  if (!taken) taken.emplace();
  taken->Add(step);
  return true;
}

namespace {

// Who has spent more points than he had stands at the beginning.
int PassStepOf(const std::string& eventKey, int points) {
  // The result is used without a test, so the event must have steps in the tables. For a pass
  // whose step 1 needs 10 points, 10 gives step 1, and -5 is raised to 0 and gives step 0.
  return LobbyEventPassStepData::GetDataByExp(eventKey, std::max(points, 0))->Step;
}

}  // namespace

int LobbyEventData::GetRewardPassStep() const { return PassStepOf(EventKey, EventPoint.Get()); }

ReadOnlyRxProperty<int> LobbyEventData::GetCurrentRewardStep() const {
  // Begins with the present step and then follows the points. The function holds a copy of the key
  // and not this record, so it doesn't depend on how long the record lives.
  return {GetRewardPassStep(),
          EventPoint.Changes().Map([key = EventKey](int points) { return PassStepOf(key, points); })};
}

// An empty end time means that none is set, and such an event doesn't end by this test. Without it
// the empty time would count as long past.
bool LobbyEventData::IsEventEnd() const { return EventEndTime != DateTime() && GetGameTime() > EventEndTime; }

void LobbyEventData::TakeBackExchanged() {
  if (Exchanged == 0) return;
  // Must come before the next line, which sets Exchanged to 0. With 5 points, 30 exchanged and 20
  // in PaidFor, the result is 35 points, nothing exchanged and 30 in PaidFor.
  PaidFor = std::max(PaidFor, Exchanged);
  EventPoint.Set(EventPoint.Get() + std::exchange(Exchanged, 0));
}

// --- All events

Record<LobbyEventData> LobbyEventLocal::TryAddLobbyEventData(const std::string& eventKey) {
  // A known event is returned as it is, so calling this again loses nothing.
  if (const auto* event = LobbyEventDatas.Find(eventKey)) return *event;
  const Record event(New<LobbyEventData>(eventKey));
  LobbyEventDatas.Set(eventKey, event);
  return event;
}

// Puts a new record in the place of the event's present one. Bought lobby objects and the rewards
// taken for them go along; points, booster and pass are those that next brings. If there was no
// record, an empty one is made first and nothing is carried over.
void LobbyEventLocal::GoOnWith(Record<LobbyEventData> next) {
  const Record last = TryAddLobbyEventData(next->EventKey);
  for (const std::string& key : last->GetLobbyObjectShopDatas())
    next->LobbyEventShopDatas.Set(key, *last->LobbyEventShopDatas.Find(key));
  next->GetReward = last->GetReward;  // for so many of them
  next->GetRewardGroup = last->GetRewardGroup;
  // Comes last, when next is complete, so that whoever follows the map doesn't meet a record
  // without the objects.
  LobbyEventDatas.Set(next->EventKey, next);
}

ObscuredIntReactiveProperty LobbyEventLocal::GetEventPoint(const std::string& eventKey) {
  // Share hands out a property on the same value, not a copy of the number. That is why
  // AddEventPoint can set its local variable and the record, with those who listen to it, gets the
  // change.
  return TryAddLobbyEventData(eventKey)->EventPoint.Share();
}
bool LobbyEventLocal::HasEventPoint(const std::string& eventKey, int point) {
  return GetEventPoint(eventKey).Get() >= point;
}
void LobbyEventLocal::AddEventPoint(const std::string& eventKey, int point) {
  auto points = GetEventPoint(eventKey);
  points.Set(points.Get() + point);
}

void LobbyEventLocal::PurchaseItem(const std::string& eventKey, const std::string& shopKey) {
  TryAddLobbyEventData(eventKey)->AddPurchaseCount(shopKey);
  const auto entry = GDEDataManager::Get<GDELobbyEventShopData>(shopKey);
  // The purchase is noted in any case. The object is placed only if there is a controller for it
  // at the moment.
  if (entry && entry->LobbyObject && LobbyObjectController::Instance) {
    LobbyObjectController::Instance->AddLobbyObject(entry->LobbyObject->Key);
  }
}

int LobbyEventLocal::GetPurchaseCount(std::string_view eventKey, const std::string& shopKey) const {
  const auto event = GetLobbyEventData(eventKey);
  // Although this method is const, the call may reset the day's count in the record. An unknown
  // event gives 0 and is not created.
  return event ? event->GetPurchaseCount(shopKey) : 0;
}

bool LobbyEventLocal::GetBooster(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event && event->BoosterOnOff;
}

std::optional<std::string> LobbyEventLocal::GetOnBoosterEvent() const {
  // If several boosters are on, the first in the order of the map is returned.
  for (const auto& [key, event] : LobbyEventDatas) {
    if (event->BoosterOnOff) return key;
  }
  return {};
}

void LobbyEventLocal::SetBoosterOnOff(const std::string& eventKey, bool onOff) {
  // Switches only the flag; the count and the start time belong to AddBoosterCount.
  TryAddLobbyEventData(eventKey)->BoosterOnOff = onOff;
}

int LobbyEventLocal::GetBoosterCount(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event ? event->BoosterCount : 0;
}

void LobbyEventLocal::AddBoosterCount(const std::string& eventKey) {
  const auto event = TryAddLobbyEventData(eventKey);
  ++event->BoosterCount;
  event->BoosterStartTime = GetGameTime();
  event->BoosterOnOff = true;
}

void LobbyEventLocal::SetBoosterStartTime(const std::string& eventKey) {
  TryAddLobbyEventData(eventKey)->BoosterStartTime = GetGameTime();
}

DateTime LobbyEventLocal::GetBoosterStartTime(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  // For an unknown event the answer is now and not an empty time, so the time since the start
  // comes out as about zero.
  return event ? event->BoosterStartTime : GetGameTime();
}

int LobbyEventLocal::GetFlowerCount(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event ? event->FlowerCount : 0;
}

void LobbyEventLocal::SetFlowerCount(const std::string& eventKey, int count) {
  TryAddLobbyEventData(eventKey)->FlowerCount = count;
}

void LobbyEventLocal::SetMultipleEndTime(const std::string& eventKey, DateTime date) {
  TryAddLobbyEventData(eventKey)->MultipleEndTime = date;
}

DateTime LobbyEventLocal::GetMultipleEndTime(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event ? event->MultipleEndTime : DateTime();
}

// --- The groups of the event's shop

void LobbyEventLocal::SetShopProgresses(const std::string& eventKey, Record<LobbyEventShopGroup> group) {
  auto& groups = TryAddLobbyEventData(eventKey)->ShopGroups;
  // The container is made with the first group. A group with a known key replaces the former one,
  // together with its OpenType.
  if (!groups) groups.emplace();
  (*groups)[group->GroupKey] = group;
}

std::optional<LobbyEventLocal::ShopGroups> LobbyEventLocal::GetShopGroups(std::string_view eventKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event ? event->ShopGroups : std::nullopt;
}

std::vector<std::string> LobbyEventLocal::GetShopGroupKeys(std::string_view eventKey) const {
  std::vector<std::string> keys;
  const auto groups = GetShopGroups(eventKey);
  for (const auto& [key, group] : groups.value_or(ShopGroups())) keys.push_back(key);
  return keys;
}

std::optional<std::string> LobbyEventLocal::GetNextShopGroupKey(std::string_view eventKey,
                                                                std::string_view groupKey) const {
  const auto keys = GetShopGroupKeys(eventKey);
  const auto found = std::ranges::find(keys, groupKey);
  // With the groups A and B, A gives index 1 and so B, while B gives index 2, which is past the
  // end and means none. A key that isn't found gives index 0, the first group.
  const std::size_t next = found == keys.end() ? 0 : found - keys.begin() + 1;
  return next < keys.size() ? std::optional(keys[next]) : std::nullopt;
}

Ref<LobbyEventShopGroup> LobbyEventLocal::GetShopGroupData(std::string_view eventKey,
                                                           std::string_view groupKey) const {
  const auto event = GetLobbyEventData(eventKey);
  return event && event->ShopGroups ? Find(*event->ShopGroups, groupKey) : nullptr;
}

bool LobbyEventLocal::IsShopGroupOpened(std::string_view eventKey, std::string_view groupKey) const {
  const auto group = GetShopGroupData(eventKey, groupKey);
  // Stays true after the group's end, because only the opening time is asked; IsProgress is the
  // test that also looks at the end.
  return group && group->AfterOpen();
}

void LobbyEventLocal::SetShopGroupOpened(const std::string& eventKey, std::string_view groupKey, int value) {
  // An unknown event or group is passed over and nothing is created. OpenType only rises: after a
  // 2, a 1 has no effect.
  if (const auto group = GetShopGroupData(eventKey, groupKey))
    group->OpenType = std::max(group->OpenType, value);
}

// --- The pass

void LobbyEventLocal::SetPassDialogue(const std::string& eventKey, int stage) {
  TryAddLobbyEventData(eventKey)->PassDialogue = stage;
}

bool LobbyEventLocal::IsPassVip(const std::string& eventKey) {
  return TryAddLobbyEventData(eventKey)->IsVip.Get().value_or(false);
}

void LobbyEventLocal::SetPassVip(const std::string& eventKey) {
  TryAddLobbyEventData(eventKey)->SetPassVip();
}

bool LobbyEventLocal::CanGetPassReward(const std::string& eventKey, int step, bool isVip) {
  return TryAddLobbyEventData(eventKey)->CanGetRewardStep(step, isVip);
}

bool LobbyEventLocal::AcceptPassReward(const std::string& eventKey, int step, bool isVip) {
  // Makes the record if needed and passes on the answer of AddGetRewardStep: false for a step
  // already taken or a VIP row that isn't open.
  return TryAddLobbyEventData(eventKey)->AddGetRewardStep(step, isVip);
}

std::optional<Stream<Nothing>> LobbyEventLocal::GetObservablePassReceived(const std::string& eventKey) {
  const auto event = TryAddLobbyEventData(eventKey);
  // No stream for an event without a pass, so the caller has to test the result before
  // subscribing.
  if (!event->GetRewardStep || !event->GetRewardStepVip) return {};
  // Both rows end in one signal that carries no step, so a listener has to ask CanGetPassReward
  // again to learn what changed.
  return Merge(event->GetRewardStep->Changes().Signal(), event->GetRewardStepVip->Changes().Signal());
}

}  // namespace Vestra
