#include "city/profile/features/chests_manager.h"

#include <algorithm>

#include "city/config/table.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/chest_data.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"

namespace Ostrel {

using namespace platform;

ChestsManager::ChestsManager(const JsonObject& chestsInfo) {
  for (const JsonValue& record : chestsInfo["settings"].AsArray()) {
    const auto chest = New<ChestData>(record.AsObject());
    chests[chest->Id] = chest;
  }
  for (const auto& [id, count] : chestsInfo.GetObject("freeChests").value_or(JsonObject()))
    freeChests[JsonValue(id).ToInt()] = count.ToInt();
}

Ptr<ChestData> ChestsManager::GetChestData(int chestId) const { return FindOrEmpty(chests, chestId); }
bool ChestsManager::HasFree(int chestId) const { return FindOrEmpty(freeChests, chestId) > 0; }

bool ChestsManager::HasAnyFree() const {
  return std::ranges::any_of(freeChests, [](const auto& free) { return free.second > 0; });
}

void ChestsManager::AddFreeChests(const std::map<int, int>& counts) {
  for (const auto& [id, count] : counts) freeChests[id] += count;
}

Ptr<ChestsManager::Opening> ChestsManager::TryToBuyChest(int chestId, bool openRewardWindow,
                                                         SignalStream shopEnds) {
  const auto result = New<Opening>();
  if (HasFree(chestId)) {
    if (--freeChests[chestId] == 0) freeChests.erase(chestId);
    Open(chestId, openRewardWindow, result);
    return result;
  }
  const Ptr<ChestData> chest = GetChestData(chestId);
  if (!chest) return New<Opening>(std::nullopt);
  const auto onPaid = [=, this](PayResult paid) {
    if (paid != PayResult::Success) return result->OnResult(std::nullopt);
    Open(chestId, openRewardWindow, result);
  };
  TheCurrencies().TryToUseResources(chest->Price.value_or(Resources()), {this, onPaid},
                                    {.CancelObservable = std::move(shopEnds)});
  return result;
}

void ChestsManager::Open(int chestId, bool openRewardWindow, Ptr<Opening> result) {
  const auto take = [=, this](const Resources& awards) {
    OnChestBought(chestId);
    result->OnResult(awards);
    if (openRewardWindow) AwardController::GiveAwards(awards, ShowAwardType::window);
  };
  NetworkController::Instance->SendRequest(NetworkRequests::BuyChestRequest(chestId, {this, take}));
}

}  // namespace Ostrel
