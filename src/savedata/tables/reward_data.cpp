/*
 * Turns names and counts from tables, popups and links into rewards, then names, grants or shows
 * them. RewardData::Parse sorts names into four kinds, and the later steps choose by that kind.
 * RewardItemInfo decides in its constructor between an item of the board and a good of the shop,
 * and its other methods follow that choice. A link has its expiry settled when it is built, while
 * its reward is read and checked at each call.
 */
#include "savedata/tables/reward_data.h"

#include <algorithm>
#include <charconv>

#include "core/helpers/debug.h"
#include "core/helpers/enum_tool.h"
#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "merge/economy/reward_controller.h"
#include "merge/economy/rewards_info_data.h"
#include "platform/object/described.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"

namespace Vestra {

using namespace platform;

namespace {

// The match ignores case, so "HUOLI_wuqiong" counts as well.
bool IsUnlimitedEnergy(std::string_view name) {
  return EnumTool::Parse<RewardType>(name, true) == RewardType::huoli_wuqiong;
}

// Defined by exclusion: a name that is no currency, no unlimited energy and no item lands here,
// whether or not such a decoration exists.
bool IsLobbyItem(std::string_view name) {
  return !EnumTool::Parse<Currencies>(name, true) && !IsUnlimitedEnergy(name) &&
         DataItem::GetItemType(name) == ItemType::None;
}

// A link serves until the end of its last day.
bool HasExpired(const std::string& lastDay) {
  // A link with an empty day does not expire.
  if (lastDay.empty()) return false;
  DateTime day;
  // The day is read as its midnight and one day is added. "2024-05-01" therefore still serves at
  // 00:00:00 on 2 May and has expired one second later.
  if (day.Unspell(lastDay + "T00:00:00")) return day + TimeSpan::Days(1) < TimeUtil::Now();
  // An unreadable day is logged and the link goes on serving.
  Debug::LogErrorFormat("a link expires on \"{}\", which is no day", lastDay);
  return false;
}

constexpr int mostInLink = 100'000;

// The first of several parameters with the same name wins. The pointer leads into the given list,
// so it must not outlive that list or a change to it.
const std::string* FindParameter(const DeepLinkdRewardInfo::Parameters& parameters, std::string_view name) {
  const auto found =
      std::ranges::find(parameters, name, [](const auto& one) { return std::string_view(one.first); });
  return found == parameters.end() ? nullptr : &found->second;
}

}  // namespace

std::vector<RewardData> RewardData::Parse(const std::vector<std::string>& rewardType,
                                          const std::vector<int>& rewardCount) {
  // Four passes group the result by kind, not by place in the table: "Fountain", "XP_01", "coin"
  // come out as coin, XP_01, Fountain. Callers that use indexes depend on this order.
  std::vector<RewardData> rewards;
  for (const auto& [currency, count] : CurrenciesData::Parser(rewardType, rewardCount)) {
    rewards.push_back({.RewardType = Vestra::RewardType::Currency, .Count = count, .Currency = currency});
  }
  for (const auto& [item, count] : DataItem::Parser(rewardType, rewardCount)) {
    rewards.push_back({.RewardType = Vestra::RewardType::MissionGameItem, .Count = count, .Item = item});
  }
  // Names and counts pair up by index, and whichever list is longer loses its surplus.
  const std::size_t count = std::min(rewardType.size(), rewardCount.size());
  for (std::size_t i = 0; i < count; ++i) {
    if (!IsUnlimitedEnergy(rewardType[i])) continue;
    rewards.push_back({.RewardType = Vestra::RewardType::huoli_wuqiong, .Count = rewardCount[i]});
  }
  for (std::size_t i = 0; i < count; ++i) {
    if (!IsLobbyItem(rewardType[i])) continue;
    rewards.push_back(
        {.RewardType = Vestra::RewardType::LobbyItem, .Count = rewardCount[i], .LobbyItem = rewardType[i]});
  }
  return rewards;
}

std::string RewardData::GetRewardStr() const {
  // Inside the struct RewardType means the field, so the enum's values need the namespace in
  // front. A value without a case ends in the empty text below.
  switch (RewardType) {
    case Vestra::RewardType::Currency:
      return ToText(Currency);
    case Vestra::RewardType::MissionGameItem:
      return ToText(Item);
    case Vestra::RewardType::LobbyItem:
      return LobbyItem;
    case Vestra::RewardType::huoli_wuqiong:
      return std::string(NameOf(RewardType));
  }
  return {};
}

RewardItemInfo::RewardItemInfo(std::string_view Key, int Count) : itemCount(Count) {
  // An empty item is the mark of a board item from here on. "Gold_02" is read into itemType, while
  // "Coin" is no ItemType and stays in item as text.
  if (!FromText(typeOf<ItemType>, &itemType, Key)) item = Key;
}

void RewardItemInfo::GetReward(AnalyticsController::EarnedBy earnedBy) const {
  // Without a controller goods are not given either, although they go through ShopDataUtils.
  if (!RewardController::Instance) return;
  // earnedBy is not passed on for board items; only the shop's path takes it.
  if (item.empty()) return RewardController::Instance->GetReward(itemType, itemCount);
  ShopDataUtils::TryGetItem(item, itemCount, earnedBy);
}

Ptr<Sprite> RewardItemInfo::GetIcon() const {
  return item.empty() ? AtlasConfig::Instance->GetItemIcon(itemType)
                      : ShopDataUtils::TryGetSprite_Shop(item, itemCount);
}

Ptr<RewardsInfoData> RewardDataAssistant::ToRewardsInfoData(const RewardData& reward) {
  return ToRewardsInfoData(std::vector{reward});
}

Ptr<RewardsInfoData> RewardDataAssistant::ToRewardsInfoData(const std::vector<RewardData>& rewards) {
  const auto shown = New<RewardsInfoData>();
  for (const RewardData& reward : rewards) {
    // Items go in by type, so the list can still tell which item a line shows. The other kinds go
    // in as a picture and a count.
    if (reward.RewardType == RewardType::MissionGameItem) {
      shown->Add(reward.Item, reward.Count);
    } else {
      shown->Add(AtlasConfig::Instance->GetIcon(reward), reward.Count);
    }
  }
  return shown;
}

Ref<GDEAdditionalItemRewardData> AdditionalItemRewardData::GetData(int id) {
  return GDEDataManager::Get<GDEAdditionalItemRewardData>(id);
}

std::vector<Ref<GDEAdditionalItemRewardData>> AdditionalItemRewardData::GetReverseAllItems() {
  std::vector<Ref<GDEAdditionalItemRewardData>> rows;
  for (GDEAdditionalItemRewardData& row : GDEDataManager::GetAllItems<GDEAdditionalItemRewardData>()) {
    rows.push_back(row);
  }
  std::ranges::reverse(rows);
  return rows;
}

Ref<GDEAdditionalItemRewardData> AdditionalItemRewardData::GetDataByQuestId(int qid) {
  // Searching from the end lets the later row win: when rows 1 and 2 both name order 5, row 2 is
  // returned.
  for (const auto& row : GetReverseAllItems()) {
    if (row->ConditionQuestId == qid) return row;
  }
  return {};
}

std::vector<std::pair<ItemType, int>> AdditionalItemRewardData::GetRewardCount(int id) {
  std::vector<std::pair<ItemType, int>> rewards;
  const auto row = GetData(id);
  if (!row) return rewards;
  for (std::size_t i = 0; i < std::min(row->RewardItems.size(), row->RewardCount.size()); ++i) {
    // An unknown name is skipped together with its count, so the pairs after it stay matched.
    const auto item = DataItem::GetDataByName(row->RewardItems[i]);
    if (item) rewards.emplace_back(item->ItemType(), row->RewardCount[i]);
  }
  return rewards;
}

std::vector<ItemType> AdditionalItemRewardData::GetReward(int id) {
  std::vector<ItemType> items;
  // Two XP_01 and one Gold_01 become three entries. insert takes an unsigned number, so a negative
  // count must be raised to 0 or it would turn into a huge one.
  for (const auto& [item, count] : GetRewardCount(id)) items.insert(items.end(), std::max(count, 0), item);
  return items;
}

// Expiry is judged once, so an object kept past midnight keeps its first answer. IsExpired is
// declared before parameters_ and thus initialised first; in the other order the lambda would read
// a list already moved from.
DeepLinkdRewardInfo::DeepLinkdRewardInfo(Parameters parameters)
    : IsExpired([&parameters] {
        const std::string* const lastDay = FindParameter(parameters, "expired");
        return lastDay && HasExpired(*lastDay);
      }()),
      parameters_(std::move(parameters)) {}

std::string DeepLinkdRewardInfo::Get(std::string_view name) const {
  const std::string* const value = FindParameter(parameters_, name);
  // A parameter that is present but empty looks the same as a missing one.
  return value ? *value : std::string();
}

std::optional<RewardData> DeepLinkdRewardInfo::Reward() const {
  for (const auto& [name, value] : parameters_) {
    const auto currency = EnumTool::Parse<Currencies>(name, true);
    // Parameters such as "id" are passed over as no currency. The first match ends the search, so
    // the count of a later currency is not even checked.
    if (name.empty() || !currency) continue;
    int count = 0;
    const char* const end = value.data() + value.size();
    const auto [last, error] = std::from_chars(value.data(), end, count);
    // The whole value must be a number: "5x" stops before the end, and an empty value sets the
    // error. 100000 still passes, 100001 raises.
    if (last != end || error != std::errc() || count < 1 || count > mostInLink)
      Raise("the link's count \"{}\" is no number from 1 to {}", value, mostInLink);
    return RewardData{.RewardType = RewardType::Currency, .Count = count, .Currency = *currency};
  }
  return {};
}

}  // namespace Vestra
