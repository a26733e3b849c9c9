#pragma once

#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/shop/data_shop.h"

namespace platform {
class Sprite;
}

namespace Vestra {

// An entry in the shop of a lobby event, where its points are spent.
class DataLobbyEventShop {
 public:
  DataLobbyEventShop() = default;
  explicit DataLobbyEventShop(const GDELobbyEventShopData& row);

  std::string Key;
  std::string ItemKey;  // the first one
  int ItemCount = 0;
  int Cost = 0;

  std::vector<int> NeedCompleteQuest;
  std::vector<std::string> NeedPurchaseItems;
  int GetPurchasableCount() const { return purchasableCount_; }
  int GetPurchaseResetType() const { return resetType_; }

  std::string GetNameKey() const;  // empty when there is nothing to name
  platform::Ptr<platform::Sprite> GetSprite() const;
  ItemRewardViewType GetItemRewardViewType() const;

 private:
  int purchasableCount_ = 0, resetType_ = 0;
  platform::Ptr<GDELobbyObjectData> lobbyObject_;
};

}  // namespace Vestra
