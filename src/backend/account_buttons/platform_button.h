#pragma once

#include "backend/logins/login_platform_controller.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/indicator.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

class UserData;

// In the settings: the player signs in with another platform, and his game is kept with his account there.
class PlatformButton : public platform::Component {
 public:
  static void Describe(platform::Description<PlatformButton>);

 protected:
  void OnStart() override;
  void OnEnable() override;

  virtual void OnClick() = 0;
  virtual PlatformLoginType GetPlatformType() const = 0;
  virtual bool IsLogin() const = 0;
  virtual std::string Type() const = 0;  // as the backend names the platform
  virtual platform::Task<PlatformLogin> Login() = 0;
  virtual void SetId(std::string id) = 0;
  virtual bool TakesClicks() const { return true; }

  platform::Task<> TryLogin();
  void TryLogout();
  void AlreadyLogin() const;

 private:
  platform::Task<bool> AsyncServerOrLog(PlatformLogin login);
  platform::Task<bool> AsyncServer(PlatformLogin login);
  platform::Task<bool> SetAsSecondaryDevice(PlatformLogin login, platform::Ptr<UserData> chosen);
  platform::Task<bool> LinkAccount(PlatformLogin login);
  platform::Task<bool> HijackLink(PlatformLogin login) const;
  void FailedLogin() const;
  void AsyncLoginSuccessMoveTitle() const;

  platform::Need<UserData> _localUserData;
  platform::Need<IIndicator> _indicator;
  platform::Need<UIViewController> _viewManager;
  platform::Ref<platform::Text> _textStatus;
  std::string _termLogin, _termAlreadyLogin;
};

class GoogleButton final : public PlatformButton {
 public:
  static void Describe(platform::Description<GoogleButton>);

 private:
  void OnClick() override;
  PlatformLoginType GetPlatformType() const override { return PlatformLoginType::Google; }
  bool IsLogin() const override { return !TheLogins().GoogleId.empty(); }
  std::string Type() const override { return "googlesign"; }
  platform::Task<PlatformLogin> Login() override { return TheLogins().LoginGoogle(); }
  void SetId(std::string id) override { TheLogins().SetGoogleId(std::move(id)); }
  bool TakesClicks() const override { return !IsLogin(); }
};

class FacebookButton final : public PlatformButton {
 public:
  static void Describe(platform::Description<FacebookButton>);

 private:
  void OnClick() override;
  PlatformLoginType GetPlatformType() const override { return PlatformLoginType::Facebook; }
  bool IsLogin() const override { return !TheLogins().FacebookId.empty(); }
  std::string Type() const override { return "facebook"; }
  platform::Task<PlatformLogin> Login() override { return TheLogins().LoginFacebook(); }
  void SetId(std::string id) override { TheLogins().SetFacebookId(std::move(id)); }
};

// For devices on which one can sign in with Apple; on all others it takes itself away.
class AppleButton final : public PlatformButton {
 public:
  static void Describe(platform::Description<AppleButton>);

 private:
  void OnWake() override;
  void OnClick() override;
  PlatformLoginType GetPlatformType() const override { return PlatformLoginType::Apple; }
  bool IsLogin() const override { return !TheLogins().AppleId().empty(); }
  std::string Type() const override { return "applesign"; }
  platform::Task<PlatformLogin> Login() override { return TheLogins().LoginApple(); }
  void SetId(std::string id) override { TheLogins().SetAppleId(std::move(id)); }
};

// The way to leave the game for good, which the same devices ask for.
class DeleteAccountButton final : public platform::Component {
 public:
  static void Describe(platform::Description<DeleteAccountButton>);

 private:
  void OnWake() override;
  void OnStart() override;
  void OnEnable() override;

  platform::Ref<platform::Button> Btn_Manage, Btn_Delete;
};

}  // namespace Vestra
