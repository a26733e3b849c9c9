#pragma once

#include "city/config/resource.h"
#include "city/promotions/offers/offer_data.h"
#include "core/results/callback.h"
#include "platform/scenes/component.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

// What the windows of offers are put together from. Their templates lie in
// Prefabs/UI/Windows/Promotions/Parts.
namespace Ostrel {

// A button that shows a spinner in place of its label while somebody waits.
class WaitingButton : public platform::Component {
 public:
  static void Describe(platform::Description<WaitingButton>);

  platform::Event<>& OnClick();
  void ShowSpinner(bool show);
  void SetEnabled(bool enabled);  // it takes a click when it is enabled and does not wait
  void SetLabel(std::string_view text);

 private:
  platform::Ref<platform::Button> button;
  platform::Ref<platform::Text> label;
  platform::Ref<platform::SceneObject> content;  // what makes way for the spinner
  platform::Ref<platform::SceneObject> spinner;
  bool isEnabled_ = true, isWaiting_ = false;
};

// The language keys of a window's title and description.
struct WindowsText {
  std::string Header, Desc;
};

// Shows a price, with the old one crossed out, and buys. It waits until the store has started, and while a
// purchase is under way. Each is told once what it sells.
class OfferBuyButton final : public WaitingButton {
 public:
  static void Describe(platform::Description<OfferBuyButton>);

  void Sell(const OfferData& offer);  // disabled when that is not available
  void Sell(IBuyAction& action);
  // For a product whose purchase somebody else begins.
  void Sell(const std::string& productId, const std::string& oldProductId, Vestra::Callback<> purchase);

  platform::Event<> OnBought;
  platform::Event<bool> OnBuyingChanged;

  static std::string GetPrice(std::string_view productId);  // empty while the store does not know it

 private:
  void ShowPrices(std::string_view price, std::string_view old, bool inCash);
  void WaitForStore(const std::string& productId, const std::string& oldProductId);
  void OnBuyStateChanged(BuyState state);

  // Each may be missing.
  platform::Ref<platform::Text> oldPrice;
  platform::Ref<platform::SceneObject> oldPricePanel, superbucksIcon;
  bool isPriced_ = false, isBuying_ = false;
};

std::string AwardCountText(const Resource& award);  // of endless energy, how long it lasts

// An award as its icon and its count.
class PropGiftsElement final : public platform::Component {
 public:
  static void Describe(platform::Description<PropGiftsElement>);

  void Init(const Resource& resource);
  void SetCountOutline(const platform::Color& color);
  // Copies of this one, for each award.
  void AddAll(const Resources& awards, platform::SceneObject& layout) const;

  platform::Ref<platform::Text> count;

 private:
  platform::Ref<platform::Image> icon;
  std::string sign;  // before the count: "x", "+"
};

// It hides when there is no sign.
class CornerSignView final : public platform::Component {
 public:
  static void Describe(platform::Description<CornerSignView>);
  void Show(const CornerSign& sign);

 private:
  platform::Ref<platform::Text> cornerSignText;
};

}  // namespace Ostrel
