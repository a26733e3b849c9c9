#pragma once

#include "platform/scenes/component.h"
#include "platform/scenes/template.h"
#include "platform/stream/event.h"
#include "platform/stream/stream.h"

namespace platform {
class Animator;
class CanvasGroup;
}  // namespace platform

namespace Ostrel {

// A tooltip that opens and closes with an animation, and takes touches in between.
class AnimatedTooltip : public platform::Component {
 public:
  static void Describe(platform::Description<AnimatedTooltip>);
  static constexpr std::string_view KEY_CLOSE = "close";

  platform::Event<AnimatedTooltip&> OnOpened, OnStartClose;
  platform::Event<> OnClosed;  // just before its object goes
  platform::SignalStream ClosedObservable();

  bool Opened() const { return opened; }
  bool ClosingStarted() const { return closingStarted; }
  void Close() { Close(false); }
  void Close(bool withoutAnimation);  // one that is still opening closes when that is over

  // The animations end with these.
  void OnOpeningEnd();
  void OnClosingEnd();

 protected:
  void Init();
  void OnWake() override;
  virtual void OnClose() {}

  platform::Ref<platform::Animator> Animator;
  platform::Ref<platform::CanvasGroup> canvasGroup;

 private:
  bool opened = false, closingStarted = false;
};

}  // namespace Ostrel
