#pragma once

#include <string>

#include "city/net/net_status.h"
#include "platform/object/scene_object.h"

namespace Ostrel {

// What the player sees of the network: a small sign while it is slow, and in place of the game a screen that
// tells why it has ended.
class PingCanvas final : public platform::Component {
 public:
  static void Describe(platform::Description<PingCanvas>);

  // request: the names of what was asked of the server, when it did not like that.
  void SetStatus(NetStatus newStatus, const std::string& msg, const std::string& exceptionInfo = {},
                 const std::string& request = {});

 private:
  void OnWake() override;
  void ProcessError(const std::string& msg, const std::string& exceptionInfo, const std::string& request);
  void ShowErrorScreen(const std::string& msg, const std::string& request);
  void ShowSlowPing(bool shown);
  void UnloadGame();

  platform::Ref<platform::SceneObject> WaitPing;
  NetStatus status = NetStatus::Normal;
};

}  // namespace Ostrel
