#pragma once

#include "city/map/map_utils.h"
#include "core/results/callback.h"
#include "platform/scenes/component.h"

namespace platform {
class GridGroup;
class LineGroup;
class Template;
}  // namespace platform

namespace Ostrel {

class GroupMenuContainer;
class PageTurner;

// The button of one entry.
class GroupElement : public platform::Component {
 public:
  static void Describe(platform::Description<GroupElement>);
  using Entry = platform::Ptr<platform::Counted>;

  virtual void Init(GroupMenuContainer& container, Entry entry);  // only the first call counts
  virtual void CallBackClick(const Entry& entry);

 private:
  platform::Ref<GroupMenuContainer> gmc;
  bool isInit = false;
};
using AGroupElement = GroupElement;

// Buttons in the layout group beside it, which the PageTurner beside it moves through its parent. Those that
// are switched off have no place in it.
class GroupMenuContainer : public platform::Component {
 public:
  static void Describe(platform::Description<GroupMenuContainer>);
  using Entry = GroupElement::Entry;

  void Init(const std::vector<Entry>& entities, Vestra::Callback<Entry> callBackClick);
  void InitWithoutCreating(const std::vector<platform::Ref<platform::Component>>& entities);
  void ElementClicked(const Entry& entry) const;
  void Clear();
  void CalcLayouts();

 protected:
  virtual GroupElement& CreatButton(const platform::Template& btnBase, Entry baseEntity);

 private:
  void OnChildrenChange() override { isDirty = true; }
  void OnLateUpdate() override;
  PageTurner& Turner() const;
  std::vector<platform::Ptr<platform::SceneObject>> Shown() const;
  platform::Vector2 Mask() const;
  platform::Vector2 ElementSize() const;
  void DestroyElements();
  void PageGrid(platform::GridGroup& grid);
  void PageLine(platform::LineGroup& line, AxisToMove axis);
  void PageEachChild(float spacing, AxisToMove axis, int steps);
  void PageEvenly(float pitch, int steps, AxisToMove axis);

  bool autoSpacing = true, anywaySamePagesCount = false;
  platform::Ptr<platform::Template> buttonBase;
  Vestra::Callback<Entry> callBack;
  bool isDirty = true;
  std::size_t laidOutCount_ = 0;
  platform::Vector2 laidOutSize_;
};

}  // namespace Ostrel
