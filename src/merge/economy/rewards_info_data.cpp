#include "merge/economy/rewards_info_data.h"

#include "core/helpers/debug.h"
#include "core/resources/atlas_config.h"

namespace Vestra {

using namespace platform;

void RewardsInfoData::Add(ItemType type, int count) { entries_.push_back({type, nullptr, count}); }

void RewardsInfoData::Add(Ptr<Sprite> sprite, int count) {
  entries_.push_back({ItemType::None, std::move(sprite), count});
}

std::pair<Ptr<Sprite>, int> RewardsInfoData::operator[](int index) const {
  const Entry& entry = entries_.at(index);
  const Ptr<Sprite> icon =
      entry.type == ItemType::None ? entry.sprite : AtlasConfig::Instance->GetItemIcon(entry.type);
  if (!icon) Debug::LogErrorFormat("RewardsInfoData {} Data Sprite null!", index);
  return {icon, entry.count};
}

}  // namespace Vestra
