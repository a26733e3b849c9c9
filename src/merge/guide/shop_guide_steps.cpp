#include "merge/guide/shop_guide_steps.h"

#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "merge/board/board_messages.h"
#include "merge/board/merge_board_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/shop_offers.h"
#include "ui/game_messages.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using Ostrel::BankWindow;
using Ostrel::TheWindows;
using Ostrel::WindowManager;

namespace {

constexpr std::string_view firstGift = "FlashSale_0";

Ref<BankWindow> AsBank(const Ref<Ostrel::BaseWindow>& window) {
  return dynamic_cast<BankWindow*>(window.Get());
}
Ref<BankWindow> OpenBank() { return AsBank(TheWindows().CurrentWindow()); }

// How high the guide's words lie when they cover nothing of it.
float RightAbove(SceneObject& object) {
  return RectTransform::Of(object).RectIn(Canvas::Around(object)->Object()).Top() + 66;
}

}  // namespace

void GuideStepShopPurchase::Register() {
  // The bank lets the player in only right after the hint.
  Watch(BoardAppears(), [] { BankWindow::SkipVerify = false; });
  Watch(Merge(BoardAppears(), guide_->ObsPossibleShopSale().Signal()).DelayFrames(1), [this] {
    if (guide_->PossibleShopSale() && IsOnFreeBoard()) Run().OwnedBy(this);
  });
  if (!WindowManager::Instance) return;
  LeadToGift();
  LeadToStack();
}

Task<> GuideStepShopPurchase::Run() {
  co_await Until([this] { return Anchor(ZenId::MergeShopButton).IsActive(); });
  BankWindow::SkipVerify = true;
  GuideHandClick::Spawn(Anchor(ZenId::MergeShopButton),
                        {.offset{-20, -20}, .moveTo = Vector2(-80, -80), .angle = 15, .isFlip = true});
  GuideDialog::Say("MALL_GUIDANCE", {.posY = -341});
  process = Process::ShopShown;
}

void GuideStepShopPurchase::LeadToGift() {
  const auto isFlashSale = [](const ShopTabRefresh& tab) { return tab.Key == DataShop::FlashSale; };
  const SignalStream goodsAppear = Merge(TheWindows().WindowOpenedObservable().Map(AsBank).Present().Signal(),
                                         Receive<ShopTabRefresh>().Filter(isFlashSale).Signal());
  Watch(goodsAppear.DelayFrames(1), [this] {
    if (guide_->PossibleShopSale() && MergeBoardController::Current() == MergeBoardIdent::Main)
      OpenShop().OwnedBy(this);
  });
  // At once, so that the step is saved with the purchase or soon after, and the gift is not free again.
  Watch(Receive<PurchasedMsg>(), [this](const PurchasedMsg& bought) {
    if (bought.ShopKey == firstGift && process >= Process::GiftShown) OnPurchased();
  });
}

Task<> GuideStepShopPurchase::OpenShop() {
  process = Process::GiftShown;
  const Ref<BankWindow> bank = OpenBank();
  const Ref<ShopItemView> gift = bank ? bank->GetItem(firstGift) : nullptr;
  if (!gift) co_return;
  ShopLocal& shop = *TheSave().Shop;
  if (shop.HasBought(firstGift)) {
    shop.SetPurchaseCount(firstGift, 0);
    gift->SetView(DataShop::GetConvertedData(firstGift).value());  // free again
  }
  const Ref<Button> button = gift->GetPurchaseButton();
  co_await Until([&] { return !button || button->Object().IsSwitchedOn(); });
  if (!button) co_return;
  GuideHandClick::Spawn(button->Object(), {.offset{60, 0}, .moveTo = Vector2(102, -56), .angle = -15});
  GuideDialog::Say("MALL_GUIDANCE_2", {.posY = RightAbove(gift->Object())});
}

void GuideStepShopPurchase::OnPurchased() {
  process = Process::Bought;
  GuideDialog::Hide();
  Finish();
  SaveEverywhere();
  InNextFrame(this, [] {
    const Ref<BankWindow> bank = OpenBank();
    if (bank && bank->GetHideButton())
      GuideHandClick::Spawn(bank->GetHideButton()->Object(),
                            {.offset{-25, -65}, .moveTo = Vector2(-83, -123), .isFlip = true});
  });
}

void GuideStepShopPurchase::LeadToStack() {
  TheWindows().WindowClosedObservable().Map(AsBank).Present().Signal().DelayFrames(1).Subscribe(this, [this] {
    if (process == Process::Bought) Slot();
  });
  Receive<ItemStackPop>().Subscribe(this, [this] {
    if (process != Process::StackShown) return;
    process = Process::Nothing;
    GuideHandClick::Despawn();
    GuideDialog::Hide();
  });
}

void GuideStepShopPurchase::Slot() {
  GuideHandClick::Spawn(Anchor(ZenId::StackButton),
                        {.offset{30, -20}, .moveTo = Vector2(85, -88), .angle = -15});
  GuideDialog::Say("MALL_GUIDANCE_3", {.posY = -342});
  process = Process::StackShown;
}

void GuideStepShopSale::Register() {
  const auto isDue = [](ScreenState screen, bool isOpen) {
    return isOpen && screen == ScreenState::MissionGame;
  };
  Watch(
      CombineLatest(isDue, ScreenController::Instance->ScreenState().Values(), guide_->ObsPossibleShopSale())
          .First(std::identity()),
      [this] {
        Finish();
        GuideDialog::Say(std::vector<std::string>{"TUTORIAL_UnlockShopSale", "TUTORIAL_UnlockShopSale2"});
      });
}

}  // namespace Vestra
