#pragma once

#include <climits>
#include <deque>

#include "merge/quests/quest_needs.h"
#include "savedata/tables/reward_data.h"

// The rows of the quest lists. They are snapshots: a list that wants to be up to date asks for new ones.
namespace Vestra {

class GDELocalEventData;

struct IQuestProgress : platform::Counted {
  int Id = 0;
  std::string Type;

  virtual int SortOrder() const = 0;  // the largest stands first
  virtual bool IsComplete() const { return false; }
  bool IsMainLine() const { return Type.empty() || Type == "Main"; }

  template <class Kind>
  const Kind* As() const {
    return dynamic_cast<const Kind*>(this);
  }
};
using QuestRecords = std::vector<platform::Ptr<IQuestProgress>>;

// The object of the lobby that a custom quest belongs to.
struct ICustomQuestProgress {
  std::string AreaKey;
  int ObjIndex = 0;
};

// What changes in the lobby at one moment of a quest.
struct QuestLobbyInfo {
  std::string AreaKey;
  std::vector<int> ObjIndexes;
  std::deque<bool> ObjOnOff;
  int PosIndex = 0, Dialogue = 0;
};

struct QuestLobbyDatas : IQuestProgress {
  QuestLobbyInfo Complete, Open;
};

struct QuestItems {
  std::vector<QuestItem> Items;

  int MetCount() const;
  bool AreAllMet() const { return MetCount() == static_cast<int>(Items.size()); }
  int Rank(bool isMainLine) const { return (AreAllMet() ? 14 : 3 + MetCount()) + (isMainLine ? 10 : 0); }
};

struct QuestProgressItem : QuestLobbyDatas, QuestItems {
  int SortOrder() const override { return Rank(IsMainLine()); }
  bool IsComplete() const final { return AreAllMet(); }
};

struct QuestProgressLevel : QuestLobbyDatas {
  int LevelGoal = 0, LevelCur = 0;
  std::string TargetEvent;  // whose level counts; empty: the player's

  int SortOrder() const override { return IsMainLine() ? 11 : 1; }
  bool IsComplete() const final { return LevelCur >= LevelGoal; }
};

struct CustomQuestProgressItem final : QuestProgressItem, ICustomQuestProgress {
  int SortOrder() const override { return (AreAllMet() ? 10 : MetCount()) + (Type == "Custom" ? 5 : 1); }
};

struct CustomQuestProgressLevel final : QuestProgressLevel, ICustomQuestProgress {
  int SortOrder() const override { return Type == "Custom" ? 5 : 1; }
};

// A task of a quest of the city.
struct CityMergeQuestProgressItem final : IQuestProgress, QuestItems {
  int CityQuestId = 0;
  std::optional<int> CityEventId;
  std::string Icon;

  int SortOrder() const override { return Rank(IsMainLine()); }
  bool IsComplete() const override { return AreAllMet(); }
};

// --- A story event that runs, or whose reward waits. Its id is that of the quest that opened it.

struct QuestLocalEvent : IQuestProgress {
  QuestLocalEvent(const GDELocalEventData& row, std::string descKey);
  std::string EventKey, NameKey, DescKey, AreaKey;
  int ObjIndex;

  int SortOrder() const final { return 99; }
};

struct QuestOpenedLocalEvent final : QuestLocalEvent {
  explicit QuestOpenedLocalEvent(const GDELocalEventData& row);
};

struct QuestRewardLocalEvent final : QuestLocalEvent {
  explicit QuestRewardLocalEvent(const GDELocalEventData& row);
};

// --- Rows that only stand for something else

struct SeasonProgressVisible final : IQuestProgress {
  int SortOrder() const override { return INT_MAX; }
};

struct PeriodicalEventProgressVisible final : IQuestProgress {
  int SortOrder() const override { return INT_MAX; }
};

struct LobbyEventPassProgressVisible final : IQuestProgress {
  std::string EventKey;
  int SortOrder() const override { return INT_MAX - 1; }
};

struct EventBorderVisible final : IQuestProgress {
  EventBorderVisible() { Type = "EventBorder"; }
  int SortOrder() const override { return 90; }
};

// The quests of one area, or a single row.
struct QuestGroup {
  QuestRecords dataList;
  std::string AreaKey;
  bool IsBookmarked = false, IsExpanded = false;

  const IQuestProgress& First() const { return *dataList.at(0); }
  int Id() const { return First().Id; }
  const std::string& Type() const { return First().Type; }
  int Count() const { return static_cast<int>(dataList.size()); }
  int SortOrder() const { return IsBookmarked ? 80 : First().SortOrder(); }
  void Add(platform::Ptr<IQuestProgress> record);
};

// The largest order first; equal ones stay as they are.
void SortByOrder(QuestRecords& records);

// --- Of the season pass

struct SeasonQuestProgress : QuestItems {
  int Id = 0;
  std::vector<RewardData> Rewards;

  bool IsComplete() const { return AreAllMet(); }
  int SortOrder() const { return AreAllMet() ? 5 : 3 + MetCount(); }
};

struct SeasonQuestProgressUnlockStep : QuestItems {
  int NextStep = 0, CurStep = 0;

  bool IsComplete() const { return CurStep >= NextStep && AreAllMet(); }
};

}  // namespace Vestra
