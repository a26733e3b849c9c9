/*
 * Puts questions to the city's server by method name and compares the JSON answers, and the state
 * they leave behind, with exact expected values. The cases built on Answering get a fixture of
 * their own, and then read the player, lists and sections of its city directly. Within a case the
 * questions build on each other, so the sums of money and diamonds hold only in the order written.
 * One case needs no city and compares a table of the server with a layout file of the game's
 * content.
 */
#include <ranges>

#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city_answers/promotions/listed_promotion.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

// The destructor body runs while city still exists, so the state that a case ends with is saved as
// well.
struct Answering : World {
  ~Answering() { city->Save(); }
  // The method is written into the parsed question, so data has to be a JSON object. The answer
  // comes back as text, so key order and number format count in a comparison.
  std::string Ask(std::string_view method, std::string_view data = "{}") {
    const JsonObject question = JsonObject::Parse(data);
    question.Set("method", method);
    return AnswerInCity(*city, question).ToJson();
  }
  std::string Stored(std::string_view section) { return city->Section(section).ToJson(); }

  const Ptr<LocalCity> city = New<LocalCity>(InFolder(Folders().data, "city.json"));
};

}  // namespace

TEST_CASE_FIXTURE(Answering,
                  "the server keeps the tasks of a quest in their order, also when it has failed") {
  Ask("Quest\\GiveQuest", R"({"quest_id":405,"in_progress":true})");
  CHECK(Stored("quests").contains(Format(R"("expires":{})", ServerSeconds() + 1800)));
  // Exercise 1 is changed before exercise 0, so that the stored list shows them ordered by id and
  // not by question.
  Ask("Quest\\SkipExercise", R"({"quest_id":405,"exercise_id":1,"skip_cash":3})");
  Ask("Quest\\UnitCostExercise", R"({"quest_id":405,"exercise_id":0,"unit_cost":2})");
  Ask("Quest\\CollectExercise", R"({"quest_id":405,"exercise_id":0,"collect":1,"total":2})");
  Ask("Quest\\FailQuest", R"({"quest_id":405})");
  // What is stored as collected is the total of 2, not the 1 from collect; the skipped exercise
  // has state 2.
  CHECK(Stored("quests") == R"({"complete":[],"active":[],"failed":[{"id":405,"exercises":[)"
                            R"({"state":1,"collected":2,"unit_cost":2.0},{"state":2,"collected":0}]}]})");

  Ask("Quest\\GiveQuest", R"({"quest_id":405,"in_progress":false})");
  Ask("Quest\\CompleteQuest", R"({"quest_id":405,"skip":7})");
  CHECK(Stored("quests") == R"({"complete":[405],"active":[],"failed":[]})");
  CHECK_THROWS_WITH(Ask("Quest\\CompleteQuest", R"({"quest_id":405})"),
                    "Quest 405 has been completed before");
  // From 50, less 3 for the skipped exercise and 7 for the skip at completion, plus 2 gained,
  // makes 42. The refused second completion changes nothing.
  CHECK(city->Player().GetInt("cash") == 50 - 3 - 7 + 2);
}

TEST_CASE_FIXTURE(Answering, "what the game names is paid by the tables: tasks that are skipped, and films") {
  const auto diamonds = [this] { return city->Player().GetInt("cash"); };
  Ask("Quest\\GiveQuest", R"({"quest_id":405,"in_progress":true})");
  // The question names a price of 0, yet 2 diamonds are taken and one error is left behind: the
  // named price does not decide.
  Ask("Quest\\SkipExercise", R"({"quest_id":405,"exercise_id":0,"skip_cash":0})");
  CHECK(diamonds() == 50 - 2);
  CHECK(TakeErrors().size() == 1);
  CHECK_THROWS(
      Ask("Quest\\SkipExercise", R"({"quest_id":405,"exercise_id":1,"skip_cash":0,"skip_booster_id":9})"));

  Ask("Quest\\GiveQuest", R"({"quest_id":405,"in_progress":true})");
  // The refused question before has cost nothing, so 6 and 2 for the two exercises lead from 48 to
  // 40.
  Ask("Quest\\SkipQuest", R"({"quest_id":405,"exercise_ids":[0,1],"skip_cash":[6,2]})");
  CHECK(diamonds() == 48 - 8);

  const auto claims = [this](const char* film, int count) {
    Ask("GetAdAward",
        Format(R"({{"type":"ad_bank_cash","transaction_id":"{}","awards":[{{"type":"cash","count":{}}}]}})",
               film, count));
  };
  // Film 7 has to be shown before it can be claimed. A claim for 4 is too high, and film 6 was not
  // shown; neither failure uses up film 7, so its claim for 3 still succeeds, but only once.
  Ask("ShowAd", R"({"placement":8,"transaction_id":"7"})");
  CHECK_THROWS(claims("7", 4));
  CHECK_THROWS(claims("6", 3));
  claims("7", 3);
  CHECK_THROWS(claims("7", 3));
  CHECK(diamonds() == 40 + 3);
}

