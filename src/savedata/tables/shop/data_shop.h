#pragma once

#include <optional>

#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "savedata/tables/rows/shop.h"

namespace Vestra {

ENUM(SaleType, None, TimeRefresh, LevelOpen, IncreaseCost, LimitedRepeat, LimitedPurchase, EventSale,
     FlashSale, LobbyEventShopOpen, ChangeToTarget, OnceOffer, SeasonPass, MultiplePack, TriplePack,
     Selectable, PeriodicalEventPass, WeeklyPurchase, PiggyBank, StepProgress);
ENUM(PurchaseType, None, Free, Coin, Diamond, InApp, AD);
ENUM(ShopTabID, DailyDeals, FlashSale, Boxes, Energy, EnergySpecial, LimitedTime, LimitedTimeSpecial,
     Diamonds, Coins, EventSale, EventSale_Lemon, FlowerSeedFlash, FlowerLimitedTime, CityManLimitedTime,
     Winter21LimitedTime, FortressLimitedTime, GuildPack, LobbySummerPiggyBank, LobbySummerPack,
     LobbySummerPack_Fountain, LobbySummerPack_Mansion, LobbySummerPack_Terrarium, Anniv1stPack);
ENUM(ShopFrom, Lobby = 1, MissionGame, MissionGameEvent, MissionGameFlower, MissionGameCityMan,
     MissionGameSeason, MissionGameFortress);
ENUM(ShopAdvancedPopup, TimeLimit, Once, Multiple, Simple, PiggyBank);
ENUM(ShopAdvancedAppearType, CanAppear, Appeared, WaitingForNextAppear, CantAppear);
ENUM(ItemRewardViewType, None, Item, Currency, LobbyObject);

// An entry of the shop, whichever table it comes from. Who wants another price or good in it takes a copy.
struct BaseShopData : ShopColumns, ShopPriceColumns, ShopStoreColumns {
  BaseShopData() = default;
  // A row with an unknown sale type raises.
  explicit BaseShopData(const GDEShopData& row);
  explicit BaseShopData(const GDEShop_InAppData& row);

  std::vector<SaleType> SaleTypes;
  Vestra::PurchaseType PurchaseType = Vestra::PurchaseType::None;
  bool IsInStore = false;  // bought for money
  float ShopItemSize = 0;  // of the three units that a line of the shop has
  bool IsNewItem = false;
  std::vector<platform::DateTime> StartDateParse, EndDateParse;  // both ends of each sale
  std::string LobbyEventShopOpenedEventKey, LobbyEventShopOpenedShopKey;
  int LobbyEventShopOpenedPurchasedCount = 0;

  void SetSaleTypes(const std::vector<std::string>& names);
  void SetPurchaseType(std::string_view name);
  bool Has(SaleType type) const;
  bool IsAvailableDate() const;  // an entry without dates always is

 private:
  void Complete();
  void SetHeight();
  void SetDates();
};

// The catalogue of the merge game's shop. Entries are known by their shop keys. A row that can't be
// understood is left out, and the log tells of it.
namespace DataShop {

inline constexpr std::string_view DailyDeals = "DailyDeals";
inline constexpr std::string_view FlashSale = "FlashSale";
inline constexpr std::string_view Boxes = "Boxes";
inline constexpr std::string_view Energy = "Energy";
inline constexpr std::string_view LimitedTime = "LimitedTime";
inline constexpr std::string_view LimitedTimeSpecial = "LimitedTimeSpecial";
inline constexpr std::string_view Diamonds = "Diamonds";
inline constexpr std::string_view Coins = "Coins";
inline constexpr std::string_view EventSale = "EventSale";  // stands for the sale of whichever event runs
inline constexpr std::string_view EventSpecialSale = "EventSpecialSale";
inline constexpr std::string_view EventSale_Lemon = "EventSale_Lemon";
inline constexpr std::string_view EventSale_CityMan = "EventSale_CityMan";
inline constexpr std::string_view FlowerSeedFlash = "FlowerSeedFlash";
inline constexpr std::string_view FlowerLimitedTime = "FlowerLimitedTime";
inline constexpr std::string_view CityManLimitedTime = "CityManLimitedTime";
inline constexpr std::string_view Winter21Flash = "Winter21Flash";
inline constexpr std::string_view Winter21LimitedTime = "Winter21LimitedTime";
inline constexpr std::string_view FortressLimitedTime = "FortressLimitedTime";
inline constexpr std::string_view SeasonPass = "SeasonPass";
inline constexpr std::string_view SpringPass22 = "SpringPass22";
inline constexpr std::string_view EasterPass22 = "EasterPass22";
inline constexpr std::string_view PeriodicalPass = "PeriodicalPass";

std::vector<std::string> LimitedTimeTabKeys();
std::vector<std::string> LimitedTimeTabKeys_WithRemainTime();
std::vector<ShopTabID> LimitedTimeTabs();
std::vector<std::string> FlashSaleTabKeys();
std::vector<std::string> SeasonPassFlashSaleTabKeys();
std::vector<std::string> SeasonPassTabKeys();
std::string PeriodicalPassTabKey();
bool IsEventSaleTab(std::string_view tab);  // of one event: "EventSale_Lemon"
bool IsLimitedTimeTab(const std::string& tab);

void SetAllDatas();  // ahead of the first question
// What these three give is there until the tables are loaded anew: a task that waits keeps a copy.
const BaseShopData* GetData(std::string_view key);  // null when there is none
const BaseShopData& EntryOf(std::string_view key);  // raises when there is none
const std::vector<BaseShopData>& GetAllDatas();
std::vector<BaseShopData> GetAllShopDatas();
TableRows<GDEShop_InAppData> GetShopInAppDatas();
platform::Ref<GDEShop_InAppData> GetDataByProductId(std::string_view productId);

std::string_view GetShopDetailPopup(std::string_view key);  // the view that explains an entry; empty: none
MergeBoardIdent GetBoardType(std::string_view tabID);
std::string GetBoardID(MergeBoardIdent board);  // the tab of the event on that board; empty: none
PurchaseType GetPurchaseType(PurchaseType otherwise, Currencies currency);
Currencies GetCurrencies(Currencies otherwise, PurchaseType purchaseType);

}  // namespace DataShop

namespace ShopInAppData {
platform::Ref<GDEShop_InAppData> GetDataByProductId(
    std::string_view product_id);  // the end of the id will do
float TotalUSD(const std::vector<std::string>& product_ids);
}  // namespace ShopInAppData

}  // namespace Vestra
