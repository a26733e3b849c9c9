// Promotions that no calendar lists, for the rules that the shipped ones do not reach.

#include "city/economy/inventory.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "journeys/player.h"
#include "local/city/city.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;
using enum PromotionStatus;

namespace {

// The JSON texts below write this id out as 101, so the two have to change together.
constexpr int kPlank = 101;

// A discount on quests that neither opens nor has a button, but for what is said here.
void List(const JsonObject& city, int id, std::string_view changes = "{}",
          std::string_view parameters = "{}") {
  // Parsed anew at each call, so what one listing changes does not reach the next.
  const JsonObject listing = JsonObject::Parse(R"({
      "type": "quest_discount", "awards": [], "triggers": [], "backlog": false, "sort": 0, "restarted": 0,
      "parameters": {"discount": 0.5, "noAutoShow": true, "noLaunchButton": true}})");
  listing.Set("id", id);
  // Changes replace whole entries at the top level, while parameters are merged in one by one
  // afterwards. A "parameters" entry among the changes would drop the discount and both switches
  // set above.
  for (const auto& [key, value] : JsonObject::Parse(changes)) listing.Set(key, value);
  for (const auto& [key, value] : JsonObject::Parse(parameters))
    listing["parameters"].AsObject().Set(key, value);
  Vestra::SectionOf(city["promotions"].AsObject(), "available").Set(std::to_string(id), listing);
}

// Looked up at each call, so that nothing from before a restart is held on to. The id must be
// listed, as the result is dereferenced unchecked.
Promotion& Listed(int id) { return *ThePromotions().GetPromotion(id); }
int Planks() { return TheInventory().GetItemCount(kPlank); }

}  // namespace

TEST_CASE_FIXTURE(Player,
                  "promotions: a faulty one is reported, and the backlog lets out the best of the rest") {
  // These errors arise while the city loads, so they have to be announced before Begins. The first
  // three belong to listings 1 to 3, and the last to the award of listing 10.
  ExpectsError("promotion type not implemented id = 1 type = Cash_sale");
  ExpectsError("This type of promotion is not working for a long time");
  ExpectsError("The promotion 3 cannot be built");
  ExpectsError("actions.xml does not have such actionId 77777777");
  Begins({.level = 30, .city = [](const JsonObject& city) {
            List(city, 1, R"({"type": "Cash_sale"})");
            List(city, 2, R"({"type": "random_quests"})");
            List(city, 3, R"({"triggers": [{"type": "LevelUp", "event": {}}]})");
            List(city, 10, R"({"backlog": true, "sort": 9, "awards": [77777777]})");  // it can never show
            List(city, 11, R"({"backlog": true, "sort": 5, "restarted": 2})");
            List(city, 12, R"({"backlog": true, "sort": 5, "restarted": 1})");
            List(city, 13, R"({"backlog": true, "sort": 6})");
            List(city, 14, R"({"backlog": true, "sort": 7})");
          }});
  // Three get out. A higher sort goes first, so 14 and 13 lead, and of the two with sort 5 the one
  // restarted less often, 12, beats 11. Number 10 has the highest sort but cannot show, and it
  // must not use up a place.
  for (const int id : {10, 11}) CHECK(Listed(id).Status() == waitToStart);
  for (const int id : {12, 13, 14}) CHECK(Listed(id).Status() == showed);
}

TEST_CASE_FIXTURE(
    Player, "promotions: stages are claimed one by one, and a repeated last one waits for tasks of its own") {
  Begins({.diamonds = 100, .city = [](const JsonObject& city) {
            List(city, 1,
                 R"({"awards": [51004, 51006], "startGifts": [{"type": "item", "itemId": 101, "count": 2}],
                              "quests_stages": [{"stage": 0, "locked_by_quests": []}, {"stage": 1, "locked_by_quests": []}]})",
                 R"({"lastStageRepeat": true, "showWindow": "immediately"})");
            List(city, 2, R"({"awards": [51007], "quests_stages": [{"stage": 0, "locked_by_quests": []}]})",
                 R"({"lastStageRepeat": true, "showWindow": "immediately"})");
          }});
  const int planks = Planks();
  const auto claims = [&] {
    // The stages list no quests, so each can be claimed as soon as it is reached.
    REQUIRE(Listed(1).Status() == canTakeAward);
    Listed(1).GetAward();
    // A second claim while the first is under way throws, which keeps one stage from being granted
    // twice.
    CHECK_THROWS_WITH(Listed(1).GetAward(), "GettingAward == true");
    WaitsUntil("it is granted", [] { return !Listed(1).GettingAward; });
    Waits(0.5f);
    // The next claim has to work from what was saved, not from what the session remembers.
    Restarts();
  };
  Listed(1).Start();
  claims();
  CHECK(Listed(1).Stage == 1);
  claims();
  CHECK(Listed(1).Status() == started);
  // After the last stage the number stays at 1 and only the repeat count grows. The status is
  // started rather than canTakeAward, since the repeated stage wants tasks first.
  CHECK((Listed(1).Stage == 1 && Listed(1).StageRepeatCount == 1));

  Listed(2).Start();
  Listed(2).GetAward();
  WaitsUntil("the only stage is granted", [] { return !Listed(2).GettingAward; });
  CHECK(Listed(2).Status() == started);
  // The two planks given at the start came once, in spite of two restarts and a repeated stage.
  CHECK(Planks() == planks + 2);
}

