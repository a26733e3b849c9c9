/*
 * Asks the server at intervals whether this version is still current, and opens the update popup
 * if it is not. OnWake starts the timer, each tick runs one CheckUpdate, and a separate button
 * leads to the store.
 */
#include "ui/restart/update_popup.h"

#include "backend/api/country_code_utils.h"
#include "backend/api/net_work_controller.h"
#include "backend/api/version_packets.h"
#include "core/constants/environment.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UpdatePopup) { BASE(UpdateTitlePopup); }
DESCRIBE(UpdateButton) { BASE(Component); }

void UpdatePopup::OnWake() {
  constexpr float period = 30 * 60, delay = 5;  // seconds
  Instance = *this;
  UpdateTitlePopup::OnWake();
  Every(period, delay).Subscribe(this, [this] { CheckUpdate().OwnedBy(this); });
}

Task<> UpdatePopup::CheckUpdate() {
  const VersionRequest question(co_await CountryCodeUtils::AsyncCountryCodeUtils());
  const auto version = co_await NetWorkController::AsyncPost<VersionResponse>(question);
  // Without a result this check ends silently, and the next tick asks again.
  if (!version.result()) co_return;
  using enum VersionResponse::VersionCheckResult;
  const auto result = version.GetVersionCheckResult(GlobalVars::VersionNumber());
  // The argument tells a forced update from one that is merely offered.
  if (result != None) Show(result == ForceUpdate);
}

void UpdateButton::OnWake() { Object().Find<Button>()->OnClick.Add(this, &UpdateButton::MoveToStore); }
void UpdateButton::MoveToStore() { GameStoreUtils::MoveToStore(); }

}  // namespace Vestra
