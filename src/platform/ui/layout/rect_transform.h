#pragma once

#include <optional>
#include <vector>

#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {

class AspectFitter;
class Canvas;
class CanvasGroup;
class Graphic;
class LayoutDriver;
class LayoutElement;
class Mask;

ENUM(Axis, Horizontal, Vertical);

constexpr float& Along(Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }
constexpr float Along(const Vector2& v, Axis axis) { return axis == Axis::Horizontal ? v.x : v.y; }

ENUM(Alignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
     LowerCenter, LowerRight);
// 0 for left and bottom, 1 for right and top.
Vector2 PartOf(Alignment alignment);

// The rectangle of an object of the user interface. Its anchors are places in the rectangle of its parent,
// from 0 to 1; where they lie apart, it grows with the parent. Its place is that of its pivot, counted from
// the anchors. The local position of the object shows the same place, and both can be set.
//
// Templates may write a common placement in one field, in place of anchors and the rest:
//   "at": [40, 150, 300, 112]   left, top, width and height, from the upper left corner of the parent
//   "fill": [8, 140, 8, 8]      the whole parent but for these edges: left, top, right, foot; or one for all
//   "hang": "UpperRight"        anchors and pivot there; "position" and "size" count from that place
class RectTransform final : public Component {
 public:
  static void Describe(Description<RectTransform>);

  // None when the object has no rectangle.
  static RectTransform* In(const SceneObject& object);
  static RectTransform& Of(SceneObject& object) { return object.FindOrAdd<RectTransform>(); }

  Vector2 AnchorMin() const { return anchorMin; }
  Vector2 AnchorMax() const { return anchorMax; }
  void SetAnchors(Vector2 min, Vector2 max);
  void SetAnchorMin(Vector2 min) { SetAnchors(min, anchorMax); }

  Vector2 Pivot() const { return pivot; }
  void SetPivot(Vector2 pivot);  // the place stays, so the picture shifts

  Vector2 AnchoredPosition() const;
  void SetAnchoredPosition(Vector2 position);
  Vector2 SizeDelta() const { return size; }  // how much larger it is than the space between its anchors
  void SetSizeDelta(Vector2 delta);

  // From the anchors to the lower left and upper right corner.
  Vector2 OffsetMin() const { return AnchoredPosition() - size * pivot; }
  Vector2 OffsetMax() const { return AnchoredPosition() + size * (Vector2::One - pivot); }
  void SetOffsets(Vector2 min, Vector2 max);
  void FillParent();  // from corner to corner

  Vector2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vector2 size);  // whatever the anchors are
  void SetLength(Axis axis, float length);
  // In its own space, whose origin is the pivot.
  Rect LocalRect() const;

  struct Corners {
    Vector3 bottomLeft, topLeft, topRight, bottomRight;
  };
  Corners WorldCorners() const;
  Rect RectIn(const SceneObject& space) const;  // the smallest one around it in the space of another object
  bool Contains(Vector3 world) const;

  RectTransform* ParentRect() const;
  // Takes its place anew after its parent has another size.
  void Place();

  // Draws what stands on it a little aside: a pressed button takes its text down with it.
  void SetContentShift(Vector2 shift);
  Vector2 ContentShift() const { return contentShift_; }

  // What else the object carries for the user interface.
  struct Parts {
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;
    LayoutElement* element = nullptr;
    AspectFitter* aspect = nullptr;
    std::vector<LayoutDriver*> drivers;
    std::vector<Graphic*> graphics;
  };
  const Parts& GetParts() const;

 private:
  void OnWake() override { Place(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnParentChange(Keep keep) override;

  void KeepPosition();
  void ReadPlacement();
  Rect SpaceAround() const;
  void Resized();
  void PlaceChildren();

  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vector2 position;  // from the anchors; once it is placed, the object's local position tells it
  Vector2 size{100, 100};
  std::vector<float> at, fill;
  std::optional<Alignment> hang;

  bool placed_ = false;
  Vector2 reference_;  // where the anchors are in the parent's space
  Vector2 fullSize_;
  Vector2 contentShift_;
  mutable Parts parts_;
  mutable int partsVersion_ = -1;
};

}  // namespace platform
