/*
 * Sizes and places rectangles according to what their contents wish for. A change clears the flags
 * of the drivers around it and queues the outermost marked object; RebuildLayout then works the
 * queue off from the outside in, the widths of a round before its heights. Wishes come from the
 * inside out: a group measures its members through WishOf, which asks their own drivers and
 * graphics, and each driver keeps its answer until it is marked again. Queue and running flag are
 * shared by all layouts, so a rebuild handles everything that is due.
 */
#include "platform/ui/layout/layout.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/ui/graphics/graphic.h"

namespace platform {

DESCRIBE(LayoutDriver) { BASE(Component); }
DESCRIBE(Edges) { FIELDS(left, right, top, foot); }
DESCRIBE(LayoutGroup) {
  BASE(LayoutDriver);
  FIELDS(padding, align, mirrored_);  // a copy of a mirrored row is one too
}
DESCRIBE(LineGroup) {
  BASE(LayoutGroup);
  FIELDS(spacing, stretchWidth, stretchHeight);
}
DESCRIBE(HorizontalGroup) { BASE(LineGroup); }
DESCRIBE(VerticalGroup) { BASE(LineGroup); }
DESCRIBE(GridGroup) {
  BASE(LayoutGroup);
  FIELDS(cellSize, spacing, constraint, constraintCount);
}
DESCRIBE(LayoutElement) {
  BASE(Component);
  FIELDS(minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth, flexibleHeight, ignoreLayout);
}
DESCRIBE(SizeFitter) {
  BASE(LayoutDriver);
  FIELDS(width, height);
}
DESCRIBE(AspectFitter) {
  BASE(Component);
  FIELDS(ratio);
}

// --- What is due

// Walks the marked trees from the outside in: first all widths, then the heights, which may follow from them.
class LayoutPass {
 public:
  // Climbs as long as the parents have enabled drivers, because the wish of each may depend on the
  // one inside it. The object itself may have none, like a text in a column. The first parent
  // without a driver ends the chain, and the last marked object goes into the queue.
  static void Mark(SceneObject& object, bool widthToo) {
    if (running_) widthToo = false;  // only texts that wrap differ by now, and only in height
    SceneObject* top = nullptr;
    for (SceneObject* at = &object; at; at = at->Parent()) {
      const RectTransform* rect = RectTransform::In(*at);
      if (!rect || !MarkDrivers(*rect, widthToo)) {
        if (at != &object) break;
        continue;
      }
      top = at;
    }
    if (top) due_.push_back(*top);
  }

  // For a driver whose rectangle has a new size: its members must be placed again, but the wishes
  // already measured stay and no parent is marked.
  static void MarkArrangement(LayoutDriver& driver) {
    driver.arranged_[0] = driver.arranged_[1] = false;
    due_.push_back(driver.Object());
  }

  static void Run() {
    // A call from within a pass returns at once; what was marked meanwhile is picked up by the
    // next round of the loop that is already running.
    if (running_) return;
    running_ = true;
    constexpr int enough = 16;
    for (int round = 0; !due_.empty(); ++round) {
      // Drivers that keep marking each other would hang the frame, so after 16 rounds the rest is
      // dropped with an error.
      if (round == enough) {
        LogError("the layout of {} never comes to rest", due_[0] ? due_[0]->PathText() : "a removed object");
        due_.clear();
      }
      // The queue is emptied before the work, so marks made by this round collect for the next
      // one.
      auto tops = std::exchange(due_, {});
      std::erase_if(tops, [](const Ref<SceneObject>& top) { return !top || !top->IsActive(); });
      // Outer objects go first. An inner one that was reached from its parent has its flags set by
      // then, and its own entry costs nothing more.
      std::ranges::sort(tops, {}, [](const Ref<SceneObject>& top) { return Depth(*top); });
      for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
        for (const Ref<SceneObject>& top : tops) Arrange(*RectTransform::In(*top), axis);
      }
    }
    running_ = false;
  }

  static bool IsRunning() { return running_; }

 private:
  static bool MarkDrivers(const RectTransform& rect, bool widthToo) {
    bool any = false;
    for (LayoutDriver* driver : rect.GetParts().drivers) {
      if (!driver->IsEnabled()) continue;
      any = true;
      if (widthToo) driver->arranged_[0] = driver->measured_[0] = false;
      driver->arranged_[1] = driver->measured_[1] = false;
    }
    return any;
  }

