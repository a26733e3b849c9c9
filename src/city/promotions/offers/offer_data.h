#pragma once

#include "city/config/resource.h"
#include "city/promotions/offers/buy_actions.h"
#include "city/promotions/triggers/triggers.h"

namespace Ostrel {

class ICondition;

// The badge on an offer: "-30%".
struct CornerSign {
  static constexpr std::string_view CORNER_SIGN_TXT = "#DISCOUNT_MINUS_TXT";

  std::string Key;  // empty: there is none
  std::optional<int> Number = {};

  static CornerSign Read(const platform::JsonObject& json);  // "cornerSignKey", "cornerSignDiscount"
  static CornerSign Discount(std::optional<int> percent);    // none without a number
  std::optional<std::string> Text() const;
};

// When buying ends an offer. One whose action is used up beforehand is never available.
enum class OfferEnds { WithOnePurchase, WhenUsedUp, Never };

struct OfferTerms {
  platform::Ptr<Ostrel::ActionData> ActionData;
  platform::Ptr<IBuyAction> BuyAction;
  OfferEnds Ends = OfferEnds::WithOnePurchase;
  std::string TitleLocKey = {}, ImagePrefabName = {};
  Ostrel::CornerSign CornerSign = {};
  Resources OldAwards = {};  // shown crossed out

  // One of a promotion's "awards": {"actionId": 12, "imagePrefabName": "Chest", ...}. A faulty one raises.
  static OfferTerms Read(const Promotion& seller, const platform::JsonObject& offer);
};

// An action of the configuration as a promotion sells it.
class OfferData : public platform::Counted, public OfferTerms {
 public:
  explicit OfferData(OfferTerms terms);

  const Resources Awards;
  bool IsAvailable() const;  // it is not sold out, and the player has room for all of it
  platform::SignalStream ObserveUnavailable() const;  // once
  std::optional<std::string> GetDiscountText() const { return CornerSign.Text(); }

 private:
  platform::Property<bool> buyLimitReached;
};

using Offers = std::vector<platform::Ptr<OfferData>>;

class NewbieOfferData final : public OfferData {
 public:
  NewbieOfferData(OfferTerms terms, std::string descriptionLocKey)
      : OfferData(std::move(terms)), DescriptionLocKey(std::move(descriptionLocKey)) {}
  const std::string DescriptionLocKey;
};

platform::Ptr<ICondition> AnyOfferAvailableCondition(Offers offers);

// Each of them has become unavailable, be it only for a while.
class NoOffersLeftTrigger final : public ObservableTrigger {
 public:
  explicit NoOffersLeftTrigger(Offers offers) : offers(std::move(offers)) {}

 private:
  platform::SignalStream CreateObservable() override;
  const Offers offers;
};

void ReportFaultyOffer();  // in a catch clause

// read(object) for each of the list. One that raises is reported, and the others go on.
template <class F>
void ReadEachOffer(const platform::JsonArray& list, F read) {
  for (const platform::JsonValue& element : list) {
    try {
      read(element.AsObject());
    } catch (const platform::Error&) {
      ReportFaultyOffer();
    }
  }
}

}  // namespace Ostrel
