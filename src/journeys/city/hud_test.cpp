/*
 * Checks the controls that lie over the town: bubbles above buildings, counters, the "More"
 * buttons, the quest button and the questions that come by themselves. Each case prepares a town
 * with Begins, works the screen as a player would and compares what is shown with the profile, the
 * open windows or the state of the HUD. Townsman supplies the look-ups for bubbles and currencies.
 * Many waits belong to the behaviour under test, since a tap means something else while a tooltip
 * opens, a bar fills or somebody talks, so shortening them can change what a case proves.
 */
#include "city/config/progress/levels_db.h"
#include "city/economy/client_settings.h"
#include "city/economy/level.h"
#include "city/entities/entity.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/panels/quest_hud.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/actions/buy_expansion_tooltip.h"
#include "city/hud/tooltips/states/tooltip_base.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/constants/testing.h"
#include "journeys/kit/city.h"
#include "journeys/kit/events.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/screen.h"
#include "journeys/kit/windows.h"
#include "journeys/player.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "platform/scenes/application.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr Vestra::Vector2i cottage{126, 112}, kiosk{132, 116};

// Adds short ways to ask for the quest button, a currency and the bubble over a cell.
struct Townsman : Player {
  static bool QuestsStandOut() { return OwnHud()->QuestButton->Object().Find<Image>()->IsActive(); }
  static int Has(AwardType type) { return TheProfile().GetCurrencyCount(type); }
  // The result is empty while no bubble is shown, but something must stand on the cell, since it
  // is dereferenced unasked.
  static Ref<TooltipBase> BubbleOver(Vestra::Vector2i cell) {
    return TooltipController::Instance->GetTooltip(*StandingOn(cell)->EntityBehaviour);
  }
  void WaitsForBubble(Vestra::Vector2i cell, TooltipType type) {
    // The bubble is fetched anew at each look, because the one over a cell gives way to another,
    // as the coin gives way to the bar. A reference kept from before could belong to the old one.
    WaitsUntil(NameOf(type), [&] { return BubbleOver(cell) && BubbleOver(cell)->Type() == type; });
  }
};

}  // namespace

TEST_CASE_FIXTURE(Townsman, "hud: a tap on the coin bubble fills a bar, and then the counter counts") {
  Begins({.coins = 500});
  // Two hours let the rent fall due, so that there is a coin bubble to tap.
  LetsPass(TimeSpan::Hours(2));
  LookAt(cottage);
  WaitsForBubble(cottage, TooltipType::money);
  Looks("city");
  Taps(*BubbleOver(cottage));
  WaitsForBubble(cottage, TooltipType::slider);
  Waits(0.8f);
  Looks("collecting");
  WaitsUntil("the rent has come", [] { return Has(AwardType::money) > 500; });
  Looks("rent");
  Waits(3);
  // The counter runs up to the new sum, hence the three seconds before its text is compared with
  // the profile.
  CHECK(Reads(Named("TopPanel/Money")) == std::to_string(Has(AwardType::money)));
}

TEST_CASE_FIXTURE(Townsman, "hud: an impatient second tap on a bubble is not for the land behind it") {
  constexpr Vestra::Vector2i lastHouse{126, 109};
  const auto isLandOffered = [] { return static_cast<bool>(TheActionTooltips().ExpansionTooltip()); };
  Begins({.level = 5});
  LookAt(lastHouse);
  WaitsForBubble(lastHouse, TooltipType::money);
  Waits(1);
  // The point is worked out once and used for three taps. By the second one the coin bubble is
  // gone, and the finger must still land on the same spot.
  const Vector2 place = PlaceToTouch(BubbleOver(lastHouse)->Object()).value();
  Taps(place);
  WaitsForBubble(lastHouse, TooltipType::slider);
  Waits(1);
  // This tap comes while the bar is filling and must be swallowed, or the land behind would be
  // offered.
  Taps(place);
  Waits(1);
  Looks("collecting");
  CHECK_FALSE(isLandOffered());
  Waits(2);
  // The same point does reach the land once the bar has gone. Without this the check above would
  // also pass at a spot where there is no land to offer.
  Taps(place);
  WaitsUntil("the land is offered", isLandOffered);
}

