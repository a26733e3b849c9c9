#pragma once

#include "core/results/singletons.h"

namespace Vestra {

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

 protected:
  void OnMade() override;

 private:
  void Enter(std::string_view key, std::string& field, std::string id);
};

}  // namespace Vestra
