#include "city/feature_windows/paying/not_enough_cash_window.h"

#include "city/config/languages/localization_component.h"
#include "city/economy/currency_manager.h"
#include "city/offer_windows/bank/bank_sale_windows.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/object/places.h"
#include "platform/ui/graphics/text.h"
#include "scene/localized_text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(NotEnoughCashWindow) {
  BASE(BaseWindow);
  FIELDS(title, count, hint, dailyCash, bankButton);
  OPERATIONS(GoToBank);
}

void NotEnoughCashWindow::Init(const Data& data) {
  answer_.Owe(*this, data);
  needCount_ = data.NeedCount;
  opensBank_ = data.OpenBank;
  dailyCash->Init(*this);
  bankButton->SetActive(BankWindow::IsOpenToPlayer());
  if (!BankWindow::IsOpenToPlayer())
    hint->SetAsFunc([] { return Vestra::AppUtils::I2Format(BankWindow::TermOfOpening()); });
  title->SetText(
      Fill(Localization::Loc("#INADEQUATE", "main", "singular", false), Localization::Loc("#CONSUME_10031")));
  WindowManager->OnActiveWindowChanged.Add(this, &NotEnoughCashWindow::OnActiveWindowChanged);
  TheCurrencies()
      .ObserveResourceCount(ResourceType(AwardType::cash))
      .Subscribe(this, &NotEnoughCashWindow::OnCashChanged);
}

// Under the bank it waits until it is in front again.
void NotEnoughCashWindow::OnCashChanged(int have) {
  Utils::SetCounterColorsWithOutline(*count, have, needCount_, false, false);
  isEnough_ = have >= needCount_;
  if (!isEnough_ || WindowManager->CurrentWindow() != this) return;
  result = Result::Enough;
  Close();
}

void NotEnoughCashWindow::WindowComeOnTop() {
  if (isEnough_) result = Result::Enough;
}

void NotEnoughCashWindow::OnActiveWindowChanged(Ref<BaseWindow> window) {
  if (window == this && result == Result::Enough) Close();
}

void NotEnoughCashWindow::GoToBank() {
  // Diamonds that drop on the map would wait for this window to close, and this window for them.
  if (opensBank_ && !BankWindow::Opened) return BankWindow::OpenWindowOnTop(BankType::Cash, true);
  result = Result::BankButtonClicked;
  Close();
}

}  // namespace Ostrel
