/*
 * Adds decorations to the player's save data and tells whether one of them is the current choice
 * at its place. A key is first resolved to its table row, which gives the area and the index of
 * the place; the save data then holds both what is owned and what is chosen there. Additions are
 * announced by a published message.
 */
#include "lobby/map/changeables/lobby_object_controller.h"

#include "core/constants/environment.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "ui/game_messages.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

LobbyObjectController::LobbyObjectController() {
  if (GlobalVars::BoardEditor) return;
  Instance = *this;
  // These two were once sold without what they stand on.
  static constexpr std::pair<std::string_view, std::string_view> bases[] = {
      {"Christmas_0_Mansion_PoolDeco", "Christmas_0_Mansion_PoolBase"},
      {"Christmas_0_Mansion_TotalFlowersDeco", "Christmas_0_Mansion_TotalFlowers"}};
  // Runs at each construction outside the board editor. Instance is set by then, so it is already
  // there when AddLobbyObject publishes.
  for (const auto& [decoration, base] : bases) {
    if (userData_->LobbyObjectData->HaveObject(decoration)) AddLobbyObject(base);
  }
}

Ref<GDELobbyObjectData> LobbyObjectController::IsLobbyObject(std::string_view key) {
  return GDEDataManager::Get<GDELobbyObjectData>(key);
}

void LobbyObjectController::AddLobbyObject(std::string_view key) {
  const auto row = IsLobbyObject(key);
  // An unknown key is reported, and nothing is added or published.
  if (!row) return AppUtils::Error(Format("Lobby object {} key value error", key));
  // The base goes in before the decoration and before the message, so whoever receives it finds
  // both owned.
  if (row->MapArea == "FrontGate" && row->ChangeableIndex == 4) AddFrontGateBase(*row);
  userData_->LobbyObjectData->AddObject(std::string(key));
  Publish(Vestra::AddLobbyObject{std::string(key)});
}

// The show piece at the gate needs a place to stand on.
void LobbyObjectController::AddFrontGateBase(const GDELobbyObjectData& decoration) {
  constexpr const char* base = "Default_FrontGate_CustomBase";
  userData_->LobbyObjectData->AddObject(base);
  // The base is also put up at once, with look 0 at index 3, beside the decoration's own index 4.
  userData_->MapData->SetChangeable(decoration.MapArea, 3, base, 0);
  if (!decoration.AdditionalLobbyObject.empty())
    userData_->LobbyObjectData->AddObject(decoration.AdditionalLobbyObject);
}

// A choice names the kind of its object and one of that kind's looks; only the base names itself.
bool LobbyObjectController::IsCurrentSelected(std::string_view key) const {
  const auto row = IsLobbyObject(key);
  const auto choice = row ? userData_->MapData->GetChangeable(row->MapArea, row->ChangeableIndex) : nullptr;
  if (!choice) return false;
  const auto kind = GDEDataManager::Get<GDEChangeableObjectData>(choice->DataKey);
  // A negative ImageIndex turns into a huge number here, so the bounds check below rejects it too.
  // With an ImageIndex of 1, the key is compared with NeedLobbyObjects[1]; without a row for the
  // kind, only DataKey can match.
  const auto look = static_cast<std::size_t>(choice->ImageIndex);
  return choice->DataKey == key ||
         (kind && look < kind->NeedLobbyObjects.size() && kind->NeedLobbyObjects[look] == key);
}

Task<> LobbyObjectController::TrySetLobbyObject(Ref<GDELobbyObjectData>, Callback<> afterFinished,
                                                Callback<>) {
  // The callback must not run while the view for choosing is still open, so it waits for that view
  // to hide.
  co_await _uiViewManager->WaitUntilHide(std::string(ChangeObjectController::ViewName));
  afterFinished();
}

bool LobbyObjectController::StartChange(std::string_view key) const {
  if (!IsLobbyObject(key)) AppUtils::Error(Format("Lobby object {} conversion failed", key));
  return false;
}

}  // namespace Vestra
