#pragma once

#include <string>
#include <vector>

#include "core/constants/merge_game.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "platform/object/implements.h"
#include "platform/object/ordered_map.h"
#include "savedata/record.h"

// What the shop remembers of its entries. Times are those of the merge game's clock.
namespace Vestra {

// How often an entry was bought.
class ShopItemLocal : public platform::Counted {
 public:
  std::string ShopKey;
  ObscuredIntReactiveProperty PurchaseCount;         // in the current period
  ObscuredIntReactiveProperty LimitedPurchaseCount;  // until it is sold out
  std::int64_t LatestPurchase = 0;                   // the number of a time; 0 is never

  platform::DateTime LatestPurchaseTime() const { return platform::DateTime::FromNumber(LatestPurchase); }
  void ResetPurchaseCount() { PurchaseCount.Set(0); }
  void ResetLimitedPurchaseCount() { LimitedPurchaseCount.Set(0); }
  void SetLimitedPurchaseCount(int count) { LimitedPurchaseCount.Set(count); }
  void AddLimitedPurchaseCount(int count) { LimitedPurchaseCount.Set(LimitedPurchaseCount.Get() + count); }

 protected:
  ShopItemLocal() = default;
  ShopItemLocal(std::string key, int count)
      : ShopKey(std::move(key)), PurchaseCount(count), LimitedPurchaseCount(count) {}
};

class ShopItemDailyLocal final : public ShopItemLocal {
 public:
  static void Describe(platform::Description<ShopItemDailyLocal>);
  ShopItemDailyLocal() = default;
  explicit ShopItemDailyLocal(std::string key, int count = 0) : ShopItemLocal(std::move(key), count) {}
};

// A slot of a flash sale, with the good that was drawn for it.
class ShopItemBoardLocal final : public ShopItemLocal {
 public:
  static void Describe(platform::Description<ShopItemBoardLocal>);
  ShopItemBoardLocal() = default;
  ShopItemBoardLocal(MergeBoardIdent board, std::string shopKey, std::string itemKey,
                     Vestra::Currencies currency)
      : ShopItemLocal(std::move(shopKey), 0),
        Currencies(currency),
        BoardIdent(board),
        ItemKey(std::move(itemKey)) {}

  Vestra::Currencies Currencies = Vestra::Currencies::None;  // in which it is paid
  MergeBoardIdent BoardIdent = MergeBoardIdent::None;
  std::string ItemKey;  // empty after a clear
};

// The common face of the collections below.
struct IShopCollectionEnd {
  virtual platform::DateTime GetEnd() const = 0;
  virtual void SetEndTime(platform::DateTime endTime) = 0;
  virtual int GetRefreshCount() const = 0;
  virtual void SetRefreshCount(int count) = 0;

 protected:
  ~IShopCollectionEnd() = default;
};

class ShopCollection : public platform::Implements<IShopCollectionEnd> {
 public:
  platform::DateTime End;  // of the current period
  int RefreshCount = 0;    // by the player, in the current period

  platform::DateTime GetEnd() const override { return End; }
  void SetEndTime(platform::DateTime endTime) override { End = endTime; }
  int GetRefreshCount() const override { return RefreshCount; }
  void SetRefreshCount(int count) override { RefreshCount = count; }

 protected:
  ShopCollection() = default;
};

// An ordinary tab.
class ShopItemDailyCollection final : public ShopCollection {
 public:
  static void Describe(platform::Description<ShopItemDailyCollection>);

  platform::OrderedMap<std::string, Record<ShopItemDailyLocal>> Items;  // by shop key

  bool CheckExpire() const;
};

// The flash sale of a board.
class ShopItemBoardCollection final : public ShopCollection {
 public:
  static void Describe(platform::Description<ShopItemBoardCollection>);
  ShopItemBoardCollection() = default;
  explicit ShopItemBoardCollection(MergeBoardIdent board) : BoardIdent(board) {}

  MergeBoardIdent BoardIdent = MergeBoardIdent::None;
  platform::OrderedMap<std::string, Record<ShopItemBoardLocal>> Items;  // by shop key

  bool CheckExpire() const;
  void Clear();  // the slots stay
};

ENUM(ProgressInfo, None, Progress, Cooltime, Expire);

// A tab whose offers follow each other, each on sale for a while and then in its cool time.
class ShopItemRepeatCollection final : public ShopCollection {
 public:
  static void Describe(platform::Description<ShopItemRepeatCollection>);

  platform::DateTime CoolTime;                     // its end
  platform::Ptr<ShopItemDailyLocal> Item;          // the offer
  platform::Ptr<ShopItemDailyLocal> CoolTimeItem;  // what is offered meanwhile

  void SetCoolTime(platform::DateTime endTime) { CoolTime = endTime; }
  void SetItem(std::string key);
  void SetCoolTimeItem(std::string key);  // an empty key takes it away
  bool CheckProgress() const;
  bool CheckCooltime() const;
  bool CheckExpire() const;
  ProgressInfo GetProgressInfo() const;
};

namespace ShopItemAssistant {
bool Expire(const IShopCollectionEnd& collection);
}

// How often the bonus of a triple pack was received.
class ShopMultipleItem final : public platform::Counted {
 public:
  static void Describe(platform::Description<ShopMultipleItem>);
  int ReceiveCount = 0;
  void AddReceiveCount() { ++ReceiveCount; }
};

class GuildPackageItem final : public platform::Counted {
 public:
  static void Describe(platform::Description<GuildPackageItem>);
  GuildPackageItem() { SetDateTime(); }

  platform::DateTime SettingTime;  // when it was put on offer
  void SetDateTime();
};

// An offer that opens by itself.
class ShopAdvancedOpen final : public platform::Counted {
 public:
  static void Describe(platform::Description<ShopAdvancedOpen>);

  int AppearedCount = 0;
  platform::DateTime AppearedTime;
  platform::DateTime ExpiredTime;
  std::vector<platform::DateTime> AppearedTimesAhead;  // by a clock that was wrong then, or is now
  platform::DateTime PopupViewTime;
  std::optional<std::vector<int>> AppearIndexes;  // the conditions that have opened it

  void AddAppearedCount() { ++AppearedCount; }
  void SetExpiredTime(platform::DateTime expiredTime) { ExpiredTime = expiredTime; }
  void SetExpiredTime(platform::DateTime expiredTime, int appearIndex);  // it has appeared now
  void SetPurchased(platform::DateTime expiredTime) { ExpiredTime = expiredTime; }
  void AddAppearedIndex(int appearIndex);
  void ShowPopup();
};

// The step that a pack of several steps has reached.
class ShopStepProgress final : public platform::Counted {
 public:
  static void Describe(platform::Description<ShopStepProgress>);

  int Progress = 0;
  platform::DateTime UpdateTime;
  platform::DateTime ExpiredTime;  // unset: never

  void AddReceiveCount();
  void SetExpiredTime(platform::DateTime dateTime) { ExpiredTime = dateTime; }
};

// A good that was granted, and the entry that it came from.
struct ShopPurchasedItem {
  static void Describe(platform::Description<ShopPurchasedItem>);
  ShopPurchasedItem() = default;
  ShopPurchasedItem(std::string item, std::string shopKey);  // granted now

  std::string item;
  std::string shopKey;
  platform::DateTime dateTime;
};

}  // namespace Vestra
