#include "savedata/document/user_profile_assistant.h"

#include "core/helpers/debug.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"

namespace Vestra {

using namespace platform;

// An older program does not keep them.
static bool TellVisits(const UserData& a, const UserData& b) {
  return !a.Visits->Latest.empty() && !b.Visits->Latest.empty();
}

std::pair<Ptr<UserData>, bool> UserProfileAssistant::LatestComparison(const Ptr<UserData>& localData,
                                                                      const Ptr<UserData>& serverData) {
  const auto keep = [&](bool local) { return std::pair(local ? localData : serverData, true); };
  if (!serverData || !localData) return keep(!serverData);
  if (TellVisits(*localData, *serverData)) {
    if (localData->Visits->Hold(*serverData->Visits)) return keep(true);
    return {serverData, serverData->Visits->Hold(*localData->Visits)};
  }
  const auto localQuests = localData->Quest->Completed.Size(),
             serverQuests = serverData->Quest->Completed.Size();
  if (localQuests != serverQuests) return keep(localQuests > serverQuests);
  const int localBag = GetChangedInventoryAmount(*localData),
            serverBag = GetChangedInventoryAmount(*serverData);
  if (localBag != serverBag) return keep(localBag > serverBag);
  return keep(localData->DateTimeSave >= serverData->DateTimeSave);
}

int UserProfileAssistant::GetChangedInventoryAmount(const UserData& data) {
  const bool hasPack = data.InventoryAmountStarterPack.Get() > 0 && data.Shop->HasBought("StarterPack_0");
  return data.InventoryAmount.Get() + (hasPack ? UserData::StarterPackSlots : 0);
}

bool UserProfileAssistant::LocalIsLatest(const Ptr<UserData>& a, const Ptr<UserData>& b) {
  // The server's time may be that of an upload which began with the local copy.
  constexpr TimeSpan tolerance = TimeSpan::Minutes(6);
  try {
    if (!b) return true;
    if (TellVisits(*a, *b)) return a->Visits->Hold(*b->Visits);
    const auto localQuests = a->Quest->Completed.Size(), serverQuests = b->Quest->Completed.Size();
    if (localQuests != serverQuests) return localQuests > serverQuests;
    if (a->Exp.Get() == b->Exp.Get()) return a->DateTimeSave + tolerance >= b->DateTimeSave;
    return a->Exp.Get() > b->Exp.Get();
  } catch (const std::exception& error) {
    Debug::LogException();
    Debug::LogErrorFormat("LocalIsLatest {}", error.what());
    return true;
  }
}

bool UserProfileAssistant::RemoveBoard(UserData& data, MergeBoardIdent ident) {
  return ident != MergeBoardIdent::Main && data.DictBoardLocals.Remove(ident);
}

}  // namespace Vestra
