/*
 * Holds the behaviour of tabs, sideways swipes, emoticons and recycled lists. The tabs take their
 * state from the page view: a click only makes it scroll, and its events then move the highlight
 * and change the looks. PageSwipe hands a sideways drag on to the pages above it, and
 * EnhancedScrollerView feeds its rows to a recycling list.
 */
#include "social/common/social_widgets.h"

#include <cmath>

#include "merge/presses.h"
#include "platform/loop/waits.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

using namespace platform;

float HeightOf(const Component& cell) { return RectTransform::Of(cell.Object()).Size().y; }

// --- Tabs

DESCRIBE(MagneticScrollTabController) {
  BASE(Component);
  FIELDS(magneticScrollRect, Obj_TabMove, Obj_TabBase, Obj_TabBaseOn, Obj_TabBaseOff, TabOnScaleValue);
  OPERATIONS(OnTabClicked);
}
DESCRIBE(MagneticScrollTab) { BASE(Component); }

void MagneticScrollTabController::OnWake() {
  magneticScrollRect->OnSelectionChanged.Add(this, &MagneticScrollTabController::OnSelectionChange);
  magneticScrollRect->OnScrolling.Add(this, &MagneticScrollTabController::OnScrolling);
  // No event has come yet, so the tab of the first page is lit by hand.
  OnSelectionChange();
}

void MagneticScrollTabController::OnTabClicked(int tabIndex) {
  PlayClick();
  magneticScrollRect->ScrollTo(tabIndex);
}

void MagneticScrollTabController::OnScrolling() {
  // The minus turns the scroll share into a place that grows from tab to tab: with four pages,
  // -0.25 becomes 1.
  MovingTab(-magneticScrollRect->Normalized() * static_cast<float>(magneticScrollRect->PageCount()));
}

void MagneticScrollTabController::MovingTabComplete(int currentTab) {
  const auto show = [](const std::vector<Ref<SceneObject>>& looks, int tab, bool on) {
    // The lists of looks may be shorter than the list of tabs or have gaps.
    if (tab < std::ssize(looks) && looks[tab]) looks[tab]->SetActive(on);
  };
  for (int tab = 0; tab < std::ssize(Obj_TabBase); ++tab) {
    show(Obj_TabBaseOn, tab, tab == currentTab);
    show(Obj_TabBaseOff, tab, tab != currentTab);
    if (tab == currentTab) {
      // The chosen tab ends up last among its siblings. Of four tabs with 1 chosen, the order
      // becomes 3, 2, 0, 1.
      Obj_TabBase[tab]->MoveLast();
    } else {
      Obj_TabBase[tab]->MoveFirst();
    }
  }
  InNextFrame(this, [this, currentTab] { MovingTab(static_cast<float>(currentTab)); });
}

// A finger can pull the pages beyond both ends.
void MagneticScrollTabController::MovingTab(float place) {
  if (Obj_TabBase.empty()) return;
  const int last = static_cast<int>(Obj_TabBase.size()) - 1;
  place = std::clamp(place, 0.0f, static_cast<float>(last));
  const int tab = static_cast<int>(place);
  // At 2.25 the highlight stands a quarter of the way from tab 2 to tab 3. On the last tab both
  // ends are the same, so nothing is read past the list.
  Obj_TabMove->SetPosition(LerpFree(Obj_TabBase[tab]->Position(),
                                    Obj_TabBase[std::min(tab + 1, last)]->Position(),
                                    place - static_cast<float>(tab)));
}

DESCRIBE(PageSwipe) { BASE(Component); }

void PageSwipe::OnBeginDrag(const PointerEvent& event) {
  const Vector2 way = event.position - event.pressPosition;
  // Decided once for the whole drag. A steep or exactly diagonal one leaves turned_ empty, and
  // Pass then ignores its later steps too.
  turned_ = std::abs(way.x) > std::abs(way.y) ? Object().FindAbove<PageView>() : nullptr;
  Pass(&IDrag::OnBeginDrag, event);
}

void PageSwipe::Pass(void (IDrag::*step)(const PointerEvent&), const PointerEvent& event) {
  if (!turned_) return;
  // The page view's object must carry a ScrollView as well. It gets each step first, then the
  // pages.
  IDrag &scroller = *turned_->Object().Find<ScrollView>(), &pages = *turned_;
  (scroller.*step)(event);
  (pages.*step)(event);
}

// --- Emoticons

DESCRIBE(EmoticonItemView) {
  BASE(Component);
  FIELDS(_animator);
}

void EmoticonItemView::SetTrigger(int index) {
  _index = index;
  // While the object is off, the index is only remembered, and OnEnable plays it. OnDisable
  // forgets it, so the emoticon is not repeated at the next appearance.
  if (IsActive()) _animator->SetTrigger(std::to_string(index));
}

void EmoticonItemView::OnEnable() {
  if (_index != none) _animator->SetTrigger(std::to_string(_index));
}

// --- Lists

DESCRIBE(EnhancedCellItemView) { BASE(ListCell); }
DESCRIBE(EnhancedScrollerView) {
  BASE(Component);
  FIELDS(cellView, _scroller);
}
DESCRIBE(CommunityController) { BASE(Component); }

void EnhancedCellItemView::SetView(EnhancedScrollerView& _scroller, Ptr<EnhancedData> _data) {
  scroller = _scroller;
  data = std::move(_data);
}

void EnhancedScrollerView::OnWake() {
  _scroller->SetSource(*this);
  // Measured once from the template, since all rows have the same height.
  size = HeightOf(*cellView);
}

ListCell& EnhancedScrollerView::GetCellView(RecyclingList& list, int row) {
  EnhancedCellItemView& cell = list.TakeCell(cellView);
  // Cells are used again for other rows, so name and data are set each time. The row must lie
  // below the count that GetNumberOfCells reports.
  cell.Object().SetName(Format("EnhancedCellItemView_{}", row));
  cell.SetView(*this, _datas[row]);
  return cell;
}

}  // namespace Vestra
