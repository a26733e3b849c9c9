/*
 * Places bubbles over the map at an entity and keeps them there while the map moves, by computing
 * their position again in each late update. On opening, the map may scroll just enough to bring a
 * bubble into the room left free by the interface. The smart bubbles choose their side once and
 * close on other events, through subscriptions that share one owner. The price bubble instead
 * stays above its obstacle, and several can show at once, with the unselected ones paler.
 */
#include "city/feature_windows/action_tooltips/smart_action_tooltip.h"

#include <algorithm>

#include "city/config/entities/entity_data.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/lists/simple_list.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/widgets/resource_element.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/tutorials/entity_highlighter.h"
#include "city/windows/window_manager.h"
#include "platform/input/input.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

Vector3 PixelsOfCell(const Entity& entity) {
  return MapUtils::MakePixelsFromIsometric(entity.IsometricData->Position());
}

// Moves the map just so far that this part of the canvas lies in the room.
void ScrollInto(const Rect& room, const Rect& area) {
  // On each axis only the part sticking out counts, negative to the left or below: a room from
  // -300 to 300 and an area from 250 to 400 give 100. An area that fits gives exactly zero, and
  // the map stays still.
  const Vector2 beyond(std::min(0.f, area.x - room.x) + std::max(0.f, area.Right() - room.Right()),
                       std::min(0.f, area.y - room.y) + std::max(0.f, area.Top() - room.Top()));
  if (beyond == Vector2()) return;
  const Vector3 goal = MapUtils::MakeWorldFromCanvasRect(beyond);
  TheCamera().ConstSpeedScrollCameraTo(goal.x, goal.y);
}

// Between the purse, the dock and what stands at both sides.
Rect FreeRoom(float sides, float dock) {
  constexpr float purse = 340;  // with the story's card and its handle
  const Vector2 canvas = UIController::Instance->Size();
  // Canvas coordinates start at the centre. For 1920 by 1080, sides 200 and dock 100 the room runs
  // from -760 to 760 and from -440 to 200, which is 340 below the upper edge.
  return {sides - canvas.x / 2, dock - canvas.y / 2, canvas.x - 2 * sides, canvas.y - purse - dock};
}

}  // namespace

// --- SmartActionTooltip

DESCRIBE(SmartActionTooltip) {
  BASE(ActionTooltip);
  FIELDS(BackRect, TriangleUp, TriangleDown);
}

void SmartActionTooltip::Init(Ostrel::Entity& shown) {
  ActionTooltip::Init(shown);
  const Ref<SmartActionTooltip> self = *this;
  struct Ties final : Counted {};
  // Owner of the subscriptions below, let go in OnClose, so they are bound to the time the bubble
  // is open and not to the life of the object.
  untilClose_ = New<Ties>();
  shown.OnEntityStateChanged.Add(untilClose_, [self] { self->Close(); });
  TheWindows().OnWindowOpened.Add(untilClose_, [self] { self->Close(); });
  MapInput().OnMapClick.Add(untilClose_, [self](const Ref<IMapObject>& clicked) {
    // Clicks before the bubble has opened are ignored, and so are those on its own entity.
    if (self->Opened() && clicked != self->entity->EntityBehaviour) self->Close();
  });
  // This first call chooses the side and notes the finger; later ones only move the bubble.
  UpdatePosition();
  // Its texts come only now. A lesson moves the map by itself.
  if (!TutorialGate::IsActive()) InNextFrame(this, [this] { ComeIntoView(); });
}

void SmartActionTooltip::ComeIntoView() {
  // The frame may have another height by now, so the position is renewed before the map is
  // scrolled to it.
  UpdatePosition();
  ScrollInto(FreeRoom(kColumn, kDock), BackRect->LocalRect().Moved(Object().LocalPosition().XY()));
}

void SmartActionTooltip::OnClose() {
  untilClose_ = nullptr;
  ActionTooltip::OnClose();
}

