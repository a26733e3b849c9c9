/*
 * Follows the pointer late in each frame, one press at a time. The first frame that sees it held
 * opens press_; later held frames drag, start a drag or count towards a long press; the first
 * frame without it closes the press with a tap or the end of the drag. A pinch runs beside this
 * and discards the press when it ends, while the wheel needs none. The pointer's position is noted
 * at the end of a held frame, since the next one measures from it. Init has to come first: without
 * a camera no press is taken up.
 */
#include "city/map/input/input_manager.h"

#include <algorithm>
#include <cmath>

#include "app/start_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/tooltips/feeding_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/handlers/base_input_handler.h"
#include "city/map/input/hits.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/map/placing/entity_action_manager.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/ui/input/double_click.h"
#include "platform/ui/input/event_system.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

constexpr float AutoScrollMinSpeed = 500, AutoScrollMaxSpeed = 2500;
constexpr float AutoScrollField = .2f;  // of the screen, along each edge
constexpr float kEdgeHurrySeconds = 3;  // until the map moves at its full speed
constexpr float kCarriedFrom = .05f;    // of the screen's longer side: less only lifts a thing
constexpr float kImpatientFor = 2.5f;   // seconds, a little longer than a bar takes
constexpr float kZoomPerNotch = .1f, kWheelRestSeconds = .3f;

bool IsBringingSomething() {
  const MoveEntityAction action = TheEntityActions().EntityAction();
  return action == MoveEntityAction::Placing || action == MoveEntityAction::MovingFromWarehouse;
}

bool IsBusyWithRow() {
  const MoveEntityAction action = TheEntityActions().EntityAction();
  return action == MoveEntityAction::ContinuousPlacingCore || action == MoveEntityAction::ContinuousSelecting;
}

bool IsPointerOverUi() {
  if (Input::Touches().empty()) return EventSystem::IsOverUi(Input::PointerPosition());
  return std::ranges::any_of(Input::Touches(), EventSystem::IsOverUi, &Touch::position);
}

Ref<ISelectable> SelectableOf(const Ref<IMapObject>& object) {
  return object ? dynamic_cast<ISelectable*>(object->InputHandler().Get()) : nullptr;
}

}  // namespace

void InputManager::Init() {
  cameraBehaviour = MapController::Instance->CameraBehaviour;
  TheMap().OnLocationLoaded.Add(this, [this] { OnBuildingModeOff(); });
  OwnCity().OnEntityRemove.Add(this, &InputManager::OnEntityRemove);
}

Vector2 InputManager::PointerInWorld() const {
  return cameraBehaviour->Camera().ScreenToWorld(Input::PointerPosition()).XY();
}

bool InputManager::WasSomethingHere() const {
  return answered_ && GameTime() - answered_->at < kImpatientFor &&
         Distance(Input::PointerPosition(), answered_->place) < Window::DotsPerInch() / 4;
}

bool InputManager::HaveSomethingInHand() const {
  return (press_ && press_->mapObject) || TheEntityActions().SelectedEntity() || Input::IsPointerHeld();
}

// --- Modes

void InputManager::SetInputMode(Ostrel::InputMode mode) {
  // Set before the event, so that listeners who ask for the mode get the new one.
  inputMode = mode;
  OnInputModeChanged(mode);
}

void InputManager::OnBuildingModeOn() {
  if (inputMode == InputMode::Building) return;
  if (inputMode == InputMode::Feeding) TooltipController::Instance->FeedingTooltipController->ClearAll();
  CityAudioController::Instance->PlaySound(AudioClipType::EditModeEnter);
  SetInputMode(InputMode::Building);
}

void InputManager::OnBuildingModeOff() {
  if (inputMode == InputMode::Feeding) TooltipController::Instance->FeedingTooltipController->ClearAll();
  if (inputMode == InputMode::Building) CityAudioController::Instance->PlaySound(AudioClipType::EditModeExit);
  SetInputMode(InputMode::Standard);
}

// --- Selection

