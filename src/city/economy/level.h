#pragma once

#include <optional>

#include "platform/stream/property.h"

namespace Ostrel {

class LevelData;

// The player's level in both games, and the experience that he has gained within it.
class Level final : public platform::Counted {
 public:
  Level(int level, int experience) : Value(level), Exp(experience) {}

  platform::Property<int> Value, Exp;
  platform::Ptr<LevelData> CurrentLevelData() const;
  std::optional<int> ExpToNextLevel() const;  // none on the last level

  void AddExperience(int count);

  platform::Event<int, int> OnLevelChanged;  // the new and the old one; once, however many were passed
  platform::Event<int> OnExperienceChanged;
  platform::Stream<int> LevelChangedObservable() const { return levels_; }

 private:
  void Reward(int oldLevel, int newLevel);

  platform::Subject<int> levels_;
};

}  // namespace Ostrel
