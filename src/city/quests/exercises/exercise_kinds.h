#pragma once

#include <span>

#include "city/config/quests/exercise_texts.h"
#include "city/quests/quest_help.h"

namespace Ostrel {

// All that the game knows of one kind of task. Types that differ in nothing of it share a row of the table.
struct ExerciseKind {
  struct Counting {
    std::string_view name;                                                    // in the logs
    platform::Ptr<Exercise> (*make)(const ExerciseOrigin& origin) = nullptr;  // none: it only has texts
    bool keepsPrice = false;  // the unit price that the server has stored holds
  };

  ExerciseType types[6];
  Counting counting;
  ExerciseHelp::Way* help;  // leads the player to where it is done
  ExerciseText text;        // what is to be done
  ExerciseText hint;        // and how

  static std::span<const ExerciseKind> All();
  static const ExerciseKind* Of(ExerciseType type);  // null for types that are out of use
};

}  // namespace Ostrel
