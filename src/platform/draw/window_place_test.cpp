/*
 * Checks with real SDL windows and displays that a window's place goes through its file and comes
 * back whole on the screen. Each case gets a fixture of its own, which starts SDL's video part and
 * deletes the file afterwards.
 */
#include "platform/draw/window_place.h"

#include <SDL.h>

#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

using namespace platform;

namespace {

struct Desktop : World {
  Desktop() {
    REQUIRE(SDL_InitSubSystem(SDL_INIT_VIDEO) == 0);
    SDL_GetDisplayBounds(0, &screen);
  }
  ~Desktop() {
    DeleteFile(file);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  void CheckWholeOnScreen(const WindowPlace& place) const {
    CHECK(place.x >= 0);
    CHECK(place.y >= 0);
    CHECK(place.x + place.width <= screen.w);
    CHECK(place.y + place.height < screen.h);  // there is a title, too
  }

  SDL_Rect screen{};
  const std::string file = InFolder(Folders().home, "window.json");
};

}  // namespace

TEST_CASE_FIXTURE(Desktop, "a first window takes most of a wide screen, and lies on it whole") {
  const WindowPlace place = FindWindowPlace(file);
  CheckWholeOnScreen(place);
  // On a screen of 1080 rows without panels, 40 go to the title and 0.9 of the rest is 936, above
  // the 864 asked for here.
  CHECK(place.height > screen.h * 8 / 10);
  CHECK(place.width > place.height);
}

TEST_CASE_FIXTURE(Desktop, "a window comes back where it was, or as near as today's screen allows") {
  SDL_Window* const window = SDL_CreateWindow("Town", 60, 70, 300, 400, 0);
  KeepWindowPlace(file, window);
  SDL_DestroyWindow(window);
  const WindowPlace place = FindWindowPlace(file);
  CHECK(place.x == 60);
  CHECK(place.y == 70);
  CHECK(place.width == 300);
  CHECK(place.height == 400);

  // The middle of this window is (7000, 600). Where no screen shows that point the first one
  // counts; the size is cut to its room and the corner moved into it.
  WriteFile(file, R"({"x": 5000, "y": -900, "width": 4000, "height": 3000})");
  CheckWholeOnScreen(FindWindowPlace(file));
}

TEST_CASE_FIXTURE(Desktop, "a window that fills the screen still knows that it was maximised") {
  // Filling the screen leaves the kept flag alone, so this 1 must survive. The file has no size,
  // but the flags are read before that leads to a first place.
  WriteFile(file, R"({"maximised": 1})");
  SDL_Window* const window = SDL_CreateWindow("Town", 0, 0, 300, 400, SDL_WINDOW_FULLSCREEN_DESKTOP);
  KeepWindowPlace(file, window);
  SDL_DestroyWindow(window);
  const WindowPlace place = FindWindowPlace(file);
  CHECK(place.isFull);
  CHECK(place.isMaximised);
}
