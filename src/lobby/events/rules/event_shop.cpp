#include <algorithm>

#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int headerIndex = -1, withoutLimit = -1;

template <class Test>
LobbyEventController::ShopRows ShopRowsWhere(Test test) {
  LobbyEventController::ShopRows rows;
  for (GDELobbyEventShopData& row : GDEDataManager::GetAllItems<GDELobbyEventShopData>()) {
    if (test(row)) rows.push_back(row);
  }
  return rows;
}

// At Christmas each player begins with a part of the garden that he has restored already.
std::vector<std::string> GroupOrderOf(const LobbyEventKey& key, int level) {
  if (key.Is(LobbyEvent::Summer_0)) return {"Fountain", "Mansion", "Terrarium"};
  if (!key.Is(LobbyEvent::Christmas_0)) return {};
  const auto mansion = LobbyEventController::GetShopGroupData(key, "Mansion");
  const bool isRestored = mansion && LobbyEventController::AreCompleted(mansion->NeedCompleteQuest);
  if (level > 13 && isRestored) return {"Mansion", "FrontGate", "Fountain", "Terrarium"};
  return {"FrontGate", "Fountain", "Mansion", "Terrarium"};
}

}  // namespace

// --- The rows

LobbyEventController::ShopRows LobbyEventController::GetShopList() {
  return ShopRowsWhere([](const ShopRow&) { return true; });
}

LobbyEventController::ShopRows LobbyEventController::GetShopList(Key key, Group group) {
  return ShopRowsWhere([&](const ShopRow& row) {
    return row.LobbyEvent == key && row.GroupKey == group && row.Index != headerIndex;
  });
}

LobbyEventController::ShopRows LobbyEventController::GetShopGroupList(Key key) {
  return ShopRowsWhere([&](const ShopRow& row) { return row.LobbyEvent == key && row.Index == headerIndex; });
}

Ref<GDELobbyEventShopData> LobbyEventController::GetShopGroupData(Key key, Group group) {
  return FirstOr(GetShopGroupList(key), [&](const auto& row) { return row->GroupKey == group; }, nullptr);
}

std::string LobbyEventController::GetCurrencyName(Key key) {
  const auto row = GetEventData(key);
  return row ? AppUtils::I2Format("CategoryName_" + row->ItemCategoryName) : "";
}

// --- Groups

void LobbyEventController::SetEventShopGroups() {
  for (const auto& event : GetAllEventDatas()) {
    const bool runs = CanEarnEventPoint(*event) || CanUseEventPoint(event->Key);
    if (runs && !GetFirstGroupKey(event->Key)) ScheduleGroups(*event);
  }
}

// Who comes late gets only the groups that still have all of their days, but always the first: else there
// would be nothing to spend his points on.
void LobbyEventController::ScheduleGroups(const Row& event) {
  DateTime open = std::max(AppUtils::GetFlooredGameTime_Day(), event.GetShopStartDate());
  for (const std::string& group : GroupOrderOf(event.Key, _userData->Level.Get())) {
    const auto header = GetShopGroupData(event.Key, group);
    if (!header) continue;
    const DateTime end = open.AddDays(header->GroupMinOpenDays);
    if (end > event.GetShopEndDate() && GetFirstGroupKey(event.Key)) return;
    Saved().SetShopProgresses(event.Key, Record(New<LobbyEventShopGroup>(group, open, end)));
    open = end;
  }
}

LobbyEventController::ProgressType LobbyEventController::GetProgressType(Key key, Group group) const {
  using enum ProgressType;
  const auto saved = Saved().GetShopGroupData(key, group);
  const auto header = GetShopGroupData(key, group);
  if (!saved || !header) return None;
  if (!saved->AfterOpen()) return OpenScheduled;
  if (IsShopItemLocked(key, header->Key)) return Locked;
  if (GetShopList(key, group).empty() && saved->OpenTime <= AppUtils::GetFlooredGameTime_Day())
    return UpdatePreview;
  const auto previous = GetPreviousGroupKey(key, group);
  return !previous || HasBoughtEnoughForNext(key, *previous) ? Progress : Locked;
}

std::optional<std::string> LobbyEventController::GetFirstGroupKey(Key key) const {
  const auto groups = Saved().GetShopGroupKeys(key);
  return groups.empty() ? std::nullopt : std::optional(groups.front());
}

std::optional<std::string> LobbyEventController::GetPreviousGroupKey(Key key, Group group) const {
  const auto groups = Saved().GetShopGroupKeys(key);
  const auto found = std::ranges::find(groups, group);
  return found == groups.end() || found == groups.begin() ? std::nullopt : std::optional(found[-1]);
}

bool LobbyEventController::HasBoughtEnoughForNext(Key key, Group group) const {
  const auto header = GetShopGroupData(key, group);
  return !header || GetShopPurchaseCount(key, group) >= header->NextGroupMinBuyCount;
}

std::vector<std::string> LobbyEventController::GetNeedToOpenFXShopGroups(Key key) const {
  auto groups = Saved().GetShopGroupKeys(key);
  std::erase_if(groups, [&](const std::string& group) {
    return GetProgressType(key, group) != ProgressType::Progress ||
           Saved().GetShopGroupData(key, group)->OpenType != GroupAnnounced;
  });
  return groups;
}

// --- What can be bought

bool LobbyEventController::HasPurchased(Key key, const std::vector<std::string>& shopKeys) const {
  const auto saved = Saved().GetLobbyEventData(key);
  return std::ranges::all_of(shopKeys, [&](const auto& item) { return saved && saved->IsPurchased(item); });
}

