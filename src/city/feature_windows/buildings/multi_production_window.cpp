/*
 * Offers one production of a building, shows what it takes and yields, and starts it once the
 * goods are there. The offer is drawn at random from those open at the player's level and stored
 * in the preferences, so it stays the same until it is started. Init picks it first and then
 * builds the lists. After that, the inventory and the building's state keep the rows and the start
 * button up to date.
 */
#include "city/feature_windows/buildings/multi_production_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/production_entities.h"
#include "city/feature_windows/buildings/building_windows.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/time/time_formatter.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- An item that it takes

DESCRIBE(ProductionIncomingItem) {
  BASE(Component);
  FIELDS(icon, count, cashCount, itemName, buyButton, showButton, enoughPanel, notEnoughPanel);
}

void ProductionIncomingItem::Init(Ptr<Resource> need) {
  // Only items can be shown in this row; the cast to a reference throws for any other resource.
  resource = dynamic_cast<ItemResource&>(*need);
  const int id = resource->ItemId;
  const Ptr<Resource> price = resource->Data()->Price;
  IconsManager::Instance->SetItemIconToImage(*icon, id);
  itemName->SetText(Localization::Loc(Format("#CONSUME_{}", id)));
  // An item without a price can't be bought, so the button is hidden and its number is left alone.
  SetShown(*buyButton, static_cast<bool>(price));
  if (price) cashCount->SetText(Localization::LocNumber(price->Count()));
  showButton->OnClick.Add(this, &ProductionIncomingItem::OnShowClick);
  buyButton->OnClick.Add(this, [id] { TheCurrencies().TryToBuyItem(id, 1, false); });
  TheInventory().OnItemCountChanged.Add(this, &ProductionIncomingItem::UpdateData);
  // The event reports later changes only, so the first numbers are set by hand.
  UpdateData();
}

// Holding exactly the needed number is enough: 5 of 5 shows the enough panels, while 3 of 5 shows
// the other one and reads 3/5.
void ProductionIncomingItem::UpdateData() {
  const int held = TheInventory().GetItemCount(resource->ItemId);
  for (const auto& piece : enoughPanel) piece->SetActive(held >= resource->Count());
  notEnoughPanel->SetActive(held < resource->Count());
  count->SetText(Format("{}/{}", held, resource->Count()));
}

void ProductionIncomingItem::OnShowClick() { TheTutorials().StartResourceTutorial(resource->ResourceType()); }

// --- The window

DESCRIBE(MultiProductionWindow) {
  BASE(BaseWindow);
  FIELDS(itemPrefab, title, desc, time, startButton, closeButton, incomingLayout, outgoingLayout);
}

void MultiProductionWindow::Open(BusinessEntity& building) {
  TheWindows().OpenWindowOnTop(PREFAB_PATH, Ptr(building), true);
}

void MultiProductionWindow::Init(const Ptr<BusinessEntity>& building) {
  entity = building;
  // The building must be set before this, as the choice is made from its productions. The result
  // may be empty; then no lists are built and the start button stays disabled.
  production = PickProduction();
  ScrollCameraBeside(*entity);
  title->SetText(Localization::Loc(Localization::GetEntityNameTag(entity->Id())));
  startButton->OnClick.Add(this, &MultiProductionWindow::StartProduction);
  closeButton->OnClick.Add(this, [this] { Close(); });
  if (production) ShowProduction();
  TheInventory().OnItemCountChanged.Add(this, &MultiProductionWindow::UpdateStartButton);
  entity->OnEntityStateChanged.Add(this, &MultiProductionWindow::UpdateStartButton);
  UpdateStartButton();
}

// All such buildings share the one stored number.
Ptr<Production> MultiProductionWindow::PickProduction() const {
  const Productions& all = entity->Data->BuildingData->Productions;
  // A stored number that this building doesn't know is passed over, and the draw below replaces
  // it. The level isn't checked again for a kept one.
  if (const Ptr<Production> kept = all.Find(Preferences().GetInt(CurrProductionIdKey))) return kept;
  std::vector<Ptr<Production>> open;
  for (const auto& [id, one] : all) {
    // A player at level 5 may draw productions of level 5 and below.
    if (one->Level <= TheProfile().Level->Value.Get()) open.push_back(one);
  }
  if (open.empty()) return {};
  const Ptr<Production> drawn = open[RandomInt(0, static_cast<int>(open.size()))];
  // Stored at once, so closing and reopening the window can't be used to draw a better offer.
  Preferences().Set(CurrProductionIdKey, drawn->Id);
  Preferences().Flush();
  return drawn;
}

void MultiProductionWindow::ShowProduction() {
  time->SetText(TimeFormatter::RunningTimeToString(production->Time, RunningTimeFormat::HHMMSS,
                                                   StaticTimeFormat::SHORT));
  // The production must have a list of needs, even an empty one, or value() throws.
  for (const Ptr<Resource>& need : production->Incoming.value())
    Instantiate(*itemPrefab, &*incomingLayout).Find<ProductionIncomingItem>()->Init(need);
  // The loot is gathered first because the merge works on the whole list.
  Resources yields;
  for (const Loot& loot : production->Outcoming) yields.push_back(loot.Resource);
  for (const Ptr<Resource>& yield : Resource::MergeResources(yields))
    NeedResourceElement::Create(*yield, *outgoingLayout, ResourceElementType::rent);
}

// The HUD's button leads here also while the boats are out, or back and not unloaded yet.
void MultiProductionWindow::UpdateStartButton() {
  // A building without a state counts as idle, like one that waits.
  const bool isIdle = !entity->State() || entity->IsIn(EntityStateType::Waiting);
  // The state chooses the end of the tag: building 12 with loot to collect gives
  // #MAPOBJECT_12_LAUNCH_PANEL_BACK, and while it is still busy the end is OUT.
  const std::string_view news = isIdle ? "DESC" : entity->IsIn(EntityStateType::Loot) ? "BACK" : "OUT";
  desc->SetText(Localization::Loc(Format("#MAPOBJECT_{}_LAUNCH_PANEL_{}", entity->Id(), news)));
  // The order matters: the needs may be read only after production is known to exist.
  startButton->SetInteractable(isIdle && production && TheCurrencies().HaveResources(*production->Incoming));
}

void MultiProductionWindow::StartProduction() {
  // The id is copied and the station held, so a paid production starts even if the window has
  // closed meanwhile.
  const auto onPaid = [window = Ref(*this), station = Ref(*entity), id = production->Id](PayResult paid) {
    if (paid != PayResult::Success) return;
    station->StartBussines(false, id);
    // Forgotten only after a successful payment, so the next opening draws anew, while a failed
    // one keeps the same offer.
    Preferences().Delete(CurrProductionIdKey);
    Preferences().Flush();
    if (window) window->Close();
  };
  // If the building changes state during the payment, the signal cancels it, since the start was
  // meant for an idle building.
  TheCurrencies().TryToUseResources(*production->Incoming, {entity, onPaid},
                                    {.CancelObservable = entity->EntityStateChangedObservable().Signal()});
}

}  // namespace Ostrel
