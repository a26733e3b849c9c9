#pragma once

#include "city/config/resource.h"
#include "core/results/singletons.h"
#include "core/time/timer_manager.h"
#include "platform/loop/task.h"

namespace Ostrel {

// Asks the player, once and in a happy moment, to rate the game. The device remembers that it has.
class RateAppController final : public Vestra::SingletonBehaviour<RateAppController> {
 public:
  static void Describe(platform::Description<RateAppController>);
  static constexpr std::string_view APP_RATED_KEY = "APP_ALREADY_RATED";
  static constexpr std::string_view TIMER_END_KEY = "RATE_APP_REQUEST_TIMER_END";
  static constexpr std::string_view LATER_ANSWER_COUNT_KEY = "LATER_ANSWER_COUNT";
  static constexpr int MAX_LATER_ANSWER_COUNT = 2;
  static constexpr platform::TimeSpan ASK_DELAY_LONG = platform::TimeSpan::Hours(48);

  void Init();
  void Check(const Resources& awards);  // of a bingo: something to place is such a moment
  void LaterCountIncrement();

 private:
  void ResumeWaiting();
  void CheckFirstLevel(int level);
  void SetTimer(platform::TimeSpan duration);
  void AskAtNextLevel();
  platform::Task<> ShowRequest();
  platform::Task<> LeadToPrize(int won);
  void OnResult(bool rated);

  platform::Ptr<Vestra::TimerManager::ITimer> timer;
};

}  // namespace Ostrel