void InputManager::SelectObject(Ref<ISelectable> selectable) {
  // WhileHeld clears this in each held frame, so a selection made by other code after the last of
  // them survives EndPress.
  selectionProcessedByCode = true;
  if (selectable == selected) {
    if (selected) selected->SelectAgain();
    return;
  }
  // The old one is let go also when the new one refuses: its price is gone, so a tap must not pay it.
  if (const Ref<ISelectable> former = std::exchange(selected, nullptr)) {
    former->UnSelect(selectable ? UnselectReason::SelectOther : UnselectReason::ClearSelection);
  }
  if (!selectable || !selectable->Select()) return;
  TheEntityActions().CancelCurrentAction();
  selected = selectable;
}

void InputManager::UnselectObject(UnselectReason reason) {
  if (reason == UnselectReason::SelectOther) {
    Raise("InputManager: UnselectObject does not accept reason {}. Use SelectObject for this",
          NameOf(reason));
  }
  // Emptied before UnSelect is called, so a SelectObject from within that call, which passes the
  // selection on, is not overwritten afterwards.
  if (const Ref<ISelectable> former = std::exchange(selected, nullptr)) former->UnSelect(reason);
}

void InputManager::OnEntityRemove(Entity& entity) {
  if (!selected || SelectableOf(entity.EntityBehaviour) != selected) return;
  // Destroy makes the directors look for a next obstacle, so it is not given while the location is
  // being unloaded.
  if (!Vestra::StartController::Instance->IsUnloading()) UnselectObject(UnselectReason::Destroy);
}

// --- The frame. It comes late, so that buttons have been heard and everything has moved.

void InputManager::OnLateUpdate() {
  if (Input::BackWentDown()) OnBackButtonEvent();
  if (lastNotch_ && GameTime() - *lastNotch_ > kWheelRestSeconds) {
    lastNotch_.reset();
    OnZoomFinish();
  }
  // The back key and the end of a wheel zoom are dealt with above, so neither is lost while input
  // is blocked or the camera springs back.
  if (BlockInput || !cameraBehaviour || overZoomedInProgress) return;
  const bool turnsWheel = Input::Wheel().y != 0;
  if (!press_ && !pinch_ && !turnsWheel && !Input::IsPointerHeld()) return;

  const bool overUI = IsPointerOverUi(), twoFingers = Input::Touches().size() > 1;
  // Comes before the branches below because it drops press_: a finger left over then opens a fresh
  // press instead of dragging on from where the pinch was.
  if (overUI || !twoFingers) EndPinch();
  if (turnsWheel && !overUI) TurnWheel();
  if (twoFingers) {
    if (!overUI) PinchOn();
  } else if (Input::IsPointerHeld()) {
    WhileHeld(overUI);
  } else if (press_) {
    EndPress();
  }
}

void InputManager::WhileHeld(bool overUI) {
  selectionProcessedByCode = false;
  // A press that began on the UI and slides off it starts anew on the map, with its own time and
  // place.
  if (!press_ || (press_->overUI && !overUI)) {
    // Who clicks a window away with a double click does not mean the house behind it, unless he holds on.
    BeginPress(overUI || DoubleClick::IsMeantForAnother(Input::PointerPosition()));
  } else if (press_->dragging) {
    Drag();
  } else if (!press_->overUI && HasLeftItsPlace()) {
    StartDrag();
  } else {
    HoldStill();
  }
  // Noted after the camera may have moved, so the next drag counts the pointer's way alone.
  oldMousePosition = Input::PointerPosition();
  oldWorldPosition = PointerInWorld();
  lastTimePositionUpdated = GameTime();
}

void InputManager::BeginPress(bool overUI) {
  OnClearSelection();
  press_ = Press{.time = GameTime(), .start = Input::PointerPosition(), .overUI = overUI};
  if (overUI) return;
  const MapHit hit = HitTest(PointerInWorld());
  press_->mapObject = hit.mapObject;
  press_->clickable = hit.clickable;
  if (MayBeClicked(hit.mapObject) && inputMode != InputMode::Building && !IsBringingSomething()) {
    hit.mapObject->InputHandler()->Down(Input::PointerPosition());
  }
}

