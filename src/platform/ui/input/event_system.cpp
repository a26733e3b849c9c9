/*
 * Turns touches and the wheel into pointer events for the objects under them. Press looks up who
 * is to hear of the press, the click and the drag, and keeps that in `presses` until Release or
 * Cancel takes it out. Move updates it and starts the drag. Handlers may change or destroy
 * objects, so targets are held as Refs, which Tell tests first. The selection follows each press
 * and is shared by all pointers.
 */
#include "platform/ui/input/event_system.h"

#include <algorithm>
#include <map>

#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/camera_picture.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/input/double_click.h"
#include "platform/ui/input/selectable.h"
#include "platform/ui/ui_view.h"

namespace platform {

namespace {

// A component that is switched off doesn't count, so the search in NearestThatTakes goes on to the
// parent.
template <class Kind>
bool Takes(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](const Ptr<Component>& component) {
    return component->IsActive() && dynamic_cast<Kind*>(component.Get());
  });
}

template <class Kind>
Ref<SceneObject> NearestThatTakes(SceneObject* from) {
  for (SceneObject* at = from; at; at = at->Parent()) {
    if (Takes<Kind>(*at)) return at;
  }
  return {};
}

// Handlers may change the object, or destroy it.
template <class Kind>
void Tell(const Ref<SceneObject>& object, void (Kind::*what)(const PointerEvent&),
          const PointerEvent& event) {
  if (!object) return;
  // The copy holds the components while their handlers run. Whether one is active is asked just
  // before its turn, as an earlier handler may have switched it off.
  for (const Ptr<Component>& component : std::vector(object->Components())) {
    auto* receiver = dynamic_cast<Kind*>(component.Get());
    if (receiver && component->IsActive()) Fence([&] { (receiver->*what)(event); });
  }
}

struct Press final : Counted {
  PointerEvent event;
  Ref<SceneObject> pressed, clicked, dragged;
  bool drags = false;
};
std::map<int, Ptr<Press>> presses;
std::map<int, std::vector<Ref<SceneObject>>> under;  // what each pointer is over, with everything around it
Ref<SceneObject> selected;

SceneObject* FrontAt(Vector2 position) {
  static std::vector<Graphic*> hits;
  EventSystem::HitAll(position, hits);
  return hits.empty() ? nullptr : &hits.front()->Object();
}

// A screen that fades away has had its tap: a second one would do its deed twice. It still hides from the
// finger what lies behind it.
bool IsLeaving(const SceneObject& object) {
  const Ref<UIView> view = object.FindAbove<UIView>();
  return view && view->IsHiding();
}

// Keeps the hit object and all its parents for the pointer, and tells those that were left. From
// one button to another in the same panel, the first button hears the exit and the panel doesn't.
// The new list is complete before a handler runs.
void FollowExits(const PointerEvent& event, SceneObject* hit) {
  const auto before = std::exchange(under[event.pointer], {});
  for (SceneObject* at = hit; at; at = at->Parent()) under[event.pointer].push_back(at);
  for (const Ref<SceneObject>& left : before) {
    if (left && !(hit && hit->IsBelow(*left))) Tell(left, &IPointerExit::OnPointerExit, event);
  }
}

// The target is emptied as it is told, so a press that ended when a drag began gets no second
// OnPointerUp on release.
void EndPress(Press& press) { Tell(std::exchange(press.pressed, {}), &IPointerUp::OnPointerUp, press.event); }

}  // namespace

void EventSystem::FollowInput() {
  static const bool follows = MakeForGood([] {
    Input::OnPointer().Add(Platform(), [](const Touch& touch) {
      switch (touch.phase) {
        case TouchPhase::Began:
          return Press(touch.finger, touch.position);
        case TouchPhase::Ended:
          return Release(touch.finger, touch.position);
        case TouchPhase::Cancelled:
          return Cancel(touch.finger);
        default:
          return Move(touch.finger, touch.position);
      }
    });
    Input::OnWheel().Add(Platform(),
                         [](Vector2 turned) { Scroll(Input::kMouse, Input::PointerPosition(), turned); });
    return true;
  });
  (void)follows;
}

void EventSystem::Press(int pointer, Vector2 position) {
  // A finger that begins twice has its old press cancelled first, so that its OnPointerUp and
  // OnEndDrag aren't lost.
  if (presses.contains(pointer)) Cancel(pointer);
  SceneObject* hit = FrontAt(position);
  const Ptr<struct Press> made = New<struct Press>();
  struct Press& press = *made;
  press.event = {pointer, position, position, {}, hit};
  // A leaving screen stays the hit object for exits and the selection, but nothing in it hears the
  // press.
  SceneObject* const listens = hit && !IsLeaving(*hit) ? hit : nullptr;
  // This must be asked before BeginsAt. A press meant for another gets neither click nor press and
  // doesn't become a first half itself, but it can still drag.
  if (!DoubleClick::IsMeantForAnother(position)) {
    DoubleClick::BeginsAt(position, hit);
    press.clicked = NearestThatTakes<IPointerClick>(listens);
    press.pressed = NearestThatTakes<IPointerDown>(listens);
  }
  press.dragged = NearestThatTakes<IDrag>(listens);
  // What takes clicks but no OnPointerDown can still hear OnPointerUp this way.
  if (!press.pressed) press.pressed = press.clicked;
  presses[pointer] = made;

  FollowExits(press.event, hit);
  const Ref<Selectable> control = hit ? hit->FindAbove<Selectable>() : nullptr;
  // Pressing where there is no control clears the selection. This comes before OnPointerDown, so a
  // handler can select something else.
  Select(control ? &control->Object() : nullptr);
  Tell(press.pressed, &IPointerDown::OnPointerDown, press.event);
}

