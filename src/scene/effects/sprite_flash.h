#pragma once

#include "platform/draw/world/renderer.h"
#include "platform/loop/task.h"

namespace Vestra {

// Lets the sprite of its object flash towards a colour, once or again and again. The shared material stays as
// it is.
class SpriteFlash final : public platform::Component {
 public:
  static void Describe(platform::Description<SpriteFlash>);

  void Flash();
  void FlashLoop(bool onOff);  // for ten seconds at least, unless it is switched off
  void SetFlashAmount(float amount);
  void Test_Flash() { Flash(); }

  platform::Color flashColor;
  float flashDuration = 0;  // of one flash, and of each half of the pulse

 private:
  void OnWake() override;
  void OnStart() override;
  void Begin(platform::Task<> flash);
  platform::Task<> FlashOnce();
  platform::Task<> Pulse();
  platform::Task<> Sweep(float from, float to);

  platform::Ptr<platform::Material> mpb;  // the values of this sprite alone
  platform::Ref<platform::Job> running_;
};

}  // namespace Vestra
