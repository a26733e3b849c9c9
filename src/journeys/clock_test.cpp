// What the player's device does to its clock.

#include "app/main_controller.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/states/timer_states.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "journeys/kit/windows.h"
#include "merge/board/calculators.h"
#include "merge/economy/energy_buff_local.h"
#include "merge/economy/energy_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/shop/shop_local.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

constexpr Vestra::Vector2i kPlot{126, 112};  // of the first cottage

struct Fumbler : Mayor {
  static bool HasTown() {
    const auto main = Vestra::MainController::Instance;
    return main && main->IsGameLoaded && StandingOn(kPlot);
  }
  static BuildingEntity& Cottage() { return *StandingOn(kPlot)->As<BuildingEntity>(); }
  void CollectsRent() {
    REQUIRE(Cottage().IsIn(EntityStateType::Loot));
    const int coins = Has(AwardType::money);
    LookAt(kPlot);
    Waits(0.5f);
    Taps(Footprint(Cottage()));
    WaitsUntil("the rent has arrived", [&] { return Has(AwardType::money) > coins; }, 30);
  }
};

// Somebody with much to wait for.
struct Globetrotter : Fumbler {
  using Ends = std::vector<std::pair<std::string_view, DateTime>>;
  static constexpr int joinery = 51;

  void BeginsMuch() {
    ClosesAllWindows(*this);
    Cottage().Loot();
    Added().As<CraftEntity>()->LootProductionSlot(0);
    LookAt(addedCell);
    TapsAdded();
    Taps("Make");
    ClosesAllWindows(*this);

    Vestra::UserData& save = Vestra::TheSave();
    const DateTime now = DateTime::Now();
    save.AddEnergy(5 - save.GetEnergy());
    Vestra::EnergyController::Instance->Addhuoli_wuqiongTime(60);
    save.ProductBuff->ProductBuffStart.Set(now);
    save.ProductBuff->ProductBuffEnd.Set(now + TimeSpan::Hours(1));
    save.Shop->SetAdvancedExpiredDate("StarterPack_0", now + TimeSpan::Hours(2), 0);
    save.EventDataLocal->EndTime.Set(now + TimeSpan::Hours(3));
    save.SeasonPass->EndTime.Set(now + TimeSpan::Hours(4));
    bubble_ = now;
    Waits(2);
  }
  // Of each thing that runs, as the game reckons it.
  Ends TakeEnds() const {
    const auto work = [](const Entity& building) { return building.StateAs<TimerState>()->TimeLeft(); };
    const auto& energy = *TheProfile().Energy;
    const Vestra::UserData& save = Vestra::TheSave();
    const auto after = [](TimeSpan left) { return DateTime::UtcNow() + left; };
    Ends ends{{"rent", after(work(Cottage()))},
              {"craft", after(work(Added()))},
              {"recovery", after(energy.Timer->TimeLeft() +
                                 TimeSpan::Minutes(2 * (energy.MaxEnergy() - energy.Value() - 1)))},
              {"endless energy", after(Vestra::EnergyController::Instance->GetLefthuoli_wuqiongTime())},
              {"booster", save.ProductBuff->ProductBuffEnd.Get()},
              {"garden's offer", save.Shop->GetAdvancedExpiredDate("StarterPack_0")},
              {"story event", save.EventDataLocal->EndTime.Get()},
              {"season", save.SeasonPass->EndTime.Get()},
              {"bubble", after(Vestra::BubbleCalculator::BubbleLeftTime(bubble_))}};
    for (const auto& promotion : PromotionsController::List(ThePromotions().Promotions())) {
      const auto timer = promotion->Timer();
      if (timer && timer->IsActive()) ends.emplace_back("town's offer", after(timer->TimeLeft()));
    }
    return ends;
  }

 private:
  DateTime bubble_;
};

}  // namespace

