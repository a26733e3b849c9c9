/*
 * Feeds short XML and JSON texts to the table reader and checks the rows that come out. Read goes
 * through Producer::DbByContent with the extension of the table's own file name, so a text is
 * parsed in the format that table is kept in. The cases cover what is left out, lists with and
 * without a wrapper, dates, names of enumerations and the layout of the map, which is also written
 * to binary and read back. No case needs the result of another.
 */
#include <doctest/doctest.h>

#include <set>

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/configs_lib/entity_tables.h"
#include "city/config/configs_lib/item_tables.h"
#include "city/config/configs_lib/map_tables.h"
#include "city/config/configs_lib/producer.h"
#include "city/config/configs_lib/progress_tables.h"
#include "city/config/configs_lib/scene_tables.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace ConfigsLib;
using namespace Ostrel;

namespace {

// T::Config supplies the extension, so a test gives only the text. To read the binary form, call
// DbByContent directly with ".db", as the map case does.
template <class T>
T Read(std::string_view text) {
  return Producer::DbByContent<T>(text, ExtensionOf(T::Config.ConfigFileName));
}

}  // namespace

TEST_CASE("the configuration has 33 tables, each with a file of its own") {
  // A name used twice enters the set once: of 33 tables, two that share a file would leave 32
  // names.
  std::set<std::string_view> files;
  for (const ConfigDescription& table : ConfigDescriptions()) {
    files.insert(table.Config.ConfigFileName);
    CHECK(table.Config.Binarize);
    // LoadDb must be set for exactly the tables kept in JSON. A JSON table without it fails here,
    // and so does an XML table with it.
    const bool readsItself = table.LoadDb;
    CHECK(readsItself == table.Config.ConfigFileName.ends_with(".json"));
  }
  CHECK(files.size() == 33);
}

TEST_CASE("what an entity leaves out keeps its default, and the rest has its place") {
  const auto table = Read<BuildingsDbEntities>(R"(<items>
    <item id="5"/>
    <note/>
    <item id="6">
      <optimized>tall</optimized><buildingType>craftable</buildingType><static>1</static>
      <userData><needRoad>false</needRoad><base><model>old</model></base></userData>
      <tags><tag id="trees">true</tag><tag id="end">false</tag></tags>
      <price><resource><type>item</type><count>3</count><itemId>12</itemId></resource></price>
      <needStepResources><step id="2"><quest>7</quest></step></needStepResources>
      <upgrades><building id="9"><needQuest>4</needQuest></building></upgrades>
      <productionQueue><slot id="1"><price><resource/></price></slot></productionQueue>
      <surroundBonus><percent>5</percent></surroundBonus>
    </item></items>)");
  // The note element is no item and makes no row, so three children give two rows. REQUIRE ends
  // the case here on another size, since the indices below would then be out of range.
  REQUIRE(table.size() == 2);
  const DbEntity& plain = table[0];
  CHECK(plain.Id == 5);
  CHECK(plain.BuildingViewType == BuildingViewType::none);
  CHECK(plain.SubType == DecorType::None);
  CHECK(!plain.UserData);
  CHECK(!plain.HiddenMobile);

  const DbEntity& full = table[1];
  CHECK(full.BuildingType == BuildingType::Craft);
  CHECK(full.BuildingViewType == BuildingViewType::tall);
  CHECK(full.IsStatic);
  CHECK(full.UserData->NeedRoad == false);
  CHECK(full.UserData->BaseModelDescr->Model == "old");
  // A tag is split in two: its id attribute becomes the enumeration member, its text the flag.
  CHECK(full.Tags[0].Id == DecorTag::trees);
  CHECK(full.Tags[0].Enabled);
  CHECK(!full.Tags[1].Enabled);
  CHECK(full.PriceResources[0].Type == AwardType::item);
  CHECK(full.PriceResources[0].ItemId == 12);
  // The resource gives no probability, which reads as -1 and not as 0.
  CHECK(full.PriceResources[0].Probability == -1);
  CHECK(full.NeedStepResources[0].Quest == 7);
  CHECK(full.UpgradeData[0].Id == 9);
  // An empty resource element still counts as one row, filled with defaults.
  CHECK(full.ProductionSlots[0].PriceResources.size() == 1);
  CHECK(full.SurroundBonus->Percent == 5);
}

