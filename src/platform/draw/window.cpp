#include "platform/draw/window.h"

#include <SDL.h>

#include <algorithm>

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
  Window::Pace pace;
  DrawList list;
  Ptr<Tie> events, drawing;
};

State& Now() {
  static State state;
  return state;
}

// Some video drivers have windows and events, but no screen.
bool IsSeen() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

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

void Pause(bool paused) {
  if (paused == Application::IsPaused()) return;
  Voice::PauseAll(paused);
  Application::Pause(paused);
}

// Heard when it happens, not when the queue is read: the system may stop the program right after it.
int HearBackground(void*, SDL_Event* event) {
  if (event->type == SDL_APP_WILLENTERBACKGROUND) Pause(true);
  if (event->type == SDL_APP_DIDENTERFOREGROUND) Pause(false);
  return 0;
}

void Take(const SDL_Event& event) {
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

void TakeEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
}

void Render() {
  CurrentGraphics().Clear(0, Color::Black);
  CurrentGraphics().Draw(0, Now().list.Content());
}

void Draw() {
  DrawList& list = Now().list;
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

// Upright, in nine tenths of the height that panels leave free: the title needs some too.
SDL_Point SizeForScreen() {
  SDL_Rect room{0, 0, 1280, 720};
  SDL_GetDisplayUsableBounds(0, &room);
  const int height = room.h * 9 / 10;
  return {std::min(height * 9 / 16, room.w), height};
}

SDL_Window* OpenOnScreen(const Window::Wishes& wishes) {
  PrepareInput();
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
  SDL_AddEventWatch(HearBackground, nullptr);
  const SDL_Point size = wishes.width > 0 ? SDL_Point{wishes.width, wishes.height} : SizeForScreen();
  constexpr Uint32 kPlain = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  for (const Uint32 flags : {IsSeen() ? kPlain | SDL_WINDOW_OPENGL : kPlain, kPlain}) {
    SDL_Window* window =
        SDL_CreateWindow("Town", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y, flags);
    if (window) return window;
  }
  return nullptr;
}

}  // namespace

void Window::Open(const Wishes& wishes) {
  Close();
  State& now = Now();
  now.open = true, now.closed = false;
  now.size = Vector2(wishes.width, wishes.height);
  if (wishes.shown) now.window = OpenOnScreen(wishes);
  UseGraphics(now.window && IsSeen() ? now.window : nullptr, wishes.width, wishes.height);
  if (now.window) {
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
  UseGraphics(nullptr, int(now.size.x), int(now.size.y));
  if (now.window) SDL_DestroyWindow(now.window);
  now.window = nullptr;
}

bool Window::IsOnScreen() { return Now().window && IsSeen(); }

void Window::Alert(const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Town", text.c_str(), Now().window);
}

void Window::WaitInPause() {
  constexpr int kMilliseconds = 250;
  if (SDL_Event event; SDL_WaitEventTimeout(&event, kMilliseconds)) Take(event);
}

void Window::SetPace(const Pace& pace) {
  Now().pace = pace;
  if (!Now().window) return;
  if (SDL_GL_GetCurrentContext()) SDL_GL_SetSwapInterval(pace.waitsForScreen ? 1 : 0);
  pace.keepsScreenAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

double Window::SecondsPerFrame() { return 1.0 / Now().pace.framesPerSecond; }

void Window::Minimise() {
  if (Now().window) SDL_MinimizeWindow(Now().window);
}

Vector2 Window::Size() { return Now().size; }
bool Window::WasClosed() { return Now().closed; }

Event<>& Window::OnResize() {
  static Event<> event;
  return event;
}

Event<DrawList&>& Window::OnDraw() {
  static Event<DrawList&> event;
  return event;
}

void Window::Resize(int width, int height) {
  if (Now().window) return SDL_SetWindowSize(Now().window, width, height);
  TakeSize(width, height);
}

void Window::DrawNow() { Draw(); }

Bitmap Window::Picture() {
  if (!Now().drawing || Now().list.IsStale()) Draw();
  Render();
  return CurrentGraphics().Read(0);
}

}  // namespace platform