  static void Arrange(RectTransform& rect, Axis axis) {
    bool any = false;
    for (LayoutDriver* driver : rect.GetParts().drivers) {
      bool& arranged = driver->arranged_[static_cast<int>(axis)];
      if (arranged || !driver->IsEnabled()) continue;
      // Set before the call, so that a mark made while the driver arranges is not overwritten.
      any = arranged = true;
      driver->Arrange(rect, axis);
    }
    // Where no driver was due, the walk ends. Marked drivers further down are reached through
    // entries of their own.
    if (!any) return;
    for (const Ptr<SceneObject>& child : rect.Object().Children()) {
      if (!child->IsActive()) continue;
      if (RectTransform* inner = RectTransform::In(*child)) Arrange(*inner, axis);
    }
  }

  static int Depth(const SceneObject& object) {
    int depth = 0;
    for (const SceneObject* at = &object; at; at = at->Parent()) ++depth;
    return depth;
  }

  static inline std::vector<Ref<SceneObject>> due_;
  static inline bool running_ = false;
};

void MarkLayout(SceneObject& object) { LayoutPass::Mark(object, true); }
void MarkHeight(SceneObject& object) { LayoutPass::Mark(object, false); }
void RebuildLayout() { LayoutPass::Run(); }
bool IsLayoutRunning() { return LayoutPass::IsRunning(); }

SizeWish WishOf(const RectTransform& rect, Axis axis) {
  SizeWish wish;
  const auto& parts = rect.GetParts();
  for (const LayoutDriver* driver : parts.drivers) {
    if (driver->IsEnabled()) wish.Cover(driver->Wish(axis));
  }
  for (const Graphic* graphic : parts.graphics) {
    if (graphic->IsEnabled()) wish.Cover(graphic->Wish(axis));
  }
  // The element comes last, since its values replace what drivers and graphics wish for. Its
  // minimum may now exceed the preferred length, so that one is raised: 100 and 60 become 100 and
  // 100. Clamps between the two rely on this order.
  if (parts.element && parts.element->IsEnabled()) wish = parts.element->Over(wish, axis);
  wish.preferred = std::max(wish.minimum, wish.preferred);
  return wish;
}

// --- Drivers and groups

void LayoutDriver::OnResized() {
  if (IsActive()) LayoutPass::MarkArrangement(*this);
}

void LayoutDriver::Changed() {
  if (HasObject() && IsActive()) MarkLayout(Object());
}

const SizeWish& LayoutDriver::Wish(Axis axis) const {
  const int index = static_cast<int>(axis);
  // Kept until a mark clears the flag. Without this, nested groups would measure their insides
  // again at each level above them.
  if (!measured_[index]) {
    wishes_[index] = Measure(axis);
    measured_[index] = true;
  }
  return wishes_[index];
}

// Members come in the order of the children, which is also the order they are placed in. An
// element that ignores the layout counts only while it is enabled.
std::vector<RectTransform*> LayoutGroup::Members() const {
  std::vector<RectTransform*> members;
  for (const Ptr<SceneObject>& child : Object().Children()) {
    if (!child->IsSwitchedOn()) continue;
    RectTransform* rect = RectTransform::In(*child);
    if (!rect) continue;
    const LayoutElement* element = rect->GetParts().element;
    if (!element || !element->IsEnabled() || !element->IgnoresLayout()) members.push_back(rect);
  }
  return members;
}

// The length must be set before, as the place is reckoned from it. With an edge of 20, a length of
// 100 and a pivot of 0.5, the member goes to x = 70, or to y = -70 in a column, since y grows
// upwards. In a mirrored group 500 wide the edge 20 becomes 380.
void LayoutGroup::PlaceMember(RectTransform& member, Axis axis, float edge) const {
  // Counted from the upper left corner of the group.
  Vector2 min = member.AnchorMin(), max = member.AnchorMax();
  const float start = axis == Axis::Horizontal ? 0 : 1;
  // Both anchors move to the corner the edges count from. The length is read before and set again
  // after, so that a stretched member does not lose its size by it.
  if (Along(min, axis) != start || Along(max, axis) != start) {
    const float length = Along(member.Size(), axis);
    Along(min, axis) = Along(max, axis) = start;
    member.SetAnchors(min, max);
    member.SetLength(axis, length);
  }
  const float length = Along(member.Size(), axis), pivot = Along(member.Pivot(), axis);
  if (mirrored_ && axis == Axis::Horizontal) edge = RectTransform::In(Object())->Width() - edge - length;
  Vector2 place = member.AnchoredPosition();
  Along(place, axis) = axis == Axis::Horizontal ? edge + length * pivot : -edge - length * (1 - pivot);
  member.SetAnchoredPosition(place);
}