bool LobbyEventController::IsShopItemLocked(Key key, const std::string& shopKey) const {
  const ShopRow& item = *GDEDataManager::Get<ShopRow>(shopKey);
  return !AreCompleted(item.NeedCompleteQuest) || !HasPurchased(key, item.NeedPurchaseItems);
}

int LobbyEventController::GetPurchasableCount(Key key, const std::string& shopKey) const {
  const int limit = GDEDataManager::Get<ShopRow>(shopKey)->PurchasableCount;
  return limit == withoutLimit ? 1 : limit - Saved().GetPurchaseCount(key, shopKey);
}

bool LobbyEventController::IsShopItemPurchasable(Key key, const std::string& shopKey) const {
  return GetPurchasableCount(key, shopKey) > 0;
}

bool LobbyEventController::IsFreeTutorialShopItem(std::string_view shopKey) const {
  return shopKey == "Christmas_0_CentralRoad_Base" &&
         GetFirstGroupKey(LobbyEvent::Christmas_0) == "FrontGate";
}

bool LobbyEventController::CanBuyNow(Key key, const ShopRow& item) const {
  return !IsShopItemLocked(key, item.Key) && IsShopItemPurchasable(key, item.Key) &&
         (GetEventPoint(key) >= item.Cost || IsFreeTutorialShopItem(item.Key));
}

LobbyEventController::ShopRows LobbyEventController::GetPurchasableShopList(Key key, Group group) const {
  if (GetProgressType(key, group) != ProgressType::Progress) return {};
  ShopRows items = GetShopList(key, group);
  std::erase_if(items, [&](const auto& item) { return !CanBuyNow(key, *item); });
  return items;
}

bool LobbyEventController::HasPurchasableShop(Key key) const {
  const ShopRows headers = GetShopGroupList(key);
  if (headers.empty())
    return !ShopRowsWhere([&](const ShopRow& row) {
              return row.LobbyEvent == key && CanBuyNow(key, row);
            }).empty();
  return std::ranges::any_of(
      headers, [&](const auto& header) { return !GetPurchasableShopList(key, header->GroupKey).empty(); });
}

int LobbyEventController::GetPurchasableLobbyObjectCount(Key key, Group group) const {
  const auto isDecoration = [](const auto& item) { return static_cast<bool>(item->LobbyObject); };
  return static_cast<int>(std::ranges::count_if(GetShopList(key, group), isDecoration)) -
         GetShopPurchaseCount(key, group);
}

// --- Reward levels

int LobbyEventController::GetShopPurchaseCount(Key key, Group group) const {
  const auto saved = Saved().GetLobbyEventData(key);
  return saved ? static_cast<int>(saved->GetLobbyObjectShopDatas(key, group).size()) : 0;
}

std::vector<Ref<GDELobbyEventShopRewardData>> LobbyEventController::GetShopRewardLevelDatas(Key key,
                                                                                            Group group) {
  std::vector<Ref<LevelRow>> levels;
  for (LevelRow& row : GDEDataManager::GetAllItems<LevelRow>()) {
    if (row.LobbyEvent == key && row.ShopGroupKey == group) levels.push_back(row);
  }
  std::ranges::stable_sort(levels, {}, [](const auto& row) { return row->Level; });
  return levels;
}

std::vector<Ref<GDELobbyEventShopRewardData>> LobbyEventController::LevelsInPlay(Key key, Group group) const {
  if (!Saved().GetLobbyEventData(key)) return {};
  return GetShopRewardLevelDatas(key, group);
}

int LobbyEventController::GetShopRewardMaxLevel(Key key, Group group) const {
  return GetShopRewardLevelCurrent(key, group).second;
}

std::pair<int, int> LobbyEventController::GetShopRewardLevelCurrent(Key key, Group group) const {
  const auto levels = LevelsInPlay(key, group);
  if (levels.empty()) return {};
  return {GetShopPurchaseCount(key, group), levels.back()->PurchaseCount};
}

float LobbyEventController::GetShopRewardLevelRatio(Key key, Group group) const {
  const auto [bought, needed] = GetShopRewardLevelCurrent(key, group);
  return needed > 0 ? static_cast<float>(bought) / static_cast<float>(needed) : 0;
}

int LobbyEventController::GetCurrentShopRewardLevel(Key key, Group group) const {
  const int bought = GetShopPurchaseCount(key, group);
  int reached = 0;
  for (const auto& level : LevelsInPlay(key, group)) {
    if (level->PurchaseCount <= bought) reached = level->Level;
  }
  return reached;
}

int LobbyEventController::GetCurrentShopRewardMaxLevel(Key key, Group group) const {
  const auto levels = LevelsInPlay(key, group);
  return levels.empty() ? 0 : levels.back()->Level;
}

std::pair<int, int> LobbyEventController::GetCurrentShopRewardCurrentLevel(Key key, Group group) const {
  return {GetCurrentShopRewardLevel(key, group), GetCurrentShopRewardMaxLevel(key, group)};
}

Ref<GDELobbyEventShopRewardData> LobbyEventController::IsShopRewardLevel(Key key, Group group) const {
  const int bought = GetShopPurchaseCount(key, group);
  return FirstOr(
      LevelsInPlay(key, group), [&](const auto& level) { return level->PurchaseCount == bought; }, nullptr);
}

}  // namespace Vestra