TEST_CASE_FIXTURE(Townsman,
                  "hud: an idle kiosk shows its price, and a working one sells the rest of its time") {
  Begins({.level = 3, .diamonds = 50});
  // With the confirmation on, the first tap on the finish button asks and a later one pays.
  TheClientSettings().SetSuperBucksConfirmation(true);
  LookAt(kiosk);
  Taps(Footprint(*StandingOn(kiosk)));
  Waits(0.5f);  // tooltips take no taps while they open
  Taps(Named("ChargeTooltip(Clone)"));
  WaitsUntil("it sells", [] { return StandingOn(kiosk)->IsIn(EntityStateType::Timer); });
  CHECK(MapInput().InputMode() == InputMode::Standard);

  Waits(1);
  Taps(Footprint(*StandingOn(kiosk)));
  Waits(0.5f);
  // Two taps 0.06 apart count as one: the question appears, but all 50 diamonds are still there.
  // The separate tap further down does spend them.
  TapsTwice(Named("Buttons/Finish"), 0.06f);  // he has not read yet that diamonds take a second tap
  Waits(0.5f);
  Looks("confirm");
  CHECK(Has(AwardType::cash) == 50);
  Taps(Named("Buttons/Finish"));
  WaitsForBubble(kiosk, TooltipType::money);
  CHECK(Has(AwardType::cash) < 50);
  // The sale that he paid for must still be finished after a restart, not running again.
  Restarts();
  WaitsForBubble(kiosk, TooltipType::money);
}

TEST_CASE_FIXTURE(Townsman, "hud: makes way for a window, and for the building mode") {
  Begins({.ordersUpTo = 1160,
          .city = [](const JsonObject& city) { city["inventory"].AsObject().Set("100035", 1); }});
  const auto state = [] { return UIController::Instance->Hud()->HudState(); };
  CHECK_FALSE(QuestsStandOut());
  Taps("Shop");
  // Any state other than Show will do on the way out, but on the way back it must be Show again.
  WaitsUntil("the dock has gone", [&] { return state() != HudState::Show; });
  Waits(1);
  PressesBack();
  WaitsUntil("it is back", [&] { return state() == HudState::Show; });

  Taps("Build");
  SeesNo("Quests");
  SeesNo(Named("Buttons/More/Disc"));
  Looks("building");
  Taps("Done");
  Sees("Quests");
  Sees(Named("Buttons/More/Disc"));
  Waits(1);
  Looks("back again");

  Taps(Named("TopPanel/Material"));
  Sees("works make them");
  Looks("material");
  // Following the advice closes the explanation and leaves him where the garden button can be
  // seen.
  Taps("Try this!");
  SeesNo("works make them");
  SeesNo("Try this!");
  Sees(Named("GardenButton"));
}

TEST_CASE_FIXTURE(Townsman, "hud: a button that he taps as somebody begins to talk opens nothing") {
  Begins({.level = 12, .ordersUpTo = 1400});
  constexpr int introduction = 209000;
  for (const char* button : {"ShopButton", "TopPanel/Cash", "ButtonBoardMain"}) {
    CAPTURE(std::string(button));
    Waits(1);
    Sees(Named(button));
    Vestra::DialogueController::Play(introduction);
    Waits(0.2f);
    // TapsAtOnce does not wait for the button to be free, so the tap falls into the first moments
    // of the talk.
    TapsAtOnce(Named(button));
    HearsItOut(*this);
    // Looks at the queue as well, since a window asked for during the talk could be waiting to
    // open after it.
    CHECK_FALSE(TheWindows().IsAnyWindowInQueueOrOpen());
  }
}

TEST_CASE_FIXTURE(Townsman, "hud: what would cover the town waits behind one button") {
  // The orders and the mail are the two that stand here for everything behind the button.
  const Named more{"Buttons/More/Disc"}, orders{"Left/Orders"}, mail{"Social/Mail"};
  Begins({.level = 5, .ordersUpTo = 1160});
  Sees(more);
  CHECK_FALSE(CanSee(orders));
  CHECK_FALSE(CanSee(mail));
  Sees(Named("More/Disc/Mark"));  // for the letters that wait
  Taps(more);
  Sees(orders);
  Sees(mail);
  Looks("all buttons");
  Taps(more);
  SeesNo(orders);

  Taps(more);
  // Opening the orders also folds the buttons away again: after the back key "More" is there and
  // the orders are not.
  Taps(orders);
  PressesBack();
  Sees(more);
  CHECK_FALSE(CanSee(orders));

  Resizes(1248, 936);  // there they cover nothing
  Sees(orders);
  Sees(mail);
  SeesNo(more);
}

