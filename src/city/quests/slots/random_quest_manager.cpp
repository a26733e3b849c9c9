/*
 * Takes each slot through its cycle: a quest is asked for, placed, ended, rested after, and the
 * slot is free again. Saved quests are read into RandomQuestManagerState and wait in questsToInit
 * until InitSlots, so that listeners can attach first. From then on the quests' own events drive
 * the manager, which starts rests, has the needed items counted again and passes the news on. The
 * length and price of a rest come from CooldownDataProvider, which must know a slot's quest before
 * that quest can end.
 */
#include "city/quests/slots/random_quest_manager.h"

#include "city/economy/currency_manager.h"
#include "city/net/objects/rows.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

// They come as a list, or as an object whose names say nothing.
std::vector<JsonObject> SavedSlotQuests(const JsonObject& promotionData) {
  const JsonValue saved = promotionData["additional_promotionQuests"].AsObject()["quests"];
  std::vector<JsonObject> quests;
  if (saved.Kind() == JsonKind::Array) {
    for (const JsonValue& quest : saved.AsArray()) quests.push_back(quest.AsObject());
  } else {
    for (const auto& [name, quest] : saved.AsObject()) quests.push_back(quest.AsObject());
  }
  return quests;
}

// Quests are compared by identity, so two objects with the same Id count as different.
bool IsAmong(const PromotionQuests& quests, const RandomPromotionQuest& quest) {
  return std::ranges::any_of(quests, [&](const auto& one) { return one.Get() == &quest; });
}

bool TakeOut(PromotionQuests& quests, const RandomPromotionQuest& quest) {
  // The result tells whether the quest was in the list at all.
  return std::erase_if(quests, [&](const auto& one) { return one.Get() == &quest; }) > 0;
}

}  // namespace

RandomQuestManagerState::RandomQuestManagerState(const std::vector<RandomPromotionQuestData>& saved,
                                                 const IRandomQuestsApi& api) {
  for (const auto& data : saved) {
    ReadRow("quests", data.Exercises,
            [&] { Quests.push_back(New<RandomPromotionQuest>(data, api.QuestApi)); });
  }
}

RandomQuestManagerState::RandomQuestManagerState(const JsonObject& promotionData, const IRandomQuestsApi& api,
                                                 Parse parse) {
  for (const JsonObject& quest : SavedSlotQuests(promotionData)) {
    // Without a parse function the quest is read directly. With one, an empty result leaves the
    // quest out.
    if (const auto data = parse ? parse(quest) : RandomPromotionQuestData(quest))
      Quests.push_back(New<RandomPromotionQuest>(*data, api.QuestApi));
  }
}

RandomQuestManagerState::RandomQuestManagerState(const JsonObject& promotionData, const IRandomQuestsApi& api,
                                                 int firstSlot, int slotsCount) {
  for (const JsonObject& quest : SavedSlotQuests(promotionData)) {
    RandomPromotionQuestData data(quest);
    // With firstSlot 3 and slotsCount 2, the server's slot 4 becomes 1 and is kept, while 2
    // becomes -1 and 5 becomes 2, and both are left out. This has to come before the quest is
    // built, since its SlotId is const.
    data.SlotId -= firstSlot;
    if (data.SlotId >= 0 && data.SlotId < slotsCount)
      Quests.push_back(New<RandomPromotionQuest>(data, api.QuestApi));
  }
}

// --- CooldownDataProvider

CooldownDataProvider::CooldownDataProvider(const PromotionQuests& quests) {
  // If two quests name the same slot, the later one in the list decides.
  for (const auto& quest : quests) SetCooldown(quest->SlotId, quest);
}

const CooldownData& CooldownDataProvider::CooldownOf(int slotId,
                                                     std::optional<RandomQuestsState> state) const {
  const auto last = questBySlot.find(slotId);
  if (last == questBySlot.end()) Raise("The slot {} has never held a quest", slotId);
  // Unless a state is given, the quest's present State is used, so the answer changes as the quest
  // goes from open to finished or deleted.
  return last->second->Cooldowns.GetCooldown(state.value_or(last->second->State));
}

