#pragma once

#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"
#include "scene/pools/ui_pools_manager.h"

namespace platform {
class Canvas;
}

namespace Vestra {

class DialogueController;
class QuestArrowController;

struct SceneGameInitialized {};  // a new scene root has been found for the first time

// The root of the lobby's scene: what stands on the map is below it. It is hidden while a board is open.
class SceneGame final : public platform::Component {
 public:
  static void Describe(platform::Description<SceneGame>);

  static constexpr std::string_view PathPrefab = "SceneGame/SceneGame";

  // Looked up by its name until there is one. The first look tells everybody.
  static platform::Ref<SceneGame> Instance();
  static bool Exist() { return static_cast<bool>(_instance); }
  static void SetInstance();

  // What waits on behalf of the lobby ends with this: the scene root, or without one the process.
  static platform::Counted& CancellationToken();

  // --- Its coming and going

  static platform::Task<> AsyncLoadSceneGame();  // ahead of time, so that making it takes no time
  static void InstantiateSceneGame();
  void Init() {}
  static platform::Task<> DestroySelf();     // comes back when it has gone
  static platform::Task<> LoadTitleScene();  // in its place
  // The program starts without a root or a template from before.
  static void Cleanup();
  static void ReloadDomain();

  static void RemoveAllDatas();  // all that this device keeps of the player

  // --- What waits for the lobby's return from a board; each is called once.

  void AddResetEvent(Callback<> action) { resetEvent.push_back(std::move(action)); }
  void Reset();

  // --- Quests on the map. Popups and offers wait until they are over.

  bool DoingQuest = false;    // a completed quest changes the map
  bool ShowingQuest = false;  // the player is led to what a quest is about
  // Tells everybody that the quest is completed. 0: the map changes without a quest.
  platform::Task<> DoQuestEventAsync(std::string AreaKey, int questIndex);
  void SetShowingQuest(bool onOff);
  platform::Task<> WaitDoingQuestFinishedAsync();
  platform::Task<> WaitShowingQuestFinishedAsync();

  // The map is there as a whole, so there is never anything to load before the player is led to an object.
  bool IsVisibleMapObject(std::string_view key, int index) const;
  void CheckAndLoadSceneGame(std::string_view key, int index);
  void CheckAndLoadChangebleSceneGame(std::string_view key, int index);
  void CheckAndLoadSceneGameWithCallback(std::string_view key, int index, float delay, Callback<> onComplete);
  void CheckAndLoadChangebleSceneGameWithCallback(std::string_view key, int index, float delay,
                                                  Callback<> onComplete);
  // Nor is there anything to switch by hand: areas, marks and objects follow the save.
  void ShowHideArea() {}
  void ShowHideQuestMark() {}
  void ApplicationAddressableVar(std::string_view /*key*/) {}
  platform::Task<> SetPlaceableObj(std::string AreaKey, std::vector<int> ObjIndexes, bool ObjOnOff);
  platform::Task<> SetPlaceableRollback(std::string AreaKey, std::vector<int> ObjIndexes, bool ObjOnOff);
  // Whether the map plays something for a quest that is not completed yet: it never does.
  platform::Task<bool> TryQuestEventAsync(std::string AreaKey, int ObjIndex, bool ObjOnOff);

  platform::Ref<DialogueController> dialogueManager;
  platform::Ref<QuestArrowController> questMarkManager;
  platform::Ref<UIPoolsManager> gamePools;
  platform::Ref<platform::Canvas> SceneGameCanvas;  // stands on the map: texts float up there

  // --- For developers

  bool Test_CameraOff = false;
  bool Test_DialogueOff = false;
  bool test_dateTime_enabled = false;  // the clock of the game goes ahead by these
  double test_deltaTimeHour = 0;
  double test_deltaTimeMinute = 0;
  // The area of the last quest; empty until it is first asked for.
  static inline std::string newMap;
  static void SetNewMap();

 private:
  void OnStart() override;

  static inline platform::Ref<SceneGame> _instance;
  std::vector<Callback<>> resetEvent;
};

}  // namespace Vestra
