#pragma once

#include <span>

#include "core/constants/items.h"
#include "savedata/player/purse_local.h"
#include "savedata/shop/shop_items.h"

namespace Vestra {

struct RewardHistoryData {
  static void Describe(platform::Description<RewardHistoryData>);
  std::string key;
  int value = 0;
};

struct CurrencyHistoryData {
  static void Describe(platform::Description<CurrencyHistoryData>);
  int value = 0;
  platform::DateTime dateTime;
};

// The latest gains of the player, the newest last. The oldest ones make room.
class RewardHistoryLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<RewardHistoryLocal>);

  std::vector<std::vector<RewardHistoryData>> RewardQueue;
  std::vector<std::string> ItemQueue;  // taken from the stack of waiting items
  std::optional<std::vector<ShopPurchasedItem>> ShopItemQueue;
  std::vector<CurrencyHistoryData> JewelQueue;
  std::vector<CurrencyHistoryData> CoinQueue;
  std::vector<CurrencyHistoryData> EnergyQueue;

  Record<PurseLocal> Purse;
  int RewardedLevel = 0;  // up to which the boards have got their rewards

  void AddRewardQueue(std::span<const std::pair<std::string, int>> items);
  void AddJewelHistory(int value);
  void AddCoinHistory(int value);
  void AddEnergyAddedHistory(int value);
  void AddItemQueueHistory(ItemType itemType);
  void AddShopItemQueueHistory(std::string itemType, std::string itemKey);
};

}  // namespace Vestra
