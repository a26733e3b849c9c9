/*
 * Turns trees of scene objects into draw lists, and finds the graphics under a touch by the same
 * walk. DrawAll rebuilds the layout, draws the pictures of changed canvases anew and adds them to
 * the window from back to front; a canvas in world space comes in through DrawInWorld instead,
 * with the view of its camera. Both Draw and Hit run a Walk, which hands alpha, clip and shift
 * down the tree and sorts nested canvases that have an order of their own. A kept picture stays in
 * use until its object is marked as changed or the picture is stale, so setters have to mark.
 */
#include "platform/ui/canvas.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/window.h"
#include "platform/draw/world/curtain.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/input/selectable.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(CanvasGroup) {
  BASE(Component);
  FIELDS(alpha, interactable, blocksTouches, ignoresParents);
}
DESCRIBE(Mask) {
  BASE(Component);
  FIELDS(paddingLowerLeft, paddingUpperRight);
}
DESCRIBE(Canvas) {
  BASE(Component);
  FIELDS(space, referenceSize, layer, order, overridesOrder);
}

// --- Groups and masks

void CanvasGroup::SetAlpha(float value) {
  if (alpha == value) return;
  alpha = value;
  // Only the picture depends on alpha, so the controls are not told, unlike in the next two
  // setters.
  if (HasObject()) Object().MarkChanged();
}

void CanvasGroup::SetInteractable(bool value) {
  if (interactable == value) return;
  interactable = value;
  TellControls();
}

void CanvasGroup::SetIgnoresParents(bool value) {
  if (ignoresParents == value) return;
  ignoresParents = value;
  TellControls();
}

// Those that are switched off by a group look so.
void CanvasGroup::TellControls() {
  if (!HasObject()) return;
  Object().MarkChanged();
  for (const Ref<Selectable>& control : Object().FindAllBelow<Selectable>()) {
    if (control) control->FollowState();
  }
}

// Climbs from the object to the root, past objects without an enabled group. A group that is not
// interactable forbids at once; one that ignores its parents ends the climb with a yes, but only
// after its own interactable has been asked.
bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
  for (const SceneObject* at = &object; at; at = at->Parent()) {
    const RectTransform* rect = RectTransform::In(*at);
    const CanvasGroup* group = rect ? rect->GetParts().group : nullptr;
    if (!group || !group->IsEnabled()) continue;
    if (!group->interactable) return false;
    if (group->ignoresParents) return true;
  }
  return true;
}

void Mask::SetPadding(Vector2 lowerLeft, Vector2 upperRight) {
  if (paddingLowerLeft == lowerLeft && paddingUpperRight == upperRight) return;
  paddingLowerLeft = lowerLeft;
  paddingUpperRight = upperRight;
  if (HasObject()) Object().MarkChanged();
}

Rect Mask::Visible(const Rect& rect) const {
  const Vector2 low = rect.Min() + paddingLowerLeft;
  // Max keeps the size from going negative: a width of 10 with 6 of padding on both sides gives
  // edges at 6 and 4, and the 4 is raised to 6, so the width is 0 and not -2.
  return Rect::Between(low, Max(low, rect.Max() - paddingUpperRight));
}

// --- The tree, from the back to the front

namespace {

// Solves way = x * right + y * up for x and y, so that a turned or scaled rectangle is tested in
// its own coordinates. With right (2, 0), up (0, 2) and way (6, 4) the area is 4 and the point (3,
// 2).
bool Covers(const Matrix& view, const Rect& rect, Vector2 pixel) {
  const Vector2 right = view.right.XY(), up = view.up.XY(), way = pixel - view.origin.XY();
  const float area = right.x * up.y - right.y * up.x;
  // A rectangle seen edge-on or scaled to nothing has no such solution and covers no pixel.
  if (area == 0) return false;
  return rect.Contains({(way.x * up.y - way.y * up.x) / area, (right.x * way.y - right.y * way.x) / area});
}

}  // namespace

// Draws a canvas, or collects what a touch hits in it. Nested canvases with an order of their own are put
// off, and take their place among the others at the end.
struct Canvas::Walk {
  // What parents hand down. Visit takes it by value, so the changes made for one child do not
  // reach its siblings.
  struct State {
    float alpha = 1;
    bool takesTouches = true;
    Rect clip = DrawList::Everywhere();
    Vector2 shift;  // in pixels
  };
  // A part of the tree with one order: the canvas itself, or a nested one that overrides its
  // order, with the state in which it was reached.
  struct Strand {
    int order;
    const SceneObject* top;
    State state;
    DrawList list;
    std::vector<Graphic*> hits;
  };

