#pragma once

#include <vector>

#include "city/config/configs_lib/db_resource.h"
#include "city/config/resource_type.h"
#include "platform/object/counted.h"

namespace Ostrel {

class EntityData;
class Resource;
using Resources = std::vector<platform::Ptr<Resource>>;

// Buildings or decorations that come as an item.
struct EntityResource {
  int Count = 0;
  platform::Ptr<Ostrel::EntityData> EntityData;

  bool IsAllowedInLocation(std::string_view location) const;
};

// An amount of something: a price, an award, a need, a drop. Those of the configuration are shared by all who
// read it.
class Resource : public platform::Counted {
 public:
  Resource(AwardType type, int count) : Type(type), count_(count) {}

  const AwardType Type;

  virtual int Count() const { return count_; }
  void SetCount(int count) { count_ = count; }
  virtual Ostrel::ResourceType ResourceType() const { return Ostrel::ResourceType(Type); }
  virtual std::string ToString() const;  // "{ Type: item, ItemId: 12, Count: 3}"

  // An item, a chest or a skin, or a plain resource.
  static platform::Ptr<Resource> Create(const ConfigsLib::DbResource& row);
  // Of types with an id only items keep it.
  static platform::Ptr<Resource> Create(const Ostrel::ResourceType& type, int count);
  static Resources CreateAll(const std::vector<ConfigsLib::DbResource>& rows);

  // {"type": "item", "itemId": 12, "count": 3}; chests and skins have their "id". What is missing raises.
  static platform::Ptr<Resource> DeserializeFromJson(const platform::JsonObject& json);
  static Resources DeserializeFromJsonArray(const platform::JsonArray& array);
  // {"type": "money", "count": {"from": 10, "to": 20}}. Of types with an id only items keep it.
  static ResourceRate DeserializeFromJsonWithMinMax(const platform::JsonObject& json);
  // The list under "awards"; none when there is no list.
  static std::optional<Resources> DeserializeAwardsFromJsonObj(const platform::JsonObject& json);
  // "awards" holds a list of such lists: all their resources. Empty when it is missing.
  static Resources DeserializeAwardListsFromJsonObj(const platform::JsonObject& json);

  // One resource for each type and then one for each item, in the order of their first appearance. Chests and
  // skins lose their ids.
  static Resources MergeResources(const Resources& resources);
  // Of the items that place an entity. An item without an id, or that is not in the tables, raises.
  static std::vector<EntityResource> GetEntitiesFrom(const Resources& resources);

  // Equal types and amounts.
  struct EqualityComparer {
    bool operator()(const platform::Ptr<Resource>& a, const platform::Ptr<Resource>& b) const;
  };

 protected:
  std::string Describe(std::string_view idName, int id) const;

 private:
  int count_;
};

class ItemResource final : public Resource {
 public:
  ItemResource(int itemId, int count) : Resource(AwardType::item, count), ItemId(itemId) {}

  // Whatever is no item raises, and the error names the place in which it stands.
  static platform::Ptr<ItemResource> Create(const std::optional<ConfigsLib::DbResource>& row,
                                            std::string_view place);

  const int ItemId;

  Ostrel::ResourceType ResourceType() const override { return ItemResourceType(ItemId); }
  std::string ToString() const override { return Describe("ItemId", ItemId); }

  platform::Ptr<ItemData> Data() const;  // empty when the tables do not have it
  // Whether the item places an entity, and that entity. An item that is not in the tables raises.
  bool IsEntityResource() const { return ToEntityResource().has_value(); }
  std::optional<EntityResource> ToEntityResource() const;

  static std::vector<platform::Ptr<ItemResource>> MergeResources(
      const std::vector<platform::Ptr<ItemResource>>& items);

  // The same item and amount.
  struct EqualityComparer {
    bool operator()(const platform::Ptr<ItemResource>& a, const platform::Ptr<ItemResource>& b) const;
  };
};

class ChestResource final : public Resource {
 public:
  ChestResource(int id, int count) : Resource(AwardType::chest, count), id(id) {}

  const int id;

  Ostrel::ResourceType ResourceType() const override { return ChestResourceType(id); }
  std::string ToString() const override { return Describe("ChestId", id); }
};

class SkinResource final : public Resource {
 public:
  SkinResource(int id, int count) : Resource(AwardType::skin, count), Id(id) {}

  const int Id;

  Ostrel::ResourceType ResourceType() const override { return SkinResourceType(Id); }
  std::string ToString() const override { return Describe("SkinId", Id); }
};

// A price that grows with the number of such entities on the player's map.
class EntityPriceResource final : public Resource {
 public:
  // Items, chests and skins cost the same for ever.
  static platform::Ptr<Resource> Create(const ConfigsLib::DbResource& row, int entityId);
  EntityPriceResource(const ConfigsLib::DbResource& row, int entityId);

  const int GrowthRate, MaxPrice, EntityId;

  int Count() const override;  // for the player's next one
  int CountAfter(int placed) const;
};

// A place in the production queue of a building.
struct ProductionSlotData {
  explicit ProductionSlotData(int id) : Id(id) {}
  ProductionSlotData(int id, const std::vector<ConfigsLib::DbResource>& price);

  int Id;
  int CashPrice = 0;  // the part of the price that is cash
  Resources Price;    // empty when the slot is free
};

// An award as a member of the server's records.
struct AwardData {
  static void Describe(platform::Description<AwardData>);

  std::string type;
  int count = 0;
  std::optional<int> itemId;

  platform::Ptr<Resource> ToGameResource() const;  // chests and skins lose their ids
};
Resources ToGameResources(const std::vector<AwardData>& awards);

}  // namespace Ostrel
