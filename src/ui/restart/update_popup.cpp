#include "ui/restart/update_popup.h"

#include "backend/api/country_code_utils.h"
#include "backend/api/net_work_controller.h"
#include "backend/api/version_packets.h"
#include "core/constants/environment.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/ui_view.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UpdatePopup) {
  BASE(Component);
  FIELDS(_buttonUpdate, btn_Hides);
}
DESCRIBE(UpdateButton) { BASE(Component); }

void UpdatePopup::OnWake() {
  constexpr float period = 30 * 60, delay = 5;  // seconds
  Instance = *this;
  _buttonUpdate->OnClick.Add(this, &UpdatePopup::MoveToStore);
  for (const Ref<Button>& button : btn_Hides) {
    button->OnClick.Add(this, [this] { Object().Find<UIView>()->Hide(); });
  }
  Every(period, delay).Subscribe(this, [this] { CheckUpdate().OwnedBy(this); });
}

Task<> UpdatePopup::CheckUpdate() {
  const VersionRequest question(co_await CountryCodeUtils::AsyncCountryCodeUtils());
  const auto version = co_await NetWorkController::AsyncPost<VersionResponse>(question);
  if (!version.result()) co_return;
  using enum VersionResponse::VersionCheckResult;
  const auto result = version.GetVersionCheckResult(GlobalVars::VersionNumber());
  if (result != None) Show(result == ForceUpdate);
}

void UpdatePopup::Show(bool isForceUpdate) {
  if (!HasObject()) return;
  Object().Find<UIView>()->Show();
  for (const Ref<Button>& button : btn_Hides) button->Object().SetActive(!isForceUpdate);
}

void UpdatePopup::MoveToStore() { GameStoreUtils::MoveToStore(); }

void UpdateButton::OnWake() { Object().Find<Button>()->OnClick.Add(this, &UpdateButton::MoveToStore); }
void UpdateButton::MoveToStore() { GameStoreUtils::MoveToStore(); }

}  // namespace Vestra
