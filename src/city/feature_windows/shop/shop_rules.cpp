/*
 * Decides what the shop offers and what stands in the way of buying it. GetEntities filters the
 * database with IsListed and sorts by RankOf, while HindranceOf names the first obstacle for one
 * entity, which the tiles turn into their look. The answers are worked out anew from the profile
 * and the current map, so a caller has to ask again after a change.
 */
#include "city/feature_windows/shop/shop_rules.h"

#include "city/config/database/data_base_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/population.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "devtools/debug_controller.h"

namespace Ostrel::ShopRules {

using namespace platform;

bool IsListed(const EntityData& entity) {
  if (!entity.ShopData || !entity.ShopData->Price) return false;
  if (entity.BuildingData && entity.BuildingData->UpgradesFrom) return false;
  // With HiddenShopOnly off, a hidden entity gives true == false and is left out; with it on, only
  // the hidden ones are listed.
  return (entity.ShopData->ShopView == ShopView::hidden) == DebugController::Instance->HiddenShopOnly;
}

namespace {

// Arrays compare from the left and false sorts before true, so the first test weighs most. An
// entity that merely may not stand here, {0,0,0,0,1}, comes before one that is sold out,
// {1,0,0,0,0}.
auto RankOf(const Ptr<EntityData>& entity) {
  const ProfileController& player = TheProfile();
  return std::array{!player.EntityController->CanBuildMore(*entity),
                    !player.EntityController->IsEntityUnlocked(*entity, true),
                    EntityController::IsLimitedByExpansionsCount(*entity),
                    !player.Population->CheckMaxPopulationIsEnoughFor(*entity), !MayStandHere(*entity)};
}

}  // namespace

// The order of the tests decides which hindrance is told when several hold. The entity must have
// ShopData, and a wonder also a Price, as IsListed demands.
Hindrance HindranceOf(const EntityData& entity) {
  using enum Hindrance;
  const ProfileController& player = TheProfile();
  const EntityController& city = *player.EntityController;
  if (LockOfThisLocation()) return LocationLocked;
  if (!city.IsEntityUnlocked(entity, true)) return NotUnlocked;
  const bool isStored = city.CountEntitiesAtWarehouse(entity.Id) > 0, isSoldOut = !city.CanBuildMore(entity);
  // With a limit of 1, a sold out entity is Unique if none is stored; with one in the warehouse it
  // passes on and may end as CountLimitButStored.
  if (isSoldOut && entity.BuildingCountLimit == 1 && !isStored) return Unique;
  if (!player.Population->CheckMaxPopulationIsEnoughFor(entity)) return Population;
  if (!MayStandHere(entity)) return WrongLocation;
  if (isSoldOut) return isStored ? CountLimitButStored : CountLimit;
  if (EntityController::IsLimitedByExpansionsCount(entity)) {
    if (isStored) return LandLimitButStored;
    return EntityController::IsTotalExpansionLimitReached(entity) ? AllLandTooLittle : NeedsLand;
  }
  const bool isWonder = entity.ShopData->ShopPage == ShopPage::wonders;
  // Only wonders are held back for want of their price; whatever else the player cannot afford
  // still gets None.
  return isWonder && !player.CurrencyManager->HaveResources(*entity.ShopData->Price) ? NoBlueprints : None;
}

Offers GetEntities(ShopPage page) {
  Offers offers = TheDataBase().Entities();
  std::erase_if(offers, [page](const Ptr<EntityData>& entity) {
    return !IsListed(*entity) || entity->ShopData->ShopPage != page;
  });
  std::ranges::stable_sort(offers, {}, RankOf);  // else in the order of their table
  return offers;
}

bool IsNew(const EntityData& entity) {
  return entity.Version == Vestra::GlobalVars::Version() && !EntityController::CheckNewEntityUnlock(entity) &&
         EntityController::CheckNewEntityNotifier(entity);
}

std::optional<LocationLockObject> LockOfThisLocation() {
  return TheProfile().LocationsController->GetLocationModel(TheMap().CurrentLocation->Id).LockObject();
}

bool MayStandHere(const EntityData& entity) {
  return entity.MapData.IsAllowedInLocation(TheMap().CurrentLocation->Id);
}

}  // namespace Ostrel::ShopRules
