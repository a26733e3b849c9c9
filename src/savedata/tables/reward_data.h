#pragma once

#include <optional>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "savedata/tables/rows/quests.h"
#include "telemetry/analytics/events/currency_events.h"

namespace platform {
class Sprite;
}

namespace Vestra {

class RewardsInfoData;

// Something that the player gets, and how much of it.
struct RewardData {
  Vestra::RewardType RewardType = Vestra::RewardType::Currency;
  int Count = 0;
  Currencies Currency = Currencies::None;  // by the type, one of these three says what it is
  ItemType Item = ItemType::None;
  std::string LobbyItem;

  // Names and counts, as tables hold them: first the currencies, then items, unlimited energy, and whatever
  // is none of these decorates the lobby.
  static std::vector<RewardData> Parse(const std::vector<std::string>& rewardType,
                                       const std::vector<int>& rewardCount);
  std::string GetRewardStr() const;
  bool operator==(const RewardData&) const = default;
};

// A price.
struct CostData {
  Currencies currency = Currencies::None;
  int cost = 0;
};

// A line in the popups that show what an event or a treasure has brought.
struct RewardItemInfo {
  RewardItemInfo(std::string_view Key, int Count);

  ItemType itemType = ItemType::None;
  std::string item;  // a good of the shop; empty when it is an item of the board
  int itemCount = 0;

  platform::Ptr<platform::Sprite> GetIcon() const;
  void GetReward(AnalyticsController::EarnedBy earnedBy) const;
};

// Rewards as the popups show them.
namespace RewardDataAssistant {
platform::Ptr<RewardsInfoData> ToRewardsInfoData(const RewardData& reward);
platform::Ptr<RewardsInfoData> ToRewardsInfoData(const std::vector<RewardData>& rewards);
}  // namespace RewardDataAssistant

// Items that some orders bring beside their own rewards.
namespace AdditionalItemRewardData {
platform::Ref<GDEAdditionalItemRewardData> GetData(int id);
platform::Ref<GDEAdditionalItemRewardData> GetDataByQuestId(int qid);  // the last one in the table
std::vector<std::pair<ItemType, int>> GetRewardCount(int id);
std::vector<ItemType> GetReward(int id);  // each item as often as it is given
std::vector<platform::Ref<GDEAdditionalItemRewardData>> GetReverseAllItems();
}  // namespace AdditionalItemRewardData

// The reward that a link to the game brings.
class DeepLinkdRewardInfo {
 public:
  using Parameters = std::vector<std::pair<std::string, std::string>>;
  explicit DeepLinkdRewardInfo(Parameters parameters);

  std::string Id() const { return Get("id"); }
  std::string Get(std::string_view name) const;  // empty when the link has no such parameter
  // The first currency that the link names. A count that is no number raises.
  std::optional<RewardData> Reward() const;
  const bool IsExpired;

 private:
  Parameters parameters_;
};

}  // namespace Vestra
