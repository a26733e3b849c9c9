#pragma once

#include "core/results/callback.h"
#include "ui/controls/selection_styles.h"

namespace Vestra {

// Tabs side by side, numbered from 1. Some may be locked.
class SelectTeam final : public platform::Component {
 public:
  static void Describe(platform::Description<SelectTeam>);

  // Sets its second argument for a locked tab: {this, [](int tab, bool& locked) { locked = tab > 2; }}.
  Callback<int, bool&> IsLocked;
  Callback<int> OnLockedClickEvent;
  Callback<int> OnClickEvent;    // after the tab was selected
  int SelectedIndex = 0;         // 0: none yet
  bool BlockClickEvent = false;  // the next selection is silent

  void OnPressTabButton(int tabIndex);
  void SwitchToUnlockTab(int index);  // the first one that is open, when this is locked
  int GetUnlockTabIndex() const;      // -1: all are locked
  const std::vector<platform::Ref<platform::RectTransform>>& AllTabRects() const { return allTabRects; }

 private:
  using Objects = std::vector<platform::Ref<platform::SceneObject>>;

  void OnWake() override;
  bool IsTabLocked(int tab) const;
  void ShowSelection();

  platform::Ref<platform::RectTransform> selectorRect;
  std::vector<platform::Ref<platform::RectTransform>> allTabRects;
  Objects onObjects, offObjects;
  std::vector<platform::Ref<UISelect_SwitchGroup>> switchGroups;
};

}  // namespace Vestra