// A finger that rests creeps a little, so only its speed counts. A mouse lies still.
bool InputManager::HasLeftItsPlace() const {
  // That is 5 pixels at 160 dots per inch and 3 at 96.
  const float tapThreshold = Window::DotsPerInch() * 5 / 160;
  const Vector2 from = Input::Touches().empty() ? press_->start : oldMousePosition;
  return Distance(Input::PointerPosition(), from) > tapThreshold;
}

// A lock comes first and stops even a thing in hand. In a friend's city buildings pass without
// CanClickOnMapObject being asked, and so does what is in hand anywhere. An object without an
// entity is not tested for locks at all.
bool InputManager::MayBeClicked(const Ref<IMapObject>& object) {
  const Ref<Entity> entity = EntityOf(object);
  if (!entity) return static_cast<bool>(object);
  if (TheMap().IsLockedByLockController(entity->Id())) return false;
  if (TheMap().IsFriend && entity->Data->Type == EntityType::Building) return true;
  return IsInHand(object) || CanClickOnMapObject(*entity);
}

// --- Drags

void InputManager::StartDrag() {
  press_->dragging = true;
  CancelLongClick();
  // The handler decides whether the thing itself is dragged; if it declines, or nothing was hit,
  // the camera takes the drag.
  press_->isDragEntity = press_->mapObject && press_->mapObject->InputHandler()->OnDragBegin();
  if (!press_->isDragEntity) cameraBehaviour->OnDragBegin();
  if (!Input::Touches().empty()) return;
  // What the mouse has taken hold of stays under it.
  oldWorldPosition = cameraBehaviour->Camera().ScreenToWorld(press_->start).XY();
  Drag();
}

// A quick mouse is soon beyond the handle, so the whole press is the object's from here on.
void InputManager::DragByHandle(Ref<IMapObject> object, Vector2 from) {
  if (BlockInput) return;
  // Opened as a UI press, so that no hit test is made; the lines below then hand it over to the
  // object.
  if (!press_) BeginPress(true);
  press_->overUI = false;
  press_->start = from;
  press_->mapObject = std::move(object);
  StartDrag();
  // With a mouse StartDrag has already moved the object by the way from the handle, which must not
  // count again in the next frame.
  oldWorldPosition = PointerInWorld();
}

Vector2 InputManager::EdgeScroll(Vector2 place, float seconds) {
  Vector2 way;
  float speed = AutoScrollMinSpeed;
  for (const std::size_t axis : {0uz, 1uz}) {
    const float toEdge = std::min(place[axis], 1 - place[axis]);
    if (toEdge >= AutoScrollField) continue;
    // The nearer to the edge, the faster. With x at .1 the distance is half the field, so the
    // speed doubles to 1000, and a frame of .02 seconds gives -20. From .04 on the cap of 2500
    // holds; the lower bound of .001 keeps the division sound at the very edge and beyond it.
    speed *= AutoScrollField / std::max(toEdge, .001f);
    way[axis] = std::copysign(std::min(speed, AutoScrollMaxSpeed) * seconds, place[axis] - .5f);
  }
  return way;
}

// Who only lifts a thing there, or rests for a moment, is not to lose sight of its place.
void InputManager::ScrollAtEdge() {
  const Vector2 place = Input::PointerPosition(), window = Window::Size();
  // Once carried, it stays so for the rest of the press, even when it is brought back near the
  // start. On a window whose longer side is 2000 that takes more than 100 pixels.
  press_->isCarried |= Distance(place, press_->start) > kCarriedFrom * std::max(window.x, window.y);
  const Vector2 scroll = EdgeScroll(place / window, static_cast<float>(GameTime() - lastTimePositionUpdated));
  if (scroll == Vector2::Zero || !press_->isCarried) return press_->atEdgeSince.reset();
  if (!press_->atEdgeSince) press_->atEdgeSince = GameTime();
  // The share is squared for a soft start: after 1.5 seconds at the edge the map moves at a
  // quarter of its speed. Leaving the edge starts the count again.
  const float share =
      std::min(static_cast<float>(GameTime() - *press_->atEdgeSince) / kEdgeHurrySeconds, 1.f);
  cameraBehaviour->Drag(scroll.x * share * share, scroll.y * share * share, true);
}

