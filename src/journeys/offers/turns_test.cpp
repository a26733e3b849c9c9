/*
 * Plays up to the moments at which the game opens something unasked, and checks their timing and
 * order. A listener hears windows open and close in both window systems, keeps a note for each
 * open one, and turns the note into a visit if a text in the closing window holds a dollar sign.
 * The first journey judges these visits as a list at its end; the two others wait on the tutorials
 * while the game runs.
 */
#include "city/entities/entity.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/constants/merge_game.h"
#include "journeys/kit/board.h"
#include "journeys/kit/novice.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

// What opens by itself, and when.
namespace Journeys {
namespace {

using namespace platform;
using Ostrel::InTimeTutorialController;
using Vestra::UIViewController;

// Notes who wants money, in either game. As a window closes it shows what it has to say.
class Salesmen final : public Counted {
 public:
  struct Visit {
    std::string who;
    DateTime came;
    int level = 0;
    bool isFirst = false, isAlone = false;
  };
  std::vector<Visit> visits;

  void Watch() {
    // Both window systems feed the same map, so a window of one kind counts as company for one of
    // the other.
    Ostrel::TheWindows().OnWindowOpeningStart.Add(
        this, [this](const Ostrel::BaseWindow& window) { Comes(window.Object()); });
    Ostrel::TheWindows().OnWindowClosed.Add(
        this, [this](const Ostrel::BaseWindow& window) { Goes(window.Object()); });
    Receive<Vestra::UIViewPush>().Subscribe(
        this, [this](const Vestra::UIViewPush& push) { Comes(push.View->Object()); });
    Receive<Vestra::UIViewPop>().Subscribe(
        this, [this](const Vestra::UIViewPop& pop) { Goes(pop.View->Object()); });
  }

 private:
  void Comes(const SceneObject& window) {
    // Asked before the new window is entered, or it would count itself.
    const bool isAlone = open_.empty();
    open_[&window] = {window.Name(), DateTime::Now(), Vestra::TheSave().Level.Get(), isFirst_, isAlone};
    isFirst_ = false;
  }
  void Goes(const SceneObject& window) {
    // Takes the note out even when nothing is sold; a window that opened before Watch has none and
    // gives an empty handle.
    const auto visit = open_.extract(&window);
    const bool sells = std::ranges::any_of(window.FindAllBelow<Text>(),
                                           [](const auto& text) { return text->GetText().contains('$'); });
    // Visits stand in the order of closing, and a window still open at the end is missing.
    if (visit && sells) visits.push_back(visit.mapped());
  }

  std::map<const SceneObject*, Visit> open_;
  bool isFirst_ = true;
};

struct Beginner : Novice {
  const Ptr<Salesmen> salesmen = New<Salesmen>();
};

TEST_CASE_FIXTURE(Beginner, "offers: none comes early, over something else, or soon after another") {
  Begins({.level = 1,
          .ordersUpTo = 1200,
          .coins = 90000,
          .city = [](const JsonObject& city) { LayOutTown(city, 5); },
          .getsDailyBonus = true,
          .getsOffers = true,
          .promotions = std::nullopt});
  salesmen->Watch();
  Settles();
  // The jumps alone add 25 minutes a round, two rounds 50 and three 75: after an offer on level 6
  // the hour is over by level 9, which leaves room for the two asked for below.
  for (int level = 2; level <= 10; ++level) {
    ReachesLevel(level);
    GoesToBoard(*this);
    Settles();
    Taps("Town");
    Waits(25);
    Settles();
    LetsPass(TimeSpan::Minutes(25));
  }
  DateTime last;
  for (const Salesmen::Visit& visit : salesmen->visits) {
    INFO(visit.who, " on level ", visit.level);
    CHECK(visit.level >= 6);
    CHECK(visit.isAlone);
    CHECK_FALSE(visit.isFirst);
    CHECK(visit.came >= last + TimeSpan::Minutes(60));
    last = visit.came;
  }
  CHECK(salesmen->visits.size() >= 2);
}

TEST_CASE_FIXTURE(Beginner,
                  "news: they wait for the building in hand, but not for ever, and come one by one") {
  constexpr int cafe = 32;  // has a scene to show when it stands
  const auto isNewsHere = [] {
    return Ostrel::TheTutorials().IsActive() || Ostrel::TheWindows().IsAnyWindowOpen();
  };
  // Asks before each second: news after 12 of 40 seconds stops the count at 28, and only a count
  // of 0 is peace.
  const auto isLeftInPeace = [&](int seconds) {
    for (; seconds > 0 && !isNewsHere(); --seconds) Waits(1);
    return seconds == 0;
  };
  Begins({.level = 4,
          .ordersUpTo = 1200,
          .coins = 90000,
          .city =
              [](const JsonObject& city) {
                LayOutTown(city, 5);
                city["player"].AsObject().Set("experienceOnLevel", 108);
                city["player"].AsObject().Set("material", 90000);
              },
          .getsOffers = true,
          .unseenTutorials = {InTimeTutorialController::KEY_BINGO_SHOW_TUTOR, "CutScene_3"}});
  const Ostrel::Entity& site = PutsUp(cafe);
  CollectsRent();
  Taps("Collect");  // the next level, which brings the bingo
  Waits(1);
  CHECK(isLeftInPeace(40));
  // Doctest runs the whole case anew for each subcase, so every ending starts from the same town
  // and meets the same checks below.
  SUBCASE("he goes on building") {
    Finishes(site);  // and hears of the bingo
    CHECK(isLeftInPeace(10));
  }
  SUBCASE("he has other plans") { LetsPass(TimeSpan::Minutes(3)); }
  SUBCASE("he comes back another day") { Restarts(TimeSpan::Hours(9)); }
  WaitsUntil("something is new", isNewsHere, 30);
  Looks("news");
  Settles();
  CHECK(InTimeTutorialController::IsCompleted(InTimeTutorialController::KEY_BINGO_SHOW_TUTOR));
}

TEST_CASE_FIXTURE(Beginner, "news: a lesson that fails takes none of the others with it") {
  Begins({.level = 4});
  // Has to stand before the lesson starts, or the logged error would itself fail the journey; it
  // also demands that the error does come.
  ExpectsError("nothing to point at");
  InTimeTutorialController& lessons = *Ostrel::TheTutorials().InTimeTutorialController;
  lessons.StartTutorial({lessons, [] { Raise("nothing to point at"); }});
  bool hasBegun = false;
  lessons.StartTutorial({lessons, [&] { hasBegun = true; }});
  WaitsUntil("the next one begins", [&] { return hasBegun; });
}

}  // namespace
}  // namespace Journeys
