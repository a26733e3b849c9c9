#pragma once

#include <map>

#include "city/config/quests/regular_rnd_quests_db.h"
#include "city/quests/base_quest_manager.h"

namespace Ostrel {

// A small quest that the server has made up. Its id is the negated number that the server knows it by.
class RegularRNDQuest final : public Quest {
 public:
  RegularRNDQuest(const platform::JsonObject& json, std::optional<platform::DateTime> end);

  RegularRNDQuestDescription& Row() const { return static_cast<RegularRNDQuestDescription&>(*Description); }
  int UniqueId() const { return -Id(); }
  bool IsTimed() const { return Description->Time.has_value(); }
};

// Who brings the next small quest and with which words, so that the player hears none twice in a row.
class RegularMessages {
 public:
  struct Choice {
    std::string Character;
    int Message = 0;
  };

  void Restore(const RegularRNDQuest& running);
  Choice GetMessage(bool timed) { return timed ? NextTimed() : NextSimple(); }
  void ClearMessages(const RegularRNDQuest& ended);

 private:
  Choice NextTimed();
  Choice NextSimple();
  void ForgetOldest();

  std::set<std::string> simpleMessages;        // who has a quest running
  std::vector<std::string> simpleOldMessages;  // who had one lately; the oldest first
  std::vector<int> timedMessages;              // the oldest first
};

// Asks the server for small quests whenever the player has room for them. Those with a deadline are few a
// day, and the next one waits for a while.
class RegularRNDQuestManager final : public BaseQuestManager {
 public:
  explicit RegularRNDQuestManager(const std::optional<platform::JsonObject>& regularQuests);
  void StartTracking();

  platform::Event<int> OnQuestStarted, OnQuestFinished, OnQuestFailed;

  // Also of those that have ended in this session; empty for others.
  platform::Ptr<RegularRNDQuestDescription> GetQuestDescription(int id) const;
  void CheckForNewRegularRNDQuest(std::optional<int> uniqueIdReplace = {});

  Ostrel::QuestType QuestType() const override { return Ostrel::QuestType::Regular; }
  void UpdateNeeds() override { UpdateNeedsInternal(); }

 private:
  void OnMade() override { UpdateNeeds(); }
  void Restore(const platform::JsonObject& saved);
  void AddActiveQuest(platform::Ptr<RegularRNDQuest> quest);
  void ReportOn(RegularRNDQuest& quest);
  void ReportSkip(const RegularRNDQuest& quest, int index, const OnSkipEventArgs& skip) const;

  void GetQuests(int count, bool timed, std::optional<int> uniqueIdReplace = {});
  void StartNewQuest(platform::Ptr<RegularRNDQuest> quest);
  void QuestFinished(RegularRNDQuest& quest);
  void QuestFailed(RegularRNDQuest& quest);
  void QuestManagerOnQuestFinished(int id);

  void TryCreateCoolDownTimer(const RegularRNDQuest& ended);
  void CreateCoolDownTimer(platform::DateTime end, int uniqueId);
  void BeginDayAt(platform::DateTime moment);

  RegularMessages messages;
  std::map<int, platform::Ptr<RegularRNDQuestDescription>> questDescriptions;
  std::map<int, platform::DateTime> coolDowns;  // as they were saved, until the tracking begins
  int runningCoolDowns = 0;
  int simpleQuestInProgress = 0, timedQuestInProgress = 0;  // asked for, and not yet come
  int expiresQuests = 0;                                    // timed ones of today
  platform::DateTime beginningNextDay;
};

RegularRNDQuestManager& TheRegularQuests();

}  // namespace Ostrel
