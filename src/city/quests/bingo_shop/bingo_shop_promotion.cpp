/*
 * Runs the shop's offers for as long as the promotion lives: it reads them from the promotion's
 * parameters, decides which are on sale, carries out purchases and keeps the bought counts in the
 * client variables. The constructor loads those counts, and OnBought raises and saves them again.
 * IsOnSale and the chest condition judge by them. Packs are paid for in BuyAward. Entities go
 * through an EntityPlaceBingoShopOffer to the map's placing, and chests are counted by an event
 * that SetState connects on start. An entity still in hand is remembered in placing, so that the
 * shop's end can settle it.
 */
#include "city/quests/bingo_shop/bingo_shop_promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/map_requests.h"
#include "city/net/requests/profile_requests.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/features/chests_manager.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "platform/data/json.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

// Blueprints are left out because they have no count. The constructor makes one map in bought for
// each type listed here, and GetBoughtCount and OnBought rely on that map being there. A new type
// that can be bought needs an entry here and a key in BoughtKey.
constexpr OfferType countedOffers[] = {OfferType::Chest, OfferType::Award, OfferType::Entity};

// The constructor reads and OnBought writes under the key given here, so changing one loses the
// counts that players have already stored.
std::string_view BoughtKey(OfferType type) {
  if (type == OfferType::Entity) return BingoShopPromotion::BOUGHT_ENTITIES_KEY;
  if (type == OfferType::Chest) return BingoShopPromotion::BOUGHT_CHESTS_KEY;
  if (type == OfferType::Award) return BingoShopPromotion::BOUGHT_AWARDS_KEY;
  Raise("Unknown offer type {}", NameOf(type));
}

// Matches the XML names from the enum, such as "chest", and not the C++ ones. An unknown name
// raises, so the offer is never built with a wrong type.
OfferType OfferTypeNamed(const std::string& name) {
  const auto* entry = NamesOf<OfferType>().FindInXml(name);
  if (!entry) Raise("Unknown offer type {}", name);
  return static_cast<OfferType>(entry->value);
}

// Keeps a missing list apart from an empty one: no key gives nullopt, while an empty array gives
// an empty Resources.
std::optional<Resources> ResourcesAt(const JsonObject& json, std::string_view key) {
  const std::optional<JsonArray> list = json.GetArray(key);
  return list ? std::optional(Resource::DeserializeFromJsonArray(*list)) : std::nullopt;
}

// Compares by resource type only and ignores the amount. Missing resources hold nothing.
bool HoldsItem(const std::optional<Resources>& resources, int itemId) {
  return resources && std::ranges::any_of(*resources, [&](const auto& one) {
           return one->ResourceType() == ItemResourceType(itemId);
         });
}

// Hands one entity offer to the map's placing code, which knows only the interface. It keeps its
// own copies of the offer and the price, so both stay as they were when placing began, while the
// bought count is asked from the shop each time.
class EntityPlaceBingoShopOffer final : public IEntityPlaceShopOffer {
 public:
  EntityPlaceBingoShopOffer(BingoShopPromotion& shop, BingoShopOffer offer, Ostrel::EntityData& data,
                            Resources price)
      : shop_(shop), offer_(std::move(offer)), data_(data), price_(std::move(price)) {}

  EntityPlaceShopOfferType Type() const override { return EntityPlaceShopOfferType::BingoShop; }
  Ostrel::EntityData& EntityData() const override { return *data_; }
  Resources Price() const override { return price_; }
  SignalStream Ends() const override { return shop_->Ends(); }
  bool IsLimited() const override {
    // True when at most one more can be bought. With a limit of 5, 3 bought leaves 2 and gives
    // false, and 4 bought leaves 1 and gives true. An offer without a limit is not limited.
    return offer_.Limit && *offer_.Limit - shop_->GetBoughtCount(offer_) < 2;
  }

  void Buy(Entity& entity, OnBought callback) override {
    shop_->OnEntityBought(data_->Id);
    // The callback takes plain Resources, so an answer without awards reaches it as an empty list.
    const auto tell = [callback](int sceneId, const std::optional<Resources>& awards) {
      callback(sceneId, awards.value_or(Resources()));
    };
    NetworkController::Instance->SendRequest(
        NetworkRequests::BuyEntityRequest(entity.OnMap(), {shop_, tell}, shop_->Id));
  }

 private:
  const Ptr<BingoShopPromotion> shop_;
  const BingoShopOffer offer_;
  const Ptr<Ostrel::EntityData> data_;
  const Resources price_;
};

}  // namespace

