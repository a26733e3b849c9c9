/*
 * Fills a shop tile and answers its buttons according to what keeps the player from buying.
 * ChecForkUnlock asks HindranceOf, keeps the result in hindrance_, and reads the matching row of
 * kTileLooks for the buttons, cover and text; EnableInactiveOverlay, NeedText and
 * OnBackgroundClick go by the same field. It therefore has to run after entityData is set, and
 * again when the hindrance may have changed, as after a paid unlock. Several other buttons start
 * tutorials that lead to the missing land, location or stored building.
 */
#include "city/feature_windows/shop/shop_tiles.h"

#include "city/config/languages/localization.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/economy/pay/pay_data.h"
#include "city/economy/population.h"
#include "city/feature_windows/shop/entity_yields.h"
#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/window_parts.h"
#include "core/graphics/color_matrix.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;
using ShopRules::Hindrance;

DESCRIBE(EntityItem) {
  BASE(Component);
  FIELDS(Icon, PopularBackground, BuyButton, UnlockButton, ShowButton, BackgroundButton, ShowStoredButton,
         ShowExpansionButton, unlockHintButton, travelButton);
  FIELDS(LockIcon, Overlay, Notifier, priceLayout, NeedTitle, NeedInfo, ItemName, UnlockCost, StoredCount,
         yields);
  OPERATIONS(Buy, Unlock, Show, ShowStored, ShowExpansion, OnTravelClick, ShowLocationHint,
             OnBackgroundClick);
}
DESCRIBE(PopularItem) {
  BASE(Component);
  FIELDS(Image, Name);
}

namespace {

namespace Shows {
// Each value is a bit of its own, so a row can join several: Locked | Buy | Grey is 2 + 4 + 1 + 8
// = 15.
enum : unsigned {
  Buy = 1,
  Covered = 2,
  Lock = 4,
  Grey = 8,
  Hint = 16,
  Show = 32,
  Travel = 64,
  Stored = 128,
  Land = 256
};
constexpr unsigned Locked = Covered | Lock;
}  // namespace Shows

struct TileLook {
  Hindrance hindrance;
  unsigned shows;
  std::string_view text = {};
  void (EntityItem::*onBackground)() = nullptr;
};

// Each Hindrance needs a row here, since LookOf does not test whether it found one. A row without
// onBackground leaves the background dead and IsTouchable false.
constexpr TileLook kTileLooks[] = {
    {Hindrance::LocationLocked, Shows::Locked | Shows::Hint | Shows::Show, "#CANT_BE_PLACED_HERE"},
    {Hindrance::NotUnlocked, Shows::Covered | Shows::Buy | Shows::Grey},
    {Hindrance::Unique, Shows::Locked | Shows::Show | Shows::Grey, "#NEED_UNIQUE", &EntityItem::Show},
    {Hindrance::Population, Shows::Locked | Shows::Buy, "#MOBILE_INCREASE_POPULATION"},
    {Hindrance::WrongLocation, Shows::Locked | Shows::Hint | Shows::Travel, "#CANT_BE_PLACED_HERE"},
    {Hindrance::CountLimitButStored, Shows::Locked | Shows::Stored | Shows::Grey,
     "#BUILDING_LIMIT_IS_REACHED", &EntityItem::ShowStored},
    {Hindrance::CountLimit, Shows::Locked | Shows::Buy | Shows::Grey, "#BUILDING_LIMIT_IS_REACHED"},
    {Hindrance::LandLimitButStored, Shows::Locked | Shows::Stored, "#BUY_MORE_EXPANSIONS",
     &EntityItem::ShowStored},
    {Hindrance::AllLandTooLittle, Shows::Locked | Shows::Buy, "#BUILDING_LIMIT_IS_REACHED"},
    {Hindrance::NeedsLand, Shows::Locked | Shows::Land, "#BUY_MORE_EXPANSIONS", &EntityItem::ShowExpansion},
    {Hindrance::NoBlueprints, Shows::Buy},
    {Hindrance::None, Shows::Buy, {}, &EntityItem::Buy},
};

const TileLook& LookOf(Hindrance hindrance) {
  return *std::ranges::find(kTileLooks, hindrance, &TileLook::hindrance);
}

}  // namespace

