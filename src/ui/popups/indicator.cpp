/*
 * Switches the indicator's object on while the count is above zero, and fades it in from nothing
 * in 0.2 s whenever it is enabled.
 */
#include "ui/popups/indicator.h"

#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Indicator) { BASE(Component); }

void Indicator::OnWake() {
  _count.Subscribe(this, [this](int count) { Object().SetActive(count > 0); });
}

void Indicator::OnEnable() {
  CanvasGroup& group = Object().FindOrAdd<CanvasGroup>();
  group.SetAlpha(0);
  fade_ = FadeTo(group, 1, 0.2f);
}

}  // namespace Vestra
