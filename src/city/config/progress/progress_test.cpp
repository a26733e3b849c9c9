/*
 * Loads small tables, or adds rows to the shipped ones, and checks what the lookups find at their
 * edges: ids past the end of a list, overlapping ranges and levels beyond the last. The expedition
 * test needs no tables and reads its object straight from JSON.
 */
#include "city/config/database/testing.h"
#include "city/config/ground/expedition_data.h"
#include "city/config/prices/disaster_db.h"
#include "city/config/progress/events_db.h"
#include "city/config/progress/levels_db.h"
#include "city/config/quests/regular_rnd_quests_db.h"
#include "platform/data/json.h"

using namespace platform;
using namespace Ostrel;

TEST_CASE_FIXTURE(TablesWorld, "clubs hold parties for an item") {
  // The placeholders take the id of the event and the type of its bonus, so one text serves the
  // good and the bad case.
  const std::string event =
      R"(<item id="{}"><buildingId>21</buildingId><slots/><bonuses><resource><type>{}</type>
      <itemId>101</itemId></resource></bonuses>
      <paymentMethods><resource><type>cash</type><count>40</count></resource></paymentMethods></item>)";
  // The two events go in before the last closing tag, which keeps the shipped events in place.
  const auto load = [&](std::string_view type) {
    std::string events = ShippedTables().at("events.xml");
    Load({{"events.xml",
           events.insert(events.rfind("</items>"), Format(event, 10, type) + Format(event, 11, type))}});
  };
  load("item");
  // 10 is the last id with a type of its own, and 11 falls back to Club.
  CHECK(tables.GetEventDataById(10)->Type == ClubEventType::SoapOpera);
  CHECK(tables.GetEventDataById(11)->Type == ClubEventType::Club);
  // Both events give item 101 and cost 40, so it does not matter which of them is found.
  CHECK(tables.GetEventDataByBuildingItem(101)->StartPrice == 40);
  CHECK_THROWS_AS(load("money"), ValidateException);
  // One reason is expected, although events 10 and 11 both carry the wrong type.
  CHECK(TakeReasons().size() == 1);
}

TEST_CASE_FIXTURE(TablesWorld, "levels, citizens and disasters are found") {
  Load({{"regular_rnd_quests_config.json",
         R"({"quest_limits":[{"levelFrom":1,"levelTo":20,"maxRegularQuests":1},
          {"levelFrom":10,"levelTo":null,"maxRegularQuests":2}],"characters":[{"id":"ann","messages":[]}]})"},
        {"disasters.xml", R"(<root><disasters>
          <fires><fire id="1"><conditions><haveBuilding><buildingId>21</buildingId></haveBuilding></conditions>
            <options><dayLimit>2</dayLimit></options><needResources/><awards/></fire></fires>
          <flooding><flood id="7"><conditions><haveBuilding/></conditions><options/><needResources/><awards/></flood>
          </flooding></disasters>
          <restoration><fires><options/><needResources/></fires><flooding><options/><needResources/></flooding>
          </restoration></root>)"}});
  // 0 stands for no limit found, since no row here has that value.
  const auto limit = [&](int level) {
    const auto* found = tables.RegularRNDQuestsDB->GetLimitByLevel(level);
    return found ? found->MaxRegularQuests : 0;
  };
  // Level 15 lies in both ranges and takes the first. Level 21 is past the first and falls in the
  // second, whose null end leaves it open.
  CHECK((limit(0) == 0 && limit(15) == 1 && limit(21) == 2));
  CHECK(tables.GetLevelData(1)->TotalExpToNextLevel == 20);
  // 30 is the last shipped level: it exists but has no next one, while 31 does not exist.
  CHECK(!tables.GetLevelData(30)->TotalExpToNextLevel);
  CHECK(!tables.GetLevelData(31));
  const auto& disasters = tables.DisasterDB->DisastersData;
  REQUIRE(disasters.size() == 2);
  // Fires come before floods in the list, so the indices follow the kind and not the id.
  CHECK((disasters[0]->RequiredBuilding == 21 && disasters[1]->DisasterType == DisasterType::flood));
}

TEST_CASE("an expedition tells its zones") {
  const auto expedition = FromJson<ExpeditionData>(
      R"({"width":5,"zones":[{"Id":3,"Tiles":[{"x":1,"y":2}]}],"character":{"name":"ann","animations":[{"type":"walk"}]}})");
  const ExpeditionZoneData& zone = expedition.GetZones(false).front();
  // The text gives just an id and tiles; the other two values are what a zone has when nothing is
  // said.
  CHECK((zone.id == 3 && zone.AlwaysClouded && zone.lockedBy.empty() && zone.tiles[0].y == 2));
  CHECK(expedition.GetZones(true).empty());
  CHECK(expedition.ExpeditionCharacterData->Animations[0].Type() == ExpeditionCharacterAnimationType::walk);
}
