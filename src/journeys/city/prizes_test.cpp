/*
 * Plays the sticker book, the wheel of fortune, the leaderboard contest and two seldom opened
 * windows as a player would, by tapping named objects and visible texts. A case starts with
 * Begins, which sets level and currencies and often edits the city's JSON so that a prize is just
 * within reach. The steps then run on the screen, and the counts of diamonds or items are compared
 * with what the prize should add. What is checked after Restarts has to come from kept state, so a
 * prize that could be taken twice or a name that was lost would show there.
 */
#include "city/economy/entities/entity_controller.h"
#include "city/economy/fortune_wheel_controller.h"
#include "city/feature_windows/buildings/building_windows.h"
#include "city/feature_windows/tutorial/tutorial_windows.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/leaderboards/leaderboard_views.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int wheelOfFortune = 376, coupon = 10686;
constexpr Vestra::Vector2i besideRoad{134, 113};  // for two by two

}  // namespace

TEST_CASE_FIXTURE(Mayor, "stickerbook: a sticker is pasted, a full page pays, and the card keeps its names") {
  // Sticker 11 is achieved but also listed as unpasted, so it is the one that offers "Paste!".
  // Stickers 1 to 4 are achieved and not in that list, which makes their page a full one with a
  // gift to collect.
  Begins({.level = 20, .diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject book = Vestra::SectionOf(city, "stickerbook");
            book.Set("locked", false);
            book.Set("achieved_stickers", JsonArray::Of(1, 2, 3, 4, 11));
            book.Set("unpasted_stickers", JsonArray::Of(11));
          }});
  Taps(Named("StickerBook"));
  Sees("Your next gift");
  Looks("contents");
  Taps("Legends");
  Looks("legends");
  Taps("Paste!");
  SeesNo("Paste!");
  Waits(2);
  Looks("pasted");
  // The full page lies two steps back from "Legends". "Sawmill" marks the page between: it must
  // come after the first step and be gone after the second, so the picture and the tap on
  // "Collect" meet the right page.
  Taps(Named("Content/Prev"));
  Sees("Sawmill");
  Waits(1);
  Taps(Named("Content/Prev"));
  SeesNo("Sawmill");
  Waits(1);
  Looks("full page");
  // The sum is counted from what he holds at this moment, so the last check of this part is about
  // the 10 diamonds of the page alone.
  const int diamonds = Has(AwardType::cash);
  Taps("Collect");
  Sees("Well collected!");
  Looks("award");
  Taps(Named("StickerbookAwardWindow(Clone)/Yes"));
  SeesNoWindow();
  Gets(AwardType::cash, diamonds + 10);

  Taps(Named("Profile/Avatar"));
  Taps(Named("Name/Input"));
  // One letter is below the least length of two, so the hint must appear; "Bea", with three, is
  // accepted further down.
  Types("B");
  Sees("A name has 2 to 15 letters.");  // the garden would refuse it
  Taps(Named("Name/Input"));
  Types("Bea");
  Taps(Named("City/Input"));
  Types("Maplewick");
  Looks("card");
  Taps(Named("Card/Avatar"));
  Taps(Named("profile_avatar_04"));
  Looks("avatars");
  Taps("OK");
  PressesBack();
  // From here on the names and the avatar can no longer come from the open card; they have to have
  // been kept.
  Restarts();
  Taps(Named("Profile/Avatar"));
  Sees("Maplewick");
  Sees("Bea");
  CHECK(TheProfile().AvatarName == "profile_avatar_04");
  PressesBack();
  Taps(Named("StickerBook"));
  // This is the page that was paid before the restart, so it must show its stickers without
  // offering the gift again.
  Taps("Main Street");
  Sees("Pizzeria");
  CHECK_FALSE(CanSee("Collect"));
}

TEST_CASE_FIXTURE(Mayor, "wheel: where no films are shown, none is announced") {
  // Both counts are zero, the one in the settings and the current one, so there is neither a film
  // to offer nor one to wait for.
  Begins({.level = 20, .city = [](const JsonObject& city) {
            Add(city, wheelOfFortune, besideRoad);
            const JsonObject films = Vestra::SectionOf(Vestra::SectionOf(city, "showAd"), "luckyWheel");
            Vestra::SectionOf(films, "settings").Set("count", 0);
            Vestra::SectionOf(films, "current_ads").Set("count", 0);
          }});
  TapsAdded();
  // This has to come before the two negative checks: they would also hold if the window had not
  // opened yet.
  Sees("Spin");
  CHECK_FALSE(CanSee(Named("Foot/Wait")));
  CHECK_FALSE(CanSee(Named("Foot/Film")));
}

