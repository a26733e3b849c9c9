/*
 * Fills the payment dialogs and carries the player's choice back to whoever asked. The questions
 * register an answer in Init and settle it on a click or on closing, so a dialog that is merely
 * dismissed still gives its fallback. The last window asks nothing: it thanks for a purchase,
 * plays its effects once opened and runs a callback when it closes.
 */
#include "city/feature_windows/paying/confirmation_windows.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/entities/entity.h"
#include "city/hud/icons/icons_manager.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/profile_controller.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
using NetworkRequests::SuperBucksConfirmationEvent;

namespace {

// A value outside the listed cases falls through to an empty path.
IconsManager::Path PictureOfPurpose(PaymentPurpose purpose) {
  switch (purpose) {
    case PaymentPurpose::Ticket:
      return "Sprite/Windows/Common/Fortune_Ticket2";
    case PaymentPurpose::Quest:
      return "Sprite/Windows/Common/MainQuestIcon";
    case PaymentPurpose::Shop:
      return "Sprite/Windows/Common/ZUV_ICON_shop";
    case PaymentPurpose::Bingo:
      return "Sprite/Windows/Common/bingo_icon_award";
    case PaymentPurpose::Material:
      return IconsManager::GetIconPathBig(AwardType::material);
    case PaymentPurpose::Energy:
      return IconsManager::GetIconPathBig(AwardType::energy);
    case PaymentPurpose::Coins:
      return IconsManager::GetIconPathBig(AwardType::money);
    case PaymentPurpose::Expansion:
      return "Sprite/Icons/zuv_gui_019_quest_item_general_expand";
    case PaymentPurpose::Water:
      return "Sprite/Windows/Common/ZUV_ICON_WaterDrop";
  }
  return {};
}

// An absent text also clears the field, so no words of the template are left in it when it is
// hidden.
void ShowIfGiven(Text& field, const std::optional<std::string>& text) {
  field.SetText(text.value_or(""));
  field.Object().SetActive(text.has_value());
}

}  // namespace

DESCRIBE(BuyConfirmationWindow) {
  BASE(BaseWindow);
  FIELDS(price, image);
  OPERATIONS(OnClickOk);
}

void BuyConfirmationWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  // Kept for the click, where the balance is checked against this same resource.
  cash_ = data.Resource;
  price->SetText(std::to_string(cash_->Count()));
  IconsManager::SetWaitAssetToImage(*image, PictureOfPurpose(data.PayData.Purpose));
  Analytics::Instance->TrackSuperbucksConfirmation(SuperBucksConfirmationEvent::windowConfirmationStart,
                                                   cash_->Count());
}

// The answer is taken aside first, since a window without an animation closes at once.
void BuyConfirmationWindow::OnClickOk() {
  // OnClose gives the cancelled answer from answer_, so the member must be blank before Close;
  // otherwise a click on OK could be reported as a cancellation.
  auto answer = std::exchange(answer_, {});
  Close();
  // With nobody waiting for an answer, neither is the balance looked at nor a success tracked.
  if (!answer.IsOwed()) return;
  // Checked at the click and not in Init, as the balance may change while the window is open.
  if (!TheCurrencies().HaveResource(*cash_)) return answer.Give(PayResult::NotEnough);
  Analytics::Instance->TrackSuperbucksConfirmation(SuperBucksConfirmationEvent::windowConfirmationSuccess,
                                                   cash_->Count());
  answer.Give(PayResult::Success);
}

// --- More copies

BuyUpData::BuyUpData(const Entity& entity, Resources price, int count, Vestra::Callback<bool> onResult)
    : QuestionData("Prefabs/UI/Windows/BuyUpWindow", std::move(onResult)),
      Name(Localization::GetEntityNameTag(entity.Data->Id)),
      Thumb(entity.Data->Thumb()),
      Price(std::move(price)),
      Count(count) {}

DESCRIBE(BuyUpWindow) {
  BASE(BaseWindow);
  FIELDS(counter, title, missing, price, icon, currency);
  OPERATIONS(OnBuyClick);
}

void BuyUpWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  title->SetText(Localization::Loc("#MOBILE_SB_CONFIRM_TEXT1"));
  missing->SetText(Localization::LocEx("#PAY_BUY_UP_TEXT", data.Name));
  // A count of 3 reads x3; a single copy hides the counter.
  ShowIfGiven(*counter, data.Count > 1 ? std::optional(Format("x{}", data.Count)) : std::nullopt);
  IconsManager::SetWaitAssetToImage(*icon, data.Thumb);
  // Only the first resource of the price is shown, and the list must hold at least one.
  price->SetText(std::to_string(data.Price.at(0)->Count()));
  IconsManager::Instance->SetResourceToIcon(*currency, *data.Price.front());
}

void BuyUpWindow::OnBuyClick() {
  result = true;
  Close();
}

// --- Yes or no

DESCRIBE(CheckPayWindow) {
  BASE(BaseWindow);
  FIELDS(Title, Description);
  OPERATIONS(OnClickOk, OnClickNo);
}

void CheckPayWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  ShowIfGiven(*Title, data.TitleText);
  ShowIfGiven(*Description, data.DescriptionText);
}

void CheckPayWindow::CloseWindow(bool value) {
  // Answered before Close, since OnClose offers the fallback no and may run within that call.
  answer_.Give(value);
  Close();
}

// --- Thanks

DESCRIBE(PurchaseSuccessfulWindow) {
  BASE(BaseWindow);
  FIELDS(Header, DescText, CashCount, PortraitImage, RewardAnim, revealed);
  OPERATIONS(PlayUE, FadeOut);
}

void PurchaseSuccessfulWindow::Init(const Data& data) {
  onClose_ = data.OnClose;
  Header->SetText(data.Header);
  DescText->SetText(Localization::Loc("#PAYMENT_SUCCESS"));
  CashCount->SetText(std::to_string(data.Resource->Count()));
  IconsManager::SetWaitAssetToImage(*PortraitImage, data.IconPath);
  OnOpened.Add(this, &PurchaseSuccessfulWindow::PlayUE);
  OnOpened.Add(this, &PurchaseSuccessfulWindow::FadeOut);
}

void PurchaseSuccessfulWindow::PlayUE() {
  if (RewardAnim) RewardAnim->SetTrigger("Open");
}

void PurchaseSuccessfulWindow::FadeOut() {
  // Used both as the wait and as the length of the fade: the group is fully visible a third of a
  // second after this call.
  constexpr float seconds = 1.0f / 6;
  if (revealed) FadeTo(*revealed, 1, seconds).Delayed(seconds);
}

}  // namespace Ostrel
