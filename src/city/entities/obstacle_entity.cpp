/*
 * Removes obstacles for a price. In an ordinary location the full price is paid, the sale is sent
 * and the obstacle goes when the preparing state is over. On an expedition it can be worn down in
 * portions: energy is paid, the character's queue does the work, the server confirms, and
 * TakeDamage lowers EnergyHealth or destroys the obstacle. Several obstacles can also be removed
 * at once for one merged price, after the player agrees in a window.
 */
#include "city/entities/obstacle_entity.h"

#include <algorithm>

#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/feature_windows/paying/remove_obstacles_window.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "city/net/requests/map_requests.h"
#include "city/windows/window_manager.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

// The result points into price, which must outlive it; it is price.end() when there is no energy
// part.
auto FindEnergyIn(const Resources& price) {
  return std::ranges::find(price, AwardType::expedition_energy, [](const auto& part) { return part->Type; });
}

std::optional<int> EnergyIn(const Resources& price) {
  const auto found = FindEnergyIn(price);
  return found == price.end() ? std::nullopt : std::optional((*found)->Count());
}

}  // namespace

void ObstacleEntity::Init(const EntityOrigin& origin) {
  Entity::Init(origin);
  if (origin.DestroyBonus) DestroyBonus = Resource::DeserializeFromJsonArray(*origin.DestroyBonus);
  // A health from the origin goes first, as the obstacle may be partly worn down. Otherwise it is
  // the energy of the full price, and it stays empty when the price has none: such an obstacle is
  // removed in one go.
  EnergyHealth = origin.EnergyHealth ? origin.EnergyHealth : EnergyIn(DestroyPriceFull());
}

Ptr<BaseInputHandler> ObstacleEntity::CreateInputHandler() { return New<ObstacleInputHandler>(*this); }

// --- Prices

Resources ObstacleEntity::DestroyPriceFull() const {
  return Data->DecorData->DestroyPrice.value_or(Resources());
}

Resources ObstacleEntity::DestroyPrice() const {
  return EnergyHealth ? PriceWithEnergy(*EnergyHealth) : DestroyPriceFull();
}

// Replaces the energy part and keeps the others. With a full price of 10 energy, 4 gives a price
// of 4.
Resources ObstacleEntity::PriceWithEnergy(int energy) const {
  Resources price = DestroyPriceFull();
  if (const auto full = FindEnergyIn(price); full != price.end()) price.erase(full);
  price.push_back(New<Resource>(AwardType::expedition_energy, energy));
  return price;
}

int ObstacleEntity::GetCashPriceToGet(const Resources& resources) {
  int sum = 0;
  // Only items count; other kinds of resource add nothing to the sum.
  for (const auto& resource : resources)
    sum += resource->Type == AwardType::item ? GetCashPriceToGet(*resource) : 0;
  return sum;
}

int ObstacleEntity::GetCashPriceToGet(const Resource& resource) {
  CurrencyManager& purse = TheCurrencies();
  // With 5 needed and 3 owned, the cash price of 2 is returned; with enough owned it is 0.
  const int missing = resource.Count() - purse.GetResourceCount(resource.ResourceType());
  return missing > 0 ? purse.GetCashPrice(resource.ResourceType(), missing) : 0;
}

// Tells the statistics of the items that are bought in order to pay.
Ptr<Tie> ObstacleEntity::GetAnalyticsChecker() {
  // Nothing has to be bought, so there is nothing to listen for and the tie is empty.
  if (GetCashPriceToGet(DestroyPriceFull()) < 1) return {};
  return TheInventory().OnItemCountChanged.Add(this, [this](int itemId, int, int diff) {
    const ItemResourceType item(itemId);
    const auto isItem = [&](const auto& part) { return part->ResourceType() == item; };
    // A fall in the count is the spending itself, not a purchase, and items outside the price
    // don't belong to this obstacle.
    if (diff <= 0 || std::ranges::none_of(DestroyPriceFull(), isItem)) return;
    Analytics::Instance->TrackBuySeaJourneysItemToDemolishObstacle(itemId,
                                                                   TheCurrencies().GetCashPrice(item, diff));
  });
}

Task<bool> ObstacleEntity::Pay(Resources price) {
  const Ptr<Tie> track = GetAnalyticsChecker();
  // A change of the entity's state cancels the payment, so a caller must not change the state
  // while it waits for Pay.
  const auto payment =
      TheCurrencies().TryToUseResources(price, {.CancelObservable = EntityStateChangedObservable().Signal()});
  const PayResult result = co_await *payment;
  // Cut as soon as the payment ends, or later gains of the same items would be counted for this
  // obstacle too.
  if (track) track->Cut();
  co_return result == PayResult::Success;
}

// --- Removing it

Ptr<Job> ObstacleEntity::Demolish() { return DemolishInternal().OwnedBy(TheProfile()); }