TEST_CASE("the server pays for a film what its tile in the bank promises") {
  const std::string bank = ReadFile("content/templates/Prefabs/UI/Windows/BankWindow/GroupAdItem.json");
  for (const auto& [_, child] : JsonObject::Parse(bank)["/Films"].AsObject()) {
    const auto tile = child.AsObject().GetObject("BankAdItem");
    if (!tile) continue;
    const std::string type = tile->GetText("type");
    const JsonObject paid = ServerContent("film_awards.json")["ad_bank_" + type].AsObject();
    // The tile's maxNum is one more than the most that is paid: a maxNum of 4 calls for a most of
    // 3.
    CHECK(paid == JsonObject{{"type", type},
                             {"least", tile->GetNonNullInt("minNum")},
                             {"most", tile->GetNonNullInt("maxNum") - 1}});
  }
}

TEST_CASE_FIXTURE(Answering, "quests pay what the tables say") {
  // Quest 101 is completed without being given first. The awards in the answer have already been
  // credited when it arrives.
  CHECK(Ask("Quest\\CompleteQuest", R"({"quest_id":101})") ==
        R"({"awards":[{"type":"money","count":150},{"type":"experience","count":5}]})");
  CHECK(city->Player().GetInt("money") == 2000 + 150);
}

TEST_CASE_FIXTURE(Answering, "awards are given once, and stay") {
  city->Profile().Set("news", ParseJson(R"({"items":[{"id":3,"awards":[{"type":"cash","count":5}]}]})"));
  CHECK(Ask("News\\GetAward", R"({"article_id":3})") == R"({"awards":[{"type":"cash","count":5}]})");
  CHECK(Ask("News\\GetAward", R"({"article_id":3})") == R"({"awards":[]})");
  CHECK(city->Player().GetInt("cash") == 55);

  // A single possible award with a range from 4 to 4 leaves nothing to chance, so the answer can
  // be compared exactly. Using up the only free chest removes its entry, hence the empty
  // freeChests below.
  city->Profile().Set("chests", ParseJson(R"({"freeChests":{"2":1},"settings":[
      {"id":2,"availableAwards":[{"type":"item","itemId":9,"count":{"from":4,"to":4}}]}]})"));
  CHECK(Ask("Chests\\BuyChest", R"({"chest_id":2})") ==
        R"({"awards":[{"type":"item","itemId":9,"count":4}]})");
  CHECK(city->Section("inventory").GetInt("9") == 4);
  CHECK(SectionOf(city->Section("chests"), "freeChests").IsEmpty());

  const JsonObject spin = JsonObject::Parse(Ask("LuckyWheel\\SpinWheel"));
  CHECK(spin["awards"].AsArray().Size() == 1);
  CHECK(spin.GetInt("sector_id").has_value());
  // The first question takes the energy and moves the next one a day ahead; the second gets no
  // awards but still the time.
  CHECK(Ask("Expedition\\GetDailyEnergy").contains("expedition_energy"));
  CHECK(Ask("Expedition\\GetDailyEnergy").starts_with(R"({"awards":[],"next_free_energy_time":)"));
}