  const Matrix view;
  const float density;
  const Vector2* touch = nullptr;  // none: draws
  std::vector<Strand> strands{};   // walked
  std::vector<Strand> putOff{};

  void Run(const Canvas& canvas) {
    putOff.push_back({canvas.order, &canvas.Object(), {}, {}, {}});
    while (!putOff.empty()) {
      // Moved out before the visit, since Visit may append to putOff and so move its elements in
      // memory.
      Strand strand = std::move(putOff.front());
      putOff.erase(putOff.begin());
      Visit(*strand.top, strand.state, strand);
      // Goes behind strands of equal order, so those keep the order in which they were found: 0,
      // 1, 0 becomes 0, 0, 1 with the later 0 second.
      strands.insert(std::ranges::upper_bound(strands, strand.order, {}, &Strand::order), std::move(strand));
    }
  }

  void Visit(const SceneObject& object, State state, Strand& strand) {
    if (!object.IsSwitchedOn()) return;
    if (const RectTransform* rect = RectTransform::In(object)) {
      if (!Enter(object, *rect, state, strand)) return;
    }
    for (const Ptr<SceneObject>& child : object.Children()) Visit(*child, state, strand);
  }

  // False when nothing of it is to be visited now.
  bool Enter(const SceneObject& object, const RectTransform& rect, State& state, Strand& strand) {
    const auto& parts = rect.GetParts();
    // The top of a strand must pass here, or it would be put off again and again.
    if (parts.canvas && &object != strand.top) {
      if (!parts.canvas->IsEnabled()) return false;
      if (parts.canvas->overridesOrder) {
        // The state goes along, so the nested canvas is still faded, clipped and shifted by its
        // surroundings although it is drawn at another place in the order.
        putOff.push_back({parts.canvas->order, &object, state, {}, {}});
        return false;
      }
    }
    if (const CanvasGroup* group = parts.group; group && group->IsEnabled()) {
      // Alphas multiply down the tree: 0.5 inside 0.5 gives 0.25, or 0.5 when the inner group
      // ignores its parents.
      state.alpha = (group->ignoresParents ? 1 : state.alpha) * group->alpha;
      state.takesTouches = group->blocksTouches && (group->ignoresParents || state.takesTouches);
    }
    // Ends the walk for drawing only; what is invisible can still be touched.
    if (!touch && state.alpha <= 0) return false;
    // A filter that refuses the touch shuts out its object and all below it.
    if (touch && !FiltersLetThrough(object)) return false;

    Matrix matrix = view * object.World();
    matrix.origin += Vector3(state.shift);
    const Rect area = rect.LocalRect();
    const Vector2 shift = matrix.Direction(rect.ContentShift()).XY();
    for (Graphic* graphic : parts.graphics) {
      if (!graphic->IsEnabled()) continue;
      if (touch) {
        Collect(*graphic, matrix, area, state, strand);
      } else {
        const Vector2 own = graphic->StandsOnContent() ? shift : Vector2{};
        Paint(*graphic, matrix, area, own, state, strand.list);
      }
    }
    // Children move with the content in any case, whereas the object's own graphics did so only if
    // they stand on it.
    state.shift += shift;
    // Applied after the object's own graphics, so a mask clips its children and not itself. The
    // matrix lacks the object's own content shift, so the window of the mask stays put while the
    // content moves.
    if (parts.mask && parts.mask->IsEnabled()) {
      state.clip = state.clip.Common(RectAround(matrix, parts.mask->Visible(area)));
      if (state.clip.width <= 0 || state.clip.height <= 0) return false;
    }
    return true;
  }

  void Paint(const Graphic& graphic, Matrix matrix, const Rect& area, Vector2 shift, const State& state,
             DrawList& list) const {
    matrix.origin += Vector3(shift);
    // The list carries one view at a time, so it is set anew for each graphic before that draws.
    list.view = {matrix, density, Color::White.WithAlpha(state.alpha), state.clip};
    graphic.Draw(list, area);
  }

