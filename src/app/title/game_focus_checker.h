#pragma once

#include <optional>

#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "ui/popups/indicator.h"

namespace Vestra {

class UserData;

// When the player comes back to the program after a while, or to a screen that he has left open, his game may
// have gone on elsewhere: then it begins anew from the title.
class GameFocusChecker final : public platform::Implements<platform::IInitialize, platform::IDispose> {
 public:
  static constexpr platform::TimeSpan TimeWaitTitle = platform::TimeSpan::Hours(4);  // from then on always
  static constexpr platform::TimeSpan TimeSkip = platform::TimeSpan::Minutes(3);     // before that never

  void Initialize() override;
  void Dispose() override;

  platform::Task<bool> IsLatestLocalData();
  platform::Task<> MoveToTitle();

 private:
  void Leave();
  platform::Task<> ComeBack();
  void OnTouch();
  platform::Task<> LookElsewhere();
  platform::Task<platform::Ptr<UserData>> LoadFromCloud();
  platform::Task<> HoldTouches();
  void Stay();
  static void SetSaving(bool on);  // by itself, on the device and to the cloud

  platform::Need<IIndicator> _indicator;
  platform::Need<UserData> _userData;
  std::optional<platform::DateTime> _back;  // since when the program is in the background
  platform::Ptr<platform::Tie> _disposable;
  platform::Ptr<platform::Job> comingBack_, looking_;
  platform::DateTime touched_;
  bool isLookDue_ = false;  // until the cloud has answered, also when he looks away meanwhile
};

}  // namespace Vestra