bool ChestBoughtOfferCondition::IsSatisfied(const BingoShopPromotion& promotion) const {
  // With a Count of 3, two purchases of the chest keep the offer back and the third releases it.
  // OnChestBought counts only chests that this shop offers, so ChestId has to name one of them.
  return promotion.GetBoughtCount(OfferType::Chest, ChestId) >= Count;
}

BingoShopOffer::BingoShopOffer(const JsonObject& json)
    : Id(json.GetNonNullInt("id")),
      Type(OfferTypeNamed(json.GetText("type"))),
      Limit(json.GetInt("limit")),
      TitleLocKey(json.GetText("titleLocKey")),
      ImageName(json.GetText("imageName")) {
  // Only entities carry their own price and awards here. For the other types both stay empty even
  // if the JSON has them, so HasOfferWithOnBuyAward can find something only among entities.
  if (Type == OfferType::Entity) {
    Price = ResourcesAt(json, "price");
    OnBuyAwards = ResourcesAt(json, "onBuyItems");
  }
  const std::optional<JsonObject> condition = json.GetObject("condition");
  if (!condition) return;
  // There is one kind of condition, and an unknown one raises rather than leaving the offer on
  // sale without it.
  if (condition->GetText("type") != "chestBought")
    Raise("Unknown offer condition type {}", condition->GetText("type"));
  Condition = {condition->GetNonNullInt("chestId"), condition->GetNonNullInt("count")};
}

BingoShopPromotion::BingoShopPromotion(PromotionType type, const PromotionSource& source, Starts starts)
    : Promotion(type, source.WithoutAwards(), starts),
      HasEventBingo(source.Parameters().GetBool("hasEventBingo", true)) {
  const JsonObject parameters = source.Parameters();
  if (const auto pages = parameters.GetArray("tooltipPages")) FromJson(pages->ToJson(), TooltipPagesData);
  for (const JsonValue& offer : parameters["offers"].AsArray()) Offers.emplace_back(offer.AsObject());
  for (const JsonValue& free : parameters.GetArray("freeChests").value_or(JsonArray()))
    FreeChest[free.AsObject().GetNonNullInt("chestId")] = free.AsObject().GetNonNullInt("count");
  for (const JsonValue& currency : parameters["resources"].AsArray())
    Resources.push_back(ResourceTypeFactory::FromJson(currency.AsObject()));

  // Indexing with bought[type] creates the map even when nothing is stored yet, which the later
  // calls of bought.at(type) need. If a stored list names an id twice, the last pair wins.
  for (const OfferType type : countedOffers) {
    std::map<int, int>& counts = bought[type];
    for (const JsonValue& pair : clientVars->GetArray(BoughtKey(type)).value_or(JsonArray()))
      counts[pair.AsObject().GetNonNullInt("Key")] = pair.AsObject().GetNonNullInt("Value");
  }
}

Ref<BingoShopPromotion> BingoShopPromotion::Started() {
  // Asks for the bingoShop type exactly, so a running ShopPromotion is not found although it
  // derives from this class.
  return ThePromotions().Find<BingoShopPromotion>([](const Promotion& shop) {
    return shop.Type == PromotionType::bingoShop && shop.Status() == PromotionStatus::started;
  });
}

bool BingoShopPromotion::BingoWindowFirstOpen() const {
  // The stored value means "not opened yet", the reverse of what its key says: a missing key reads
  // as true, and the first opening saves false. The shop window's flag works the same way.
  return clientVars->GetBool(IS_BINGO_WINDOW_OPENED_KEY, true);
}
bool BingoShopPromotion::BingoShopWindowFirstOpen() const {
  return clientVars->GetBool(IS_BINGO_SHOP_WINDOW_OPENED_KEY, true);
}
void BingoShopPromotion::SetBingoWindowFirstOpenDone() {
  clientVars->SaveVar(IS_BINGO_WINDOW_OPENED_KEY, false);
}
void BingoShopPromotion::SetBingoShopWindowFirstOpenDone() {
  clientVars->SaveVar(IS_BINGO_SHOP_WINDOW_OPENED_KEY, false);
}

std::string BingoShopPromotion::MainWindowPath(std::string_view prefix, std::string_view kind) const {
  // For the prefix "Abc" and the kind "Purchase" the name ends in "AbcPurchaseWindow". Nothing is
  // put between the directory and the name, so a separator has to come with the directory.
  return Format("{}{}{}Window", PromotionUiPathsResolver::GetWindowsDirPath(Type, prefix), prefix, kind);
}

