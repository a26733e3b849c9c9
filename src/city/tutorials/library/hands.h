#pragma once

#include "city/tutorials/steps/ui_steps.h"
#include "merge/guide/guide_hand.h"

// How the city's tutorials hold the hand of the merge game's guide.
namespace Ostrel::Hands {

inline Vestra::HandOptions OnBuilding() { return {.offset = {0, 120}}; }
inline Vestra::HandOptions FromAboveRight() { return {.offset = {40, 50}, .moveTo = {{134, 110}}, .angle = 60}; }
inline Vestra::HandOptions FromAboveLeft() {
  return {.offset = {-45, 30}, .moveTo = {{-168, 122}}, .angle = 70, .isFlip = true};
}
inline Vestra::HandOptions FromBelow() { return {.offset = {180, -100}, .moveTo = {{180, -198}}, .angle = -45}; }

inline void ShowOnHud(std::string_view way, const Vestra::HandOptions& hand) {
  if (const auto element = HudTutorialStep::Find(way)) Vestra::GuideHandClick::Spawn(*element, hand);
}

}  // namespace Ostrel::Hands
