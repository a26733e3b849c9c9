/*
 * Plays the game as a beginner would: he touches what is lit or pointed at, answers windows, and
 * goes to and fro between board and city. PlaysOn() is one round of his day and rests on GoesTo(),
 * which works through whatever is in the way by means of Answers(). Each touch or pull is counted
 * in touches_, and FailsIfStuck() ends the journey when touches or days bring no change.
 * NotesTime() shares the time out by level, into play and waiting, for Reports() and for the
 * diary, from which GoesOnFrom() can take up a kept game.
 */
#include "journeys/kit/newcomer.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "city/map/input/input_manager_middle_man.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/reach.h"
#include "journeys/kit/screen.h"
#include "merge/board/merge_board_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/files/files.h"
#include "platform/scenes/scene.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/graphic.h"
#include "savedata/document/user_data.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;

// KeepsMilestone() writes it beside the kept files, and GoesOnFrom() reads it there.
static constexpr const char* diary = "diary.txt";

// --- His hands

void Newcomer::Touches(Vector2 place) {
  // Noted before the press, since the touch may remove what lies there.
  Remembers(place);
  hand_.MovesTo(place, 0.01f);
  hand_.Presses();
  Hurries(0.03f);
  hand_.LetsGo();
  Hurries(0.03f);
  Passes();
}

// Of the last touches, for who must find out how he came where he is.
void Newcomer::Remembers(Vector2 place) {
  // Older touches are dropped from the front; the rest goes into the message when he is lost or
  // stuck.
  constexpr std::size_t most = 25;
  std::vector<Graphic*> hits;
  EventSystem::HitAll(place, hits);
  deeds_.push_back(Format("{:.0f}, {:.0f} {}", place.x, place.y,
                          hits.empty() ? "the map" : hits.front()->Object().PathText()));
  if (deeds_.size() > most) deeds_.erase(deeds_.begin());
}

// Without a place within reach nothing is touched and the answer is false, so callers can try one
// target after another.
bool Newcomer::TouchesOn(const Target& target) {
  const auto place = PlaceWithinReach(target);
  if (place) Touches(*place);
  return place.has_value();
}

void Newcomer::Pulls(Vector2 from, Vector2 to) {
  hand_.MovesTo(from, 0.01f);
  hand_.Presses();
  Hurries(0.03f);
  hand_.MovesTo(Lerp(from, to, 0.5f), 0.1f);
  Hurries(0.1f);
  hand_.MovesTo(to, 0.1f);
  Hurries(0.3f);
  hand_.LetsGo();
  Hurries(0.03f);
  Passes();
}

// Touches() and Pulls() both end here, which makes touches_ the measure that FailsIfStuck() goes
// by.
void Newcomer::Passes() {
  for (int frame = 0; frame < 3; ++frame) Hurries(0.3f);
  ++touches_;
}

// To a button. What it shows on the map and on the board he finds by himself.
bool Newcomer::FollowsHand() {
  const auto button = ButtonPointedAt();
  if (!button) return false;
  TouchesOn(*button);
  Waits(0.5f);
  return true;
}

bool Newcomer::SaysYes(bool isWindow) {
  const Named ok{"Buttons/Ok"};
  // This has to be asked before the button is touched: with something in hand on the map, Ok is
  // left to PutsDown().
  if (IsWithinReach(ok) && Ostrel::MapInput().HaveSomethingInHand()) {
    PutsDown();
    return true;
  }
  if (TouchesOn(ok)) return true;
  // The map and the board have words of their own.
  for (const Target& answer : {Target(Named("RemoveObstaclesWindow(Clone)/Yes")), Target("Hand in"),
                               Target("Go on"), Target("Collect"), Target("Later"), Target("Skip")}) {
    if (isWindow && TouchesOn(answer)) return true;
  }
  return Ostrel::TheTutorials().IsActive() && TouchesOn(Named("Prices/Coins"));  // of land
}

// Counts the tries from 0 again whenever the light has moved by more than 30 pixels, or come or
// gone that far from the default place. If it jumps at try 6, that try gives 0 and the next one 1,
// so each new light gets the whole series of attempts.
int Newcomer::TriesAtThisLight(int tries) {
  constexpr float sameLight = 30;  // a citizen may walk in it
  const auto& guide = Ostrel::TheTutorials();
  const Vector2 before = light_.value_or(Vector2());
  light_ = guide.IsActive() && guide.Hole->Object().IsActive() ? std::optional(MiddleOfHole()) : std::nullopt;
  if (Distance(before, light_.value_or(Vector2())) > sameLight || tries == 0) firstTry_ = tries;
  return tries - firstTry_;
}

