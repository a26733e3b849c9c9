#pragma once

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"

namespace Ostrel {
class BuildingEntity;
}

namespace Vestra {

class ScreenController;

// The player meets one new thing at a time. Whatever opens by itself, in the town or in the garden, waits
// here for its turn:
//
//   co_await Attention::Turn();        // news of an event, a gift that he has left, a conversation
//
// It comes when he has ended what he is at: the building that he has begun stands, and its reward is his.
// After a lesson, a new level or other news he plays for a while first; "News_SecondsBetween" of the settings
// says how long. Only what greets him after a start comes in a row.
//
//   co_await Attention::OffersTurn();  // whatever costs money
//   if (HasBoughtIt()) co_return;      // he may have been faster
//   Attention::TakeOffersTurn();
//
// Offers keep their distance. They come in a lull, from a certain level on, never as the first thing that a
// start brings, not right after two greetings, and with a long pause after the last one. The rows "Offers_"
// of the settings say how long.
class Attention final : public platform::Counted {
 public:
  static inline platform::Ref<Attention> Instance;  // of this start
  Attention();

  static bool IsFree();  // no window, lesson or conversation is before him, and he holds no building
  static bool IsCalm();  // and he has ended what he is at, and has played for a while
  static platform::Task<> Turn();
  static void TakeTurn();  // for those who look for themselves whether it is calm: something new begins now

  static bool IsOffersTurn();                             // on a board, too
  static platform::Task<> OffersTurn(float lull = 2.5f);  // the seconds decide who goes first
  static void TakeOffersTurn();                           // it opens now, so the next one has to wait

  // At most two windows greet him beside his daily bonus. What is due besides waits for later starts.
  static bool IsGreeted();
  // For what also has a button: after two greetings it waits until he comes back from a board.
  static platform::Task<> LaterTurn();

 private:
  platform::Task<> WatchSites();
  bool IsBuilding() const;
  platform::Task<> LetHimPlay(bool isGreeting);

  platform::Need<ScreenController> screens_;
  platform::DateTime start_;
  platform::Ref<Ostrel::BuildingEntity> site_;  // that he has begun or gone on with since the start
  platform::DateTime workStart_;
  int windows_ = 0;    // of both games, that he has closed since the start
  int greetings_ = 0;  // the same without the daily bonus, and without a picture that leads on to a window
  int rests_ = 0;      // from news, that are not over yet
  bool hasPlayed_ = false;  // on a board, since the start
};

}  // namespace Vestra
