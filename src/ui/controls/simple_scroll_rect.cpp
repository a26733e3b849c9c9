/*
 * Tells pages when they are selected and turns them after a wait. SetView and a changed selection
 * both end in SetView_Scrolled, which notes the index, tells the item and restarts the timer. The
 * timer only scrolls; the selection change that follows comes back through OnSelectionChange and
 * begins the next wait.
 */
#include "ui/controls/simple_scroll_rect.h"

#include <algorithm>

#include "platform/loop/waits.h"
#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SimpleScrollItem) { BASE(Component); }
DESCRIBE(SimpleScrollRect) {
  BASE(Component);
  FIELDS(ScrollRect, _scrollItems, _changeTimerSec, _assignElements);
}

void SimpleScrollRect::OnWake() {
  ScrollRect->OnSelectionChanged.Add(this, [this] { OnSelectionChange(); });
}

void SimpleScrollRect::OnEnable() {
  if (_assignElements) AssignElements();
}

void SimpleScrollRect::AssignElements() {
  isAssigned = true;
  ScrollRect->CollectPages();
  ScrollRect->SetEnabled(true);
}

void SimpleScrollRect::SetView(int index) {
  if (index != -1) {
    currentIndex = index;
    ScrollRect->JumpTo(index);
  }
  SetView_Scrolled(index);
}

void SimpleScrollRect::SetView_Scrolled(int index) {
  currentIndex = index;
  if (isAssigned && index >= 0 && index < static_cast<int>(_scrollItems.size())) {
    _scrollItems[static_cast<std::size_t>(index)]->SetView();
  }
  StopChangeTimer();
  StartChangeTimer();
}

void SimpleScrollRect::OnSelectionChange() {
  // Without this, a change on an inactive object would start a timer there.
  if (!Object().IsActive()) return;
  // The sibling index serves as the index into _scrollItems, so both need the same order.
  if (const auto page = ScrollRect->SelectedPage()) SetView_Scrolled(page->SiblingIndex());
}

// --- By themselves

void SimpleScrollRect::StopChangeTimer() {
  if (_changeTimer) _changeTimer->Cut();
  _changeTimer = nullptr;
}

void SimpleScrollRect::StartChangeTimer() {
  if (_changeTimerSec == 0 || Available().size() < 2) return;
  StopChangeTimer();
  _changeTimer = InSeconds(_changeTimerSec, this, [this] {
    // Chosen when the wait ends, so a page that became unavailable meanwhile is skipped.
    const int next = GetNextIndex();
    if (next >= 0) ScrollRect->ScrollTo(next);
  });
}

std::vector<int> SimpleScrollRect::Available() const {
  std::vector<int> available;
  for (int i = 0; i < static_cast<int>(_scrollItems.size()); ++i) {
    if (_scrollItems[static_cast<std::size_t>(i)]->IsAvailable()) available.push_back(i);
  }
  return available;
}

int SimpleScrollRect::GetNextIndex() const {
  const std::vector<int> available = Available();
  if (available.empty()) return -1;
  const bool isInList = currentIndex >= 0 && currentIndex < static_cast<int>(_scrollItems.size());
  // With pages 0 and 2 available, 0 leads to 2, while 2 and the unavailable 1 lead to 0. An index
  // outside the list, such as -1 from SetView, counts as 0.
  const auto current = std::ranges::find(available, isInList ? currentIndex : 0);
  const bool hasNext = current != available.end() && current + 1 != available.end();
  return hasNext ? current[1] : available.front();
}

}  // namespace Vestra
