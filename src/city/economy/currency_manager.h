#pragma once

#include <map>

#include "city/config/resource.h"
#include "platform/stream/event.h"
#include "platform/stream/stream.h"

namespace Ostrel {

struct PlayerInfoData;

struct CurrencyCountChangedData {
  AwardType currencyType;
  int count, diff;
};

// The player's six balances, which both games spend. It tells the server nothing: whoever changes a balance
// sends the request that goes with it.
class CurrencyManager final : public platform::Counted {
 public:
  explicit CurrencyManager(const PlayerInfoData& data);

  bool Handles(AwardType type) const { return currenciesCount.contains(type); }
  int GetCurrencyCount(AwardType type) const { return currenciesCount.at(type); }
  void AddValue(AwardType currencyType, int diff, bool isMute = false);
  void AddValue(const Resource& resource) { AddValue(resource.Type, resource.Count()); }

  // --- Also of the items in the inventory
  int GetResourceCount(const ResourceType& type) const;
  bool HaveResource(const Resource& resource) const;
  bool HaveResources(const Resources& resources) const;
  void UseResource(const Resource& resource);
  platform::Stream<int> ObserveResourceCount(const ResourceType& type);
  platform::Stream<bool> ObserveHaveResource(const Resource& resource);
  platform::Stream<bool> ObserveHaveResources(const Resources& resources);

  platform::Event<AwardType, int, int> OnCurrencyCountChanged;  // the new balance, and the change
  platform::Stream<CurrencyCountChangedData> CurrencyCountChangedObservable() const { return changes_; }

 private:
  std::map<AwardType, int> currenciesCount;
  platform::Subject<CurrencyCountChangedData> changes_;
};

}  // namespace Ostrel
