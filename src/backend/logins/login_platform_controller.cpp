/*
 * Remembers which account the player signed in with, in memory and in the save file, and runs the
 * log-ins of the platforms. A log-in only returns an id and a token; nothing is remembered until
 * the caller passes the id to a setter. The setters go through Enter, which forgets the old
 * account first.
 */
#include "backend/logins/login_platform_controller.h"

#include "backend/logins/login_platform_apple.h"
#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"

namespace Vestra {

using namespace platform;

namespace {

KeyValueFile& File() { return SaveFile(Defines::OBSCURED_SAVE_FILE); }

}  // namespace

// An Apple id in the file is not loaded, so it doesn't count as a log-in after a restart.
void LoginPlatformController::OnMade() {
  GoogleId = File().GetText(KeyGoogleId);
  FacebookId = File().GetText(KeyFacebookId);
}

std::string_view LoginPlatformController::CurrentPlarformType() const {
  if (!FacebookId.empty()) return "Facebook";
  return GoogleId.empty() ? "" : "Google";
}

void LoginPlatformController::LogoutAll() {
  GoogleId.clear();
  FacebookId.clear();
  for (const std::string_view key : {KeyGoogleId, KeyAppleId, KeyFacebookId}) File().Delete(key);
}

void LoginPlatformController::Enter(std::string_view key, std::string id) {
  // Clearing first keeps it to one account: "g" for Google after "f" for Facebook leaves just "g".
  // The id is a value, so it survives even if it came from a member cleared here.
  LogoutAll();
  if (key == KeyGoogleId) GoogleId = id;
  if (key == KeyFacebookId) FacebookId = id;
  File().Set(key, id);
  File().Flush();
}

void LoginPlatformController::SetGoogleId(std::string id) { Enter(KeyGoogleId, std::move(id)); }
void LoginPlatformController::SetFacebookId(std::string id) { Enter(KeyFacebookId, std::move(id)); }
void LoginPlatformController::SetAppleId(std::string id) { Enter(KeyAppleId, std::move(id)); }

Task<PlatformLogin> LoginPlatformController::LoginGoogle() {
  co_await NextFrame();
  co_return PlatformLogin();
}

Task<PlatformLogin> LoginPlatformController::LoginFacebook() {
  const Ptr<Facebook> facebook = Services::Instance()->facebook;
  // A player whom Facebook knows already isn't asked again.
  if (!facebook->IsLoggedIn()) {
    const auto answer = co_await facebook->LogIn("public_profile");
    if (answer.cancelled || !answer.error.empty()) co_return PlatformLogin();
  }
  const auto& token = facebook->CurrentToken();
  // The token can be missing even without an error, and then nobody has logged in.
  co_return token ? PlatformLogin{token->userId, token->text} : PlatformLogin();
}

Task<PlatformLogin> LoginPlatformController::LoginApple() {
  return LoginPlatformApple::Instance->LoginApple();
}

LoginPlatformController& TheLogins() { return *LoginPlatformController::Instance; }

}  // namespace Vestra
