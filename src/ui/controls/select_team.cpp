/*
 * Keeps one tab of a row selected and makes the looks follow. A press asks IsLocked first: a
 * locked tab only reports itself, while an open one becomes SelectedIndex, restyles the objects
 * and switch groups, tells OnClickEvent and moves the selector. Tab numbers start at 1 but the
 * lists at 0, so tab 1 is place 0.
 */
#include "ui/controls/select_team.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SelectTeam) {
  BASE(Component);
  FIELDS(selectorRect, allTabRects, onObjects, offObjects);
  OPERATIONS(OnPressTabButton);
}

void SelectTeam::OnWake() {
  // Groups are stored without their tab, and ShowSelection takes place + 1 as the tab number, so
  // tabs without a group belong after those with one.
  for (const Ref<RectTransform>& tab : allTabRects) {
    const auto group = tab ? tab->Object().Find<UISelect_SwitchGroup>() : nullptr;
    if (group) switchGroups.push_back(group);
  }
}

bool SelectTeam::IsTabLocked(int tab) const {
  bool locked = false;
  IsLocked(tab, locked);
  return locked;
}

void SelectTeam::OnPressTabButton(int tabIndex) {
  if (IsTabLocked(tabIndex)) return OnLockedClickEvent(tabIndex);
  SelectedIndex = tabIndex;
  ShowSelection();
  // The exchange clears the block, so it silences one selection; a press on a locked tab returns
  // earlier and leaves it set.
  if (!std::exchange(BlockClickEvent, false)) OnClickEvent(tabIndex);
  if (!selectorRect) return;
  const Vector3 tab = allTabRects.at(static_cast<std::size_t>(tabIndex) - 1)->Object().LocalPosition();
  SceneObject& selector = selectorRect->Object();
  selector.SetLocalPosition({tab.x, selector.LocalPosition().y, 0});
}

void SelectTeam::ShowSelection() {
  const auto isSelected = [this](std::size_t place) { return static_cast<int>(place) + 1 == SelectedIndex; };
  if (SelectedIndex > 0) {
    for (std::size_t i = 0; i < onObjects.size(); ++i) onObjects[i]->SetActive(isSelected(i));
    for (std::size_t i = 0; i < offObjects.size(); ++i) offObjects[i]->SetActive(!isSelected(i));
  }
  for (std::size_t i = 0; i < switchGroups.size(); ++i) {
    const Ref<UISelect_SwitchGroup>& group = switchGroups[i];
    if (!group || !group->IsActive()) continue;
    if (IsTabLocked(static_cast<int>(i) + 1)) {
      if (group->lockObject) group->lockObject->SetActive(true);
      // Empty braces give an empty optional, not false: the pictures are hidden instead of shown
      // unselected.
      group->Execute({});
    } else {
      group->Execute(isSelected(i));
    }
  }
}

int SelectTeam::GetUnlockTabIndex() const {
  for (int tab = 1; tab <= static_cast<int>(allTabRects.size()); ++tab) {
    if (!IsTabLocked(tab)) return tab;
  }
  return -1;
}

void SelectTeam::SwitchToUnlockTab(int index) {
  const int open = IsTabLocked(index) ? GetUnlockTabIndex() : index;
  if (open != -1) OnPressTabButton(open);
}

}  // namespace Vestra
