#include "city/feature_windows/rewards/appearing_awards_window.h"

#include "city/windows/widgets/part_award_element.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AppearingAwardsWindow) {
  BASE(BaseWindow);
  FIELDS(Layout, revealed);
  OPERATIONS(PlayUE, FadeOut);
}

void AppearingAwardsWindow::OnWake() {
  BaseWindow::OnWake();
  OnOpened.Add(this, &AppearingAwardsWindow::PlayUE);
}

PartAwardElement& AppearingAwardsWindow::AddElement(const Template& prefab) {
  return *_effects.emplace_back(Instantiate(prefab, &*Layout).Find<PartAwardElement>());
}

void AppearingAwardsWindow::PlayUE() {
  if (_effects.empty()) return FadeOut();
  PartAwardElement& next = *_effects.front();
  _effects.pop_front();
  next.PlayUE({this, &AppearingAwardsWindow::PlayUE});
}

void AppearingAwardsWindow::FadeOut() {
  constexpr float seconds = 1 / 6.0f;
  if (revealed) FadeTo(*revealed, 1, seconds).Delayed(seconds);
}

}  // namespace Ostrel
