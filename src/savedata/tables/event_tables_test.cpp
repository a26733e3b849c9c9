/*
 * Checks lookups by experience on small hand-written tables, mostly at the edges: just below a
 * threshold, past the last step, and for keys that have no rows.
 */
#include "savedata/tables/event_tables.h"

#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "savedata/tables/testing.h"

namespace Vestra {

using namespace platform;

TEST_CASE_FIXTURE(World, "a pass knows how far its steps are") {
  // The second pass, Easter, shows that rows of another key are kept apart, and its first step
  // needs experience, so a player can be below it.
  const GivenTables tables(R"({"LobbyEventSeasonPass": {
    "Spring_1": {"DataKey": "Spring", "Step": 1, "NeedXP": 0, "NeedItem": ["Unknown"], "NeedItemCount": [2]},
    "Spring_2": {"DataKey": "Spring", "Step": 2, "NeedXP": 100},
    "Spring_3": {"DataKey": "Spring", "Step": 3, "NeedXP": 250},
    "Easter_1": {"DataKey": "Easter", "Step": 1, "NeedXP": 10}
  }, "SeasonPassStep": {"1": {"Step": 1}, "2": {"Step": 2, "NeedXP": 50}, "3": {"Step": 3, "NeedXP": 50}}})");
  using namespace LobbyEventPassStepData;
  CHECK(GetDataByExp("Spring", 99)->Step == 1);
  CHECK(GetNextDataByExp("Spring", 99)->Step == 2);
  CHECK(GetNextDataByExp("Spring", 999)->Step == 3);
  // Step 2 starts at 100 and step 3 at 250, so 175 is halfway.
  CHECK(GetStepRatio("Spring", 175) == 0.5f);
  CHECK(GetStepRatio("Spring", 300) == 0);
  // On the last step both numbers count from step 2: 300 - 100 and 250 - 100.
  CHECK(GetStepCurrentMax("Spring", 300) == std::pair(200, 150));
  CHECK(GetMaxStep("Spring") == 3);
  CHECK(GetNeedItem("Spring", 1) == ItemNeeds{{ItemType::None, 2}});
  CHECK_THROWS_AS(GetDataByExp("Easter", 9), Error);
  CHECK_THROWS_AS(GetMaxStep("Summer"), Error);
  // Steps 2 and 3 both need 50, and the later one is expected.
  CHECK(SeasonPassStepData::GetDataByExp(50)->Step == 3);
}

TEST_CASE_FIXTURE(World, "an event's level follows from its experience") {
  const GivenTables tables(R"({"LocalEventLevel": {
    "Lemon_1": {"EventKey": "Lemon", "Level": 1, "Exp": 5}, "Lemon_2": {"EventKey": "Lemon", "Level": 2, "Exp": 20}
  }, "SeasonPass": {"1": {"StartDate": 20241201, "EndDate": 20241231}}})");
  CHECK(EventLevelData::GetDataByExp("Lemon", 19)->Level == 1);
  CHECK(EventLevelData::GetDataByExp("Lemon", 2)->Level == 2);  // below the first one
  // There is no "Lemon_3", so the last level is returned again.
  CHECK(EventLevelData::GetDataNextLevel("Lemon", 2)->Level == 2);
  CHECK(EventLevelData::GetMaxLevel("Lemon") == 2);
  CHECK(EventLevelData::GetMaxLevel("CityMan") == 1);
  CHECK_FALSE(EventLevelData::GetDataByExp("CityMan", 5));
  // The table holds only a day, and the season lasts through its final second.
  CHECK(SeasonPassData::GetData()->GetEndDate() == DateTime(2024, 12, 31, 23, 59, 59));
  CHECK_THROWS_AS(EventQuestData::GetData(MergeBoardIdent::CityMan, 1), Error);
}

}  // namespace Vestra
