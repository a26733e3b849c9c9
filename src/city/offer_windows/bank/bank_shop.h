#pragma once

#include <map>
#include <optional>
#include <string>

#include "platform/object/counted.h"

namespace Ostrel {

class OfferData;

struct BankSpecialOffer {
  platform::Ptr<OfferData> Data;
  std::string BenefitDescKey;  // may be empty
  bool IsBestValue = false, IsVeryPopular = false;
};

// What a sale puts in place of the bank's packs, by the ids of their rates.
class BankShop {
 public:
  std::optional<BankSpecialOffer> GetSpecialOffer(int bankItemId) const {
    const auto found = offers.find(bankItemId);
    return found == offers.end() ? std::nullopt : std::optional(found->second);
  }
  void SetSpecialOffer(int bankItemId, BankSpecialOffer offer) { offers[bankItemId] = std::move(offer); }
  void RemoveSpecialOffer(const OfferData& offer) {
    std::erase_if(offers, [&](const auto& entry) { return entry.second.Data.Get() == &offer; });
  }

 private:
  std::map<int, BankSpecialOffer> offers;
};

}  // namespace Ostrel
