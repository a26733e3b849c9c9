#pragma once

#include "platform/draw/world/renderer.h"

namespace platform {

ENUM(StopAction, None, Disable, Destroy);

// Small pictures that fly out and fade. An effect is such an object with those below it, and it always ends
// unless it loops.
class Particles final : public Renderer {
 public:
  static void Describe(Description<Particles>);

  // Each also for the effects below.
  void Play();
  void Stop();     // no new ones; those on their way fly on
  void Restart();  // from the beginning, without the old ones
  bool IsPlaying() const { return playing_; }
  bool IsAlive() const;  // it plays, or some are still on their way

  float PlayTime() const { return time_; }
  float Duration() const { return duration; }
  float Radius() const { return radius; }
  void SetRadius(float value) { radius = value; }
  void SetSortingOfAll(std::string_view layer, int order);

  struct Particle {
    Vector2 position, velocity;  // of the object's space
    float age = 0, lifetime = 1;
    int number = 0;  // of all that it has sent out
  };
  void Emit(int number);
  std::vector<Particle>& All() { return particles_; }

  void DrawInWorld(DrawList& list) const override;
  void Draw(DrawList& list) const;  // in the object's space: for canvases

 protected:
  Rect LocalBounds() const override;

 private:
  void OnEnable() override;
  void OnUpdate() override;
  void End();
  void DrawPaper(DrawList& list, const Particle& each, const Color& shown) const;
  std::vector<Ref<Particles>> Below() const;

  Ptr<Sprite> sprite;  // none: soft spots of light
  int count = 16;      // over the duration
  float duration = .5f, lifetime = .8f;
  float speed = 3, gravity = 0;  // units a second
  float size = .4f;
  float radius = .3f;  // of the circle that they start from
  Color color;
  std::vector<Color> colors;  // one after the other, in place of the one colour
  bool paper = false;         // small sheets that turn as they fall
  bool loops = false, playsAtOnce = true;
  StopAction stopAction = StopAction::None;

  bool playing_ = false;
  float time_ = 0;
  int emitted_ = 0, serial_ = 0;
  std::vector<Particle> particles_;
};

// A band behind a moving object that fades towards its end.
class TrailRenderer final : public Renderer {
 public:
  static void Describe(Description<TrailRenderer>);
  const Color& StartColor() const { return startColor; }
  const Color& EndColor() const { return endColor; }
  void SetColors(const Color& start, const Color& end) { startColor = start, endColor = end; }
  void Clear() { places_.clear(); }
  void DrawInWorld(DrawList& list) const override;

 protected:
  Rect LocalBounds() const override;

 private:
  struct Place {
    Vector2 at;
    float age;
  };
  void OnLateUpdate() override;

  Color startColor, endColor{1, 1, 1, 0};
  float width = 1, time = .5f;
  std::vector<Place> places_;  // in the world, the newest last
};

}  // namespace platform
