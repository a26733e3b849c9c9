/*
 * Opens the one window and runs it through the frames. Open ties TakeEvents to the beginning of a
 * frame and Draw to its drawing phase; Close cuts both ties and goes back to graphics without a
 * window. What they share lies in the State that Now returns. Events change the size, the pause
 * and the closed flag, while Draw gathers a list from cameras and listeners and renders it where
 * there is a screen. Elsewhere the list is only gathered, and Picture renders it when asked.
 */
#include "platform/draw/window.h"

#include <SDL.h>
#include <SDL_image.h>
#include <pthread.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <cstdlib>

#include "platform/draw/sprite.h"
#include "platform/draw/window_place.h"
#include "platform/draw/world/camera.h"
#include "platform/input/sdl_input.h"
#include "platform/loop/frame.h"
#include "platform/object/errors.h"
#include "platform/scenes/application.h"
#include "platform/sound/voice.h"

namespace platform {
namespace {

struct State {
  SDL_Window* window = nullptr;
  Vector2 size{1080, 1920};
  bool open = false, closed = false;
  std::string place;  // the file that remembers it
  // Outlasts Close: the next Open with a window applies it again.
  Window::Pace pace;
  bool isInStep = false;      // with the screen
  bool wasMaximised = false;  // before it filled the screen
  double slept = 0;           // by the computer
  DrawList list;
  Ptr<Tie> events, drawing;
};

State& Now() {
  static State state;
  return state;
}

// Some video drivers have windows and events, but no screen.
bool IsSeen() {
  // SDL gives null here until its video part has started, so callers start that or look for a
  // window first.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

// Empty and unchanged sizes are dropped, so listeners hear of a new size once. They are told last,
// when the device already has it.
void TakeSize(int width, int height) {
  if (width <= 0 || height <= 0 || Vector2(width, height) == Now().size) return;
  Now().size = Vector2(width, height);
  CurrentGraphics().Resize(width, height);
  Window::OnResize().RaiseFenced();
}

void FollowSize() {
  int width = 0, height = 0;
  SDL_GetWindowSizeInPixels(Now().window, &width, &height);
  TakeSize(width, height);
}

void KeepScreenAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void Pause(bool paused) {
  // Minimised and hidden may both arrive for one act; the second finds nothing to change.
  if (paused == Application::IsPaused()) return;
  KeepScreenAwake(Now().pace.keepsScreenAwake && !paused);
  Voice::PauseAll(paused);
  Application::Pause(paused);
}

// Heard when it happens, not when the queue is read: the system may stop the program right after it.
int HearBackground(void*, SDL_Event* event) {
  if (event->type == SDL_APP_WILLENTERBACKGROUND) Pause(true);
  if (event->type == SDL_APP_DIDENTERFOREGROUND) Pause(false);
  return 0;
}

bool IsFull(SDL_Window* window) { return (SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN) != 0; }

void KeepPlace() {
  if (!Now().place.empty()) Fence([] { KeepWindowPlace(Now().place, Now().window); });
}

// Meanwhile some desktops forget that the window was maximised, and the screen on which it was may have gone.
void FillScreen(bool fill) {
  State& now = Now();
  if (fill) {
    // Asked before the switch, because a window that fills the screen no longer shows what size
    // and state it had.
    now.wasMaximised = (SDL_GetWindowFlags(now.window) & SDL_WINDOW_MAXIMIZED) != 0;
    KeepPlace();
  }
  SDL_SetWindowFullscreen(now.window, fill ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (fill) return;
  if (!now.place.empty()) {
    const WindowPlace place = FindWindowPlace(now.place);
    SDL_SetWindowSize(now.window, place.width, place.height);
    SDL_SetWindowPosition(now.window, place.x, place.y);
  }
  if (now.wasMaximised) SDL_MaximizeWindow(now.window);
}

// F11 and Alt+Enter.
bool AsksForFullScreen(const SDL_Event& event) {
  if (event.type != SDL_KEYDOWN) return false;
  const SDL_Keysym& key = event.key.keysym;
  return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && (key.mod & KMOD_ALT) != 0);
}

void Take(const SDL_Event& event) {
  if (AsksForFullScreen(event)) {
    // A held key repeats and would switch back and forth, so its repeats are swallowed without
    // effect.
    if (event.key.repeat == 0) FillScreen(!IsFull(Now().window));
    return;
  }
  if (TakeInput(event)) return;
  if (event.type == SDL_QUIT) Now().closed = true;
  if (event.type != SDL_WINDOWEVENT) return;
  switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return FollowSize();
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return Application::Focus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return Application::Focus(false);
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      return Pause(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
      return Pause(false);
    default:
      return;
  }
}

// Shows a picture at every refresh of the screen, or at every second one of a quick screen.
void KeepStep() {
  State& now = Now();
  now.isInStep = false;
  if (!SDL_GL_GetCurrentContext()) return;
  SDL_DisplayMode mode{};
  SDL_GetWindowDisplayMode(now.window, &mode);
  // A screen of 144 refreshes and a pace of 60 give 2.4, rounded to every second refresh, so 72
  // pictures a second. A screen whose rate is unknown reports 0, which becomes 1.
  const int refreshes =
      std::max(int(std::lround(float(mode.refresh_rate) / float(now.pace.framesPerSecond))), 1);
  now.isInStep =
      SDL_GL_SetSwapInterval(now.pace.waitsForScreen ? refreshes : 0) == 0 && now.pace.waitsForScreen;
}

// The one clock goes on then, the other stands still.
double SecondsAsleep() {
  const auto seconds = [](clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
  };
  return seconds(CLOCK_BOOTTIME) - seconds(CLOCK_MONOTONIC);
}

void RenewGraphics() {
  const State& now = Now();
  if (!SDL_GL_GetCurrentContext()) return;
  UseGraphics(now.window, int(now.size.x), int(now.size.y));
  KeepStep();
  Window::OnLost().RaiseFenced();
}

// The computer has slept. Its card may have forgotten the textures, and the program learns that it was away.
void WakeUp() {
  RenewGraphics();
  if (Application::IsPaused()) return;
  // A pause that ends at once, so that whatever reacts to pauses notices the time away.
  Pause(true);
  Pause(false);
}

void TakeEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
  constexpr double kNap = 1;
  const double slept = SecondsAsleep();
  // The new value is stored in any case, so one sleep is noticed once. Going from 40 to 41.5
  // seconds wakes up, from 40 to 40.5 does not.
  if (std::exchange(Now().slept, slept) + kNap < slept) WakeUp();
}

void Render() {
  CurrentGraphics().Clear(0, Color::Black);
  CurrentGraphics().Draw(0, Now().list.Content());
}

void Draw() {
  DrawList& list = Now().list;
  // Must come before the list is filled, as it may give places on the pages to other pictures or
  // empty the pages. Places put into the list after it hold until the next Tidy.
  Pages::Tidy();
  list.Clear();
  list.view = {};
  Camera::DrawAll(list);
  list.view = {};
  Window::OnDraw().RaiseFenced(list);
  if (!Now().window || !IsSeen()) return;
  Render();
  CurrentGraphics().Present();
}

// Asked over a network, the other computer's card ends the program with an error.
bool HasOwnScreen() {
  if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return true;
  const char* const display = std::getenv("DISPLAY");
  // So ":0" and "unix:0" are screens of this computer, while "localhost:10.0", as ssh sets it, is
  // not.
  const std::string_view host = display ? display : "";
  return host.empty() || host.starts_with(':') || host.starts_with('/') || host.starts_with("unix:");
}

void ShowIcon(SDL_Window* window) {
  const std::string file = Sprite::Load("program_icon")->Picture().Pixels().Png();
  // The stream only points into file, which has to live until the image is read. The 1 closes the
  // stream.
  SDL_Surface* const icon = IMG_Load_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1);
  SDL_SetWindowIcon(window, icon);
  SDL_FreeSurface(icon);
}

SDL_Window* OpenOnScreen(const Window::Wishes& wishes) {
  PrepareInput();
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // other windows go on as they were
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");            // where we draw, the card could not
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
  SDL_AddEventWatch(HearBackground, nullptr);
  WindowPlace place{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, wishes.width, wishes.height};
  if (!wishes.place.empty()) place = FindWindowPlace(wishes.place);
  Now().wasMaximised = place.isMaximised;
  const Uint32 plain = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                       (place.isMaximised ? SDL_WINDOW_MAXIMIZED : 0) |
                       (place.isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  // If a window with OpenGL cannot be made, one without it is tried. Null in the end lets the
  // program go on without a window.
  for (const Uint32 flags : {IsSeen() && HasOwnScreen() ? plain | SDL_WINDOW_OPENGL : plain, plain}) {
    SDL_Window* window = SDL_CreateWindow("Town", place.x, place.y, place.width, place.height, flags);
    if (!window) continue;
    ShowIcon(window);
    return window;
  }
  return nullptr;
}

}  // namespace

void Window::Open(const Wishes& wishes) {
  Close();
  State& now = Now();
  now.open = true, now.closed = false;
  now.size = Vector2(wishes.width, wishes.height);
  now.place = wishes.place;
  now.slept = SecondsAsleep();
  if (wishes.shown) now.window = OpenOnScreen(wishes);
  UseGraphics(now.window && IsSeen() ? now.window : nullptr, wishes.width, wishes.height);
  if (now.window) {
    // Comes after UseGraphics, since the step needs a current OpenGL context and FollowSize passes
    // the real size on to the device.
    SetPace(now.pace);
    FollowSize();
    now.events = During(Phase::Begin).Add(Platform(), [] { TakeEvents(); });
  }
  if (wishes.drawsEachFrame) now.drawing = During(Phase::Draw).Add(Platform(), [] { Draw(); });
}

void Window::Close() {
  State& now = Now();
  if (!now.open) return;
  SDL_DelEventWatch(HearBackground, nullptr);
  if (now.events) now.events->Cut();
  if (now.drawing) now.drawing->Cut();
  now.events = now.drawing = nullptr;
  now.list.Clear();
  now.open = false;
  // The graphics let go of the window before it is destroyed, and its place is kept while SDL can
  // still be asked for it.
  UseGraphics(nullptr, int(now.size.x), int(now.size.y));
  if (!now.window) return;
  KeepPlace();
  SDL_DestroyWindow(std::exchange(now.window, nullptr));
}

bool Window::IsOnScreen() { return Now().window && IsSeen(); }

void Window::Alert(const std::string& text) {
  // SDL would note these signals for a loop that isn't there. The box may belong to a process of its own,
  // which ends with this one.
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, SIG_DFL);
  // Runs in the child after each later fork, since a child does not inherit this setting. It asks
  // for SIGTERM when the parent ends, and the handling reset above lets that signal end the child.
  pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Town", text.c_str(), Now().window);
}

