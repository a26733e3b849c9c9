/*
 * Makes the descriptions of what the player has to do, from quest rows or as changed copies of one
 * another. Questions about the item or building go through the type, since for some types the
 * stored ItemId is not the answer.
 */
#include "city/config/quests/exercise_description.h"

#include "city/quests/exercises/exercise_kinds.h"

namespace Ostrel {

using namespace platform;

ExerciseDescription::ExerciseDescription(ExerciseType type, std::optional<int> value, int itemId,
                                         std::optional<float> cash, bool remove, std::string locKey,
                                         std::string icon, bool canSkip, std::string locationId,
                                         bool isTrigger)
    : Type(type),
      Value(value),
      ItemId(itemId),
      Remove(remove),
      Cash(cash),
      LocKey(std::move(locKey)),
      Icon(std::move(icon)),
      CanSkip(canSkip),
      LocationId(std::move(locationId)),
      IsTrigger(isTrigger) {}

// These three types mean one fixed building, so HavePyramid gives 75 whatever ItemId says.
int ExerciseDescription::EntityId() const {
  switch (Type) {
    case ExerciseType::HaveSpas:
      return 73;
    case ExerciseType::HaveColliseum:
      return 74;
    case ExerciseType::HavePyramid:
      return 75;
    default:
      return ItemId;
  }
}

// Makes a copy and leaves this one as it is. The copy is not a trigger, even if this one is.
Ptr<ExerciseDescription> ExerciseDescription::WithIcon(std::string icon) const {
  return New<ExerciseDescription>(Type, Value, ItemId, Cash, Remove, LocKey, std::move(icon), CanSkip,
                                  LocationId, false);
}

// Compares kinds, so other types of the same kind as CollectItems count too.
bool AsksForItem(ExerciseType type) {
  return ExerciseKind::Of(type) == ExerciseKind::Of(ExerciseType::CollectItems);
}

Exercises CreateExercises(const std::vector<ConfigsLib::DbQuest::DbExercise>& rows) {
  Exercises exercises;
  for (const ConfigsLib::DbQuest::DbExercise& row : rows) {
    // The result can be shorter than the rows, so an index into one does not fit the other.
    if (row.Type == ExerciseType::Deprecated) continue;
    // A quest exercise can be skipped unless its row says no.
    exercises.push_back(New<ExerciseDescription>(row.Type, row.Value, row.ItemId, row.Cash, row.Remove,
                                                 row.LocKey, row.Icon, row.CanSkip.value_or(true),
                                                 row.locationId, false));
  }
  return exercises;
}

}  // namespace Ostrel
