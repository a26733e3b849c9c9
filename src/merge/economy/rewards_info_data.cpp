/*
 * Collects pairs of a picture and a count for a popup. An entry holds either an item type, whose
 * icon is looked up only when the entry is read, or a ready sprite with the type None. Bad input
 * is logged and does not stop the popup: unknown names are left out and lists of unequal length
 * are cut.
 */
#include "merge/economy/rewards_info_data.h"

#include "core/helpers/debug.h"
#include "core/resources/atlas_config.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/currencies_data.h"

namespace Vestra {

using namespace platform;

// The four currency names are tried before the item names. An unknown name leaves the list empty,
// so Count() is 0.
RewardsInfoData::RewardsInfoData(std::string_view item, int count) {
  if (item == CurrenciesData::Diamond || item == CurrenciesData::Coin || item == CurrenciesData::Energy ||
      item == CurrenciesData::huoli_wuqiong) {
    Add(ShopDataUtils::TryGetSprite_Shop(item, count), count);
  } else if (ItemType type; FromName(item, type)) {
    Add(type, count);
  } else {
    Debug::LogErrorFormat("RewardsInfoData knows no item {}", item);
  }
}

RewardsInfoData::RewardsInfoData(const std::vector<ItemType>& types, const std::vector<int>& counts) {
  if (types.size() != counts.size())
    Debug::LogErrorFormat("RewardsInfoData quantity does not match! {} != {}", types.size(), counts.size());
  // Three types with two counts make two entries.
  for (std::size_t i = 0; i < std::min(types.size(), counts.size()); ++i) Add(types[i], counts[i]);
}

RewardsInfoData::RewardsInfoData(const std::vector<Ptr<Sprite>>& sprites, const std::vector<int>& counts) {
  if (sprites.size() != counts.size())
    Debug::LogErrorFormat("RewardsInfoData quantity not correct! {} != {}", sprites.size(), counts.size());
  for (std::size_t i = 0; i < std::min(sprites.size(), counts.size()); ++i) Add(sprites[i], counts[i]);
}

Ptr<RewardsInfoData> RewardsInfoData::GetRewardsInfo(const std::vector<std::string>& items,
                                                     const std::vector<int>& counts) {
  std::vector<Ptr<Sprite>> sprites;
  // A missing count is 0 only for choosing the picture; the constructor then drops that entry, as
  // it has no count.
  for (std::size_t i = 0; i < items.size(); ++i)
    sprites.push_back(ShopDataUtils::TryGetSprite(items[i], i < counts.size() ? counts[i] : 0));
  return New<RewardsInfoData>(sprites, counts);
}

void RewardsInfoData::Add(ItemType type, int count) { entries_.push_back({type, nullptr, count}); }

void RewardsInfoData::Add(Ptr<Sprite> sprite, int count) {
  entries_.push_back({ItemType::None, std::move(sprite), count});
}

std::pair<Ptr<Sprite>, int> RewardsInfoData::operator[](int index) const {
  const Entry& entry = entries_.at(index);
  // None is what marks an entry as a sprite. A null icon is logged but still returned, so the
  // caller must be ready for it; an index out of range throws in at().
  const Ptr<Sprite> icon =
      entry.type == ItemType::None ? entry.sprite : AtlasConfig::Instance->GetItemIcon(entry.type);
  if (!icon) Debug::LogErrorFormat("RewardsInfoData {} Data Sprite null!", index);
  return {icon, entry.count};
}

}  // namespace Vestra
