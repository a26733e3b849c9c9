#include "city/windows/window_back.h"

#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

bool CanBeTouched(const SceneObject& object) {
  for (const Ref<CanvasGroup>& group : object.FindAllAbove<CanvasGroup>()) {
    if (!group->BlocksTouches()) return false;
    if (group->IgnoresParents()) break;
  }
  return true;
}

}  // namespace

DESCRIBE(WindowBack) {
  BASE(Component);
  OPERATIONS(OnClick);
}

void WindowBack::Show(Ptr<Sprite> customSprite) {
  const Ref<Image> picture = Object().FindChild("Picture")->Find<Image>();
  picture->SetSprite(std::move(customSprite));
  if (!std::exchange(showed, true)) Fade(1);
}

void WindowBack::Hide() {
  if (std::exchange(showed, false)) Fade(0);
}

void WindowBack::Fade(float alpha) {
  Object().SetActive(true);
  fading_.Kill();
  fading_ = FadeTo(*Object().Find<CanvasGroup>(), alpha, 0.2f).OnCompleted(this, [this] {
    Object().SetActive(showed);
  });
}

void WindowBack::Interactable(bool interactable) {
  Object().Find<CanvasGroup>()->SetInteractable(interactable);
}

void WindowBack::OnClick() { TheWindows().OnClickFreeZone(); }

DESCRIBE(CloseButtonBehaviour) { BASE(Component); }

void CloseButtonBehaviour::OnEnable() {
  if (!WindowManager::Instance) return;
  TheWindows().OnBackButton.Add(TiesWhileActive(), [this] { TryClose(); });
}

void CloseButtonBehaviour::TryClose() {
  Button& button = *Object().Find<Button>();
  const Ref<BaseWindow> window = Object().FindAbove<BaseWindow>();
  if (!button.IsInteractable() || !CanBeTouched(Object()) || TheTutorials().IsActive()) return;
  if (!window || window != TheWindows().CurrentWindow()) return;
  TiesWhileActive().Untie();
  button.Click();
}

}  // namespace Ostrel
