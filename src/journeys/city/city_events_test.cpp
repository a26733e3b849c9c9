#include "city/config/configs_lib/item_tables.h"
#include "city/config/quests/exercise_description.h"
#include "city/economy/client_settings.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/states/production_queue_state.h"
#include "city/hud/panels/hud_base.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/map/units/unit_behaviour_base.h"
#include "city/profile/features/leaderboards.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/hud/promotion_button.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/events/citizens/civilian_tooltips.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/exercises/economy_exercises.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/windows.h"
#include "local/city/city.h"
#include "local/shipped_table.h"
#include "local/stored_object.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int ticket = 601, paper = 603, twine = 604, pinwheel = 605, kite = 606, kiteCraft = 602,
              workshop = 601, pass = 112, bakery = 21, film = 610;

struct Helper : Mayor {
  // Whatever the server asks for, he has it, and one pass for a task that takes none of it.
  static void FillStore(const JsonObject& city) {
    Give(city, pass, 1);
    for (const auto& item : Vestra::ShippedTable<ConfigsLib::DbItems>()) {
      const bool isMade = item.Source == ItemSource::Drop || item.Source == ItemSource::Craft;
      if (isMade && item.Type == ItemType::SimpleItem && item.Id != pinwheel) Give(city, item.Id, 50);
    }
  }
  void Joins(const char* event) {
    Begins({.level = 12, .diamonds = 500, .city = FillStore, .promotions = {{event}}});
  }
  static RandomQuestChainPromotion& TheEvent() {
    return *ThePromotions().GetActivePromotion<RandomQuestChainPromotion>();
  }

  static bool IsButtonMarked() {
    const auto buttons =
        UIController::Instance->Hud()->Object().FindAllBelow<PromotionButton>(Inactive::Include);
    const auto own =
        std::ranges::find(buttons, &TheEvent(), [](const auto& one) { return one->Promotion.Get(); });
    return own != buttons.end() && (*own)->PromotionStatusHelper->mark();
  }

  static Entity& Workshop() { return *OwnCity().GetEntityByEntityId(workshop); }

  using Mayor::TapsOn;
  void TapsOn() {
    Waits(1.5f);
    TapsAtOnce(Vector2{270, 480});
  }
  void ReadsRules(int steps) {
    for (int step = 1; step <= steps; ++step) {
      Waits(0.5f);
      Looks(Format("rule {}", step));
      Taps(step < steps ? "Next" : "Let's play!");
    }
  }
  void MeetsGreta() {
    Sees("Greta");
    TapsOn();
    TapsOn();
    SeesNoWindow();
  }
  void IsLedToTheKites() {
    Taps("Let's play!");
    TapsOn();
    TapsOn();
    Waits(3);
    Taps(*CivilianTooltip::Of(TheEvent().QuestManager->GetSlot(0)));
    ReadsRules(2);
  }
  void ReadsHint() {
    Sees("Reward 3");
    Looks("hint");
    TapsAtOnce(Named("MainWindow(Clone)/Title"));
    SeesNo("Reward 3");
  }
  void Collects() {
    Sees("Stage won!");
    Waits(1.5f);
    Looks("stage won");
    Taps(Named("Foot/Take"));
    SeesNoWindow();
  }
  // Of the window with one task in each row.
  void WinsFirstStage() {
    constexpr std::array ways{"Ready/HandIn", "Open/Pass", "Open/Skip"};
    for (const char* row : {"RandomQuestObject", "RandomQuestObject (1)", "RandomQuestObject (2)"}) {
      const auto button = [row](const char* name) { return Named(Format("List/{}/Quest/{}", row, name)); };
      Taps(button(*std::ranges::find_if(ways, [&](const char* way) { return CanSee(button(way)); })));
      Waits(0.5f);
      Looks("handed in");
    }
    WaitsUntil("the stage is won", [] { return TheEvent().Status() == PromotionStatus::canTakeAward; });
  }
};

}  // namespace

TEST_CASE_FIXTURE(Helper, "events: the neighbours' gift is taken once") {
  Begins({.level = 3, .diamonds = 0, .promotions = {{"welcomeGift"}}});
  Sees("From the neighbours");
  Looks("gift");
  Taps("Collect");
  Gets(AwardType::cash, 3);
  Restarts();
  SeesNoWindow();
  CHECK(Has(AwardType::cash) == 3);
}

