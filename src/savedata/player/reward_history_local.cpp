/*
 * Appends the player's latest gains to short histories, each of which drops its oldest entries
 * once it is full. Changes of jewels, coins and energy are stamped with the game time, while a
 * reward keeps just its keys and values. The purse and the rewarded level are saved along with
 * them, but no method here touches them.
 */
#include "savedata/player/reward_history_local.h"

#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::size_t mostRewards = 5, mostItems = 20, mostCurrencyChanges = 5;

template <class T>
void AddBounded(std::vector<T>& queue, std::size_t most, T entry) {
  // Leaves most - 1 entries, so that the new one fills the queue exactly. With a limit of 5, a
  // queue of 5 loses 1, and one of 8 loses 4.
  if (queue.size() >= most) queue.erase(queue.begin(), queue.end() - (most - 1));
  queue.push_back(std::move(entry));
}

void AddChange(std::vector<CurrencyHistoryData>& queue, int value) {
  AddBounded(queue, mostCurrencyChanges, {value, AppUtils::GetGameTime()});
}

}  // namespace

DESCRIBE(RewardHistoryData) { FIELDS(key, value); }
DESCRIBE(CurrencyHistoryData) { FIELDS(value, dateTime); }
DESCRIBE(RewardHistoryLocal) {
  FIELDS(RewardQueue, ItemQueue, ShopItemQueue, JewelQueue, CoinQueue, EnergyQueue);
  FIELDS(Purse, RewardedLevel);
}

void RewardHistoryLocal::AddRewardQueue(std::span<const std::pair<std::string, int>> items) {
  std::vector<RewardHistoryData> reward;
  for (const auto& [key, value] : items) reward.push_back({key, value});
  AddBounded(RewardQueue, mostRewards, std::move(reward));
}

void RewardHistoryLocal::AddJewelHistory(int value) { AddChange(JewelQueue, value); }
void RewardHistoryLocal::AddCoinHistory(int value) { AddChange(CoinQueue, value); }
void RewardHistoryLocal::AddEnergyAddedHistory(int value) { AddChange(EnergyQueue, value); }

void RewardHistoryLocal::AddItemQueueHistory(ItemType itemType) {
  AddBounded(ItemQueue, mostItems, ToText(itemType));
}

void RewardHistoryLocal::AddShopItemQueueHistory(std::string itemType, std::string itemKey) {
  // The list is optional and comes into being with its first item.
  if (!ShopItemQueue) ShopItemQueue.emplace();
  AddBounded(*ShopItemQueue, mostItems, ShopPurchasedItem(std::move(itemType), std::move(itemKey)));
}

}  // namespace Vestra
