/*
 * Takes a player to the garden, brings objects before the camera and gets him through
 * conversations. LooksAt and HoldsChangeable both use Centres, which needs the camera and the map,
 * so GoesToGarden comes first. HearGardenStory and GardenLooks deal with saved data instead.
 */
#include "journeys/kit/garden.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/map_controller.h"
#include "platform/scenes/scene_object.h"
#include "savedata/document/user_data.h"
#include "savedata/player/map_data_local.h"

namespace Journeys {

using namespace platform;
using Vestra::CameraController;
using Vestra::DialogueController;

static SceneObject& Centres(Player& player, SceneObject& object) {
  CameraController::Instance->MoveTo(object);
  // Gives the camera time to arrive, since the object is aimed at where it then appears.
  player.Waits(1.6f);
  return object;
}

void GoesToGarden(Player& player) {
  player.Taps(Named("GardenButton"));
  player.WaitsUntil("the garden is shown", [] { return bool(CameraController::Main()); });
}

SceneObject& LooksAt(Player& player, std::string_view path) {
  return Centres(player, *Vestra::MapController::Instance->Object().FindChild(path));
}

void HoldsChangeable(Player& player, std::string_view area, int index) {
  player.Holds(Centres(player, *Vestra::MapController::Instance->GetChangeableTransform(area, index)), 1.1f);
  player.Sees("Choose a look");
}

void ListensToTheEnd(Player& player) {
  // Without this first wait, the last one could be met before anybody has begun to speak.
  player.WaitsUntil("somebody speaks", DialogueController::IsProgress);
  player.Taps("Skip");
  player.WaitsUntil("all is said", [] { return !DialogueController::IsProgress(); });
}

void HearGardenStory(Vestra::DialogueDataLocal& heard) {
  for (const int group : {100, 1060, 1110, 1160, 1250, 1610, 1790, 2352000, 3760002, 4794000, 6260000})
    heard.AddCompletedOneTime(group);
}

Belongings GardenLooks() {
  Belongings looks;
  for (const auto& [area, saved] : Vestra::TheSave().MapData->MapSaveDatas) {
    // The look is part of the name and the count is 1, so going from look 0 to look 2 reads in
    // ChangesBetween as "look 0 of pond 3 -1, look 2 of pond 3 +1".
    for (const auto& [index, choice] : saved->ChangeableObjDatas)
      looks[Format("look {} of {} {}", choice->ImageIndex, area, index)] = 1;
  }
  return looks;
}

}  // namespace Journeys
