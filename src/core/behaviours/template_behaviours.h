#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"

namespace platform {
class Camera;
class Sprite;
class Text;
}  // namespace platform

// What templates put on their objects to have one small thing done.
namespace Vestra {

// A camera that is dragged, glides on, and comes closer with the wheel.
class SimpleCamera final : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleCamera>);

 private:
  void OnWake() override;
  void OnUpdate() override;

  platform::Ref<platform::Camera> cam;
  platform::Vector3 startPoint, delta;
  float orthographicSize = 0;
};

// A text whose words are the name of another object too.
class DummyText final : public platform::Component {
 public:
  static void Describe(platform::Description<DummyText>);
  void SetText(const std::string& text);

 private:
  platform::Ref<platform::Text> Text;
  platform::Ref<platform::SceneObject> dummyCube;
};

// Turns its object evenly.
class SimpleRotator final : public platform::Component {
 public:
  static void Describe(platform::Description<SimpleRotator>);
  void Start();
  void Stop();  // and back to where it began

 private:
  void OnStart() override { Start(); }
  void OnUpdate() override;

  platform::Vector3 _axis = platform::Vector3::Forward;
  float _rotationSpeed = 90;  // degrees a second
  bool _running = false;
  platform::Quaternion _orignalRotation;
};

// Lets touches through to what lies behind its object.
class BlockCanvasRaycast final : public platform::Component, public platform::ITouchFilter {
 public:
  static void Describe(platform::Description<BlockCanvasRaycast>);
  bool TakesTouch(platform::Vector2) const override { return false; }
};

// Another picture while the toggle beside it is on.
class SwapImageToggle final : public platform::Component {
 public:
  static void Describe(platform::Description<SwapImageToggle>);

 private:
  void OnWake() override;
  void Show(bool on);

  platform::Ptr<platform::Sprite> OnSprite, OffSprite;
};

// Only one finger counts while it is active.
class MultiTouchDisabled final : public platform::Component {
 public:
  static void Describe(platform::Description<MultiTouchDisabled>);

 private:
  void OnEnable() override;
  void OnDisable() override;
};

// Keeps its rectangle out of the corners and notches of the screen.
class SafeAreaUtils final : public platform::Component {
 public:
  static void Describe(platform::Description<SafeAreaUtils>);

 private:
  void OnWake() override;
};

// An effect that ends when its particles, or else its animation, have run through.
class EndingEffect : public platform::Component {
 public:
  static void Describe(platform::Description<EndingEffect>);

 protected:
  virtual void End() = 0;

 private:
  void OnUpdate() override;
  bool HasEnded() const;
};

class AutoHideEffect final : public EndingEffect {
 public:
  static void Describe(platform::Description<AutoHideEffect>);

 private:
  void End() override { Object().SetActive(false); }
};

class LeanPoolDespawnEffect final : public EndingEffect {
 public:
  static void Describe(platform::Description<LeanPoolDespawnEffect>);

 private:
  void End() override;
};

}  // namespace Vestra
