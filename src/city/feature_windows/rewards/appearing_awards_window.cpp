/*
 * Plays the queued effects one at a time: PlayUE starts the front one, whose callback removes it
 * and calls PlayUE again, until an empty queue leads to FadeOut.
 */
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
  // Keeps the configured value for FadeOut to restore, and blocks closing by a click until then.
  closesOnClickFree_ = std::exchange(CloseOnClickFree, false);
  OnOpened.Add(this, [this] {
    if (revealed) revealed->Object().SetActive(false);
    PlayUE();
  });
}

// A window that hid this one has broken off the award that was appearing.
void AppearingAwardsWindow::OnEnable() {
  // An award leaves the queue only when it has finished, so the interrupted one is still in front
  // and plays again.
  if (State() == WindowState::Opened && !_effects.empty()) InNextFrame(this, [this] { PlayUE(); });
}

PartAwardElement& AppearingAwardsWindow::AddElement(const Template& prefab) {
  PartAwardElement& element = *Instantiate(prefab, &*Layout).Find<PartAwardElement>();
  Appears(element);
  return element;
}

void AppearingAwardsWindow::PlayUE() {
  if (_effects.empty()) return FadeOut();
  _effects.front()({this, &AppearingAwardsWindow::OnAwardAppeared});
}

void AppearingAwardsWindow::OnAwardAppeared() {
  _effects.pop_front();
  PlayUE();
}

void AppearingAwardsWindow::FadeOut() {
  constexpr float beat = 1 / 6.0f;
  // Closing is allowed after 1/6 second; the rest then fades in for another 1/6.
  InSeconds(beat, this, [this] {
    CloseOnClickFree = closesOnClickFree_;
    if (!revealed) return;
    revealed->Object().SetActive(true);
    FadeTo(*revealed, 1, beat);
  });
}

}  // namespace Ostrel
