#pragma once

#include <deque>

#include "city/windows/base_window.h"

namespace Ostrel {

class MapFreeze;
class WindowBack;

// A window that somebody wants: its template, and what fills it.
class WindowRequest : public platform::Counted {
 public:
  explicit WindowRequest(std::string_view path) : PrefabPath(path) {}

  const std::string PrefabPath;
  std::optional<int> EntityId;

  virtual void Init(BaseWindow& window) { window.Init(); }
  virtual void OnDropped() {}

 protected:
  template <class Kind>
  Kind& As(BaseWindow& window) const {
    auto* kind = dynamic_cast<Kind*>(&window);
    if (!kind) RaiseWrongKind(window, typeid(Kind).name());
    return *kind;
  }

 private:
  [[noreturn]] void RaiseWrongKind(const BaseWindow& window, const char* wanted) const;
};

// All windows of the city open here, one over the other or one after the other. It also gives the device's
// back key to whoever is in front.
//
//   windows.OpenWindowOnTop(BankWindow::PREFAB_PATH);                 Init()
//   windows.OpenWindowOnTop(MessageWindow::Data(text, buttons));      Init(data), with the path of the data
//   windows.AddWindowToQueue(LevelUpWindow::PREFAB_PATH, level);      Init(level)
//   windows.AddWindowToQueue<Shop>(Shop::PREFAB_PATH, [id](Shop& shop) { shop.Show(id); });
class WindowManager final : public platform::Component {
  template <class T>
  class DataRequest;
  template <class Window, class F>
  class ActionRequest;
  template <class T>
  static constexpr bool isWindow = std::is_base_of_v<BaseWindow, T>;

 public:
  static void Describe(platform::Description<WindowManager>);
  static inline platform::Ref<WindowManager> Instance;
  void Init();     // it hears the back key from now on
  void Dispose();  // those that wait are forgotten

  // --- At once, unless the game is loading or a tutorial wants another one: then it waits
  void OpenWindowOnTop(std::string_view path, bool closeCurrent = false) {
    Open(platform::New<WindowRequest>(path), closeCurrent);
  }
  template <std::derived_from<DefaultWindowInitializer> T>
  void OpenWindowOnTop(T data) {
    Open(platform::New<DataRequest<T>>(data.PrefabPath, data), false);
  }
  template <class T>
    requires(!isWindow<T>)
  void OpenWindowOnTop(std::string_view path, T data, bool closeCurrent = false) {
    Open(platform::New<DataRequest<T>>(path, std::move(data)), closeCurrent);
  }
  template <class Window, class F>
    requires isWindow<Window>
  void OpenWindowOnTop(std::string_view path, F action, bool closeCurrent = false) {
    Open(platform::New<ActionRequest<Window, F>>(path, std::move(action)), closeCurrent);
  }
  // Opens it for each subscriber, and tells when it has opened.
  template <class T>
  platform::Stream<platform::Ref<BaseWindow>> ObserveOpenWindowOnTop(std::string_view path, T data,
                                                                     bool closeCurrent = false) {
    return ObserveOpen(platform::New<DataRequest<T>>(path, std::move(data)), closeCurrent);
  }

  // --- When no other one is open, and he neither holds a building nor listens to somebody
  void AddWindowToQueue(std::string_view path) { Enqueue(platform::New<WindowRequest>(path)); }
  template <std::derived_from<DefaultWindowInitializer> T>
  void AddWindowToQueue(T data) {
    Enqueue(platform::New<DataRequest<T>>(data.PrefabPath, data));
  }
  template <class T>
    requires(!isWindow<T>)
  void AddWindowToQueue(std::string_view path, T data) {
    Enqueue(platform::New<DataRequest<T>>(path, std::move(data)));
  }
  template <class Window, class F>
    requires isWindow<Window>
  void AddWindowToQueue(std::string_view path, F action) {
    Enqueue(platform::New<ActionRequest<Window, F>>(path, std::move(action)));
  }

  bool TryOpenNextWindow(bool shouldOpen);  // whether the first that waits may open now
  void ShowWindowsInQueue();                // the first of those that came while the game was loading
  platform::Ref<BaseWindow> OpenWindowFromStackOrQueue(std::string_view path);  // empty when it is in neither
  void CloseAllWindows(Vestra::Callback<> callback = {});
  void OnClickFreeZone();