TEST_CASE_FIXTURE(Fumbler, "clock: it was two years ahead once, and the town goes on") {
  Begins({.getsDailyBonus = true});
  CollectsRent();
  Waits(2);
  Restarts(TimeSpan::Days(700));
  ClosesAllWindows(*this);
  CollectsRent();
  Vestra::EnergyController::Instance->Addhuoli_wuqiongTime(60);
  Waits(2);
  Restarts(TimeSpan::Days(-700));
  CHECK(Vestra::EnergyController::Instance->EnergyInfinite.Get());
  ClosesAllWindows(*this);
  Waits(2);
  Restarts(TimeSpan::Hours(26));
  CHECK_FALSE(Vestra::EnergyController::Instance->EnergyInfinite.Get());
  Sees("Daily bonus");
  ClosesAllWindows(*this);
  CollectsRent();
}

TEST_CASE_FIXTURE(Fumbler, "clock: who comes each evening gets each day's bonus, far to the west, too") {
  clock.TravelTo("America/New_York");
  clock.Set(DateTime(2027, 11, 4, 12, 0));  // summer time ends on the 7th
  Begins({.getsDailyBonus = true});
  constexpr int afternoon = 17;
  Restarts(TimeSpan::Hours(24 + afternoon - DateTime::Now().Hour()));
  for (const int day : {1, 2, 3, 4}) {
    Sees("Daily bonus");
    CHECK(TheProfile().DailyRoll->DaySessionStarted == day);
    CHECK(TheProfile().DailyRoll->EndRollDateTime.Date() == DateTime(2027, 11, 9));  // he is reminded then
    Taps("Collect");
    Waits(3);
    constexpr int later = 5;  // the world's day ends in between
    Restarts(TimeSpan::Hours(day % 2 == 1 ? 24 + later : 24 - later));
  }
}

TEST_CASE_FIXTURE(Fumbler, "clock: a bonus that he takes after a flight is that of its day") {
  clock.TravelTo("Europe/Paris");
  clock.Set(DateTime(2027, 3, 9, 12, 0));
  Begins({.getsDailyBonus = true});
  Restarts(TimeSpan::Days(1));
  Sees("Daily bonus");
  clock.TravelTo("Europe/London");
  Waits(1);
  Taps("Collect");
  Waits(3);
  Restarts();
  CHECK_FALSE(TheProfile().DailyRoll);
  Restarts(TimeSpan::Days(1));
  REQUIRE(TheProfile().DailyRoll);
  CHECK(TheProfile().DailyRoll->DaySessionStarted == 2);
}

TEST_CASE_FIXTURE(Fumbler, "clock: friends can be helped again from his own midnight on") {
  clock.TravelTo("Pacific/Auckland");
  Begins();
  constexpr int rosa = 1001;
  const auto helpsLeft = [] { return TheSocial().GetFriendById(rosa)->HelpEnergyLeft; };
  Restarts(TimeSpan::Hours(24 + 9 - DateTime::Now().Hour()));
  FriendProfileController& visit = *FriendProfileController::Instance;
  visit.LoadFriendCity(TheSocial().GetFriendById(rosa));
  WaitsUntil("he is there", [&] { return !visit.IsLoading() && visit.Friend; }, 60);
  for (const auto& entity : visit.EntityController->EntitiesOnCurLoc()) {
    if (auto* building = entity->As<BuildingEntity>()) visit.TryToHelp(*building);
  }
  Waits(3);
  REQUIRE(helpsLeft() == 0);
  Restarts(TimeSpan::Hours(8));  // the world's day ends in between
  CHECK(helpsLeft() == 0);
  Restarts(TimeSpan::Hours(8));
  CHECK(helpsLeft() == 5);
}

TEST_CASE_FIXTURE(Fumbler, "clock: it is put right in the midst of play, and no merge is undone") {
  using enum Vestra::ItemType;
  constexpr auto tool = huayuan_gongju_01;
  Begins(
      {.ordersUpTo = 1130, .save = [](Vestra::UserData& save) { LayOut(save, {tool, tool, tool, tool}); }});
  GoesToBoard(*this);
  Drags(At({0, 0}), At({1, 0}));
  Waits(5);
  LetsPass(TimeSpan::Hours(-2));
  Drags(At({2, 0}), At({3, 0}));
  Waits(5);
  Minimises(TimeSpan::Hours(3));
  Waits(12);
  ClosesAllWindows(*this);
  GoesToBoard(*this);
  CHECK(TypeAt({1, 0}) == huayuan_gongju_02);
  CHECK(TypeAt({3, 0}) == huayuan_gongju_02);
}

