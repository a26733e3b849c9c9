#pragma once

#include "platform/scenes/component.h"

// Buttons that lead out of the game.
namespace Vestra {

// A touch on it writes to the support.
class HelpMail final : public platform::Component {
 public:
  static void Describe(platform::Description<HelpMail>);

  static void SendMail();
  static std::string EscapeURL(std::string_view text);

 private:
  void OnWake() override;
};

class HelpMailButton final : public platform::Component {
 public:
  static void Describe(platform::Description<HelpMailButton>);
  void Click();
};

class OpenURLButton final : public platform::Component {
 public:
  static void Describe(platform::Description<OpenURLButton>);
  void Click();

 private:
  std::string url;  // or the name of the setting that tells it
};

// What leads to a page, a mailbox or an account is gone where the settings name none.
class NeedsSetting final : public platform::Component {
 public:
  static void Describe(platform::Description<NeedsSetting>);

 private:
  void OnEnable() override;

  std::string name;
};

// To the game's page in the store.
class VestraPimbrookButton final : public platform::Component {
 public:
  static void Describe(platform::Description<VestraPimbrookButton>);
  void OnClick();
};

}  // namespace Vestra
