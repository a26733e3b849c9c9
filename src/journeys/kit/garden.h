#pragma once

#include "journeys/kit/belongings.h"
#include "journeys/player.h"

namespace Vestra {
class DialogueDataLocal;
}

// For journeys in the garden.
namespace Journeys {

void GoesToGarden(Player& player);
// Brings it into the middle of the screen, as a few drags would.
platform::SceneObject& LooksAt(Player& player, std::string_view path);
void HoldsChangeable(Player& player, std::string_view area, int index);  // until its looks are on offer
void ListensToTheEnd(Player& player);

// Else the story would begin over whatever a journey shows in the garden.
void HearGardenStory(Vestra::DialogueDataLocal& heard);
Belongings GardenLooks();  // all that were chosen

}  // namespace Journeys
