#pragma once

#include <compare>
#include <optional>
#include <string>

#include "city/config/configs_lib/enums.h"
#include "platform/data/json_object.h"
#include "platform/object/counted.h"

namespace Ostrel {

class ItemData;

// What an amount is an amount of: money, an item, a skin ... A key of inventories, prices and drop tables.
class ResourceType {
 public:
  explicit ResourceType(AwardType type) : Type(type) {}

  AwardType Type;
  std::optional<int> Id;  // of the item, chest or skin

  // How awards are named: simple ones by their amount and their name, the others by the amount alone.
  bool IsSimple() const { return Type == AwardType::item || Type == AwardType::skin; }
  std::string ToString() const { return platform::ToText(Type); }
  auto operator<=>(const ResourceType&) const = default;

 protected:
  ResourceType(AwardType type, int id) : Type(type), Id(id) {}
};

struct ItemResourceType : ResourceType {
  explicit ItemResourceType(int itemId) : ResourceType(AwardType::item, itemId) {}
  platform::Ptr<ItemData> Data() const;  // empty when the tables do not have it
};
struct ChestResourceType : ResourceType {
  explicit ChestResourceType(int id) : ResourceType(AwardType::chest, id) {}
};
struct SkinResourceType : ResourceType {
  explicit SkinResourceType(int id) : ResourceType(AwardType::skin, id) {}
};

namespace ResourceTypeFactory {
// {"type": "item", "itemId": 12}. What is missing or of another kind raises.
ResourceType FromJson(const platform::JsonObject& json);
ResourceType FromJson(AwardType type, const platform::JsonObject& json);  // whose type has been read
}  // namespace ResourceTypeFactory

struct MinMaxRate {
  int Min = 0, Max = 0;

  static MinMaxRate FromJson(const platform::JsonObject& json);  // {"from": 10, "to": 20}
  std::string ToString() const;                                  // "5", or "5-8"
  bool operator==(const MinMaxRate&) const = default;
};

// An amount that is only known as a range: in drop tables, chests and bingo awards.
struct ResourceRate {
  Ostrel::ResourceType ResourceType;
  MinMaxRate Rate;

  // {"type": "money", "count": {"from": 10, "to": 20}}
  static ResourceRate FromJsonObject(const platform::JsonObject& json);
};

// By its name, exactly, or by its number. Anything else raises.
AwardType ParseAwardType(std::string_view text);

}  // namespace Ostrel
