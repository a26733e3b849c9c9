#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {

class Particles;

// A band of light that sweeps over the image of its object.
class ShineEffect final : public Graphic {
 public:
  static void Describe(Description<ShineEffect>);
  ShineEffect() { SetTouchTarget(false); }

  void Play();  // from the left edge
  void Stop();
  bool IsPlaying() const { return sweep_.IsPlaying(); }
  // Where the band stands: 0 before the left edge, 1 behind the right one.
  float Factor() const { return factor; }
  void SetFactor(float value) { Change(factor, value); }

  void Draw(DrawList& list, const Rect& rect) const override;

 private:
  void OnEnable() override;
  void OnDisable() override { Stop(); }

  float factor = 0;
  float seconds = .7f, pause = 2;  // of a sweep, and after it
  bool loop = true, playsAtOnce = true;
  Tween sweep_;
};

// Takes the colour from all that its object shows, while it is enabled.
class GreyEffect final : public Component {
 public:
  static void Describe(Description<GreyEffect>);

 private:
  void OnEnable() override { Show(0); }
  void OnDisable() override { Show(1); }
  void Show(float saturation);
};

// Shows the particles of its object and of those below on a canvas, where no camera draws them.
class ParticleGraphic final : public Graphic {
 public:
  static void Describe(Description<ParticleGraphic>);
  ParticleGraphic() { SetTouchTarget(false); }

  float Scale() const { return scale; }  // canvas units for each of the particles' own
  void SetScale(float value) { Change(scale, value); }

  void Draw(DrawList& list, const Rect& rect) const override;

 private:
  void OnLateUpdate() override;

  float scale = 100;
  bool wasAlive_ = false;
};

}  // namespace platform
