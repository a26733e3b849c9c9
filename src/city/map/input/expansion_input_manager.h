#pragma once

#include <string>

#include "city/map/input/input_manager.h"

namespace Ostrel {

// The input of all locations but expeditions: a tap on land that the player does not have offers it to him.
class ExpansionInputManager final : public InputManager {
 public:
  void OnBuildingModeOn() override;
  void OnBuildingModeOff() override;

 private:
  void OnClearSelection() override { SelectExpansion({}); }
  bool CanClickOnMapObject(Entity& entity) override;
  bool CheckBackgroundClick() override;

  void SelectExpansion(std::optional<int> id);
  static std::optional<std::string> WhatIsMissingFor(int id);
  static void SetExpansionMsg(const platform::Vector3& pixelsPos, std::string text);

  std::optional<int> selectedExpansion;  // until the next press
};

}  // namespace Ostrel
