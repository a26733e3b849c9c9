#pragma once

#include <map>

#include "city/quests/consumers_manager.h"
#include "city/quests/slots/quest_apis.h"
#include "city/quests/slots/quest_slots.h"

namespace Ostrel {

class RandomQuestManager;

using PromotionQuests = std::vector<platform::Ptr<RandomPromotionQuest>>;
using PromotionQuestSlot = RandomQuestSlot<RandomPromotionQuest>;

// The quests that the server has kept for one row of slots.
struct RandomQuestManagerState {
  // From a quest as the server has it. None leaves it out.
  using Parse = std::optional<RandomPromotionQuestData> (*)(const platform::JsonObject& quest);

  RandomQuestManagerState(const std::vector<RandomPromotionQuestData>& saved, const IRandomQuestsApi& api);
  // Raises when the promotion has no list of quests.
  RandomQuestManagerState(const platform::JsonObject& promotionData, const IRandomQuestsApi& api,
                          Parse parse = nullptr);
  // Only those of so many of the server's slots, numbered anew from the first of them.
  RandomQuestManagerState(const platform::JsonObject& promotionData, const IRandomQuestsApi& api,
                          int firstSlot, int slotsCount);

  PromotionQuests Quests;
};

// How long a slot rests and what it costs not to wait: the last quest that it held says so.
class CooldownDataProvider final : public platform::Counted {
 public:
  explicit CooldownDataProvider(const PromotionQuests& quests);

  void SetCooldown(int slotId, platform::Ptr<RandomPromotionQuest> quest) { questBySlot[slotId] = quest; }
  // Both raise for a slot that has never held one.
  platform::TimeSpan GetQuestCooldown(const RandomPromotionQuest& quest,
                                      std::optional<RandomQuestsState> state = {}) const;
  int GetSkipCost(const RandomQuestSlotBase& slot) const;

 private:
  const CooldownData& CooldownOf(int slotId, std::optional<RandomQuestsState> state) const;

  std::map<int, platform::Ptr<RandomPromotionQuest>> questBySlot;
};
using ICooldownDataProvider = CooldownDataProvider;

// What the quests of one row of slots are waiting for.
class NeedItemsConsumer final : public platform::Counted, public IConsumer {
 public:
  explicit NeedItemsConsumer(QuestType questType) : NeedItemsConsumer(0, questType) {}
  NeedItemsConsumer(int promotionId, QuestType questType) : promotionId(promotionId), questType(questType) {}

  platform::Ref<RandomQuestManager> QuestManager;  // the manager that is given this sets it
  void UpdateNeeds();

  platform::Event<>& OnNeedsUpdated() override { return onNeedsUpdated_; }
  const std::vector<NeededItem>& NeededItems() const override { return needs_.Items; }
  const std::vector<NeededProduction>& NeededProductions() const override { return needs_.Productions; }

 private:
  const int promotionId;
  const QuestType questType;
  platform::Event<> onNeedsUpdated_;
  Needs needs_;
};

struct QuestEventData {
  platform::Ptr<PromotionQuestSlot> Slot;  // it rests by now
  platform::Ptr<RandomPromotionQuest> Quest;
};
struct QuestSkippedEvent {
  int Cost = 0;
};

// Runs a row of slots: free, asked for, holding a quest, resting, and free again. Its owner listens to it,
// calls InitSlots once, and has the free slots filled.
class RandomQuestManager final : public RandomQuestSlotsController<RandomPromotionQuest> {
 public:
  using QuestPtr = platform::Ptr<RandomPromotionQuest>;

  RandomQuestManager(const RandomQuestManagerState& state, platform::Ptr<IRandomQuestsApi> api,
                     int maxOneTimeQuestCount, platform::Ptr<ICooldownDataProvider> cooldownData,
                     platform::Ptr<NeedItemsConsumer> needItemsConsumer);

  platform::Event<QuestPtr> OnQuestStarted, OnCanRemoveChanged, OnQuestExerciseChanged;
  platform::Event<QuestEventData> OnQuestFinished, OnQuestDropped;
  platform::Event<int> OnQuestCoolingTimeout, OnFreeSlot;
  platform::Event<QuestSkippedEvent> OnQuestCooldownSkipped;
  platform::Event<> OnQuestViewed, OnQuestProgressViewed;

  auto QuestStartedObservable() { return ValuesOf(OnQuestStarted, *this); }
  auto QuestFinishedObservable() { return ValuesOf(OnQuestFinished, *this); }
  auto QuestDroppedObservable() { return ValuesOf(OnQuestDropped, *this); }
  auto CanRemoveChangedObservable() { return ValuesOf(OnCanRemoveChanged, *this); }
  auto QuestCooldownSkippedObservable() { return ValuesOf(OnQuestCooldownSkipped, *this); }
  auto QuestViewedObservable() { return ValuesOf(OnQuestViewed, *this); }
  auto QuestProgressViewedObservable() { return ValuesOf(OnQuestProgressViewed, *this); }
  platform::Stream<int> FreeSlotObservable() const { return freeSlots; }  // after OnFreeSlot
  platform::Stream<ExerciseSkippedEvent> ExerciseSkippedObservable() const { return exerciseSkipped; }

  void InitSlots();
  void ActivateQuestInFreeSlot(int slotIndex, int stage);
  // Nothing is paid or told when the rest ends while the player is being asked, or what it belongs to stops.
  void SpeedUpGetQuest(Slot& slot, platform::SignalStream stops, Vestra::Callback<PayResult> callback = {});
  void SetSlotsCount(int value) { IncreaseSlotsCount(value); }
  void Dispose();

  // --- What the player has not looked at in this session
  bool IsQuestUnviewed(const RandomPromotionQuest& quest) const;
  bool IsQuestProgressUnviewed(const RandomPromotionQuest& quest) const;
  bool IsAnyQuestProgressUnviewed() const { return !unviewedProgressQuests.empty(); }
  void SetQuestProgressViewed(const RandomPromotionQuest& quest);
  void SetAllQuestsProgressViewed();

 private:
  void OnMade() override { needItemsConsumer->QuestManager = *this; }
  void Restore(const QuestPtr& saved);
  void Place(int slotIndex, const QuestPtr& quest);
  void SubscribeToQuest(RandomPromotionQuest& quest);
  void OnQuestEnded(RandomPromotionQuest& quest, platform::Event<QuestEventData>& told);
  void StartCooldown(int slotId, platform::DateTime end);
  void TellFree(int slotId);

  PromotionQuests questsToInit;
  const platform::Ptr<IRandomQuestsApi> api;
  const platform::Ptr<ICooldownDataProvider> cooldownData;
  const platform::Ptr<NeedItemsConsumer> needItemsConsumer;
  bool disposed = false;
  PromotionQuests unviewedQuests, unviewedProgressQuests;
  platform::Subject<platform::Nothing> disposing_;
  platform::Subject<int> freeSlots;
  platform::Subject<ExerciseSkippedEvent> exerciseSkipped;
};

}  // namespace Ostrel
