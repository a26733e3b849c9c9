#include "city/windows/window_manager.h"
#include "journeys/kit/events.h"
#include "journeys/kit/novice.h"
#include "journeys/kit/windows.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/shop/shop_controller.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/tables/authored_tables.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"
#include "ui/popups/ui_view_controller.h"

// What the garden owes at an event's end, to somebody who looks in once a day: his daily bonus is waiting
// then, and so are the town's events and the day's offer.
namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;

struct End {
  LobbyEvent event;
  int day;  // the last one
  std::string_view popup;
  int coins, energy;
  bool hasPass = false;
};

struct DailyGuest : Novice {
  int coins_ = 0, energy_ = 0;  // as the last start found them

  void LooksInDailyUntil(std::string_view popup, int mostDays) {
    for (int day = 1; day <= mostDays; ++day) {
      Waits(1);
      Restarts(TimeSpan::Days(1));
      coins_ = TheSave().GetGold(), energy_ = TheSave().GetEnergy();
      if (FindsOpen(popup)) return;
    }
    FAIL(popup, " has not opened in ", mostDays, " days");
  }
  void ComesOn(DateTime day) {
    clock.Set(day);
    Restarts();
    FindsOpen("");
  }
  bool FindsOpen(std::string_view popup) {
    for (int quiet = 0; quiet < 5; ++quiet) {
      ClosesAllWindows(*this);
      if (DialogueController::IsProgress()) Taps("Skip"), quiet = 0;
      if (UIViewController::CheckView(popup)) return true;
      if (!UIViewController::Instance->IsEmpty()) PressesBack(), quiet = 0;
      Waits(1);
    }
    return false;
  }
};

TEST_CASE_FIXTURE(DailyGuest, "event ends: who looks in once a day gets what is left") {
  End end;
  SUBCASE("summer") { end = {LobbyEvent::Summer_0, 14, "SummerEnd", 18, 50}; }
  SUBCASE("Halloween") { end = {LobbyEvent::Halloween_0, 25, "HalloweenEnd", 18, 100}; }
  SUBCASE("Christmas") { end = {LobbyEvent::Christmas_0, 58, "ChristmasEnd", 18, 50}; }
  SUBCASE("spring") { end = {LobbyEvent::Spring_0, 68, "SpringEnd", 0, 50, true}; }
  SUBCASE("Easter") { end = {LobbyEvent::Easter_0, 82, "EasterEnd", 0, 50, true}; }
  Begins({.level = 12,
          .ordersUpTo = 1400,
          .getsDailyBonus = true,
          .getsOffers = true,
          .promotions = std::nullopt,
          .joinsLobbyEvents = true,
          .joinsPasses = true});
  Restarts(TimeSpan::Days(end.day - 2));
  FindsOpen("");
  TheSave().LobbyEventLocal->GetEventPoint(LobbyEventKey(end.event)).Set(120);
  LooksInDailyUntil(end.popup, 4);
  CHECK(TheSave().GetGold() == coins_ + end.coins);
  CHECK(TheSave().GetEnergy() == energy_ + end.energy);
  Taps("Collect");
  if (end.hasPass) Taps("Collect all");
  CHECK_FALSE(LobbyEventController::Instance->HaveUnreceivedRewardsWithoutVip(end.event));
}

TEST_CASE_FIXTURE(DailyGuest,
                  "event ends: a clock that was wrong for a day moves neither summer nor winter") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  FindsOpen("");
  const DateTime first = DateTime::Now();
  const auto earns = [](int points) { TheSave().LobbyEventLocal->GetEventPoint("Summer_0").Set(points); };
  earns(20);
  Waits(1);
  clock.Set(first.AddDays(40));
  Restarts();
  REQUIRE(FindsOpen("SummerEnd"));
  Waits(1);
  clock.Set(first + TimeSpan::Minutes(30));
  Restarts();
  FindsOpen("");
  earns(120);
  Waits(1);
  clock.Set(first.AddDays(13));
  LooksInDailyUntil("SummerEnd", 4);
  CHECK(TheSave().GetGold() == coins_ + 18 - 3);  // those he has since the first end
  FindsOpen("");
  clock.Set(first.AddDays(31));
  Restarts();
  WaitsUntil("the winter market is open",
             [] { return SeasonPassController::Instance->IsEnableSeasonPass().Get(); });

  const DateTime end = TheSave().SeasonPass->EndTime.Get();
  for (const int day : {5, 32}) ComesOn(first.AddDays(day));
  CHECK(TheSave().SeasonPass->EndTime.Get() == end);
}

