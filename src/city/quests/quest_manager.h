#pragma once

#include "city/config/goods/production.h"
#include "city/quests/base_quest_manager.h"

namespace Ostrel {

class BuildingEntity;

// The quests of the story and of buildings. A change holds at once, and the server is told afterwards.
class QuestManager final : public BaseQuestManager {
 public:
  explicit QuestManager(const std::optional<platform::JsonObject>& quests);  // as the profile has them
  void StartTracking();                                                      // once the entities are there

  std::set<int> FinishedQuests;
  platform::OrderedMap<int, platform::Ptr<FailedQuest>> FailedQuests;
  const std::vector<int>& QuestHolders() const {
    return questHoldersCanActivate;
  }  // that wait for the player

  platform::Event<int> OnQuestChanged, OnQuestStarted, OnQuestFinished, OnQuestFailed, OnQuestDroped,
      OnQuestRestarted, OnNewQuestHolder;
  platform::Event<int, bool> OnQuestPreFinished;

  bool IsQuestFinished(int id) const { return FinishedQuests.contains(id); }
  bool IsQuestActive(int id) const { return ActiveQuests.contains(id); }
  bool IsQuestFailed(int id) const { return FailedQuests.contains(id); }
  bool CanActivateQuestHolder(int id) const;
  bool IsQuestActiveOrCanActivateQuestHolder(int id) const {
    return IsQuestActive(id) || CanActivateQuestHolder(id);
  }
  bool CanBeAdded(int id) const;

  Ostrel::QuestType QuestType() const override { return Ostrel::QuestType::Default; }
  void UpdateNeeds() override { SendSaveNeedItems(UpdateNeedsInternal()); }
  // A ticket that one of these yields and that a quest still waits for.
  std::optional<int> CheckOnTicketExercise(const Productions& productions) const;

  // --- After the deadline
  void RestartFailedQuest(int id);
  void BuyFailedQuest(int id, int cash);
  void RestartAllTimersCheat();  // every deadline passes now

  // --- What starts quests, in quest_triggers.cpp
  void CheckNewQuests(const std::optional<QuestEvent>& event = {});
  void SpecialEvent(int id);
  void EnablePromotionQuests(const std::vector<int>& ids);
  void DisablePromotionQuests(const std::vector<int>& ids);
  void CheckPotentialUpgrades();

  // --- Quest holders: a building or a location hands them out, and the player starts them
  static bool IsQuestHolder(int id) { return Row(id).IsQuestHolder; }
  static int GetQuestholderId(int entityId);  // -1: the building has none
  bool NeedToStartQuestHolder(int entityId) const;
  void StartEntityQuestHolder(int entityId);
  void StartLocationQuestHolder(const std::string& locationId);

 private:
  static QuestDescription& Row(int id);  // a missing one raises

  void OnMade() override { UpdateNeeds(); }
  void RestoreActive(const platform::JsonObject& saved);
  void RestoreFailed(const platform::JsonObject& saved);

  void AddActiveQuest(platform::Ptr<Quest> quest);
  void AddFailedQuest(platform::Ptr<FailedQuest> quest);
  void StartNewQuest(platform::Ptr<QuestDescription> row);
  void SendNetworkBeginQuest(int id);
  void BeginQuestHolder(int id);
  void UpdateActiveQuest(int id);
  void QuestChanged(int id, QuestState state);
  void QuestFinished(int id);
  void QuestFailed(int id);
  void QuestDropped(int id);
  void FinishQuestStep(int id, int index, const Resource& handedIn);
  void TrackBuyExercise(int id, int index, const OnSkipEventArgs& skip) const;
  void OnExerciseBought(int id, int index, const OnSkipEventArgs& skip);
  void OnQuestBought(int id, const std::vector<int>& indexes, const std::vector<int>& prices);
  void BuyQuest(int id, int cash);
  void ShowQuestCompleteWindow(int id);
  void OnQuestCompleteWindowClose(int id);

  void StartBuildStepQuests();
  std::optional<int> OpenStepQuest(const BuildingEntity& building) const;
  void ListenToCity();
  bool IsHolderAheadOfItsUpgrade(const Quest& quest) const;
  void StartHoldersOfBuildings();
  bool IsDue(const QuestDescription& row) const;
  bool CheckParents(const QuestDescription& row) const;
  void Offer(platform::Ptr<QuestDescription> row);
  void SetCanActivateQuestHolder(int id);
  bool StartQuestHolder(platform::Ptr<QuestDescription> row);
  void CheckBuildingState(const BuildingEntity& building);
  void CheckUpgradeByQuest(int id, UpgradeType type);

  std::vector<int> questHoldersCanActivate;
  std::vector<int> promotionEnabledQuests;  // once for each promotion that enables it
};

QuestManager& TheQuests();

}  // namespace Ostrel
