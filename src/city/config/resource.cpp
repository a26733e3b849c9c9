/*
 * Turns rows of the configuration, JSON of the server and award records into Resource objects, and
 * merges, compares and prices them. The award type decides the class, so that items, and chests
 * and skins where their id is read, carry it along. Amounts are asked for through the virtual
 * Count(), so a growing price answers with what it costs at the moment of the call. Items are
 * looked up in TheDataBase() when they are asked about, not when they are made.
 */
#include "city/config/resource.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/profile/profile_controller.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbResource;

namespace {

// The server writes its name or its number.
AwardType TypeIn(const JsonObject& json) {
  const JsonValue& type = json["type"];
  // A text goes on without its quotes; anything else is written out as JSON, so the number 0
  // becomes the text "0", which ParseAwardType reads as a number.
  return ParseAwardType(type.Kind() == JsonKind::Text ? type.AsText() : type.ToJson());
}

}  // namespace

std::string Resource::ToString() const { return Format("{{ Type: {}, Count: {}}}", ToText(Type), Count()); }

std::string Resource::Describe(std::string_view idName, int id) const {
  return Format("{{ Type: {}, {}: {}, Count: {}}}", ToText(Type), idName, id, Count());
}

Ptr<Resource> Resource::Create(const DbResource& row) {
  // Items take their id from ItemId, chests and skins from Id. Types without a class of their own
  // drop both columns.
  switch (row.Type) {
    case AwardType::skin:
      return New<SkinResource>(row.Id, row.Count);
    case AwardType::chest:
      return New<ChestResource>(row.Id, row.Count);
    case AwardType::item:
      return New<ItemResource>(row.ItemId, row.Count);
    default:
      return New<Resource>(row.Type, row.Count);
  }
}

Ptr<Resource> Resource::Create(const Ostrel::ResourceType& type, int count) {
  if (type.Type != AwardType::item) return New<Resource>(type.Type, count);
  // Without an id there would be nothing to build an ItemResource from, and a plain resource of
  // type item could not be looked up later.
  if (!type.Id) Raise("a resource of type item needs the id of the item");
  return New<ItemResource>(*type.Id, count);
}

Resources Resource::CreateAll(const std::vector<DbResource>& rows) {
  Resources resources;
  for (const DbResource& row : rows) resources.push_back(Create(row));
  return resources;
}

Ptr<Resource> Resource::DeserializeFromJson(const JsonObject& json) {
  const AwardType type = TypeIn(json);
  // Read before the type is told apart, since each kind needs a count.
  const int count = json["count"].ToInt();
  switch (type) {
    case AwardType::skin:
      return New<SkinResource>(json["id"].ToInt(), count);
    case AwardType::chest:
      return New<ChestResource>(json["id"].ToInt(), count);
    case AwardType::item:
      return New<ItemResource>(json["itemId"].ToInt(), count);
    default:
      return New<Resource>(type, count);
  }
}

Resources Resource::DeserializeFromJsonArray(const JsonArray& array) {
  Resources resources;
  for (const JsonValue& resource : array) resources.push_back(DeserializeFromJson(resource.AsObject()));
  return resources;
}

ResourceRate Resource::DeserializeFromJsonWithMinMax(const JsonObject& json) {
  return {ResourceTypeFactory::FromJson(TypeIn(json), json), MinMaxRate::FromJson(json["count"].AsObject())};
}

std::optional<Resources> Resource::DeserializeAwardsFromJsonObj(const JsonObject& json) {
  const auto awards = json.GetArray("awards");
  // No list and an empty list stay distinct: the first gives an empty optional, the second an
  // optional that holds no resources.
  if (!awards) return {};
  return DeserializeFromJsonArray(*awards);
}

Resources Resource::DeserializeAwardListsFromJsonObj(const JsonObject& json) {
  Resources all;
  for (const JsonValue& list : json.GetArray("awards").value_or(JsonArray())) {
    // Appends list after list without merging, so the same type can occur several times in the
    // result.
    std::ranges::move(DeserializeFromJsonArray(list.AsArray()), std::back_inserter(all));
  }
  return all;
}

namespace {

// Sums by key, in the order in which the keys came.
template <class Key>
class Sums {
 public:
  void Add(Key key, int count) {
    // A linear search over a vector keeps the order of first appearance, which a map sorted by key
    // would lose. Its cost grows with the number of different keys.
    const auto found = std::ranges::find(sums_, key, &std::pair<Key, int>::first);
    if (found == sums_.end()) {
      sums_.emplace_back(key, count);
    } else {
      found->second += count;
    }
  }
  auto begin() const { return sums_.begin(); }
  auto end() const { return sums_.end(); }

 private:
  std::vector<std::pair<Key, int>> sums_;
};

}  // namespace

Resources Resource::MergeResources(const Resources& resources) {
  Sums<AwardType> types;
  Sums<int> items;
  for (const Ptr<Resource>& resource : resources) {
    // The class decides here, not the type: a plain resource of type item has no id to sum by and
    // goes to the types instead.
    if (const auto* item = dynamic_cast<const ItemResource*>(resource.Get())) {
      items.Add(item->ItemId, item->Count());
    } else {
      // Count() is taken once, so a growing price enters the sum with its present amount and the
      // merged resource no longer grows.
      types.Add(resource->Type, resource->Count());
    }
  }
  Resources merged;
  // Money 5, item 7 twice, money 3 gives money 8 and then item 7 with 2: the plain types precede
  // the items even where an item came first.
  for (const auto& [type, count] : types) merged.push_back(New<Resource>(type, count));
  for (const auto& [id, count] : items) merged.push_back(New<ItemResource>(id, count));
  return merged;
}

