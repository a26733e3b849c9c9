#pragma once

#include <string>
#include <string_view>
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

  void Add(std::string productId, platform::DateTime date);  // each purchase once
  void CalcVip();  // adds up what the shop's table says of their prices

  struct Purchase {
    static void Describe(platform::Description<Purchase>);
    std::string ProductID;
    platform::DateTime Date;
    bool IsRestored = false;  // this save has what it brought, or had it once
  };
  std::vector<Purchase> NotRestored() const;
  void SetRestored(const Purchase& purchase);

 private:
  Purchase* FindPurchase(std::string_view productId, platform::DateTime date);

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
