#pragma once

#include <string_view>

#include "platform/object/math.h"
#include "platform/object/random.h"

union SDL_Event;

namespace Journeys {

// The hand on the player's mouse and keys. The window hears of it as of any other: by many reports a frame.
// It moves before it presses and after it has let go, and trembles while it holds. Places are pixels, counted
// from the lower left corner; a held mouse may leave the window.
class Hand {
 public:
  void TakesMouse();  // of the window that has just been opened

  platform::Vector2 Place() const { return place_; }
  void MovesTo(platform::Vector2 place, float seconds);  // by all reports of that time
  void Presses();
  void LetsGo();
  bool Holds() const { return presses_; }
  void Trembles(float seconds);  // while it holds a button down
  void TurnsWheel(float notches);

  void Types(std::string_view text);
  void Strikes(int key, bool withControl = false);

 private:
  void Reports(SDL_Event& event);
  void IsAt(platform::Vector2 place);
  float Within(float most) { return static_cast<float>(2 * chance_.Next() - 1) * most; }

  unsigned window_ = 0;
  platform::Vector2 place_;
  platform::Vector2 way_;  // since the last report
  bool presses_ = false;
  float reportsPerSecond_ = 125;
  platform::Random chance_{1};
};

}  // namespace Journeys