void InputManager::Drag() {
  if (!TutorialGate::LetsDrag()) return;
  if (!press_->isDragEntity) {
    const Vector2 way = oldWorldPosition - PointerInWorld();
    return cameraBehaviour->Drag(way.x, way.y, false);
  }
  if (!press_->mapObject) return;
  // The edge moves the camera first and the pointer is read after it, so the object goes along
  // with the scrolled map.
  ScrollAtEdge();
  press_->mapObject->InputHandler()->OnDrag(oldWorldPosition - PointerInWorld());
}

// --- Long presses

void InputManager::HoldStill() {
  const Ref<IMapObject> object = press_->mapObject;
  // Not above zero until the short time is over. After .41 seconds it is .16, which makes a
  // progress of one half, and at .57 the press is a long one.
  const float held = static_cast<float>(GameTime() - press_->time) - SHORT_CLICK_TIME;
  if (press_->longClick || held <= 0) return;
  if (!MayBeClicked(object) || IsInHand(object) || !TutorialGate::LetsHold(object)) return;
  if (!std::exchange(press_->longClickBegun, true)) {
    object->InputHandler()->OnLongClickBegin();
    OnLongClickBeginEvent(object);
  }
  const float progress = std::min(held / LONG_CLICK_TIME, 1.f);
  object->InputHandler()->OnLongClick(progress);
  OnLongClick(object, progress);
  if (progress < 1) return;
  // From here on HoldStill returns early, and the release makes no second map click of the same
  // press.
  press_->longClick = true;
  MapClickAction(object);
}

// The handler gets the cancel also for a tap too short to have begun a long press, so it has to
// bear one without a beginning.
void InputManager::CancelLongClick() {
  const Ref<IMapObject> object = press_->mapObject;
  if (press_->longClick || !object || !TutorialGate::LetsHold(object)) return;
  object->InputHandler()->OnLongClickCancel();
  OnLongClickCancelEvent(object);
}

// --- Letting go

void InputManager::EndPress() {
  // press_ is read down to the end of this method, so it is cleared when the scope closes, on the
  // early return too.
  const Finally over([&] {
    press_.reset();
    selectionProcessedByCode = false;
  });
  // A flick may be over before a frame has seen it move.
  if (!press_->overUI && !press_->dragging && HasLeftItsPlace()) StartDrag();
  // Asked before Release, since a tap may change what can be clicked.
  const bool hits = !press_->overUI && MayBeClicked(press_->mapObject);
  if (!press_->overUI) Release();
  if (hits && !press_->dragging) answered_ = {press_->start, GameTime()};
  if (press_->dragging || selectionProcessedByCode || !selected) return;
  if (SelectableOf(HitTest(PointerInWorld()).mapObject) != selected)
    UnselectObject(UnselectReason::ClearSelection);
}

void InputManager::Release() {
  const Ref<IMapObject> object = press_->mapObject;
  if (!press_->dragging) {
    CancelLongClick();
    Tap();
  } else if (press_->isDragEntity && object) {
    object->InputHandler()->OnDragEnd();
  } else {
    cameraBehaviour->OnDragEnd();
  }
  if (!object) return;
  OnMouseUp(object);
  if (const auto handler = object->InputHandler()) handler->Up(false);
}

