#include "city/hud/tooltips/states/tooltip_base.h"

#include <cmath>

#include "city/hud/effects/tween_controller.h"
#include "city/map/grid/culling.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/map_object.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/shapes/collider.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"

namespace Ostrel {

using namespace platform;

namespace {

class CanvasTooltipRenderer final : public TooltipBaseRenderer {
 public:
  CanvasTooltipRenderer(const Tween& tween, Canvas& canvas) : TooltipBaseRenderer(tween, canvas) {}
  MinMax CullingBounds() const override {
    return MinMax(Rect::Around(renderer->Object().Position().XY(), {2, 2}));
  }
};

class SpriteTooltipRenderer final : public TooltipBaseRenderer {
 public:
  SpriteTooltipRenderer(const Tween& tween, SpriteRenderer& sprite) : TooltipBaseRenderer(tween, sprite) {}
  MinMax CullingBounds() const override { return MinMax(static_cast<SpriteRenderer&>(*renderer).Bounds()); }
};

}  // namespace

Ptr<TooltipBaseRenderer> TooltipBaseRenderer::CreatRenderer(const Tween& tooltipTween, SceneObject& go) {
  Ptr<TooltipBaseRenderer> made;
  if (const auto sprite = go.Find<SpriteRenderer>()) {
    made = New<SpriteTooltipRenderer>(tooltipTween, *sprite);
  } else if (const auto canvas = go.Find<Canvas>()) {
    made = New<CanvasTooltipRenderer>(tooltipTween, *canvas);
  }
  if (made) tooltipTween.Pause();  // until it is seen
  return made;
}

void TooltipBaseRenderer::OnCullingVisible(bool inView) {
  if (std::exchange(cullingVisible_, inView) == inView) return;
  if (inView) {
    tooltipTween.Play();
  } else {
    tooltipTween.Pause();
  }
  CheckVisibility();
}

void TooltipBaseRenderer::CheckVisibility() {
  if (!renderer) return;
  renderer->SetEnabled(cullingVisible_ && visible);
  if (const auto touchArea = renderer->Object().Find<Collider>())
    touchArea->SetEnabled(renderer->IsEnabled());
}

DESCRIBE(TooltipBase) { BASE(Component); }

void TooltipBase::OnWake() {
  spriteRenderer = Object().FindBelow<SpriteRenderer>(Inactive::Include);
  canvasGroup = Object().Find<CanvasGroup>();
  if (spriteRenderer || canvasGroup) return;
  if (Object().Find<Graphic>()) {
    canvasGroup = Object().Add<CanvasGroup>();
    return;
  }
  Vestra::Report::Error(
      "automatic adding of components to animate alpha failed. Please, add CanvasGroup or SpriteRenderer "
      "manually, gameobject " +
      Object().Name());
  spriteRenderer = Object().Add<SpriteRenderer>();
}

void TooltipBase::OnDestroy() {
  tooltipTween.Kill();
  RemoveFromCulling();
}

Tween TooltipBase::CreateTween() { return CreateBounceTween(Object()); }

Tween TooltipBase::CreateBounceTween(SceneObject& transform) {
  return MoveLocalYTo(transform, transform.LocalPosition().y + 20, 0.759f)
      .Eased(Ease::OutQuad)
      .Repeated(kEndless, Loop::ThereAndBack);
}

void TooltipBase::SetTooltipTween(const Tween& tween) {
  RemoveFromCulling();
  tooltipTween = tween;
  cullingRenderer = TooltipBaseRenderer::CreatRenderer(tween, Object());
  AddToCulling();
  CheckVisibility();
}

void TooltipBase::AddToCulling() {
  if (cullingRenderer) TheMap().Culling->AddToCulling(*cullingRenderer);
}

void TooltipBase::RemoveFromCulling() {
  const auto maps = MapController::Instance;
  if (cullingRenderer && maps && maps->Map && maps->Map->Culling)
    maps->Map->Culling->RemoveFromCulling(*cullingRenderer);
}

void TooltipBase::CheckVisibility() {
  if (!cullingRenderer) return;
  cullingRenderer->SetVisible(type == TooltipType::disabled || MapInput().InputMode() != InputMode::Building);
  cullingRenderer->CheckVisibility();
}

float TooltipBase::Alpha() const {
  return spriteRenderer ? spriteRenderer->GetColor().a : canvasGroup->Alpha();
}

void TooltipBase::SetAlpha(float alpha) {
  if (spriteRenderer) return spriteRenderer->SetAlpha(alpha);
  canvasGroup->SetAlpha(alpha);
}

void TooltipBase::ShowTooltip(bool show) {
  constexpr float fullFade = 0.3f;
  if (std::exchange(isShown, show) == show) return;
  const float target = show ? 1 : 0;
  TweenController::Instance->AbortAllTweens(Object());
  Object().SetActive(true);
  const Tween fade = Animate(this, Alpha(), target, std::abs(Alpha() - target) * fullFade,
                             [this](float alpha) { SetAlpha(alpha); });
  TweenController::Instance->AddTween(fade.OnCompleted(this, [this] { Object().SetActive(isShown); }),
                                      Object());
}

}  // namespace Ostrel
