#pragma once

#include <initializer_list>

#include "core/constants/guide_steps.h"
#include "core/constants/items.h"
#include "platform/object/ordered_map.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

namespace Vestra {

// How far the guide has come, and what the first generators and chests give while it lasts: always the first
// item of their list, until it is empty.
class GuideLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<GuideLocal>);
  GuideLocal();

  using Products = platform::ReactiveList<ItemType>;
  Products FixedGardenToolbox;
  Products FixedNingMengShu;
  Products FixedBlueChest01;
  Products FixedBrwonChest01;
  platform::Property<int> CreateFixedProductCnt;  // taken from the toolbox so far
  platform::Property<int> CreateFixedProductNingMengShuCnt;
  platform::OrderedMap<Vestra::TutorialStep, platform::Property<bool>> TutorialStep;  // finished or not

  platform::Property<bool> GetStep(Vestra::TutorialStep step) { return TutorialStep[step].Share(); }
};

}  // namespace Vestra
