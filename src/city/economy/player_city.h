#pragma once

#include "platform/object/counted.h"

namespace Ostrel {

class ItemData;

// What prices, conditions and texts of the configuration ask about the player's city.
struct PlayerCity {
  // As long as no city is there, nothing is built and nothing done.
  static inline platform::Ref<PlayerCity> Instance;

  virtual int GetEntityCount(int entityId, bool finished, bool upgrades) const = 0;
  virtual int Population() const = 0;
  virtual bool IsQuestFinished(int questId) const = 0;
  virtual bool CanHaveMore(const ItemData& item) const = 0;

 protected:
  virtual ~PlayerCity() = default;
};

}  // namespace Ostrel
