#pragma once

#include "platform/object/counted.h"

namespace Vestra {

struct IQuestNeeds {
  static inline platform::Ref<IQuestNeeds> Instance;  // empty until the merge game's managers stand

  virtual bool IsQuestComplete(int questId) = 0;  // all that it needs is there now
};

}  // namespace Vestra
