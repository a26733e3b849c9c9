/*
 * Fills a layout group with buttons and works out how far the strip moves for each step and how
 * many steps it has. Late update compares the size and the number of the switched-on children with
 * those of the last layout, and CalcLayouts runs when something differs. That picks the grid, row
 * or column, derives the pitch and step count from the parent's size, and hands them to the
 * PageTurner. A click goes from the element to the container, which passes it to the callback.
 */
#include "city/windows/paging/group_menu.h"

#include "city/windows/paging/page_turner.h"
#include "core/helpers/scene_objects.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

float AlongMenu(Vector2 size, AxisToMove axis) { return axis == AxisToMove::x ? size.x : size.y; }

// Counts how many lengths fit: 250 / 100 gives 2. An element longer than the room still counts as
// one, and a length of zero also gives one, so that EvenSpacing can divide by the result.
int WholeOnesIn(float room, float length) {
  return length > 0 ? std::max(1, static_cast<int>(room / length)) : 1;
}

// Spreads those that fit over the whole room.
float EvenSpacing(float room, float length) { return room / WholeOnesIn(room, length) - length; }

// A negative preferred length means that none is set, so that axis falls back to the real size;
// the other axis keeps its wish.
Vector2 WishedSize(const SceneObject& child) {
  const Vector2 size = RectTransform::In(child)->Size();
  const Ref<LayoutElement> element = child.Find<LayoutElement>();
  const Vector2 wish = element ? element->Preferred() : size;
  return {wish.x < 0 ? size.x : wish.x, wish.y < 0 ? size.y : wish.y};
}

}  // namespace

DESCRIBE(GroupElement) { BASE(Component); }

void GroupElement::Init(GroupMenuContainer& container, Entry entry) {
  if (std::exchange(isInit, true)) return;
  gmc = container;
  if (const Ref<Button> button = Object().Find<Button>())
    button->OnClick.Add(this, [this, entry] { CallBackClick(entry); });
}

void GroupElement::CallBackClick(const Entry& entry) {
  if (gmc) gmc->ElementClicked(entry);
}

DESCRIBE(GroupMenuContainer) {
  BASE(Component);
  FIELDS(autoSpacing, buttonBase, anywaySamePagesCount);
}

// The PageTurner has to sit on the same object, as the result is used unchecked. Clear looks it up
// by itself and so also works where there is none.
PageTurner& GroupMenuContainer::Turner() const { return *Object().Find<PageTurner>(); }

void GroupMenuContainer::DestroyElements() {
  for (const Ref<GroupElement>& element : Object().FindAllBelow<GroupElement>()) element->Object().Destroy();
}

void GroupMenuContainer::Init(const std::vector<Entry>& entities, Vestra::Callback<Entry> callBackClick) {
  DestroyElements();
  callBack = std::move(callBackClick);
  for (const Entry& entity : entities) CreatButton(*buttonBase, entity);
}

// Takes over existing objects as children. It sets no callback, so an earlier one stays in force.
void GroupMenuContainer::InitWithoutCreating(const std::vector<Ref<Component>>& entities) {
  DestroyElements();
  for (const Ref<Component>& entity : entities) entity->Object().SetParent(&Object(), Keep::Local);
}

GroupElement& GroupMenuContainer::CreatButton(const Template& btnBase, Entry baseEntity) {
  GroupElement& element = *Instantiate(btnBase, &Object()).Find<GroupElement>();
  element.Init(*this, std::move(baseEntity));
  return element;
}

void GroupMenuContainer::ElementClicked(const Entry& entry) const {
  // While the turner's side is locked, the click is dropped.
  if (Turner().side == Side2Move::no) callBack(entry);
}

void GroupMenuContainer::Clear() {
  Utils::DestroyAllChildren(Object());
  if (const auto turner = Object().Find<PageTurner>()) turner->Clear();
}

// --- Paging

void GroupMenuContainer::OnLateUpdate() {
  const Vector2 size = RectTransform::Of(Object()).Size();
  const std::size_t count = Shown().size();
  // The exchange stores the new value and compares the former one with it. Since |= doesn't
  // short-circuit, both stored values are brought up to date even if the first already differs.
  isDirty |= std::exchange(laidOutSize_, size) != size;
  isDirty |= std::exchange(laidOutCount_, count) != count;
  if (isDirty) CalcLayouts();
}

std::vector<Ptr<SceneObject>> GroupMenuContainer::Shown() const {
  std::vector<Ptr<SceneObject>> shown;
  for (const Ptr<SceneObject>& child : Object().Children())
    if (child->IsSwitchedOn()) shown.push_back(child);
  return shown;
}

