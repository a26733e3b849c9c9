/*
 * Sends the game's requests to a local city and checks both the answers and what the city has
 * kept. All requests are about scene id 9000, which Ask fills in. Each test first puts something
 * there, by buying it or by saving it directly, and many then end a wait with FlushTimer before
 * they collect. The city keeps its state between requests, so the order of the calls within a test
 * matters.
 */
#include "local/city/city.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

struct BuildingSite : World {
  // A derived destructor runs before that of its base, so the city is saved while World still
  // stands.
  ~BuildingSite() { city->Save(); }

  // All is about one thing on the map.
  JsonObject Ask(std::string_view method, const JsonObject& question = {}) {
    question.Set("method", method);
    question.Set("sceneId", 9000);
    return AnswerInCity(*city, question);
  }
  void Build(int entityId) {
    Ask("Entity\\SaveEntity", {{"entityId", entityId}});
    Ask("Building\\FinishBuilding");
  }
  // The sections are keyed by the scene id as text, not as a number.
  bool IsIn(std::string_view section) { return city->Section(section).Contains("9000"); }
  int Has(std::string_view currency) { return city->Player().GetInt(currency, 0); }
  int HasItems(int id) { return city->Section("inventory").GetInt(std::to_string(id), 0); }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "city.json"));
};

}  // namespace

TEST_CASE_FIXTURE(BuildingSite, "a house is paid for, built, and pays only ripe rent") {
  const int before = Has("money");
  Ask("Entity\\BuyEntity", {{"entityId", 11}});
  CHECK(Has("money") < before);
  CHECK(IsIn("notReadyBuildings"));
  Ask("Building\\FinishBuilding");
  CHECK_FALSE(IsIn("notReadyBuildings"));
  // The house has just been finished, so no rent is ripe and the list is empty.
  CHECK(Ask("Building\\ClickBuilding").ToJson() == R"({"awards":[]})");
  Ask("FlushTimer", {{"cash", 1}});
  CHECK(Ask("Building\\ClickBuilding", {{"bonus", 1}}).ToJson() ==
        R"({"awards":[{"type":"money","count":21},{"type":"experience","count":1}]})");
  // The click before has taken the rent, and a new wait has begun.
  CHECK(Ask("Building\\ClickBuilding").ToJson() == R"({"awards":[]})");

  Ask("Building\\UpgradeBuilding", {{"entityId", 12}});
  // During the upgrade the house leaves the ready ones and counts as unfinished again.
  CHECK((IsIn("notReadyBuildings") && !IsIn("readyBuildings")));
}

TEST_CASE_FIXTURE(BuildingSite, "a shop takes goods and pays once") {
  Build(31);
  const int goods = Has("material");
  Ask("Building\\StartProduction", {{"buildingSceneId", 9000}, {"productionId", 1}});
  CHECK(Has("material") == goods - 5);
  const int cash = Has("cash");
  // No price is named here. The server reports one error but still takes its own price and ends
  // the wait, as the next checks show.
  Ask("FlushTimer");
  CHECK(TakeErrors().size() == 1);  // the game has a price for that, and so has the server
  CHECK(Has("cash") < cash);
  CHECK(Ask("Building\\ClickBuilding").ToJson().contains(R"("money","count":60)"));
  CHECK_FALSE(IsIn("productions"));
}

TEST_CASE_FIXTURE(BuildingSite, "what a bakery has made counts for the citizen who asked for it") {
  Build(21);
  // The two tasks differ in the production alone, so a count by building would wrongly raise both.
  const auto asks = [](int production) {
    return JsonObject{{"type", "MakeProduction"},
                      {"need", 2},
                      {"collected", 0},
                      {"parameters", JsonObject{{"entity_id", 21}, {"production_id", production}}}};
  };
  const JsonObject quest{{"state", JsonObject{{"name", "Created"}}},
                         {"exercises", JsonArray::Of(asks(1), asks(2))}};
  SectionOf(city->Section("promotions"), "promotion_quests")
      .Set("7", JsonObject{{"quests", JsonArray::Of(quest)}});
  Ask("Building\\StartProduction", {{"buildingSceneId", 9000}, {"productionId", 1}});
  Ask("FlushTimer", {{"cash", 100}});
  // One batch was made, so the second tap must not count it again: the first task ends at 1
  // although it needs 2.
  for (int tap = 0; tap < 2; ++tap) Ask("Building\\ClickBuilding");
  const JsonArray tasks = quest["exercises"].AsArray();
  CHECK(tasks[0].AsObject().GetInt("collected") == 1);
  CHECK(tasks[1].AsObject().GetInt("collected") == 0);
}

