#pragma once

#include <map>

#include "city/config/quests/cut_scene_db.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class CutScene;
class Exercise;

// Watches the task whose completion starts a scene.
class CutSceneTrigger final : public platform::Counted {
 public:
  explicit CutSceneTrigger(platform::Ptr<CutSceneData> data);

  const platform::Ptr<CutSceneData> Data;
  int CurrentPhrasesPack = 0;                                        // how often it has been accepted
  const std::vector<CutSceneData::CutScenePhrase>& Phrases() const;  // the dialogues take turns
  platform::Event<int> OnTriggered;

  void StartTracking();
  void StopTrack();

 private:
  const platform::Ptr<Exercise> exercise;
};

// Plays the scenes of the location that is shown, one at a time, when nothing else is in front of the player.
// Those of the town take turns with its lessons.
class CutSceneManager final : public platform::Counted {
 public:
  static std::string SeenVar(int sceneId) { return platform::Format("CutScene_{}", sceneId); }
  void Init();

 private:
  void OnLocationStartLoad();
  void OnLocationLoaded(const std::string& locationId, bool isFriend);
  void OnTriggered(int id);
  static bool IsSeen(const CutSceneData& scene);
  static bool WasMissed(const CutSceneData& scene);
  bool AddCutScene(platform::Ptr<CutSceneTrigger> trigger);
  void StartBetweenWindows(platform::Ptr<CutSceneTrigger> trigger);
  void StartCutScene(CutSceneTrigger& trigger);

  std::map<int, platform::Ptr<CutSceneTrigger>> ActiveCutScenes;
  platform::Ptr<CutScene> cutScene;
  bool waiting = false;
};

}  // namespace Ostrel
