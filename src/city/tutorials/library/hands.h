#pragma once

#include "merge/guide/guide_hand.h"

// How the city's tutorials hold the hand of the merge game's guide.
namespace Ostrel::Hands {

inline Vestra::HandOptions OnBuilding() { return {.offset = {0, 50}}; }
inline Vestra::HandOptions FromAboveRight() {
  return {.offset = {20, 30}, .moveTo = {{70, 100}}, .angle = 105};
}
inline Vestra::HandOptions FromAboveLeft() {
  return {.offset = {-45, 30}, .moveTo = {{-130, 110}}, .angle = 85, .isFlip = true};
}
inline Vestra::HandOptions FromBelow() {
  return {.offset = {180, -100}, .moveTo = {{180, -198}}, .angle = -45};
}

}  // namespace Ostrel::Hands
