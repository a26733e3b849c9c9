/*
 * Holds the cut scenes by id, each with the exercise that starts it, its dialogs and its award.
 * The constructor copies all it needs from the row, so a scene does not depend on the row
 * afterwards.
 */
#pragma once

#include "city/config/configs_lib/scene_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/quests/exercise_description.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

// People talk, once something has been done.
class CutSceneData final : public platform::Counted {
 public:
  explicit CutSceneData(const ConfigsLib::DbScene& row);

  struct CutScenePhrase {
    std::string Personage;  // who speaks
    bool LeftSide = false;
    std::string LocKey;
  };
  struct CutSceneDialog {
    std::vector<CutScenePhrase> Phrases;
  };
  struct CutSceneTutorial {
    // Each may be missing on its own, even when the scene has a tutorial.
    std::optional<int> EntityId, ItemId;
  };

  platform::Ptr<Ostrel::ExerciseDescription> ExerciseDescription;  // what starts it
  int Id;
  std::vector<CutSceneDialog> Dialog;
  Resources Award;
  bool Camera;
  // Empty if the row gives none, which differs from 0.
  std::optional<int> Probability;  // in per cent
  bool Repitable;
  std::string Animation;
  std::string Location;
  std::optional<CutSceneTutorial> Tutorial;
  bool ExpeditionStyle;

  // Static, as it works from the row alone; the constructor calls it while the scene is still
  // being built.
  static platform::Ptr<Ostrel::ExerciseDescription> GetExerciseDescription(
      const ConfigsLib::DbQuest::DbExercise& exercise);
};

class CutSceneDB final : public ConfigDbHandler<ConfigsLib::DbScenes> {
 public:
  Table<int, CutSceneData> sceneById;

 protected:
  void DbInitialized(bool) override {
    // A reload must not mix old scenes with new ones.
    sceneById.clear();
    for (const ConfigsLib::DbScene& row : Db) sceneById.Add(row.Id, platform::New<CutSceneData>(row));
  }
};

}  // namespace Ostrel