TEST_CASE_FIXTURE(Fumbler, "clock: it is put back, and a magic clock on the board runs no longer for that") {
  constexpr auto magicClock = Vestra::ItemType::mofa_dingshiqi_01;  // runs for two minutes
  Begins({.ordersUpTo = 1130, .save = [](Vestra::UserData& save) { LayOut(save, {magicClock}); }});
  GoesToBoard(*this);
  TapsTwice(At({0, 0}));
  LetsPass(TimeSpan::Hours(-1));
  CHECK(TypeAt({0, 0}) == magicClock);
  LetsPass(TimeSpan::Minutes(2));
  Waits(1);
  CHECK(TypeAt({0, 0}) != magicClock);
}

TEST_CASE_FIXTURE(Fumbler, "clock: it is put to another time in the midst of play, and work ends in time") {
  constexpr int energy = 50;
  Begins({.energy = energy});
  CollectsRent();
  Waits(3);
  const auto left = [] { return Cottage().StateAs<TimerState>()->TimeLeft(); };
  const TimeSpan before = left();
  const int coins = Has(AwardType::money);
  for (const int hours : {-1, 1}) {  // an hour back, and later right again
    CAPTURE(hours);
    LetsPass(TimeSpan::Hours(hours));
    Waits(12);
    WaitsUntil("the town is there again", &HasTown, 30);
    CHECK(left() < before);
    CHECK(Has(AwardType::money) == coins);
    CHECK(Has(AwardType::energy) == energy);
  }
  LetsPass(before);
  CollectsRent();
}

TEST_CASE_FIXTURE(Fumbler, "clock: it is put back while he is on the board, and energy comes as before") {
  constexpr int energy = 10, minutes = 20;
  Begins({.ordersUpTo = 1130, .energy = energy});
  GoesToBoard(*this);
  LetsPass(TimeSpan::Hours(-1));
  Waits(12);
  LetsPass(TimeSpan::Minutes(minutes));
  const int later = Has(AwardType::energy);
  CHECK(later == energy + minutes / Vestra::EnergyController::DefaultChargeMinute);
  const Named wayBack{"MoveToLobbyHUDButton"};
  Sees(wayBack);

  SUBCASE("he goes back to the town") { Taps(wayBack); }
  SUBCASE("it is put right again") { LetsPass(TimeSpan::Hours(1)); }
  WaitsUntil("the game is loaded anew", [] { return !HasTown(); }, 30);
  WaitsUntil("the town is there again", &HasTown, 30);
  CHECK(Has(AwardType::energy) == later);
}

TEST_CASE_FIXTURE(Fumbler, "clock: work that he begins as he minimises the game goes on meanwhile") {
  Begins();
  for (const int frames : {0, 1, 2, 3, 4}) {
    CAPTURE(frames);
    LookAt(kPlot);
    Waits(0.5f);
    const int coins = Has(AwardType::money);
    TapsAtOnce(Footprint(Cottage()));
    for (int frame = 0; frame < frames; ++frame) Hurries(0.02f);
    Minimises(TimeSpan::Minutes(10));
    Waits(3);
    CHECK(Has(AwardType::money) > coins);
    REQUIRE(Cottage().IsIn(EntityStateType::Loot));
  }
}

TEST_CASE_FIXTURE(
    Fumbler, "clock: a window left open over midnight brings the new day, but not in the midst of play") {
  clock.TravelTo("America/New_York");
  clock.Set(DateTime(2027, 3, 10, 20, 30));  // the world's next day has begun
  Begins({.getsDailyBonus = true});
  LetsPass(TimeSpan::Hours(12));
  SUBCASE("at home") {}
  SUBCASE("after a flight, where it was begun on the same day") { clock.TravelTo("Europe/London"); }
  MovesTo(Vector2(200, 300));
  Waits(1);
  CHECK(Vestra::MainController::Instance->IsGameLoaded);
  CHECK_FALSE(TheProfile().DailyRoll);

  Hurries(400);
  MovesTo(Vector2(300, 400));
  Sees("Daily bonus", 30);
  Taps("Collect");
  Waits(3);
}

