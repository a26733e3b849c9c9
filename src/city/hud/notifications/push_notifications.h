#pragma once

#include <string>

#include "core/constants/city_game.h"
#include "core/results/singletons.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// Passes on the address under which a server can push messages to this device.
class AndroidNotificationsControllerImpl final : public platform::Component {
 public:
  static void Describe(platform::Description<AndroidNotificationsControllerImpl>);
  static constexpr Ostrel::Platform Platform = Platform::Android;
  static constexpr std::string_view PlatformApplicationAnr = "#vestra_PlatformApplicationAnr",
                                    IdentityPoolId = PlatformApplicationAnr;

  platform::Stream<std::string> TokenObservable() const { return TokenSubject; }  // each new one

 private:
  void OnStart() override;
  void OnTokenReceived(const std::string& token);

  std::string currentToken;
  platform::Subject<std::string> TokenSubject;
};

// Keeps the object that a push service of another kind is started by.
class NotificationsController final : public Vestra::SingletonBehaviour<NotificationsController> {
 public:
  static void Describe(platform::Description<NotificationsController>);

 private:
  platform::Ref<platform::SceneObject> AmazonInitializer;
};

// Where a platform demands it, the player is asked here whether he may be followed. This one does not.
class ATTAuth final : public platform::Component {
 public:
  static void Describe(platform::Description<ATTAuth>);
};

// The customer support, which this platform does not have.
class HelpShiftController final : public Vestra::SingletonBehaviour<HelpShiftController> {
 public:
  static void Describe(platform::Description<HelpShiftController>);

  bool HaveUnreadMessages() const { return false; }
  void OnShowFAQsClick() { Unsupported("OnShowFAQsClick"); }
  void OnShowConversationClick() { Unsupported("OnShowConversationClick"); }
  void registerDeviceToken(std::string_view) { Unsupported("registerDeviceToken"); }

 private:
  static void Unsupported(std::string_view operation);
};

}  // namespace Ostrel
