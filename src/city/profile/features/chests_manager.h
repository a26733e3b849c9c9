#pragma once

#include <map>

#include "city/config/resource.h"
#include "core/results/request_result.h"

namespace Ostrel {

class ChestData;

// The chests that can be opened, for their price or for free. The server draws the awards; the caller gives
// them, unless he asks for the reward window, which does.
class ChestsManager final : public platform::Counted {
 public:
  using Opening = Vestra::RequestResult<std::optional<Resources>>;  // none when the player did not pay

  explicit ChestsManager(const platform::JsonObject& chestsInfo);

  platform::Ptr<ChestData> GetChestData(int chestId) const;  // empty for an unknown one
  bool HasFree(int chestId) const;
  bool HasAnyFree() const;
  void AddFreeChests(const std::map<int, int>& counts);  // those of a bingo shop that starts

  platform::Ptr<Opening> TryToBuyChest(int chestId, bool openRewardWindow, platform::SignalStream shopEnds);
  platform::Event<int> OnChestBought;

 private:
  void Open(int chestId, bool openRewardWindow, platform::Ptr<Opening> result);

  std::map<int, platform::Ptr<ChestData>> chests;
  std::map<int, int> freeChests;
};

}  // namespace Ostrel