bool Newcomer::FollowsLight(int tries) {
  constexpr float lower[] = {0, -45, -45};  // what the hand shows stands at the foot of the light
  if (!light_) return false;
  // Places count from below, so -45 is further down. Try 0 touches the middle, try 1 the foot, and
  // try 2 holds the foot. The table has no fourth entry: Answers() must not call this when tries %
  // 4 is 3.
  const Vector2 place = *light_ + Vector2(0, lower[tries % 4]);
  if (tries % 4 == 2)
    Holds(place, 1);  // some things want to be held
  else
    Touches(place);
  return true;
}

// The lesson goes on in the city, or is about the zoom.
bool Newcomer::TriesSomethingElse(int tries) {
  if (!Ostrel::TheTutorials().IsActive()) return false;
  // It gets here with 3, 7, 11 and so on, so the wheel turns by 4 at try 3, by -4 at try 7, and so
  // on in turn.
  if (!TouchesOn(Named("MoveToLobbyHUDButton"))) TurnsWheel(Vector2(270, 480), tries % 8 < 4 ? 4 : -4);
  return true;
}

// Goes from the likeliest answer to the last resort: a yes, then the light or the pointing hand,
// and closing the window at the end. Each fourth try at the same light goes to
// TriesSomethingElse() instead.
bool Newcomer::Answers(bool isWindow, int tries) {
  tries = TriesAtThisLight(tries);
  if (SaysYes(isWindow)) return true;
  const bool wasInVain = tries % 4 == 3;
  if (wasInVain ? TriesSomethingElse(tries) : FollowsLight(tries) || (isWindow && FollowsHand())) return true;
  return isWindow && TouchesOn(Named("Close"));
}

// From wherever he is. The two buttons lead from one game to the other.
void Newcomer::GoesTo(bool toBoard) {
  // The goal is known by the button that leads away from it: he is at the board when the way to
  // the city is within reach.
  const Named goal{toBoard ? "MoveToLobbyHUDButton" : "ButtonBoardMain"},
      wayThere{toBoard ? "ButtonBoardMain" : "MoveToLobbyHUDButton"},
      wayHome{"HomeButton"};  // from a friend, or from an expedition
  for (int tries = 0;; ++tries) {
    const bool isThere = IsWithinReach(goal), isElsewhere = IsWithinReach(wayThere);
    const bool isAsked = IsWithinReach(Named("Buttons/Ok")) || Ostrel::TheTutorials().IsActive();
    // Being there is not enough while a question or a lesson is open, as it would get in the way
    // of what comes next.
    if (isThere && !isAsked) return;
    if (tries > 100) {
      Looks("lost");
      FAIL("nothing leads to the ", toBoard ? "board" : "city", "\n", DescribeScreen(), "\nhe touched\n  ",
           Joined(deeds_, "\n  "));
    }
    // With neither button within reach, something must lie over them, and that is taken for a
    // window. Questions are answered before he tries to move on.
    const bool getsOn = Answers(!isThere && !isElsewhere, tries) || TouchesOn(wayThere) || TouchesOn(wayHome);
    // Back is pressed at tries 7, 15 and so on, and only if nothing else could be touched.
    if (!getsOn && tries % 8 == 7) PressesBack();
    Waits(0.5f);
  }
}

// --- His day

void Newcomer::PlaysOn() {
  constexpr TimeSpan betweenVisits = TimeSpan::Minutes(5);
  GoesToBoard();
  FailsIfStuck();
  KeepsMilestone();
  if (MergeBoardController::Current() != MergeBoardIdent::Main) return TendsCity();  // a feast can wait
  const bool isBusy = PlaysBoard();
  NotesTime(&Time::played);
  // While the board keeps him busy, he looks after the city at most once in five minutes.
  if (isBusy && DateTime::Now() - lastTended_ < betweenVisits) return;

  // Taken before he tends the city, to see below whether that changed anything. If it did not and
  // the board had nothing for him either, he waits.
  const std::string before = DescribeCity();
  TendsCity();
  NotesTime(&Time::played);
  if (!HasOrders() || (!isBusy && DescribeCity() == before)) IsPatient();
}

// At first he stays and looks at the clock. Later he comes back when there is something to do.
void Newcomer::IsPatient() {
  const DateTime now = DateTime::Now();
  const bool isFirstHour = now - began_ < TimeSpan::Hours(1);
  // One minute in the first hour; later ten if there are orders and energy to work with, otherwise
  // an hour.
  const int minutes = isFirstHour ? 1 : HasOrders() && TheSave().GetEnergy() > 0 ? 10 : 60;
  if (isFirstHour) earlyWaits_ += Format(" {:.0f}", (now - began_).TotalMinutes());
  LetsPass(TimeSpan::Minutes(minutes));
  // Touches from before the wait no longer count as made in vain.
  touchesBefore_ = touches_;
  NotesTime(&Time::waited);
}

