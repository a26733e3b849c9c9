/*
 * Starts the scenes of a location when their tasks are done and the way is clear. Loading one of
 * the player's own locations makes a trigger for each unseen scene there, and a finished exercise
 * sends the scene's id to OnTriggered. AddCutScene then refuses it, hands it to the in-time
 * tutorials, or lets it wait for tutorials or windows to end before StartCutScene plays it.
 * ActiveCutScenes holds what is being tracked, while waiting and cutScene together mark the single
 * slot for scenes outside the default location.
 */
#include "city/tutorials/cutscenes/cut_scene_manager.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/quests/exercise_description.h"
#include "city/economy/client_vars.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/exercises/exercise_factory.h"
#include "city/tutorials/cutscenes/cut_scene.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

CutSceneTrigger::CutSceneTrigger(Ptr<CutSceneData> data)
    : Data(std::move(data)), exercise(ExerciseFactory::MakeExercise(Data->ExerciseDescription)) {
  // Changes that leave the task unfinished are ignored.
  exercise->OnChanged.Add(this, [this](bool finished) {
    if (finished) OnTriggered(Data->Id);
  });
}

const std::vector<CutSceneData::CutScenePhrase>& CutSceneTrigger::Phrases() const {
  // The count wraps around: with two dialogues, counts 0, 1 and 2 pick the first, the second and
  // the first again. Dialog must not be empty, since the remainder of a division by zero is
  // undefined.
  return Data->Dialog.at(CurrentPhrasesPack % Data->Dialog.size()).Phrases;
}

void CutSceneTrigger::StartTracking() {
  exercise->Init();
  exercise->StartTracking();
}

void CutSceneTrigger::StopTrack() { exercise->StopTracking(); }

// --- CutSceneManager

void CutSceneManager::Init() {
  TheMap().OnLocationStartLoad.Add(this, &CutSceneManager::OnLocationStartLoad);
  Vestra::GameLoad::Instance->GameFullyLoadedObservable().First().Subscribe(this, [this] {
    TheMap().OnLocationLoaded.Add(this, &CutSceneManager::OnLocationLoaded);
    // The current location was loaded before the listener above existed, so it is handled by hand.
    OnLocationLoaded(TheMap().CurrentLocation->Id, false);
  });
}

void CutSceneManager::OnLocationStartLoad() {
  // The map is emptied before the triggers stop, so an id arriving meanwhile finds nothing. A
  // scene that is already waiting holds its own pointer and is not cancelled here.
  for (const auto& [id, trigger] : std::exchange(ActiveCutScenes, {})) trigger->StopTrack();
}

void CutSceneManager::OnLocationLoaded(const std::string&, bool isFriend) {
  if (isFriend) return;
  for (const auto& [id, scene] : TheDataBase().CutSceneDB->sceneById) {
    if (scene->Location != TheMap().CurrentLocation->Id) continue;
    if (!IsSeen(*scene)) ActiveCutScenes[id] = New<CutSceneTrigger>(scene);
  }
  // One whose task is done already leaves at once.
  for (const auto& [id, trigger] : std::map(ActiveCutScenes)) {
    // The loop walks a copy because OnTriggered may erase the entry from ActiveCutScenes.
    // Listening comes before tracking, or a task that completes at once would go unheard.
    trigger->OnTriggered.Add(this, &CutSceneManager::OnTriggered);
    trigger->StartTracking();
    if (WasMissed(*trigger->Data)) OnTriggered(id);
  }
}

bool CutSceneManager::IsSeen(const CutSceneData& scene) {
  return !scene.Repitable && TheClientVars().GetBool(SeenVar(scene.Id));
}

// A level is reached only once, perhaps at a friend's, or right before the player leaves the game. If he has
// found by himself what the scene would have led him to, it has nothing left to tell.
bool CutSceneManager::WasMissed(const CutSceneData& scene) {
  const ExerciseDescription& task = *scene.ExerciseDescription;
  // ItemId holds the level here: for a task of level 5, a player at 4 has missed nothing yet,
  // while one at 5 or above goes on to the check of the entity.
  if (task.Type != ExerciseType::LevelReached || TheProfile().Level->Value.Get() < task.ItemId) return false;
  return !scene.Tutorial || !scene.Tutorial->EntityId ||
         !OwnCity().GetEntityByEntityId(*scene.Tutorial->EntityId);
}

void CutSceneManager::OnTriggered(int id) {
  if (!ActiveCutScenes.contains(id)) return;
  // This copy of the pointer keeps the trigger alive after the erase below.
  const Ptr<CutSceneTrigger> trigger = ActiveCutScenes[id];
  // A refused scene stays tracked and may be triggered again.
  if (IsSeen(*trigger->Data) || !AddCutScene(trigger)) return;
  ++trigger->CurrentPhrasesPack;
  if (trigger->Data->Repitable) return;
  trigger->StopTrack();
  ActiveCutScenes.erase(id);
}

bool CutSceneManager::AddCutScene(Ptr<CutSceneTrigger> trigger) {
  const int chance = trigger->Data->Probability.value_or(0);
  // A missing or zero probability skips the roll; with 30, a roll of 31 refuses the scene.
  if (chance > 0 && RandomInt(0, 100) > chance) return false;
  TutorialController& tutorials = TheTutorials();
  if (trigger->Data->Location == LocationData::def) {
    tutorials.InTimeTutorialController->StartTutorial({this, [this, trigger] { StartCutScene(*trigger); }});
    return true;
  }
  if (cutScene || waiting) return false;
  // Set before subscribing, because StartCutScene clears it and could be called at once.
  waiting = true;
  if (!tutorials.IsTutorialInQueueOrActive<BaseTutorial>())
    StartBetweenWindows(std::move(trigger));
  else
    tutorials.NoTutorialInQueueOrOpenObservable().Subscribe(this,
                                                            [this, trigger] { StartCutScene(*trigger); });
  return true;
}

void CutSceneManager::StartBetweenWindows(Ptr<CutSceneTrigger> trigger) {
  TheWindows().NoWindowsInQueueOrOpenObservable().Subscribe(this, [this, trigger] {
    // The end of the last window may have called another one.
    if (TheWindows().IsAnyWindowInQueueOrOpen()) return StartBetweenWindows(trigger);
    StartCutScene(*trigger);
  });
}

void CutSceneManager::StartCutScene(CutSceneTrigger& trigger) {
  // Cleared ahead of the early returns, or a scene that is dropped here would block later ones.
  waiting = false;
  // The player may have travelled on while it waited, and called it again as he came back.
  if (IsSeen(*trigger.Data)) return;
  if (trigger.Data->ExpeditionStyle && !TheMap().ExpeditionCharacter) return;
  // Saved before the scene plays, so one broken off halfway still counts as seen unless it is
  // repeatable.
  TheClientVars().SaveVar(SeenVar(trigger.Data->Id), true);
  if (trigger.Data->ExpeditionStyle)
    cutScene = New<ExpeditionCharacterCutScene>();
  else
    cutScene = New<GeneralCutScene>();
  cutScene->OnClose.Add(this, [this] { cutScene = nullptr; });
  cutScene->Init(trigger);
}

}  // namespace Ostrel
