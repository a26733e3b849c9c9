#pragma once

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/scenes/component.h"

// What follows the running game without being seen.
namespace Vestra {

class MergeBoardController;
class ScreenController;
class UserData;

// Counts the time spent in the lobby and on each board. A visit counts when it ends.
class AppEventScreenController final : public platform::Implements<platform::IInitialize> {
 public:
  void Initialize() override;

 private:
  void OnChangeScreen(MergeBoardIdent left, int seconds);

  platform::Need<MergeBoardController> _mergeBoardManager;
  platform::Need<UserData> userData_;
};

// Tells the analytics when the board is full, or nearly.
class GameAppEventController final : public platform::Implements<platform::IInitialize> {
 public:
  void Initialize() override;

 private:
  void BoardCheck();

  platform::Need<MergeBoardController> _boardManager;
};

// Lets go of unused pictures, at most every three minutes.
class MemoryGCController final : public platform::Implements<platform::IInitialize> {
 public:
  void Initialize() override;
  static void GCCollect();

 private:
  platform::Need<ScreenController> _screenManager;
};

// Leaves the program's life in the crash reports.
class FirebaseLogger final : public platform::Component {
 public:
  static void Describe(platform::Description<FirebaseLogger>);

 private:
  static void Note(std::string_view line);
  void OnWake() override { Note("Awaked"); }
  void OnEnable() override { Note("OnEnabled"); }
  void OnDisable() override { Note("OnDisabled"); }
  void OnDestroy() override { Note("OnDestroyed"); }
  void OnPause(bool paused) override { Note(paused ? "OnPaused True" : "OnPaused False"); }
  void OnQuit() override { Note("OnQuit"); }
};

}  // namespace Vestra
