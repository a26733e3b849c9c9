#pragma once

#include <string>

#include "platform/loop/task.h"

namespace platform {

// Plays what a file says that the player does, one line after the other:
//
//   wait 2                        seconds
//   tap 540 1200                  pixels from the upper left corner, as in a screenshot
//   tap Shop/Buy                  waits until this object can be touched: any "Shop", and below it "Buy"
//   hold 540 1200 1.0             seconds
//   drag 540 1200 200 1200 0.5    from, to, seconds
//   pinch 540 960 100 300 0.5     around a place; the distance of the fingers at first and at last
//   wheel -3
//   back
//   type Anna
//   confirm
//   quit                          ends the program
//
// Empty lines and those that begin with # say nothing. A wrong line raises with its number.
//
// Either as if a device had reported it, or with the real mouse.
enum class Hand { Inner, Mouse };
Task<> PlayInput(std::string script, float screenHeight, Hand hand = Hand::Inner);
void CheckInput(const std::string& script);  // raises for a wrong line, and plays nothing

}  // namespace platform
