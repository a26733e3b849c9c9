#include "city/feature_windows/system/consent_windows.h"

#include "city/config/languages/localization_component.h"
#include "city/net/network_controller.h"
#include "city/net/requests/profile_requests.h"
#include "city/windows/window_manager.h"
#include "core/constants/settings.h"
#include "platform/data/json.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

void OpenInBrowser(std::string_view address) { Services::Instance()->device->OpenAddress(address); }

}  // namespace

DESCRIBE(PrivacyPolicyWindow) {
  BASE(BaseWindow);
  FIELDS(title, description, privacyLink, termsLink, accept);
}

void PrivacyPolicyWindow::AddToQueueIfDue(const JsonObject& profile) {
  const auto privacy = profile.GetObject("player").value_or(JsonObject()).GetObject("privacy");
  if (privacy)
    Ostrel::WindowManager::Instance->AddWindowToQueue(PREFAB_PATH,
                                                      FromJson<PrivacyPolicyData>(privacy->ToJson()));
}

void PrivacyPolicyWindow::Init(const PrivacyPolicyData& data) {
  title->SetAsLangKey(data.IsFirstTime ? "#TERMS_OF_USE_TITLE" : "#TERMS_OF_USE_CHANGED_TITLE");
  description->SetAsLangKey(data.IsFirstTime ? "#TERMS_OF_USE" : "#TERMS_OF_USE_CHANGED");
  privacyLink->OnClick.Add(this, [address = data.PrivacyLink] { OpenInBrowser(address); });
  termsLink->OnClick.Add(this, [address = data.TermsLink] { OpenInBrowser(address); });
  accept->OnClick.Add(this, [this] {
    Close();
    NetworkController::Instance->SendRequest(NetworkRequests::AcceptPrivacyRequest());
  });
}

DESCRIBE(GDPRWindow) {
  BASE(Component);
  OPERATIONS(ShowPrivacyPolicy, Accept, OnConsentUpdate);
}

void GDPRWindow::ShowPrivacyPolicy() { OpenInBrowser(Vestra::Settings::Get().privacyPoliceURL); }

}  // namespace Ostrel
