#pragma once

#include "platform/stream/stream.h"

namespace Vestra {

class ItemContent;

// The marks that tell the player what an item is good for.
struct ItemQuestNotice {
  explicit ItemQuestNotice(const ItemContent& item);

  platform::Stream<bool> Notice = platform::Constant(false);  // a quest of this board needs it
  platform::Stream<bool> GuildBingoNotice = platform::Constant(false);
  platform::Stream<bool> SingleItemNotice = platform::Constant(false);  // it alone completes an order
};

}  // namespace Vestra
