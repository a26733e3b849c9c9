#pragma once

#include <string>
#include <vector>

#include "core/constants/items.h"
#include "platform/object/counted.h"

namespace platform {
class Sprite;
}

namespace Vestra {

// What a popup shows of the rewards that the player has just got.
class RewardsInfoData final : public platform::Counted {
 public:
  RewardsInfoData() = default;
  RewardsInfoData(ItemType type, int count) { Add(type, count); }
  RewardsInfoData(platform::Ptr<platform::Sprite> sprite, int count) { Add(std::move(sprite), count); }
  RewardsInfoData(std::string_view item, int count);  // a currency of the shop, or an item, by its name
  RewardsInfoData(const std::vector<ItemType>& types, const std::vector<int>& counts);
  RewardsInfoData(const std::vector<platform::Ptr<platform::Sprite>>& sprites,
                  const std::vector<int>& counts);
  static platform::Ptr<RewardsInfoData> GetRewardsInfo(const std::vector<std::string>& items,
                                                       const std::vector<int>& counts);

  void Add(ItemType type, int count);
  void Add(platform::Ptr<platform::Sprite> sprite, int count);

  int Count() const { return static_cast<int>(entries_.size()); }
  ItemType Type(int index) const { return entries_.at(index).type; }  // None for a picture
  std::pair<platform::Ptr<platform::Sprite>, int> operator[](int index) const;

 private:
  struct Entry {
    ItemType type;
    platform::Ptr<platform::Sprite> sprite;
    int count;
  };
  std::vector<Entry> entries_;
};

}  // namespace Vestra
