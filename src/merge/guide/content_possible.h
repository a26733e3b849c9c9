/*
 * Lets other code ask which features are open to the player, either once or as a stream to follow.
 * The two sets differ: bubble and item unlocking have no stream, while the quest button and the
 * inventory have nothing but a stream.
 */
#pragma once

#include "platform/stream/stream.h"

namespace Vestra {

// Which features the guide has reached. The streams begin with the present answer.
struct IContentPossible {
  virtual bool PossibleBubble() const = 0;
  virtual bool PossibleShopSale() const = 0;
  virtual bool PossibleUnlockItem() const = 0;
  virtual bool PossibleFriends() const = 0;
  virtual bool PossibleGuild() const = 0;
  virtual bool PossibleBook() const = 0;
  virtual platform::Stream<bool> ObsPossibleQuestButton() const = 0;
  virtual platform::Stream<bool> ObsPossibleShopSale() const = 0;
  virtual platform::Stream<bool> ObsPossibleInventory() const = 0;
  virtual platform::Stream<bool> ObsPossibleFriends() const = 0;
  virtual platform::Stream<bool> ObsPossibleGuild() const = 0;
  virtual platform::Stream<bool> ObsPossibleBook() const = 0;
};

}  // namespace Vestra
