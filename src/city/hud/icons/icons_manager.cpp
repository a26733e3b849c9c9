#include "city/hud/icons/icons_manager.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"

namespace Ostrel {

using namespace platform;

std::optional<std::string> IconsManager::GetItemIconPath(int itemId, bool unknownEnabled) const {
  const DataBaseController& tables = *DataBaseController::Instance;
  const Ptr<ItemData> item = tables.GetItemData(itemId);
  if (!item) {
    Vestra::Report::Error(Format("IconsManager: GetItemIconPath: Can't find item id: {}", itemId));
    return {};
  }
  if (unknownEnabled && item->IsCompensationAvailable())
    return GetItemIconPathFromName(UNKNOWN_AWARD_ICON_NAME);
  if (item->EntityId) {
    const Ptr<EntityData> entity = tables.GetEntityData(*item->EntityId);
    return entity ? std::optional(entity->Thumb()) : std::nullopt;
  }
  if (item->Model.empty()) return {};
  return GetItemIconPathFromName(item->Model);
}

std::string IconsManager::GetItemIconPathFromName(std::string_view name) {
  return std::string(SPRITE_ICONS).append(name);
}

void IconsManager::FillBundles(BundleSet& bundleSet) const {
  bundleSet.FillByAsset(GetItemIconPathFromName(UNKNOWN_AWARD_ICON_NAME));
}

}  // namespace Ostrel