Vector2 GroupMenuContainer::Mask() const { return RectTransform::Of(*Object().Parent()).Size(); }

Vector2 GroupMenuContainer::ElementSize() const { return WishedSize(*Shown().front()); }

void GroupMenuContainer::CalcLayouts() {
  // Cleared before the paging, because PageEachChild may set it again to ask for another try in
  // the next frame.
  isDirty = false;
  if (Shown().empty()) return;
  if (const auto grid = Object().Find<GridGroup>(); grid && grid->Constraint() != GridConstraint::Flexible)
    return PageGrid(*grid);
  if (const auto row = Object().Find<HorizontalGroup>()) return PageLine(*row, AxisToMove::x);
  if (const auto column = Object().Find<VerticalGroup>()) PageLine(*column, AxisToMove::y);
}

// A grid with a fixed number of columns grows downwards and so turns along y, any other along x.
void GroupMenuContainer::PageGrid(GridGroup& grid) {
  const AxisToMove axis = grid.Constraint() == GridConstraint::Columns ? AxisToMove::y : AxisToMove::x;
  const float room = AlongMenu(Mask(), axis), length = AlongMenu(ElementSize(), axis);
  // Rounds up, so that a line begun counts as a whole one: 7 cells in 3 columns give (7 + 3 - 1) /
  // 3 = 3 lines.
  const int lines = (static_cast<int>(Shown().size()) + grid.ConstraintCount() - 1) / grid.ConstraintCount();
  Vector2 spacing = grid.Spacing();
  // A reference into spacing: what is written to it below reaches SetSpacing.
  float& gap = axis == AxisToMove::x ? spacing.x : spacing.y;
  // With automatic spacing the present gap is about to be replaced, so it must not influence how
  // many lines fit.
  const int visible = WholeOnesIn(room, length + (autoSpacing ? 0 : gap));
  if (autoSpacing) gap = EvenSpacing(room, length);
  grid.SetSpacing(spacing);
  PageEvenly(AlongMenu(grid.CellSize(), axis) + gap, lines - visible + 1, axis);
}

void GroupMenuContainer::PageLine(LineGroup& line, AxisToMove axis) {
  const float room = AlongMenu(Mask(), axis), length = AlongMenu(ElementSize(), axis);
  // The last step shows the last element at the far end: 4 buttons with room for 2 make 3 steps.
  // One button with room for 2 makes 0, which a row passes on and a column raises to 1.
  const int count = static_cast<int>(Shown().size()), steps = count - WholeOnesIn(room, length) + 1;
  const auto differs = [this](const Ptr<SceneObject>& child) {
    return RectTransform::In(*child)->Size() != ElementSize();
  };
  // Elements of unequal size need a pitch of their own. A column then gets a step for each
  // element, a row only as many as before.
  if (anywaySamePagesCount && std::ranges::any_of(Shown(), differs))
    return PageEachChild(line.Spacing(), axis, axis == AxisToMove::x ? steps : count);
  if (autoSpacing) line.SetSpacing(EvenSpacing(room, length));
  PageEvenly(length + line.Spacing(), axis == AxisToMove::x ? steps : std::max(1, steps), axis);
}

void GroupMenuContainer::PageEachChild(float spacing, AxisToMove axis, int steps) {
  std::vector<float> pitches, offsets;
  for (const Ptr<SceneObject>& child : Shown()) {
    const float height = RectTransform::In(*child)->Size().y;
    const float length = axis == AxisToMove::y && height > 0 ? height : AlongMenu(WishedSize(*child), axis);
    // The turner keeps its former paging until each shown child has a length; late update then
    // tries again.
    isDirty = length <= 0;  // it has no size yet
    if (isDirty) return;
    // The offset includes the spacing: a length of 80 with a gap of 10 in a view of 200 gives a
    // pitch of 90 and an offset of -110.
    offsets.push_back(pitches.emplace_back(length + spacing) - AlongMenu(Mask(), axis));
  }
  Turner().Init(pitches, axis, offsets, spacing, steps);
}

void GroupMenuContainer::PageEvenly(float pitch, int steps, AxisToMove axis) {
  constexpr float tolerance = 0.001f;  // elements that fill the view leave nothing over
  // Rounding could turn three exact pitches into 2.9999, and floor would then count two and report
  // a whole pitch as left over.
  const float room = AlongMenu(Mask(), axis), whole = std::floor(room / pitch + tolerance);
  // The offset is the pitch less what remains of the view. A pitch of 110 in a view of 250 leaves
  // 30, so the offset is 80.
  Turner().Init(pitch, steps, axis, pitch - (room - pitch * whole));
}

}  // namespace Ostrel
