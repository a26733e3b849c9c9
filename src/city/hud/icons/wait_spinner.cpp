/*
 * Turns two frames in the image of its own object, half a second each, until Show puts a picture
 * there. Each load should start with BeginRequest, whose result ties it and lets go of the one
 * before.
 */
#include "city/hud/icons/wait_spinner.h"

#include "city/hud/icons/icons_manager.h"
#include "core/reactive/disposables.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(WaitSpinner) {
  BASE(Component);
  FIELD(spinning);
}

void WaitSpinner::Spin() {
  // A second call while the frames turn leaves their rhythm alone.
  if (turns_.IsActive()) return;
  spinning = true;
  const auto showFrame = [this](std::string_view suffix) {
    Object().Find<Image>()->SetSprite(
        Sprite::Load(Format("{}{}", IconsManager::WAIT_SPINNER_ANIMATOR_CONTROLLER_PATH, suffix)));
  };
  showFrame("");
  turns_ = Sequence()
               .AppendPause(0.5f)
               .AppendCall(this, [showFrame] { showFrame("_over"); })
               .AppendPause(0.5f)
               .AppendCall(this, [showFrame] { showFrame(""); })
               .Repeated(kEndless)
               .OwnedBy(this);
}

void WaitSpinner::Show(Ptr<Sprite> picture) {
  spinning = false;
  // Killed first, or the next turn would cover the picture.
  turns_.Kill();
  Object().Find<Image>()->SetSprite(std::move(picture));
}

Counted& WaitSpinner::BeginRequest() {
  if (request_) request_->Untie();
  request_ = New<Vestra::ObjectDisposable>();
  return *request_;
}

}  // namespace Ostrel
