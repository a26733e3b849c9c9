#pragma once

#include "city/quests/exercises/exercise.h"

namespace Ostrel {

// A task that only waits for something to happen, once or so many times. Most kinds are such, and differ in
// nothing but their signal.
class SignalExercise final : public Exercise {
 public:
  using Track = void (SignalExercise::*)();
  enum class Priced { No, ByUnit };
  SignalExercise(const ExerciseOrigin& origin, Track track, Tally tally, Priced priced)
      : Exercise(origin, tally), track_(track), isCounted_(tally == Tally::Kept), priced_(priced) {}

  void StartTracking() override { (this->*track_)(); }
  std::string ToString() const override;

  // --- Buildings and the map
  void BuildBuilding();
  void HaveBuildingStep();
  void FillShop();
  void CollectFromBuilding();
  void CollectFromHouse();
  void StartProduction();
  void CraftStart();
  void FireExtinguish();
  void RotateEntity();
  void MoveEntity();
  void HaveParty();

  // --- The controls
  void SwitchMusic();
  void Fullscreen();

  // --- Other locations
  void ExpeditionLocationOpened();
  void OpenExpeditionZone();
  void ObstaclePathAwailable();
  void CharacterAnimation();
  void OpenLocation();

  // --- Friends
  void AddRandomFriend();
  void HelpFriends();
  void VisitFriends();

  // --- Milestones
  void CompleteQuest();
  void CompleteOrder();
  void QuestReady();
  void QuestShowed();
  void LevelReached();
  void EnergyMaxReached();
  void ItemLimitReached();

 private:
  std::optional<float> CalculateItemPrice() const override;

  void CountIf(bool isMeant);
  bool IsAboutAnyOr(int id) const { return ItemId() < 1 || ItemId() == id; }
  // For signals that carry an id.
  void CountOwn(platform::Event<int>& signal);
  void CountOwnOrAny(platform::Event<int>& signal);
  void WaitForQuest(int questId, bool mayBeOver);
  void WaitForLocation();

  const Track track_;
  const bool isCounted_;
  const Priced priced_;
};

}  // namespace Ostrel