void EventSystem::Move(int pointer, Vector2 position) {
  const auto found = presses.find(pointer);
  // A pointer that isn't down, such as a hovering mouse, only causes exits.
  if (found == presses.end()) {
    PointerEvent event{pointer, position, position, {}, {}};
    return FollowExits(event, FrontAt(position));
  }
  struct Press& press = *found->second;
  // The delta is taken from the last position, so it must be worked out before that is
  // overwritten.
  press.event.delta = position - press.event.position;
  press.event.position = position;
  if (press.event.delta == Vector2::Zero) return;
  FollowExits(press.event, FrontAt(position));

  // The distance counts from where the press began, so slow moves add up to a drag. Once begun it
  // stays one, even if the finger returns.
  if (!press.drags && press.dragged && Distance(position, press.event.pressPosition) >= kDragFrom) {
    press.drags = true;
    Tell(press.dragged, &IDrag::OnBeginDrag, press.event);
    // What was pressed only happened to lie on the thing that is dragged.
    if (press.pressed != press.dragged) EndPress(press);
  }
  if (press.drags) Tell(press.dragged, &IDrag::OnDrag, press.event);
}

void EventSystem::Release(int pointer, Vector2 position) {
  // The last step may still begin or continue a drag, so it is handled as a move before the press
  // is taken out.
  Move(pointer, position);
  // Taken out of the map before its handlers run, the press lives on in the node until the end of
  // this call.
  auto node = presses.extract(pointer);
  if (node.empty()) return;
  struct Press& press = *node.mapped();
  press.event.delta = {};
  DoubleClick::EndsAt(position);
  EndPress(press);
  SceneObject* hit = FrontAt(position);
  // A click needs the same click target under the finger at the end as at the beginning, no drag
  // in between, and a screen that isn't leaving. OnPointerUp may have changed the scene, so the
  // hit is looked up anew.
  if (press.clicked && !press.drags && NearestThatTakes<IPointerClick>(hit) == press.clicked &&
      !IsLeaving(*press.clicked)) {
    Tell(press.clicked, &IPointerClick::OnPointerClick, press.event);
  }
  if (press.drags) Tell(press.dragged, &IDrag::OnEndDrag, press.event);
}

void EventSystem::Cancel(int pointer) {
  auto node = presses.extract(pointer);
  if (node.empty()) return;
  // Who was pressed or dragged hears the end as on a release, but there is no click.
  EndPress(*node.mapped());
  if (node.mapped()->drags) Tell(node.mapped()->dragged, &IDrag::OnEndDrag, node.mapped()->event);
}

void EventSystem::Scroll(int pointer, Vector2 position, Vector2 turned) {
  SceneObject* hit = FrontAt(position);
  Tell(NearestThatTakes<IScroll>(hit), &IScroll::OnScroll, {pointer, position, position, turned, hit});
}

Ref<SceneObject> EventSystem::Selected() { return selected; }
Event<>& EventSystem::OnSelectionChanged() {
  static Event<> event;
  return event;
}
void EventSystem::Select(Ref<SceneObject> object) {
  if (selected == object) return;
  // The new selection is set before the two controls follow their state, so both see it. Selecting
  // the same object again tells nobody.
  const auto before = std::exchange(selected, object);
  for (const auto& changed : {before, object}) {
    if (const auto control = changed ? changed->Find<Selectable>() : nullptr) control->FollowState();
  }
  OnSelectionChanged().RaiseFenced();
}

bool EventSystem::IsOverUi(Vector2 position) { return FrontAt(position) != nullptr; }

// Gives what covers the object at that place, or nothing if it can be reached. A parent of the
// object isn't in its way, nor is a picture that shows it, nor a part of its own control, such as
// the label on a button.
Ref<SceneObject> EventSystem::InTheWayOf(SceneObject& object, Vector2 position) {
  SceneObject* const front = FrontAt(position);
  if (!front || object.IsBelow(*front)) return {};
  if (const auto picture = front->Find<CameraPicture>(); picture && picture->Shows(object)) return {};
  const Ref<Selectable> control = object.FindAbove<Selectable>();
  return front->IsBelow(control ? control->Object() : object) ? nullptr : front;
}

void EventSystem::HitAll(Vector2 position, std::vector<Graphic*>& hits) {
  hits.clear();
  static std::vector<Graphic*> one;
  const auto canvases = Canvas::Outermost();
  // The canvases are walked from the last to the first, because callers take the first hit for the
  // one in front.
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas) {
    (*canvas)->Hit(position, one);
    hits.insert(hits.end(), one.begin(), one.end());
  }
}

}  // namespace platform
