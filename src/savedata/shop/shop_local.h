#pragma once

#include "merge/shop/spent_data_local.h"
#include "savedata/shop/shop_items.h"

namespace Vestra {

struct BaseShopData;

// Paid for with real money.
struct StorePurchase {
  static void Describe(platform::Description<StorePurchase>);
  std::string Transaction, ShopKey;
  bool IsDue = false;  // another copy of the save had it, which the player has given up for this one
};

// All that the shop remembers. Entries are named by their shop keys; an operation on a key that the shop's
// table lacks raises. An entry's tab tells where its purchases are counted.
class ShopLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<ShopLocal>);

  platform::DateTime RedDotTime;
  int PayCount = 0;                        // purchases in the store
  std::optional<std::string> LastPayItem;  // the last of them, until the analytics have told its first use
  platform::DateTime LastPayTime;
  int LastPayJewel = 0;  // what the player had right after it
  int LastPayCoin = 0;
  bool IsFirstOpenExpandBoard = false;
  std::optional<USDSpentDataLocal> UsdSpentDataLocal;
  std::optional<Vestra::JewelSpentDataLocal> JewelSpentDataLocal;
  platform::OrderedMap<std::string, Record<ShopItemDailyCollection>> ShopItems;  // by tab
  platform::OrderedMap<MergeBoardIdent, Record<ShopItemBoardCollection>> Board;
  platform::OrderedMap<std::string, Record<ShopItemRepeatCollection>> RepeatItems;       // by tab
  platform::OrderedMap<std::string, Record<ShopMultipleItem>> MultipleRewardItems;       // by tab
  platform::OrderedMap<std::string, Record<ShopStepProgress>> ShopStepProgresses;        // by tab
  platform::OrderedMap<std::string, Record<Vestra::ShopAdvancedOpen>> ShopAdvancedOpen;  // by offer
  platform::OrderedMap<std::string, Record<GuildPackageItem>> GuildPackageItems;         // by shop key
  std::vector<StorePurchase> StorePurchases;  // this copy of the save has what they brought, or gets it yet

  // --- Collections, made when they are missing
  Record<ShopItemDailyCollection> GetDailyItems(const std::string& tabID) { return ShopItems[tabID]; }
  Record<ShopItemBoardCollection> GetBoard(MergeBoardIdent board);
  void SetBoard(MergeBoardIdent board, Record<ShopItemBoardCollection> boardData) {
    Board[board] = boardData;
  }
  void AddShopItem(MergeBoardIdent board, const std::string& shopKey, std::string itemKey,
                   Currencies currencyType);
  platform::Ref<ShopItemBoardLocal> GetShopItem(MergeBoardIdent board,
                                                std::string_view key) const;  // makes none
  Record<ShopItemRepeatCollection> GetRepeatItems(const std::string& tabID) { return RepeatItems[tabID]; }
  bool IsReceivedMultipleRewards(std::string_view shopTabID) const;
  void AddReceivedMultipleItems(const std::string& shopTabID) {
    MultipleRewardItems[shopTabID]->AddReceiveCount();
  }

  // --- Purchases
  int GetPurchaseCount(std::string_view key);
  bool HasBought(std::string_view key);  // false also for a key that the table lacks
  platform::Ref<ShopItemLocal> GetShopItemLocal(std::string_view key);
  void AddPurchaseCount(std::string_view key);
  void SetPurchaseCount(std::string_view key, int count);
  void SetLimitedPurchaseCount(std::string_view key, int count);
  // Sold out, until its cool time is over; 0 hours: for ever.
  bool CheckLimitedPurchase(std::string_view key, int coolTimeHours);
  bool CheckLimitedPurchaseOutOfStock(std::string_view key, int coolTimeHours);
  bool CheckBoardExpand() { return IsInForce("BoardExpand_0"); }
  bool CheckEventBoardExpand() { return IsInForce("EventBoardExpand_0"); }
  bool CheckEnergyBooster() { return IsInForce("EnergyBooster_0"); }
  platform::DateTime GetEnergyBoosterExpiredTime();
  bool CheckWeeklyPurchase(std::string_view key);  // it may still be bought this week

  // --- Periods
  void SetEndTime(std::string_view key, platform::DateTime endTime);
  platform::DateTime GetEndTime(std::string_view key);
  void AddRefreshCount(const std::string& TabID, int value);
  int GetRefreshCount(const std::string& TabID);
  bool CheckEventOpen(std::string_view tabID) const;  // never

  // --- Money
  bool IsPayUser() const;                // has ever paid
  void SetPayInfo(std::string shopKey);  // right after a purchase in the store
  void AddUSDSpentData(float usd) { GetUSDSpentData().AddSpentUSD(usd); }
  void AddJewelSpentData(int jewel) { GetJewelSpentData().AddSpentJewel(jewel); }
  USDSpentDataLocal& GetUSDSpentData();
  Vestra::JewelSpentDataLocal& GetJewelSpentData();

  bool HasGot(std::string_view transaction) const;
  // What was only paid for in a copy that gives way to this one is due here. One that has gone on from the
  // other has its goods, all but those that were still due there.
  void TakeOverPurchases(const ShopLocal& other, bool hasGoneOnFromIt);

  // --- Offers that open by themselves
  std::vector<std::string> GetAdvancedAppearedKeys() const;  // on offer now
  void SetAdvancedExpiredDate(const std::string& key, platform::DateTime date, int conditionIdx);
  void SetJustAdvancedExpiredDate(std::string_view key, platform::DateTime date);
  void SetAdvancedPurchase(const std::string& key, platform::DateTime date);
  void SetAdvancedPopupViewDate(const std::string& key) { ShopAdvancedOpen[key]->ShowPopup(); }
  platform::DateTime GetAdvancedExpiredDate(std::string_view key) const;
  platform::DateTime GetAdvancedShowDate(std::string_view key) const;
  // None: it has appeared, but no condition was noted.
  std::optional<std::vector<int>> GetAdvancedAppearConditionIndexes(std::string_view key) const;
  int GetAdvancedAppearedCount(std::string_view key) const;
  void AddAdvancedAppearedCount(const std::string& key, int index);
  void RemoveAdvanced(std::string_view key) { ShopAdvancedOpen.erase(key); }
  bool ContainsAdvanced(std::string_view key) const { return ShopAdvancedOpen.contains(key); }

  // --- Packs of several steps
  int GetStepProgress(std::string_view key) const;
  platform::DateTime GetStepProgressUpdateTime(std::string_view key) const;
  platform::DateTime GetStepProgressExpiredTime(std::string_view key) const;
  Record<Vestra::ShopStepProgress> GetStepProgressData(
      std::string_view key) const;  // not stored when it is new
  void AddStepProgress(std::string_view key);
  void SetStepProgressExpiredTime(std::string_view key, platform::DateTime date);

  // --- Packs of the guild
  void SetGuildPackageDatas(const std::vector<std::string>& list);
  std::vector<std::string> GetGuildPackageList() const;
  platform::DateTime GetGuildPackageSettingTime() const;

 private:
  platform::Ref<ShopItemLocal> FindItem(const BaseShopData& entry);
  platform::Ref<ShopItemLocal> FindOrAddItem(const BaseShopData& entry, int count);
  platform::Ptr<ShopCollection> CollectionOf(const std::string& tabID);
  bool IsUntouched(const std::string& tabID) const;
  bool IsInForce(std::string_view key);
};

}  // namespace Vestra
