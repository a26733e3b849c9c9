#include "city/profile/profile_controller.h"
#include "city/quests/regular/regular_quest_manager.h"
#include "journeys/player.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

std::vector<Ptr<RegularRNDQuest>> CitizensQuests(bool timed) {
  std::vector<Ptr<RegularRNDQuest>> found;
  for (const auto& [id, quest] : TheRegularQuests().ActiveQuests) {
    if (auto& regular = dynamic_cast<RegularRNDQuest&>(*quest); regular.IsTimed() == timed)
      found.push_back(regular);
  }
  return found;
}

}  // namespace

TEST_CASE_FIXTURE(Player,
                  "small quests: the timed one runs out, the next waits its turn, and three come a day") {
  clock.TravelTo("Pacific/Noumea");  // where it is eleven when a day begins in UTC
  clock.Set(DateTime(2027, 3, 10, 10, 0));
  Begins({.level = 3, .diamonds = 10, .city = [](const JsonObject& city) {
            city["testGroups"].AsArray().Add(static_cast<int>(TestGroup::RegularRndQuestsOn));
            for (const char* item : {"151", "152"}) city["inventory"].AsObject().Set(item, 50);
          }});
  Waits(1);
  REQUIRE(CitizensQuests(true).size() == 1);
  REQUIRE(CitizensQuests(false).size() == 2);
  CHECK(CitizensQuests(false)[0]->Row().Personage != CitizensQuests(false)[1]->Row().Personage);
  Taps(Named("QuestButton"));
  Sees("Quick, before the fish wake");
  Waits(1);
  Looks("list");
  PressesBack();

  LetsPass(TimeSpan::Minutes(61));
  CHECK(CitizensQuests(true).empty());
  Restarts(TimeSpan::Minutes(20));
  Waits(1);
  CHECK(CitizensQuests(true).empty());
  CHECK(CitizensQuests(false).size() == 2);
  LetsPass(TimeSpan::Minutes(10));
  REQUIRE(CitizensQuests(true).size() == 1);

  Taps(Named("QuestButton"));
  Taps(Named("Marks/More"));
  Sees("+2");
  Waits(1);
  Looks("timed");
  Taps(Named("Timed/Rows/A/Buttons/Use"));
  Sees("Just in time!");
  Waits(1.5f);
  Looks("complete");
  Taps("Collect");
  LetsPass(TimeSpan::Minutes(31));
  REQUIRE(CitizensQuests(true).size() == 1);
  CHECK(CitizensQuests(true)[0]->Row().MessageId == 1);
  LetsPass(TimeSpan::Minutes(61));
  LetsPass(TimeSpan::Minutes(31));
  CHECK(CitizensQuests(true).empty());
  Restarts(TimeSpan::Days(1));
  Waits(1);
  CHECK(CitizensQuests(true).size() == 1);
  CHECK(TheProfile().GetCurrencyCount(AwardType::cash) == 12);
}

TEST_CASE_FIXTURE(Player,
                  "small quests: what they ask for can be had, and a sale takes the price that it shows") {
  Begins({.level = 8,
          .coins = 100,
          .diamonds = 500,
          .city =
              [](const JsonObject& city) {
                city["testGroups"].AsArray().Add(static_cast<int>(TestGroup::RegularRndQuestsOn));
                city.Set("regularQuests", JsonObject::Parse(R"({"lastId": 2, "quests": [
                {"id": 1, "unique_id": 1, "character": "baker", "phrases_id": 0, "awards": [],
                 "state": {"name": "Created", "time": 0},
                 "exercises": [{"type": "HaveMoney", "need": 52000, "collected": 0, "parameters": {}}]},
                {"id": 1, "unique_id": 2, "character": "doctor", "phrases_id": 0, "awards": [],
                 "state": {"name": "Created", "time": 0},
                 "exercises": [{"type": "CollectItems", "need": 6, "collected": 0, "parameters": {"item_id": 104}},
                               {"type": "CollectItems", "need": 3, "collected": 0, "parameters": {"item_id": 103}}]}
                ]})"));
              },
          .promotions = {{"questSale"}}});
  CHECK(TheRegularQuests().FindActiveQuest(-1)->Exercises.at(0)->Need() == 4000);

  Quest& items = *TheRegularQuests().FindActiveQuest(-2);
  const int price = items.SkipQuestArgs().SkipTotalCost;
  REQUIRE(price < *items.Exercises.at(0)->SkipCost() + *items.Exercises.at(1)->SkipCost());
  items.Skip();
  CHECK(TheProfile().GetCurrencyCount(AwardType::cash) == 500 - price);
  Waits(1);
  IsKilled();
  CHECK(TheProfile().GetCurrencyCount(AwardType::cash) == 500 - price);
}