  void Collect(Graphic& graphic, const Matrix& matrix, const Rect& area, const State& state,
               Strand& strand) const {
    if (!state.takesTouches || !graphic.IsTouchTarget() || !state.clip.Contains(*touch)) return;
    if (Covers(matrix, area, *touch)) strand.hits.push_back(&graphic);
  }

  bool FiltersLetThrough(const SceneObject& object) const {
    return std::ranges::all_of(object.Components(), [this](const Ptr<Component>& component) {
      const auto* filter =
          component->IsEnabled() ? dynamic_cast<const ITouchFilter*>(component.Get()) : nullptr;
      return !filter || filter->TakesTouch(*touch);
    });
  }
};

// --- Canvases on the screen

namespace {

Vector2 screenSize{1080, 1920};
// Made at first use, so it does not depend on the order in which statics are set up. The bare
// pointers hold because OnDestroy takes each canvas out.
std::vector<Canvas*>& Awake() {
  static std::vector<Canvas*> canvases;
  return canvases;
}

}  // namespace

void Canvas::SetScreen(Vector2 pixels) {
  if (screenSize == pixels) return;
  screenSize = pixels;
  // Goes over a copy, so that a change to the list meanwhile does not invalidate the loop's
  // iterators.
  for (Canvas* canvas : std::vector(Awake())) canvas->FollowScreen();
}
Vector2 Canvas::Screen() { return screenSize; }

void Canvas::OnWake() {
  // The initializer of a local static runs once, so the first canvas to wake hooks layout and
  // drawing into the frames on behalf of all.
  static const bool inFrames = MakeForGood([] {
    During(Phase::Layout).Add(Platform(), [] { RebuildLayout(); });
    Window::OnDraw().Add(Platform(), [](DrawList& list) { DrawAll(list); });
    return true;
  });
  (void)inFrames;
  EventSystem::FollowInput();
  Awake().push_back(this);
  RectTransform::Of(Object());
  FollowScreen();
}
void Canvas::OnDestroy() { std::erase(Awake(), this); }

void Canvas::OnEnable() {
  FollowScreen();
  // A nested canvas is drawn by the walk of the outer one, so joining here too would draw it
  // twice.
  if (space == CanvasSpace::World && !IsNested()) DrawnThings::Join(Object(), *this);
}

void Canvas::OnDisable() {
  picture_.Clear();
  if (space == CanvasSpace::World) DrawnThings::Leave(Object(), *this);
}

bool Canvas::IsNested() const {
  const SceneObject* parent = Object().Parent();
  return parent && parent->FindAbove<Canvas>(Inactive::Include);
}

// From back to front: canvases in world space first, as false sorts before true, then by rising
// order. Equal ones stay in the order in which they woke.
std::vector<Ref<Canvas>> Canvas::Outermost() {
  const auto place = [](const Ref<Canvas>& canvas) {
    return std::pair(canvas->space != CanvasSpace::World, canvas->order);
  };
  std::vector<Ref<Canvas>> canvases;
  for (Canvas* canvas : Awake()) {
    if (!canvas->IsActive() || canvas->IsNested()) continue;
    canvases.insert(std::ranges::upper_bound(canvases, place(canvas), {}, place), canvas);
  }
  return canvases;
}

Ref<Canvas> Canvas::Around(const SceneObject& object) {
  const auto canvases = object.FindAllAbove<Canvas>(Inactive::Include);
  return canvases.empty() ? nullptr : canvases.back();
}

float Canvas::ScaleFactor() const {
  if (space == CanvasSpace::World) return 1;
  // All of the reference size is seen, whatever the shape of the window.
  const Vector2 ratio = screenSize / referenceSize;
  // The larger ratio would push part of the reference off the screen. A screen of 1080 by 1920 and
  // a reference of 540 by 1200 give 2 and 1.6, so 1.6 is taken.
  return std::min(ratio.x, ratio.y);
}

Vector2 Canvas::Size() const { return RectTransform::In(Object())->Size(); }

