/*
 * Shows a balance before and after a conversion, then animates the cash counter of the HUD from
 * one to the other. A pair in the profile puts the window in the queue; Convert picks the
 * animation, and its end leads to CloseAction, which writes a timestamp to the server and closes.
 */
#include "city/feature_windows/paying/cash_conversion_window.h"

#include "city/hud/panels/def_hud.h"
#include "city/hud/ui_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/windows/widgets/changing_counter.h"
#include "city/windows/window_manager.h"
#include "core/time/time_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CashConversionWindow) {
  BASE(BaseWindow);
  FIELDS(CashBefore, CashAfter, panel);
  OPERATIONS(Convert);
}

static constexpr std::string_view kDenomination = "cash_denomination";

static ChangingCounter& CashCounter() { return *UIController::Instance->ProfileHud().CashField; }

void CashConversionWindow::AddToQueueIfDue(const JsonObject& profile) {
  const std::optional<JsonArray> amounts = profile.GetArray(kDenomination);
  // A missing key or a list of another length means that nothing is due.
  if (!amounts || amounts->Size() != 2) return;
  TheWindows().AddWindowToQueue<CashConversionWindow>(
      PREFAB_PATH, [before = (*amounts)[0].ToInt(), after = (*amounts)[1].ToInt()](
                       CashConversionWindow& window) { window.Init(before, after); });
}

void CashConversionWindow::Init(int before, int after) {
  beforeValue = before;
  afterValue = after;
  CashBefore->SetText(std::to_string(before));
  CashAfter->SetText(std::to_string(after));
}

void CashConversionWindow::Convert() {
  panel->SetActive(false);
  if (afterValue == beforeValue) return CloseAction();
  // The HUD is first set back to the old amount. From 100 to 250 the award shows 150 and then
  // AddCashAction sets 250; from 250 to 100 there is nothing to award, so AddCashAction runs at
  // once. Equal amounts have already gone straight to CloseAction.
  CashCounter().Init(beforeValue);
  if (afterValue < beforeValue) return AddCashAction();
  AwardController::Instance->GiveFakeAwards({New<Resource>(AwardType::cash, afterValue - beforeValue)},
                                            {this, &CashConversionWindow::AddCashAction}, true);
}

void CashConversionWindow::AddCashAction() {
  // Added before the counter is set going, so that its completion cannot be missed.
  CashCounter().OnCompleted.Add(this, &CashConversionWindow::CloseAction);
  UIController::Instance->ProfileHud().FakeCurrency(AwardType::cash, afterValue);
}

void CashConversionWindow::CloseAction() {
  CashCounter().OnCompleted.Remove(this, &CashConversionWindow::CloseAction);
  const std::int64_t now = Vestra::TheTime().ClientTimeToServerTimestampSec(DateTime::Now());
  // Stores a plain number under the key where AddToQueueIfDue looks for a pair.
  CityServer().SetVar(kDenomination, now);
  Close();
}

}  // namespace Ostrel