float LayoutGroup::PaddingAlong(Axis axis) const {
  return axis == Axis::Horizontal ? padding.left + padding.right : padding.top + padding.foot;
}

// The share of the spare room that goes before the members. The vertical part is turned round
// because edges are counted from the top.
float LayoutGroup::AlignedAlong(Axis axis) const {
  const Vector2 part = PartOf(align);
  return axis == Axis::Horizontal ? part.x : 1 - part.y;
}

// --- Rows and columns

SizeWish LineGroup::WishOfMember(const RectTransform& member, Axis axis) const {
  SizeWish wish = WishOf(member, axis);
  // A child that wishes for nothing, in a group that does not stretch it, keeps the size it has
  // instead of shrinking to 0.
  if (wish == SizeWish{} && !Stretches(axis)) wish.minimum = wish.preferred = Along(member.Size(), axis);
  if (Stretches(axis)) wish.flexible = std::max(1.0f, wish.flexible);
  return wish;
}

SizeWish LineGroup::Measure(Axis axis) const {
  SizeWish all;
  const auto members = Members();
  for (const RectTransform* member : members) {
    const SizeWish wish = WishOfMember(*member, axis);
    if (axis == along_) {
      all += wish;
    } else {
      all.Cover(wish);
    }
  }
  float around = PaddingAlong(axis);
  // Gaps lie between members: three with a spacing of 10 take 20. An empty group has none and asks
  // for its padding alone.
  if (axis == along_ && !members.empty()) around += spacing * static_cast<float>(members.size() - 1);
  all.minimum += around;
  all.preferred += around;
  // Stretching children is the group's own affair; it asks for no more room because of it.
  if (Stretches(axis)) all.flexible = 0;
  return all;
}

void LineGroup::Arrange(RectTransform& rect, Axis axis) {
  const auto members = Members();
  std::vector<SizeWish> wishes;
  for (const RectTransform* member : members) wishes.push_back(WishOfMember(*member, axis));
  const float room = Along(rect.Size(), axis) - PaddingAlong(axis);

  if (axis != along_) {
    for (std::size_t i = 0; i < members.size(); ++i) {
      const SizeWish& wish = wishes[i];
      // In a room of 300, a wish of 100 to 200 gets 200, and a flexible one all 300. In a room of
      // 80 the minimum of 100 holds; the rest is then negative, and a centred member sticks out by
      // 10 on both sides.
      const float length =
          wish.flexible > 0 ? std::max(room, wish.minimum) : std::clamp(room, wish.minimum, wish.preferred);
      members[i]->SetLength(axis, length);
      PlaceMember(*members[i], axis, PaddingBefore(axis) + (room - length) * AlignedAlong(axis));
    }
    return;
  }

  const float between = members.empty() ? 0 : spacing * static_cast<float>(members.size() - 1);
  const auto lengths = ShareRoom(wishes, room - between);
  float used = between;
  for (const float length : lengths) used += length;
  // Lengths of 100 and 150 with a gap of 10 use 260 of a room of 500. Centred, they start 120
  // after the padding, the second one at 230.
  float edge = PaddingBefore(axis) + (room - used) * AlignedAlong(axis);
  for (std::size_t i = 0; i < members.size(); ++i) {
    members[i]->SetLength(axis, lengths[i]);
    PlaceMember(*members[i], axis, edge);
    edge += lengths[i] + spacing;
  }
}

// --- Grids

int GridGroup::Columns(int members, float width) const {
  // A constraint below 1 counts as 1, which also keeps the divisions by rows and columns from
  // dividing by 0. For given rows the columns are rounded up: 7 members in 3 rows need 3.
  if (constraint == GridConstraint::Columns) return std::max(1, constraintCount);
  if (constraint == GridConstraint::Rows) {
    const int rows = std::max(1, constraintCount);
    return std::max(1, (members + rows - 1) / rows);
  }
  return CellsThatFit(width - PaddingAlong(Axis::Horizontal), cellSize.x, spacing.x);
}