void SmartActionTooltip::UpdatePosition() {
  if (!entity || !entity->EntityBehaviour) return;
  const float frameHeight = BackRect->Height() / 2;
  const auto corners = EntityHighlighter::CalcPos(entity->IsometricData->Size());
  const Vector3 top = MapUtils::MakeCanvasRectTransformFromWorld(PixelsOfCell(*entity) + corners.front());
  const Vector3 bottom = MapUtils::MakeCanvasRectTransformFromWorld(PixelsOfCell(*entity) + corners.back());
  if (!isUp) {
    // It goes above if its lower edge would fall more than an eighth of the canvas below the
    // centre. At a height of 1080 the limit is -135: a frame of 200 under a corner at 50 would
    // reach -150 and goes up, under one at 100 it stays below.
    isUp = bottom.y - 2 * frameHeight < -0.125f * UIController::Instance->Size().y;
    if (TriangleUp) TriangleUp->SetActive(!*isUp);
    if (TriangleDown) TriangleDown->SetActive(*isUp);
    const Vector3 finger = Canvas::Around(Object())->FromScreen(Input::PointerPosition());
    // Kept relative to the building, so it still fits after the map has scrolled.
    fingerFromTop_ = (Object().Parent()->ToLocal(finger) - top).XY();
  }
  // The position is the middle of the frame, hence the half height: without a lift, a frame of 200
  // sits 120 above the top corner and its lower edge 20 above it.
  Object().SetLocalPosition(*isUp ? Vector2(top.x, top.y + OFFSET_TOP + LiftOverFinger() + frameHeight)
                                  : Vector2(bottom.x, bottom.y - frameHeight));
}

// A second tap at the same place must not press a button that has only just come up there.
float SmartActionTooltip::LiftOverFinger() const {
  constexpr float clearance = 50;
  // The area of the unlifted frame, extended downwards by the clearance. For a finger 60 above the
  // corner, covered.y is -30 and the lift 90, so the lower edge comes to 110, which is 50 over the
  // finger.
  const Rect covered{-BackRect->Width() / 2, OFFSET_TOP - clearance, BackRect->Width(),
                     BackRect->Height() + clearance};
  return covered.Contains(fingerFromTop_) ? fingerFromTop_.y - covered.y : 0;
}

// --- NoRoadTooltip

DESCRIBE(NoRoadTooltip) { BASE(SmartActionTooltip); }

void NoRoadTooltip::Init(Ostrel::Entity& shown) {
  // Must come first, as it makes untilClose_, used at the end of this method.
  SmartActionTooltip::Init(shown);
  // Beside the bubble: there the garden covers it, too.
  handAnimation = ResourcesManagerExt::InstantiatePrefab(
      *ResourcesManager::Instance, "Prefabs/Tutorial/LongClick", &UIController::Instance->ActionTooltips());
  handAnimation->SetName("handAnimation");
  // The hand lies over the map and must not catch the touches it asks for.
  handAnimation->FindOrAdd<CanvasGroup>().SetBlocksTouches(false);
  // Puts the hand in place at once, not only with the next late update.
  OnLateUpdate();

  // It lets the hand of the one before it fade first.
  if (TheActionTooltips().CurrentTooltipType() == ActionTooltipType::NoRoad) {
    const auto hand = handAnimation->FindBelow<platform::Animator>();
    // The capture reads the speed right here, before the next line sets it to 0; the other way
    // round the hand would stay still. The delay of 0.3 seconds outlasts the fade of 0.05 in
    // OnClose.
    InSeconds(DELAY_BETWEEN_HAND_ANIMATIONS, hand, [hand, speed = hand->Speed()] { hand->SetSpeed(speed); });
    hand->SetSpeed(0);
  }
  TheActionTooltips().OnExpansionTooltipStartOpening.Add(untilClose_, [self = Ref(*this)] { self->Close(); });
}

