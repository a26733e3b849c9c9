#pragma once

#include <string>
#include <utility>

#include "core/constants/merge_game.h"
#include "platform/object/counted.h"

namespace Vestra {

class UserData;

// Which of two copies of the save is the newer one.
namespace UserProfileAssistant {

// At the start: the one to keep, and whether that is decided. It is not when each holds what the other lacks.
std::pair<platform::Ptr<UserData>, bool> LatestComparison(const platform::Ptr<UserData>& localData,
                                                          const platform::Ptr<UserData>& serverData);
int GetChangedInventoryAmount(const UserData& data);  // the bag, with the slots of the starter pack

// After a while in the background: the copy in memory may stay in use.
bool LocalIsLatest(const platform::Ptr<UserData>& a, const platform::Ptr<UserData>& b);

// What he has paid for in the copy that gives way comes along, and his guild still hears of its packs.
void TakeOverPurchases(UserData& kept, const UserData& other, bool hasGoneOnFromIt);

// It may have begun in the city of another device.
void MoveToCity(UserData& data, const std::string& player);

bool RemoveBoard(UserData& data, MergeBoardIdent ident);  // never the main board

}  // namespace UserProfileAssistant

}  // namespace Vestra
