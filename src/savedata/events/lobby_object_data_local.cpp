#include "savedata/events/lobby_object_data_local.h"

#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

DESCRIBE(LobbyObjectDataLocal) { FIELDS(LobbyObjects, InteractiveDialogueIndex); }
DESCRIBE(LobbyObjectDataLocal::LobbyObjectDetailData) { FIELDS(IsNew, IsEverChosen, GetTime); }
DESCRIBE(LobbyObjectDataLocal::InteractiveDialogueData) { FIELDS(index, latestInteractTime); }

void LobbyObjectDataLocal::AddObject(const std::string& key) {
  if (!HaveObject(key)) LobbyObjects[key] = {.IsNew = true, .GetTime = AppUtils::GetGameTime()};
}

bool LobbyObjectDataLocal::IsNewObject(std::string_view key) const {
  const auto found = LobbyObjects.find(key);
  return found != LobbyObjects.end() && found->second.IsNew;
}

void LobbyObjectDataLocal::SelectObject(std::string_view key) {
  const auto found = LobbyObjects.find(key);
  if (found != LobbyObjects.end()) found->second.IsNew = false;
}

bool LobbyObjectDataLocal::IsEverChosenObject(std::string_view key) const {
  const auto found = LobbyObjects.find(key);
  return found != LobbyObjects.end() && found->second.IsEverChosen;
}

void LobbyObjectDataLocal::ChooseObject(std::string_view key) {
  const auto found = LobbyObjects.find(key);
  if (found != LobbyObjects.end()) found->second.IsEverChosen = true;
}

void LobbyObjectDataLocal::SetInteractiveDialogueIndex(const std::string& key, int index) {
  InteractiveDialogueIndex[key] = {index, AppUtils::GetGameTime()};
}

}  // namespace Vestra