void Newcomer::NotesTime(float Time::* kind) {
  if (std::getenv("DIARY")) WritesDiary();
  // The whole span since the last note goes to the level he has now, even if he reached it in
  // between. Callers must therefore note the play before a wait begins, or it would be booked as
  // waiting.
  Time& time = times_[TheSave().Level.Get()];
  time.*kind += static_cast<float>((DateTime::Now() - noted_).TotalMinutes());
  time.richest = std::max(time.richest, TheSave().GetGold());
  noted_ = DateTime::Now();
}

void Newcomer::KeepsMilestone() {
  const char* const folder = std::getenv("KEEP");
  const auto orders = TheOrders().GetCompletedIds().Get().size();
  // Orders are rounded down to tens, so level 7 with 37 orders gives "level_07_orders_30", and a
  // new milestone comes with each level or each ten orders.
  const std::string milestone = Format("level_{:02}_orders_{:02}", TheSave().Level.Get(), orders / 10 * 10);
  // Without a folder milestone_ is left as it is. Otherwise it is replaced at once, so each
  // milestone is kept when it is reached and not at every round.
  if (!folder || std::exchange(milestone_, milestone) == milestone) return;
  KeepsFiles(InFolder(folder, milestone));
  std::string times = Format("{}", touches_);
  for (const auto& [level, time] : times_)
    times += Format("\n{} {} {} {}", level, time.played, time.waited, time.richest);
  WriteFile(InFolder(folder, milestone + "/" + diary), times);
}

void Newcomer::GoesOnFrom(const std::string& files) {
  Begins({.files = files});
  // Reads what KeepsMilestone() wrote, in the same order: the touches, then level, play, waiting
  // and most coins in each line. "412" and "3 12.5 4 250" give 412 touches and, for level 3, 12.5
  // minutes of play, 4 of waiting and 250 coins.
  std::istringstream times(ReadFile(InFolder(files, diary)));
  times >> touches_;
  touchesBefore_ = touches_;
  Time time;
  for (int level = 0; times >> level >> time.played >> time.waited >> time.richest;) times_[level] = time;
  // Both clocks start now, so that the time before is neither booked to a level nor taken for
  // standing still.
  noted_ = lastProgress_ = DateTime::Now();
}

void Newcomer::WritesDiary() {
  std::fputs(Format("{:.0f} min: {} touches, level {}, {} orders, {} energy{}; {}\n",
                    (DateTime::Now() - began_).TotalMinutes(), touches_, TheSave().Level.Get(),
                    TheOrders().GetCompletedIds().Get().size(), TheSave().GetEnergy(),
                    DescribeCity().substr(3, 160), deeds_.empty() ? "" : deeds_.back())
                 .c_str(),
             stderr);
}

// When nothing that he does changes anything, or he has got no further for days.
void Newcomer::FailsIfStuck() {
  constexpr int mostInVain = 60;
  const std::string all = DescribeBoard() + DescribeCity();
  // Any change on the board or in the city starts the count anew: if the last one came at touch
  // 200, he is stuck at 260.
  if (std::exchange(last_, all) != all) touchesBefore_ = touches_;
  const std::string progress =
      Format("{} {} {}", TheSave().Level.Get(), TheOrders().GetCompletedIds().Get().size(),
             Ostrel::TheQuests().FinishedQuests.size());
  // A second, slower measure: things may go on changing without a new level, order or quest, and
  // after four days of that he fails as well.
  if (std::exchange(progress_, progress) != progress) lastProgress_ = DateTime::Now();
  if (touches_ - touchesBefore_ < mostInVain && DateTime::Now() - lastProgress_ < TimeSpan::Days(4)) return;
  Looks("stuck");
  FAIL("he gets no further", all, DescribeScreen(), "\nhe touched\n  ", Joined(deeds_, "\n  "));
}

void Newcomer::Reports() {
  // What a window still holds is not his yet. One may have opened in the city as he left.
  GoesToCity();
  Waits(2);
  GoesToCity();
  GoesToBoard();
  std::string table;
  for (const auto& [level, time] : times_)
    table += Format("\n  level {}: {:.0f} minutes of play, {:.0f} of waiting, at most {} coins", level,
                    time.played, time.waited, time.richest);
  MESSAGE(touches_, " touches", table, "\n  waits in the first hour, at its minutes:", earlyWaits_,
          "\n  orders ", TheOrders().GetCompletedIds().Get().size(), DescribeTrips(), DescribeCity());
}

}  // namespace Journeys
