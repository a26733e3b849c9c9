/*
 * Finds the point where a part of an award flies to. The type and the item pick the target among
 * the warehouse, the counters and the buttons of the HUD on show, which is looked up anew for each
 * call. While a friend's HUD is shown, resources go to its own places and the usual counters are
 * not consulted. Where no suitable HUD or counter is found, the answer is a zero vector instead of
 * an error.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/energy_widget.h"
#include "city/hud/panels/hud_buttons.h"
#include "city/hud/panels/hud_friend.h"
#include "city/hud/ui_controller.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award_part.h"
#include "city/windows/widgets/element_number_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

// Where on the HUD each kind of award belongs.
namespace Ostrel {

using namespace platform;

namespace {

template <class Hud>
Hud* ShownHud() {
  // Null when the HUD on show is of another kind; the callers use that to choose between sets of
  // targets.
  return dynamic_cast<Hud*>(UIController::Instance->Hud().Get());
}

// A HUD may lack any of its parts.
template <class Part>
Vector3 PlaceOnHud(const Ref<Part>& part) {
  return part ? part->Object().Position() : Vector3();
}

// Skins go there whatever their id, items only as an ExteriorItem. An item without an id or
// without data answers false and so heads for the inventory button.
bool GoesToWarehouse(AwardType type, std::optional<int> itemId) {
  if (type != AwardType::item) return type == AwardType::skin;
  const Ptr<ItemData> item = itemId ? TheDataBase().GetItemData(*itemId) : nullptr;
  return item && item->Type == ItemType::ExteriorItem;
}

Vector3 CounterOf(AwardType type, const HudBehaviour& hud) {
  using enum AwardType;
  if (type == money) return PlaceOnHud(hud.MoneyIcon);
  if (type == material) return PlaceOnHud(hud.MaterialIcon);
  if (type == experience) return PlaceOnHud(hud.LevelStarIcon);
  if (type == cash) return PlaceOnHud(hud.CashIcon);
  if (type == item) return PlaceOnHud(hud.InventoryButton);
  if (type == collection_score) return PlaceOnHud(hud.StickerbookButton);
  const bool isEnergy = type == energy || type == expedition_energy || type == protectEnergy;
  return isEnergy && hud.EnergyWidget ? PlaceOnHud(hud.EnergyWidget->EnergyIcon) : Vector3();
}

}  // namespace

Vector3 AwardController::GetDestination(const AwardPart& part) {
  if (const auto* amount = dynamic_cast<const ResourceAwardPart*>(&part))
    return GetDestination(amount->Resource->Type, amount->ItemId);
  const DefHud* hud = ShownHud<DefHud>();
  return hud ? PlaceOnHud(hud->StickerbookButton) : Vector3();
}

Vector3 AwardController::GetDestination(AwardType type, std::optional<int> itemId) {
  // This test comes first: on a friend's HUD the type matters only for friendEnergy, and when
  // GetNext yields nothing that goes to the home button too.
  if (const HUDFriend* visit = ShownHud<HUDFriend>()) {
    const Ref<SceneObject> help = type == AwardType::friendEnergy ? visit->EnergyPanel->GetNext() : nullptr;
    return help ? help->Position() : PlaceOnHud(visit->HomeButton);
  }
  if (GoesToWarehouse(type, itemId)) return GetWarehouse();
  const HudBehaviour* hud = ShownHud<HudBehaviour>();
  return hud ? CounterOf(type, *hud) : Vector3();
}

Vector3 AwardController::GetWarehouse() {
  const DefHud* hud = ShownHud<DefHud>();
  return hud ? hud->WarehouseButton->Position() : Vector3();
}

}  // namespace Ostrel