void Window::WaitInPause() {
  constexpr int kMilliseconds = 250;
  // The event goes through Take like all others, so a restored window ends the pause. The time
  // limit gives control back to the caller even if nothing happens.
  if (SDL_Event event; SDL_WaitEventTimeout(&event, kMilliseconds)) Take(event);
}

void Window::SetPace(const Pace& pace) {
  Now().pace = pace;
  if (!Now().window) return;
  KeepScreenAwake(pace.keepsScreenAwake);
  KeepStep();
}

void Window::WaitForNextFrame(double began) {
  // At 60 frames a second a frame has 16.7 ms. If 5 have passed, 11.7 are left, and they are slept
  // even in step: more than 8.3 left shows that the screen did not hold the frame back. With 3
  // left, only a window out of step sleeps.
  const double frame = 1.0 / Now().pace.framesPerSecond, rest = began + frame - RealTime();
  // Some cards only say that they wait for the screen, or stop doing it behind other windows.
  if (rest > (Now().isInStep ? frame / 2 : 0)) usleep(useconds_t(rest * 1e6));
}

Vector2 Window::Size() { return Now().size; }
bool Window::WasClosed() { return Now().closed; }

Vector2 Window::OnDesktop(Vector2 pixel) {
  int x = 0, y = 0, width = 0, height = 0;
  if (Now().window)
    SDL_GetWindowPosition(Now().window, &x, &y), SDL_GetWindowSize(Now().window, &width, &height);
  // Pixels count upwards from the lower edge, the desktop downwards. For a window of 540 x 960 at
  // (100, 50) with 1080 x 1920 pixels, (200, 1820) gives (200, 100). Without a window the result
  // is (0, 0).
  const Vector2 perPixel = Vector2(width, height) / Size();
  return {x + pixel.x * perPixel.x, y + (Size().y - pixel.y) * perPixel.y};
}

Event<>& Window::OnResize() {
  static Event<> event;
  return event;
}

Event<>& Window::OnLost() {
  static Event<> event;
  return event;
}

Event<DrawList&>& Window::OnDraw() {
  static Event<DrawList&> event;
  return event;
}

void Window::Resize(int width, int height) {
  // The size in Now follows later, with the event that SDL sends for the change.
  if (Now().window) return SDL_SetWindowSize(Now().window, width, height);
  TakeSize(width, height);
}

void Window::DrawNow() { Draw(); }

Bitmap Window::Picture() {
  if (!Now().drawing || Now().list.IsStale()) Draw();
  // Needed even when the list is fresh: after Present the buffer behind the window need not hold
  // the picture, and without a screen Draw has rendered nothing.
  Render();
  return CurrentGraphics().Read(0);
}

}  // namespace platform
