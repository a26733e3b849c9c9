/*
 * Plays a simulated player through the town's lessons and checks when they start, wait and end.
 * Begins prepares the town, with unseenTutorials naming the lessons still to come, and the steps
 * then alternate between looking for a message and tapping what the lesson points at. TapsIntoHole
 * follows the guidance, while IsGuided and IsLetGo tell whether a lesson holds the player. Several
 * cases put a lesson and another activity in each other's way, such as the board, a purchase or
 * the building mode, so the order of their steps is what is being tested.
 */
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/pupil.h"
#include "platform/files/key_value_file.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TheTutorials;

TEST_CASE_FIXTURE(Pupil, "tutorials: the wheel of fortune turns with the coupon of its quest") {
  constexpr int wheel = 376, questOfWheel = 10135;
  Begins({.level = 8,
          .city =
              [](const JsonObject& city) {
                // The quest of the wheel is the one exception among the past quests, and the wheel
                // still stands as a site. FinishesSite and the tap on "Collect" have to come
                // before the lesson can be seen.
                IsPastAllBut(city, {questOfWheel}), IsBuilding(city, wheel, {134, 113});
              },
          .unseenTutorials = {"SHOW_FORTUNE_WHEEL"}});
  FinishesSite();
  Taps("Collect");
  TapsShownBuilding(wheel);
  Sees("Each spin needs a coupon.");
  Sees("1/200");
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the harbour's first order leads to the shop") {
  Begins({.level = 7,
          .city = [](const JsonObject& city) { Owns(city, 58); },
          .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  Sees("A ship has come in!");
  Taps(Named("ShipButton"));
  Taps("Next");
  Taps("Aye aye!");
  Sees("Tap an item to see where it is made.");
  TapsIntoHole("good");
  Taps("Show me");
  Sees("These works make what the captain wants.");
  TapsIntoHole("works");
  Waits(2);
  Looks("source");
  // Asks by the same id that was unseen at the start, so the way through the shop must have been
  // recorded and not merely shown.
  CHECK(Ostrel::InTimeTutorialController::IsCompleted("FIRST_SEA_ORDER_BOARD"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: a lesson leaves him the house that he has just bought") {
  constexpr int harbour = 58;
  Begins(
      {.level = 7,
       .coins = 5000,
       .city = [](const JsonObject& city) { IsPastAllBut(city, {}), IsBuilding(city, harbour, {134, 112}); },
       .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  FinishesSite();
  Taps(Named("ShopButton"));
  Taps(Named("Pages/Houses"));
  Taps("Cottage");
  Waits(2);
  // The cottage has been chosen but not placed. The ship's message is looked for after he has
  // cancelled, because the lesson may not take the purchase out of his hands.
  Taps(Named("Buttons/Cancel"));
  Sees("A ship has come in!");
}

TEST_CASE_FIXTURE(Pupil,
                  "tutorials: who has all that the first ships ask for is not held up at the harbour") {
  Begins({.level = 7,
          .city =
              [](const JsonObject& city) {
                Owns(city, 58);
                // 200 of each of these eleven goods, and 9000 of the material below, leave the
                // first orders nothing to ask for that he lacks.
                for (const char* good :
                     {"101", "102", "103", "104", "121", "122", "123", "124", "151", "152", "153"})
                  city["inventory"].AsObject().Set(good, 200);
                city["player"].AsObject().Set("material", 9000);
              },
          .unseenTutorials = {"FIRST_SEA_ORDER_BOARD"}});
  Sees("A ship has come in!");
  Taps(Named("ShipButton"));
  Taps("Next");
  Taps("Aye aye!");
  // With a full store the lesson ends here. In the case of the first order the same taps go on to
  // "Tap an item to see where it is made."
  WaitsUntil("the tutorial is over", [] { return !Ostrel::TheTutorials().IsActive(); });
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the fourth level opens the stickerbook, once he is in the town") {
  // Shared by both subcases. The test runs once for each of them, and the steps below them are the
  // common end of both ways to the lesson.
  const std::vector<std::string_view> unseen{"STICKERBOOK_UNLOCK", "STICKERBOOK_CITY_INFO",
                                             "STICKERBOOK_FIRST_STICKER"};
  SUBCASE("reached on the board") {
    Begins({.level = 3, .unseenTutorials = unseen});
    Preferences().Set("APP_ALREADY_RATED", 1);  // or he would be asked for it first
    GoesToBoard(*this);
    // From 3 straight to 5: level 4 is passed without ever being the new level, and its lesson has
    // to come all the same.
    Ostrel::TheProfile().Level->OnLevelChanged(5, 3);  // two at once
    Waits(2);
    // The lesson must hold back while the board is open. Leaving the board by the back key is what
    // lets it begin.
    CHECK_FALSE(IsGuided());
    PressesBack();
  }
  // Here the level is reached before the game starts, so no change of level takes place that could
  // set off the lesson.
  SUBCASE("after a restart") { Begins({.level = 4, .unseenTutorials = unseen}); }
  TapsIntoHole("avatar");
  Sees("Here you can give yourself a name.");
  TapsIntoHole("name");
  Types("ie");
  IsLetGo();
  // The letters are typed without clearing the field, so the name need only contain them.
  CHECK(Ostrel::TheProfile().Name.contains("ie"));
}

TEST_CASE_FIXTURE(Pupil, "tutorials: nobody has to give himself a name, and a new one replaces the old") {
  Begins({.level = 4, .unseenTutorials = {"STICKERBOOK_CITY_INFO"}});
  Taps(Named("Profile/Avatar"));
  WaitsForHole("name");
  HasHadEnough();
  // After the double tap the typed letters take the place of the old name, which is why the check
  // below asks for exactly "Max".
  TapsTwice(Named("Name/Input"));
  hand_.Types("Max");
  // Going to another field ends the editing of the name, and the profile is compared after that.
  Taps(Named("City/Input"));
  CHECK(Ostrel::TheProfile().Name == "Max");
}

TEST_CASE_FIXTURE(Pupil, "tutorials: the first sticker is explained when its page is opened") {
  constexpr int office = 303;
  Begins({.level = 5,
          .city =
              [](const JsonObject& city) {
                IsPast(city, {201});
                Owns(city, office);
                city["stickerbook"].AsObject().Set("locked", false);
              },
          .unseenTutorials = {"STICKERBOOK_FIRST_STICKER"}});
  // The same sticker, 11, is both requested over the network and awarded in the client.
  Ostrel::NetworkController::Instance->SendRequest(Ostrel::NetworkRequests::AchieveStickerRequest(11));
  Ostrel::AwardController::Instance->GiveStickerAward(11);
  Waits(3);
  // Getting the sticker does not start the lesson. It waits until the page with the sticker is
  // opened.
  CHECK_FALSE(IsGuided());
  Taps(Named("StickerBook"));
  Taps("Legends");
  for (const char* words :
       {"Here are the stickers of this page.", "Those that you have are in colour.",
        "A full page brings a gift.", "And a full chapter a bigger one.", "Happy collecting!"}) {
    Sees(words);
    Waits(0.6f);
    Looks(words);
    // These five messages are there to be read, so a tap on a fixed point leads on, with no hole
    // to aim at.
    Taps(Vector2{270, 480});
  }
  IsLetGo();
}

TEST_CASE_FIXTURE(Pupil, "tutorials: in the building mode, too, what is shown is used and not lifted") {
  constexpr int cottage = 11;
  Begins({.level = 3,
          .unseenTutorials = {"STICKERBOOK_UNLOCK", "STICKERBOOK_CITY_INFO", "STICKERBOOK_FIRST_STICKER"}});
  Taps(Named("EditModeButton"));
  Waits(1);
  TheTutorials().StartCollectFromHouse(cottage);
  WaitsForHole("rent");
  CHECK_FALSE(CanSee(Named("Left/Orders")));  // it would stand above the mask
  // Counted before the tap, so that any rise afterwards can be put down to the rent.
  const int coins = Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::money);
  Taps(MiddleOfHole());
  IsLetGo();
  WaitsUntil("the rent is his",
             [&] { return Ostrel::TheProfile().GetCurrencyCount(Ostrel::AwardType::money) > coins; });

  Taps(Named("EditModeButton"));
  Waits(1);
  Ostrel::TheProfile().Level->OnLevelChanged(4, 3);
  Waits(2);
  CHECK_FALSE(IsGuided());  // he is still at his plans
  // Leaving the building mode releases the lesson that the change of level had left waiting.
  Taps("Done");
  TapsIntoHole("avatar");
  Sees("Here you can give yourself a name.");
  TapsIntoHole("name");
  Types("ie");
  IsLetGo();
}
