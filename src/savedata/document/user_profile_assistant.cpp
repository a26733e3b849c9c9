#include "savedata/document/user_profile_assistant.h"

#include "core/collections/sequences.h"
#include "core/helpers/debug.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/social/guild_local.h"

namespace Vestra {

using namespace platform;

// An older program doesn't note them, and dates whatever it writes.
static bool TellsVisits(const UserData& save) { return !save.Visits->Latest.empty(); }

std::pair<Ptr<UserData>, bool> UserProfileAssistant::LatestComparison(const Ptr<UserData>& localData,
                                                                      const Ptr<UserData>& serverData) {
  if (!serverData || !localData) return {serverData ? serverData : localData, true};
  const auto keep = [&](bool local) {
    const Ptr<UserData> kept = local ? localData : serverData, other = local ? serverData : localData;
    return std::pair(kept, kept->Visits->Hold(*other->Visits));
  };
  if (TellsVisits(*localData) && TellsVisits(*serverData))
    return keep(localData->Visits->Hold(*serverData->Visits));
  const auto localQuests = localData->Quest->Completed.Size(),
             serverQuests = serverData->Quest->Completed.Size();
  if (localQuests != serverQuests) return keep(localQuests > serverQuests);
  const int localBag = GetChangedInventoryAmount(*localData),
            serverBag = GetChangedInventoryAmount(*serverData);
  if (localBag != serverBag) return keep(localBag > serverBag);
  // Since the other device has this program too, the game has only lain open there.
  const auto isIdle = [](const UserData& save) { return save.Visits->AreNoted() && !TellsVisits(save); };
  if (TellsVisits(*localData) && isIdle(*serverData)) return keep(true);
  if (TellsVisits(*serverData) && isIdle(*localData)) return keep(false);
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
    if (TellsVisits(*b)) return a->Visits->Hold(*b->Visits);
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

// The backend passes over what the guild has heard already.
void UserProfileAssistant::TakeOverPurchases(UserData& kept, const UserData& other, bool hasGoneOnFromIt) {
  kept.Shop->TakeOverPurchases(*other.Shop, hasGoneOnFromIt);
  if (hasGoneOnFromIt) return;
  auto& packs = kept.Guild->UntoldPacks;
  for (const PackageReqVerifyor& pack : other.Guild->UntoldPacks) {
    if (!Contains(packs, pack.requestMessageKey, &PackageReqVerifyor::requestMessageKey))
      packs.push_back(pack);
  }
}

// The next start would take it for somebody else's and clear it. What another city has not booked is no debt
// of this one, nor have the boards missed that one's levels.
void UserProfileAssistant::MoveToCity(UserData& data, const std::string& player) {
  if (data.UDID == player) return;
  data.UDID = player;
  data.RewardHistory->Purse = {};
  data.RewardHistory->RewardedLevel = data.Level.Get();
}

bool UserProfileAssistant::RemoveBoard(UserData& data, MergeBoardIdent ident) {
  return ident != MergeBoardIdent::Main && data.DictBoardLocals.Remove(ident);
}

}  // namespace Vestra