TEST_CASE("lists stand in a wrapper or directly in their row") {
  const auto items = Read<DbItems>(R"(<items><item id="1"/><item id="2"><limit>0</limit>
    <compensation><count>1</count></compensation><compensation><count>2</count></compensation>
    <bonus><resource/><resource/></bonus><boost><type>skip_quest</type></boost></item></items>)");
  // A missing limit becomes the largest int, so it holds nothing back, while a written 0 stays 0.
  CHECK(items[0].Limit == 2147483647);
  CHECK(items[1].Limit == 0);
  // The compensations stand directly in the item, one element per row. The bonus is a single
  // wrapper around its resources. Both end up as plain lists.
  CHECK(items[1].Compensation.size() == 2);
  CHECK(items[1].BonusResources.size() == 2);
  CHECK(items[1].Boost->Type == BoostItemType::SkipQuest);

  const auto quests = Read<DbQuests>(R"(<Quests><quest id="1"><parent>3</parent><parent>1</parent>
    <exercises><exercise><type/></exercise><exercise><type>clear_junk_mob</type></exercise></exercises>
    <event>test</event><DeprecatedByParent>true</DeprecatedByParent></quest><quest id="2"/></Quests>)")
                          .Quests;
  // Parents keep the order of the text; they are not sorted.
  CHECK(quests[0].Parents == std::vector{3, 1});
  CHECK(quests[0].Exercises->at(0).Type == ExerciseType::Unknown);
  CHECK(quests[0].Exercises->at(1).Type == ExerciseType::ClearJunk);
  // Event keeps two cases apart: the first quest has the element and reads as Unknown, the second
  // has none and its Event stays empty.
  CHECK(quests[0].Event == QuestEventType::Unknown);
  CHECK(quests[0].DeprecatedByParent);
  CHECK(!quests[1].Event);

  const auto disasters = Read<DbDisastersRoot>(
      R"(<root><disasters><fires id="4"><fire id="1"><options><dayLimit>2</dayLimit></options></fire></fires>
         </disasters></root>)");
  // The fires element is both a record with an id of its own and the list of its fire rows. The
  // reference stays valid because disasters is a named variable.
  const DbFireDisasters& fires = *disasters.DifferentDisasters->Fires;
  CHECK(fires.Id == 4);
  CHECK(fires.Disasters[0].Options->DayLimit == 2);

  const auto exchange = Read<DbResourceExchange>(
      R"(<resourceExchange><resource id="cash"><package id="3"/></resource></resourceExchange>)");
  CHECK(exchange.Resources[0].Type == AwardType::cash);
  CHECK(exchange.Resources[0].Packages[0].id == 3);
}

TEST_CASE("missing numbers of levels, characters, stickers and collections") {
  // The row is copied out, because the table it comes from is a temporary that ends with this
  // statement.
  const auto level = Read<DbLevels>(R"(<levels><level id="2"/></levels>)").Levels[0];
  CHECK(level.Level == 2);
  CHECK(level.TotalExpToNextLevel == -1);
  CHECK(level.WallBonus == -1);
  CHECK(level.BotCityId == -1);
  CHECK(Read<DbCharacters>(R"(<characters><character id="a"/></characters>)").Characters[0].NumId == -1);
  CHECK(Read<DbStickers>("<stickers><sticker/></stickers>").Stickers[0].QuestId == -1);
  // This achievement does give a type and still reads as Undefined, while the collection below
  // gives no category at all and reads as Unknown.
  CHECK(Read<DbAchievements>("<achievements><achievement><type>money</type></achievement></achievements>")
            .Achievements[0]
            .Type == DbAchievements::DbAchievementType::Undefined);
  CHECK(Read<DbStickerbook>("<stickerbook><collections><collection/></collections></stickerbook>")
            .Collections[0]
            .Category == DbStickerbook::DbCategoryType::Unknown);
}

