#include "backend/logins/login_platform_controller.h"

#include "core/constants/environment.h"
#include "platform/data/key_value_file.h"

namespace Vestra {

using namespace platform;

namespace {

KeyValueFile& File() { return SaveFile(Defines::OBSCURED_SAVE_FILE); }

}  // namespace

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

void LoginPlatformController::Enter(std::string_view key, std::string& field, std::string id) {
  LogoutAll();
  field = std::move(id);
  File().Set(key, field);
  File().Flush();
}

void LoginPlatformController::SetGoogleId(std::string id) { Enter(KeyGoogleId, GoogleId, std::move(id)); }
void LoginPlatformController::SetFacebookId(std::string id) {
  Enter(KeyFacebookId, FacebookId, std::move(id));
}

}  // namespace Vestra
