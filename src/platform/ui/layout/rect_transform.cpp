/*
 * Turns anchors, pivot, position and size into the local position and full size of an object, and
 * passes a new size on to its graphics, its layout drivers and its children. Until the first
 * placing the stored position counts; from then on it is derived from the local position and the
 * reference, the point where the anchors lie in the parent's space. Whatever moves that point must
 * therefore read the anchored position first. Sizes set from outside a layout run also mark the
 * layout.
 */
#include "platform/ui/layout/rect_transform.h"

#include <algorithm>
#include <typeinfo>

#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(RectTransform) {
  BASE(Component);
  FIELDS(anchorMin, anchorMax, pivot, position, size, at, fill, hang);
  BEFORE_WRITING(KeepPosition);
  AFTER_READING(ReadPlacement);
}

Vector2 PartOf(Alignment alignment) {
  const int index = static_cast<int>(alignment);
  // Relies on the order of the enum, three to a row from the top: LowerCenter is 7, so 7 % 3 gives
  // x = 0.5 and 7 / 3 gives y = 0.
  return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

// Once the object stands, its local position is what counts.
void RectTransform::KeepPosition() { position = AnchoredPosition(); }

void RectTransform::ReadPlacement() {
  // Comes first because the forms below work out the position from the pivot.
  if (hang) anchorMin = anchorMax = pivot = PartOf(*hang);
  if (at.size() == 4) {
    anchorMin = anchorMax = {0, 1};
    size = {at[2], at[3]};
    // Goes from the left upper corner to the pivot, with y pointing up: [40, 150, 300, 112] and a
    // pivot in the middle give (190, -206).
    position = {at[0] + size.x * pivot.x, -at[1] - size.y * (1 - pivot.y)};
  }
  if (!fill.empty()) {
    // A side that is not given takes the first value, which is how one number serves for all four.
    const auto edge = [this](std::size_t side) { return side < fill.size() ? fill[side] : fill[0]; };
    // Right and top edges point inwards, hence the minus: [8, 140, 8, 8] gives a size of (-16,
    // -148), that much smaller than the parent.
    const Vector2 min{edge(0), edge(3)}, max{-edge(2), -edge(1)};
    anchorMin = Vector2::Zero;
    anchorMax = Vector2::One;
    size = max - min;
    position = min + size * pivot;
  }
  // Left filled, these would override the anchors again at the next reading.
  at.clear();
  fill.clear();
  hang.reset();
}

RectTransform* RectTransform::In(const SceneObject& object) {
  for (const Ptr<Component>& component : object.Components()) {
    const Component& one = *component;
    // The class is final, so comparing the exact type misses nothing.
    if (typeid(one) == typeid(RectTransform)) return static_cast<RectTransform*>(component.Get());
  }
  return nullptr;
}

RectTransform* RectTransform::ParentRect() const {
  const SceneObject* parent = HasObject() ? Object().Parent() : nullptr;
  return parent ? In(*parent) : nullptr;
}

Rect RectTransform::SpaceAround() const {
  const RectTransform* parent = ParentRect();
  return parent ? parent->LocalRect() : Rect{};
}

// --- Its place

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
  // The distance from the anchors is kept, not the place in the parent: in a parent 200 wide,
  // anchors moved from 0.5 to 1 take the rectangle 100 to the right.
  position = AnchoredPosition();
  anchorMin = min;
  anchorMax = max;
  if (placed_) Place();
}

void RectTransform::SetPivot(Vector2 newPivot) {
  if (pivot == newPivot) return;
  const Vector2 place = Object().LocalPosition().XY();
  pivot = newPivot;
  if (!placed_) return;
  // Between anchors that lie apart, the reference moves with the pivot. The local position stays,
  // so the anchored position is what changes.
  reference_ = SpaceAround().At(anchorMin + (anchorMax - anchorMin) * pivot);
  Object().SetLocalPosition({place.x, place.y, Object().LocalPosition().z});
  Object().MarkChanged();
  // The size is the same, but the children's anchors count from a rectangle that now lies
  // differently around the origin.
  PlaceChildren();
}

Vector2 RectTransform::AnchoredPosition() const {
  // Reading the local position also catches moves made directly on the object.
  return placed_ ? Object().LocalPosition().XY() - reference_ : position;
}

void RectTransform::SetAnchoredPosition(Vector2 newPosition) {
  position = newPosition;
  if (!placed_) return;
  const Vector2 place = reference_ + position;
  Object().SetLocalPosition({place.x, place.y, Object().LocalPosition().z});
}

void RectTransform::SetSizeDelta(Vector2 delta) {
  if (size == delta) return;
  size = delta;
  if (!placed_) return;
  Place();
  // During a layout run the lengths are being set by the layout itself, and marking would ask for
  // another run.
  if (!IsLayoutRunning()) MarkLayout(Object());
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
  size = max - min;
  // Must come before placing, which reads the position back from the object.
  SetAnchoredPosition(min + size * pivot);
  if (placed_) Place();
}

void RectTransform::FillParent() {
  SetAnchors(Vector2::Zero, Vector2::One);
  SetOffsets(Vector2::Zero, Vector2::Zero);
}

