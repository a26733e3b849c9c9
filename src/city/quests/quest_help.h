#pragma once

#include "core/constants/items.h"

// Takes the player to where a task is done. Open windows close first.
namespace Ostrel {

void ShowEntity(int entityId);                       // and looks at it closely
void LeadToMainBoard(Vestra::ItemType wanted = {});  // and tells him about that item

}  // namespace Ostrel
