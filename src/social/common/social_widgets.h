#pragma once

#include "platform/ui/controls/page_view.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Animator;
}

// Small pieces that the screens of friends and guilds share.
namespace Vestra {

// The tabs above pages that are swiped. A highlight slides along with the pages.
class MagneticScrollTabController : public platform::Component {
 public:
  static void Describe(platform::Description<MagneticScrollTabController>);

  virtual void OnTabClicked(int tabIndex);
  void OnSelectionChange() { MovingTabComplete(magneticScrollRect->SelectedIndex()); }
  void OnScrolling();
  void MovingTabComplete(int currentTab);
  void MovingTab(float place);  // 1.5: halfway between the second and the third

 protected:
  void OnWake() override;

  platform::Ref<platform::PageView> magneticScrollRect;
  platform::Ref<platform::SceneObject> Obj_TabMove;
  std::vector<platform::Ref<platform::SceneObject>> Obj_TabBase, Obj_TabBaseOn, Obj_TabBaseOff;
  float TabOnScaleValue = 10;
};

class MagneticScrollTab final : public platform::Component {
 public:
  static void Describe(platform::Description<MagneticScrollTab>);
};

// Beside a list that lies on a page: a finger that goes sideways turns the page.
class PageSwipe final : public platform::Component, public platform::IDrag {
 public:
  static void Describe(platform::Description<PageSwipe>);

 private:
  void OnBeginDrag(const platform::PointerEvent& event) override;
  void OnDrag(const platform::PointerEvent& event) override { Pass(&IDrag::OnDrag, event); }
  void OnEndDrag(const platform::PointerEvent& event) override { Pass(&IDrag::OnEndDrag, event); }
  void Pass(void (IDrag::*step)(const platform::PointerEvent&), const platform::PointerEvent& event);

  platform::Ref<platform::PageView> turned_;
};

// Each emoticon is a trigger of its animator.
class EmoticonItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EmoticonItemView>);
  void SetTrigger(int index);  // one that is switched off plays it when it appears

 private:
  static constexpr int none = -1;

  void OnEnable() override;
  void OnDisable() override { _index = none; }

  platform::Ref<platform::Animator> _animator;
  int _index = none;
};

// --- A list whose rows all look alike

class EnhancedData : public platform::Counted {};
class EnhancedScrollerView;

class EnhancedCellItemView : public platform::ListCell {
 public:
  static void Describe(platform::Description<EnhancedCellItemView>);
  void SetView(EnhancedScrollerView& _scroller, platform::Ptr<EnhancedData> _data);

 protected:
  platform::Ref<EnhancedScrollerView> scroller;
  platform::Ptr<EnhancedData> data;
};

class EnhancedScrollerView : public platform::Extends<platform::Component, platform::IListSource> {
 public:
  static void Describe(platform::Description<EnhancedScrollerView>);

  void ReloadData() { _scroller->ReloadData(); }
  void RefreshActiveCellViews() { _scroller->RefreshActiveCellViews(); }

  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_datas.size()); }
  float GetCellViewSize(platform::RecyclingList&, int) override { return size; }
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 protected:
  void OnWake() override;
  std::vector<platform::Ptr<EnhancedData>> _datas;

 private:
  platform::Ref<EnhancedCellItemView> cellView;
  platform::Ref<platform::RecyclingList> _scroller;
  float size = 0;
};

class CommunityController final : public platform::Component {
 public:
  static void Describe(platform::Description<CommunityController>);
};

float HeightOf(const platform::Component& cell);

}  // namespace Vestra
