#pragma once

#include "backend/logins/login_platform_controller.h"

namespace platform {
class AppleSignIn;
}

namespace Vestra {

// Signing in with Apple, on devices that offer it.
class LoginPlatformApple final : public Singleton<LoginPlatformApple> {
 public:
  platform::Task<PlatformLogin> LoginApple();

 protected:
  void OnMade() override;

 private:
  platform::Ptr<platform::AppleSignIn> manager_;  // empty where it is not offered
};

}  // namespace Vestra
