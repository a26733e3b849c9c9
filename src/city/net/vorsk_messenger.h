#pragma once

#include <deque>
#include <map>

#include "city/social/social_controller.h"
#include "core/time/timer_manager.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"

namespace platform {
class SocketIo;
}

namespace Ostrel {

class NetworkController;

// Messages that the server sends by itself: what friends do, gifts, news. Those that come before the player
// is logged in wait until he is.
class VorskMessenger final : public platform::Counted {
 public:
  INNER_ENUM(MessageType, remove_friend, decline_request, sent_request, wake_up, accepted_request, accept,
             create, assist_key, imessage);
  static constexpr platform::TimeSpan DeltaTime = platform::TimeSpan::Minutes(1);

  explicit VorskMessenger(NetworkController& session);
  ~VorskMessenger() override;

  // With the answer that opened the session. One that names no push service starts nothing.
  void Init(const platform::JsonObject& profile);
  void Dispose();

  template <class Owner, class F>
  void Subscribe(MessageType type, Owner&& owner, F handler) {
    Actions[type].Add(owner, std::move(handler));
  }

  platform::Event<> OnUpdateData;  // messages may have been lost: read everything anew
  static inline platform::Event<> DEBUG_OnConnectionFail, DEBUG_OnConnected;

 private:
  platform::Task<> LookUp(std::string lookupHost);
  void Connect();
  void Disconnect();
  void OnError();
  void StartTimer();
  void OnTimer();
  void OnMessage(std::string_view event, const platform::JsonArray& arguments);
  void Dispatch(const platform::JsonObject& pushed);
  void OnGameLoaded();
  void OnLoggedIn(Socials network, bool success);

  platform::Ref<NetworkController> session_;
  std::map<MessageType, platform::Event<platform::JsonObject>> Actions;
  platform::JsonObject authArgs;
  std::string socketHost;
  platform::Ptr<platform::SocketIo> socket_;
  platform::Ptr<Vestra::TimerManager::Timer> timer;
  bool needUpdate = false;
  bool inError = false;
  bool tryingConnect = false;
  bool readyForActions = false;
  std::deque<platform::JsonObject> savedMessages;
};

}  // namespace Ostrel
