#include "city/windows/widgets/ui_screen_shot_maker.h"

#include "platform/draw/window.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(UIScreenShotMaker) { BASE(Component); }

Ptr<Vestra::RequestResult<>> UIScreenShotMaker::DoScreenshot(SceneObject& holder, int index) {
  if (result) return result;
  result = New<Vestra::RequestResult<>>();
  DestroyScreenshot();
  Capture(holder, index).OwnedBy(this);
  return result;
}

Task<> UIScreenShotMaker::Capture(Ref<SceneObject> holder, int index) {
  co_await EndOfFrame();
  if (holder) {
    const auto picture = New<Sprite>(New<Texture>(Window::Picture()));
    const Ref<Canvas> canvas = Canvas::Around(Object());
    screenshot = SceneObject::Make("UIScreenShot", &canvas->Object());
    screenshot->Add<RectTransform>().SetSize(canvas->Size());
    screenshot->SetParent(&*holder, Keep::World);  // which need not be in the middle
    Image& image = screenshot->Add<Image>();
    image.SetSprite(picture);
    image.SetTouchTarget(false);
    screenshot->SetSiblingIndex(index);
  }
  std::exchange(result, nullptr)->OnResult();
}

void UIScreenShotMaker::DestroyScreenshot() {
  if (screenshot) std::exchange(screenshot, nullptr)->Destroy();
}

}  // namespace Ostrel
