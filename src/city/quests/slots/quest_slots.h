/*
 * Keeps a row of numbered slots in which a slot's number is also its index. IQuestSlots reads the
 * row, and the controller derived from it changes what the slots hold. Whether a slot is active,
 * resting or free is not stored but worked out from its Quest and Timer pointers. SetTimer clears
 * the quest and SetQuest clears the timer, so a slot changed through these two does not hold both
 * at once.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "city/quests/slots/character_slot.h"
#include "core/time/timer_manager.h"

namespace Ostrel {

// A numbered place that holds a quest, or rests after one, or is free.
class RandomQuestSlotBase : public platform::Counted {
 public:
  explicit RandomQuestSlotBase(int id) : Id(id) {}

  const int Id;
  platform::Ptr<Vestra::TimerManager::ITimer> Timer;  // of its rest
  bool IsActivatingQuest = false;                     // the server has been asked for one
  platform::Ptr<CharacterSlot> Character;             // empty where nobody brings the quests

  virtual bool IsActive() const = 0;
  bool IsCooldown() const { return static_cast<bool>(Timer); }  // also when that has run out
  bool IsResting() const { return Timer && Timer->IsActive(); }
  // A timer that has run out no longer blocks the slot, even while the pointer is still set. A
  // slot with IsActivatingQuest set still counts as free here, so whoever fills slots has to look
  // at that flag as well.
  bool IsFree() const { return !IsActive() && !IsResting(); }

  void SetCharacter(PromotionParameters::Character& character, int promotionStage, int messageIndex,
                    bool showCivilian) {
    if (!Character) Character = platform::New<CharacterSlot>();
    Character->SetCharacter(character, promotionStage, messageIndex, showCivilian);
  }
};

template <class T>
class RandomQuestSlot final : public RandomQuestSlotBase {
 public:
  using RandomQuestSlotBase::RandomQuestSlotBase;

  platform::Ptr<T> Quest;
  bool IsActive() const override { return static_cast<bool>(Quest); }
  bool CanComplete() const { return Quest && Quest->CanComplete(); }
};

// A row of slots, for those who look at it.
template <class T>
class IQuestSlots : public platform::Counted {
 public:
  using Slot = RandomQuestSlot<T>;

  platform::Event<Slot&> OnTimerSet;

  const std::vector<platform::Ptr<Slot>>& Slots() const { return slots; }
  int SlotsCount() const { return static_cast<int>(slots.size()); }
  Slot& GetSlot(int index) const {
    if (index < 0 || index >= SlotsCount()) platform::Raise("There is no quest slot {}", index);
    return *slots[index];
  }
  // The vector is a copy that shares ownership, so a caller can walk it while the slots themselves
  // are being emptied.
  std::vector<platform::Ptr<T>> Quests() const {
    std::vector<platform::Ptr<T>> quests;
    for (const auto& slot : slots)
      if (slot->Quest) quests.push_back(slot->Quest);
    return quests;
  }
  std::vector<int> FreeSlotIndexes() const {
    std::vector<int> free;
    for (const auto& slot : slots)
      if (slot->IsFree()) free.push_back(slot->Id);
    return free;
  }
  int ActiveSlotsCount() const {  // resting ones too
    return static_cast<int>(std::ranges::count_if(slots, [](const auto& slot) { return !slot->IsFree(); }));
  }

 protected:
  std::vector<platform::Ptr<Slot>> slots;
};

// The same for the one who fills it.
template <class T>
class RandomQuestSlotsController : public IQuestSlots<T> {
 public:
  explicit RandomQuestSlotsController(int slotsCount) { IncreaseSlotsCount(slotsCount); }

  void IncreaseSlotsCount(int value) {
    if (value < this->SlotsCount()) platform::Raise("A row of quest slots cannot shrink");
    // The current size becomes the next Id, which keeps Id and index equal. Growing from 3 to 5
    // adds the slots 3 and 4 and leaves 0 to 2 as they were.
    while (this->SlotsCount() < value)
      this->slots.push_back(platform::New<RandomQuestSlot<T>>(this->SlotsCount()));
  }

  void SetTimer(platform::Ptr<Vestra::TimerManager::ITimer> timer, int slotId) {
    auto& slot = this->GetSlot(slotId);
    slot.Quest = nullptr;
    slot.Timer = std::move(timer);
    // Listeners are told last, so they find the quest gone and the new timer in place.
    this->OnTimerSet(slot);
  }
  void SetQuest(platform::Ptr<T> quest, int slotIndex) {  // none empties it
    StopTimer(slotIndex);
    this->GetSlot(slotIndex).Quest = std::move(quest);
  }
  void StopTimer(int slotId) {
    auto& slot = this->GetSlot(slotId);
    // Only a timer that is still running is cancelled; one that has run out is just let go.
    if (slot.IsResting()) slot.Timer->Cancel();
    slot.Timer = nullptr;
  }

  // Its quests fall silent, and the server is not told.
  void Clear() {
    for (const auto& slot : this->slots) {
      if (slot->Quest) slot->Quest->StopTracking();
      SetQuest(nullptr, slot->Id);
    }
  }
  void DropAll() {
    // Dropping a quest may lead a listener to start a rest in its slot, so the timers are stopped
    // after this loop and not before it.
    for (const auto& quest : this->Quests()) quest->Drop(false);
    for (const auto& slot : this->slots) StopTimer(slot->Id);
    Refresh();
  }
  void Refresh() {
    // Whole slot objects are replaced, so IsActivatingQuest and Character start afresh too. A
    // pointer to a slot taken earlier no longer belongs to the row.
    for (auto& slot : this->slots) slot = platform::New<RandomQuestSlot<T>>(slot->Id);
  }
};

}  // namespace Ostrel
