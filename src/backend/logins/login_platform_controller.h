#pragma once

#include "core/results/singletons.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"

namespace Vestra {

ENUM(PlatformLoginType, Google = 1, Apple, Facebook);

// What a platform tells after a log-in. Without an id nobody has logged in.
struct PlatformLogin {
  std::string id;
  std::string token;
};

// With which account of another platform the player has signed in: at most one.
class LoginPlatformController final : public Singleton<LoginPlatformController> {
 public:
  static constexpr std::string_view KeyGoogleId = "GoogleId";  // in the save file
  static constexpr std::string_view KeyFacebookId = "FaceBookId";
  static constexpr std::string_view KeyAppleId = "AppleId";

  std::string GoogleId, FacebookId;
  std::string AppleId() const { return {}; }  // of other devices

  bool IsLogin() const { return !GoogleId.empty() || !FacebookId.empty(); }
  std::string_view CurrentPlarformType() const;  // "Facebook", "Google" or nothing
  std::string CurrentPlatformId() const { return FacebookId.empty() ? GoogleId : FacebookId; }

  void LogoutAll();
  void SetGoogleId(std::string id);
  void SetFacebookId(std::string id);
  void SetAppleId(std::string id);  // only the file keeps it

  // These ask the player. They wait as long as he does.
  platform::Task<PlatformLogin> LoginGoogle();  // not offered: nobody logs in
  platform::Task<PlatformLogin> LoginFacebook();
  platform::Task<PlatformLogin> LoginApple();

 protected:
  void OnMade() override;

 private:
  void Enter(std::string_view key, std::string id);
};

LoginPlatformController& TheLogins();

}  // namespace Vestra
