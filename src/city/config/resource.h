#pragma once

#include <optional>
#include <vector>

#include "platform/data/json_object.h"
#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Ostrel {

// Content and the server know the names.
ENUM(AwardType, money, material, experience, cash, energy, recharge, item, levelup, needItem, friendEnergy,
     chest, skin, collection_score, expedition_energy, expedition_recharge, protectEnergy, unknown);

class Resource;
using Resources = std::vector<platform::Ptr<Resource>>;

// A typed amount: a price, an award, a need, a drop.
class Resource : public platform::Counted {
 public:
  Resource(AwardType type, int count) : Type(type), count_(count) {}

  const AwardType Type;
  virtual int Count() const { return count_; }
  void SetCount(int count) { count_ = count; }
  virtual std::string ToString() const;

  // {"type": "item", "count": 3, "itemId": 12}; chests and skins have an "id". What is missing raises.
  static platform::Ptr<Resource> DeserializeFromJson(const platform::JsonObject& json);
  static Resources DeserializeFromJsonArray(const platform::JsonArray& array);
  // The "awards" of a server's answer; none when it has no such array.
  static std::optional<Resources> DeserializeAwardsFromJsonObj(const platform::JsonObject& json);
  // "awards" as an array of such arrays, joined. Empty when it is missing.
  static Resources DeserializeAwardListsFromJsonObj(const platform::JsonObject& json);

 protected:
  std::string ToString(std::string_view idName, int id) const;

 private:
  int count_;
};

class ItemResource final : public Resource {
 public:
  ItemResource(int itemId, int count) : Resource(AwardType::item, count), ItemId(itemId) {}
  const int ItemId;
  std::string ToString() const override { return Resource::ToString("ItemId", ItemId); }
};
class ChestResource final : public Resource {
 public:
  ChestResource(int id, int count) : Resource(AwardType::chest, count), id(id) {}
  const int id;
  std::string ToString() const override { return Resource::ToString("ChestId", id); }
};
class SkinResource final : public Resource {
 public:
  SkinResource(int id, int count) : Resource(AwardType::skin, count), Id(id) {}
  const int Id;
  std::string ToString() const override { return Resource::ToString("SkinId", Id); }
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
