/*
 * Checks how resources are read, merged, turned into entities and priced. Most cases compare the
 * text of a resource, which shows its type, its id and its amount at once. The entity case loads
 * tables of its own first, because items are looked up there; the others work on values made in
 * place.
 */
#include "city/config/resource.h"

#include <doctest/doctest.h>

#include "city/config/database/testing.h"
#include "city/config/entities/entity_data.h"
#include "platform/data/json.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;

namespace {

std::string Read(std::string_view json) {
  // The text names the id differently for items, chests and skins, so comparing it also proves
  // which class was made.
  return Resource::DeserializeFromJson(JsonObject::Parse(json))->ToString();
}

std::string Texts(const Resources& resources) {
  std::string text;
  for (const auto& resource : resources) text += resource->ToString();
  return text;
}

}  // namespace

TEST_CASE_FIXTURE(World, "resources are read from JSON") {
  CHECK(Read(R"({"type": "item", "itemId": 12, "count": 3})") == "{ Type: item, ItemId: 12, Count: 3}");
  // The count is a text here, and is still read as the number 1.
  CHECK(Read(R"({"type": "chest", "id": 4, "count": "1"})") == "{ Type: chest, ChestId: 4, Count: 1}");
  CHECK(Read(R"({"type": "skin", "id": 4, "count": 1})") == "{ Type: skin, SkinId: 4, Count: 1}");
  CHECK(Read(R"({"type": 0, "count": 100})") == "{ Type: money, Count: 100}");
  // In turn: an item without its itemId, a name in the wrong case, no count, and no type.
  for (const char* wrong : {R"({"type": "item", "count": 3})", R"({"type": "Money", "count": 3})",
                            R"({"type": "money"})", R"({"count": 3})"}) {
    CHECK_THROWS(Read(wrong));
  }

  const auto awards = [](const char* json) {
    return Texts(Resource::DeserializeAwardsFromJsonObj(JsonObject::Parse(json)).value());
  };
  // An object without "awards" gives no value, which is not the same as an empty list.
  CHECK_FALSE(Resource::DeserializeAwardsFromJsonObj({}));
  CHECK(awards(R"({"awards": [{"type": "cash", "count": 1}]})") == "{ Type: cash, Count: 1}");
  // The list is there, but its element is a number where an object is needed.
  CHECK_THROWS(awards(R"({"awards": [5]})"));
  const auto lists = JsonObject::Parse(
      R"({"awards": [[{"type": "cash", "count": 1}], [], [{"type": "cash", "count": 2}]]})");
  // The empty list in the middle adds nothing, and the two amounts of cash stay separate entries.
  CHECK(Resource::DeserializeAwardListsFromJsonObj(lists).size() == 2);

  const auto rate = ResourceRate::FromJsonObject(
      JsonObject::Parse(R"({"type": "money", "count": {"from": 10, "to": 20}})"));
  CHECK(rate.ResourceType == ResourceType(AwardType::money));
  CHECK(rate.Rate.ToString() == "10-20");
  // A range whose ends are equal is written as a single number.
  CHECK(MinMaxRate{7, 7}.ToString() == "7");
  const auto range = [](const char* json) {
    return Resource::DeserializeFromJsonWithMinMax(JsonObject::Parse(json));
  };
  // This reader takes the type by number too, and one end of the range may be a text.
  const ResourceRate items = range(R"({"type": 6, "itemId": 12, "count": {"from": "1", "to": 3}})");
  CHECK(items.ResourceType == ItemResourceType(12));
  CHECK(items.Rate == MinMaxRate{1, 3});
  // The id in the JSON is dropped for a chest; only the type remains.
  CHECK_FALSE(range(R"({"type": "chest", "id": 4, "count": {"from": 1, "to": 1}})").ResourceType.Id);
  CHECK_THROWS(range(R"({"type": "money", "count": {"from": 1}})"));
}

TEST_CASE_FIXTURE(World, "awards of the server become resources; only items keep their id") {
  const auto text = [](const char* json) { return FromJson<AwardData>(json).ToGameResource()->ToString(); };
  CHECK(text(R"({"type": "item", "count": 2, "itemId": 5})") == "{ Type: item, ItemId: 5, Count: 2}");
  // Without an id the award is still accepted, as a plain resource of type item.
  CHECK(text(R"({"type": "item", "count": 2})") == "{ Type: item, Count: 2}");
  CHECK(text(R"({"type": "skin", "count": 1, "itemId": 5})") == "{ Type: skin, Count: 1}");
}

