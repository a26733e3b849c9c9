#pragma once

#include "platform/object/enum.h"
#include "platform/ui/layout/layout_math.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {

// Something about the object's wishes has changed: the groups and fitters around it are computed anew before
// the frame is drawn, and nothing else is.
void MarkLayout(SceneObject& object);
void MarkHeight(SceneObject& object);  // only its height
// Computes at once what is marked, for those who read sizes in the next line.
void RebuildLayout();
bool IsLayoutRunning();

// How long an object wants to be: what its text or its group needs, unless its layout element says otherwise.
SizeWish WishOf(const RectTransform& rect, Axis axis);

// Sets lengths and places of rectangles.
class LayoutDriver : public Component {
 public:
  static void Describe(Description<LayoutDriver>);

  virtual void OnResized();  // its own rectangle has another size
  const SizeWish& Wish(Axis axis) const;

 protected:
  virtual void Arrange(RectTransform& rect, Axis axis) = 0;
  virtual SizeWish Measure(Axis) const { return {}; }
  void Changed();

 private:
  friend class LayoutPass;

  void OnEnable() override { Changed(); }
  void OnChildrenChange() override { Changed(); }

  bool arranged_[2] = {false, false};
  mutable bool measured_[2] = {false, false};
  mutable SizeWish wishes_[2];
};

struct Edges {
  static void Describe(Description<Edges>);
  float left = 0, right = 0, top = 0, foot = 0;
  bool operator==(const Edges&) const = default;
};

// Sets its children side by side. Inactive ones take no room, nor do those whose element ignores the layout.
class LayoutGroup : public LayoutDriver {
 public:
  static void Describe(Description<LayoutGroup>);

  const Edges& Padding() const { return padding; }
  void SetPadding(const Edges& edges) { Change(padding, edges); }
  void SetAlign(Alignment value) { Change(align, value); }
  void Mirror() { Change(mirrored_, !mirrored_); }  // what began at the left begins at the right

 protected:
  std::vector<RectTransform*> Members() const;
  // The edge counts from the left or from the top.
  void PlaceMember(RectTransform& member, Axis axis, float edge) const;

  float PaddingAlong(Axis axis) const;
  float PaddingBefore(Axis axis) const { return axis == Axis::Horizontal ? padding.left : padding.top; }
  float AlignedAlong(Axis axis) const;  // 0: at the left or the top

  template <class T>
  void Change(T& field, const T& value) {
    if (field == value) return;
    field = value;
    Changed();
  }

  Edges padding;
  Alignment align = Alignment::UpperLeft;

 private:
  bool mirrored_ = false;
};

// A row or a column. A child with a wish (a text, a group, a layout element) gets that length, any other
// keeps its own. Stretched ones fill the group across, and share what is left over along it.
class LineGroup : public LayoutGroup {
 public:
  static void Describe(Description<LineGroup>);

  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Change(spacing, value); }
  void SetStretchWidth(bool stretch) { Change(stretchWidth, stretch); }

 protected:
  explicit LineGroup(Axis along) : along_(along) {}

 private:
  void Arrange(RectTransform& rect, Axis axis) override;
  SizeWish Measure(Axis axis) const override;
  SizeWish WishOfMember(const RectTransform& member, Axis axis) const;
  bool Stretches(Axis axis) const { return axis == Axis::Horizontal ? stretchWidth : stretchHeight; }

  const Axis along_;
  float spacing = 0;
  bool stretchWidth = false, stretchHeight = false;
};

class HorizontalGroup final : public LineGroup {
 public:
  static void Describe(Description<HorizontalGroup>);
  HorizontalGroup() : LineGroup(Axis::Horizontal) {}
};

class VerticalGroup final : public LineGroup {
 public:
  static void Describe(Description<VerticalGroup>);
  VerticalGroup() : LineGroup(Axis::Vertical) {}
};

ENUM(GridConstraint, Flexible, Columns, Rows);

// Equal cells, filled row by row from the upper left corner.
class GridGroup final : public LayoutGroup {
 public:
  static void Describe(Description<GridGroup>);

  void OnResized() override { Changed(); }  // the number of columns may follow its width

  Vector2 CellSize() const { return cellSize; }
  Vector2 Spacing() const { return spacing; }
  void SetSpacing(Vector2 value) { Change(spacing, value); }
  GridConstraint Constraint() const { return constraint; }
  void SetConstraint(GridConstraint value) { Change(constraint, value); }
  int ConstraintCount() const { return constraintCount; }
  void SetConstraintCount(int count) { Change(constraintCount, count); }

 private:
  void Arrange(RectTransform& rect, Axis axis) override;
  SizeWish Measure(Axis axis) const override;
  int Columns(int members, float width) const;

  Vector2 cellSize{100, 100}, spacing;
  GridConstraint constraint = GridConstraint::Flexible;
  int constraintCount = 2;
};

// What an object asks for in a group; -1 leaves it to what the object holds.
class LayoutElement final : public Component {
 public:
  static void Describe(Description<LayoutElement>);

  SizeWish Over(SizeWish wish, Axis axis) const;
  bool IgnoresLayout() const { return ignoreLayout; }

  void SetMinimum(Vector2 size) { Change(minWidth, size.x), Change(minHeight, size.y); }
  void SetPreferred(Vector2 size) { Change(preferredWidth, size.x), Change(preferredHeight, size.y); }
  Vector2 Minimum() const { return {minWidth, minHeight}; }
  Vector2 Preferred() const { return {preferredWidth, preferredHeight}; }
  Vector2 Flexible() const { return {flexibleWidth, flexibleHeight}; }

 private:
  void OnEnable() override { MarkLayout(Object()); }
  void OnDisable() override { MarkLayout(Object()); }
  void Change(float& field, float value);

  float minWidth = -1, minHeight = -1, preferredWidth = -1, preferredHeight = -1, flexibleWidth = -1,
        flexibleHeight = -1;
  bool ignoreLayout = false;
};

ENUM(Fit, Off, Minimum, Preferred);

// Makes its rectangle as large as its text or its group wants to be.
class SizeFitter final : public LayoutDriver {
 public:
  static void Describe(Description<SizeFitter>);

  void SetFit(Fit newWidth, Fit newHeight);

 private:
  void Arrange(RectTransform& rect, Axis axis) override;

  Fit width = Fit::Off, height = Fit::Off;
};

// Keeps a shape, as large as fits into the parent.
class AspectFitter final : public Component {
 public:
  static void Describe(Description<AspectFitter>);

  Vector2 SizeIn(Vector2 room) const;
  void SetRatio(float widthToHeight);

 private:
  float ratio = 1;
};

}  // namespace platform
