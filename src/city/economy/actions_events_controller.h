#pragma once

#include <map>
#include <optional>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

// How often the player has taken each offer, today and ever. It tells the server nothing, and a new day
// begins only with a new session.
class ActionsEventsController final : public platform::Counted {
 public:
  explicit ActionsEventsController(const std::optional<platform::JsonObject>& counts);

  bool CanUse(int id) const;
  bool CanUsePromotionTotal(const std::vector<int>& ids) const;  // each of them
  bool IsActionComplete(int id) const { return totals.contains(id); }
  void Use(int id);

 private:
  std::map<int, std::int64_t> totals, todays;
};

}  // namespace Ostrel
