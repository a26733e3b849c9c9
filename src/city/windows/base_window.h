#pragma once

#include <optional>
#include <string>

#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/panels/hud_state.h"
#include "core/results/callback.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace platform {
class Animator;
class Button;
class CanvasGroup;
class Sprite;
}  // namespace platform

namespace Ostrel {

class TutorialLock;
class WindowedTutorialStep;
class WindowManager;
enum class TutorialStepInfo;

ENUM(WindowState, Opening, Opened, Closing, Closed);

ENUM(FirstSessionTrackName, start, finish, quest_folder, quest, store, store_inset, bank, friends,
     build_party, expansion, build_lock, insufficiently_cash, insufficiently_energy, insufficiently_goods,
     insufficiently_money, inventory, storage, post, build_production, speedup, craft, ask_friends, LOAD_60,
     LOAD_100);
struct TrackData {
  FirstSessionTrackName Name;
  int Id = 0, RecepiId = 0;
};

// At the root of every window of the city. The window manager makes it, opens it, and destroys it when it has
// closed. With an animator beside it that takes the states "Open" and "Close"; without one it happens at
// once.
class BaseWindow : public platform::Component {
 public:
  static void Describe(platform::Description<BaseWindow>);
  static constexpr std::string_view TRIGGER_OPEN = "Open", TRIGGER_CLOSE = "Close";

  // --- What its template chooses
  AudioClipType OpenSound = AudioClipType::WindowOpen, CloseSound = AudioClipType::WindowClose;
  bool CloseOnClickFree = true;  // also by the back key
  bool StopScene = false;        // the map behind it becomes a still picture
  float SceneBlurRadius = 0;
  bool BackgroundFade = true;
  platform::Ptr<platform::Sprite> CustomBackgroundSprite;
  Ostrel::HudState HudState = Ostrel::HudState::OnlyTop;

  // --- Its life
  WindowState State() const { return state; }
  platform::Event<> OnStartOpen, OnOpened, OnStartClose, OnClosed;
  platform::SignalStream StartCloseObservable();  // at once for one that has begun to close

  void Open(Ostrel::WindowManager& manager, const Vestra::Callback<BaseWindow&>& initAction);
  virtual void Init() { ClearListeners(); }  // of one that is opened without data
  void Close() { Close(false); }
  void Close(bool tryCloseWithoutAnim);  // one that is still opening closes when that is over
  virtual void TryClose();
  virtual void WindowComeDown() {}   // another one opens over it,
  virtual void WindowComeOnTop() {}  // and goes again
  // The animations end with these.
  void OnAppeared();
  void OnCloseAnimationEvent();

  virtual std::optional<TrackData> GetTrackData() const { return {}; }
  virtual void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative);
  virtual void UnSetTutorial(WindowedTutorialStep&, int /*id*/, TutorialStepInfo) { UnlockAll(); }

  void Preload();
  static platform::Ref<BaseWindow> PreloadStatic(platform::SceneObject& parent, std::string_view path);

 protected:
  void OnWake() override;  // whoever overrides these two calls them first
  void OnDestroy() override;
  virtual void OnClose() {}  // it has finished closing
  virtual void PlayCloseSound();
  virtual std::string_view TriggerOpen() const { return TRIGGER_OPEN; }
  virtual std::string_view TriggerClose() const { return TRIGGER_CLOSE; }

  bool CanClose() const;
  void ClearListeners();
  void SetCloseOnClickFreeDelayed(bool value);
  void LockAll();
  void LockAllExcept(const std::vector<platform::Ref<platform::SceneObject>>& children);
  void UnlockAll();

  platform::Ref<Ostrel::WindowManager> WindowManager;
  platform::Ref<platform::CanvasGroup> canvasGroup;
  platform::Ref<platform::Animator> animator;

 private:
  void SetState(WindowState value);
  void CloseInternal();

  std::vector<platform::Ref<platform::Button>> Buttons;
  WindowState state = WindowState::Closed;
  bool closeOnOpened = false;
  platform::Ptr<TutorialLock> tutorialLock;
};

// A window that is opened with data has this beside BaseWindow.
template <class T>
struct IWindowFromData {
  virtual void Init(const T& data) = 0;

 protected:
  ~IWindowFromData() = default;
};

// The base of data that knows its window. Where somebody waits for an answer, the data also has an operation
// OnDropped() const, which gives it when the window will never open.
struct DefaultWindowInitializer {
  explicit DefaultWindowInitializer(std::string_view prefabPath, std::optional<int> entityId = {})
      : PrefabPath(prefabPath), WindowEntityId(entityId) {}

  std::string PrefabPath;
  std::optional<int> WindowEntityId;  // when it is about one thing of the map
};

struct IEntityWindow {
  virtual int EntityId() const = 0;

 protected:
  ~IEntityWindow() = default;
};

// For a window whose animator sits further in: it tells the window around it.
class WindowAnimEvents final : public platform::Component {
 public:
  static void Describe(platform::Description<WindowAnimEvents>);

  void OnAppeared() { Object().FindAbove<BaseWindow>()->OnAppeared(); }
  void OnCloseAnimationEvent() { Object().FindAbove<BaseWindow>()->OnCloseAnimationEvent(); }
};

}  // namespace Ostrel