void EntityItem::OnWake() { PlayCitySound(AudioClipType::GenericTabSwitch); }

void EntityItem::OnDestroy() {
  // When the game shuts down, the controllers may be gone before the tile.
  if (CityAudioController::Instance && ProfileController::Instance)
    PlayCitySound(AudioClipType::GenericTabSwitch);
}

void EntityItem::Init(EntityData& entity) {
  entityData = entity;
  ItemName->SetText(EntityTitle(entity.Id));
  IconsManager::Instance->SetEntityThumbToImage(*Icon, entity.Id);
  ShowPrice(*priceLayout, *entity.ShopData->Price);
  yields->UpdateReward(entity);
  ChecForkUnlock();

  // Asked before SetNewEntityNotifier marks the entity as seen, so the notifier still lights on
  // this tile.
  const bool isNew = ShopRules::IsNew(entity);
  Notifier->SetActive(isNew);
  if (isNew) EntityController::SetNewEntityNotifier(entity);
}

// --- Why it cannot be bought

void EntityItem::ChecForkUnlock() {
  // Set first, as EnableInactiveOverlay and NeedText below read it.
  hindrance_ = ShopRules::HindranceOf(*entityData);
  const TileLook& look = LookOf(hindrance_);
  SetShown(*BuyButton, look.shows & Shows::Buy);
  SetShown(*unlockHintButton, look.shows & Shows::Hint);
  SetShown(*ShowButton, look.shows & Shows::Show);
  SetShown(*travelButton, look.shows & Shows::Travel);
  SetShown(*ShowStoredButton, look.shows & Shows::Stored);
  SetShown(*ShowExpansionButton, look.shows & Shows::Land);
  GreyScale::SetGrayScale(PopularBackground->Object(), look.shows & Shows::Grey);
  EnableInactiveOverlay(false);
  SetShown(*yields, !(look.shows & Shows::Covered));
  BackgroundButton->SetInteractable(look.onBackground);

  NeedInfo->SetText(NeedText());
  SetShown(*NeedTitle, hindrance_ == Hindrance::NotUnlocked);
  SetShown(*UnlockButton, false);
  // Comes after NeedInfo and UnlockButton have got their defaults, which it replaces where there
  // is a need to tell.
  if (hindrance_ == Hindrance::NotUnlocked) ShowUnlockNeed();
  if (look.shows & Shows::Stored)
    StoredCount->SetText(
        Localization::LocEx("#STORED_COUNT", OwnCity().CountEntitiesAtWarehouse(entityData->Id)));
}

std::string EntityItem::NeedText() const {
  const std::string_view key = LookOf(hindrance_).text;
  if (hindrance_ == Hindrance::Population) {
    // The call fills this in with the number for the text; its verdict is already known from
    // hindrance_.
    int needed = 0;
    TheProfile().Population->CheckMaxPopulationIsEnoughFor(*entityData, needed);
    return Localization::LocEx(key, needed);
  }
  if (hindrance_ == Hindrance::LandLimitButStored || hindrance_ == Hindrance::NeedsLand)
    return Localization::LocEx(key, EntityController::GetNeedExpansionsToUnlockCount(*entityData));
  return Localization::Loc(key);
}

