#pragma once

#include <string>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/stream/event.h"

namespace Ostrel {

class BuildingEntity;
class EntityData;
class Quest;
class QuestDescription;

// An entry of the player's list of quests.
struct QuestInfo final : platform::Counted {
  explicit QuestInfo(int id, platform::Ptr<QuestDescription> description);

  const int Id;
  bool IsWithTimer = false, IsQuestWindowHidden = false;
  std::string QuestGroupType;  // "main" for the story; empty for those of buildings and citizens
  bool Viewed = false;
  bool IsPending = false;  // finished, but the workers are still busy with its step

  bool IsMain() const { return QuestGroupType == "main"; }
  bool IsListed() const { return IsMain() || QuestGroupType.empty(); }  // in the quests' overview
  platform::JsonObject Serialize() const { return {{"id", Id}, {"viewed", Viewed}, {"pending", IsPending}}; }
};

// The one list of quests that the player is shown: what has moved last stands first.
class GlobalQuestManager final : public platform::Counted {
 public:
  using Entries = std::vector<platform::Ptr<QuestInfo>>;

  void Init();  // before the quests are tracked

  platform::Event<> OnCurrentQuestChanged, OnCurrentEntityChanged;
  platform::Event<int> OnQuestViewed, OnQuestEvent, OnRemoveQuest, OnRegularRndQuestFailed, OnNewQuest,
      OnQuestProgress, OnQuestFinishedEvent;
  platform::Event<int> OnUnviewedCountChanged;

  const Entries& Quests() const { return quests; }
  int QuestsCount() const { return static_cast<int>(quests.size()); }
  int UnviewedQuestCount() const;
  platform::Ptr<QuestInfo> GetCurrentMainQuest() const;  // may be empty
  bool IsQuestPending(int id) const;
  // Tasks that can be handed in now.
  int GetMainQuestCanRemoveCount() const { return CanRemoveCount("main"); }
  int GetBuildingQuestCanRemoveCount() const { return CanRemoveCount(""); }

  // Of all kinds of quests; empty when there is none.
  platform::Ptr<QuestDescription> GetQuestDescription(int questId) const;
  platform::Ptr<Quest> GetQuestFromManager(int questId) const;

  // --- What the player has chosen and seen
  platform::Ptr<QuestInfo> CurrentQuest;
  platform::Ptr<EntityData> CurrentEntity;
  void UpdateCurrent(int id);
  void UpdateCurrent(platform::Ptr<QuestInfo> quest);
  void UpdateCurrentEntity(platform::Ptr<EntityData> entity);
  void QuestViewed(int id);
  bool GetEntityHasViewed(int entityId) const;

  // --- Texts
  std::string GetDialogTag(int id) const;
  std::string GetCompleteTag(int id) const;
  std::string GetQuestName(int id) const;
  static std::string GetBuildingQuestName(int entityId);
  // Its place in the chain of a location or a building; 0 of 0 for other quests.
  struct Progress {
    int Done = 0, Total = 0;
  };
  Progress GetQuestProgress(int id) const;

  // --- Expeditions
  Entries GetCurrentExpeditionQuests() const;
  bool SheckIsExpeditionAndNonExpeditionQuest(int questId) const;  // he is away, and this one is of his city

 private:
  platform::Ptr<QuestInfo> Find(int id) const;
  platform::Ptr<QuestInfo> MakeInfo(int id) const;
  bool IsHidden(int id) const;
  int CanRemoveCount(std::string_view group) const;

  void AddQuest(int id);
  void RemoveQuest(int id);
  void Event(int id);
  void Progressed(int id);
  void SubscribeToQuest(int id);
  void OnQuestStarted(int id);
  void OnQuestFinished(int id);
  void OnStartBuildNextStep(BuildingEntity& building, int previousStep);

  void Load();
  void SaveOrder() const;
  void SaveCurrent() const;

  Entries quests;
};

GlobalQuestManager& TheGlobalQuests();

}  // namespace Ostrel
