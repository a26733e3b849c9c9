#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/stream/property.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Vestra {

class UserData;

// The one road by which the merge game spends and earns coins, diamonds and event coins.
class FundController final : public platform::Counted {
 public:
  using CoinSpent = AnalyticsController::CoinSpent;
  using JewelSpent = AnalyticsController::JewelSpent;
  using CoinEarnedBy = AnalyticsController::CoinEarnedBy;
  using JewelEarnedBy = AnalyticsController::JewelEarnedBy;
  using Details = AnalyticsController::Details;

  static inline platform::Ref<FundController> Instance;
  FundController() { Instance = *this; }

  int Gold() const;
  int Jewel() const;
  const platform::Property<int>& EventCoin() const;
  bool EnoughGold(int value) const { return Gold() >= value; }
  bool EnoughJewel(int value) const { return Jewel() >= value; }
  bool EnoughEventCoin(int value) const { return EventCoin().Get() >= value; }

  // False: there is too little, and nothing was spent. Of coins and diamonds the player is told so.
  bool UseGold(int value, CoinSpent coinSpent, std::string_view itemId = {});
  bool UseJewel(int value, std::string_view itemId, JewelSpent spent, const Details& args = {});
  bool UseEventCoin(int value);

  void AddGold(int value, CoinEarnedBy earnedBy);
  void AddJewel(int value, JewelEarnedBy earnedBy, const Details& args = {});
  void AddEventCoin(int value);
  void AddCurrency(Currencies type, int cost, JewelEarnedBy earnedBy = JewelEarnedBy::ETC,
                   const Details& args = {});

  // The resource is "Coins" or "Diamonds"; what it was wanted for comes before the first two details.
  static void DialogNotEnoughResource(std::string_view resource, int amount, const Details& args);
  static void DialogNotEnoughResourceCoin(std::string_view resource, int amount, CoinSpent spent,
                                          const Details& args = {});
  static void DialogNotEnoughResourceJewel(std::string_view resource, int amount, JewelSpent spent,
                                           const Details& args = {});
  static void DialogNotEnoughResourceShop(std::string_view resource, int amount, const Details& args = {});

 private:
  platform::Need<UserData> _userData;
};

}  // namespace Vestra
