/*
 * Gathers the bundles that a profile or a map needs and has them prepared while the loading screen
 * counts them. Entities, items, crafts and resources lead to one another through the Fill methods
 * until asset names are left, and each name that lies in a bundle ends in Add. Finish then hands
 * the list to the bundle manager and ties the queue's count to the screen. Fill the set before
 * Finish, because what is added later is not in the list that was handed over.
 */
#include "city/config/bundles/bundle_set.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/inventory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/loading/loader_manager.h"

namespace Ostrel {

using namespace platform;
using Vestra::SimpleLogProfiler;

namespace {

void ShowDownloadingTitle(std::string_view whatKey) {
  TheLoader().FireDownloadingTitleChanged(Localization::Loc(Format("#MOBILE_DOWNLOADING {}", whatKey)));
}

}  // namespace

BundleSet::BundleSet(std::string logNaming) : _profiler(std::move(logNaming)) {
  IconsManager::Instance->FillBundles(*this);
}

void BundleSet::Add(Ref<BundleItem> item) {
  // A null item comes from a lookup that found nothing, so callers need not check for it.
  if (item && std::ranges::find(_bundleItems, item.Get(), &Ptr<BundleItem>::Get) == _bundleItems.end()) {
    _bundleItems.emplace_back(item);
  }
}

Ref<BundleItem> BundleSet::FindBundleByAssetPrefix(std::string_view assetPrefix) {
  const auto* const asset = BundleManager::Instance->FindAssetItem(assetPrefix);
  return asset ? asset->BundleItem : nullptr;
}

// --- From what the game has to the assets that show it

void BundleSet::FillByEntityId(int entityId) {
  if (const auto entity = TheDataBase().GetEntityData(entityId)) FillByEntityData(*entity);
}

void BundleSet::FillByEntityData(const EntityData& entityData) {
  // The id is noted before anything is followed, which ends the circle of a workshop whose product
  // places that workshop: 901 leads to its craft, the craft to item 1, item 1 back to 901, and
  // there it stops.
  if (!filledEntityIds_.insert(entityData.Id).second) return;
  FillByAsset(entityData.Thumb());
  FillByAsset(entityData.BingoThumb());
  if (!entityData.BuildingData) return;
  FillByAsset(entityData.ViewData.Model);
  // Crafts are followed for this type only; recipes listed for another type of building add
  // nothing.
  if (entityData.BuildingData->Type != BuildingType::Craft) return;
  for (const Ptr<CraftData>& craft : TheDataBase().GetEntityCrafts(entityData.Id)) {
    FillByCraftData(*craft);
  }
}

void BundleSet::FillByItemId(int itemId) {
  if (const auto icon = IconsManager::Instance->GetItemIconPath(itemId, false)) FillByAsset(*icon);
  const Ptr<ItemData> item = TheDataBase().GetItemData(itemId);
  if (item && item->EntityId) FillByEntityId(*item->EntityId);
}

void BundleSet::FillByResources(const Resources& resources) {
  for (const Ptr<Resource>& resource : resources) FillByResource(*resource);
}

void BundleSet::FillByResource(const Resource& resource) {
  // The class decides here, not the award type: a plain Resource marked as an item has no item id
  // to follow.
  if (const auto* item = dynamic_cast<const ItemResource*>(&resource)) FillByItemId(item->ItemId);
}

void BundleSet::FillByCraftData(const CraftData& craftData) {
  FillByItemId(craftData.Production->ItemId);
  FillByResources(craftData.Ingredients);
  if (craftData.ProductionBonus) FillByResources(*craftData.ProductionBonus);
}

// --- Preparing them

Ptr<BundlePreparer> BundleSet::Finish(LoadingPoint loadingPoint) {
  const Ptr<BundlePreparer> queue = BundleManager::Instance->PrepareBundles(_bundleItems);
  const Ref<LoaderManager> screen = TheLoader();
  // The callback holds the screen and two values but not the set, so the set may be gone while the
  // queue is still at work.
  return queue->WaitWithProgress(
      {screen, [screen, loadingPoint, all = queue->EnqueuedItemsCount()](int left) {
         if (left < 1) return screen->SetProgress(loadingPoint, 0);
         // With 10 bundles at the start, the first call has left = 10 and passes -1, as none is
         // done; left = 7 gives done = 3 and passes 2. If the queue has grown to 12, the
         // difference of -2 is raised to 0.
         const int done = std::max(all - left, 0);  // others may have joined the queue
         screen->SetProgressInLoop(loadingPoint, all, done - 1);
       }});
}

Task<> BundleSet::PrepareBundlesForProfile(JsonObject profile) {
  Log("[bundle progress] PROMO");
  ShowDownloadingTitle("#MOBILE_DOWNLOADING_PROMO");
  BundleSet set = Prepare("bundles-profile");
  try {
    SimpleLogProfiler::Action("FillProfileBundles", [&] { set.FillProfileBundles(profile); });
  } catch (...) {
    // Only errors of the filling are logged here. They are thrown on, so Finish is not reached and
    // the caller's wait fails.
    LogError("Exception in preparing bundles for profile: {}\n{}", CurrentErrorText(), CurrentErrorStack());
    throw;
  }
  co_await *set.Finish(LoadingPoint::BundlesForProfile);
}

// Each feature of the profile that has pictures of its own has a line here.
void BundleSet::FillProfileBundles(const JsonObject& profile) {
  ThePromotions().FillBundles(*this);
  FillByExteriorItems();
  FillByLeaderboards();
  FillByForcedNames(profile);
}

// What waits in the warehouse.
void BundleSet::FillByExteriorItems() {
  Log("prepare bungles for inventory exterior items");
  const Inventory& inventory = TheInventory();
  for (const ItemContainer& item : inventory.GetItemsByType(ItemType::ExteriorItem)) {
    // Only the placed entity counts here; the icon of the item itself is not asked for.
    if (item.Data->EntityId) FillByEntityId(*item.Data->EntityId);
  }
}

void BundleSet::FillByLeaderboards() {
  Log("prepare bungles for leaderboards");
  for (const auto& board : TheProfile().LeaderboardsController->Leaderboards) board->FillBundles(*this);
}

void BundleSet::FillByForcedNames(const JsonObject& profile) {
  const auto names = profile.GetArray("forceBundleNames");
  if (!names) return;
  Log("prepare special bungles");
  // A name that the manager does not know gives no item and is passed over, but an entry that is
  // no text raises.
  for (const JsonValue& name : *names) Add(BundleManager::Instance->FindBundleItem(name.AsText()));
}

Task<> BundleSet::PrepareBundlesForEntities(std::vector<int> entityIds) {
  Log("[bundle progress] BUILDINGS");
  ShowDownloadingTitle("#MOBILE_DOWNLOADING_BUILDINGS");
  BundleSet set = Prepare("bundles-map-entities");
  SimpleLogProfiler::Action("FillEntitiesBundles", [&] {
    // Ids without an entity are skipped. With no ids at all the set still holds what the icons
    // need.
    for (const int entityId : entityIds) set.FillByEntityId(entityId);
  });
  co_await *set.Finish(LoadingPoint::BundlesForEntities);
}

}  // namespace Ostrel