void EntityItem::ShowUnlockNeed() {
  const Localization::NeedTag need = Localization::GetNeedTag(*entityData, false);
  NeedTitle->SetText(need.unlockTitle);
  if (need.unlockNeed.empty()) return;
  const EntityUnlockData& unlock = entityData->UnlockData;
  // An empty Level compares less than any number, so it is not read below when missing. With Level
  // 12 and a player at 9 the text asks for the level; at 12 it is unlockNeed.
  const bool lacksLevel = unlock.Level > TheProfile().Level->Value.Get();
  NeedInfo->SetText(lacksLevel ? Localization::LocEx("#REQUIRES_LEVEL", *unlock.Level) : need.unlockNeed);
  SetShown(*UnlockButton, unlock.UnlockCost.has_value());
  UnlockCost->SetText(std::to_string(unlock.UnlockCost.value_or(0)));
}

// A tile held back by a tutorial alone gets the lock but no cover. One covered for a reason of its
// own keeps its look whatever enable says: NotUnlocked has a cover and no lock either way.
void EntityItem::EnableInactiveOverlay(bool enable) {
  const unsigned shows = LookOf(hindrance_).shows;
  const bool isCovered = shows & Shows::Covered;
  Overlay->SetActive(isCovered);  // one that only a tutorial holds back has nothing to explain
  LockIcon->SetActive(isCovered ? shows & Shows::Lock : enable);
  // Some rows show the button on a tile that cannot be bought, so being shown is not enough to
  // make it work.
  BuyButton->SetInteractable(hindrance_ == Hindrance::None && !enable);
}

bool EntityItem::IsTouchable() const { return BackgroundButton->Interactable(); }

// --- Its buttons

void EntityItem::OnBackgroundClick() {
  // Raised before the action, so that a tutorial waiting for this tap finishes before the action
  // starts another. Buy raises it itself, after placing.
  if (hindrance_ != Hindrance::None) OnClicked();
  (this->*LookOf(hindrance_).onBackground)();
}

// No price is taken here; the entity is noted as last bought and handed over for placing.
void EntityItem::Buy() {
  const Ptr<EntityData> chosen = entityData;
  OwnCity().AddLastBought(*chosen);
  TheMap().EntityPlaceManager->PlaceEntityFromShop(*chosen);
  OnClicked();  // a tutorial goes on with what is in the hand now
}

void EntityItem::Unlock() {
  const auto onPaid = [this](PayResult result) {
    // Any other result leaves the tile as it was. After a success another hindrance may show, such
    // as Population.
    if (result == PayResult::Success) ChecForkUnlock();
  };
  OwnCity().TryToUnlockEntityByCash(entityData->Id, {this, onPaid}, PaymentPurpose::Shop);
}

void EntityItem::ShowLocationHint() {
  SceneObject& button = unlockHintButton->Object();
  // The lock of the location goes before the entity's own limits, in the order in which
  // HindranceOf tests them.
  if (const auto lock = ShopRules::LockOfThisLocation())
    HintPanel::CreateLocationHint(button, Localization::Loc(lock->UnlockMessageLocKey), false, {});
  else
    HintPanel::CreateLocationHint(button, *entityData, false);
}

void EntityItem::Show() {
  // In a locked location the button leads to the entity that the lock names; for a Unique one it
  // leads to the entity of this tile.
  if (const auto lock = ShopRules::LockOfThisLocation())
    return TheTutorials().StartBuildPlacedBuilding(lock->EntityId);
  TheTutorials().EntityShow(entityData->Id);
}

void EntityItem::ShowStored() {
  TheTutorials().StartTutorial(New<GetEntityFromWarehouseTutorial>(*entityData));
}

void EntityItem::ShowExpansion() {
  // The same number that NeedText puts on the tile.
  TheTutorials().StartTutorial(
      New<ShowManyExpansionsTutorial>(EntityController::GetNeedExpansionsToUnlockCount(*entityData)));
}

void EntityItem::OnTravelClick() {
  TheTutorials().StartTutorial(New<TravelTutorial>(entityData->MapData.GetAvailableLocations()));
}

void PopularItem::Init(const EntityData& entity) {
  IconsManager::Instance->SetEntityThumbToImage(*Image, entity.Id);
  Name->SetText(EntityTitle(entity.Id));
}

}  // namespace Ostrel
