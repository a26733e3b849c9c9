#pragma once

#include <optional>

#include "platform/container/container.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/stream/stream.h"

namespace Vestra {

class UserData;

// Keeps the cloud's copy of the save near the live one, with few uploads: at the first change after a quiet
// time, when it is quiet again, when the player leaves, and soon after somebody has asked. What fails is soon
// tried again, since he may leave in a way that sends nothing. A device on which nothing was done stays
// silent: another one may have gone on.
class UserProfileSaveServerController final
    : public platform::Implements<platform::IInitialize, platform::IDispose> {
 public:
  static inline platform::Ref<UserProfileSaveServerController> Instance;  // the latest, until its scene ends
  static constexpr float Interval = 300;                                  // seconds

  UserProfileSaveServerController();
  // Without a player's identifier there are no uploads, also when it comes later.
  void Initialize() override;
  void Dispose() override { Instance = nullptr; }

  void RequestAsync() { requests_.Send({}); }
  void SetState(bool async) { sending_ = async; }  // off: what happens meanwhile is not sent
  void Hold(bool on) { isHeld_ = on; }  // the same while he chooses between saves, even if he looks away
  bool IsSending() const { return sending_ && !isHeld_; }
  void SendToServer();
  void SendNews();  // when he leaves: another device may go on from here
  bool IsUploading() const { return uploading_ && uploading_->Running(); }

  // The save has changed, maybe several times a frame.
  static platform::Stream<platform::Nothing> ObservableUserDataChanged(const UserData& save);
  static platform::Stream<platform::Nothing> ObservableBoardsChanged(const UserData& save);  // and the bag

 private:
  bool HasNews() const;
  platform::Task<> Upload();

  platform::Need<UserData> userData_;
  platform::Subject<platform::Nothing> requests_, failures_;
  platform::Ptr<platform::Job> uploading_;
  bool sending_ = true;
  bool isHeld_ = false;
  bool hasPlayer_ = false;
  std::optional<platform::DateTime> sent_;  // the last deed that the cloud knows of
};

}  // namespace Vestra
