/*
 * Sells offers and pictures awards. Selling ties a click to a purchase, then follows two things
 * that arrive separately: the price and the state of the purchase. Each leaves a flag behind and
 * ends in ShowSpinner, so the button stops waiting when a price is there and no purchase runs. The
 * award cells are copies of one pattern, each filled from a resource.
 */
#include "city/offer_windows/widgets/offer_widgets.h"

#include "city/hud/icons/icons_manager.h"
#include "core/time/time_formatter.h"
#include "platform/device/store.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/screens/no_money_note.h"

namespace Ostrel {

using namespace platform;

// --- Buttons

DESCRIBE(WaitingButton) {
  BASE(Component);
  FIELDS(button, label, content, spinner);
}

Event<>& WaitingButton::OnClick() { return button->OnClick; }

void WaitingButton::ShowSpinner(bool show) {
  isWaiting_ = show;
  content->SetActive(!show);
  spinner->SetActive(show);
  // Applies the stored flag again, now that isWaiting_ has changed. A button disabled before the
  // wait therefore stays disabled when the spinner stops.
  SetEnabled(isEnabled_);
}

void WaitingButton::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  button->SetInteractable(isEnabled_ && !isWaiting_);
}

void WaitingButton::SetLabel(std::string_view text) { label->SetText(std::string(text)); }

DESCRIBE(OfferBuyButton) {
  BASE(WaitingButton);
  FIELDS(oldPrice, oldPricePanel, superbucksIcon);
}

std::string OfferBuyButton::GetPrice(std::string_view productId) {
  const auto product = BillingController::Instance->GetProduct(productId);
  return product ? product->priceText : "";
}

void OfferBuyButton::Sell(const OfferData& offer) {
  SetEnabled(offer.IsAvailable());
  Sell(*offer.BuyAction);
}

void OfferBuyButton::Sell(IBuyAction& action) {
  OnClick().Add(this, [action = Ptr(action)] { action->Execute(); });
  action.State().Subscribe(this, &OfferBuyButton::OnBuyStateChanged);
  // A store product has to wait for its price. Whatever else comes here must be a SuperbacksBuy,
  // because the cast to a reference below throws on another kind.
  if (const auto* inApp = dynamic_cast<const InAppBuy*>(&action))
    return WaitForStore(inApp->InAppProductId, inApp->OriginalInAppProductId);
  const auto& forCash = dynamic_cast<const SuperbacksBuy&>(action);
  ShowPrices(std::to_string(forCash.OfferValue),
             forCash.StoreValue ? std::to_string(*forCash.StoreValue) : "", true);
}

void OfferBuyButton::Sell(const std::string& productId, const std::string& oldProductId,
                          Vestra::Callback<> purchase) {
  const BillingController& billing = *BillingController::Instance;
  OnClick().Add(this, [purchase] { purchase(); });
  // Takes up a purchase that is already under way, so that a window opened in the middle of it
  // starts with the spinner.
  OnBuyStateChanged(billing.GetPurchaseResult(productId) ? BuyState::Buying : BuyState::None);
  billing.BuyingState().Subscribe(this, [this, productId](const BuyData& bought) {
    // The state tells of purchases of other products too; those must not move this button.
    if (bought.ProductId == productId) OnBuyStateChanged(bought.State);
  });
  WaitForStore(productId, oldProductId);
}

// A store that does not start has told the log, and leaves the spinner turning.
void OfferBuyButton::WaitForStore(const std::string& productId, const std::string& oldProductId) {
  // Hidden until the prices are known, so that no old price from the template shows beside the
  // spinner.
  if (oldPricePanel) oldPricePanel->SetActive(false);
  // The prices are read inside the handler, once the store has started. It copies both ids, as the
  // caller's strings may be gone by then.
  BillingController::Instance->InitializedObservable().Subscribe(
      this, [=, this] { ShowPrices(GetPrice(productId), GetPrice(oldProductId), false); }, nullptr, [] {});
}

void OfferBuyButton::ShowPrices(std::string_view price, std::string_view old, bool inCash) {
  SetLabel(price);
  if (!inCash) Vestra::NoMoneyNote::ShowWith(*this);
  if (superbucksIcon) superbucksIcon->SetActive(inCash);
  if (oldPrice) oldPrice->SetText(std::string(old));
  // An empty old price, from a missing StoreValue or a product the store does not know, hides the
  // crossed-out part.
  if (oldPricePanel) oldPricePanel->SetActive(!old.empty());
  isPriced_ = true;
  // Not simply false: a price that arrives during a purchase must not end the wait for that
  // purchase.
  ShowSpinner(isBuying_);
}

void OfferBuyButton::OnBuyStateChanged(BuyState state) {
  isBuying_ = state == BuyState::Buying;
  // Before the price has come, even the state None keeps the spinner; afterwards only Buying does.
  ShowSpinner(isBuying_ || !isPriced_);
  OnBuyingChanged(isBuying_);
  if (state == BuyState::Bought) OnBought();
}

// --- Awards

std::string AwardCountText(const Resource& award) {
  // The count of this type is in seconds: 600 is shown as a time of ten minutes.
  if (award.Type != AwardType::protectEnergy) return std::to_string(award.Count());
  return TimeFormatter::StaticTimeToString(TimeSpan::Seconds(award.Count()), StaticTimeFormat::MIN);
}

DESCRIBE(PropGiftsElement) {
  BASE(Component);
  FIELDS(icon, count, sign);
}

void PropGiftsElement::Init(const Resource& resource) {
  Object().SetActive(true);
  IconsManager::Instance->SetResourceToIcon(*icon, resource);
  // With the sign "x" a count of 5 reads "x5"; a duration goes without the sign.
  count->SetText((resource.Type == AwardType::protectEnergy ? "" : sign) + AwardCountText(resource));
}

void PropGiftsElement::SetCountOutline(const Color& color) {
  if (const auto outline = count->Object().Find<OutlineEffect>()) return outline->SetColor(color);
  count->SetColor(color);  // on paper the digits themselves have it
}

void PropGiftsElement::AddAll(const Resources& awards, SceneObject& layout) const {
  // Cells already in the layout stay, so a second call with three awards adds three more.
  for (const Ptr<Resource>& award : awards) Instantiate(*this, &layout).Init(*award);
}

DESCRIBE(CornerSignView) {
  BASE(Component);
  FIELDS(cornerSignText);
}

void CornerSignView::Show(const CornerSign& sign) {
  const std::optional<std::string> text = sign.Text();
  Object().SetActive(text.has_value());
  if (text) cornerSignText->SetText(*text);
}

}  // namespace Ostrel
