#pragma once

#include "city/map/map_utils.h"
#include "city/windows/lists/ext_list_view.h"

namespace platform {
class CanvasGroup;
class Mask;
}  // namespace platform

// What stands beside a list in its template.
namespace Ostrel {

// A list of only a few items shrinks to them, and neither scrolls nor cuts anything off.
class ExtListViewConstrainer final : public platform::Component {
 public:
  static void Describe(platform::Description<ExtListViewConstrainer>);

 private:
  void OnWake() override;
  void Constrain();

  platform::Ref<ExtListView> ListView;
  int constrainMax = 3;
  platform::Vector2 sizeMaskStandart;
  platform::Ref<platform::Mask> Mask;
  AxisToMove Axis = AxisToMove::x;
  std::vector<platform::Ref<platform::SceneObject>> HideElements;  // while it is short
};

// Shows the bars of the scroll view beside it only while that moves.
class ScrollRectBarHider final : public platform::Component {
 public:
  static void Describe(platform::Description<ScrollRectBarHider>);

 private:
  void OnWake() override;
  void OnEnable() override { Show(false); }
  void OnDisable() override { Show(false); }
  void OnLateUpdate() override;
  void OnScrolled();
  void Show(bool show);

  std::vector<platform::Ref<platform::CanvasGroup>> bars;
  platform::Ref<platform::ScrollView> scrollRect;
  float stillFor_ = 0;  // seconds
  bool visible = false;
};

}  // namespace Ostrel
