#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class CanvasGroup;
class ScrollView;
class ShadowEffect;
}  // namespace platform

namespace Ostrel {

// Which end of a strip rests at the edge of its view.
ENUM(HoldPosition, fisrt, last);

// The image beside it softens one edge of a list.
class FadeElement final : public platform::Component {
 public:
  static void Describe(platform::Description<FadeElement>);
  static constexpr float DURATION = 0.25f;

  void DoFade(bool hidden, bool immediately);

 private:
  platform::Tween tweener;
};

// Shows the soft edge on each side on which there is more to see.
class FadeContainer final : public platform::Component {
 public:
  static void Describe(platform::Description<FadeContainer>);

  void Init(HoldPosition holdPosition) { SetHoldPos(holdPosition, true); }
  void SetHoldPos(HoldPosition holdPosition, bool immediately);
  void SetActive(bool value);

 private:
  void OnEnable() override;
  void OnScrolled(platform::Vector2 position);

  platform::Ref<FadeElement> FirstFade, LastFade;
  HoldPosition curHold = HoldPosition::last;
};

// Fades its children as they leave the view of a list.
class LayoutElementsFader final : public platform::Component {
 public:
  static void Describe(platform::Description<LayoutElementsFader>);

  void Init();  // again when the children have changed

 private:
  void UpdateAlphas();

  platform::Ref<platform::ScrollView> scrollRect;
  float FadeDistanceLeft = 10, FadeDistanceRight = 10, FadeDistanceTop = 10, FadeDistanceBottom = 10;
  std::vector<platform::Ref<platform::CanvasGroup>> canvasGroups;
  platform::Ptr<platform::Tie> scrolling_;
};

// Outlines would show through a text that fades: they turn to one colour instead.
class TextEffectFader final : public platform::Component {
 public:
  static void Describe(platform::Description<TextEffectFader>);

  void UpdateEffectAlpha();

 private:
  void OnStart() override;

  platform::Color FadeColor = platform::Color::White;
  std::vector<std::pair<platform::Ref<platform::ShadowEffect>, platform::Color>> FXdict;
};

}  // namespace Ostrel