void NoRoadTooltip::OnLateUpdate() {
  UpdatePosition();
  if (handAnimation) handAnimation->SetPosition(MapUtils::MakeCanvasFromWorld(PixelsOfCell(*entity)));
}

void NoRoadTooltip::OnClose() {
  if (handAnimation) FadeTo(*handAnimation->Find<CanvasGroup>(), 0, 0.05f);
  SmartActionTooltip::OnClose();
}

void NoRoadTooltip::OnDestroy() {
  // The hand is not a child of the bubble, so it has to be removed separately.
  if (handAnimation) handAnimation->Destroy();
}

// --- RemoveObstaclePriceTooltip

DESCRIBE(RemoveObstaclePriceTooltip) {
  BASE(ActionTooltip);
  FIELDS(buyButton, priceLayout, gift, screenBorder);
}

void RemoveObstaclePriceTooltip::Init(Ostrel::Entity& shown) {
  ActionTooltip::Init(shown);
  RectTransform& rect = RectTransform::Of(Object());
  // The distance from the pivot to the upper edge: a height of 100 with the pivot at 0.5 gives 50.
  offset = rect.Height() * (1 - rect.Pivot().y);
  buyButton->OnClick.Add(this, [this] {
    // The button only selects the obstacle, as a tap on the map would, and does nothing once its
    // behaviour is gone.
    if (const Ref<EntityBehaviour> view = entity->EntityBehaviour)
      MapInput().SelectObject(dynamic_cast<ISelectable*>(view->InputHandler().Get()));
  });
  ShowPrice();
  // The bubble has to be in place before its rectangle is measured for scrolling.
  OnLateUpdate();
  const Vector2 foot = MapUtils::MakeCanvasRectTransformFromWorld(PixelsOfCell(shown)).XY();
  // The foot of the obstacle is joined in as a point, so that the map shows the obstacle along
  // with its price.
  ScrollInto(FreeRoom(screenBorder, kDock), rect.RectIn(*Object().Parent()).Joined(Rect::Around(foot, {})));
}

void RemoveObstaclePriceTooltip::ShowPrice() {
  // A cast to a reference throws for any other kind of entity, so this bubble must only be opened
  // on obstacles.
  ObstacleEntity& obstacle = dynamic_cast<ObstacleEntity&>(*entity);
  const Resources price = obstacle.DestroyPrice();
  // An empty price shows the gift in place of the list.
  priceLayout->SetActive(!price.empty());
  gift->SetActive(price.empty());
  SimpleList<ResourceElement>(*priceLayout)
      .SetData(price, [&](ResourceElement& element, const Ptr<Resource>& part) {
        element.Init(*part, ResourceElementType::price);
        // Only the energy part follows the obstacle while the bubble is open; other parts keep the
        // count they were given.
        if (part->Type == AwardType::expedition_energy)
          obstacle.EnergyHealthChanged.Add(element, &ResourceElement::SetCountAnimated);
      });
}

void RemoveObstaclePriceTooltip::OnLateUpdate() {
  if (!entity || !entity->EntityBehaviour) return;
  // The minimum only lowers the alpha, so a fade in progress is kept: 0.3 stays 0.3, while 0.8
  // drops to 0.5 when not selected.
  canvasGroup->SetAlpha(std::min(canvasGroup->Alpha(), IsSelected ? 1 : 0.5f));
  if (IsSelected) Object().MoveLast();
  const EntityBehaviour& view = *entity->EntityBehaviour;
  // The height comes from the bounds of the picture and not from the cell, so the bubble clears
  // tall obstacles too.
  const Vector2 top(view.Object().Position().x, static_cast<float>(view.EntityView->CullingBounds().max.y));
  Object().SetLocalPosition(MapUtils::MakeCanvasRectTransformFromWorld(top).XY() + Vector2(0, offset));
}

}  // namespace Ostrel
