#include "city/hud/tooltips/animated_tooltip.h"

#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AnimatedTooltip) {
  BASE(Component);
  FIELD(Animator);
  OPERATIONS(OnOpeningEnd, OnClosingEnd);
  described.AddOperation("Close", static_cast<void (AnimatedTooltip::*)()>(&AnimatedTooltip::Close));
}

void AnimatedTooltip::OnWake() {
  if (!Animator) Animator = Object().Find<platform::Animator>();
  canvasGroup = Object().FindOrAdd<CanvasGroup>();
  canvasGroup->SetBlocksTouches(!Animator);
}

void AnimatedTooltip::Init() { opened = !Animator; }

SignalStream AnimatedTooltip::ClosedObservable() { return ValuesOf(OnClosed, *this).First(); }

void AnimatedTooltip::OnOpeningEnd() {
  canvasGroup->SetBlocksTouches(true);
  opened = true;
  if (closingStarted) return Close();
  OnOpened(*this);
}

void AnimatedTooltip::Close(bool withoutAnimation) {
  // What it stands over has gone: it cannot wait for the end of its opening.
  const bool isCutShort = withoutAnimation && !closingStarted;
  closingStarted = true;
  if (!std::exchange(opened, false) && !isCutShort) return;

  canvasGroup->SetBlocksTouches(false);
  OnStartClose(*this);
  OnClose();
  if (withoutAnimation || !Animator || !Animator->IsActive()) return OnClosingEnd();
  Animator->SetTrigger(KEY_CLOSE);
}

void AnimatedTooltip::OnClosingEnd() {
  if (Animator) Animator->SetEnabled(false);
  OnClosed();
  Object().Destroy();
}

}  // namespace Ostrel
