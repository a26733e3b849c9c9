/*
 * Shows the thanks for purchases once the store is ready and sees that their resources are given
 * exactly where that is still to be done. Each result passes through a row of early returns, which
 * drop failures, purchases without resources and those that another window answers for. What
 * remains gets either the plain reward window or the one made for a single bank product. Steps are
 * logged on the way through LogPayment.
 */
#include "city/offer_windows/purchase_ui_controller.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/prices/bank_db.h"
#include "city/feature_windows/message_window.h"
#include "city/feature_windows/paying/confirmation_windows.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/offer_windows/billing_controller.h"
#include "city/offer_windows/payment_log.h"
#include "city/profile/award_controller.h"
#include "city/windows/window_manager.h"

namespace Ostrel {

using namespace platform;

PurchaseUiController::PurchaseUiController(BillingController& billing) : billing(billing) {}

void PurchaseUiController::StartTracking() {
  const auto listen = [this] {
    // The listener must be in place before StartCrediting, or results that arrive at once would go
    // unheard.
    billing->OnPurchaseResult.Add(this, &PurchaseUiController::OnPurchaseResult);
    billing->StartCrediting();
  };
  billing->InitializedObservable().Subscribe(this, listen, nullptr,
                                             [] { /* a store that fails sells nothing */ });
}

void PurchaseUiController::OnPurchaseResult(const std::string& productId, const PurchaseResult& result) {
  LogPayment(productId, PaymentStep::Heard);
  if (result.Status != PurchaseStatus::Success) return;
  // There is nothing to give here, but a restored purchase comes without any click just before it,
  // so the player is at least told that it has arrived.
  if (result.Resources.empty()) {  // the merge game gives them
    if (result.IsRestoringPurchase)
      TheWindows().AddWindowToQueue(
          MessageWindow::Data(Localization::Loc("#PURCHASE_HAS_ARRIVED"), MessageButtons::OK));
    return;
  }
  // A restored purchase is thanked for in any case. A fresh one is left out when its result says
  // that no default window is wanted.
  if (!result.IsRestoringPurchase && !result.IsShowingDefaultSuccessWindow) return;
  LogPayment(productId, PaymentStep::WindowOpened);
  const auto rate = TheDataBase().BankDB->GetRateByProductId(productId);
  // The special window needs a known bank product and exactly one resource. Two resources, or a
  // product without a rate, go to the general reward window.
  if (!rate || result.Resources.size() != 1) {
    auto thanks = RewardWindow::DeprecatedCreate(result.Resources);
    // Without its callback the window only shows the resources, so those already given are not
    // given twice.
    if (result.AreResourcesGiven) thanks.Callback = {};
    return RewardWindow::Show(thanks);
  }
  // Copies the id and the result, because the window waits in a queue and both references may be
  // gone when it closes.
  const auto give = [productId, result] {
    LogPayment(productId, PaymentStep::WindowClosed);
    if (!result.AreResourcesGiven) AwardController::GiveAwards(result.Resources, ShowAwardType::drop);
  };
  TheWindows().AddWindowToQueue(PurchaseSuccessfulWindow::Data(Localization::Loc(rate->IAP_Name),
                                                               "Sprite/Windows/BankWindow/" + rate->Icon,
                                                               result.Resources.front(), {this, give}));
}

}  // namespace Ostrel
