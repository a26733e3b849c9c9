#pragma once

#include <map>

#include "city/config/resource.h"
#include "city/economy/pay/pay_data.h"
#include "core/results/callback.h"
#include "core/results/request_result.h"
#include "platform/stream/event.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class BuildingEntity;
class Request;
struct PlayerInfoData;

struct CurrencyCountChangedData {
  AwardType currencyType;
  int count, diff;
};

// The player's six balances, which both games spend. Only its purchases tell the server: whoever else changes
// a balance sends the request that goes with it.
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
  bool HaveResource(const Resource& resource, bool openNotEnoughWindow);
  bool HaveResources(const Resources& resources) const;
  void UseResource(const Resource& resource, bool show = false);
  platform::Stream<int> ObserveResourceCount(const ResourceType& type);
  platform::Stream<bool> ObserveHaveResource(const Resource& resource);
  platform::Stream<bool> ObserveHaveResources(const Resources& resources);

  platform::Event<AwardType, int, int> OnCurrencyCountChanged;  // the new balance, and the change
  platform::Stream<CurrencyCountChangedData> CurrencyCountChangedObservable() const { return changes_; }

  // --- Paying, in pay_pipeline.cpp. When all is there and nobody has to be asked, it is over within the
  // call.

  using Paid = Vestra::Callback<PayResult>;
  using Payment = platform::Ptr<Vestra::RequestResult<PayResult>>;
  void TryToUseResources(const Resources& resources, Paid callback, PayData data, bool showInWindow = false);
  Payment TryToUseResources(const Resources& resources, PayData data);
  // Each subscription pays; one that ends takes its question along.
  platform::Stream<PayResult> ObserveTryToUseResources(Resources resources, PayData data);
  platform::Ptr<Vestra::RequestResult<CanPayResult>> TryToBuyResIfNotEnough(const Resources& resources,
                                                                            bool buy,
                                                                            platform::SignalStream priceEnds,
                                                                            bool showInWindow = false);
  platform::Event<> OnNotEnoughToBuy;  // before a window offers what is missing

  // --- Prices, in currency_purchases.cpp. Empty, or 0, for what is not for sale.

  static platform::Ptr<Resource> GetResourcePrice(const ResourceType& type, int count);
  static platform::Ptr<Resource> GetResourcePrice(const Resource& resource);
  static platform::Ptr<Resource> GetItemResourcePrice(int itemId, int count);
  static int GetCashPrice(const ResourceType& type, int count);  // a price in another currency raises
  static int GetCashPrice(const Resource& resource);
  static int GetResourcesCashPrice(const Resources& resources);
  static bool CanBeBought(const ResourceType& type);

  // --- Purchases. They hold at once, and the server is told afterwards.

  using Bought = Vestra::Callback<BuyResult>;
  Payment TryToBuyExpansion(int expansionId, platform::Ptr<Resource> price, PayConfirmType confirmType);
  // With giveAward they fly to the inventory.
  void TryToBuyItem(int itemId, int count, bool giveAward, Bought action = {});
  void TryToBuyItemsByCash(const std::vector<platform::Ptr<ItemResource>>& items, bool giveAward,
                           Vestra::Callback<> onBought);
  void TryToBuyResource(const ResourceType& resource, int count, PayData payData, Bought action = {});
  void TryToBuySpeedUpEvent(int sceneId, int eventId, int cashCount, Paid action, PayData data);
  void TryToSpeedUpCooldown(int sceneId, int cashCount, Paid callback, PayData data);
  void TryToBuySpeedUpProduction(BuildingEntity& entity, int cashCount,
                                 Vestra::Callback<PayResult, platform::Ptr<Request>> callback, PayData data,
                                 bool isFree);
  void TryToBuyStartEvent(int eventId, Paid callback, PayData data);
  void TryToBuyEventBot(int eventId, int cash, Paid callback, PayData data);
  void TryToStartBusiness(platform::Ptr<Resource> res, int sceneId, Paid callback, PayData data);

 private:
  platform::Task<> PayFor(Resources resources, Paid callback, PayData data, bool showInWindow);
  void Take(const Resources& resources, const PayData& data);
  platform::Task<PayResult> ConfirmCash(Resources resources, PayData data);
  platform::Task<CanPayResult> BuyIfMissing(Resources resources, bool buy, bool showInWindow,
                                            platform::SignalStream priceEnds);
  // In pay_windows.cpp.
  platform::Task<CanPayResult> OfferMissing(Resources resources, bool showInWindow,
                                            platform::SignalStream priceEnds);
  platform::Task<PayResult> AskToSpend(platform::Ptr<Resource> cash, PayData data);

  std::map<AwardType, int> currenciesCount;
  platform::Subject<CurrencyCountChangedData> changes_;
};

CurrencyManager& TheCurrencies();

}  // namespace Ostrel
