#include "app/main_controller.h"

#include <algorithm>

#include "app/hide_application_controller.h"
#include "app/start_controller.h"
#include "city/config/bundles/bundle_manager.h"
#include "city/config/download/haul_progressor.h"
#include "city/hud/status/ping_canvas.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/net/network_controller.h"
#include "city/offer_windows/billing_controller.h"
#include "city/offer_windows/purchase_ui_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/helpers/device.h"
#include "core/text/letters.h"
#include "devtools/debug_controller.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/described.h"
#include "telemetry/ads/show_ad_manager.h"
#include "telemetry/delayed_log_sender.h"
#include "telemetry/kibana_logger.h"
#include "ui/title/save_choice.h"
#include "ui/title/title_popups.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MainController) {
  BASE(Component);
  FIELDS(HideApplicationController, _update, _bannedPopup, _userDataDiff);
}

void MainController::OnWake() {
  GameLoad::OnWake();
  Instance = *this;
  During(Phase::Update).Add(this, &MainController::Advance);
}

// Alone, without the entry of the program, it only offers its services.
void MainController::OnStart() {
  if (!StartController::Instance) return;
  crashController = New<Ostrel::CrashController>();
  crashController->Start(Object().Add<Ostrel::KibanaLogger>());
  Ostrel::DelayedLogSender::Instance->TrySendLogs();
  Object().Add<Ostrel::HaulProgressor>();
  ShowAdManager = New<Ostrel::ShowAdManager>();
  Ostrel::DebugController& options = *Ostrel::DebugController::Instance;
  options.Init();
  if (options.IsForDevelopers) options.SetDebugOptions();
  if (options.DebugUtils) return options.OpenAccountMenu();
  StartGame(DeviceUtils::UDID());
}

void MainController::StartGame(std::string platformId) {
  const auto& start = *StartController::Instance;
  if (platformId.empty() && start.IsLoaded) platformId = start.LastPlatformId;
  if (startRoutine) return;
  // Whatever goes wrong, the player gets a screen that offers to load again.
  const auto arrive = [](Ref<MainController> main, std::string id) -> Task<> {
    try {
      co_await main->StartGameRoutine(std::move(id));
    } catch (...) {
      LogCurrentError();
      main->IsLoading = false;
      Ostrel::UIController::Instance->PingCanvas->SetStatus(Ostrel::NetStatus::ClientExceptionOnInit,
                                                            CurrentErrorText() + "\n" + CurrentErrorStack());
    }
  };
  startRoutine = arrive(*this, std::move(platformId)).OwnedBy(this);
}

void MainController::LaunchedWithCustomParams(std::string_view options) {
  while (!options.empty()) {
    const std::string_view pair = options.substr(0, options.find('&'));
    options.remove_prefix(std::min(options.size(), pair.size() + 1));
    const std::size_t equals = pair.find('=');
    if (equals == std::string_view::npos) continue;
    if (Ostrel::InSmallLetters(pair.substr(0, equals)) != "nan_pid") continue;
    AdvertisingManager->Nanigans.Init(std::string(pair.substr(equals + 1)));
  }
}

void MainController::Advance() {
  if (disposed) return;
  TimerManager->Update();
  if (ShowAdManager) ShowAdManager->Update();
  OnUpdate.RaiseFenced();
}

void MainController::SetAllTutorialCompleted(bool value) {
  allTutorialCompleted = value;
  Preferences().Set("AllTutorialCompleted", value ? 1 : 0);
}

void MainController::Dispose() {
  disposed = true;
  if (ShowAdManager) ShowAdManager->Dispose();
  if (!PlatformId.empty()) StartController::Instance->LastPlatformId = PlatformId;
  if (purchaseUiController) purchaseUiController->Dispose();
  if (const auto windows = Ostrel::WindowManager::Instance) windows->Dispose();
  if (const auto tutorials = Ostrel::TutorialController::Instance) tutorials->Dispose();
  Ostrel::BillingController::Instance->Clear();
  if (const auto map = Ostrel::MapController::Instance) map->Map->ForceClearMap();
  Ostrel::NetworkController::Instance->Dispose();
  Untie();
  StopAllTweens();
  Ostrel::BundleManager::Instance->Dispose();
  if (crashController) crashController->Stop();
  crashController = nullptr;
}

}  // namespace Vestra
