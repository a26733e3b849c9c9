#pragma once

#include "core/constants/merge_game.h"
#include "platform/object/counted.h"

namespace Vestra {

class MergeItemLocal;

// The board that is on the screen. Its items leave the save together with what shows them.
struct IShownBoard {
  static inline platform::Ref<IShownBoard> Instance;  // empty while there is none

  virtual MergeBoardIdent BoardIdent() const = 0;
  virtual void Remove(MergeItemLocal& item) = 0;
};

}  // namespace Vestra
