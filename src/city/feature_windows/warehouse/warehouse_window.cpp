/*
 * Shows the unplaced belongings as tiles, and places one or leads the player to where it can go.
 * ShowBuildings takes the entries of a WarehouseStock for the chosen tab, and each tile is filled
 * from one of them by index. The tile then works out its lock, which decides whether the place or
 * the travel button shows, and the tutorial step points at whichever it is. The tiles and the step
 * share entries_, so its order must match the list on screen.
 */
#include "city/feature_windows/warehouse/warehouse_window.h"

#include "city/config/goods/skins_db.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/population.h"
#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/shop/entity_yields.h"
#include "city/feature_windows/shop/shop_rules.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/features/skins_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/graphics/color_matrix.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(WarehouseWindowItem) {
  BASE(Component);
  FIELDS(icon, nameField, countField, unlockInfo, travelButtonText, placeButton, backgroundButton,
         unlockHintButton, travelButton, lockOverlay, unlockTitle, skinImage, yields);
  OPERATIONS(Place, ShowLocationHint, OnTravelClick);
}
DESCRIBE(WarehouseWindow) {
  BASE(BaseWindow);
  FIELDS(tabs, allTab, EmptyStorageLoc, emptyPanel, scroll);
  OPERATIONS(GoShopPage);
}

// --- An entry

void WarehouseWindowItem::Reuse(const WarehouseWindowItemData& entry) {
  data = entry;
  const int id = data.entityData->Id;
  nameField->SetText(EntityTitle(id));
  countField->SetText(Localization::LocNumber(data.count));
  const Ptr<SkinData> skin = GetSkinData();
  if (skin)
    IconsManager::Instance->SetEntitySkinToImage(*icon, *skin);
  else
    IconsManager::Instance->SetEntityThumbToImage(*icon, id);
  skinImage->SetActive(TheProfile().SkinsController->HaveSkins(id));
  yields->UpdateReward(*data.entityData);
  UpdateLock(static_cast<bool>(skin));
}

// A skin is offered when the city has no copy of the entity, or when its one copy is unfinished or
// already wears a skin. Two copies, or a single finished one without a skin, give null, and Reuse
// then shows the plain thumbnail.
Ptr<SkinData> WarehouseWindowItem::GetSkinData() const {
  const auto& copies = OwnCity().Entities.GetEntitiesById(data.entityData->Id);
  if (copies.size() > 1) return {};
  if (copies.size() == 1) {
    const auto* building = copies[0]->As<BuildingEntity>();
    const bool isUnfinished = building && !building->IsBuildingFinished();
    if (!isUnfinished && !copies[0]->SkinData()) return {};
  }
  return TheProfile().SkinsController->GetFirstSkinByEntityId(data.entityData->Id);
}

// The first reason found wins, so the order matters: the lock of the whole location, a skin
// without its building, the two population checks, then whether the entity may stand here. With
// none of them the last call passes an empty reason, which opens the tile.
void WarehouseWindowItem::UpdateLock(bool isSkin) {
  const EntityData& entity = *data.entityData;
  const Population& population = *TheProfile().Population;
  travelButtonText->SetAsLangKey("#SHOP_GO_THERE");
  if (ShopRules::LockOfThisLocation())
    return Lock(Localization::Loc("#CANT_BE_PLACED_HERE"), *travelButton, true);
  // A skin alone cannot be placed; the building that it is meant for can.
  if (isSkin && !OwnCity().HaveEntity(entity.Id, true) &&
      OwnCity().CountEntitiesAtWarehouse(entity.Id) == 0) {
    travelButtonText->SetAsLangKey("#SHOW");
    return Lock(Localization::LocEx("#NEED_BUILDING", Localization::GetEntityNameTag(entity.Id)),
                *travelButton, false);
  }
  // Filled in by the checks below, for their messages.
  int needed = 0;
  if (!population.CheckMaxPopulationIsEnoughFor(entity, needed))
    return Lock(Localization::LocEx("#MOBILE_INCREASE_POPULATION", needed), *placeButton, false);
  if (!population.CheckPopulationIsEnoughFor(entity, needed))
    return Lock(Localization::LocEx("#NEED_POPULATION", needed), *placeButton, false);
  if (!ShopRules::MayStandHere(entity))
    return Lock(Localization::Loc("#CANT_BE_PLACED_HERE"), *travelButton, true);
  Lock("", *placeButton, false);
}

// Without a reason it is open.
void WarehouseWindowItem::Lock(const std::string& reason, Button& button, bool hasHint) {
  const bool isOpen = reason.empty();
  lockOverlay->SetActive(!isOpen);
  SetShown(*yields, isOpen);
  unlockInfo->SetText(reason);
  unlockTitle->SetActive(!isOpen && !hasHint);
  SetShown(*unlockHintButton, hasHint);
  // Tiles are reused, so both buttons are set each time: the given one shows and the other hides.
  for (const Ref<Button>& each : {placeButton, travelButton}) SetShown(*each, &*each == &button);
  placeButton->SetInteractable(isOpen);
  backgroundButton->SetInteractable(isOpen);
}