TEST_CASE_FIXTURE(Mayor, "wheel: it explains itself once, and rests on the prize that it pays") {
  // One coupon is given and one spin costs one, so the count must be down to zero after the prize.
  Begins({.level = 20, .diamonds = 50, .city = [](const JsonObject& city) {
            Add(city, wheelOfFortune, besideRoad), Give(city, coupon, 1);
          }});
  TapsAdded();
  // The rules are three cards, numbered 0 to 2 in the pictures, and the wheel can be reached only
  // after "Next" on the last of them.
  for (int rule = 0; rule < 3; ++rule) {
    Waits(0.5f);
    Looks(Format("rule {}", rule));
    Taps(Named("Rules/Card/Next"));
  }
  Looks("wheel");
  Taps("Spin");
  Sees("You have won!", 20);
  Looks("prize");
  const FortuneWheelController& wheel = TheFortuneWheel();
  // Which prize comes is not fixed by the case. It is asked from the controller, and the stock of
  // that type is noted before "Collect" adds to it.
  const Ptr<Resource> prize = wheel.GetCurAward()->ToResource();
  const int before = Has(prize->Type);
  // The sector on which the wheel rests gives the name of the object to read: sector 3 would be
  // "Prize3/Text". Its text must be the one in the prize window, or the wheel would show one prize
  // and pay another.
  CHECK(Reads(Named("Prize/Text")) == Reads(Named(Format("Prize{}/Text", wheel.CurrentSectorId))));
  Taps("Collect");
  Gets(prize->Type, before + prize->Count());
  CHECK(HasItem(coupon) == 0);
  PressesBack();
  SeesNoWindow();

  // Four days away earn the gift for coming back. It is a coupon, and the last one was spent, so
  // the count goes from 0 to 1.
  Restarts(TimeSpan::Days(4));
  Sees("A gift, because you are here again.");
  Waits(1);
  Looks("welcome back");
  Taps("Go there");
  GetsItem(coupon, 1);
  Waits(2);
  Looks("way to the wheel");
  // "Go there" only leads the view to the building; the window of the wheel opens by a tap on it.
  Taps(Footprint(Added()));
  Sees("Spin");
  // The cards were read before the restart, and that must have been remembered.
  CHECK_FALSE(CanSee(Named("Rules/Card/Next")));
  Taps("A coupon");  // for a film
  Sees("You have won!", 20);
  Waits(0.5f);
  Looks("film");
  Taps("Collect");
  // The coupon of the welcome gift is still there, since this turn was paid for with a film; the
  // prize makes it two.
  GetsItem(coupon, 2);
  Waits(0.5f);
  Looks("after the film");
  Taps(Named("Content/Help"));
  Waits(0.5f);
  Looks("help");
}

TEST_CASE_FIXTURE(Mayor, "stickerbook: who has pasted everything wins the last gift and the last page") {
  // Everything is won but the end: pages 1 and 2 are paid and the third is not, gifts 1 to 3 are
  // paid, and the fourth is the current one with a score of 30.
  Begins({.level = 20, .diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject book = Vestra::SectionOf(city, "stickerbook");
            book.Set("locked", false);
            for (const char* list : {"achieved_stickers", "learned_stickers"})
              book.Set(list, JsonArray::Of(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
            book.Set("awarded_collections", JsonArray::Of(1, 2));
            book.Set("awarded_stages", JsonArray::Of(1, 2, 3));
            book.Set("current_stage", 4);
            book.Set("stage_score", 30);
          }});
  Taps(Named("StickerBook"));
  Sees("Your next gift");
  Waits(1);
  Taps(Named("Stage/Gift"));
  Taps(Named("StickerbookAwardWindow(Clone)/Yes"));
  SeesNoWindow();
  // He began with no diamonds, so this is the stage gift alone. The last page then adds 30, which
  // makes the 55 below.
  Gets(AwardType::cash, 25);
  Taps(Named("StickerBook"));
  Taps("Legends");
  Waits(1);
  Looks("last page");
  Taps("Collect");
  Taps(Named("StickerbookAwardWindow(Clone)/Yes"));
  SeesNoWindow();
  Gets(AwardType::cash, 55);

  Restarts();
  Taps(Named("StickerBook"));
  // With the last gift taken there is no next one to announce, and this text has to stand in its
  // place after a restart, too.
  Sees("Every gift in this book is yours!");
  CHECK_FALSE(CanSee("Your next gift"));
  Waits(1);
  Looks("all gifts");
}

TEST_CASE_FIXTURE(Mayor, "contest: the winner opens a chest, and its prizes are his once") {
  Begins({.diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject contest = Vestra::ServerContent("leaderboard.json");
            // Times are counted in seconds, so 1 is long past: the contest has ended before the
            // game starts, and its chest is waiting at once.
            for (const char* time : {"start", "awardTime", "expire"}) contest.Set(time, 1);
            contest.Set("id", 7);
            Vestra::ListOf(city, "leaderboards").Add(contest);
          }});
  Waits(1);
  Looks("chest");
  Taps("Open");
  Sees("+ 30");
  Looks("open");
  // The open chest already shows "+ 30", but the diamonds count only after "Collect".
  CHECK(Has(AwardType::cash) == 0);
  Taps("Collect");
  Gets(AwardType::cash, 30);
  Waits(1);
  Looks("result");
  PressesBack();
  SeesNoWindow();
  Restarts();
  // The contest is still in the past after the restart, so only the remembered collecting keeps
  // the chest from coming again.
  SeesNoWindow();
  CHECK(Has(AwardType::cash) == 30);
}

