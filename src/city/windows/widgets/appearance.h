#pragma once

#include "core/results/callback.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

// Lets an element appear when it is its turn. The clip tells the element's OnAppeared, which ends it.
class Appearance {
 public:
  void Play(platform::SceneObject& element,
            Vestra::Callback<> complete);  // never complete without an animator
  void End() { std::exchange(complete_, {})(); }

 private:
  Vestra::Callback<> complete_;
};

}  // namespace Ostrel