TEST_CASE_FIXTURE(Answering, "an item that is a thing for the map stands there once it is used") {
  // One of the two is used with a place and one without. GetInt gives an empty optional for a
  // missing key, so the count must stay stored as 0.
  city->Add("item", 2, 30);
  Ask("UseItem", R"({"itemId":30,"sceneId":77,"entityId":5,"x":1,"y":2,"location":"def","dir":"se"})");
  Ask("UseItem", R"({"itemId":30})");
  CHECK(city->Section("inventory").GetInt("30") == 0);
  CHECK(FindIn(city->List("entities"), "sceneId", 77)->GetInt("entityId") == 5);
}

TEST_CASE_FIXTURE(Answering, "the sands grow over again once all has been dug up, around what stands there") {
  constexpr int fern = 2011, boulder = 2012, palm = 2013, idol = 2014, road = 1001;
  const auto sceneIdsOf = [this](std::initializer_list<int> kinds) {
    std::vector<int> sceneIds;
    for (const JsonValue& value : city->List("entities")) {
      const JsonObject entity = value.AsObject();
      if (entity.GetText("location") == "sands" && Contains(kinds, entity.GetInt("entityId", 0)))
        sceneIds.push_back(entity.GetNonNullInt("sceneId"));
    }
    return sceneIds;
  };
  const auto arrives = [this] { Ask("OpenLocation", R"({"location":"sands"})"); };
  const auto digsUp = [this](int sceneId) {
    Ask("Entity\\SellEntity", Format(R"({{"sceneId":{}}})", sceneId));
  };
  arrives();
  const std::vector<int> plants = sceneIdsOf({fern, boulder, palm});
  // REQUIRE ends the case if it fails, since plants.front() below needs at least one plant.
  REQUIRE(plants.size() == 49);
  // Digs up 48 of the 49. The one left standing keeps the others from growing again on the next
  // arrival.
  for (const int sceneId : plants | std::views::drop(1)) digsUp(sceneId);
  digsUp(sceneIdsOf({idol}).front());
  arrives();
  CHECK(sceneIdsOf({fern, boulder, palm}) == std::vector{plants.front()});

  digsUp(plants.front());
  // The road takes up the cell at 16, 16, so one of the 49 plants finds its place occupied and
  // only 48 come back.
  Ask("Entity\\SaveEntity",
      R"({"sceneId":7,"entityId":1001,"x":16,"y":16,"dir":"se","location":"sands","stored":false})");
  arrives();
  const std::vector<int> grown = sceneIdsOf({fern, boulder, palm});
  CHECK(grown.size() == 48);
  CHECK(sceneIdsOf({idol}).size() == 1);
  CHECK(sceneIdsOf({road}) == std::vector{7});
  arrives();
  CHECK(sceneIdsOf({fern, boulder, palm}) == grown);
}

TEST_CASE_FIXTURE(Answering, "what he is given is his beyond the limit, but the levels of a pass end") {
  constexpr int drink = 111, level = 16811;
  // The two awards of the drink add up to 98 + 5 = 103 without a cap, while 25 levels end at 20.
  city->Give(
      JsonArray::Parse(R"([{"type":"item","itemId":111,"count":98}, {"type":"item","itemId":111,"count":5},
      {"type":"item","itemId":16811,"count":25}])"));
  CHECK(city->Section("inventory").GetInt(std::to_string(drink)) == 103);
  CHECK(city->Section("inventory").GetInt(std::to_string(level)) == 20);
}

TEST_CASE_FIXTURE(Answering, "a magnet that finds nothing to collect stays with the player") {
  city->Profile().Set("entities", JsonArray());
  city->Add("item", 1, 100031);
  CHECK(Ask("UseItem", R"({"itemId":100031})") == R"({"result":[],"isKept":true})");
  CHECK(city->Section("inventory").GetInt("100031") == 1);
}