Task<> ObstacleEntity::DemolishInternal() {
  if (TheMap().CurrentLocation->IsExpedition) co_return co_await ExpeditionDamage();
  // The state is checked before paying, so that an obstacle already being demolished is not paid
  // for twice.
  if (StateAs<DemolishingState>() || !co_await Pay(DestroyPriceFull())) co_return;
  PlaySound(AudioClipType::Demolishing);
  SellEntity(MakePrepareState(New<DemolishingState>(), {this, &ObstacleEntity::DestroyEntity}));
}

Task<> ObstacleEntity::ExpeditionDamage() {
  const Ref<ExpeditionCharacter> character = TheMap().ExpeditionCharacter;
  // A queued obstacle already has its portion paid.
  if (character->IsObstacleInQueue(*this)) co_return;
  const int energyLeft = TheProfile().ExpeditionEnergy->Value();
  // An obstacle without a price can be removed even with no energy left.
  if (!DestroyPriceFull().empty() && energyLeft == 0) {
    TheWindows().OpenWindowOnTop(BaseEnergyWindow::Data(*TheProfile().ExpeditionEnergy));
    co_return;
  }

  // Set before Pay, because a change of state during the payment would cancel it. If the payment
  // fails, the state is emptied again below.
  SetState(New<DemolishingState>());
  const Resources price =
      EnergyHealth ? PriceWithEnergy(std::min(*EnergyHealth, energyLeft)) : DestroyPriceFull();
  if (!co_await Pay(price)) {
    SetState({});
    co_return;
  }

  // Set once the server has answered and the damage is applied, so this task lasts until the
  // character's work is done.
  Completion<> dug;
  const auto work = [this, dug, energy = EnergyIn(price)](const Vestra::Callback<>& done) {
    const Answered after(this, [this, dug, energy, done] mutable {
      TakeDamage(energy);
      done();
      dug.Set();
    });
    // Without energy in the price there are no portions, and the whole obstacle is sold.
    if (energy) return DamageEntity(*energy, after);
    SellEntity(after);
  };
  character->AddObstacleInQueue(*this, {this, work});
  co_await dug;
}

void ObstacleEntity::TakeDamage(std::optional<int> energy) {
  // The energy may be empty only if EnergyHealth is too, since PriceWithEnergy always adds an
  // energy part. With a health of 10, paying 10 destroys the obstacle, while 4 leaves 6 and an
  // empty state, ready for the next portion.
  if (!EnergyHealth || energy >= EnergyHealth) return DestroyEntity();
  *EnergyHealth -= energy.value();
  EnergyHealthChanged.Raise(*EnergyHealth);
  SetState({});
}

Task<bool> ObstacleEntity::Demolish(std::vector<Ptr<ObstacleEntity>> obstacles) {
  // Those that are being removed have been paid for.
  std::erase_if(obstacles, [](const auto& obstacle) { return obstacle->IsIn(EntityStateType::Preparing); });
  // Nothing is left to pay for, which counts as success and opens no window.
  if (obstacles.empty()) co_return true;
  Resources price;
  for (const auto& obstacle : obstacles) {
    for (const auto& part : obstacle->DestroyPriceFull()) price.push_back(part);
  }
  // The window and the payment get the same merged price, so the player agrees to what is then
  // taken.
  price = Resource::MergeResources(price);

  const auto answer = New<Vestra::RequestResult<bool>>();
  TheWindows().OpenWindowOnTop(
      RemoveObstaclesWindow::Data{price, {*answer, &Vestra::RequestResult<bool>::OnResult}});
  if (!co_await *answer) co_return false;
  const auto payment = TheCurrencies().TryToUseResources(price, {.CancelObservable = PriceAlwaysHolds()});
  if (co_await *payment != PayResult::Success) co_return false;
  // Reached only after the whole sum is paid; a refusal or a failed payment leaves each obstacle
  // as it was.
  for (const auto& obstacle : obstacles) obstacle->DemolishImmediately();
  co_return true;
}

void ObstacleEntity::DemolishImmediately() {
  // Goes from the city at once, without a preparing state or waiting for the answer. The awards
  // still come with it, through GivingAwards.
  DestroyEntity();
  SellEntity();
}

void ObstacleEntity::DestroyEntity() { OwnCity().DestroyEntity(*this); }

void ObstacleEntity::SellEntity(Answered callback) {
  Send(NetworkRequests::SellEntityRequest(SceneId, GivingAwards(std::move(callback))));
}

void ObstacleEntity::DamageEntity(int energyCount, Answered callback) {
  const auto take = [this, callback](const NetworkRequests::DamageEntityResponse& response) {
    GiveBuildingAwards(response.Awards);
    // What is left is stored before the callback, which may destroy the entity. The callback gets
    // an empty object, as the awards have been dealt with here.
    DestroyBonus = response.AwardsLeft;
    callback({});
  };
  Send(NetworkRequests::DamageEntityRequest(SceneId, energyCount, {this, take}));
}

}  // namespace Ostrel