TEST_CASE_FIXTURE(DailyGuest,
                  "event ends: no clock that was wrong for a day opens or ends the winter market") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const DateTime first = DateTime::Now();
  const auto isOpen = [] { return SeasonPassController::Instance->IsEnableSeasonPass().Get(); };
  constexpr int spring = 75, winter = spring + 50;
  for (const int day : {spring + 60, spring}) ComesOn(first.AddDays(day));
  CHECK_FALSE(isOpen());
  ComesOn(first.AddDays(winter));
  SeasonPassController::Instance->SetVip();
  Waits(1);
  const DateTime end = TheSave().SeasonPass->EndTime.Get();
  for (const int daysBack : {3, 80}) {  // in this winter, and in the last
    ComesOn(first.AddDays(winter - daysBack));
    ComesOn(first.AddDays(winter + 1));
    CHECK(isOpen());
    CHECK(TheSave().SeasonPass->EndTime.Get() == end);
    CHECK(TheSave().SeasonPass->IsVip.Get());
  }
}

TEST_CASE_FIXTURE(DailyGuest, "seasons: a year later each begins anew, and first pays what was left") {
  End season;  // with what a whole year has left unfetched
  SUBCASE("summer") { season = {LobbyEvent::Summer_0, 10, "SummerEnd", 18, 50}; }
  SUBCASE("Halloween") { season = {LobbyEvent::Halloween_0, 20, "HalloweenEnd", 18, 50}; }
  SUBCASE("Christmas with its market") { season = {LobbyEvent::Christmas_0, 40, "ChristmasEnd", 118, 60}; }
  SUBCASE("spring") { season = {LobbyEvent::Spring_0, 64, "SpringEnd", 100, 80, true}; }
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const LobbyEventKey key(season.event);
  const auto points = [&] { return TheSave().LobbyEventLocal->GetEventPoint(key).Get(); };
  const auto market = [] { return TheSave().SeasonPass->UnlockStep.Get(); };
  Restarts(TimeSpan::Days(season.day));
  FindsOpen("");
  TheSave().LobbyEventLocal->GetEventPoint(key).Set(120);
  if (season.event == LobbyEvent::Christmas_0) TheSave().SeasonPass->UnlockStep.Set(1);
  if (season.event == LobbyEvent::Summer_0)
    TheSave().LobbyEventLocal->PurchaseItem(key, "Summer_0_Fountain_Fountain");
  const int coins = TheSave().GetGold(), energy = TheSave().GetEnergy();
  Waits(1);
  for (const int days : {DaysOfYear, 1}) {
    Restarts(TimeSpan::Days(days));
    CHECK(LobbyEventController::CanEarnEventPoint(key));
    CHECK(points() == 0);
    CHECK(market() == 0);
    CHECK(TheSave().GetGold() == coins + season.coins);
    CHECK(TheSave().GetEnergy() == energy + season.energy);
    CHECK(FindsOpen("GetReward") == (days == DaysOfYear));
  }
  if (season.event == LobbyEvent::Summer_0)
    CHECK_FALSE(LobbyEventController::Instance->IsShopItemPurchasable(key, "Summer_0_Fountain_Fountain"));
}

TEST_CASE_FIXTURE(DailyGuest, "seasons: each year has the same offers, also for who bought them all") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true});
  const DateTime first = DateTime::Now();
  const auto isOnSale = [](std::string_view offer) {
    const auto row = GDEDataManager::Get<GDEShop_AdvancedData>(offer);
    return ShopController::Instance->GetAdvancedOpenType(*row) == ShopAdvancedAppearType::Appeared;
  };
  constexpr std::pair<int, std::string_view> offers[] = {
      {31, "PiggyBank_0"}, {88, "1st_Anniv_StatueGardenSet"}, {DaysOfYear + 1, "SummerPiggyBank_0"}};
  for (const int year : {0, 1}) {
    for (const auto& [day, offer] : offers) {
      CAPTURE(year);
      CAPTURE(offer);
      ComesOn(first.AddDays(day + year * DaysOfYear));
      CHECK(isOnSale(offer));
      ShopController::Instance->PurchasedMsg_Force(offer);
      CHECK_FALSE(isOnSale(offer));
      Waits(1);
    }
  }
}

TEST_CASE_FIXTURE(DailyGuest, "seasons: whose clock was ahead for a while misses none") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  for (const int days : {305, -305, 31}) {
    Restarts(TimeSpan::Days(days));
    FindsOpen("");
  }
  using enum LobbyEventController::ProgressType;
  CHECK(LobbyEventController::Instance->GetProgressType(LobbyEvent::Christmas_0, "FrontGate") == Progress);
}