TEST_CASE_FIXTURE(Answering, "who has never chosen is asked before diamonds are spent") {
  // This is a handle on the section, not a copy: it shows what the steps and SaveSettings write
  // later.
  const JsonObject settings = city->Section("settings");
  const auto begins = [](LocalCity& town) {
    for (const auto& [_, step] : SessionSteps::Entries()) step(town);
  };
  settings.Set("payConfirm", 0);
  begins(*city);
  CHECK(settings.GetInt("payConfirm") == 1);
  Ask("SaveSettings", R"({"sound":true,"music":false,"quality":2,"payConfirm":true})");
  // He has now turned payConfirm off himself, so the next start must leave it at 0, while the 0
  // set by hand above became 1.
  Ask("SaveSettings", R"({"sound":true,"music":false,"quality":2,"payConfirm":false})");
  begins(*city);
  CHECK(settings.GetInt("payConfirm") == 0);
}

TEST_CASE_FIXTURE(Answering, "buildings, skins, stickers and promotions keep their state") {
  city->Profile().Set("notReadyBuildings", JsonObject());
  Ask("Building\\BuildBuilding", R"({"sceneId":40})");
  CHECK(Stored("notReadyBuildings") == R"({"40":{"sceneId":40,"currentBuildStep":1}})");
  CHECK(Ask("Building\\FinishBuilding", R"({"sceneId":40})").contains("experience"));
  CHECK(Stored("notReadyBuildings") == "{}");
  CHECK(city->Section("readyBuildings").Contains("40"));

  city->Profile().Set("skins", ParseJson(R"([{"id":1,"count":1,"used":[40]},{"id":2,"count":1,"used":[]}])"));
  Ask("Skins\\ChangeForSceneObject", R"({"scene_id":40,"skin_id":2})");
  CHECK(city->List("skins").ToJson() == R"([{"id":1,"count":1,"used":[]},{"id":2,"count":1,"used":[40]}])");

  Ask("Stickerbook\\AchieveSticker", R"({"stickerId":5})");
  Ask("Stickerbook\\SeeSticker", R"({"stickerIds":[5]})");
  CHECK(ListOf(city->Section("stickerbook"), "unseen_stickers").IsEmpty());
  CHECK(ListOf(city->Section("stickerbook"), "unpasted_stickers").ToJson() == "[5]");

  Ask("Promotion\\SetPromotionVar", R"({"promotion_id":4,"name":"endTime","value":9})");
  CHECK(Ask("Promotion\\GetPromotionVar", R"({"promotion_id":4,"name":"endTime"})") == R"({"var":9})");
  Ask("Promotion\\PromotionState", R"({"promotion_id":4,"state":"started"})");
  Ask("Promotion\\PromotionState", R"({"promotion_id":4,"state":"finished"})");
  const JsonObject states = SectionOf(city->Section("promotions"), "states");
  // The inner parentheses make a single bool of it, as CHECK cannot take apart an expression with
  // &&.
  CHECK((SectionOf(states, "started").IsEmpty() && SectionOf(states, "finished").Contains("4")));
}

TEST_CASE_FIXTURE(Answering, "gifts for spending count what he pays while their clock runs") {
  const std::int64_t now = ServerSeconds();
  const auto pays = [&](const char* id, std::int64_t when, int dollars) {
    city->Section("transactions").Set(id, JsonObject{{"time", when}, {"dollars", dollars}});
  };
  pays("before", now - 500, 1);
  pays("not looked at yet", now - 200, 2);
  pays("after his first look", now, 4);
  const auto sumSince = [&](std::int64_t firstLook) {
    return Ask("Promotion\\GetPaymentSumByTime", Format(R"({{"time":{}}})", firstLook));
  };
  CHECK(sumSince(now - 100) == R"({"count":4})");
  // The gifts began before the first look, so the payment at now - 200 counts as well: 2 + 4 = 6.
  // The one at now - 500 is still too early.
  const JsonObject gifts{{"type", "total_pay_gift"}, {"from", now - 300}, {"until", now + 300}};
  ListedPromotion(*city, 108).List(gifts);
  CHECK(sumSince(now - 100) == R"({"count":6})");
  // The listed promotion shares this object, so the change ends its gifts. The first look decides
  // again, and the sum falls back to 4.
  gifts.Set("until", now - 150);  // the next gifts have a clock of their own
  CHECK(sumSince(now - 100) == R"({"count":4})");
}

}  // namespace Vestra
