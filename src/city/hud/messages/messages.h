#pragma once

#include <optional>

#include "city/hud/messages/base_scale_element.h"
#include "platform/loop/time.h"
#include "platform/stream/event.h"

namespace platform {
class Animator;
class CanvasGroup;
class Image;
class RectTransform;
class Text;
}  // namespace platform

namespace Ostrel {

class Resource;

// A short text that floats over the map or the screen.
class MessageBase : public BaseScaleElement {
 public:
  static void Describe(platform::Description<MessageBase>);

  platform::Event<> OnBeforeDestroy;
  platform::DateTime AppearanceTime;
  platform::Ref<platform::Text> label;

  platform::RectTransform& GetRectTransform() const;  // of its content
  void PlayClose();
  void OnAnimationEnd();

 protected:
  void OnWake() override;
  void OnDestroy() override;

  platform::Ref<platform::Image> img;
  platform::Ref<platform::CanvasGroup> canvasGroup;

 private:
  static constexpr std::string_view KEY_CLOSE = "Close";

  platform::Ref<platform::Animator> animator;
};

class SimpleMessage : public MessageBase {
 public:
  static void Describe(platform::Description<SimpleMessage>);
  static platform::Ref<SimpleMessage> Create(const platform::SceneObject& tr, std::string txt,
                                             const platform::Color& color);

  void SetText(std::string text, const platform::Color& color = platform::Color::White);
};

// Stands on the canvas, over a point of the map.
class SimpleCanvasMessage final : public SimpleMessage {
 public:
  static void Describe(platform::Description<SimpleCanvasMessage>);
  using SimpleMessage::Init;
  void Init(const platform::Vector3& target);

 private:
  void OnLateUpdate() override;
  void OnZoom(float) override {}
  float CurrentScale() const override { return 1; }

  platform::Vector3 targetPosition;
};

// What was gained or spent. It rises and fades, whatever comes after it.
class PictureMessage : public MessageBase {
 public:
  static void Describe(platform::Description<PictureMessage>);
  float Duration = 3, UpSpeed = 50;

  void SetInfo(std::string text, const Resource& res);

 private:
  void OnWake() override;
  void OnUpdate() override;

  float currentLifeTime = 0;
};

class PictureCanvasMessage final : public PictureMessage {
 public:
  static void Describe(platform::Description<PictureCanvasMessage>);
  // Without a position it rises from the pointer.
  static platform::Ref<PictureCanvasMessage> CreateResourseMsg(
      const Resource& res, bool add, std::optional<platform::Vector3> position = {});
  static platform::Ref<PictureCanvasMessage> CreateResourseMsg(
      std::optional<platform::Vector3> position = {});

  void Init(float) override {}  // its size is fixed
};

}  // namespace Ostrel
