#pragma once

#include "city/net/objects/player_data.h"
#include "city/windows/base_window.h"

namespace Ostrel {

class LocalizationComponent;

// The terms of use. The server asks for it until they are accepted.
class PrivacyPolicyWindow final : public BaseWindow, public IWindowFromData<PrivacyPolicyData> {
 public:
  static void Describe(platform::Description<PrivacyPolicyWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/PrivacyPolicyWindow";

  static void AddToQueueIfDue(const platform::JsonObject& profile);
  using BaseWindow::Init;
  void Init(const PrivacyPolicyData& data) override;

 private:
  platform::Ref<LocalizationComponent> title, description;
  platform::Ref<platform::Button> privacyLink, termsLink, accept;
};

// A question of consent that stands outside the windows, and outlasts the scenes.
class GDPRWindow final : public platform::Component {
 public:
  static void Describe(platform::Description<GDPRWindow>);
  static constexpr std::string_view PREFAB_PATH_GDPR = "Prefabs/UI/GDPRWindow";

  void ShowPrivacyPolicy();
  void Accept() { Object().Destroy(); }
  void OnConsentUpdate(bool /*result*/) { Object().Destroy(); }

 private:
  void OnWake() override { Object().SurviveLoads(); }

  platform::Ref<LocalizationComponent> text;
};

}  // namespace Ostrel
