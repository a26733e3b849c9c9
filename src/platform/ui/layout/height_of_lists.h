#pragma once

#include <vector>

#include "platform/ui/layout/rect_transform.h"

namespace platform {

class ScrollView;

// Makes a window as high as the longest of its lists needs, and at most as high as its template made it. That
// height it also has while none of them is shown.
class HeightOfLists final : public Component {
 public:
  static void Describe(Description<HeightOfLists>);

 private:
  void OnLateUpdate() override;

  std::vector<Ref<ScrollView>> lists;
  float least = 600;
  float most_ = 0;
};

}  // namespace platform
