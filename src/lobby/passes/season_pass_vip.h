#pragma once

#include "platform/object/counted.h"

namespace Vestra {

// The part of the season pass that is bought.
struct ISeasonPassVip {
  static inline platform::Ref<ISeasonPassVip> Instance;  // empty until the merge game's managers stand

  virtual void SetVip() = 0;
};

}  // namespace Vestra