TEST_CASE_FIXTURE(BuildingSite, "crafts wait for each other") {
  Build(51);
  for (int i = 0; i < 2; ++i) Ask("Craft\\CraftItem", {{"id", 1}});
  Ask("FlushTimer", {{"type", "craft"}, {"cash", 20}});
  // Both requests go to slot 0, but one item arrives: the second craft has moved up and is still
  // running.
  for (int i = 0; i < 2; ++i) Ask("Craft\\CraftAward", {{"slotIndex", 0}});
  CHECK(HasItems(121) == 1);
  const JsonArray queue = ListOf(city->Section("craft"), "9000");
  // Hurrying the first craft has drawn the second one forward. It ends about 120 seconds from now,
  // not 240; two seconds are allowed for the clock.
  CHECK(std::abs(queue[0].AsObject().GetLong("endTime", 0) - ServerSeconds() - 120) <= 2);

  const int cash = Has("cash");
  Ask("Building\\BuyProductionSlot");
  CHECK(Has("cash") == cash - 5);
  CHECK(FindIn(city->List("entities"), "sceneId", 9000)->GetInt("productionSlotsCount") == 4);
}

TEST_CASE_FIXTURE(BuildingSite, "who hurries the last moment of a craft does not pay for the next one") {
  constexpr int duration = 120;
  Build(51);
  for (int i = 0; i < 2; ++i) Ask("Craft\\CraftItem", {{"id", 1}});
  // Refers to the entry in the queue itself, so the checks below see what the server changes in
  // it.
  const JsonObject next = ListOf(city->Section("craft"), "9000")[1].AsObject();
  const std::int64_t end = next.GetLong("endTime", 0);
  // The first craft ended at 120 and the second ends at 240, so at 121 it still has 119 seconds to
  // go.
  clock.Move(TimeSpan::Seconds(duration + 1));  // the game still shows a second
  const int cash = Has("cash");
  // This was meant for the craft that has just ended: its 1 cash is taken, but the next craft
  // keeps its end.
  Ask("FlushTimer", {{"type", "craft"}, {"cash", 1}});
  CHECK(Has("cash") == cash - 1);
  CHECK(next.GetLong("endTime", 0) == end);
  Ask("FlushTimer", {{"type", "craft"}, {"cash", 2}});
  // 1 for the first request and 2 for this one, which does end the running craft.
  CHECK(Has("cash") == cash - 3);
  CHECK(next.GetLong("endTime", 0) == ServerSeconds());
}

TEST_CASE_FIXTURE(BuildingSite, "a party pays by its guests") {
  Build(54);
  Ask("Event\\StartEvent", {{"partyId", 1}});
  const int cash = Has("cash");
  for (int i = 0; i < 2; ++i) Ask("HireBot", {{"eventId", 1}});
  // The second guest costs more than the first: 1, then 2.
  CHECK(Has("cash") == cash - 1 - 2);
  Ask("FlushTimer", {{"type", "flushEvent"}, {"eventId", 1}, {"cash", 20}});
  for (int i = 0; i < 2; ++i) Ask("Event\\FinishEvent", {{"partyId", 1}});
  CHECK(HasItems(20) == 3);
}

TEST_CASE_FIXTURE(BuildingSite, "an obstacle pays blow by blow") {
  Ask("Entity\\SaveEntity", {{"entityId", 2013}});
  const JsonObject first = Ask("Entity\\DamageEntity", {{"energyCount", 5}});
  // Each point of energy earns 10 here: 5 pay 50, and the 70 left are for the remaining 7.
  CHECK(first["awards"].AsArray()[0].AsObject().GetInt("count") == 50);
  CHECK(first["awards_left"].AsArray()[0].AsObject().GetInt("count") == 70);
  const JsonObject last = Ask("Entity\\DamageEntity", {{"energyCount", 7}});
  // The last blow pays exactly what was announced as left, and with it the obstacle leaves the
  // map.
  CHECK(last["awards"].AsArray().ToJson() == first["awards_left"].AsArray().ToJson());
  CHECK_FALSE(FindIn(city->List("entities"), "sceneId", 9000));
}

}  // namespace Vestra
