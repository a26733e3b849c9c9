#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "city/windows/paging/page_turner.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/translated.h"
#include "journeys/player.h"
#include "local/stored_object.h"
#include "ui/screens/screen_controller.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int timed = 405, treeHouse = 410, plank = 101;

struct Reader : Player {
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }

  static void HasDone(const JsonObject& city, std::initializer_list<int> quests) {
    const JsonArray complete = city["quests"].AsObject()["complete"].AsArray();
    for (const int id : quests) complete.Add(id);
  }
  void OpensQuests() {
    Taps(Named("QuestButton"));
    Waits(1);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Reader,
                  "quests window: what is asked for is handed in, and the closing of the thanks pays") {
  Begins({.level = 4, .coins = 400, .city = [](const JsonObject& city) {
            HasDone(city,
                    {201, 101, 102, 118, 103, 104, 105, 119, 106, 107, 120, 108, 121, 126, 109, 110, 122});
            HasDone(city, {1001, 1002, 401, 402, 403, 404, 405, 406, 407, 408, 409, 451});
            Vestra::SectionOf(city, "inventory").Set(std::to_string(plank), 7);
          }});
  OpensQuests();
  Sees("A tree house");
  Looks("hand in");
  Taps(Named("Buttons/Use"));
  Waits(0.5f);
  Taps(Named("Buttons/Use"));
  Sees(Named("Buttons/Collect"));
  CHECK(TheInventory().GetItemCount(plank) == 1);
  CHECK(Has(AwardType::money) == 100);
  CHECK(TheInventory().GetItemCount(111) == 0);
  Taps(Named("Buttons/Collect"));
  WaitsUntil("the prize has come", [] { return TheInventory().GetItemCount(111) == 1; });
  Waits(2);
  Restarts();
  CHECK(TheQuests().IsQuestFinished(treeHouse));
}

TEST_CASE_FIXTURE(Reader, "quests window: between two chapters it says at which level the story goes on") {
  Begins({.level = 10, .city = [](const JsonObject& city) {
            HasDone(city, {201, 1001, 1002});
            for (int id = 101; id <= 126; ++id) HasDone(city, {id});
          }});
  OpensQuests();
  Sees("The next chapter of the story begins at level 11.");
  Looks("between chapters");
}

TEST_CASE_FIXTURE(Reader,
                  "quests window: a timed quest stands first, runs out, and is begun again or bought back") {
  Begins({.diamonds = 20, .city = [](const JsonObject& city) {
            HasDone(city, {201, 101, 102, 1001, 118, 103, 1002, 104, 105, 119, 402, 403, 404, 406});
          }});
  OpensQuests();
  CHECK(Reads(Named("Overview/List")).starts_with(TheGlobalQuests().GetQuestName(timed)));
  Looks("timed");
  Taps(Named("Marks/More"));
  LetsPass(TimeSpan::Minutes(31));
  Sees(Named("Failed/Again"));
  Looks("failed");
  Taps(Named("Failed/Again"));
  WaitsUntil("it runs again", [] { return TheQuests().IsQuestActive(timed); });

  LetsPass(TimeSpan::Minutes(31));
  Taps(Named("Failed/Buy"));
  Taps(Named("Buttons/Collect"));
  WaitsUntil("ten are paid and two won", [] { return Has(AwardType::cash) == 12; });
  Waits(2);
  Restarts();
  CHECK(TheQuests().IsQuestFinished(timed));
}

TEST_CASE_FIXTURE(Reader, "quests window: the strip turns to the quests that have no room in it") {
  constexpr float stripHeight = 725;
  Begins({.level = 12, .city = [](const JsonObject& city) {
            HasDone(city, {201, 101, 102, 118, 103, 104, 105, 119, 106, 107, 120, 108, 121, 126,
                           109, 110, 122, 111, 112, 113, 123, 114, 115, 124, 116, 125, 117});
          }});
  OpensQuests();
  Taps(Named("Marks/More"));
  Waits(1);
  const PageTurner& strip = *TheWindows().CurrentWindow()->Object().FindBelow<PageTurner>();
  const int chosen = strip.CurrentPage();
  REQUIRE(chosen > 4);
  Looks("chosen");
  Drags(AsRead({200, stripHeight}), AsRead({480, stripHeight}));
  Waits(3);
  CHECK(strip.CurrentPage() < chosen - 3);
  Looks("turned");
}

TEST_CASE_FIXTURE(Reader,
                  "quests window: its link pays for the first visit, and a merge item leads to the board") {
  const GivenContent links("local/links.json", R"({"default": {
      "icon": "https://promo.localhost/bakery.png", "url": "https://town.example", "name": "#CONSENT_TERMS"}})");
  Begins({.diamonds = 0, .city = [](const JsonObject& city) {
            HasDone(city, {201, 101, 102, 118, 103, 401, 402, 403, 406});
          }});
  OpensQuests();
  Looks("link");
  Taps("Terms of use");
  Taps(Named("Foot/Ok"));
  WaitsUntil("he is thanked", [] { return Has(AwardType::cash) == 10; });
  SeesNo(Named("Link/Reward"));
  Taps("Terms of use");
  Waits(1);
  CHECK(Has(AwardType::cash) == 10);

  Taps(Named("Items/A"));
  WaitsUntil("he is at the board", [] {
    return Vestra::ScreenController::Instance->ScreenState().Get() == Vestra::ScreenState::MissionGame;
  });
  CHECK_FALSE(TheWindows().IsAnyWindowOpen());
  Waits(2);
  Looks("item");
}
