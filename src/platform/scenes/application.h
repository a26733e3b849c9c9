#pragma once

#include <string_view>
#include <vector>

#include "platform/stream/event.h"

namespace platform {

// The program as a whole: its start, its end and its way to the background. Components hear of it by their
// callbacks, all others by these events, right after the components.
class Application {
 public:
  enum class Moment { Earliest, BeforeFirstScene, AfterFirstScene };  // its objects are awake
  struct StartHook {
    Moment moment;
    void (*run)();
  };
  // An error ends only the hook that raised it.
  static void Start(std::string_view firstScene, std::vector<StartHook> hooks);

  // What the handlers do must be done when these return: the system may stop the program at once. No frames
  // run while it is paused.
  static void Pause(bool paused);
  static void Focus(bool focused);
  static bool IsPaused();

  static void Quit();  // after the current frame
  static bool IsQuitting();
  static void End();  // everybody hears that it ends, then all is destroyed

  static Event<bool>& OnPause();
  static Event<bool>& OnFocus();
  static Event<>& OnQuit();
};

}  // namespace platform