SizeWish GridGroup::Measure(Axis axis) const {
  const int members = static_cast<int>(Members().size());
  const auto length = [&](int cells) {
    const float cell = Along(cellSize, axis), gap = Along(spacing, axis);
    // Three cells of 100 with gaps of 10 take 320. Without cells the sum would be minus one gap,
    // hence the 0.
    return PaddingAlong(axis) + std::max(0.0f, static_cast<float>(cells) * (cell + gap) - gap);
  };
  if (axis == Axis::Horizontal && constraint == GridConstraint::Flexible) {
    // As wide as it gets, at least one cell; a square when nobody decides.
    const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(members))));
    return {length(std::min(1, members)), length(square), 0};
  }
  // The height depends on how many columns fit the present width, so the width has to be settled
  // first, as the order of the pass provides.
  const int columns = Columns(members, RectTransform::In(Object())->Width());
  const int cells = axis == Axis::Horizontal ? std::min(columns, members) : (members + columns - 1) / columns;
  return {length(cells), length(cells), 0};
}

void GridGroup::Arrange(RectTransform& rect, Axis axis) {
  const auto members = Members();
  const int count = static_cast<int>(members.size());
  const int columns = Columns(count, rect.Width());
  const int cells = axis == Axis::Horizontal ? std::min(columns, count) : (count + columns - 1) / columns;
  const float cell = Along(cellSize, axis), gap = Along(spacing, axis);
  const float used = static_cast<float>(cells) * (cell + gap) - gap;
  const float room = Along(rect.Size(), axis) - PaddingAlong(axis);
  const float start = PaddingBefore(axis) + (room - used) * AlignedAlong(axis);
  const int inLastRow = count % columns;  // 0 when it is full
  for (int i = 0; i < count; ++i) {
    const int index = axis == Axis::Horizontal ? i % columns : i / columns;
    // Members in an incomplete last row are aligned by themselves. With 7 in 3 columns, one is
    // left over; centred, with cells of 100 and gaps of 10, it moves by 2 * 110 * 0.5 = 110 and
    // stands under the middle column.
    const bool isShort = axis == Axis::Horizontal && i >= count - inLastRow;
    const float aligned =
        isShort ? static_cast<float>(cells - inLastRow) * (cell + gap) * AlignedAlong(axis) : 0;
    members[i]->SetLength(axis, cell);
    PlaceMember(*members[i], axis, start + aligned + static_cast<float>(index) * (cell + gap));
  }
}

// --- Elements and fitters

SizeWish LayoutElement::Over(SizeWish wish, Axis axis) const {
  const bool wide = axis == Axis::Horizontal;
  const auto replace = [](float& value, float own) {
    // A negative value means the element has no say; 0 is a real wish and replaces.
    if (own >= 0) value = own;
  };
  replace(wish.minimum, wide ? minWidth : minHeight);
  replace(wish.preferred, wide ? preferredWidth : preferredHeight);
  replace(wish.flexible, wide ? flexibleWidth : flexibleHeight);
  return wish;
}

void LayoutElement::Change(float& field, float value) {
  // Setting the same value again costs no new layout.
  if (field == value) return;
  field = value;
  if (HasObject()) MarkLayout(Object());
}

void SizeFitter::SetFit(Fit newWidth, Fit newHeight) {
  width = newWidth;
  height = newHeight;
  Changed();
}

// Gives the object the length that the group, graphics and element on it wish for. An axis that is
// off stays as it is.
void SizeFitter::Arrange(RectTransform& rect, Axis axis) {
  const Fit fit = axis == Axis::Horizontal ? width : height;
  if (fit == Fit::Off) return;
  const SizeWish wish = WishOf(rect, axis);
  rect.SetLength(axis, fit == Fit::Minimum ? wish.minimum : wish.preferred);
}

Vector2 AspectFitter::SizeIn(Vector2 room) const {
  if (ratio <= 0) return room;
  // The largest size of this ratio that fits: for a ratio of 2, a room of 300 by 100 gives 200 by
  // 100, and one of 300 by 200 gives 300 by 150.
  return room.x > room.y * ratio ? Vector2{room.y * ratio, room.y} : Vector2{room.x, room.x / ratio};
}

void AspectFitter::SetRatio(float widthToHeight) {
  if (ratio == widthToHeight) return;
  ratio = widthToHeight;
  if (!HasObject()) return;
  // This fitter is no layout driver, so the rectangle is placed again directly instead of being
  // marked for a pass.
  if (RectTransform* rect = RectTransform::In(Object())) rect->Place();
}

}  // namespace platform
