#include "city/windows/window_manager.h"

#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "ui/popups/back_button_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::BackButtonController;

DESCRIBE(WindowManager) { BASE(Component); }

void WindowManager::OnWake() { Instance = *this; }

void WindowManager::Init() {
  UIView::ListenToBackKey();
  Receive<ViewButtonMessage>()
      .Filter([](const ViewButtonMessage& message) { return message.button == "Back"; })
      .Subscribe(this, [this] { OnBackKey(); });
}

bool WindowManager::IsPopLastByBackButton() {
  return BackButtonController::Instance && BackButtonController::Instance->PopLastByBackButton();
}

bool WindowManager::IsAnyScreenTransition() {
  return BackButtonController::Instance && BackButtonController::Instance->IsAnyScreenTransition();
}

void WindowManager::OnBackKey() {
  if (!IsPopLastByBackButton()) IsAnyScreenTransition();
}

}  // namespace Ostrel