void InputManager::Tap() {
  const Ref<IMapObject> object = press_->mapObject;
  if (press_->clickable) press_->clickable->Click();
  // Up to the last frame that saw it held: a frame of a slow machine alone may take longer than a tap.
  if (press_->longClick || lastTimePositionUpdated - press_->time >= SHORT_CLICK_TIME + LONG_CLICK_TIME)
    return;
  if (inputMode == InputMode::Feeding &&
      !TooltipController::Instance->FeedingTooltipController->ContainsEntity(object)) {
    OnBuildingModeOff();
  }
  // The map click follows unless TapObject has used the tap up or, where nothing can be clicked,
  // CheckBackgroundClick has dealt with it. OnAnyClick comes in either case.
  if (MayBeClicked(object) ? !TapObject() : CheckBackgroundClick()) MapClickAction(object);
  OnAnyClick();
}

// Whether that has used the tap up.
bool InputManager::TapObject() {
  const Ref<IMapObject> object = press_->mapObject;
  if (!TutorialGate::LetsTap(object)) return false;
  if (IsBringingSomething() || IsBusyWithRow()) return true;
  const Ref<BaseInputHandler> handler = object->InputHandler();
  if (inputMode == InputMode::Building) {
    if (auto* movable = dynamic_cast<IBuildingModeClickHandler*>(handler.Get()))
      movable->OnBuildingModeClick();
    return true;
  }
  handler->OnClick();
  // An object that cannot be selected gives none here, which clears the selection.
  SelectObject(SelectableOf(object));
  return false;
}

void InputManager::MapClickAction(Ref<IMapObject> pressedObject) {
  constexpr int kTheGround = 0;
  if (TheMap().IsLockedByLockController(kTheGround)) return;
  const Vector2 point = PointerInWorld();
  OnMapClick(pressedObject, MapUtils::MakeIsometricFromPixels(point));
  if (!pressedObject) OnBackgroundClick(Vector2i(Vector2(std::rint(point.x), std::rint(point.y))));
}

// --- Zooming

void InputManager::PinchOn() {
  const Touch &first = Input::Touches()[0], &second = Input::Touches()[1];
  if (!cameraBehaviour->canDrag || (press_ && press_->isDragEntity) || first.IsOver() || second.IsOver()) {
    return EndPinch();
  }
  const Camera& camera = cameraBehaviour->Camera();
  const float distance = std::max(Distance(first.position, second.position), 1.f);
  const auto betweenFingers = [&] {
    return camera.ScreenToWorld((first.position + second.position) / 2).XY();
  };
  if (!pinch_) {
    if (press_) CancelLongClick();
    // The factor stays the same through the pinch: a size of 10 with the fingers 200 apart gives
    // 2000, so at 400 apart a size of 5 is asked for.
    pinch_ = Pinch{camera.Size() * distance, betweenFingers()};
    return OnZoomStart();
  }
  const bool gaveWay = cameraBehaviour->ZoomByTaps(pinch_->zoomFactor / distance, pinch_->overZoomed);
  // The zoom shifts the world under the fingers, so the camera is drawn back until the held point
  // lies between them again.
  if (gaveWay) {
    const Vector2 way = pinch_->held - betweenFingers();
    cameraBehaviour->Drag(way.x, way.y, true);
  }
  pinch_->held = betweenFingers();
}

// Called in frames that have no pinch as well, hence the quiet return. Dropping the press without
// EndPress keeps a pinch from ending in a tap.
void InputManager::EndPinch() {
  if (!pinch_) return;
  press_.reset();  // a finger that stays begins a new one
  if (std::exchange(pinch_, std::nullopt)->overZoomed) {
    overZoomedInProgress = true;
    cameraBehaviour->TweenZoomBack({this, [this] { overZoomedInProgress = false; }});
  }
  OnZoomFinish();
}

// The wheel is the pinch of a mouse: what lies under the pointer stays there.
void InputManager::TurnWheel() {
  if (!cameraBehaviour->canDrag || cameraBehaviour->LockZoom) return;
  if (!std::exchange(lastNotch_, GameTime())) OnZoomStart();
  const Vector2 held = PointerInWorld();
  cameraBehaviour->ZoomByScroll(Input::Wheel().y * kZoomPerNotch);
  const Vector2 way = held - PointerInWorld();
  cameraBehaviour->Drag(way.x, way.y, true);
}

}  // namespace Ostrel