TEST_CASE_FIXTURE(Helper, "events: who leaves before the fair had its turn hears of it the next time") {
  Begins({.level = 7, .promotions = {{"welcomeGift", "fair"}}});
  Sees("From the neighbours");
  IsKilled();
  Taps("Collect");
  Sees("The fair is coming to town");
  TapsOn();
  TapsOn();
  Restarts();
  SeesNoWindow();
}

TEST_CASE_FIXTURE(Helper, "events: at the fair he helps three citizens, wins a stage and ends a contest") {
  Joins("fair");
  Sees("Greta");
  Waits(1);
  Looks("scene");
  TapsOn();
  Sees("Look out for us in the streets, or tap the tent. We pay in fair tickets!");
  TapsOn();
  SeesNoWindow();
  Taps("Fair");
  ReadsRules(2);
  Looks("citizens");
  Taps(Named("Progress/Gift"));
  ReadsHint();
  Taps("Hand in");
  GetsItem(ticket, 5);
  Taps(Named("Rest/Now"));
  Gets(AwardType::cash, 498);
  SeesNo("The next one comes in");
  PressesBack();
  SeesNoWindow();

  const Ref<CivilianTooltip> inStreet = CivilianTooltip::Of(TheEvent().QuestManager->GetSlot(1));
  inStreet->Civilian->SetEnabled(false);
  LookAt(inStreet->Civilian->Position());
  Taps(*inStreet);
  Sees("A request");
  Looks("in the street");
  Taps("Hand in");
  GetsItem(ticket, 10);
  Sees("The town fair");
  Waits(1);
  Taps("Hand in");
  Collects();
  CHECK(HasItem(ticket) == 0);

  Restarts(TimeSpan::Minutes(6));
  Taps("Fair");
  Sees("You have joined a contest with your neighbours!");
  Looks("invited");
  Taps(Named("ContestHint/ContestHint(Clone)/Go"));
  Sees(Named("Loaded/First"));
  Waits(1);
  Looks("contest");
  Taps(Named("Loaded/First"));
  Sees("What is in it");
  Looks("first prize");
  PressesBack();
  SeesNoWindow();
  Taps("Fair");
  const auto promised = TheEvent().GetProgressAward(*TheEvent().QuestManager->GetSlot(0).Quest);
  const int tickets = promised.front()->Count();  // more for a second task
  Taps("Hand in");
  GetsItem(ticket, tickets);

  Restarts(TimeSpan::Hours(73));
  Sees("Your prize");
  for (int tap = 0; tap < 2; ++tap) {
    Waits(2);
    Looks("prize");
    Taps(Named("Foot/Ok"));
  }
  Sees(Named("Loaded/First"));
  PressesBack();
  Taps("Fair");
  Sees("Begin again");
  Waits(0.5f);
  Looks("time is up");
  Taps("More time");
  SeesNo("Begin again");
  CHECK(HasItem(ticket) == tickets);
  Sees("You have joined a contest with your neighbours!");
  TapsAtOnce(Named("MainWindow(Clone)/Title"));
  Taps(Named("Citizen/Drop"));
  Waits(0.5f);
  Looks("drop");
  Taps("Drop it");
  Sees("The next one comes in");
}

TEST_CASE_FIXTURE(Helper, "events: a citizen asks once for the diamonds, and takes no goods of who says no") {
  constexpr int planks = 101, fair = 601;
  Begins({.level = 12,
          .diamonds = 500,
          .city = [](const JsonObject& city) { Give(city, planks, 2); },
          .promotions = {{"fair"}}});
  MeetsGreta();
  Taps("Fair");
  ReadsRules(2);
  const JsonObject kept =
      Vestra::SectionOf(servers->city->Section("promotions"), "promotion_quests")[std::to_string(fair)]
          .AsObject();
  const auto item = [](int id) {
    return JsonObject{
        {"type", "CollectItems"}, {"need", 2}, {"collected", 0}, {"parameters", JsonObject{{"item_id", id}}}};
  };
  kept["quests"].AsArray()[0].AsObject().Set("exercises", JsonArray::Of(item(planks), item(103), item(104)));
  servers->city->HasChanged();
  Restarts();

  TheClientSettings().SetSuperBucksConfirmation(true);
  Taps("Fair");
  const Named skip("Citizen/Skip");
  const int price = JsonValue(Reads(skip)).ToInt();
  Taps(skip);
  Taps("Not now");
  SeesNo("Spend diamonds?");
  Waits(1);
  CHECK((Has(AwardType::cash) == 500 && HasItem(planks) == 2));
  Taps(skip);
  Taps(Named("Price"));
  GetsItem(ticket, 5);
  SeesNo("Spend diamonds?");
  CHECK((Has(AwardType::cash) == 500 - price && HasItem(planks) == 0));
}