TEST_CASE_FIXTURE(Fumbler, "clock: another time zone brings no second free draw on the same day") {
  clock.TravelTo("UTC0");
  Begins({.level = 6, .promotions = {{"lottery"}}});
  const auto lottery = ThePromotions().GetPromotions<LotteryStampsPromotion>().at(0);
  REQUIRE(lottery->IsFree());
  lottery->BuyLotteryStamps(
      true, true, {lottery, [](bool, int, const Resources& won) { TheProfile().AddResources(won); }});
  Waits(1);
  clock.TravelTo("WEST12");
  LetsPass(TimeSpan::Hours(3));
  CHECK_FALSE(lottery->IsFree());
  LetsPass(TimeSpan::Hours(12));
  CHECK(lottery->IsFree());
}

TEST_CASE_FIXTURE(Fumbler, "clock: while it stands back for a moment, nothing that was paid for runs out") {
  Begins();
  auto& energy = *Vestra::EnergyController::Instance;
  Vestra::ProductBuffLocal& product = *Vestra::TheSave().ProductBuff;
  energy.Addhuoli_wuqiongTime(60);
  product.ProductBuffStart.Set(DateTime::Now());
  product.ProductBuffEnd.Set(DateTime::Now() + TimeSpan::Hours(1));
  product.BuffPer.Set(0.2f);
  for (const int days : {-300, 300}) {
    LetsPass(TimeSpan::Days(days));
    CHECK(energy.EnergyInfinite.Get());
    CHECK(product.BuffPer.Get() == 0.2f);
  }
  LetsPass(TimeSpan::Minutes(61));
  CHECK_FALSE(energy.EnergyInfinite.Get());
  CHECK(product.BuffPer.Get() == 0);
}

TEST_CASE_FIXTURE(Globetrotter,
                  "clock: whoever travels round the world for a year loses no minute, and wins none") {
  const struct {
    const char* city;
    DateTime change;  // of its clocks
  } nights[] = {
      {"America/New_York", DateTime(2027, 3, 14, 7, 0, 0, DateKind::Utc)},
      {"Europe/London", DateTime(2027, 3, 28, 1, 0, 0, DateKind::Utc)},
      {"Australia/Sydney", DateTime(2027, 4, 3, 16, 0, 0, DateKind::Utc)},
      {"Australia/Sydney", DateTime(2027, 10, 2, 16, 0, 0, DateKind::Utc)},
      {"Europe/London", DateTime(2027, 10, 31, 1, 0, 0, DateKind::Utc)},
      {"America/New_York", DateTime(2027, 11, 7, 6, 0, 0, DateKind::Utc)},
  };
  Begins(
      {.level = 7,
       .city = [](const JsonObject& city) { Add(city, joinery), Give(city, 101, 50), Give(city, 102, 50); },
       .promotions = {{"magnetDeal"}}});
  for (const auto& [city, change] : nights) {
    clock.TravelTo(city);
    Restarts(change - TimeSpan::Seconds(20) - DateTime::Now());
    BeginsMuch();
    const auto before = TakeEnds();
    const auto checkThat = [&](std::string_view event) {
      const auto now = TakeEnds();
      REQUIRE(now.size() >= before.size());
      for (std::size_t i = 0; i < before.size(); ++i) {
        INFO(std::string(city), " ", ToText(change), ", ", event, ": ", now[i].first);
        CHECK(std::abs((now[i].second - before[i].second).TotalSeconds()) < 3);
      }
    };
    REQUIRE(DateTime::Now() < change);
    LetsPass(change - DateTime::Now());
    checkThat("after the change");
    for (const char* next : {"Asia/Tokyo", "Pacific/Honolulu"}) {
      clock.TravelTo(next);
      Waits(1);
      checkThat("on a flight");
      Restarts();
      checkThat("after a flight");
    }
  }
}
