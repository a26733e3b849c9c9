/*
 * Finds the merge game's sprites by atlas type and name, with a cache at both levels. The icon
 * getters choose an atlas and a name and end in GetSprite, which asks GetAtlas for a library and
 * the library for the sprite. InstallBindings sets the shared Instance, which the static
 * SetItemIcon methods need at the end of the frame; without it they leave the image as it is.
 */
#include "core/resources/atlas_config.h"

#include "city/config/bundles/atlas_bundle_manager.h"
#include "core/helpers/debug.h"
#include "core/helpers/enum_tool.h"
#include "core/widgets/image_tool.h"
#include "platform/loop/waits.h"
#include "platform/object/described.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/reward_data.h"
#include "savedata/tables/rows/lobby.h"

namespace Vestra {

using namespace platform;

DESCRIBE(AtlasConfig) { FIELD(_atlas).Named("atlas"); }

Ptr<Sprite> SpriteAtlasLibrary::GetSprite(std::string_view name) {
  if (!_spriteAtlas || name.empty()) return {};
  const auto known = _dictTable.find(name);
  if (known != _dictTable.end()) return known->second;
  // Whatever the atlas answers is kept, even none, so a missing name is looked up there only once.
  return _dictTable.emplace(name, _spriteAtlas->GetSprite(name)).first->second;
}

void AtlasConfig::InstallBindings(Container& container) {
  container.Give(*this);
  // Libraries from before are dropped, so atlases are looked up anew after each binding.
  _dictAtlasSpriteCache.clear();
  Instance = *this;
}

Ptr<SpriteAtlasLibrary> AtlasConfig::GetAtlas(AtlasType type) {
  const auto known = _dictAtlasSpriteCache.find(type);
  if (known != _dictAtlasSpriteCache.end()) return known->second;
  const auto configured = _atlas.find(type);
  Ptr<SpriteAtlas> atlas = configured == _atlas.end() ? nullptr : configured->second;
  // Covers both a type without an entry and an entry that holds no atlas.
  if (!atlas) atlas = Ostrel::AtlasBundleManager::GetAtlas(std::string(EnumTool::ToEnumString(type)));
  // None is not cached, so a later call asks again and gets the atlas once it has been fetched.
  if (!atlas) return {};
  return _dictAtlasSpriteCache.emplace(type, New<SpriteAtlasLibrary>(std::move(atlas))).first->second;
}

Ptr<Sprite> AtlasConfig::GetSprite(AtlasType typeEnum, std::string_view spriteName) {
  if (spriteName.empty()) return {};
  const Ptr<SpriteAtlasLibrary> atlas = GetAtlas(typeEnum);
  return atlas ? atlas->GetSprite(spriteName) : nullptr;
}

Ptr<Sprite> AtlasConfig::GetItemIcon(ItemType type) {
  const std::string name = DataItem::GetName(type);
  const Ptr<Sprite> icon = GetSprite(AtlasType::AtlasMissionGame, name);
  // Logged at every call that finds nothing, also while the atlas itself is not there yet.
  if (!icon) Debug::LogError("not found item sprite : " + name);
  return icon;
}

Ptr<Sprite> AtlasConfig::GetShopIcon(std::string_view key) { return GetSprite(AtlasType::AtlasShop, key); }
Ptr<Sprite> AtlasConfig::GetEventCustomer(std::string_view key) {
  return GetSprite(AtlasType::AtlasEventCustomer, key);
}
Ptr<Sprite> AtlasConfig::GetSceneGameIcon(std::string_view key) {
  return GetSprite(AtlasType::AtlasSceneGame, key);
}
Ptr<Sprite> AtlasConfig::GetLobbyObject(std::string_view key) {
  return GetSprite(AtlasType::AtlasLobby, key);
}
Ptr<Sprite> AtlasConfig::GetLobbyObjectIcon(std::string_view objectKey) {
  const auto object = GDEDataManager::Get<GDELobbyObjectData>(objectKey);
  // The key names a row of the lobby table, and the sprite's name is that row's IconKey.
  return object ? GetLobbyObject(object->IconKey) : nullptr;
}
Ptr<Sprite> AtlasConfig::GetProfileIcon(int index) {
  // Index 3 asks for "yonghu_tupian_3".
  return GetSprite(AtlasType::AtlasProfile, Format("yonghu_tupian_{}", index));
}

Ptr<Sprite> AtlasConfig::GetIcon(const RewardData& reward) {
  switch (reward.RewardType) {
    case RewardType::Currency:
      return CurrenciesData::GetCurrencyIcon(reward.Currency, reward.Count);
    case RewardType::MissionGameItem:
      return GetItemIcon(reward.Item);
    case RewardType::LobbyItem:
      return GetLobbyItemIcon(reward.LobbyItem);
    case RewardType::huoli_wuqiong:
      return CurrenciesData::Gethuoli_wuqiongIcon();
  }
  // Reached only by a value that none of the cases names, as each of them returns.
  Raise("there is no reward of type {}", reward.RewardType);
}

void AtlasConfig::SetItemIcon(ItemType type, Image& image) { SetItemIcon(type, image, image); }

void AtlasConfig::SetItemIcon(ItemType type, Image& image, Counted& owner) {
  // Owner and image can be different objects: the owner may still live when the image has gone, so
  // the image is held by a Ref and checked.
  AtEndOfFrame(owner, [type, image = Ref(image)] {
    if (image && Instance) ImageTool::ShowFitted(*image, Instance->GetItemIcon(type));
  });
}

void AtlasConfig::SetItemIcon2(ItemType type, Image& image) {
  // Here the image is itself the owner, and the closure does not run once its owner has ended, so
  // a plain pointer is enough.
  AtEndOfFrame(image, [type, image = &image] {
    if (!Instance) return;
    image->SetSprite(Instance->GetItemIcon(type));
    if (image->GetSprite()) ImageTool::StandOnPivot(*image);
  });
}

void AtlasConfig::Dispose() {
  // With the configured atlases gone too, a later GetAtlas can only turn to the
  // AtlasBundleManager.
  _atlas.clear();
  _dictAtlasSpriteCache.clear();
}

}  // namespace Vestra
