/*
 * Shows a long column through a few cells that pass from row to row. ReloadData asks the source
 * for the number and sizes of the rows and gives the content its full length; after that a change
 * of the scroll position leads to ShowRowsInView, which keeps the cells still in range, recycles
 * the rest and asks the source for what is lacking. The source can get those cells from TakeCell,
 * which draws on the free store that Recycle fills. Without a source ReloadData does nothing.
 */
#include "platform/ui/layout/recycling_list.h"

#include <algorithm>

#include "platform/container/container.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/text/format.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(ListCell) { BASE(Component); }
DESCRIBE(RecyclingList) { BASE(Component); }
DESCRIBE(ListCount) {
  BASE(Component);
  FIELDS(list);
}

void RecyclingList::OnWake() {
  Scroller().SetAxes(false, true);
  Scroller().OnValueChanged.Add(this, &RecyclingList::ShowRowsInView);
}

// --- Rows

void RecyclingList::Measure() {
  RectTransform& content = Content();
  float after = 0;
  // The group of the content gives the measures; the cells are placed by the list.
  if (const Ref<LayoutGroup> group = content.Object().Find<LayoutGroup>()) {
    const Edges& padding = group->Padding();
    before_ = padding.top, after = padding.foot, left_ = padding.left, right_ = padding.right;
    if (const auto line = content.Object().Find<LineGroup>()) spacing_ = line->Spacing();
    group->SetEnabled(false);
  }
  // Without its group it would shrink the content to nothing.
  if (const auto fitter = content.Object().Find<SizeFitter>()) fitter->SetEnabled(false);
  std::vector<float> sizes;
  const int count = source_->GetNumberOfCells(*this);
  for (int row = 0; row < count; ++row) sizes.push_back(source_->GetCellViewSize(*this, row));
  rows_.Set(std::move(sizes), spacing_, before_, after);
  // Pinned to the top edge, the content has an anchored y of 0 at the top that grows with
  // scrolling, which is what ScrollPosition reads.
  content.SetPivot({content.Pivot().x, 1});
  content.SetAnchors({0, 1}, {1, 1});
  content.SetSizeDelta({0, rows_.Length()});
}

void RecyclingList::ReloadData(float scrollPositionFactor) {
  if (!source_) return;
  jump_.Kill();
  Scroller().StopMovement();
  // With cells_ emptied, ShowRowsInView asks the source for the visible rows again, even where a
  // row number stays the same.
  for (const Ref<ListCell>& cell : std::exchange(cells_, {})) Recycle(cell);
  RebuildLayout();
  Measure();
  SetScrollPosition(scrollPositionFactor * ScrollSize());
  ShowRowsInView();
}

void RecyclingList::RefreshActiveCellViews() {
  // Goes over a copy, as a refresh that scrolls or reloads the list would replace cells_ during
  // the loop.
  for (const Ref<ListCell>& cell : std::vector(cells_)) {
    if (cell) cell->RefreshCellView();
  }
}

void RecyclingList::ClearAll() {
  for (const Ref<ListCell>& cell : std::exchange(cells_, {})) {
    if (cell) cell->Object().Destroy();
  }
  for (auto& [original, cells] : std::exchange(free_, {})) {
    for (const Ref<ListCell>& cell : cells) {
      if (cell) cell->Object().Destroy();
    }
  }
  rows_.Set({}, 0, 0, 0);
}

ListCell& RecyclingList::TakeCell(const ListCell& original) {
  // Spares are kept by the address of their template, so a cell serves again only for the template
  // it was copied from.
  auto& free = free_[&original];
  while (!free.empty()) {
    const Ref<ListCell> cell = free.back();
    free.pop_back();
    if (!cell) continue;
    cell->Object().SetActive(true);
    return *cell;
  }
  SceneObject* parent = &Content().Object();
  ListCell& cell = container_ ? container_->Instantiate(original, parent) : Instantiate(original, parent);
  cell.original_ = const_cast<ListCell&>(original);
  cell.Object().SetActive(true);
  return cell;
}

void RecyclingList::Recycle(const Ref<ListCell>& cell) {
  if (!cell) return;
  cell->row_ = -1;
  cell->Object().SetActive(false);
  free_[cell->original_.Get()].push_back(cell);
}

