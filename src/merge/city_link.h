#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

namespace Vestra {

// What the merge game asks of the city's screens. It may run without them.
namespace CityLink {

bool IsAnyWindowOpen();
platform::SignalStream WindowOpens();
platform::SignalStream LastWindowCloses();
void LeaveGarden();  // which lies over the city, also while the board is shown
// After the way back to the city.
void OpenQuestsWindow(std::optional<int> quest = {});
void OpenPlayersPage();

bool IsFirstTutorialFinished();
bool IsQuiet();  // the player's own town is shown, and no tutorial
platform::Ref<platform::SceneObject> BoardButton();
platform::Ref<platform::SceneObject> GardenButton();

}  // namespace CityLink

}  // namespace Vestra
