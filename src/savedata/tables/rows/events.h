#pragma once

#include <string>
#include <vector>

#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "savedata/tables/static_tables.h"

// Story events, passes and the garden's seasons. Days are numbers like 20240131; the last one counts to its
// last second.
namespace Vestra {

class GDEShop_InAppData;
class GDELobbyEventData;

platform::DateTime FirstMomentOf(int day);
platform::DateTime LastSecondOf(int day);

class GDELocalEventData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELocalEventData>);

  std::string Key;
  int Index = 0;
  int OpenedLevel = 0;
  int OpenPeriod = 0;  // hours
  int Cooltime = 0;
  int EventEndType = 0;  // 2: it also ends at its highest level
  std::string NameKey, DescriptionKey, RewardDescriptionKey;
  std::string ShopTabKey;
  std::string MarkAreaKey;
  int MarkObjIndex = 0;
  std::string MarkCityEntityId;
  std::string OpenQuestArrow, EnterEventMark;
};

// Its key is that of the event and the level: "Lemon_3".
class GDELocalEventLevelData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELocalEventLevelData>);

  std::string Key, EventKey;
  int Level = 0;
  int Exp = 0;
  std::vector<std::string> Reward;
  std::vector<int> RewardCount;
};

class GDEEventQuestLemonTreeData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEEventQuestLemonTreeData>);

  int Id = 0;
  std::string Actor;
  std::vector<std::string> NeedItem;
  std::vector<int> NeedItemCount;
  int RewardEventCoin = 0, RewardEventXP = 0;
  std::string CompleteDialogue;
  std::vector<int> CompleteOpenQuest;
};

// A line of an event's story, or an order in it.
class GDELocalEventDialogueQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDELocalEventDialogueQuestData>);

  std::string Key, LocalEventKey;
  int Type = 0, Index = 0;
  int SelectableIndex = 0, SelectingIndex = 0, FromSelecting = 0;
  int CharacterPos = 0;
  std::string Actor, ActorNameKey, Expression, TitleKey, DescriptionKey, VoiceKey;
  std::string SelectingActor, SelectingActorNameKey, SelectingExpression, SelectingDescKey;
  std::vector<std::string> NeedItem, RewardItem, AddRewardItem;
  std::vector<int> NeedItemCount, RewardItemCount, AddRewardItemCount;

  bool IsQuest() const { return !NeedItem.empty(); }
};

// --- Passes: tracks of steps, each with a gift for all and one for those who bought the pass

class GDESeasonPassStepData : public platform::Counted {
 public:
  static void Describe(platform::Description<GDESeasonPassStepData>);

  int Step = 0;
  int NeedXP = 0;
  std::string Reward, RewardVip;
  int RewardCount = 0, RewardVipCount = 0;
  std::vector<std::string> NeedItem;
  std::vector<int> NeedItemCount;
};

// Its key is that of the pass and the step: "Spring_0_3".
class GDELobbyEventSeasonPassData final : public GDESeasonPassStepData {
 public:
  static void Describe(platform::Description<GDELobbyEventSeasonPassData>);

  std::string DataKey;
};

class GDESeasonPassQuestData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDESeasonPassQuestData>);

  int Id = 0;
  std::vector<std::string> NeedItem, Reward;
  std::vector<int> NeedItemCount, RewardCount;
  std::vector<int> CompleteOpenQuest;
};

class GDESeasonPassData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDESeasonPassData>);

  std::string Name;
  int StartDate = 0, EndDate = 0;
  int ProgressDay = 0;
  int ConditionQuest = 0;
  RowLink<GDEShop_InAppData> Inapp;
  RowLink<GDELobbyEventData> LobbyEvent;

  platform::DateTime GetStartDate() const { return FirstMomentOf(StartDate); }
  platform::DateTime GetEndDate() const { return LastSecondOf(EndDate); }
};

// A season of the botanical garden, with a pass each week.
class GDEPeriodicalEventData final : public platform::Counted {
 public:
  static void Describe(platform::Description<GDEPeriodicalEventData>);

  std::string Key, NameKey;
  int OpenQuest = 0;
  int StartDate = 0, EndDate = 0;
  int PassStartDayOfWeek = 0, PassEndDayOfWeek = 0;     // 0: Sunday
  std::vector<int> PassSkipStartDate, PassSkipEndDate;  // without a pass
  int StartDialogue = 0;
  int NoticeFirstViewCoolTime = 0;  // hours
  std::string NoticeName, EndPopupName;
  std::string CenterObjectArea;
  int CenterObjectIndex = 0;
  std::string PassShopKeyInventory, PassShopKeyNormal, PassShopKeyComplete;
  std::string CompletePassKey, EasyPassKey;
  std::string ItemCategory, LastItemType;
  std::string LobbyObjectItem, UIObjectFx;
  std::string BookDuringEventDescKey, BookAfterFindDescKey, BookAfterRewardFindDescKey, BookBeforeFindDescKey;
};

}  // namespace Vestra
