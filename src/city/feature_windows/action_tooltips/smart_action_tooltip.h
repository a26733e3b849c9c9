#pragma once

#include "city/hud/tooltips/actions/action_tooltip.h"

namespace platform {
class Button;
class RectTransform;
}  // namespace platform

namespace Ostrel {

// Stands below its entity, or above it where there is no room, and closes when anything else happens.
class SmartActionTooltip : public ActionTooltip {
 public:
  static void Describe(platform::Description<SmartActionTooltip>);
  static constexpr float OFFSET_TOP = 20;

  void Init(Ostrel::Entity& entity) override;

 protected:
  platform::Ptr<platform::Counted> untilClose_;
  void OnClose() override;
  void OnLateUpdate() override { UpdatePosition(); }
  void UpdatePosition();

  platform::Ref<platform::RectTransform> BackRect;

 private:
  platform::Ref<platform::SceneObject> TriangleUp, TriangleDown;
  void ComeIntoView();
  float LiftOverFinger() const;

  std::optional<bool> isUp;          // chosen once
  platform::Vector2 fingerFromTop_;  // where it was then, from the building's top corner
};

// The building has no road: a hand shows how to lift it.
class NoRoadTooltip final : public SmartActionTooltip {
 public:
  static void Describe(platform::Description<NoRoadTooltip>);
  static constexpr float DELAY_BETWEEN_HAND_ANIMATIONS = 0.3f;

  void Init(Ostrel::Entity& entity) override;

 private:
  void OnLateUpdate() override;
  void OnClose() override;
  void OnDestroy() override;

  platform::Ref<platform::SceneObject> handAnimation;
};

// What it costs to clear an obstacle.
class RemoveObstaclePriceTooltip final : public ActionTooltip {
 public:
  static void Describe(platform::Description<RemoveObstaclePriceTooltip>);

  bool IsSelected = true;  // the others of several are pale
  platform::Ref<platform::Button> buyButton;

  void Init(Ostrel::Entity& entity) override;

 private:
  void OnLateUpdate() override;
  void ShowPrice();

  platform::Ref<platform::SceneObject> priceLayout, gift;
  float screenBorder = 200, offset = 0;
};

}  // namespace Ostrel