void Canvas::FollowScreen() {
  if (space == CanvasSpace::World || IsNested()) return;
  const float factor = ScaleFactor();
  const Vector2 middle = space == CanvasSpace::Screen ? screenSize / 2 : Vector2::Zero;
  RectTransform& rect = RectTransform::Of(Object());
  rect.SetPivot({0.5f, 0.5f});
  // Size times scale must give the screen again: with a factor of 1.6, 1080 by 1920 becomes 675 by
  // 1200, so the side with room to spare grows beyond the reference.
  rect.SetSizeDelta(screenSize / factor);
  Object().SetLocalScale({factor, factor, factor});
  Object().SetLocalPosition(middle);
}

void Canvas::SetOrder(int value) {
  order = value;
  if (HasObject()) Object().MarkChanged();
}
void Canvas::SetSortingLayer(std::string value) {
  layer = std::move(value);
  if (HasObject()) Object().MarkChanged();
}
void Canvas::SetOverridesOrder(bool value) {
  overridesOrder = value;
  if (HasObject()) Object().MarkChanged();
}

// --- Drawing and touching

Matrix Canvas::View() const {
  // The view of the last DrawInWorld, so touches are measured against what the camera last drew.
  if (space == CanvasSpace::World) return cameraView_;
  Matrix view;
  // A centered canvas lies around zero and is moved to the middle here; one in screen space was
  // put there by FollowScreen.
  if (space == CanvasSpace::Centered) view.origin = screenSize / 2;
  return view;
}

Vector2 Canvas::ToScreen(const Vector3& world) const { return View().Point(world).XY(); }
Vector3 Canvas::FromScreen(Vector2 pixel) const { return View().Inverse().Point(pixel); }

void Canvas::DrawAll(DrawList& window) {
  // Once more after the layout phase, for what has changed since then.
  RebuildLayout();
  std::vector<Ref<Canvas>> canvases = Outermost();
  const auto isCurtain = [](const Ref<Canvas>& canvas) { return Curtain::IsClosedOn(canvas->Object()); };
  const auto behind = std::find_if(canvases.rbegin(), canvases.rend(), isCurtain);
  // Drops what lies behind the foremost canvas with a closed curtain. The base of a reverse
  // iterator is one past its element, so prev leads back to that canvas, which stays: of A, B, C,
  // D with the curtain on C, C and D remain.
  if (behind != canvases.rend()) canvases.erase(canvases.begin(), std::prev(behind.base()));
  for (const Ref<Canvas>& canvas : canvases) {
    if (canvas->space == CanvasSpace::World) continue;  // its camera has drawn it
    if (canvas->Object().HasChanged() || canvas->picture_.IsStale()) {
      canvas->picture_.Clear();
      canvas->Draw(canvas->picture_, canvas->View(), canvas->ScaleFactor());
      canvas->Object().ForgetChanges();
    }
    window.Add(canvas->picture_);
  }
}

void Canvas::Draw(DrawList& list, const Matrix& view, float density) const {
  Walk walk{view, density};
  walk.Run(*this);
  // A single strand is moved instead of copied, but only into an empty list, as the move would
  // throw away what is in it.
  if (walk.strands.size() == 1 && list.IsEmpty()) {
    list = std::move(walk.strands[0].list);
    return;
  }
  // The strands already hold full matrices, so they are added under a plain view and not
  // transformed twice.
  list.view = {};
  for (const Walk::Strand& strand : walk.strands) list.Add(strand.list);
}

Rect Canvas::WorldBounds() const {
  const RectTransform& rect = *RectTransform::In(Object());
  return RectAround(Object().World(), rect.LocalRect());
}

void Canvas::DrawInWorld(DrawList& list) const {
  const auto view = list.view;
  cameraView_ = view.matrix;
  DrawList own;
  Draw(own, view.matrix, view.density);
  // The canvas was drawn with the camera's matrix already, so that is taken out while adding and
  // put back for whoever draws next.
  list.view.matrix = {};
  list.Add(own);
  list.view = view;
}

void Canvas::Hit(Vector2 screen, std::vector<Graphic*>& hits) const {
  hits.clear();
  // The density matters to Paint alone, which does not run when there is a touch.
  Walk walk{View(), 1, &screen};
  walk.Run(*this);
  for (const Walk::Strand& strand : walk.strands)
    hits.insert(hits.end(), strand.hits.begin(), strand.hits.end());
  // Strands and their hits come in drawing order, so after reversing the foremost graphic is
  // first.
  std::ranges::reverse(hits);
}

}  // namespace platform
