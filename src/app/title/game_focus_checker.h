#pragma once

#include <optional>

#include "backend/saves/nakama_storage_api.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "ui/popups/indicator.h"

namespace Vestra {

class UserData;

// When the player comes back to the program after a while, or to a screen that he has left open, his game may
// have gone on elsewhere: then it begins anew from the title. The cloud loses nothing by a look too few,
// since it refuses to replace a save that this device has not seen. But only a look before his first deed
// spares him the question which game is his.
class GameFocusChecker final : public platform::Implements<platform::IInitialize, platform::IDispose> {
 public:
  static constexpr platform::TimeSpan TimeWaitTitle = platform::TimeSpan::Hours(4);  // from then on always
  static constexpr platform::TimeSpan TimeSkip = platform::TimeSpan::Minutes(3);     // before that he goes on
  // Hardly anybody has played on another device before that. Later a look follows while he goes on.
  static constexpr platform::TimeSpan TimeToChangeDevices = platform::TimeSpan::Seconds(40);

  void Initialize() override;
  void Dispose() override;

  platform::Task<bool> IsLatestLocalData();
  platform::Task<> MoveToTitle();

 private:
  void Leave();
  platform::Task<> ComeBack();
  void OnTouch();
  void LookAfter(platform::TimeSpan absence);
  platform::Task<> LookElsewhere();
  platform::Task<NakamaStorageApi::Loaded> LoadFromCloud();
  bool MayGoOnFrom(const NakamaStorageApi::Loaded& cloud) const;
  platform::Task<> HoldTouches();
  void Stay();
  static void SetSaving(bool on);  // by itself, on the device and to the cloud

  platform::Need<IIndicator> _indicator;
  platform::Need<UserData> _userData;
  std::optional<platform::DateTime> _back;  // since when the program is in the background
  platform::Ptr<platform::Tie> _disposable;
  platform::Ptr<platform::Job> comingBack_, looking_;
  platform::DateTime touched_;
  platform::TimeSpan absence_;  // the longest since the cloud's last answer, also when he looks away again
  bool isCloudSilent_ = false;  // it gave no answer the last time
};

}  // namespace Vestra