TEST_CASE_FIXTURE(DailyGuest,
                  "seasons: a clock that is wrong for one start takes no points, and pays them once") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const DateTime first = DateTime::Now();
  const auto points = [] { return TheSave().LobbyEventLocal->GetEventPoint("Summer_0").Get(); };
  const auto earns = [](int points) { TheSave().LobbyEventLocal->AddEventPoint("Summer_0", points); };
  const auto keepsThemAll = [&](int day, std::initializer_list<int> daysWrong) {
    earns(480);
    Waits(1);
    const int coins = TheSave().GetGold();
    for (const int days : daysWrong) {
      CAPTURE(days);
      ComesOn(first.AddDays(day + days));
      ComesOn(first.AddDays(day));
      CHECK(points() == 480);
    }
    CHECK(TheSave().GetGold() == coins + 72);
  };
  ComesOn(first.AddDays(5));
  keepsThemAll(5, {100, 40, -30, 365});
  earns(120);
  Waits(1);
  const int coins = TheSave().GetGold();
  for (const int day : {16, 5 + DaysOfYear}) {
    ComesOn(first.AddDays(day));
    CHECK(points() == 0);
    CHECK(TheSave().GetGold() == coins + 18);
  }
  keepsThemAll(5 + DaysOfYear, {-30, -DaysOfYear});
}

TEST_CASE_FIXTURE(DailyGuest, "seasons: a clock that is wrong for one start takes no golden ticket") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const DateTime first = DateTime::Now();
  const std::string spring = "Spring_0";
  const auto hasTicket = [&] { return LobbyEventController::Instance->IsVip(spring); };
  ComesOn(first.AddDays(63));
  TheSave().LobbyEventLocal->SetPassVip(spring);
  TheSave().LobbyEventLocal->AddEventPoint(spring, 120);
  Waits(1);
  for (const int daysOff : {100, -75}) {
    CAPTURE(daysOff);
    ComesOn(first.AddDays(63 + daysOff));
    ComesOn(first.AddDays(63));
    CHECK(hasTicket());
    CHECK(TheSave().LobbyEventLocal->GetEventPoint(spring).Get() == 120);
  }
  ComesOn(first.AddDays(63 + DaysOfYear));
  CHECK_FALSE(hasTicket());
  for (const int year : {0, 1}) ComesOn(first.AddDays(63 + year * DaysOfYear));
  CHECK_FALSE(hasTicket());  // for that of the past year
}

TEST_CASE_FIXTURE(DailyGuest, "seasons: a golden ticket that was bought by a clock a year behind holds now") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const std::string spring = "Spring_0";
  Restarts(TimeSpan::Days(35));
  Restarts(TimeSpan::Days(-DaysOfYear));
  SeasonPassController::Instance->SetVip();
  Restarts(TimeSpan::Days(DaysOfYear));
  CHECK(TheSave().SeasonPass->IsVip.Get());
  Restarts(TimeSpan::Days(28));
  Restarts(TimeSpan::Days(-DaysOfYear));
  TheSave().LobbyEventLocal->SetPassVip(spring);
  Restarts(TimeSpan::Days(DaysOfYear));
  CHECK(LobbyEventController::Instance->IsVip(spring));
}

TEST_CASE_FIXTURE(DailyGuest,
                  "seasons: a clock that is wrong for one start leaves the winter market as it is") {
  Begins({.level = 12, .ordersUpTo = 1400, .joinsLobbyEvents = true, .joinsPasses = true});
  const DateTime first = DateTime::Now();
  const auto market = []() -> SeasonPassLocal& { return *TheSave().SeasonPass; };
  const auto board = [] { return *TheSave().DictBoardLocals.Find(MergeBoardIdent::Season); };
  ComesOn(first.AddDays(35));
  SeasonPassController::Instance->SetVip();
  market().Exp.Set(90);
  market().UnlockStep.Set(3);
  board()->CreateTime = first;
  Waits(1);
  const DateTime end = market().EndTime.Get();
  for (const int day : {35 + 101, 60 + 2 * DaysOfYear}) {  // in a winter, and in none
    CAPTURE(day);
    ComesOn(first.AddDays(day));
    CHECK((!market().IsVip.Get() && market().UnlockStep.Get() == 0));
    ComesOn(first.AddDays(36));
    CHECK((market().IsVip.Get() && market().UnlockStep.Get() == 3 && market().Exp.Get() == 90));
    CHECK(market().EndTime.Get() == end);
    CHECK(board()->CreateTime == first);
  }
  for (const int day : {70, 32 + DaysOfYear, 50 + DaysOfYear}) ComesOn(first.AddDays(day));
  CHECK(SeasonPassController::Instance->IsEnableSeasonPass().Get());
  CHECK((!market().IsVip.Get() && market().UnlockStep.Get() == 0));
}

TEST_CASE_FIXTURE(DailyGuest, "birthday: who is invited finds the party, and a statue for nothing") {
  Begins({.level = 6,
          .ordersUpTo = 1100,
          .getsDailyBonus = true,
          .getsOffers = true,
          .promotions = std::nullopt,
          .joinsLobbyEvents = true});
  Restarts(TimeSpan::Days(83));
  FindsOpen("");
  LooksInDailyUntil("AnniversaryNotice", 3);
  LooksInDailyUntil("ShopPackMultiple1stAniv", 5);
  Looks("party");
}

}  // namespace
}  // namespace Journeys