TimeSpan CooldownDataProvider::GetQuestCooldown(const RandomPromotionQuest& quest,
                                                std::optional<RandomQuestsState> state) const {
  // Only the slot number is taken from the quest passed in; the times are those of the last quest
  // registered for that slot.
  return CooldownOf(quest.SlotId, state).Timeout;
}

int CooldownDataProvider::GetSkipCost(const RandomQuestSlotBase& slot) const {
  return CooldownOf(slot.Id, {}).SkipCost;
}

// --- NeedItemsConsumer

void NeedItemsConsumer::UpdateNeeds() {
  // The needs are rebuilt from nothing out of the quests now in the slots, so this has to be
  // called after a slot has changed. Listeners are told even if the result is the same.
  needs_ = {};
  for (const auto& quest : QuestManager->Quests())
    needs_.Add(quest->Exercises, {.QuestType = questType, .QuestId = quest->Id, .PromotionId = promotionId});
  onNeedsUpdated_();
}

// --- RandomQuestManager

RandomQuestManager::RandomQuestManager(const RandomQuestManagerState& state, Ptr<IRandomQuestsApi> api,
                                       int maxOneTimeQuestCount, Ptr<ICooldownDataProvider> cooldownData,
                                       Ptr<NeedItemsConsumer> needItemsConsumer)
    : RandomQuestSlotsController(maxOneTimeQuestCount),
      questsToInit(state.Quests),
      api(std::move(api)),
      cooldownData(std::move(cooldownData)),
      needItemsConsumer(std::move(needItemsConsumer)) {
  // With 5 saved quests and room for 3, the first three in the list are kept.
  if (std::ssize(questsToInit) > maxOneTimeQuestCount) questsToInit.resize(maxOneTimeQuestCount);
}

void RandomQuestManager::InitSlots() {
  // The list is emptied as it is taken, so a second call restores nothing. The needs are counted
  // once, after the last quest is back.
  for (const QuestPtr& saved : std::exchange(questsToInit, {})) Restore(saved);
  needItemsConsumer->UpdateNeeds();
}

// Of one that has ended only the rest is left: it must not finish once more, over the slot's next quest.
void RandomQuestManager::Restore(const QuestPtr& saved) {
  if (!saved->IsOpen()) {
    // The rest is counted from when it began, not from now: one of 30 minutes that began 20
    // minutes ago has 10 left. If it is already over, the slot simply stays free and no event is
    // sent.
    const DateTime end = saved->CooldownTime + cooldownData->GetQuestCooldown(*saved);
    if (end > DateTime::Now()) StartCooldown(saved->SlotId, end);
    return;
  }
  // StartTracking can finish the quest at once, so the handlers and the slot must be ready before
  // it. Placed afterwards, the quest would wipe out the rest that its own ending had just started.
  SubscribeToQuest(*saved);
  SetQuest(saved, saved->SlotId);
  saved->Init();
  saved->StartTracking();
}

void RandomQuestManager::ActivateQuestInFreeSlot(int slotIndex, int stage) {
  // The flag is set and its old value tested in one step, so a slot with a request under way does
  // not send a second one.
  if (std::exchange(GetSlot(slotIndex).IsActivatingQuest, true)) return;
  api->GiveQuest(slotIndex, stage, false, {this, [this, slotIndex](const QuestPtr& quest) {
                                             GetSlot(slotIndex).IsActivatingQuest = false;
                                             // The answer may come after Dispose, when the emptied
                                             // slots must not be filled again.
                                             if (!disposed) Place(slotIndex, quest);
                                           }});
}

void RandomQuestManager::Place(int slotIndex, const QuestPtr& quest) {
  // The slot's times must be those of the new quest before it can end, or it would rest by those
  // of the one before.
  cooldownData->SetCooldown(slotIndex, quest);
  SubscribeToQuest(*quest);
  SetQuest(quest, slotIndex);
  quest->Init();
  needItemsConsumer->UpdateNeeds();
  unviewedQuests.push_back(quest);
  OnQuestStarted(quest);
  // Tracking comes last because it may end the quest at once. By then listeners have heard of the
  // start, and OnQuestEnded can take the quest out of unviewedQuests.
  quest->StartTracking();
}