Button& WarehouseWindowItem::TutorialButton() const {
  // Lock leaves just one of the two shown. A tile locked for want of population still shows the
  // place button, disabled.
  return travelButton->Object().IsSwitchedOn() ? *travelButton : *placeButton;
}

void WarehouseWindowItem::Place() {
  Object().FindAbove<BaseWindow>()->Close();
  TheProfile().AddLastWarehouseEntityId(data.entityData->Id);
  EntityPlaceManager& placing = *TheMap().EntityPlaceManager;
  // An entry of two stored copies and one item uses the item first; once that is gone, a new list
  // has no itemId and the stored ones follow.
  if (data.itemId) return placing.PlaceEntityFromItem(*data.itemId);
  placing.PlaceEntityFromWarehouse(data.entityData->Id);
}

void WarehouseWindowItem::ShowLocationHint() {
  SceneObject& button = unlockHintButton->Object();
  // The lock of the whole location goes before the entity's own conditions, as in UpdateLock.
  if (const auto lock = ShopRules::LockOfThisLocation())
    HintPanel::CreateLocationHint(button, Localization::Loc(lock->UnlockMessageLocKey), true, {});
  else
    HintPanel::CreateLocationHint(button, *data.entityData, true);
}

void WarehouseWindowItem::OnTravelClick() {
  if (const auto lock = ShopRules::LockOfThisLocation())
    return TheTutorials().StartBuildPlacedBuilding(lock->EntityId);
  const EntityData& stored = *data.entityData;
  if (stored.MapData.IsAllowedInLocation(TheMap().CurrentLocation->Id))
    return TheTutorials().StartTutorial(New<ShowBuildingTutorial>(stored.Id));  // a skin
  TheTutorials().StartTutorial(New<TravelTutorial>(stored.MapData.GetAvailableLocations()));
}

// --- The window

void WarehouseWindow::InitInternal(std::optional<ShopPage> page) {
  const auto bind = [&](Toggle& tab, std::optional<ShopPage> itsPage) {
    // Set silently and before the handler is added, so the list is built just once, by the call at
    // the end. When no page was asked for, both sides are empty for allTab and compare equal.
    tab.SetOnSilently(itsPage == page);
    tab.OnValueChanged.Add(this, [this, itsPage](bool isOn) {
      // A tab that goes off must not load its page over that of the one that came on.
      if (isOn) ShowBuildings(itsPage);
    });
  };
  bind(*allTab, std::nullopt);
  for (const auto& [itsPage, tab] : tabs) bind(*tab, itsPage);
  ShowBuildings(page);
}

void WarehouseWindow::ShowBuildings(std::optional<ShopPage> page) {
  const WarehouseStock stock(page);
  // The stock ends with this call, while the tutorial step looks its entity up in entries_ later.
  entries_ = stock.Entries;
  emptyPanel->SetActive(entries_.empty());
  EmptyStorageLoc->SetAsLangKey(stock.HasAnyOnAnyPage ? CUR_EMPTY_KEY : ALL_EMPTY_KEY);
  SetShown(*scroll, !entries_.empty());
  scroll->Show<WarehouseWindowItem>(
      this, entries_.size(), [this](WarehouseWindowItem& tile, int index) { tile.Reuse(entries_[index]); });
}

void WarehouseWindow::SetToggle(ShopPage page, bool enable) {
  const auto tab = tabs.find(page);
  if (tab == tabs.end()) return;
  tab->second->SetInteractable(enable);
  GreyScale::SetGrayScale(tab->second->Object(), !enable);
}

void WarehouseWindow::GoShopPage() {
  Close();
  WindowManager->AddWindowToQueue(ShopWindow::PREFAB_PATH);
}

void WarehouseWindow::Step::OnStartWindowStep() {
  auto& warehouse = dynamic_cast<WarehouseWindow&>(*window);
  const auto& entries = warehouse.entries_;
  const auto found =
      std::ranges::find(entries, entityId_, [](const auto& entry) { return entry.entityData->Id; });
  if (found == entries.end()) return AssertAndEnd(Format("entity {} is not in the warehouse", entityId_));
  // The position in entries_ is also the tile's index in the list, as ShowBuildings filled it.
  SceneObject& tile = warehouse.scroll->Reveal(static_cast<int>(found - entries.begin()));
  Button& button = tile.Find<WarehouseWindowItem>()->TutorialButton();
  PointAt(*this, button);
  UnlockChildren({button.Object()});
  // OnTravelClick leaves the window open, so the step closes it, and that closing finishes the
  // step. Place closes the window by itself, hence the test.
  button.OnClick.Add(this, [this] {
    if (window) window->Close();
  });
}

}  // namespace Ostrel