std::vector<EntityResource> Resource::GetEntitiesFrom(const Resources& resources) {
  std::vector<EntityResource> entities;
  for (const Ptr<Resource>& resource : resources) {
    if (resource->Type != AwardType::item) continue;
    const auto* const item = dynamic_cast<const ItemResource*>(resource.Get());
    // The type says item, but the object is of another class and has no ItemId to look up.
    if (!item) Raise("{} names no item", resource->ToString());
    // Items that exist but place no entity are left out without an error.
    if (auto entity = item->ToEntityResource()) entities.push_back(std::move(*entity));
  }
  return entities;
}

bool EntityResource::IsAllowedInLocation(std::string_view location) const {
  return EntityData->MapData.IsAllowedInLocation(location);
}

Ptr<ItemData> ItemResource::Data() const { return TheDataBase().GetItemData(*this); }

std::optional<EntityResource> ItemResource::ToEntityResource() const {
  const Ptr<ItemData> item = Data();
  if (!item) Raise("there is no item {}", ItemId);
  // An item without an entity is an ordinary case and gives an empty result, unlike an unknown id,
  // which raises above.
  if (!item->EntityId) return {};
  // The amount of the item becomes the amount of entities: three of an item that places a pine are
  // three pines.
  return EntityResource{Count(), TheDataBase().GetEntityData(*item->EntityId)};
}

Ptr<ItemResource> ItemResource::Create(const std::optional<DbResource>& row, std::string_view place) {
  // A missing row and a row of another type end in the same error; place is what tells the reader
  // of the log where to look.
  if (!row || row->Type != AwardType::item) Raise("{} is no item", place);
  return New<ItemResource>(row->ItemId, row->Count);
}

std::vector<Ptr<ItemResource>> ItemResource::MergeResources(const std::vector<Ptr<ItemResource>>& items) {
  Sums<int> sums;
  for (const Ptr<ItemResource>& item : items) sums.Add(item->ItemId, item->Count());
  std::vector<Ptr<ItemResource>> merged;
  for (const auto& [id, count] : sums) merged.push_back(New<ItemResource>(id, count));
  return merged;
}

bool Resource::EqualityComparer::operator()(const Ptr<Resource>& a, const Ptr<Resource>& b) const {
  // Two null pointers are equal, a null and an object are not. Ids are not compared, so 3 of item
  // 5 equals 3 of item 6 here; ItemResource has a comparer that tells them apart.
  return a == b || (a && b && a->Type == b->Type && a->Count() == b->Count());
}
bool ItemResource::EqualityComparer::operator()(const Ptr<ItemResource>& a,
                                                const Ptr<ItemResource>& b) const {
  return a == b || (a && b && a->ItemId == b->ItemId && a->Count() == b->Count());
}

Ptr<Resource> EntityPriceResource::Create(const DbResource& row, int entityId) {
  const bool isFixed =
      row.Type == AwardType::item || row.Type == AwardType::chest || row.Type == AwardType::skin;
  // Fixed prices need the classes that keep their ids, which Resource::Create picks. The others
  // become a price that remembers the entity it counts.
  return isFixed ? Resource::Create(row) : New<EntityPriceResource>(row, entityId);
}

EntityPriceResource::EntityPriceResource(const DbResource& row, int entityId)
    : Resource(row.Type, row.Count),
      GrowthRate(row.Growth_rate),
      MaxPrice(row.MaxPrice),
      EntityId(entityId) {}

// Before there is a player nothing is built.
int EntityPriceResource::Count() const {
  const Ref<ProfileController> player = ProfileController::Instance;
  // The player or the entity controller may not exist yet. Zero placed entities then gives the
  // first price.
  return CountAfter(player && player->EntityController ? player->EntityController->GetEntityCount(EntityId)
                                                       : 0);
}

int EntityPriceResource::CountAfter(int placed) const {
  const int first = Resource::Count();
  // With a first price of 100, a growth of 50 and a maximum of 300, three placed give 250 and five
  // give 350, cut to 300. The outer max keeps the price from falling below the first one: a
  // MaxPrice of 0 leaves it at 100.
  return std::max(first, std::min(MaxPrice, first + placed * GrowthRate));
}

ProductionSlotData::ProductionSlotData(int id, const std::vector<DbResource>& price)
    : Id(id), Price(Resource::CreateAll(price)) {
  for (const Ptr<Resource>& part : Price) {
    // Several cash parts add up, and parts of other types count only in Price.
    if (part->Type == AwardType::cash) CashPrice += part->Count();
  }
}

DESCRIBE(AwardData) { FIELDS(type, count, itemId); }

Ptr<Resource> AwardData::ToGameResource() const {
  const AwardType awardType = ParseAwardType(type);
  // An itemId beside another type is ignored, and an item without one becomes a plain resource
  // instead of raising.
  if (awardType == AwardType::item && itemId) return New<ItemResource>(*itemId, count);
  return New<Resource>(awardType, count);
}

Resources ToGameResources(const std::vector<AwardData>& awards) {
  Resources resources;
  for (const AwardData& award : awards) resources.push_back(award.ToGameResource());
  return resources;
}

}  // namespace Ostrel