void BingoShopPromotion::FillBundles(BundleSet& bundleSet) const {
  Promotion::FillBundles(bundleSet);
  for (const Offer& offer : Offers) {
    if (offer.Type == OfferType::Chest)
      bundleSet.FillByAsset(IconsManager::GetChestIconImagePath(offer.ImageName));
    if (offer.Type == OfferType::Award) bundleSet.FillByAsset(GetImagePrefabPath(offer));
    // Blueprints and the types handled above stop here. What follows loads the entity itself and
    // the icons for its price and awards, where the offer sets them.
    if (offer.Type != OfferType::Entity) continue;
    bundleSet.FillByEntityId(offer.Id);
    for (const auto& resources : {offer.Price, offer.OnBuyAwards})
      if (resources) bundleSet.FillByResources(*resources);
  }
}

// --- Who sells what

bool BingoShopPromotion::HasOffer(OfferType type, int id) const {
  return std::ranges::any_of(Offers,
                             [&](const Offer& offer) { return offer.Type == type && offer.Id == id; });
}

// Looks inside the awards of the packs' actions, in the order of the offers. It does not ask
// IsOnSale, so the pack found may be sold out.
std::optional<int> BingoShopPromotion::HasOfferWithItem(int itemId) const {
  for (const Offer& offer : Offers) {
    if (offer.Type == OfferType::Award &&
        HoldsItem(TheDataBase().GetNonNullActionData(offer.Id)->Awards, itemId))
      return offer.Id;
  }
  return {};
}

std::optional<int> BingoShopPromotion::HasOfferWithOnBuyAward(int itemId, OfferType offerType) const {
  for (const Offer& offer : Offers)
    if (offer.Type == offerType && HoldsItem(offer.OnBuyAwards, itemId)) return offer.Id;
  return {};
}

bool BingoShopPromotion::HaveCurrencyTutorial(const std::vector<int>& itemIds) const {
  // Every item must exist, come from the bingo shop and be one of this shop's currencies; a single
  // other one makes the answer false. An empty list gives true.
  return std::ranges::all_of(itemIds, [&](int id) {
    const Ptr<ItemData> item = TheDataBase().GetItemData(id);
    return item && item->Source == ItemSource::BingoShop &&
           std::ranges::count(Resources, ItemResourceType(id)) > 0;
  });
}

Ptr<BaseTutorial> BingoShopPromotion::GetCurrencyTutorial(int itemId) {
  return New<BingoShopTooltipTutorial>(Ref(*this), itemId);
}

// --- Buying

int BingoShopPromotion::GetBoughtCount(OfferType type, int id) const {
  // Only the counted types have a map, so this raises for blueprints. An id that was never bought
  // has no entry and counts as 0.
  if (!bought.contains(type)) Raise("Unknown offer type {}", NameOf(type));
  const auto found = bought.at(type).find(id);
  return found == bought.at(type).end() ? 0 : found->second;
}

// A pack may be used up though it was never counted here: the game can have ended before it took note.
bool BingoShopPromotion::IsOnSale(const Offer& offer) const {
  if (offer.Type == OfferType::Award && !TheProfile().ActionsEventsController->CanUse(offer.Id)) return false;
  // With a limit of 3, 2 bought is still on sale and 3 is not. The count is asked only when there
  // is a limit, which keeps a blueprint without one from raising in GetBoughtCount.
  return (!offer.Limit || GetBoughtCount(offer) < *offer.Limit) &&
         (!offer.Condition || offer.Condition->IsSatisfied(*this));
}

void BingoShopPromotion::OnBought(OfferType type, int id) {
  // A first purchase starts from 0. The whole list of the type is then saved again, since one
  // variable holds them all: a third purchase of id 7 stores Key 7 with Value 3 beside the other
  // ids.
  ++bought.at(type)[id];
  const JsonArray counts;
  for (const auto& [offer, count] : bought.at(type)) counts.Add(JsonObject{{"Key", offer}, {"Value", count}});
  clientVars->SaveVar(BoughtKey(type), counts);
}

void BingoShopPromotion::OnChestBought(int chestId) {
  if (HasOffer(OfferType::Chest, chestId)) OnBought(OfferType::Chest, chestId);
}

