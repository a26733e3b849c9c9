#pragma once

#include <string>

#include "city/net/net_status.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

class BaseRequest;
class Network;

// What the player sees of the network: a small sign while it is slow, and in place of the game a screen that
// tells why it has ended.
class PingCanvas final : public platform::Component {
 public:
  static void Describe(platform::Description<PingCanvas>);

  void Init(Network& network);  // from now on it shows what that one tells
  // request: the one that the server did not like.
  void SetStatus(NetStatus newStatus, const std::string& msg = {}, const std::string& exceptionInfo = {},
                 const platform::Ptr<BaseRequest>& request = {});
  static void OpenGDPRWindow();
  void UnloadGame();  // for a screen that stands in its place

 private:
  void OnWake() override;
  void ProcessError(const std::string& msg, const std::string& exceptionInfo, const std::string& request);
  void ShowErrorScreen(const std::string& msg, const std::string& request);
  void ShowSlowPing(bool shown);

  platform::Ref<platform::SceneObject> WaitPing;
  bool isInited = false;
  NetStatus status = NetStatus::Normal;
};

}  // namespace Ostrel
