/*
 * Turns taps on bare ground into offers of land, and shows the grid of expansions while the
 * building mode lasts. A tap goes from the pointer to an isometric place and from there to an
 * expansion id, which becomes the selection and gets a border. What stands in the way of buying is
 * then told in a message; otherwise the purchase tooltip opens. The selection is kept here and is
 * dropped when the base class clears its own through OnClearSelection.
 */
#include "city/map/input/expansion_input_manager.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/entities/entity.h"
#include "city/entities/placing/isometric_data_kinds.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/messages/message_controller.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/input/tutorial_gate.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

void ExpansionInputManager::OnBuildingModeOn() {
  InputManager::OnBuildingModeOn();
  TheMap().Expansions->ShowGrid(true);
}

void ExpansionInputManager::OnBuildingModeOff() {
  // Read before the base class handles the switch, so that a call outside the building mode leaves
  // the grid alone.
  const bool wasBuilding = InputMode() == InputMode::Building;
  InputManager::OnBuildingModeOff();
  if (wasBuilding) TheMap().Expansions->ShowGrid(false);
}

bool ExpansionInputManager::CanClickOnMapObject(Entity& entity) {
  return !entity.Data->MapData.NeedUnlockedExpansion || SpecZoneIsometricData::IsSpecial(entity.Id()) ||
         TheMap().Expansions->IsExpansionUnlockedByPosition(entity.IsometricData->Position());
}

void ExpansionInputManager::SelectExpansion(std::optional<int> id) {
  // The old border goes before the new one is asked for, so this class keeps one at a time. An
  // empty id only clears.
  if (selectedExpansion) TheMap().Expansions->DestroyExpansionBorder(*selectedExpansion);
  selectedExpansion = id;
  if (id) TheMap().Expansions->GetExpansionBorder(*id);
}

// True when the tap met no land to offer; false when it ended in a message or an offer, or when
// land may not be tapped at all.
bool ExpansionInputManager::CheckBackgroundClick() {
  if (TheMap().IsFriend || !TutorialGate::LetsTapLand()) return false;
  if (TheEntityActions().SelectedEntity() || (WasSomethingHere() && !TutorialGate::IsActive())) return true;
  const std::string& location = TheMap().CurrentLocation->Id;
  const auto id = Expansions::GetExistingExpansionIdByPosition(
      MapUtils::MakeIsometricFromPixels(PointerInWorld()), location);
  if (!id) return true;

  const ProfileController& profile = TheProfile();
  const Vector3 pixel = MapUtils::MakePixelsFromIsometric(Expansions::GetExpansionPosition(*id));
  // A location with a lock object skips the checks of ownership, level and building, as well as
  // the border, and goes straight to the tooltip.
  if (!profile.LocationsController->GetLocationModel(location).LockObject()) {
    if (profile.ExpansionsManager->IsExpansionUnlocked(*id)) return true;
    SelectExpansion(id);
    if (const auto missing = WhatIsMissingFor(*id)) {
      SetExpansionMsg(pixel, *missing);
      return false;
    }
  }
  TheActionTooltips().CreateTooltip(ActionTooltipType::BuyExpansion,
                                    *New<ExpansionTooltipTarget>(*id, pixel));
  return false;
}

// Nothing when it can be bought, if need be together with its level. A building can't be paid off.
std::optional<std::string> ExpansionInputManager::WhatIsMissingFor(int id) {
  ExpansionsManager& land = TheExpansions();
  if (land.IsExpansionLockedByLevel(id)) {
    const int level = land.GetExpansionCostData(id)->Level;
    // A level that can be paid off is no hindrance: with a cost of 0 the player reads which level
    // he needs, with a cost of 5 the check moves on to the building.
    if (land.GetExpansionUnlockLevelCostData(level) < 1)
      return Localization::LocEx("#NEED #NEED_LEVEL", level);
  }
  const std::optional<int> buildingId = land.IsExpansionLockedByBuilding(id);
  if (!buildingId) return {};
  return Localization::LocEx("#EXPANSION_NEED_BUILDING", Localization::GetEntityNameTag(*buildingId));
}

void ExpansionInputManager::SetExpansionMsg(const Vector3& pixelsPos, std::string text) {
  constexpr Vector3 kToTheMiddle(0, -250);
  if (const auto message = MessageController::Instance->DoCanvasOneLineMessage(pixelsPos + kToTheMiddle)) {
    message->SetText(std::move(text));
  }
  // An offer still open from an earlier tap would otherwise stay beside the message that denies
  // the purchase.
  if (const auto offer = TheActionTooltips().ExpansionTooltip()) offer->Close();
}

}  // namespace Ostrel