TEST_CASE_FIXTURE(World, "types are keys, lists are merged") {
  CHECK(ItemResourceType(5) == ItemResourceType(5));
  CHECK(ItemResourceType(5) != ItemResourceType(6));
  // The id is part of the key, so an item type with an id differs from the bare type.
  CHECK(ItemResourceType(5) != ResourceType(AwardType::item));
  CHECK(!ChestResourceType(1).IsSimple());
  CHECK(SkinResourceType(1).IsSimple());
  // The bare type has no id to make an item from.
  CHECK_THROWS(Resource::Create(ResourceType(AwardType::item), 1));

  // Money adds up to 5 + 3 = 8 and item 7 to 2 + 1 = 3. The chests 1 and 2 fall together into one
  // entry of 2, since their ids are not looked at.
  const Resources merged =
      Resource::MergeResources({New<Resource>(AwardType::money, 5), New<ItemResource>(7, 2),
                                New<ChestResource>(1, 1), New<Resource>(AwardType::money, 3),
                                New<ItemResource>(7, 1), New<ItemResource>(9, 4), New<ChestResource>(2, 1)});
  CHECK(Texts(merged) ==
        "{ Type: money, Count: 8}{ Type: chest, Count: 2}{ Type: item, ItemId: 7, Count: 3}"
        "{ Type: item, ItemId: 9, Count: 4}");
}

TEST_CASE_FIXTURE(TablesWorld, "items that place an entity are given as that entity") {
  std::string decor = ShippedTables().at("decor.xml");
  // The new decoration goes in before the closing tag, so the shipped ones stay and item 1 below
  // has an entity 1901 to refer to.
  decor.insert(decor.rfind("</items>"),
               R"(<item id="1901"><model>pine</model><location>valley</location></item>)");
  Load({{"decor.xml", decor}, {"items.xml", R"(<items>
      <item id="1"><type>exterior_item</type><entityId>1901</entityId></item>
      <item id="2"><type>blueprint</type><entityId>11</entityId></item></items>)"}});
  // Money is skipped, and the blueprint yields nothing although its row names an entityId. Only
  // item 1 remains, with its amount of 3.
  const auto entities = Resource::GetEntitiesFrom(
      {New<Resource>(AwardType::money, 5), New<ItemResource>(2, 1), New<ItemResource>(1, 3)});
  REQUIRE(entities.size() == 1);
  CHECK(entities[0].Count == 3);
  CHECK(entities[0].EntityData->Id == 1901);
  CHECK(entities[0].IsAllowedInLocation("valley"));
  CHECK_FALSE(entities[0].IsAllowedInLocation("def"));
  // The type says item, but a plain Resource carries no id, so this must raise and not be skipped.
  CHECK_THROWS(Resource::GetEntitiesFrom({New<Resource>(AwardType::item, 1)}));
  // Item 3 is not among the two loaded above; even the yes-or-no question raises for it.
  CHECK_THROWS(New<ItemResource>(3, 1)->IsEntityResource());
}

TEST_CASE_FIXTURE(World, "the price of an entity grows with those on the map") {
  ConfigsLib::DbResource row;
  row.Count = 100;
  row.Growth_rate = 50;
  row.MaxPrice = 300;
  const auto price = EntityPriceResource::Create(row, 11);
  // Nothing has been placed, so the first price holds.
  CHECK(price->Count() == 100);
  std::vector<int> prices;
  for (int placed = 0; placed < 6; ++placed)
    prices.push_back(New<EntityPriceResource>(row, 11)->CountAfter(placed));
  // Each placed entity adds 50. Four reach 100 + 4 * 50 = 300 exactly, and the fifth would make
  // 350, which the maximum holds at 300.
  CHECK(prices == std::vector{100, 150, 200, 250, 300, 300});
  row.MaxPrice = 0;
  // A maximum below the first price does not lower it.
  CHECK(EntityPriceResource::Create(row, 11)->Count() == 100);
  // The same row as an item leaves the growing price behind and becomes an ItemResource with its
  // id.
  row.Type = AwardType::item;
  row.ItemId = 3;
  CHECK(EntityPriceResource::Create(row, 11)->ToString() == "{ Type: item, ItemId: 3, Count: 100}");

  std::vector<ConfigsLib::DbResource> slot(3);
  slot[0].Count = 500;
  slot[1].Count = 20;
  slot[2].Count = 5;
  slot[1].Type = slot[2].Type = AwardType::cash;
  // The two cash parts give 20 + 5; the 500 keeps the default type of a row and is not counted.
  CHECK(ProductionSlotData(1, slot).CashPrice == 25);
}
