#pragma once

#include "city/quests/exercises/exercise.h"

// Tasks about what stands in the city.
namespace Ostrel {

class Entity;

// So many finished ones. Upgrades do not count.
class HaveBuilding final : public Exercise {
 public:
  explicit HaveBuilding(const ExerciseOrigin& origin)
      : Exercise(origin, Tally::None), entityId(Description->EntityId()) {}

  void StartTracking() override;
  std::optional<int> Count() const override;
  int AnaliticsEntityId() const override { return entityId; }
  std::string ToString() const override { return platform::Format("{} {}", entityId, Exercise::ToString()); }

 private:
  const int entityId;
};

// Also those that are still being built; and an upgrade, from the moment at which it is begun.
class HaveEntity final : public Exercise {
 public:
  explicit HaveEntity(const ExerciseOrigin& origin) : Exercise(origin, Tally::None) {}

  void StartTracking() override;
  std::optional<int> Count() const override;
  int AnaliticsEntityId() const override { return ItemId(); }

 private:
  void CountAgain(const Entity& changed);
};

class HaveExpansion final : public Exercise {
 public:
  // These stand for their whole group of pieces.
  static constexpr int EXP_ID_BRIGE_NUMBER = 129, EXP_ID_RR_NUMBER = 71, EXP_ID_AIRPORT_NUMBER = 195;

  explicit HaveExpansion(const ExerciseOrigin& origin) : Exercise(origin, Tally::Kept) {}

  void StartTracking() override;

 private:
  int UnlockedCount() const;
};

// Nobody is left waiting for obstacles that are no longer there: the last one finishes the task.
class ObstacleExercise : public Exercise {
 public:
  explicit ObstacleExercise(const ExerciseOrigin& origin) : Exercise(origin, Tally::Kept) {}

  void StartTracking() final;

 private:
  virtual bool Matches(const Entity& entity) const = 0;
  bool IsAnyLeft(const Entity* removed = nullptr) const;
};

// Of one kind, or of any.
class ClearJunk final : public ObstacleExercise {
 public:
  using ObstacleExercise::ObstacleExercise;

 private:
  bool Matches(const Entity& entity) const override;
  std::optional<float> CalculateItemPrice() const override;
};

// One that the makers of the map have numbered.
class RemoveSpecificObstacle final : public ObstacleExercise {
 public:
  using ObstacleExercise::ObstacleExercise;
  static platform::Ptr<Entity> GetEntity(int editorId);  // empty when it is gone

 private:
  bool Matches(const Entity& entity) const override;
};

class MakePopulation final : public Exercise {
 public:
  explicit MakePopulation(const ExerciseOrigin& origin) : Exercise(origin, Tally::None) {}

  void StartTracking() override;
  std::optional<int> Count() const override;
};

}  // namespace Ostrel
