#pragma once

#include "city/entities/rendering/cullable.h"
#include "city/hud/tooltips/tooltip_type.h"
#include "platform/motion/tweens/tween.h"
#include "platform/scenes/component.h"

namespace platform {
class Canvas;
class CanvasGroup;
class SpriteRenderer;
}  // namespace platform

namespace Ostrel {

// Draws and moves a tooltip only while it is wanted and on the screen.
class TooltipBaseRenderer : public platform::Counted, public ICullable {
 public:
  // By what the object itself is drawn with; empty when that is neither a sprite nor a canvas.
  static platform::Ptr<TooltipBaseRenderer> CreatRenderer(const platform::Tween& tooltipTween,
                                                          platform::SceneObject& go);

  void OnCullingVisible(bool inView) override;
  bool CullingVisible() const { return cullingVisible_; }
  void SetVisible(bool value) { visible = value; }
  void CheckVisibility();

 protected:
  TooltipBaseRenderer(const platform::Tween& tooltipTween, platform::Component& renderer)
      : renderer(renderer), tooltipTween(tooltipTween) {}

  const platform::Ref<platform::Component> renderer;

 private:
  platform::Tween tooltipTween;
  bool visible = false, cullingVisible_ = false;
};

// Bounces over an entity and tells what that is doing.
class TooltipBase : public platform::Component {
 public:
  static void Describe(platform::Description<TooltipBase>);

  TooltipType Type() const { return type; }
  void SetType(TooltipType value) { type = value; }
  virtual platform::Tween CreateTween();
  void SetTooltipTween(const platform::Tween& tween);  // from now on it is culled

  void ShowTooltip(bool show);  // fades
  void SetAlpha(float alpha);
  void CheckVisibility();  // while the player builds, only a missing road is shown

  const platform::Ptr<TooltipBaseRenderer>& CullingRenderer() const { return cullingRenderer; }
  void AddToCulling();
  void RemoveFromCulling();

 protected:
  void OnWake() override;
  void OnDestroy() override;
  static platform::Tween CreateBounceTween(platform::SceneObject& transform);

 private:
  float Alpha() const;

  platform::Ptr<TooltipBaseRenderer> cullingRenderer;
  TooltipType type = TooltipType::money;
  bool isShown = true;
  platform::Tween tooltipTween;
  platform::Ref<platform::SpriteRenderer> spriteRenderer;
  platform::Ref<platform::CanvasGroup> canvasGroup;  // where there is no sprite
};

}  // namespace Ostrel
