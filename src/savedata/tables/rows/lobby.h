#pragma once

#include <deque>
#include <string>
#include <vector>

#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/items.h"

// The lobby: its events and their shops, what decorates it, who lives in it.
namespace Vestra {

// How likely an event's items come with what the player does on the board.
class GDELobbyEventMissiongameEarnData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELobbyEventMissiongameEarnData>);

  std::string Key;
  float MergeChance = 0, ProductChance = 0, SelfProductChance = 0;
  float FlowerMysteryPouchProductChance = 0, FlowerPouchProductChance = 0;
  std::vector<int> MergeLevelList, SpawnLevel;
  std::vector<float> MergeLevelChanceList, SpecificProductChanceList, CategoryProductChanceList;
  std::vector<float> SpawnLevelChanceList;
  std::vector<std::string> SpecificProductList, CategoryProductList, MergeCategoryProductList;
  RowLink<GDEItemData> SpawnItem, FlowerMysterySpawnItem;
  int SpawnLevelStartMergeLevel = 0;
};

class GDELobbyEventData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELobbyEventData>);

  std::string Key;
  LobbyEventType EventType{};
  std::string NoticeName, EndPopupName;
  int NoticeFirstViewCoolTime = 0;  // hours
  int NoticeStartDate = 0, PointStartDate = 0, PointStartDateMin = 0, PointEndDate = 0;
  int ShopStartDate = 0, ShopEndDate = 0, ShopDuration = 0;  // hours
  int MultipleStartDate = 0, MultipleEndDate = 0;            // 0: there is none
  std::vector<int> StartQuest, StartNoticeQuest;
  int StartDialogue = 0;
  int StartableVersion = 0;
  std::vector<int> EarnPointType;
  float MultipleValue = 0;
  int AddedMultipleTime = 0, MaxMultipleTime = 0;  // minutes
  int PresentObtainedPoint = 0;
  float PointExchangeRate = 0;
  int MaxPointExchange = 0;
  std::string FlowerItemKey, FlowerStickerIcon, ItemCategoryName;
  int FlowerItemPoint = 0;
  RowLink<GDELobbyEventMissiongameEarnData> MissiongameEarnType, MissiongameSpecialEarnType;

  platform::DateTime GetNoticeStartDate() const { return FirstMomentOf(NoticeStartDate); }
  platform::DateTime GetPointStartDate() const { return FirstMomentOf(PointStartDate); }
  platform::DateTime GetPointStartDateMin() const { return FirstMomentOf(PointStartDateMin); }
  platform::DateTime GetPointEndDate() const { return LastSecondOf(PointEndDate); }
  platform::DateTime GetShopStartDate() const { return FirstMomentOf(ShopStartDate); }
  platform::DateTime GetShopEndDate() const { return LastSecondOf(ShopEndDate); }
  // Without one they lie in the year 1.
  platform::DateTime GetMultipleStartDate() const { return FirstMomentOf(OrFirstDay(MultipleStartDate)); }
  platform::DateTime GetMultipleEndDate() const { return LastSecondOf(OrFirstDay(MultipleEndDate)); }

 private:
  static int OrFirstDay(int day) { return day == 0 ? 10101 : day; }
};

// What decorates a place in the lobby.
class GDELobbyObjectData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELobbyObjectData>);

  std::string Key, NameKey, LobbyEvent;
  std::string IconKey, RewardIconKey, PreviewKey;
  std::string MapArea;
  int ChangeableIndex = 0;
  std::string AdditionalLobbyObject;
};

class GDELobbyEventShopData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELobbyEventShopData>);

  std::string Key, LobbyEvent, GroupKey;
  int Index = 0;  // -1: the row describes the whole group
  int Cost = 0;   // in points of the event
  std::vector<std::string> ItemKey;
  std::vector<int> ItemCount;
  RowLink<GDELobbyObjectData> LobbyObject;
  int PurchasableCount = 0;  // -1: without limit
  int ResetType = 0;         // 1: the count starts anew each day
  std::vector<int> NeedCompleteQuest;
  std::vector<std::string> NeedPurchaseItems;
  int NextGroupMinBuyCount = 0, GroupMinOpenDays = 0;
  int GroupOpenDialogue = 0, GroupCompleteDialogue = 0;
  int StartDate = 0, EndDate = 0;

  platform::DateTime GetStartDate() const { return FirstMomentOf(StartDate); }
  platform::DateTime GetEndDate() const { return LastSecondOf(EndDate); }
};

// What buying much brings.
class GDELobbyEventShopRewardData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELobbyEventShopRewardData>);

  std::string Key, LobbyEvent, ShopGroupKey;
  int Level = 0;
  int PurchaseCount = 0;
  std::vector<std::string> ItemKey;
  std::vector<int> ItemCount;
};

// A place in the lobby that can look different; the lists go by look.
class GDEChangeableObjectData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEChangeableObjectData>);

  std::string Key;
  int Index = 0;
  std::string BaseLobbyObject;
  std::vector<std::string> NeedItemTypes, NeedLobbyObjects;
  std::vector<int> NeedItemCounts, NeedCompleteQuest;
  std::deque<bool> ShowAlways;
  std::vector<int> ItemDurations;  // hours; 0: for good
  std::vector<std::string> DefaultImages, DefaultAfterImages, AfterFX;
  std::vector<int> AfterCustomQuest, AfterFirstSetDialogue;
  std::vector<std::string> RewardItems;
  std::vector<int> RewardItemCounts;
};

class GDECharacterData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDECharacterData>);

  std::string Key, NameKey;
  std::string Illust, ProfileIcon, Prefab;
  bool SpawnCharacter = false;  // it walks through the lobby
  std::vector<int> NeedCompleteQuets;
  std::vector<std::string> MovableAreas;
  std::vector<int> MovableAreasClearCondition;
  int NameCheckQuest = 0, NameCheckDialogueGroup = 0, NameCheckDialogueIndex = 0;
};

// A line of a conversation, "Talk_100_1", or one of several answers, "Talk_100_3_0".
class GDEDialogueData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEDialogueData>);

  std::string Key;
  int Group = 0, Index = 0;
  bool CanSkip = false;
  int SelectingGroup = 0;  // where the answer leads; below 1: nowhere
  int CharacterPos = 0, CharacterStartType = 0;
  int CoolTime = 0;  // hours; -1: once for ever
  std::string Actor, Expression, DescriptionKey, VoiceKey, BG;
  std::vector<int> OpenQuest;
};

// A picture for the player's profile, and what unlocks it.
class GDEProfileImageData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEProfileImageData>);

  int Index = 0, Order = 0;
  std::string NameKey, NeedDescKey;
  std::vector<int> ConditionList;
  int NeedLevel = 0;
  std::vector<int> NeedCompleteQuests;
  std::vector<std::string> NeedItems, NeedLobbyObjects, NeedLocalEvents, NeedCompleteArea;
};

}  // namespace Vestra