TEST_CASE("dates of tables are the device's, unless they name a zone") {
  DbResource row;
  // An empty string is no error; it gives no date.
  CHECK(!row.DateStart());
  row.DateStartString = "2024-01-31T12:00:00+02:00";
  // Noon at two hours ahead of UTC is 10:00 UTC, so a named zone gives the same moment on every
  // device.
  CHECK(*row.DateStart() == DateTime(2024, 1, 31, 10));
  CHECK(row.DateStart()->Kind() == DateKind::Utc);
  row.DateFinishString = "2024-01-31T12:00:00";
  // Without a zone, noon is the device's noon. The expected value goes through ToUtc too, so the
  // check holds in whatever zone the test runs.
  CHECK(*row.DateFinish() == DateTime(2024, 1, 31, 12).ToUtc());
  DbResource wrong;
  // Storing a bad text raises nothing; the text is parsed only when DateStart is called.
  wrong.DateStartString = "soon";
  CHECK_THROWS_WITH(wrong.DateStart(), "\"soon\" is no date");
}

TEST_CASE("tables of JSON read their own text") {
  const auto quests = Read<DbRegularRndQuest>(R"({
    "quest_limits": [{"levelFrom": 3, "levelTo": null, "timedQCooldown": 3600}, {"levelTo": 9}],
    "characters": [{"id": "ann", "questIcon": 5, "messages": [{"header": "#HI"}]}]})");
  CHECK(quests.QuestLimits[0].MinLevel == 3);
  // A null levelTo leaves the maximum empty, so it cannot be mistaken for level 0.
  CHECK(!quests.QuestLimits[0].MaxLevel);
  // The cooldown is written in seconds: 3600 of them make one hour.
  CHECK(quests.QuestLimits[0].TimedQCooldown() == TimeSpan::Hours(1));
  CHECK(quests.QuestLimits[1].MaxLevel == 9);
  CHECK(quests.Characters[0].Id == "ann");
  // The icon is the number 5 where a text belongs. It reads as an empty text and does not raise.
  CHECK(quests.Characters[0].QuestIcon == "");
  CHECK(quests.Characters[0].Messages[0].Header == "#HI");
  // An empty list of limits stands beside a character that has nothing but an id, and the reading
  // raises.
  CHECK_THROWS(Read<DbRegularRndQuest>(R"({"quest_limits": [], "characters": [{"id": "ann"}]})"));

  // The text starts with the UTF-8 byte order mark, which must not disturb the parser. It has a
  // literal of its own because a raw string would keep the backslashes as characters.
  const auto energy = Read<DbEnergyClient>(
      "\xEF\xBB\xBF"
      R"({"basic": {"restore_item_to_buy": [1, 2]}, "expedition": {}})");
  CHECK(energy.Basic.RestoreItemToBuy == std::vector{1, 2});
  CHECK(energy.Expedition.RestoreItemToBuy.empty());
  // An empty expedition was accepted above, but leaving the part out raises.
  CHECK_THROWS(Read<DbEnergyClient>(R"({"basic": {}})"));
}