TEST_CASE_FIXTURE(
    Player, "promotions: one that can be prolonged waits for the choice, and another follows a failure") {
  Begins({.diamonds = 8, .city = [](const JsonObject& city) {
            List(city, 1, R"({"prolongations": {"time": 600, "cost": 5}})",
                 R"({"time_pressing": 3600, "removeItemsOnRestart": [101]})");
            List(city, 2, "{}", R"({"time_pressing": 3600})");
            List(city, 3,
                 R"({"triggers": [{"type": "FailedAfter", "event": {"promotion": 2, "deltaTime": 300}}]})");
          }});
  for (const int id : {1, 2}) Listed(id).Start();
  Waits(0.5f);
  // Two hours pass against a limit of 3600 seconds. Number 1 can be prolonged, so it stays started
  // though its time is out, while number 2 fails.
  Restarts(TimeSpan::Hours(2));
  CHECK((Listed(1).Status() == started && Listed(1).IsTimeOut()));
  CHECK(ThePromotions().IsPromotionFailed(2));
  CHECK(Listed(3).Status() == waitToStart);

  Listed(1).Prolong();
  LetsPass(TimeSpan::Seconds(1));
  // Six minutes are more than the 300 seconds that number 3 waits after the failure, and less than
  // the 600 bought for 5 of the 8 diamonds.
  Restarts(TimeSpan::Minutes(6));
  CHECK_FALSE(Listed(1).IsTimeOut());
  CHECK(TheProfile().GetCurrencyCount(AwardType::cash) == 3);
  CHECK(Listed(3).Status() == showed);

  // With these five minutes about 661 seconds have passed since the prolongation, which is past
  // its 600.
  LetsPass(TimeSpan::Minutes(5));
  CHECK(Listed(1).IsTimeOut());
  Listed(1).Restart();
  Waits(0.5f);
  // Fifty minutes fit only into the full hour, so the restart must give back 3600 seconds and not
  // 600. It also takes away the planks.
  Restarts(TimeSpan::Minutes(50));
  CHECK((!Listed(1).IsTimeOut() && Planks() == 0));
}

TEST_CASE_FIXTURE(Player, "promotions: one that was never looked at ends in time, too") {
  Begins({.city = [](const JsonObject& city) { List(city, 1, "{}", R"({"time_pressing": 3600})"); }});
  // It has been shown and never started, yet its hour runs: 61 minutes later it counts as failed.
  CHECK(Listed(1).Status() == showed);
  LetsPass(TimeSpan::Minutes(61));
  CHECK(ThePromotions().IsPromotionFailed(1));
}

TEST_CASE_FIXTURE(
    Player, "promotions: exits from the bank count by the day, and a needed trigger holds others back") {
  Begins({.coins = 10, .city = [](const JsonObject& city) {
            List(city, 1, R"({"triggers": [
                {"type": "BankExit", "event": {"count": {"from": {"value": 2, "compare": ">="}}}}]})");
            List(city, 2, R"({"triggers": [{"type": "BankExit", "event": {}}, {"type": "Unheard of"},
                {"type": "CurrencyCount", "needCondition": true, "event": {"currency": {"to": {"value": 5, "compare": "<"}}}}]})");
          }});
  BankWindow::bankClose()(false);
  // An exit with true does not count. If it did, the first day would already have reached the two
  // that number 1 wants.
  BankWindow::bankClose()(true);
  Waits(0.5f);
  Restarts(TimeSpan::Days(1));
  BankWindow::bankClose()(false);
  // The new day starts from zero, so this is its first exit. A restart on the same day keeps the
  // count, and the next exit makes two.
  CHECK(Listed(1).Status() == waitToStart);
  Waits(0.5f);
  Restarts();
  BankWindow::bankClose()(false);
  CHECK(Listed(1).Status() == showed);
  // Its BankExit has happened and its unknown trigger does no harm, but the needed one wants less
  // than 5 and he began with 10 coins.
  CHECK(Listed(2).Status() == waitToStart);
}
