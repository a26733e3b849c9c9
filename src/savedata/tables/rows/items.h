#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "savedata/tables/static_tables.h"

// What can lie on a merge board. Items are named by their Name everywhere in the tables. Lists that belong
// together, like Items and Probability, go by position.
namespace Vestra {

using NamesWithWeights = std::vector<std::pair<std::string, int>>;

struct IGDEProductsByProbability {
  virtual NamesWithWeights GetProducts() const = 0;
};
struct IGDEConsumedByProbability {
  virtual NamesWithWeights GetConsumed() const = 0;
};

class GDEChestData final : public platform::Implements<IGDEProductsByProbability> {
 public:
  static void Describe(platform::Description<GDEChestData>);

  std::string Name;
  int OpenTime = 0;  // seconds
  int SpeedUpJewel = 0;
  bool SpeedUpAd = false;  // a rewarded ad may open it
  int Amount = 0;          // items that come out
  std::vector<std::string> Items;
  std::vector<int> Probability;

  bool IsPossibleSpeedUpAd() const { return SpeedUpAd; }
  NamesWithWeights GetProducts() const override;
};

// Yields items until its stock is used up.
class GDEDisposableProductData final
    : public platform::Implements<IGDEProductsByProbability, IGDEConsumedByProbability> {
 public:
  static void Describe(platform::Description<GDEDisposableProductData>);

  std::string Name;
  bool UseEnergy = false;
  bool IsLock = false;  // its products come locked
  int Amount = 0;
  int ChargeTime = 0;  // seconds
  int SpeedUpJewel = 0;
  bool SpeedUpAd = false;
  std::vector<std::string> Items;
  std::vector<int> Probability;
  std::vector<std::string> Consumed;  // what it leaves behind in the end
  std::vector<int> ConsumedProbability;

  NamesWithWeights GetProducts() const override;
  NamesWithWeights GetConsumed() const override;
};

// Yields items and recharges, in orders that may each take another time.
class GDEReachingProductData final : public platform::Implements<IGDEProductsByProbability> {
 public:
  static void Describe(platform::Description<GDEReachingProductData>);

  std::string Name;
  int MaxAmount = 0;
  std::vector<int> ChargeTime;  // seconds
  std::vector<int> ChargeAmount;
  std::vector<int> SpeedUpJewel;
  bool SpeedUpAd = false;
  std::vector<std::string> Items;
  std::vector<int> Probability;

  int MaxOrderCount() const { return static_cast<int>(ChargeTime.size()); }
  int GetChargeTime(int order) const { return ChargeTime.at(order); }
  int GetSpeedUpJewel(int order) const { return SpeedUpJewel.at(order); }
  NamesWithWeights GetProducts() const override;
};

// What the player gets for tapping the item.
class GDEItemTapData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEItemTapData>);

  int Gold = 0, Jewel = 0, Energy = 0, XP = 0;
  int TimeSkip = 0, TimeBooster = 0;  // minutes
  int Event_XP = 0, HalloweenXP = 0, Winter21XP = 0, SeasonXP = 0, LobbyEventXP = 0;
  std::string LobbyEventKey;
};

// Asks for items and becomes another one when it has them.
class GDEItemMixerData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEItemMixerData>);

  std::string Merge;
  std::vector<std::string> NeedItem;
  std::vector<int> NeedCount;
};

class GDEItemData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEItemData>);

  ItemCategory Type{};                            // its chain
  int Level = 0;                                  // in the chain
  std::string Name;                               // unique, whatever the case of its letters
  std::string Merge;                              // what two of them become; empty at the end of the chain
  RowLink<GDEItemData> MergeSpawn1, MergeSpawn2;  // come with what two of them become

  int SaleGold = 0;     // 0: it can only be thrown away; below 0: not even that
  int SaleConform = 0;  // which question comes before the sale; 0: none
  int UnlockJewel = 0;
  int BubbleSpawnPer = 0;     // per cent
  int BubbleUnlockJewel = 0;  // below 1 it never comes in a bubble
  int BubbleSpeedUpAd = 0;    // per cent
  int InfoUnlockCoin = 0;
  int TimerChange = 0;  // seconds until it becomes another item; 0: never
  std::string TimerChangeTarget;
  int LobbyEventPoint = 0, PeriodicalEventPoint = 0;
  std::string EventKey;  // of the event whose board it belongs to; empty: the main board

  RowLink<GDEChestData> Chest;
  RowLink<GDEDisposableProductData> DisposableProduct;
  RowLink<GDEReachingProductData> ReachingProduct;
  RowLink<GDEReachingProductData> SelfReachingProduct;  // without being tapped
  RowLink<GDEItemTapData> ItemTap;
  RowLink<GDEItemMixerData> ItemMixer;

  Vestra::ItemType ItemType() const { return static_cast<Vestra::ItemType>(static_cast<int>(Type) + Level); }
  std::vector<platform::Ref<GDEItemData>> GetAllMergeSpawnData() const;
};

// A chain in the collection book.
class GDEItemCategoryData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEItemCategoryData>);

  std::string Key;  // the name of the chain
  Vestra::BookTagType BookTagType{};
  int CollectionJewel = 0;
  std::string NameKey, DescriptionKey;
  std::vector<std::string> GoodsOutput, GoodsSource;
};

}  // namespace Vestra
