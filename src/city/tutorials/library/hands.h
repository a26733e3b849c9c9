#pragma once

#include "city/tutorials/steps/ui_steps.h"
#include "merge/guide/guide_hand.h"
#include "platform/stream/timing.h"
#include "ui/screens/screen_controller.h"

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

inline void ShowOnHud(std::string_view way, const Vestra::HandOptions& hand) {
  if (const auto element = HudTutorialStep::Find(way)) Vestra::GuideHandClick::Spawn(*element, hand);
}

// A level may also be reached on a board, where the hand would point at nothing: it waits for the city, and
// until the change of the screen is over, which takes every hand away.
inline void ShowInCity(TutorialStep& step, platform::SceneObject& element, const Vestra::HandOptions& hand) {
  Vestra::ScreenController::Instance->ScreenState().Values().DelayFrames(2).Subscribe(
      step, [element = platform::Ref(element), hand](Vestra::ScreenState screen) {
        if (screen == Vestra::ScreenState::Lobby) Vestra::GuideHandClick::Spawn(*element, hand);
      });
}

}  // namespace Ostrel::Hands
