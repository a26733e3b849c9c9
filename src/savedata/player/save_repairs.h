#pragma once

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

// One-time repairs of the save that were made.
class PostProcessDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<PostProcessDataLocal>);
  bool WreckShipQuestRollback = false;
};

}  // namespace Vestra
