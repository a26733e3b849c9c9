/*
 * Turns item rows into ItemData and keeps a second map from an entity to the item that places it.
 * DbInitialized fills both together, so a lookup by entity gives an id that GetItemData can
 * resolve.
 */
#include "city/config/goods/items_db.h"

#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

namespace {

// A count of 0 still makes a resource; only a missing count gives an empty pointer.
Ptr<Resource> Amount(AwardType type, std::optional<int> count) {
  return count ? New<Resource>(type, *count) : Ptr<Resource>();
}

// One column of the row serves two fields, and the type of the item decides which of them gets the
// id.
std::optional<int> EntityOf(const ConfigsLib::DbItem& row, ItemType type) {
  return row.Type == type ? row.EntityId : std::nullopt;
}

}  // namespace

ItemData::ItemData(const ConfigsLib::DbItem& row)
    : Id(row.Id),
      Hidden(row.Hidden),
      Type(row.Type),
      Source(row.Source),
      Limit(row.Limit),
      Model(row.Model),
      ItemScore(row.ItemScore),
      Price(row.Money ? Amount(AwardType::money, row.Money) : Amount(AwardType::cash, row.Cash)),
      CashPrice(row.Cash.value_or(0)),
      Group(row.Group),
      SellingPrice(Amount(AwardType::money, row.SellingPrice)),
      EntityId(EntityOf(row, ItemType::ExteriorItem)),
      BlueprintEntityId(EntityOf(row, ItemType::Blueprint)),
      HasCompensation(!row.Compensation.empty()) {
  if (row.Money && row.Cash) Raise("Item {} has both money and cash parameters.", Id);
  if (!row.BonusResources.empty()) Bonus = Resource::CreateAll(row.BonusResources);
  if (row.Boost) BoosterData = {row.Boost->Type};
}

// Rounds up, so a part is never sold below its share. With a price of 50 for 200 points, 30 points
// cost (1500 + 199) / 200 = 8, not 7. The item must have a price and a bonus whose first resource
// has a count above 0.
int ItemData::PriceOfPoints(int points) const {
  const int all = Bonus->at(0)->Count();
  return (Price->Count() * points + all - 1) / all;
}

bool ItemData::IsCompensationAvailable() const { return HasCompensation && !TheInventory().CanHaveMore(Id); }

std::optional<int> ItemsDB::GetItemWithEntity(int entityId) const {
  const auto found = itemIdByEntityId.find(entityId);
  if (found == itemIdByEntityId.end()) return {};
  return found->second;
}

std::vector<Ptr<ItemData>> ItemsDB::GetAllItems(ItemSource itemSource) const {
  std::vector<Ptr<ItemData>> items;
  for (const auto& [id, item] : itemsDataDictionary) {
    if (item->Source == itemSource) items.push_back(item);
  }
  return items;
}

void ItemsDB::DbInitialized(bool) {
  itemsDataDictionary.clear();
  itemIdByEntityId.clear();
  for (const ConfigsLib::DbItem& row : Db) {
    const auto item = New<ItemData>(row);
    itemsDataDictionary.Add(item->Id, item);
    if (!item->EntityId) continue;
    // The map holds one item for each entity, so a second one would silently replace the first.
    if (itemIdByEntityId.contains(*item->EntityId)) Raise("two items place entity {}", *item->EntityId);
    itemIdByEntityId[*item->EntityId] = item->Id;
  }
}

}  // namespace Ostrel