TEST_CASE_FIXTURE(Townsman, "hud: beside the town 'More' keeps only what has no room") {
  Begins({.level = 12,
          .ordersUpTo = 1160,
          .promotions = {{"scratchCards", "museum", "cinema", "cloverHunt", "pantrySale", "picnic",
                          "landSale", "bingoFair"}}});
  ClosesAllWindows(*this);
  // A screen size and the text that "More" should show at it: seven are held back at 540 and 400
  // wide, two at 900 and 1366.
  struct Case {
    int width, height;
    const char* waiting;
  };
  for (const auto& [width, height, waiting] :
       {Case{540, 960, "+7"}, Case{900, 1000, "+2"}, Case{400, 900, "+7"}, Case{1366, 768, "+2"}}) {
    CAPTURE(width);
    Resizes(width, height);
    Sees(waiting, 20);
    Looks(Format("{} wide", width));
    // "More" and the bingo place must keep their order at all four sizes, so the y of the one
    // stays beyond the top of the other.
    CHECK(AreaOf(*ShownWithName("animation/Disc").front()).y >
          AreaOf(*ShownWithName("Places/Bingo").front()).Top());
  }
  const Named last{"animation/Film"};
  // Measured at 1366 by 768, the last size of the loop, which is why "+2" is expected at the end.
  // The same point opens the list and closes it.
  const Vector2 more = AreaOf(*ShownWithName("animation/Disc").front()).Center();
  CHECK_FALSE(CanSee(last));
  Taps(more);
  Sees(last);
  Looks("the last ones");
  Taps(more);
  SeesNo(last);
  Sees("+2");
}

TEST_CASE_FIXTURE(Townsman, "hud: a second tap closes what 'More' has opened, and so does the back key") {
  // Two different buttons: the first folds away the mail and its like, the second the events, and
  // only the second carries the number.
  const Named more{"More/Disc"}, mail{"Social/Mail"}, events{"animation/Disc"};
  Begins({.level = 8, .ordersUpTo = 1160, .promotions = {{"scratchCards", "museum", "cinema"}}});
  ClosesAllWindows(*this);
  Sees("+2", 20);
  // Done again because up to 20 seconds may have passed while "+2" was awaited, time enough for
  // another window to open.
  ClosesAllWindows(*this);
  // Kept as a point, since the second tap has to hit the place where the button was, whatever is
  // shown there by then.
  const Vector2 place = AreaOf(*ShownWithName(events.path).front()).Center();
  Taps(events);
  Waits(1);
  Looks("all events");
  SeesNo("+2");
  Taps(place);
  Sees("+2");

  Taps(more);
  Sees(mail);
  PressesBack();
  SeesNo(mail);
  Taps(more);
  // Leaves for the board with the buttons unfolded. On his return they must be folded, and the
  // back key must not have been taken as a wish to leave the game.
  Taps(Named("ButtonBoardMain"));
  Sees(Named("MoveToLobbyHUDButton"));
  PressesBack();
  Sees(Named("ButtonBoardMain"));
  CHECK_FALSE(CanSee(mail));
  CHECK_FALSE(CanSee("Do you want to leave the game?"));
}

TEST_CASE_FIXTURE(Townsman, "hud: the bubble about friends gives way to what else the player opens") {
  const Named events{"Right/Disc"}, friends{"Social/Friends"};
  const std::string bubble = "Garden with friends";
  Begins({.level = 6,
          .ordersUpTo = 1400,
          .save = KnowsTheEvents,
          .joinsLobbyEvents = true,
          .joinsPasses = true});
  Restarts(TimeSpan::Days(31));
  // This condition also acts: whenever a story can be skipped, it skips it, and it holds as soon
  // as the bubble is seen. The number of stories therefore does not matter.
  const auto isPastStories = [&] {
    if (CanSee("Skip")) Taps("Skip");
    return CanSee(bubble);
  };
  WaitsUntil("the season's stories are over", isPastStories, 30);
  Sees(friends);
  Taps(events);
  SeesNo(friends);
  Looks("events instead");
  // Closing the events brings back both the friends button and its bubble, so the bubble has given
  // way and not been used up.
  Taps(events);
  Sees(friends);
  Sees(bubble);
}