TEST_CASE_FIXTURE(World, "the layout of the map") {
  const auto map = Read<DbMap>(R"({
    "expansions": {"714": {"location": "def", "group": 2}, "9": {"location": 5, "group": null}},
    "paths": {"def": {"lock": {"3": [10, 11, 12, 13, 14], "x": [1, 2], " 4": null}, "partial": {"-1": [7]}},
              "valley": {"lock": null}},
    "specPositions": [{"itemId": 1, "x": 2, "y": 3, "loc": "sands"}, {"itemId": 1, "x": 2, "y": 3, "key": 0, "loc": "sands"}],
    "vectors": {"defCar2": [{"x": 1, "y": 1}, {"x": 1, "y": 1}, {"x": 2, "y": 3}], "valleyCar": [], "boat": [{"x": 0, "y": 0}]}})");
  // Expansions are not sorted by number: 714 comes before 9.
  CHECK(map.Expansions[0].Location == "def");
  CHECK(map.Expansions[0].Group == 2);
  // A location that is a number and not a text reads as empty.
  CHECK(map.Expansions[1].Location == "");

  // Of the three keys under lock only "3" makes a line: "x" is no number, and " 4" starts with a
  // space and holds null.
  REQUIRE(map.PathDatas[0].ClosePaths.size() == 1);
  CHECK(map.PathDatas[0].ClosePaths[0].Line == 3);
  // The numbers are taken in pairs of start and finish: 10 to 11, then 12 to 13. The fifth, 14,
  // has no partner and is dropped.
  CHECK(map.PathDatas[0].ClosePaths[0].Start == std::vector{10, 12});
  CHECK(map.PathDatas[0].ClosePaths[0].Finish == std::vector{11, 13});
  // A single number makes no pair, yet its line stays in the list with nothing in it.
  CHECK(map.PathDatas[0].PartialPaths->at(0).Start.empty());
  CHECK(map.PathDatas[1].ClosePaths.empty());
  CHECK(!map.PathDatas[1].PartialPaths);
  // Both positions say "sands", but the first has no key and falls back to "def". The key counts
  // by being there, even when it is 0.
  CHECK(map.SpecPositions[0].Location == "def");
  CHECK(map.SpecPositions[1].Location == "sands");

  // The empty valleyCar is dropped, which leaves defCar2 and boat.
  REQUIRE(map.VectorDatas.size() == 2);
  CHECK(map.VectorDatas[0].Type == DbMap::VectorType::defCar);
  // Each point is scaled by 2 and -2 and the order is reversed: (2, 3) becomes (4, -6) and comes
  // first. The repeated (1, 1) is kept once, as (2, -2).
  CHECK(map.VectorDatas[0].Vectors == std::vector<DbMap::Vector2i>{{4, -6}, {2, -2}});
  CHECK(map.VectorDatas[1].Type == DbMap::VectorType::empty);
  CHECK(TakeErrors().size() == 1);
  // An expansion whose key is no number raises, whereas such a key among the paths was merely
  // skipped.
  CHECK_THROWS(Read<DbMap>(
      R"({"expansions": {"x": {"location": "def", "group": 2}}, "paths": {}, "specPositions": [], "vectors": {}})"));

  // Its binary form holds the same, whatever reads its text.
  const auto again = Producer::DbByContent<DbMap>(Producer::ToMemoryStream(map), ".db");
  // The points come back as they were stored; scaling them a second time would show here. The
  // missing partial paths also stay missing and do not turn into an empty list.
  CHECK(again.VectorDatas[0].Vectors == map.VectorDatas[0].Vectors);
  CHECK(!again.PathDatas[1].PartialPaths);
  // The binary form names the type of its rows, so the file of one table cannot be read as
  // another.
  CHECK_THROWS_WITH(Producer::DbByContent<DbItems>(Producer::ToMemoryStream(DbSkins{{DbSkin()}}), ".db"),
                    doctest::Contains("a ConfigsLib.DbSkin stands here instead of a DbItem"));
}

TEST_CASE("members of enumerations by their names in XML") {
  CHECK(Producer::GetEnumValue<ShopView>("HIDDEN") == ShopView::hidden);
  CHECK(Producer::GetEnumValue<DecorType>("decor") == DecorType::Decor);
  // The name in XML can differ from the member's name in the code: Craft is written "craftable",
  // in both directions.
  CHECK(Producer::GetXmlAttrNameFromEnumValue(BuildingType::Craft) == "craftable");
  CHECK_THROWS_WITH(
      Producer::GetEnumValue<DecorType>("tower"),
      "No XmlEnumAttribute code exists for type Ostrel::DecorType corresponding to value of tower");
  // No member has the number 9, so there is no name to give and the call raises.
  CHECK_THROWS(Producer::GetXmlAttrNameFromEnumValue(static_cast<ShopView>(9)));
  // Pins the number itself, so a change that shifts the members before this one is noticed.
  CHECK(static_cast<int>(ExerciseType::MergeQuest) == 65);
}
