#pragma once

#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/template.h"
#include "platform/stream/stream.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/ui_view.h"

namespace Vestra {

// How the hand points. Places count from the target, in units of a screen of 1080 x 1920.
struct HandOptions {
  std::string id;
  platform::Vector2 offset;
  std::optional<platform::Vector2> moveTo;  // it goes there again and again; without, it pulses
  float angle = 0;                          // at 0 it points to the upper left
  bool isFlip = false;
};

// The one hand by which both games point at something, and which leaves its words readable. It goes as soon
// as the player does anything else.
class GuideHandClick final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideHandClick>);

  static void Spawn(platform::SceneObject& trans, HandOptions options = {});  // on a canvas or on the map
  static void Despawn();
  static bool IsShow() { return static_cast<bool>(_instance); }
  static std::string ShowId() { return _instance ? _instance->options_.id : ""; }
  static bool IsEquals(const platform::SceneObject& trans) {
    return _instance && _instance->_target == &trans;
  }
  static bool PointsInto(const platform::SceneObject& group) {
    return _instance && _instance->_target && _instance->_target->IsBelow(group);
  }
  static platform::Vector2 GetCityScreenPercent(const platform::SceneObject& object);
  static platform::Ptr<platform::Template> GetHandTemplate() {
    return platform::Template::Load("Tutorial/GuideHandClick");
  }

 private:
  void OnEnable() override;
  void OnLateUpdate() override;
  platform::Vector2 BesideWords(platform::Vector2 pixel) const;

  static inline platform::Ref<GuideHandClick> _instance;
  platform::Ref<platform::Image> _imageHand;
  platform::Ref<platform::SceneObject> _hand;

  platform::Ref<platform::SceneObject> _target;
  HandOptions options_;
  float moved_ = 0;  // of its way
};

// For hands that other views carry themselves.
class GuideHandClickAnim final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideHandClickAnim>);

 private:
  void OnWake() override;

  platform::Ref<platform::SceneObject> _hand;
};

// Drags one item onto another, again and again.
class GuideHandMerge final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideHandMerge>);

  static void Spawn(const platform::SceneObject& from, const platform::SceneObject& to);
  static void Despawn();
  static bool IsShow() { return static_cast<bool>(_instance); }

 private:
  void OnLateUpdate() override;

  static inline platform::Ref<GuideHandMerge> _instance;
  platform::Ref<platform::Image> _hand;

  platform::Ref<const platform::SceneObject> from_, to_;
  float moved_ = 0;  // of its way
};

// A hand on a button, which nods for ever or for three seconds.
class GuideHandAnimation final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideHandAnimation>);

  void SetAnimation(int index) { animationType = animations.at(index); }
  void LoopUpAndDown();
  platform::Task<> After3sUpAndDown();  // for three seconds, and then goes

 private:
  void OnEnable() override;
  void OnDisable() override;

  platform::Ref<platform::SceneObject> animRectTransform;
  std::string animationType;
  std::vector<std::string> animations{"循环上下移动", "3秒上下移动"};
  platform::Vector3 originalPos;
};

struct DialogOptions {
  float posY = -769;
  bool isRight = false;  // where the speaker stands
  bool clickBG = false;  // a tap anywhere counts as OK
};

// The guide's speech. It never enters the stack of popups, and goes when that changes.
class GuideDialog final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideDialog>);

  static void Say(std::string_view i2Term, DialogOptions options = {});
  static void Say(std::vector<std::string> i2Terms);  // one after the other
  static void Hide();
  platform::SignalStream ObservableClickOK() const { return _subjectOk; }

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override { _text->SetText(""); }
  void Show(std::string_view i2Term, DialogOptions options);
  void Next();

  platform::Ref<platform::Text> _text;
  platform::Ref<platform::Button> _buttonOK, _bgButton;
  platform::Ref<platform::SceneObject> ContentBG;
  std::vector<platform::Ref<platform::SceneObject>> leftList, rightList;
  platform::Ref<platform::UIView> _uiView;

  std::vector<std::string> _i2Terms;
  platform::Subject<platform::Nothing> _subjectOk;
};

class GuideDialogInventoryEmpty final : public platform::Component {
 public:
  static void Describe(platform::Description<GuideDialogInventoryEmpty>);

 private:
  void OnEnable() override;

  platform::Ref<platform::UIView> _uiView;
};

}  // namespace Vestra
