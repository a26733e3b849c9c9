#pragma once

#include "city/config/resource.h"
#include "platform/stream/event.h"
#include "platform/stream/property.h"

namespace Ostrel {

// The city player's money, energy and level. The merge game plays with the same ones.
struct IMergeAccount {
  static inline platform::Ref<IMergeAccount> Instance;  // empty until the city knows its player

  virtual platform::Property<int> LevelValue() = 0;  // the very values of the city
  virtual platform::Property<int> LevelExp() = 0;
  virtual bool IsPayer() const = 0;  // has ever bought anything in the store
  virtual int GetCurrencyCount(AwardType type) const = 0;
  virtual void AddResource(AwardType type, int count) = 0;
  virtual void DoMerge(AwardType type, int count) = 0;  // tells the city's server of such a change
  // The kind, what there is now, and the change.
  virtual platform::Event<AwardType, int, int>& OnCurrencyCountChanged() = 0;
};

}  // namespace Ostrel
