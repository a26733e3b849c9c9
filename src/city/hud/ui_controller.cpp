#include "city/hud/ui_controller.h"

#include "city/hud/status/ping_canvas.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/scenes/application.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(UIController) {
  BASE(Component);
  FIELDS(PingCanvas, WindowManager, Canvas, bundleLoadLayer);
  FIELD(ui).Named("UI");
  FIELD(loadingScreen).Named("LoadingScreen");
}

void UIController::Init() {
  size_ = Canvas->Size();
  const Vector3 scale = Canvas->Object().Scale();
  scale_ = {scale.x, scale.y};
  WindowManager->Init();
}

bool UIController::IsApplicationQuitting() { return !Instance || Application::IsQuitting(); }

}  // namespace Ostrel
