#pragma once

#include <map>
#include <optional>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

// How often the player has taken each offer, today and ever. It tells the server nothing, and a new day
// begins only with a new session. An offer that returns with a new round of its promotion is counted anew.
class ActionsEventsController final : public platform::Counted {
 public:
  struct Counts {
    std::map<int, std::int64_t> total, today;
  };

  explicit ActionsEventsController(const std::optional<platform::JsonObject>& counts);

  bool CanUse(int id) const;
  bool CanUsePromotionTotal(const std::vector<int>& ids) const;  // each of them
  bool IsActionComplete(int id) const { return uses_.total.contains(id); }
  void Use(int id);

  const Counts& Uses() const { return uses_; }
  // The server's counts, of the moment at which these were ours, with what has been used since.
  void Renew(const std::optional<platform::JsonObject>& counts, const Counts& then);

 private:
  Counts uses_;
};

}  // namespace Ostrel
