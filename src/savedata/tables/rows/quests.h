#pragma once

#include <deque>
#include <string>
#include <vector>

#include "savedata/tables/static_tables.h"

// Orders, levels and what they bring. Lists that belong together, like NeedItem and NeedItemCount, go by
// position.
namespace Vestra {

class GDELocalEventData;

class GDEQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEQuestData>);

  int Id = 0;
  std::string Type;
  bool IsDoubleQuest = false;
  int RepeatType = 0;  // 0: it is done once
  std::string Title, Desc;

  int NeedLevel = 0;
  std::string NeedEvent;
  int NeedCityCompleteQuest = 0;
  std::vector<int> NeedCompleteQuestToOpen;
  std::vector<std::string> NeedItem;  // items and currencies
  std::vector<int> NeedItemCount;

  std::vector<std::string> Reward;
  int RewardCoin = 0;
  std::vector<int> CompleteOpenQuest, CompleteSelectableQuest;
  RowLink<GDELocalEventData> LocalEvent;
  std::vector<int> EventEndOpenQuest, EventEndMaxLevelOpenQuest;

  // What changes on the map of the lobby.
  std::string AreaGroupKey;
  std::string OpenAreaKey, CompleteAreaKey;
  std::vector<int> OpenObjIndexes, CompleteObjIndexes;
  std::deque<bool> OpenObjOnOff, CompleteObjOnOff;
  int OpenPosIndex = 0, CompletePosIndex = 0;
  int OpenDialogue = 0, CompleteDialogue = 0, CompleteDialogue2 = 0;
};

// Opened by things on the map of the lobby.
class GDECustomQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDECustomQuestData>);

  int Id = 0;
  std::string Title, Desc;
  int NeedLevel = 0;
  std::vector<std::string> NeedItem;
  std::vector<int> NeedItemCount;
  std::vector<std::string> Reward;
  int OpenDialogue = 0, CompleteDialogue = 0;
};

// Tasks of the city's quests that ask for things on the board.
class GDEMergeQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEMergeQuestData>);

  int Id = 0;
  std::string Title, Desc;
  std::vector<std::string> NeedItem;  // items or currencies
  std::vector<int> NeedItemCount;
};

class GDEAdditionalItemRewardData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEAdditionalItemRewardData>);

  int Id = 0;
  int ConditionQuestId = 0;
  std::vector<std::string> RewardItems;
  std::vector<int> RewardCount;
};

class GDELevelData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELevelData>);

  int Level = 0;
  int Exp = 0;
  std::vector<std::string> Reward;
};

// A step in the growth of the bag; its key is how much the bag holds then.
class GDEInventoryData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEInventoryData>);

  int Gold = 0;
  int Amount = 0;
};

class GDEMapAreaData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEMapAreaData>);

  std::string MapKey;
  std::string NameKey, CompleteDescKey;
  std::vector<std::string> CompleteRewardKey;
  std::vector<int> CompleteRewardCount;
};

}  // namespace Vestra