void RectTransform::Place() {
  // Measured against the old reference, before it is replaced below.
  if (placed_) position = AnchoredPosition();
  placed_ = true;
  const Rect around = SpaceAround();
  if (const AspectFitter* aspect = GetParts().aspect; aspect && aspect->IsEnabled()) {
    anchorMin = anchorMax = {0.5f, 0.5f};
    // Centres the rectangle whatever its pivot: with a pivot of 0 and a width of 100 the position
    // is -50.
    position = (pivot - anchorMin) * (size = aspect->SizeIn(around.Size()));
  }
  reference_ = around.At(anchorMin + (anchorMax - anchorMin) * pivot);
  const Vector2 place = reference_ + position;
  Object().SetLocalPosition({place.x, place.y, Object().LocalPosition().z});

  // Stretched across a parent 300 wide, a size of -16 makes 284.
  const Vector2 newSize = size + (anchorMax - anchorMin) * around.Size();
  // Children depend on the size and pivot of this rectangle, not on its place, so the walk down
  // can end here.
  if (newSize == fullSize_) return;
  fullSize_ = newSize;
  Resized();
}

void RectTransform::Resized() {
  Object().MarkChanged();
  const Parts& parts = GetParts();
  for (Graphic* graphic : parts.graphics) graphic->OnResized();
  for (LayoutDriver* driver : parts.drivers) driver->OnResized();
  PlaceChildren();
}

void RectTransform::PlaceChildren() {
  for (const Ptr<SceneObject>& child : Object().Children()) {
    // A child that has not been placed yet is passed over; it takes its place when it wakes.
    if (RectTransform* rect = In(*child); rect && rect->placed_) rect->Place();
  }
}

// --- Its size

Vector2 RectTransform::Size() const {
  // Before the first placing the size is worked out from the parent on each call.
  return placed_ ? fullSize_ : size + (anchorMax - anchorMin) * SpaceAround().Size();
}

void RectTransform::SetSize(Vector2 newSize) {
  // Takes off what the anchors already give: 200 wanted in a parent 300 wide, with anchors from 0
  // to 1, is stored as -100.
  SetSizeDelta(newSize - (anchorMax - anchorMin) * SpaceAround().Size());
}

void RectTransform::SetLength(Axis axis, float length) {
  Vector2 newSize = Size();
  Along(newSize, axis) = length;
  SetSize(newSize);
}

Rect RectTransform::LocalRect() const {
  // The pivot is the origin, so a width of 100 with a pivot of 0.5 begins at -50.
  const Vector2 full = Size(), corner = -(full * pivot);
  return {corner.x, corner.y, full.x, full.y};
}

RectTransform::Corners RectTransform::WorldCorners() const {
  const Rect rect = LocalRect();
  const auto world = [&](float x, float y) { return Object().ToWorld({x, y}); };
  return {world(rect.x, rect.y), world(rect.x, rect.Top()), world(rect.Right(), rect.Top()),
          world(rect.Right(), rect.y)};
}

Rect RectTransform::RectIn(const SceneObject& space) const {
  const Matrix into = space.World().Inverse();
  const auto [a, b, c, d] = WorldCorners();
  const Vector2 corners[] = {into.Point(a).XY(), into.Point(b).XY(), into.Point(c).XY(), into.Point(d).XY()};
  Vector2 low = corners[0], high = corners[0];
  // All four corners count, since a turned rectangle may have any of them outermost.
  for (const Vector2 corner : corners) low = Min(low, corner), high = Max(high, corner);
  return Rect::Between(low, high);
}

bool RectTransform::Contains(Vector3 world) const {
  return LocalRect().Contains(Object().ToLocal(world).XY());
}

void RectTransform::SetContentShift(Vector2 shift) {
  if (contentShift_ == shift) return;
  contentShift_ = shift;
  Object().MarkChanged();
}

// --- Its part in the tree

const RectTransform::Parts& RectTransform::GetParts() const {
  // The list is rebuilt only when the object's component version has changed. The returned
  // reference is to the cache itself, so its content changes with a later rebuild.
  if (partsVersion_ == Object().ComponentVersion()) return parts_;
  partsVersion_ = Object().ComponentVersion();
  parts_ = {};
  for (const Ptr<Component>& owned : Object().Components()) {
    Component* component = owned.Get();
    if (auto* graphic = dynamic_cast<Graphic*>(component)) parts_.graphics.push_back(graphic);
    if (auto* driver = dynamic_cast<LayoutDriver*>(component)) parts_.drivers.push_back(driver);
    // Of several components of one such kind the last one is kept.
    if (auto* element = dynamic_cast<LayoutElement*>(component)) parts_.element = element;
    if (auto* aspect = dynamic_cast<AspectFitter*>(component)) parts_.aspect = aspect;
    if (auto* group = dynamic_cast<CanvasGroup*>(component)) parts_.group = group;
    if (auto* canvas = dynamic_cast<Canvas*>(component)) parts_.canvas = canvas;
    if (auto* mask = dynamic_cast<Mask*>(component)) parts_.mask = mask;
  }
  return parts_;
}

void RectTransform::OnEnable() { MarkLayout(Object()); }
void RectTransform::OnDisable() { MarkLayout(Object()); }

void RectTransform::OnParentChange(Keep keep) {
  // With the world placement kept, the local position is new and counts from the new anchors.
  if (placed_ && keep == Keep::World) {
    reference_ = SpaceAround().At(anchorMin + (anchorMax - anchorMin) * pivot);
  }
  // If the world placement is not kept, the local position is still measured against the old
  // parent's reference, so the distance from the anchors carries over to the new parent.
  Place();
}

}  // namespace platform
