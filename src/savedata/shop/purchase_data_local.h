#pragma once

#include <string>
#include <vector>

#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace Vestra {

// The player's purchases in the store, as the server lists them.
class PurchaseDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PurchaseDataLocal>);

  float TotalUSD() const { return totalUSD_; }  // as of the last CalcVip
  int TotalPayCount() const { return static_cast<int>(Datas.size()); }
  VIPType VIPTotalAmount() const;  // the grade that this total makes

  bool Add(std::string productId, platform::DateTime date);  // each purchase once: whether it is new
  void CalcVip();  // adds up what the shop's table says of their prices

 private:
  struct Purchase {
    static void Describe(platform::Description<Purchase>);
    std::string ProductID;
    platform::DateTime Date;
    bool operator==(const Purchase&) const = default;
  };

  std::vector<Purchase> Datas;
  float totalUSD_ = 0;
};

// The price that the player's group paid most for in a day, kept from the last log-in.
class PurchaseGroupDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PurchaseGroupDataLocal>);
  int maxPurchasedPriceDaily = 0;
  void SetCurrentMaxPurchasedPriceDaily(int value) { maxPurchasedPriceDaily = value; }
};

}  // namespace Vestra
