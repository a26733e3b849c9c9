#pragma once

#include <string>
#include <vector>

#include "savedata/tables/static_tables.h"

// The flower garden: orders for grown flowers, factories, deliveries.
namespace Vestra {

// An order for flowers. Pairs are the least and the most of which an order gets one value when it opens.
class GDEFlowerBoardQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerBoardQuestData>);

  int Id = 0;
  int AppearChance = 0;  // its weight among the others
  int AdsChance = 0;     // 0: never for an ad
  std::string NeedItem;
  std::vector<int> NeedItemCount;
  std::vector<int> QuestLevel;  // at which levels of the board it comes
  std::vector<int> RewardXP, RewardCoin, RewardSeed;
  std::vector<int> Cooltime;  // minutes
  std::vector<int> RefreshCost;
  std::vector<int> AppearableBoard;  // the places where it comes; empty: all
};

class GDEFlowerSeedsData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerSeedsData>);

  std::string Name;
  int AppearChance = 0;
};

// A level of the board of orders, or one of its settings.
class GDEFlowerBoardLevelData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerBoardLevelData>);

  std::string Key;
  int NeedExp = 0;
  int OpenTime = 0, BreakTime = 0;
  int Var_0 = 0, Var_1 = 0;
  std::vector<std::string> RewardItem;
  std::vector<int> RewardItemCount;
};

class GDEFlowerGardenFactoryQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerGardenFactoryQuestData>);

  std::string NeedItem;
  int Time = 0;  // seconds
  int TimeSkipJewel = 0;
};

class GDEFlowerGardenShopItemQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerGardenShopItemQuestData>);

  std::string NeedItem;
  int NeedCount = 0;
  std::string RewardItem;
  int RewardGold = 0, RewardJewel = 0;
  int RefreshTime = 0;
  int TimeSkipJewel = 0;
  float Ratio = 0;  // its weight among the others
};

class GDEFlowerGardenShopQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEFlowerGardenShopQuestData>);

  int NeedCount = 0;
  std::string RewardItem;
  int RewardGold = 0, RewardJewel = 0;
};

}  // namespace Vestra
