#include "city/config/quests/exercise_description.h"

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

Ptr<ExerciseDescription> ExerciseDescription::WithIcon(std::string icon) const {
  return New<ExerciseDescription>(Type, Value, ItemId, Cash, Remove, LocKey, std::move(icon), CanSkip,
                                  LocationId, false);
}

bool AsksForItem(ExerciseType type) {
  switch (type) {
    case ExerciseType::CollectItems:
    case ExerciseType::FindItems:
    case ExerciseType::OlympicCollectItems:
    case ExerciseType::CollectSpecialist:
    case ExerciseType::FindTickets:
    case ExerciseType::StudyStudent:
      return true;
    default:
      return false;
  }
}

Exercises CreateExercises(const std::vector<ConfigsLib::DbQuest::DbExercise>& rows) {
  Exercises exercises;
  for (const ConfigsLib::DbQuest::DbExercise& row : rows) {
    if (row.Type == ExerciseType::Deprecated) continue;
    exercises.push_back(New<ExerciseDescription>(row.Type, row.Value, row.ItemId, row.Cash, row.Remove,
                                                 row.LocKey, row.Icon, row.CanSkip.value_or(true),
                                                 row.locationId, false));
  }
  return exercises;
}

}  // namespace Ostrel
