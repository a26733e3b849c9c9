/*
 * Animates a number in the material values of one sprite by tasks that go on frame by frame. Flash
 * and FlashLoop start theirs through Begin, which stops the running one first, so that two never
 * write the amount in turn. OnWake has to create mpb before a colour or an amount can be set.
 */
#include "scene/effects/sprite_flash.h"

#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

using namespace platform;

namespace {
constexpr std::string_view FlashAmount = "_FlashAmount", FlashColor = "_FlashColor";
}

DESCRIBE(SpriteFlash) {
  BASE(Component);
  FIELDS(flashColor, flashDuration);
  OPERATIONS(Flash, FlashLoop, Test_Flash);
}

void SpriteFlash::OnWake() {
  SpriteRenderer& sprite = *Object().Find<SpriteRenderer>();
  mpb = sprite.OwnValues();
  // A copy, so that the flash does not show on other sprites with the same shared material.
  if (!mpb) mpb = sprite.SharedMaterial() ? sprite.SharedMaterial()->Copy() : New<Material>();
  sprite.SetOwnValues(mpb);
}

void SpriteFlash::OnStart() { mpb->SetColor(FlashColor, flashColor); }

void SpriteFlash::SetFlashAmount(float amount) { mpb->SetNumber(FlashAmount, amount); }

void SpriteFlash::Flash() { Begin(FlashOnce()); }

void SpriteFlash::FlashLoop(bool onOff) {
  if (onOff) return Begin(Pulse());
  SetFlashAmount(0);
  if (running_) running_->Stop();
}

void SpriteFlash::Begin(Task<> flash) {
  if (running_) running_->Stop();
  running_ = flash.WhileActive(this);
}

Task<> SpriteFlash::FlashOnce() { co_await Sweep(1, 0); }

Task<> SpriteFlash::Pulse() {
  // With frames of 0.1 seconds and halves of one second, each half adds just 0.1 to passed, so
  // about 100 halves run.
  constexpr float longest = 10, peak = 0.5f;
  bool falls = true;
  // Only the last frame of each half counts, so that it goes on much longer than that.
  for (float passed = 0; passed < longest; passed += FrameStep()) {
    co_await Sweep(falls ? peak : 0, falls ? 0 : peak);
    // Sweep does not wait when there is no duration; without this wait the whole pulse would run
    // within one frame.
    if (flashDuration <= 0) co_await NextFrame();
    falls = !falls;
  }
}

Task<> SpriteFlash::Sweep(float from, float to) {
  for (float time = 0; time < flashDuration; co_await NextFrame()) {
    time += FrameStep();
    SetFlashAmount(Lerp(from, to, time / flashDuration));
  }
  // The last step may overshoot or be skipped for a duration of 0; this sets the exact end in both
  // cases.
  SetFlashAmount(to);
}

}  // namespace Vestra
