#pragma once

#include "city/quests/exercises/exercise.h"
#include "core/constants/items.h"

// Takes the player to where a task is done. Open windows close first.
namespace Ostrel {

void ShowEntity(int entityId);                       // and looks at it closely
void LeadToMainBoard(Vestra::ItemType wanted = {});  // and tells him about that item

// What the button of a task does. An empty action: there is no such place now.
namespace ExerciseHelp {

using Way = Vestra::Callback<>(Exercise& exercise);

// To what he gathers and earns.
Way FindItem, EarnGoods, EarnMoney, MainBoard, Production, Craft;
// To buildings.
Way ShowBuilding, PlaceEntity, Upgrade, FillShop, CollectFromBuilding, CollectFromHouse, Population, Party;
// To the land, and what stands on it.
Way Expansion, Junk, Obstacle, Location, Zone, MoveEntity, RotateEntity;
Way Zoom, Music;
// To quests and friends.
Way QuestInLocation, Order, HelpFriends, VisitFriends, AddFriend;

}  // namespace ExerciseHelp

}  // namespace Ostrel