TEST_CASE_FIXTURE(Helper, "events: nobody is asked for diamonds once the fair's time is up") {
  Begins({.level = 12, .diamonds = 500, .promotions = {{"fair"}}});
  MeetsGreta();
  Taps("Fair");
  ReadsRules(2);
  TheClientSettings().SetSuperBucksConfirmation(true);
  const auto endsIn = [] { return TheEvent().Timer()->TimeLeft(); };
  SUBCASE("for a citizen's task") { Taps(Named("Citizen/Skip")); }
  SUBCASE("for the next citizen") {
    LetsPass(endsIn() - TimeSpan::Minutes(1));
    Taps(Named("Citizen/Drop"));
    Taps("Drop it");
    Taps(Named("Rest/Now"));
  }
  Sees("Spend diamonds?");
  LetsPass(endsIn());
  Sees("Begin again");
  SeesNo("Spend diamonds?");
  CHECK(Has(AwardType::cash) == 500);
}

TEST_CASE_FIXTURE(Helper, "events: the fair's contest ends with it, and begins again with it") {
  Begins({.level = 12,
          .city = [](const JsonObject& city) { Give(city, ticket, 15); },
          .promotions = {{"fair"}}});
  MeetsGreta();
  Restarts(TimeSpan::Hours(60));
  Taps("Fair");
  MeetsGreta();
  Taps("Fair");
  Collects();
  const auto best = [] {
    return TheProfile().LeaderboardsController->GetById(TheEvent().GroupId.value())->Scores.front().Score;
  };
  WaitsUntil("he has joined", [] { return TheEvent().GroupId.has_value(); });
  const int first = *TheEvent().GroupId;
  Restarts();
  CHECK(best() < 20);  // four quests

  constexpr auto rest = TimeSpan::Days(1) - TimeSpan::Hours(10);
  SUBCASE("he is away") { Restarts(rest); }
  SUBCASE("he merges") {
    GoesToBoard(*this);
    LetsPass(rest);
    Waits(3);
    SeesNoWindow();
    Taps("Town");
  }
  for (int tap = 0; tap < 2; ++tap) {
    Waits(2);
    Taps(Named("Foot/Ok"));
  }
  Sees(Named("Loaded/First"));
  CHECK(best() == 93);  // nobody went on after the fair
  PressesBack();
  Taps("Fair");
  Sees("Begin again");
  CHECK_FALSE(CanSee("More time"));  // he has no ticket to lose
  Waits(0.5f);
  Looks("nothing to lose");
  CHECK_FALSE(CanSee("You have joined a contest with your neighbours!"));
  Taps("Begin again");
  Sees("You have joined a contest with your neighbours!");
  Waits(0.5f);
  Looks("next contest");
  CHECK(TheEvent().GroupId != first);
  CHECK(best() < 20);
}

TEST_CASE_FIXTURE(Helper, "events: a holiday pays its skin until each building that could wear it has one") {
  static constexpr int cafe = 32;
  static int owned;
  owned = 0;
  int second = 56032;
  SUBCASE("he has none") {}
  SUBCASE("one of his two cafes has it") { owned = 1; }
  SUBCASE("both have it") { owned = 2, second = 56034; }
  Begins({.level = 12,
          .city =
              [](const JsonObject& city) {
                Add(city, cafe);
                PutEntity(city, cafe, addedId + 1, {}, true);
                const JsonObject skin{{"id", 2}, {"count", owned}, {"used", JsonArray()}, {"isNew", false}};
                if (owned > 0) city["skins"].AsArray().Add(skin);
              },
          .promotions = {{"experiment"}}});
  CHECK(TheEvent().Awards == std::vector{56031, second, 56033});
}

TEST_CASE_FIXTURE(Helper,
                  "events: the fair pays no skin twice, and says at its end that the last stage pays again") {
  Begins({.level = 12,
          .city =
              [](const JsonObject& city) {
                Give(city, ticket, 150);
                city.Set("skins", ParseJson(R"([{"id": 60, "count": 1, "used": [], "isNew": false}])"));
              },
          .promotions = {{"fair"}}});
  CHECK(TheEvent().Awards == std::vector{56011, 56014, 56013});
  Sees("Greta");
  TapsOn();
  TapsOn();
  for (int stage = 1; stage <= 3; ++stage) {
    SeesNoWindow();
    Taps("Fair");
    Collects();
  }
  Taps("Fair");
  Sees("You have won every stage!");
  Waits(0.5f);
  Looks("again");
}

