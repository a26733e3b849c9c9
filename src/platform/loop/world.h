#pragma once

#include <doctest/doctest.h>

#include "platform/files/folders.h"
#include "platform/loop/frame.h"
#include "platform/loop/time.h"
#include "platform/scenes/scene.h"

namespace platform {

// A program driven by hand, for tests: nothing moves by itself. At its end it fails for errors that nobody
// took and for objects that are left over.
class World {
 public:
  World() {
    StartWithEmptyFolders();
    Platform();
    Process();
    Program();
    Sweep();
    platform::TakeErrors();
    before_ = LivingObjects();
  }
  ~World() {
    Process().Untie();
    Scenes::DestroyAll();
    Program().Untie();
    Frame();
    Frame();  // for what finds out now that its object has gone
    for (const std::string& error : TakeErrors()) FAIL_CHECK("an error that nobody took: ", error);
    if (LivingObjects() > before_) {
      std::string names;
      for (const std::string& name : YoungestObjects(LivingObjects() - before_)) names += "\n  " + name;
      FAIL_CHECK("objects are left over:", names);
    }
  }

  // Time passes on all clocks.
  void Frame(float step = 1 / 60.0f) {
    clock.Move(TimeSpan::Seconds(step));
    RunFrame(step);
  }
  // Frames for so many seconds.
  void Run(float seconds) {
    const int frames = static_cast<int>(seconds * 60 + 0.5f);
    for (int i = 0; i < frames; ++i) Frame();
  }
  std::vector<std::string> TakeErrors() { return platform::TakeErrors(); }

  // The wall clock, which stands still until it is moved.
  HandDrivenClock clock;

 private:
  std::size_t before_;
};

}  // namespace platform
