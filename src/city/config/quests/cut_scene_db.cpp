/*
 * Builds a cut scene from its row: award, dialogs with their phrases, and the exercise that starts
 * it. Flags that the row leaves out count as false.
 */
#include "city/config/quests/cut_scene_db.h"

namespace Ostrel {

using namespace platform;

CutSceneData::CutSceneData(const ConfigsLib::DbScene& row)
    : Id(row.Id),
      Award(Resource::CreateAll(Given(row.AwardResources, "awards"))),
      Camera(row.Camera.value_or(false)),
      Probability(row.Probability),
      Repitable(row.Repitable.value_or(false)),
      Animation(row.Animation),
      Location(row.Location),
      ExpeditionStyle(row.ExpeditionStyle.value_or(false)) {
  ExerciseDescription = GetExerciseDescription(Given(row.Exercise, "exercise"));
  for (const ConfigsLib::DbDialog& dialog : Given(row.Dialog, "dialogs")) {
    // The reference stays good while the phrases are added, because Dialog grows again just in the
    // next round.
    std::vector<CutScenePhrase>& phrases = Dialog.emplace_back().Phrases;
    // Only the exact word "left" puts the speaker on the left; other text means the right.
    for (const ConfigsLib::DbPhrase& phrase : Given(dialog.Phrases, "phrases"))
      phrases.push_back({phrase.Personage, phrase.Side == "left", phrase.LocKey});
  }
  if (row.Tutorial) Tutorial = {row.Tutorial->EntityId, row.Tutorial->ItemId};
}

Ptr<Ostrel::ExerciseDescription> CutSceneData::GetExerciseDescription(
    const ConfigsLib::DbQuest::DbExercise& exercise) {
  // Marked as a trigger: it costs no cash, removes nothing and cannot be skipped.
  return New<Ostrel::ExerciseDescription>(exercise.Type, exercise.Value, exercise.ItemId, 0.0f, false,
                                          exercise.LocKey, exercise.Icon, false, exercise.locationId, true);
}

}  // namespace Ostrel