  // --- A window counts as open from the start of its opening to the start of its closing
  platform::Ref<BaseWindow> CurrentWindow() const;
  platform::Ref<BaseWindow> FindOpenWindow(std::string_view path) const;
  bool IsAnyWindowOpen() const { return !windowsStack.empty(); }
  bool IsAnyWindowInQueue() const { return !windowsQueue.empty(); }
  bool IsAnyWindowInQueueOrOpen() const { return IsAnyWindowOpen() || MayNextWindowOpen(); }
  bool IsWindowOpen(std::string_view path) const { return static_cast<bool>(FindOpenWindow(path)); }
  bool IsWindowInQueue(std::string_view path) const { return static_cast<bool>(FindQueued(path)); }
  bool IsWindowInQueueOrOpen(std::string_view path) const {
    return IsWindowInQueue(path) || IsWindowOpen(path);
  }
  bool IsEntityWindowInQueueOrOpen(std::string_view path, int entityId) const;

  platform::Event<BaseWindow&> OnWindowOpeningStart, OnWindowOpened, OnWindowClosed;
  platform::Event<platform::Ref<BaseWindow>> OnActiveWindowChanged;  // empty: the last one is closing
  platform::Event<> OnLastWindowClosed;
  platform::Event<> OnCameraStop, OnCameraStart;  // the map becomes a still picture, and lives again
  platform::Event<> OnBackButton;                 // while a window is open
  void HideWhileMapIsStill(platform::Component& floating);  // it would stay sharp over the blurred town

  platform::Stream<platform::Ref<BaseWindow>> OnStartOpenObservable() {
    return Observe(OnWindowOpeningStart);
  }
  platform::Stream<platform::Ref<BaseWindow>> WindowOpenedObservable() { return Observe(OnWindowOpened); }
  platform::Stream<platform::Ref<BaseWindow>> WindowClosedObservable() { return Observe(OnWindowClosed); }
  platform::SignalStream LastWindowClosedObservable() { return ValuesOf(OnLastWindowClosed, *this); }
  platform::SignalStream NoWindowsInQueueOrOpenObservable();  // once; at once when it is so
  platform::Stream<std::string> EnqueredWindowObservable() const { return enqueuedWindowSubject; }
  platform::Stream<std::string> OnWindowOpenObservable();  // the paths of the open ones, then of each new one

  static bool IsPopLastByBackButton();  // a popup of the merge game has used the key,
  static bool IsAnyScreenTransition();  // or one of its screens

  platform::Ref<Ostrel::WindowBack> WindowBack;  // empty before the first window

 private:
  using Request = platform::Ptr<WindowRequest>;
  struct OpenedWindowData {
    std::string PrefabPath;
    platform::Ref<BaseWindow> Window;
  };

  void OnWake() override;
  void OnBackKey();
  platform::Stream<platform::Ref<BaseWindow>> Observe(platform::Event<BaseWindow&>& event);
  platform::Stream<platform::Ref<BaseWindow>> ObserveOpen(Request request, bool closeCurrent);

  Request FindQueued(std::string_view path) const;
  std::string PathOf(const BaseWindow& window) const;
  bool MayNextWindowOpen() const;
  void Enqueue(Request request);
  void OpenFirstInQueue();
  void Open(Request request, bool closeCurrent);
  void SubOpen(BaseWindow& window, Request request);
  void SetActiveWindow(BaseWindow& window);
  void OnStartClose(BaseWindow& window);
  void OnClosed(BaseWindow& window);
  void CloseTopWindow();
  void PutBackdropBehind(BaseWindow& window);
  void PutBackdropBehindTopmost();

  void StopCamera(float blurRadius);
  void StartCamera();

  std::vector<OpenedWindowData> windowsStack;  // the rearmost first
  std::deque<Request> windowsQueue;
  platform::Subject<std::string> enqueuedWindowSubject;
  platform::Ref<BaseWindow> replaced_;  // it closes to make way for another
  platform::Ptr<MapFreeze> screenshot;
};

template <class T>
class WindowManager::DataRequest final : public WindowRequest {
 public:
  DataRequest(std::string_view path, T data) : WindowRequest(path), data_(std::move(data)) {
    if constexpr (std::is_base_of_v<DefaultWindowInitializer, T>) EntityId = data_.WindowEntityId;
  }
  void Init(BaseWindow& window) override { As<IWindowFromData<T>>(window).Init(data_); }
  void OnDropped() override {
    if constexpr (requires { data_.OnDropped(); }) data_.OnDropped();
  }

 private:
  const T data_;
};

template <class Window, class F>
class WindowManager::ActionRequest final : public WindowRequest {
 public:
  ActionRequest(std::string_view path, F action) : WindowRequest(path), action_(std::move(action)) {}
  // A window that is only half filled opens all the same.
  void Init(BaseWindow& window) override {
    Window& typed = As<Window>(window);
    platform::Fence([&] { action_(typed); });
  }

 private:
  F action_;
};

WindowManager& TheWindows();

}  // namespace Ostrel
