#pragma once

#include "city/quests/exercises/exercise.h"

namespace Ostrel {

class ItemData;

namespace ExerciseFactory {

// From a row of the configuration, and what the server has kept of it. Empty for a retired type.
platform::Ptr<Exercise> MakeExercise(platform::Ptr<ExerciseDescription> description,
                                     const std::optional<platform::JsonObject>& exerciseInfo = {});

// Of a quest that the server has made up. An entry of a type that cannot come this way is empty; what is
// malformed raises.
std::vector<platform::Ptr<Exercise>> ParseExercises(const platform::JsonObject& quest,
                                                    bool makeProductionTypeRemove);
platform::Ptr<Exercise> ParseExercise(const platform::JsonObject& exerciseData,
                                      const std::optional<platform::JsonObject>& questStateJson,
                                      ExerciseState exerciseState, bool makeProductionTypeRemove);
bool CheckCanSkipWithoutConfigs(const ItemData& data);

}  // namespace ExerciseFactory

}  // namespace Ostrel
