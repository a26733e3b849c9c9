#pragma once

#include "city/quests/bingo/bingo_quest.h"
#include "city/quests/consumers_manager.h"
#include "city/quests/slots/quest_slots.h"
#include "platform/loop/task.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

class BingoShopPromotion;

ENUM(MainBingoStatus, Unknown, NotEnoughLevel, Playing, ReadyToReward, Choosing, ChoosingWait, Waiting,
     WatingReward, UpdatingData);

using BingoSlot = RandomQuestSlot<BingoQuest>;

// The city's bingo: choose a card, mark it by quests, take the reward for a line, wait for the next card.
// What its status does not allow raises and changes nothing.
class BingoController final : public platform::Counted, public IConsumer {
 public:
  static constexpr int MAX_ONE_TIME_QUESTS = 3;
  static constexpr std::string_view BINGO_QUEST_VIEWED = "BINGO_QUEST_VIEWED";
  using Status = Ostrel::MainBingoStatus;

  platform::Task<> Init();
  void UpdateData();  // fetches all anew

  platform::Ptr<BingoTable> Table;  // empty before the first card
  const platform::Ptr<RandomQuestSlotsController<BingoQuest>> SlotsController =
      platform::New<RandomQuestSlotsController<BingoQuest>>(MAX_ONE_TIME_QUESTS);
  platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // until the next card; may be empty
  std::vector<ResourceRate> Awards;                   // what a line may bring
  Resources QuestAwards;                              // what every quest brings
  platform::TimeSpan DeleteQuestTimeout;

  platform::Event<Status> OnMainStatusChanged;  // also when it is set to what it was
  platform::Event<BingoQuest&> OnQuestStarted, OnQuestGetAward;
  platform::Event<BingoQuest&, bool> OnQuestReady;
  platform::Event<BingoSlot&, int, BingoTable&, BingoQuest&> OnQuestFinished;  // with the number
  platform::Event<BingoSlot&, BingoQuest&, bool> OnQuestDropped;               // whether by the player
  platform::Event<> OnQuestsViewed, OnBingoTableCompleted;
  platform::Stream<Status> OnMainStatusChangedObservable() { return ValuesOf(OnMainStatusChanged, *this); }

  Status MainBingoStatus() const { return mainBingoStatus; }
  bool HaveCompletedQuests() const;
  bool QuestsViewed() const { return questsViewed; }
  void SetQuestsViewed(bool value);
  static platform::Ref<BingoShopPromotion> BingoShop();  // empty unless the bingo is part of a running one
  static bool IsBingoShop() { return static_cast<bool>(BingoShop()); }
  static int SpeedUpCost(Vestra::TimerManager::IReadOnlyTimer& wait);

  // While the next card is not due, a note at the button that says so.
  void ShowWindow(platform::Ref<platform::SceneObject> button = {});
  void GetNewTable(Vestra::Callback<> callBack);
  void TakeReward();
  void SpeedUpGetTable();
  void SpeedUpGetQuest(int id, Vestra::Callback<PayResult> callback = {});
  void TryActivateNextQuest(int slotIndex, std::optional<int> speedUpCost = {});
  void CheatComplete();

  platform::Event<>& OnNeedsUpdated() override { return onNeedsUpdated_; }
  const std::vector<NeededItem>& NeededItems() const override { return needs_.Items; }
  const std::vector<NeededProduction>& NeededProductions() const override { return needs_.Productions; }

 private:
  void SetState(Status status, bool init = false);
  void Expect(Status status, std::string_view operation) const;

  platform::Task<> UpdateData(bool init);
  void ReadSettings(const platform::JsonObject& data);
  Status Restore(const platform::JsonObject& data);
  Status RestoreCard(const platform::JsonObject& data);
  void OnLevelChanged(int level);

  void SetTable(platform::Ptr<BingoTable> table);
  void OnTableComplete();
  void OnRewardTaken(const Resources& awards);
  void WaitForCard(platform::DateTime end);

  void FillFreeSlots();
  void Place(platform::Ptr<BingoQuest> quest, int slotIndex);
  void OnQuestCompleted(BingoQuest& quest, bool completed);
  void OnNumberDrawn(BingoQuest& quest, int number);
  void OnDropped(BingoQuest& quest, bool manually);
  void SetTimeout(int slotId, platform::DateTime end);
  void UpdateNeeds();

  Status mainBingoStatus = Status::Unknown;
  int unlockLevel = 0;
  platform::TimeSpan finishCardTimeout, finishQuestTimeout;
  bool questsViewed = false;
  platform::Event<> onNeedsUpdated_;
  Needs needs_;
};

BingoController& TheBingo();

}  // namespace Ostrel