TEST_CASE_FIXTURE(Townsman, "hud: a single button needs no 'More'") {
  Begins();
  Sees(Named("Left/Orders"));
  CHECK_FALSE(CanSee("+1"));
  Looks("orders alone");
}

TEST_CASE_FIXTURE(Townsman, "hud: the season's mark stays at the way into the garden") {
  Begins({.level = 12, .ordersUpTo = 1180, .save = KnowsTheEvents, .joinsLobbyEvents = true});
  // Takes the first object shown under the name, so there must be one on the screen when it is
  // called.
  const auto areaOf = [](const char* name) { return AreaOf(*ShownWithName(name).front()); };
  Sees(Named("Summer"));
  Resizes(1366, 700);
  Taps("Shop");
  Waits(1);
  PressesBack();
  Waits(1);
  const Rect button = areaOf("GardenButton");
  // The window has changed size and the shop has come and gone since the mark was first seen. It
  // must still lie within one button's width of the button's middle.
  CHECK(Distance(areaOf("Summer").Center(), button.Center()) < button.width);
}

TEST_CASE_FIXTURE(Townsman, "hud: the quests stand out while the story waits for the next level") {
  Begins({.level = 4, .city = [](const JsonObject& city) {
            const JsonArray complete = city["quests"].AsObject()["complete"].AsArray();
            for (const int id : {1001, 1002, 201, 126}) complete.Add(id);
            for (int id = 101; id < 123; ++id) {
              // Leaves out 111 to 117: 110 and 118 are added, 111 and 117 are not. Together with
              // the four ids above this is a story with no quest to show at level 4.
              if (id < 111 || id > 117) complete.Add(id);
            }
          }});
  CHECK_FALSE(CanSee(Named("MainQuestPanel/Root")));
  CHECK(QuestsStandOut());
  Looks("the story rests");
}

TEST_CASE_FIXTURE(Townsman, "hud: a film brings 200 coins") {
  Begins({.level = 3, .coins = 500});
  Waits(12);
  Taps(Named("animation/Film"));
  Taps(Named("Foot/Ok"));
  // 500 at the start and 200 for the film make exactly 700, so a reward paid twice would fail
  // here.
  WaitsUntil("they have come", [] { return Has(AwardType::money) == 700; });
}

TEST_CASE_FIXTURE(Townsman,
                  "hud: level 5 brings the rating question when its window has closed, and never again") {
  const Vestra::PublishedGame published;
  Begins({.level = 4});
  // Lifts him by exactly what is missing: with 120 of 300 points it would add 180. The server is
  // given the same amount before the client, so that the two agree on the level. The question may
  // not show while the window of the new level is still open.
  const auto risesByOne = [&] {
    Level& level = *TheProfile().Level;
    const int missing = *level.CurrentLevelData()->TotalExpToNextLevel - level.Exp.Get();
    CityServer().DoCheat(CheatType::experience, missing);
    level.AddExperience(missing);
    Sees("New in the shop");
    Waits(2);
    CHECK_FALSE(CanSee(Named("Question")));
    Taps("Collect");
  };
  risesByOne();
  Sees(Named("Question"));
  Waits(3);
  Looks("rating");
  // Counted after the rise in level, so that its gifts are not taken for the thanks.
  const int diamonds = Has(AwardType::cash);
  Taps(Named("Question/No"));
  Taps(Named("Foot/Ok"));
  WaitsUntil("he is thanked", [&] { return Has(AwardType::cash) >= diamonds + 5; });
  Waits(3);

  Restarts();
  // The second rise, from 5 to 6, comes after a restart, so the answer must have been saved and
  // not just remembered while the game ran.
  risesByOne();
  Waits(3);
  CHECK_FALSE(CanSee(Named("Question")));
}

TEST_CASE_FIXTURE(Townsman, "hud: whoever leaves is called back, until he returns") {
  Begins({.energy = 20});
  Application::Pause(true);
  // A reference to the live list and not a copy, which is why the last check can see it emptied
  // once the game goes on.
  const auto& pending = services->notifications->All();
  CHECK(pending.size() > 4);  // after weeks, and for the full energy
  CHECK(pending.size() <= 11);
  Application::Pause(false);
  CHECK(pending.empty());
}