TEST_CASE_FIXTURE(
    Helper, "events: for the kites he delivers an order and makes a pinwheel; its buildings go with it") {
  Joins("kites");
  Sees("The kite festival");
  Looks("rules");
  Taps("Let's play!");
  TapsOn();
  TapsOn();
  Waits(3);
  Looks("led to a citizen");
  Taps(*CivilianTooltip::Of(TheEvent().QuestManager->GetSlot(0)));
  ReadsRules(2);
  Looks("citizens");
  Taps(Named("Progress/Gift"));
  Sees("The festival leaves you");
  Waits(0.5f);
  Looks("prizes");
  TapsAtOnce(Named("MainWindow(Clone)/Title"));
  SeesNo("The festival leaves you");
  PressesBack();
  SeesNoWindow();

  Taps("Workshop");
  Taps(Named("Ingredient/Cell"));
  Waits(0.5f);
  Looks("no paper");
  Taps("Show me");
  Sees("Deliver");
  Waits(1);
  Looks("orders");
  Taps("Deliver");
  GetsItem(paper, 2);
  WaitsUntil("the string has come", [] { return HasItem(twine) >= 2; });
  Taps(Named("Order1/Open/Drop"));
  Taps("Drop it");
  Waits(0.5f);
  Looks("orders rest");
  Taps(Named("Order1/Rest/Now"));
  Sees(Named("Order1/Open"));
  PressesBack();
  Restarts();
  LookAt({146, 97});
  Waits(1);
  Looks("fairground");
  TapsOn(Workshop());
  Sees("Not right now");
  Looks("workshop");
  Taps(Named("Create"));
  GetsItem(paper, 1);
  WaitsUntil("the server has begun it",
             [] { return !Workshop().StateAs<ProductionQueueState>()->IsPreparing(); });
  Restarts(TimeSpan::Minutes(2));
  TapsOn(Workshop());
  Taps(Named("Slots/ProductionSlot(Clone)"));
  Waits(1);
  GetsItem(pinwheel, 1);
  Taps(Named("Create"));
  GetsItem(paper, 0);

  Restarts(TimeSpan::Days(3.5));
  Sees("The workshop is closing. This was still in it, and it is yours:");
  Waits(1);
  Looks("left in the workshop");
  PressesBack();
  CHECK(HasItem(pinwheel) == 2);
  CHECK_FALSE(OwnCity().GetEntityByEntityId(workshop));
  Restarts();  // and come back with its next round
  CHECK(OwnCity().GetEntityByEntityId(workshop));
}

TEST_CASE_FIXTURE(Helper, "events: who stands in the kites' workshop is told that their time is up") {
  Joins("kites");
  IsLedToTheKites();
  PressesBack();
  SeesNoWindow();
  Taps("Workshop");
  Sees(Named("Ingredient/Cell"));
  LetsPass(TimeSpan::Days(3));
  Sees("The time is up");
  Waits(0.5f);
  Looks("over");
  PressesBack();
  Restarts();  // its next round begins
}

TEST_CASE_FIXTURE(Helper,
                  "events: with the kites' second stage come more orders and a new craft; then they end") {
  Begins({.level = 12,
          .diamonds = 500,
          .city =
              [](const JsonObject& city) {
                FillStore(city);
                for (const int toy : {pinwheel, kite}) Give(city, toy, 50);
              },
          .promotions = {{"kites"}}});
  IsLedToTheKites();
  const auto& kites = static_cast<const CraftChainPromotion&>(TheEvent());
  CHECK_FALSE(kites.IsCraftUnlocked(kiteCraft));
  for (int citizen = 0; citizen < 3; ++citizen) {
    Taps("Hand in");
    Waits(1);
  }
  Collects();
  WaitsUntil("there are four orders", [&] { return kites.OrdersManager->Quests().size() == 4; });
  CHECK(kites.IsCraftUnlocked(kiteCraft));
  Taps(Named("KitesOrderboardButton(Clone)"));
  Sees("Deliver");
  Waits(1);
  Looks("second stage");
  PressesBack();
  Restarts();
  CHECK(static_cast<const CraftChainPromotion&>(TheEvent()).OrdersManager->Quests().size() == 4);

  while (TheEvent().Status() != PromotionStatus::canTakeAward) {
    LetsPass(TimeSpan::Minutes(6));
    if (!CanSee("Hand in")) Taps("Kites");
    Taps("Hand in");
    Waits(1);
  }
  Collects();
  CHECK_FALSE(OwnCity().GetEntityByEntityId(workshop));
}

