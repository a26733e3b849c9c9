#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/configs_lib/quest_tables.h"
#include "platform/object/counted.h"

namespace Ostrel {

// One task of a quest. It never changes.
class ExerciseDescription final : public platform::Counted {
 public:
  ExerciseDescription(ExerciseType type, std::optional<int> value, int itemId, std::optional<float> cash,
                      bool remove, std::string locKey, std::string icon, bool canSkip, std::string locationId,
                      bool isTrigger);

  const ExerciseType Type;
  const std::optional<int> Value;   // how much or how many; the quest of the merge game
  const int ItemId;                 // what the task is about, by its type; 0: any
  const bool Remove;                // what it counts is handed in
  const std::optional<float> Cash;  // what it costs to skip it
  const std::string LocKey;         // of its own text; empty for that of its type
  const std::string Icon;
  const bool CanSkip;
  const std::string LocationId;
  const bool IsTrigger;  // of a cut scene

  int EntityId() const;  // for tasks about an entity; some types name it by themselves

  platform::Ptr<ExerciseDescription> WithIcon(std::string icon) const;

  std::string GetDescriptionText() const;

  // What the player should do next, in the language of the moment when it is asked for.
  class ActionHint {
   public:
    using Text = std::string (*)(const ExerciseDescription& exercise);

    ActionHint() = default;
    ActionHint(const ExerciseDescription& exercise, Text text) : exercise_(exercise), text_(text) {}
    explicit operator bool() const { return text_ != nullptr; }
    std::string operator()() const { return text_(*exercise_); }

   private:
    platform::Ptr<const ExerciseDescription> exercise_;
    Text text_ = nullptr;
  };
  ActionHint GetActionHintText() const;  // none for some types
};

// Tasks for which the player gathers items of one kind.
bool AsksForItem(ExerciseType type);

using Exercises = std::vector<platform::Ptr<ExerciseDescription>>;

Exercises CreateExercises(const std::vector<ConfigsLib::DbQuest::DbExercise>& rows);

}  // namespace Ostrel
