#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/ground/expansions_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/net/network_controller.h"
#include "city/net/requests/map_requests.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/widgets/map_award_element.h"
#include "telemetry/analytics/events/currency_events.h"

// What the player buys: each purchase is priced, paid, made to hold, and told to the server.
namespace Ostrel {

using namespace platform;
using namespace Vestra::AnalyticsController;
using NetworkRequests::FlushTimerRequest;
using NetworkRequests::FlushTimerType;

namespace {

Resources CashOf(int count) { return {New<Resource>(AwardType::cash, count)}; }
bool IsExchanged(AwardType type) { return type == AwardType::money || type == AwardType::material; }

BuyResult PayToBuyResult(PayResult paid) {
  if (paid == PayResult::Success) return BuyResult::Success;
  if (paid == PayResult::NotEnough) return BuyResult::NotEnough;
  return paid == PayResult::NeedConfirm ? BuyResult::NeedConfirm : BuyResult::Cancelled;
}

void ReportSpending(const Resource& price, int id, JewelSpent inCash, CoinSpent inCoins) {
  if (price.Type == AwardType::cash) LogEvent_Currency_JewelSpent(price.Count(), std::to_string(id), inCash);
  if (price.Type == AwardType::money) LogEvent_Currency_CoinSpent(price.Count(), inCoins, std::to_string(id));
}

void HandOverItems(const Resources& items, bool giveAward) {
  if (!giveAward) return TheProfile().AddResources(items);
  AwardController::Instance->GiveAwards(items);
}

// The deed comes before the caller hears, and only when it has been paid for.
template <class Deed>
CurrencyManager::Paid WhenPaid(Deed deed, CurrencyManager::Paid then) {
  return {TheProfile(), [deed, then](PayResult paid) {
            if (paid == PayResult::Success) deed();
            then(paid);
          }};
}
template <class Deed>
CurrencyManager::Paid WhenPaid(Deed deed, CurrencyManager::Bought then) {
  return WhenPaid(
      deed, CurrencyManager::Paid(TheProfile(), [then](PayResult paid) { then(PayToBuyResult(paid)); }));
}

}  // namespace

// --- Prices

Ptr<Resource> CurrencyManager::GetResourcePrice(const ResourceType& type, int count) {
  if (IsExchanged(type.Type))
    return TheDataBase().ResourceExchangeDB->GetCurrencyPrice(type.Type, count).Cash;
  return type.Type == AwardType::item ? GetItemResourcePrice(type.Id.value(), count) : nullptr;
}

Ptr<Resource> CurrencyManager::GetResourcePrice(const Resource& resource) {
  return GetResourcePrice(resource.ResourceType(), resource.Count());
}

Ptr<Resource> CurrencyManager::GetItemResourcePrice(int itemId, int count) {
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (!item || !item->Price) return {};
  return Resource::Create(item->Price->ResourceType(), item->Price->Count() * count);
}

int CurrencyManager::GetCashPrice(const ResourceType& type, int count) {
  const Ptr<Resource> price = GetResourcePrice(type, count);
  if (price && price->Type != AwardType::cash)
    Raise("Resource {} can't be bought with cash", type.ToString());
  return price ? price->Count() : 0;
}

int CurrencyManager::GetCashPrice(const Resource& resource) {
  return GetCashPrice(resource.ResourceType(), resource.Count());
}

int CurrencyManager::GetResourcesCashPrice(const Resources& resources) {
  int sum = 0;
  for (const Ptr<Resource>& resource : resources) sum += GetCashPrice(*resource);
  return sum;
}

bool CurrencyManager::CanBeBought(const ResourceType& type) {
  return static_cast<bool>(GetResourcePrice(type, 1));
}

// --- Land, items and currencies

CurrencyManager::Payment CurrencyManager::TryToBuyExpansion(int expansionId, Ptr<Resource> price,
                                                            PayConfirmType confirmType) {
  const auto unlock = [expansionId, price] {
    const bool isExtra = TheDataBase().GetExpansionsData().IsExtraExpansion(expansionId);
    CityServer().BuyExpansion(expansionId, NameOf(price->Type), isExtra);
    TheExpansions().Unlock(expansionId, isExtra);
    ReportSpending(*price, expansionId, JewelSpent::BuyExpansion, CoinSpent::BuyExpansion);
  };
  const auto result = New<Vestra::RequestResult<PayResult>>();
  // Only its price in diamonds is ever lowered.
  const SignalStream priceEnds = price->Type == AwardType::cash
                                     ? ThePromotions().Changes(PromotionType::expansionSale)
                                     : PriceAlwaysHolds();
  TryToUseResources({price},
                    WhenPaid(unlock, Paid(this, [result](PayResult paid) { result->OnResult(paid); })),
                    {confirmType, PaymentPurpose::Expansion, priceEnds});
  return result;
}

void CurrencyManager::TryToBuyItem(int itemId, int count, bool giveAward, Bought action) {
  if (!TheInventory().CanHaveMore(itemId, count)) {
    LogError(
        "CurrencyManager: TryToBuyItem: limit reached for {} need: {} limit: {}. PS limits may be lower due "
        "to "
        "entity limits for type exteriour / blueprint",
        itemId, count, TheDataBase().GetItemData(itemId)->Limit);
    return action(BuyResult::LimitReached);
  }
  const Ptr<Resource> price = GetItemResourcePrice(itemId, count);
  if (!price) return action(BuyResult::NotForSale);
  const auto take = [=] {
    HandOverItems({New<ItemResource>(itemId, count)}, giveAward);
    const auto report = [=] {
      ReportSpending(*price, itemId, JewelSpent::BuyItem, CoinSpent::BuyLotteryStamps);
    };
    CityServer().BuyItem(itemId, count, {TheProfile(), report});
  };
  TryToUseResources({price}, WhenPaid(take, action),
                    {.Purpose = itemId == ItemID::WATER_ID ? PaymentPurpose::Water : PaymentPurpose::Quest,
                     .CancelObservable = PriceAlwaysHolds()});
}

void CurrencyManager::TryToBuyItemsByCash(const std::vector<Ptr<ItemResource>>& items, bool giveAward,
                                          Vestra::Callback<> onBought) {
  const Resources wanted(items.begin(), items.end());
  const auto take = [=] {
    HandOverItems(wanted, giveAward);
    for (const auto& item : items) CityServer().BuyItem(item->ItemId, item->Count());
    onBought();
  };
  TryToUseResources(CashOf(GetResourcesCashPrice(wanted)), WhenPaid(take, Paid()),
                    {.CancelObservable = PriceAlwaysHolds()});
}

// He gets all that the diamonds buy, which is often a little more than he has asked for.
void CurrencyManager::TryToBuyResource(const ResourceType& resource, int count, PayData payData,
                                       Bought action) {
  const AwardType type = resource.Type;
  if (type == AwardType::item) return TryToBuyItem(resource.Id.value(), count, false, action);
  if (!IsExchanged(type)) {
    Vestra::Report::Error("CurrencyManager: TryToBuyResource: not implemented for " + resource.ToString());
    return action(BuyResult::NotImplemented);
  }
  const auto price = TheDataBase().ResourceExchangeDB->GetCurrencyPrice(type, count);
  const auto take = [type, amount = price.fullAward] {
    TheCurrencies().AddValue(type, amount);
    CityServer().BuyResource(type, amount);
  };
  TryToUseResources({price.Cash}, WhenPaid(take, action), std::move(payData));
}

// --- Time

void CurrencyManager::TryToBuySpeedUpEvent(int sceneId, int eventId, int cashCount, Paid action,
                                           PayData data) {
  const auto flush = [=] {
    NetworkController::Instance->SendRequest(
        FlushTimerRequest(FlushTimerType::Event, sceneId, cashCount, eventId, false));
  };
  TryToUseResources(CashOf(cashCount), WhenPaid(flush, action), std::move(data));
}

void CurrencyManager::TryToSpeedUpCooldown(int sceneId, int cashCount, Paid callback, PayData data) {
  const bool isFree = TheDataBase().SpeedUpCostDB->IsBuildingSpeedUpFree(TheProfile().Level->Value.Get());
  const auto flush = [=] {
    NetworkController::Instance->SendRequest(
        FlushTimerRequest(FlushTimerType::BuildStep, sceneId, isFree ? 0 : cashCount, {}, false));
  };
  TryToUseResources(isFree ? Resources() : CashOf(cashCount), WhenPaid(flush, callback), std::move(data));
}

void CurrencyManager::TryToBuySpeedUpProduction(BuildingEntity& entity, int cashCount,
                                                Vestra::Callback<PayResult, Ptr<Request>> callback,
                                                PayData data, bool isFree) {
  const bool isCraft = entity.Data->BuildingData.value().Type == BuildingType::Craft;
  const Ptr<Request> request = FlushTimerRequest(isCraft ? FlushTimerType::Craft : FlushTimerType::Production,
                                                 entity.SceneId, cashCount, {}, isFree);
  const auto flush = [=, kind = std::to_string(entity.Id())] {
    NetworkController::Instance->SendRequest(request);
    if (!isFree) LogEvent_Currency_JewelSpent(cashCount, kind, JewelSpent::BuyProductionSpeedUp);
  };
  TryToUseResources(isFree ? Resources() : CashOf(cashCount),
                    WhenPaid(flush, Paid(this, [=](PayResult paid) { callback(paid, request); })),
                    std::move(data));
}

// --- Parties and businesses

void CurrencyManager::TryToBuyStartEvent(int eventId, Paid callback, PayData data) {
  const int price = TheDataBase().GetEventDataById(eventId)->StartPrice;
  TryToUseResources({New<Resource>(AwardType::money, price)},
                    WhenPaid([=] { CityServer().StartEvent(eventId); }, callback), std::move(data));
}

void CurrencyManager::TryToBuyEventBot(int eventId, int cash, Paid callback, PayData data) {
  TryToUseResources(CashOf(cash), WhenPaid([=] { CityServer().HireBotEvent(eventId); }, callback),
                    std::move(data));
}

void CurrencyManager::TryToStartBusiness(Ptr<Resource> res, int sceneId, Paid callback, PayData data) {
  const auto deliver = [sceneId] {
    const auto business = OwnCity().Entities.TryGetEntityBySceneId(sceneId);
    if (!business || !business->EntityBehaviour) return;
    for (const int index : {0, 1, 2})
      MaterialElement::Create().Init(index, AwardType::material, *business->EntityBehaviour, false);
  };
  TryToUseResources({res}, WhenPaid(deliver, callback), std::move(data));
}

}  // namespace Ostrel