TEST_CASE_FIXTURE(Helper,
                  "events: the cinema van shows one picture, and a card with the awards of each stage") {
  Joins("cinema");
  Sees("The cinema van is here!");
  Waits(1);
  Looks("scene");
  Taps("I'll help");
  ReadsRules(4);
  WinsFirstStage();
  Sees("Stage won!");
  Waits(3);
  Looks("stage won");
  Taps("Collect");
  Gets(AwardType::money, 3000);
  SeesNoWindow();
  Restarts();
  CHECK(TheEvent().Stage == 1);
  CHECK(TheEvent().GetHaveResource() == 15);
}

TEST_CASE_FIXTURE(Helper, "events: what he has baked for a citizen is not forgotten") {
  Begins({.level = 12,
          .coins = 1000,
          .city = [](const JsonObject& city) { Add(city, bakery); },
          .promotions = {{"cinema"}}});
  Sees("I'll help");
  Waits(0.5f);
  PressesBack();  // is as good as the only button
  ReadsRules(4);
  PressesBack();
  const auto order = []() -> const MakeProduction& {
    for (const auto& quest : TheEvent().QuestManager->Quests()) {
      if (const auto* task = dynamic_cast<const MakeProduction*>(quest->Exercises.front().Get()))
        return *task;
    }
    Raise("nobody asks for anything from the bakery");
  };
  constexpr std::array prices{"20", "60", "40"};
  TapsAdded();
  Taps(prices.at(order().ProductionId - 1));
  WaitsUntil("it bakes", [] { return Added().IsIn(EntityStateType::Timer); });
  Restarts(TimeSpan::Minutes(10));
  CHECK(order().Count() == 0);
  Taps("Cinema");
  Waits(1);
  PressesBack();
  SeesNoWindow();
  CHECK_FALSE(IsButtonMarked());
  TapsAdded();
  WaitsUntil("it is counted", [&] { return order().Count() == 1; });
  CHECK(IsButtonMarked());
  Restarts();
  CHECK(order().Count() == 1);
  Taps("Cinema");
  Taps("Hand in");
  GetsItem(film, 5);
  Restarts();
  CHECK(HasItem(film) == 5);
}

TEST_CASE_FIXTURE(Helper, "events: each holiday tells its story, and its scene pays the first stage") {
  const char* event = "experiment";
  SUBCASE("experiment") {}
  SUBCASE("feast") { event = "feast"; }
  SUBCASE("fir") { event = "winterFir"; }
  Joins(event);
  Waits(2);
  Looks(event);
  TapsOn();
  Waits(1.5f);
  Looks("second text");
  TapsOn();
  ReadsRules(4);
  Taps(Named("Progress/Hint"));
  ReadsHint();
  WinsFirstStage();
  Waits(2.5f);
  Looks("scene");
  if (event != std::string_view("experiment")) TapsOn();
  Collects();
  CHECK(TheEvent().Stage == 1);
  CHECK(TheEvent().GetHaveResource() == 15);
  CHECK(HasItem(pass) == 0);
}

TEST_CASE_FIXTURE(Helper, "events: a holiday pays its skin when it first comes, and coins the next time") {
  struct Holiday {
    const char* event;
    int token, skin, coins;
  };
  Holiday holiday{"feast", 608, 1, 2000};
  SUBCASE("feast") {}
  SUBCASE("fir") { holiday = {"winterFir", 609, 3, 1500}; }
  Begins({.level = 12, .coins = 0, .promotions = {{holiday.event}}});
  const auto winsTwoStages = [&] {
    TheEvent().StartIfShown();
    ClosesAllWindows(*this);
    for (const int stage : {0, 1}) {
      TheProfile().AddResources({New<ItemResource>(holiday.token, TheEvent().NeedResource->Count())});
      TheEvent().GetAward();
      WaitsUntil("the next stage begins", [&] { return TheEvent().Stage == stage + 1; });
      ClosesAllWindows(*this);
    }
  };
  const auto skins = [&] {
    const auto owned = Vestra::FindIn(servers->city->List("skins"), "id", holiday.skin);
    return owned ? owned->GetInt("count", 0) : 0;
  };
  winsTwoStages();
  WaitsUntil("the skin is his", [&] { return skins() == 1; });
  Gets(AwardType::money, 1000);

  Restarts(TimeSpan::Days(4));  // this round is over
  Restarts();
  winsTwoStages();
  Gets(AwardType::money, 2000 + holiday.coins);
  CHECK(skins() == 1);
}