void RandomQuestManager::SubscribeToQuest(RandomPromotionQuest& quest) {
  const Ref<RandomPromotionQuest> held = quest;
  quest.OnFinished.Add(this, [this, held] { OnQuestEnded(*held, OnQuestFinished); });
  quest.OnDropped.Add(this, [this, held] { OnQuestEnded(*held, OnQuestDropped); });
  quest.OnCanRemoveChanged.Add(this, [this, held] {
    needItemsConsumer->UpdateNeeds();
    OnCanRemoveChanged(*held);
    // A quest may report this many times, but it is listed only once.
    if (!IsQuestProgressUnviewed(*held)) unviewedProgressQuests.push_back(*held);
  });
  quest.OnExerciseChanged.Add(this, [this, held] { OnQuestExerciseChanged(*held); });
  quest.ExerciseSkippedObservable().Subscribe(
      this, [this](const ExerciseSkippedEvent& skip) { exerciseSkipped.Send(skip); });
}

void RandomQuestManager::OnQuestEnded(RandomPromotionQuest& quest, Event<QuestEventData>& told) {
  // The quest has set its State by now, and that chooses the length of the rest. Starting the rest
  // also takes the quest out of its slot, so the count of needs that follows leaves it out.
  StartCooldown(quest.SlotId, DateTime::Now() + cooldownData->GetQuestCooldown(quest));
  needItemsConsumer->UpdateNeeds();
  told({GetSlot(quest.SlotId), quest});
  // The lists are tidied after the listeners have run, so they can still ask whether the player
  // had seen the quest.
  TakeOut(unviewedQuests, quest);
  TakeOut(unviewedProgressQuests, quest);
}

void RandomQuestManager::StartCooldown(int slotId, DateTime end) {
  const auto timer = TheProfile().TimerManager->MakeTimer(end);
  timer->OnTimer.Add(this, [this, slotId] {
    // The slot is emptied before anyone is told, so a listener that asks for a new quest finds it
    // free.
    SetQuest(nullptr, slotId);
    OnQuestCoolingTimeout(slotId);
    TellFree(slotId);
  });
  SetTimer(timer, slotId);
}

void RandomQuestManager::TellFree(int slotId) {
  OnFreeSlot(slotId);
  freeSlots.Send(slotId);
}

// The slot must have a timer, as its end is one of the things that stop the payment.
void RandomQuestManager::SpeedUpGetQuest(Slot& slot, SignalStream stops,
                                         Vestra::Callback<PayResult> callback) {
  const int cost = cooldownData->GetSkipCost(slot);
  // The cost is fixed here, so the price asked, the price reported and the price sent to the
  // server are the same. The slot is remembered by number, not by reference.
  const auto onResult = [this, callback, cost, slotId = slot.Id](PayResult result) {
    // The caller hears every result, also a failed one, and before the slot is freed.
    callback(result);
    if (result != PayResult::Success) return;
    OnQuestCooldownSkipped({cost});
    SetQuest(nullptr, slotId);
    api->SpeedUpQuest(slotId, cost);
    TellFree(slotId);
  };
  const SignalStream restEnds = Merge(slot.Timer->TimerObservable(), disposing_.Values(), std::move(stops));
  FollowSkip(*this, PayForSkip(New<Resource>(AwardType::cash, cost), restEnds).Also(onResult));
}

void RandomQuestManager::Dispose() {
  Clear();
  // Set for answers still on their way from the server; the signal after it ends a payment that is
  // still being asked for.
  disposed = true;
  disposing_.Send({});
}

bool RandomQuestManager::IsQuestUnviewed(const RandomPromotionQuest& quest) const {
  return IsAmong(unviewedQuests, quest);
}

bool RandomQuestManager::IsQuestProgressUnviewed(const RandomPromotionQuest& quest) const {
  return IsAmong(unviewedProgressQuests, quest);
}

void RandomQuestManager::SetQuestProgressViewed(const RandomPromotionQuest& quest) {
  // Sent at every call, while OnQuestProgressViewed goes out only if there was progress not yet
  // seen.
  OnQuestViewed();
  TakeOut(unviewedQuests, quest);
  if (TakeOut(unviewedProgressQuests, quest)) OnQuestProgressViewed();
}

void RandomQuestManager::SetAllQuestsProgressViewed() {
  // Quests that are new to the player stay in unviewedQuests.
  unviewedProgressQuests.clear();
  OnQuestProgressViewed();
}

}  // namespace Ostrel