void RecyclingList::ShowRowsInView() {
  // Filling a cell can move the content and lead back here; without showing_ the inner call would
  // find cells_ emptied and ask for the same rows twice.
  if (!source_ || showing_) return;
  showing_ = true;
  const float position = ScrollPosition();
  const auto [first, end] = rows_.Between(position, position + Scroller().Viewport().Height());
  const auto before = std::exchange(cells_, {});
  // The range excludes end: with first 3 and end 8 there are five places, and row 5 goes to
  // kept[2]. Cells out of range are recycled before the source is asked, so the cell of row 2 can
  // serve row 7 in the same pass.
  std::vector<Ref<ListCell>> kept(end - first);
  for (const Ref<ListCell>& cell : before) {
    if (cell && cell->row_ >= first && cell->row_ < end) {
      kept[cell->row_ - first] = cell;
    } else {
      Recycle(cell);
    }
  }
  for (int row = first; row < end; ++row) {
    Ref<ListCell>& cell = kept[row - first];
    if (cell) continue;
    Fence([&] { cell = source_->GetCellView(*this, row); });
    if (!cell) continue;
    // Set after GetCellView returns, so the source has to go by the row it is given: DataIndex of
    // a cell from TakeCell is still -1 there.
    cell->row_ = row;
    PlaceCell(*cell);
  }
  std::erase_if(kept, [](const Ref<ListCell>& cell) { return !cell; });
  cells_ = std::move(kept);
  showing_ = false;
}

void RecyclingList::PlaceCell(ListCell& cell) const {
  RectTransform& rect = RectTransform::Of(cell.Object());
  const float start = rows_.StartOf(cell.row_), end = rows_.EndOf(cell.row_);
  rect.SetAnchors({0, 1}, {1, 1});
  // Offsets count down from the top as negatives: a row from 100 to 180 with paddings 10 and 20
  // gets {10, -180} and {-20, -100}.
  rect.SetOffsets({left_, -end}, {-right_, -start});
}

Ref<ListCell> RecyclingList::CellAt(int row) const {
  const auto found =
      std::ranges::find_if(cells_, [row](const auto& cell) { return cell && cell->row_ == row; });
  return found == cells_.end() ? nullptr : *found;
}

// --- Scrolling

float RecyclingList::ScrollSize() const {
  const float view = Scroller().Viewport().Height();
  return view <= 0 ? 0 : std::max(0.0f, rows_.Length() - view);
}

float RecyclingList::ScrollPosition() const { return Content().AnchoredPosition().y; }

void RecyclingList::SetScrollPosition(float position) {
  RectTransform& content = Content();
  content.SetAnchoredPosition({content.AnchoredPosition().x, std::clamp(position, 0.0f, ScrollSize())});
  ShowRowsInView();
}

float RecyclingList::NormalizedScrollPosition() const {
  const float size = ScrollSize();
  return size <= 0 ? 0 : ScrollPosition() / size;
}

float RecyclingList::ScrollPositionOf(int row, Edge edge) const {
  if (rows_.Count() == 0) return 0;
  row = std::clamp(row, 0, rows_.Count() - 1);
  // Leaves out the top padding. With before_ 20 and spacing_ 10, a row that ends at 120 gives 110
  // for After. The result is not clamped; JumpTo does that.
  return edge == Edge::Before ? rows_.StartOf(row) - before_ : rows_.EndOf(row) + spacing_ - before_;
}

void RecyclingList::JumpTo(int row, float seconds) {
  Scroller().StopMovement();
  jump_.Kill();
  const float target = std::clamp(ScrollPositionOf(row), 0.0f, ScrollSize());
  if (seconds <= 0) return SetScrollPosition(target);
  jump_ = Animate(this, ScrollPosition(), target, seconds,
                  [this](float position) { SetScrollPosition(position); });
  jump_.Eased(Ease::InOutQuart).Unscaled();
}

void RecyclingList::OnUpdate() {
  const bool scrolling = Scroller().IsDragged() || Scroller().Velocity() != Vector2::Zero || jump_.IsActive();
  if (scrolling == scrolling_) return;
  scrolling_ = scrolling;
  OnScrolling.RaiseFenced(scrolling);
}

void ListCount::OnLateUpdate() {
  const Ref<Text> text = Object().Find<Text>();
  if (!list || !text || shown_ == list->NumberOfCells()) return;
  // shown_ starts at -1, so a list of 0 rows is written too.
  shown_ = list->NumberOfCells();
  text->SetText(Format("{}", shown_));
}

}  // namespace platform
