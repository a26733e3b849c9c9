#pragma once

#include "city/quests/bingo/bingo_table.h"
#include "city/quests/slots/random_quest.h"

namespace Ostrel {

// One task, for which the server draws a number of its letter. Its id is that of its slot.
class BingoQuest final : public RandomQuest {
 public:
  explicit BingoQuest(const platform::JsonObject& json);

  const BingoLetter Letter;
  bool GettingAward = false;  // it has paid, and claims a cell
  Ostrel::Exercise& Exercise() const { return *Exercises.at(0); }

  platform::Event<> OnGetAward;
  platform::Event<int> OnFinished;  // the number

  void FinishQuest() override;
  platform::Stream<PayResult> ObserveSkipQuest(std::optional<int> boosterId,
                                               platform::SignalStream cancelObservable);

 private:
  void ExerciseChanged(Ostrel::Exercise& exercise, bool finished) override;
  void HandleOnDropped(bool manually) override;
  void Skip(const OnSkipEventArgs& paid);
  void TakeAwards();
  void OnNumberDrawn(const platform::JsonObject& answer);
};

// Asks for diamonds or a booster in the way that all of the bingo does.
platform::Stream<PayResult> PayInBingo(platform::Ptr<Resource> price, platform::SignalStream cancel);

}  // namespace Ostrel
