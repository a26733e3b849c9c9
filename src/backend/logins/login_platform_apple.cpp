/*
 * Signs in with Apple where the device supports it; elsewhere manager_ stays empty and a log-in
 * ends at once without an id.
 */
#include "backend/logins/login_platform_apple.h"

#include "platform/device/services.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

void LoginPlatformApple::OnMade() {
  const Ptr<AppleSignIn>& apple = Services::Instance()->apple;
  if (!apple->isSupported) return;
  manager_ = apple;
  EveryFrame().Subscribe(this, [this] { manager_->Update(); });  // its answers come only in there
}

Task<PlatformLogin> LoginPlatformApple::LoginApple() {
  if (!manager_) co_return PlatformLogin();
  // This copy keeps the manager alive while the coroutine waits for the player.
  const Ptr<AppleSignIn> manager = manager_;
  const auto credential = co_await manager->LogIn();
  if (!credential.error.empty()) co_return PlatformLogin();
  co_return PlatformLogin{credential.userId, credential.identityToken};
}

}  // namespace Vestra
