#pragma once

namespace Vestra {

// Which features the guide has reached.
struct IContentPossible {
  virtual bool PossibleShopSale() = 0;
  virtual bool PossibleFriends() = 0;
  virtual bool PossibleBook() = 0;
};

}  // namespace Vestra
