#pragma once

#include "platform/scenes/component.h"

namespace platform {
class Image;
}

namespace Ostrel {

class HorizontalSwipeRect;

// A bar of equal pieces, one for each step.
class PartialSlider final : public platform::Component {
 public:
  static void Describe(platform::Description<PartialSlider>);

  void SetMax(int pieces);
  void SetProgress(int progress);  // it grows when that is more than it has

 private:
  platform::Ref<platform::SceneObject> backgroundItems, progressItems;  // their parents
  platform::Ref<platform::SceneObject> backgroundItem, progressItem;    // their patterns
  int maxProgress = 0;
};

class SwipeDot final : public platform::Component {
 public:
  static void Describe(platform::Description<SwipeDot>);
  void SetSelected(bool selected);

 private:
  platform::Ref<platform::SceneObject> dot;
};

// A dot for each page of a list; a tap on one turns to its page.
class SwipeDotController final : public platform::Component {
 public:
  static void Describe(platform::Description<SwipeDotController>);

  // Either may come again, with other pages.
  void Init(HorizontalSwipeRect& pages);
  void Init(HorizontalSwipeRect& pages, int count);
  void SetSelected(int index);

 private:
  platform::Ref<SwipeDot> swipeDotOriginal;
  std::vector<platform::Ref<SwipeDot>> dots;
  int lastSelectedInd = 0;
};

}  // namespace Ostrel
