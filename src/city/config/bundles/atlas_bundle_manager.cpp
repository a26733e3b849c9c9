/*
 * Gets a sprite atlas by its tag, from the catalogue of downloads if that knows the tag and
 * otherwise directly through SpriteAtlas::Load.
 */
#include "city/config/bundles/atlas_bundle_manager.h"

#include "app/downloads/addressable_controller.h"

namespace Ostrel {

using namespace platform;

Ptr<SpriteAtlas> AtlasBundleManager::GetAtlas(const std::string& tag) {
  Log("AtlasBundleManager.GetAtlas : {}", tag);
  Vestra::AddressableController& catalogue = *Vestra::AddressableController::Instance;
  return catalogue.HasLocation(tag) ? catalogue.LoadAsset<SpriteAtlas>(tag) : SpriteAtlas::Load(tag);
}

}  // namespace Ostrel
