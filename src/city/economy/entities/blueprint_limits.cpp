#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

int GetCostInBlueprints(const EntityData& building, int blueprintId) {
  for (const Ptr<Resource>& part : building.ShopData.value().Price.value_or(Resources())) {
    if (part->ResourceType() == ItemResourceType(blueprintId)) return part->Count();
  }
  Raise("The price of {} lacks its blueprint {}", building.ToString(), blueprintId);
}

}  // namespace

bool Inventory::CanHaveMoreBlueprints(const ItemData& blueprint, int count) const {
  const auto building = TheDataBase().GetEntityData(blueprint.BlueprintEntityId.value_or(0));
  if (!building || !building->BuildingCountLimit) return true;
  const int built = OwnCity().GetEntityCountIncludingItems(building->Id, true);
  return GetCostInBlueprints(*building, blueprint.Id) * (*building->BuildingCountLimit - built) >=
         count + GetItemCount(blueprint.Id);
}

}  // namespace Ostrel
