#include "city/tutorials/hole.h"

#include <algorithm>
#include <cmath>

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/widgets/widget_extensions.h"
#include "devtools/debug_controller.h"
#include "platform/draw/window.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(Hole) {
  BASE(Component);
  FIELDS(HoleView, HoldHolder, Arrow, Hand, HandLongClick, Top, Bot, Left, Right, Back);
  OPERATIONS(OnArrowClick, OnClickOutside);
}

namespace {

constexpr float toRadians = kPi / 180;

Rect Spanning(Vector2 a, Vector2 b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Rect Around(Vector2 center, Vector2 size) { return Spanning(center - size / 2, center + size / 2); }

const IMovingView* MovingViewOf(const EntityBehaviour& entity) {
  return dynamic_cast<const IMovingView*>(entity.EntityView.Get());
}

}  // namespace

void TutorialButtonShake::Set(Button& shaken) {
  ResetButton();
  button = RectTransform::Of(shaken.Object());
  pivot = button->Pivot();
  angle_ = shaken.Object().LocalAngle();
  Vestra::RectTransformExtensions::SetPivot(*button, {0.5f, 0.5f}, false);
  constexpr float degrees = 3, seconds = 0.6f;
  shaking_ = Animate(shaken, 0.0f, 360.0f, seconds,
                     [object = Ref(shaken.Object()), rest = angle_](float phase) {
                       object->SetLocalAngle(rest + degrees * std::sin(phase * toRadians));
                     })
                 .Eased(Ease::Linear)
                 .Repeated(kEndless);
  TutorialButtonShake& shake = *this;  // a member of the hole
  handler = shaken.OnClick.Add(TheTutorials().Hole, [&shake] { shake.ResetButton(); });
}

void TutorialButtonShake::ResetButton() {
  shaking_.Kill();
  if (handler) std::exchange(handler, {})->Cut();
  if (!button) return;
  button->Object().SetLocalAngle(angle_);
  Vestra::RectTransformExtensions::SetPivot(*std::exchange(button, {}), pivot, false);
}

// --- Its state

void Hole::Init() {
  SetHoleType(HoleType::Arrow);
  Object().SetActive(false);
  const auto aimAgain = [this] {
    for (const Vestra::Callback<>& aim : aims_) aim();
  };
  // The camera needs a frame to find its new view.
  Window::OnResize().Add(this, [this, aimAgain] { InSeconds(0, this, aimAgain); });
}

void Hole::SetHoleType(Ostrel::HoleType type) {
  holeType = type;
  Arrow->SetActive(type == HoleType::Arrow);
  Hand->SetActive(type == HoleType::Hand);
  HandLongClick->SetActive(type == HoleType::HandLongClick);
}

void Hole::Reuse() {
  aims_.clear();
  attachView = nullptr;
  SkipByAnyClick(false);
  EnableArrowClickability(false);
  onArrowClick = onArrowOutside = {};
  usedOnText = false;
}

void Hole::Deactivate() {
  if (attachView) TheCamera().SetAttachmentObject({});
  Reuse();
  entityBlinkingTween.Kill();
  Object().SetActive(false);
  EntityShowBorder.RemoveHighlight();
  PlaceForEntityShow.Deactivate();
  tutorialButtonShake.ResetButton();
}

// --- Taps. Their callbacks may give the hole new ones.

void Hole::OnArrowClick() {
  const Vestra::Callback<> action = onArrowClick;
  if (action) return action();
  OnClickOutside();
}

void Hole::OnClickOutside() {
  const Vestra::Callback<> action = onArrowOutside;
  if (action) return action();
  TheTutorials().EndCurrentTutorial(true);
}

// Who turns the wheel in a window wants to see more of it. That leaves the lesson, as a tap beside it does.
void Hole::OnScroll(const PointerEvent& event) {
  if (!LetsGo() || !TheWindows().IsAnyWindowOpen()) return;
  OnClickOutside();
  if (!Object().IsActive()) EventSystem::Scroll(event.pointer, event.position, event.delta);
}

void Hole::EnableArrowClickability(bool enable) {
  Arrow->Find<Image>()->SetTouchTarget(enable);
  Arrow->Find<Button>()->SetInteractable(enable);
}

void Hole::SkipByAnyClick(bool enable) {
  Back->Object().Find<Image>()->SetEnabled(enable);
  Back->Object().Find<Button>()->SetEnabled(enable);
}

// --- The mask

void Hole::SetBlockingArea(const Rect& area, bool canPass, std::optional<Color> color) {
  Object().MoveLast();
  Object().SetActive(true);
  canPass_ = canPass;
  const Rect all = Back->LocalRect();
  const float left = std::clamp(area.x, all.x, all.Right()),
              right = std::clamp(area.Right(), left, all.Right());
  const float foot = std::clamp(area.y, all.y, all.Top()), top = std::clamp(area.Top(), foot, all.Top());
  // Each holds on to its edges of the screen, so the mask stays closed when the window grows.
  const auto place = [&](RectTransform& panel, Vector2 anchorMin, Vector2 anchorMax, Vector2 min,
                         Vector2 max) {
    panel.SetAnchors(anchorMin, anchorMax);
    panel.SetOffsets(min, max);
    const Vector2 size = panel.Size();
    panel.Object().SetActive(size.x > 0 && size.y > 0);  // beside a target at the edge there is nothing
    panel.Object().Find<Button>()->SetInteractable(canPass);
    const bool isDebugged = DebugController::Instance->ShowHoleColor;
    panel.Object().Find<Image>()->SetColor(color.value_or(isDebugged ? Color{1, 1, 1, 0.5f} : Color::Clear));
  };
  place(*Top, {0, 0.5f}, {1, 1}, {0, top}, {});
  place(*Bot, {0, 0}, {1, 0.5f}, {}, {0, foot});
  place(*Left, {0, 0.5f}, {0.5f, 0.5f}, {0, foot}, {left, top});
  place(*Right, {0.5f, 0.5f}, {1, 0.5f}, {right, foot}, {0, top});
}

void Hole::SetHoleTo(const Rect& area, float angle, bool canPass) {
  SetBlockingArea(area, canPass);
  PointAt(area.Center(), area.Size(), angle);
}

void Hole::Aim(Vestra::Callback<> aim) {
  aims_.push_back(aim);
  aim();
}

// --- On the canvas

Rect Hole::AreaOf(const RectTransform& element) const {
  const bool isOnMap = element.Object().IsBelow(TheMap().Object());
  if (!isOnMap) return element.RectIn(Object());
  const RectTransform::Corners corners = element.WorldCorners();
  return Spanning(FromMap(corners.bottomLeft), FromMap(corners.topRight));
}

void Hole::SetTo(const RectTransform& target, const HoleOptions& options) {
  Aim({this, [this, aimed = Ref(target), options] {
         if (aimed) AimAt(*aimed, options);
       }});
}

void Hole::AimAt(const RectTransform& target, const HoleOptions& options) {
  RebuildLayout();
  const Rect own = AreaOf(target);
  const Rect area =
      options.area ? AreaOf(*options.area) : Around(own.Center(), own.Size() * options.sizeScale.value_or(1));
  SetBlockingArea(area, options.canPass, options.maskColor);
  PointAt(own.Center(), area.Size(), options.side);
}

void Hole::SetTo(Button& button, HoleOptions options) {
  HoldHolder->SetActive(options.isShow);
  SetToButton(button, options.shakeEnabled, options.canClickMask);
  options.sizeScale = options.sizeScale.value_or(2);
  SetTo(RectTransform::Of(button.Object()), options);
}

void Hole::SetToButton(Button& button, bool shakeEnabled, bool canClickMask) {
  if (!button.Interactable()) return;
  EnableArrowClickability(true);
  onArrowClick = {button, &Button::Click};
  if (shakeEnabled) tutorialButtonShake.Set(button);
  if (canClickMask) onArrowOutside = onArrowClick;
}

void Hole::SetTo(Toggle& toggle, HoleOptions options) {
  if (toggle.Interactable()) {
    EnableArrowClickability(true);
    onArrowClick = {toggle, [flipped = Ref(toggle)] { flipped->SetOn(!flipped->IsOn()); }};
  }
  options.sizeScale = options.sizeScale.value_or(2);
  SetTo(RectTransform::Of(toggle.Object()), options);
}

void Hole::SetTo(Text& text, HoleOptions options) {
  usedOnText = true;
  options.sizeScale = options.sizeScale.value_or(2);
  SetTo(RectTransform::Of(text.Object()), options);
}

// --- On the map

Vector2 Hole::FromMap(const Vector3& world) const {
  return MapUtils::MakeCanvasRectTransformFromWorld(world).XY();
}

Rect Hole::AreaOf(const EntityBehaviour& entity) const {
  const MinMax bounds = entity.EntityView->CullingBounds();
  Rect area = Spanning(FromMap(bounds.min.ToVector2()), FromMap(bounds.max.ToVector2()));
  const float middle = FromMap(entity.Object().Position()).x;
  if (EntityShowBorder.IsValid()) {
    area.x = EntityShowBorder.ScreenRect.x;
    area.width = EntityShowBorder.ScreenRect.width;
  } else if (middle > area.x && middle < area.Right()) {
    area.width = 2 * (middle - area.x);
  }
  const float limit = (Canvas::Screen().y / 2 - MARGIN_VALUE) / Canvas::Around(Object())->ScaleFactor();
  return Spanning({area.x, std::max(area.y, -limit)}, {area.Right(), std::min(area.Top(), limit)});
}

void Hole::SetTo(EntityBehaviour& entity, float side, bool canPass) {
  if (const IMovingView* view = MovingViewOf(entity)) {
    EntityShowBorder.SetHighlightIfNeeded(*entity.Entity);
    return AttachHoleTo(entity, *view);
  }
  entityBlinkingTween.Kill();
  entityBlinkingTween = entity.EntityView->MakeBlinking();
  if (holeType == HoleType::Arrow) SetToEntity(entity);
  Aim({this, [this, aimed = Ref(entity), side, canPass] {
         if (aimed) AimAt(*aimed, side, canPass);
       }});
}

void Hole::AimAt(EntityBehaviour& entity, float side, bool canPass) {
  EntityShowBorder.SetHighlightIfNeeded(*entity.Entity);
  const Rect area = AreaOf(entity);
  constexpr float withItsTooltip = 1.5f;
  SetBlockingArea({area.x, area.y, area.width, area.height * withItsTooltip}, canPass);
  if (holeType != HoleType::Arrow) return SetAsHandAbsolute(entity.Object().Position(), side);
  SetAsArrow(area.Center(), area.Size(), side);
}

void Hole::SetToEntity(EntityBehaviour& entity) {
  EnableArrowClickability(true);
  onArrowClick = {entity.InputHandler(), &BaseInputHandler::OnClick};
}

void Hole::AttachHoleTo(EntityBehaviour& entity, const IMovingView& view) {
  SetToEntity(entity);
  attachView = entity;
  TheCamera().SetAttachmentObject(view.MovingTransform());
  OnLateUpdate();
}

void Hole::OnLateUpdate() {
  if (!attachView) return;
  const IMovingView& view = *MovingViewOf(*attachView);
  SetAsHandAbsolute(view.PixelPosition(), 0);
  SetBlockingArea(Around(FromMap(view.PixelPosition()), view.BoundsSize()), true);
}

void Hole::SetToExpansion(int expansionId, bool canPass) {
  Aim({this, [this, expansionId, canPass] {
         constexpr int side = 12;
         const Vestra::Vector2i corner = Expansions::GetExpansionPosition(expansionId);
         const auto at = [&](int x, int y) {
           return FromMap(MapUtils::MakePixelsFromIsometric(corner + Vestra::Vector2i(x, y)));
         };
         SetHoleTo(Spanning({at(0, side).x, at(side, side).y}, {at(side, 0).x, at(0, 0).y}), 0, canPass);
       }});
}

// --- The pointer

void Hole::PointAt(Vector2 target, Vector2 size, float angle) {
  if (holeType == HoleType::Arrow) return SetAsArrow(target, size, angle);
  SetAsHandLocal(target, angle);
}

void Hole::SetAsHandLocal(Vector2 pos, float angle) {
  HoleView->SetLocalPosition(pos);
  HoleView->SetLocalAngle(angle);
}

void Hole::SetAsArrow(Vector2 target, Vector2 size, float angle) {
  const float across =
      std::abs(size.x * std::sin(angle * toRadians)) + std::abs(size.y * std::cos(angle * toRadians));
  const float distance = (usedOnText ? across : std::min(size.x, size.y)) / 4;
  const float lift = usedOnText ? distance : size.y / 4;
  TurnArrowAround(target + Vector2{0, lift - distance}, distance, angle);
}

void Hole::SetArrowHolderPos(const RectTransform& holder, Vector2 pivot) {
  Aim({this, [this, holder = Ref(holder), pivot] {
         if (!holder) return;
         const Rect area = AreaOf(*holder);
         TurnArrowAround(area.Min() + area.Size() * pivot, 0, HoleView->LocalAngle());
       }});
}

// It changes sides when too much of it would leave the screen.
void Hole::TurnArrowAround(Vector2 point, float distance, float angle) {
  const auto turn = [&](float degrees) {
    SetAsHandLocal(point + Vector2{-std::sin(degrees * toRadians), std::cos(degrees * toRadians)} * distance,
                   degrees);
  };
  turn(angle);
  const Rect arrow = RectTransform::Of(*Arrow).RectIn(Object());
  const Vector2 limit = Back->Size() / 2 + arrow.Size() * allowedOffScreenArrowPart;
  if (std::max(-arrow.x, arrow.Right()) > limit.x || std::max(-arrow.y, arrow.Top()) > limit.y)
    turn(angle + 180);
}

}  // namespace Ostrel
