#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "city/config/ground/expansions_db.h"
#include "city/config/ground/map_db.h"
#include "platform/data/json_object.h"
#include "platform/stream/event.h"

namespace Ostrel {

// Which land of a city is open, whoever it belongs to.
class IExpansionsManager : public platform::Counted {
 public:
  std::vector<int> UnlockedExpansions;  // the regular ones, in the order in which they were opened

  virtual bool IsExpansionUnlocked(int id) const;
  virtual bool CanUnlock(int id) const = 0;  // it is for sale right now
  bool IsExpansionDisabled(int id) const;
};

class FriendExpansionsManager final : public IExpansionsManager {
 public:
  explicit FriendExpansionsManager(const std::optional<platform::JsonArray>& expansions);
  bool CanUnlock(int) const override { return false; }
};

// The player's land, and the price of more.
class ExpansionsManager final : public IExpansionsManager {
 public:
  explicit ExpansionsManager(const platform::JsonObject& profile);  // one without its two lists raises

  std::vector<int> UnlockedExpansionsExtra;  // those with a price of their own
  platform::Event<int> OnExpansionUnlocked;

  bool IsExpansionUnlocked(int id) const override;
  bool CanUnlock(int id) const override;
  void Unlock(int id, bool extra);  // the caller has paid, and tells the server
  void ExpansionUnlocked(int expansionId) { OnExpansionUnlocked(expansionId); }

  // Without those that are open for everybody.
  int GetUnlockedExpansionsCount() const {
    return GetUnlockedExpansionsCount([](int) { return true; });
  }
  template <class Filter>
  int GetUnlockedExpansionsCount(Filter expansionFilter) const {
    return int(std::ranges::count_if(UnlockedExpansions, expansionFilter) +
               std::ranges::count_if(UnlockedExpansionsExtra, expansionFilter));
  }
  int GetExpansionsCount() const;  // all that can be had
  std::vector<ExpansionData> GetExpansions(std::string_view location) const;
  std::vector<ExpansionData> GetUnlockedExpansions(std::string_view location) const;

  platform::Ptr<ExpansionReqData> GetExpansionCostData(int id) const;  // none when the prices are used up
  int GetExpansionUnlockLevelCostData(int level) const;                // -1: not for sale
  bool IsExpansionLockedByLevel(int id) const;
  bool IsExpansionLockedByLevel(const ExpansionReqData& expansionReqData) const;
  // The entity id of the unfinished building that holds it back.
  std::optional<int> IsExpansionLockedByBuilding(int id) const;
};

ExpansionsManager& TheExpansions();

}  // namespace Ostrel
