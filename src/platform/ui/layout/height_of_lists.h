#pragma once

#include <vector>

#include "platform/ui/layout/rect_transform.h"

namespace platform {

class ScrollView;

// Makes a window as high as the longest of its lists needs, and at most as high as its template made it. That
// height it also has while none of them is shown. It opens in its middle; what changes later moves only its
// foot, as far as there is room below, so that tabs and buttons stay where the player is about to tap.
class HeightOfLists final : public Component {
 public:
  static void Describe(Description<HeightOfLists>);

 private:
  void OnEnable() override;
  void OnLateUpdate() override;
  bool IsBeforePlayer(const ScrollView& list) const;
  float NeededHeight() const;
  void Resize(float height);

  std::vector<Ref<ScrollView>> lists;
  float least = 600;
  float most_ = 0, middle_ = 0;  // as in the template
  double openedAt_ = 0;
};

}  // namespace platform