Task<std::optional<Resources>> BingoShopPromotion::BuyAward(Ptr<ActionData> actionData) {
  // An action with a store product is bought for real money, and any other is paid in game
  // currencies. Both ways count the pack only once it has succeeded, and return nullopt with no
  // count when the payment did not go through.
  if (!actionData->GooglePlayIAP.empty()) {
    const auto purchase = BillingController::Instance->InitiatePurchase(actionData->GooglePlayIAP, Id, false);
    const PurchaseResult result = co_await *purchase;
    if (result.Status != PurchaseStatus::Success) co_return std::nullopt;
    OnAwardBought(actionData->Id);
    co_return result.Resources;
  }
  // An action without a price is paid with an empty list. Passing Ends() lets the shop's end
  // cancel a payment that is still waiting.
  const auto payment = TheCurrencies().TryToUseResources(
      actionData->NeedResources.value_or(Ostrel::Resources()), {.CancelObservable = Ends()});
  if (co_await *payment != PayResult::Success) co_return std::nullopt;
  TheProfile().ActionsEventsController->Use(actionData->Id);
  const Ostrel::Resources awards = co_await NextOf(NetworkController::Instance->ObserveRequest(
      NetworkRequests::Assistance::GetAwardRequest(actionData->Id, Id, false)));
  OnAwardBought(actionData->Id);
  co_return awards;
}

Ptr<IEntityPlaceShopOffer> BingoShopPromotion::CreateEntityPlaceShopOffer(const Offer& offer,
                                                                          EntityData& entityData,
                                                                          Ostrel::Resources price) {
  // The map is not there yet when a shop that was running is loaded.
  auto& onPlace = TheMap().EntityPlaceManager->OnPlaceEntityFromShop;
  // This runs for each offer created, so the handler is removed before it is added. Otherwise one
  // placing would call it several times.
  onPlace.Remove(this, &BingoShopPromotion::OnPlaceEntityFromShop);
  onPlace.Add(this, &BingoShopPromotion::OnPlaceEntityFromShop);
  return New<EntityPlaceBingoShopOffer>(*this, offer, entityData, std::move(price));
}

void BingoShopPromotion::OnPlaceEntityFromShop(EntityBehaviour& behaviour, EntityPlaceShopOfferType type) {
  // Placings from other shops are not this one's to settle, nor are those that begin after its
  // end.
  if (type != EntityPlaceShopOfferType::BingoShop || HasEnded()) return;
  placing = behaviour.Entity;
  placing->IsometricData->MoveFinishObservable().First().Subscribe(this, [this, held = placing] {
    // Clears placing only if it is still the entity this subscription was made for. If A's move
    // finishes after B was taken in hand, B stays remembered.
    if (placing == held) placing = nullptr;
  });
}

// --- Its start and its end

void BingoShopPromotion::SetState(PromotionStatus state, bool initial) {
  const bool isStarted = state == PromotionStatus::started;
  // Only the start and the end matter here; other states leave the subscriptions and the free
  // chests alone.
  if (!isStarted && !PromotionStatusExt::HasEnded(state)) return;
  const ProfileController& profile = TheProfile();
  // While the profile is being read, the bingo's first fetch is still to come.
  if (initial && profile.BingoController->MainBingoStatus() != MainBingoStatus::Unknown)
    profile.BingoController->UpdateData();
  // Given only on the initial call, so that setting the started state again does not add the free
  // openings twice.
  if (initial && isStarted) profile.ChestsManager->AddFreeChests(FreeChest);
  // Removing first serves both cases: at the end it stops the counting, and at a start it keeps a
  // chest from being counted twice.
  profile.ChestsManager->OnChestBought.Remove(this, &BingoShopPromotion::OnChestBought);
  if (isStarted) profile.ChestsManager->OnChestBought.Add(this, &BingoShopPromotion::OnChestBought);
}

void BingoShopPromotion::SendStateToServer(PromotionStatus state) {
  // An entity whose move has finished is no longer in placing, so only one still in hand is
  // settled.
  if (PromotionStatusExt::HasEnded(state) && placing) SettlePlacing(*placing).OwnedBy(this);
  Promotion::SendStateToServer(state);
}

// What the player has in his hand when the shop closes goes into the warehouse, if he can pay for it.
Task<> BingoShopPromotion::SettlePlacing(Ptr<Entity> entity) {
  const Ostrel::Resources price = TheMap().EntityPlaceManager->CurrentPrice().value_or(Ostrel::Resources());
  // An entity that allows continuous placing is never kept. For the others the whole price must be
  // at hand: with a price of 50 and 30 owned, the placing is cancelled and nothing is paid.
  const bool canBeKept =
      !entity->IsometricData->CanUseContiniousPlacing() && TheCurrencies().HaveResources(price);
  // Payment is tried only after the check above, and the entity enters the warehouse only once it
  // has succeeded. A failed payment cancels the placing too.
  if (canBeKept && co_await EntityPlaceManager::PayInShop(price, PriceAlwaysHolds())) {
    OwnCity().ApplyBuildToWarehouse(*entity, false);
  } else {
    entity->IsometricData->CancelAction();
  }
}

}  // namespace Ostrel