TEST_CASE_FIXTURE(Mayor, "contest: one who is overtaken in the last hour gets the second prize") {
  Begins({.diamonds = 0, .city = [](const JsonObject& city) {
            const JsonObject contest = Vestra::ServerContent("leaderboard.json");
            const std::int64_t now = Vestra::ServerSeconds();
            // The contest has run for 71 hours and pays in one. The 61 minutes that pass below go
            // one minute beyond that, while its expiry is still almost 23 hours off.
            contest.Set("start", now - 71 * 3600);
            contest.Set("awardTime", now + 3600);
            contest.Set("expire", now + 24 * 3600);
            contest.Set("score", 445);
            contest.Set("id", 7);
            Vestra::ListOf(city, "leaderboards").Add(contest);
          }});
  const GroupLeaderboard& board = *TheProfile().LeaderboardsController->Leaderboards.front();
  // Ranks are worked out anew at each call, so the same question gives 1 before the last hour and
  // 2 after it.
  const auto rank = [&] { return board.GetRankByPlayerId(*TheProfile().PlayerId); };
  CHECK(rank() == 1);
  LetsPass(TimeSpan::Minutes(61));
  Taps("Open");
  CHECK(rank() == 2);
  Waits(1);
  Looks("second prize");
  Taps("Collect");
  Waits(1);
  Looks("result of the second");
  // The second prize is 10, where the winner of the case above gets 30.
  Gets(AwardType::cash, 10);
}

TEST_CASE_FIXTURE(Mayor, "contest: a rival who is no friend any more keeps his name") {
  Begins({.city = [](const JsonObject& city) {
    const JsonObject contest = Vestra::ServerContent("leaderboard.json");
    contest.Set("id", 7);
    Vestra::ListOf(city, "leaderboards").Add(contest);
  }});
  auto& board = *TheProfile().LeaderboardsController->Leaderboards.front();
  const int rival = board.Scores.at(5).PlayerId;  // below the winners
  SocialController& social = TheSocial();
  // Friends are not known at once after the start, and the next line would reach into nothing
  // without this wait.
  WaitsUntil("he is known", [&] { return static_cast<bool>(social.GetFriendById(rival)); });
  // The name is copied before the friend is removed, because afterwards he can no longer be asked
  // for it.
  const std::string name = social.GetFriendById(rival)->Name();
  social.GetFriendById(rival)->Remove();
  // The window may be opened only now: while he is still known, his name could come from the list
  // of friends and the case would prove nothing.
  WaitsUntil("he is forgotten", [&] { return !social.GetFriendById(rival); });
  TheWindows().OpenWindowOnTop(LeaderboardWindow::Data(board));
  Sees(name);
  Waits(1);
  TapsAtOnce(name);
  Sees(Named("MakeFriendsWindow(Clone)"));
}

// No tutorial and no building of today's town opens these two.
TEST_CASE_FIXTURE(Mayor,
                  "newcomer's gift: is fetched when he takes it; the fire station tells about itself") {
  Begins({.diamonds = 0});
  TheWindows().OpenWindowOnTop(TutorialGiftWindow::PATH_PREFAB,
                               TutorialGiftData{.DescriptionKey = "#TUTORIAL_GIFT_TEXT"});
  Sees("A gift for you");
  Waits(0.5f);
  Looks("gift");
  Taps("Collect");
  SeesNoWindow();
  Gets(AwardType::cash, 5);
  // The result of the lookup is used at once, so the city of a new game has to contain an entity
  // with the id 11.
  const auto house = Ptr<Entity>(*OwnCity().GetEntityByEntityId(11));
  TheWindows().OpenWindowOnTop(RescueStationWindow::PATH_PREFAB, house);
  Sees("Fire station");
  Waits(0.5f);
  Looks("station");
}
