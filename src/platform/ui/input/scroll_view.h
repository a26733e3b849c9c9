#pragma once

#include "platform/object/enum.h"
#include "platform/ui/input/event_system.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {

ENUM(ScrollMovement, Unrestricted, Elastic, Clamped);

// Moves its content behind a window. Scroll views of the games derive from it and replace single steps.
class ScrollView : public Component, public IDrag, public IScroll {
 public:
  static void Describe(Description<ScrollView>);

  Ref<RectTransform> Content() const { return content; }
  void SetContent(Ref<RectTransform> newContent) { content = newContent; }
  RectTransform& Viewport() const;  // its own rectangle when the template names none
  bool IsHorizontal() const { return horizontal; }
  bool IsVertical() const { return vertical; }
  void SetAxes(bool newHorizontal, bool newVertical) { horizontal = newHorizontal, vertical = newVertical; }
  void SetMovement(ScrollMovement value) { movement = value; }
  void SetInertia(bool value) { inertia = value; }

  Vector2 Velocity() const { return velocity_; }
  void StopMovement() { velocity_ = {}; }
  bool IsDragged() const { return dragged_; }

  // 0 to 1 for each axis; y is 1 at the top.
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);
  virtual void SetNormalizedPosition(float value, Axis axis);
  // Moves the content without disturbing a drag or its own movement.
  void ChangePosition(Vector2 by);

  Event<Vector2> OnValueChanged;

  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override { ScrollBy(event.delta); }
  virtual void ScrollBy(Vector2 delta);

 protected:
  virtual void SetContentPosition(Vector2 position);
  virtual void UpdateScrollBars();
  void OnDisable() override;
  void OnLateUpdate() override;

  // How far content that stands `moved` from where it is must go back into the view.
  Vector2 WayBack(Vector2 moved = {}) const;
  Rect ContentArea() const;  // in the viewport's space

 private:
  Vector2 PointIn(Vector2 pixel) const;
  void Glide(float step);
  void ShowThumb(const Ref<RectTransform>& thumb, Axis axis) const;

  struct Seen {
    Rect view, area;
    Vector2 position;
    bool operator==(const Seen&) const = default;
  };
  Seen Look() const;

  Ref<RectTransform> content, viewport;
  Ref<RectTransform> horizontalThumb, verticalThumb;  // each in its bar, which shows only when there is more
  bool horizontal = true, vertical = true, inertia = true;
  ScrollMovement movement = ScrollMovement::Elastic;
  float elasticity = 0.1f, decelerationRate = 0.135f, scrollSensitivity = 1;

  Vector2 velocity_;
  bool dragged_ = false;
  Vector2 pointAtStart_, positionAtStart_;
  Seen before_;
};

}  // namespace platform
