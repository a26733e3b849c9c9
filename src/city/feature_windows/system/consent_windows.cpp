/*
 * Asks the player to accept the terms of use and lets him read the documents behind them. The
 * profile decides whether the window is due; its data is then queued with the window, and Init
 * turns it into texts and links. An address that begins with '#' is a text key shown inside the
 * game, and any other goes to the browser, in the GDPR screen as well.
 */
#include "city/feature_windows/system/consent_windows.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/feature_windows/message_window.h"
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

// What stands in no browser is a text of the game.
bool IsText(std::string_view address) { return address.starts_with('#'); }

void OpenInBrowser(std::string_view address) { TheDevice().OpenAddress(address); }

// The title is used only for a text shown in the game; a browser page does without it.
void Read(std::string_view address, std::string_view title) {
  if (!IsText(address)) return OpenInBrowser(address);
  MessageWindow::Data text(Localization::Loc(address), MessageButtons::OK);
  text.HeaderText = Localization::Loc(title);
  TheWindows().OpenWindowOnTop(text);
}

}  // namespace

DESCRIBE(PrivacyPolicyWindow) {
  BASE(BaseWindow);
  FIELDS(title, description, privacyLink, termsLink, accept);
}

void PrivacyPolicyWindow::AddToQueueIfDue(const JsonObject& profile) {
  // A profile without "player" is read as an empty object, so it ends like one without "privacy":
  // nothing is queued.
  const auto privacy = profile.GetObject("player").value_or(JsonObject()).GetObject("privacy");
  if (privacy) TheWindows().AddWindowToQueue(PREFAB_PATH, FromJson<PrivacyPolicyData>(privacy->ToJson()));
}

void PrivacyPolicyWindow::Init(const PrivacyPolicyData& data) {
  title->SetAsLangKey(data.IsFirstTime ? "#TERMS_OF_USE_TITLE" : "#TERMS_OF_USE_CHANGED_TITLE");
  description->SetAsLangKey(data.IsFirstTime ? "#TERMS_OF_USE" : "#TERMS_OF_USE_CHANGED");
  // The handler keeps its own copy of the address, because the click comes long after the
  // reference to the data may have ended.
  privacyLink->OnClick.Add(this, [address = data.PrivacyLink] { Read(address, "#CONSENT_PRIVACY"); });
  termsLink->OnClick.Add(this, [address = data.TermsLink] { Read(address, "#CONSENT_TERMS"); });
  accept->OnClick.Add(this, [this] {
    // The window closes without waiting for an answer to the request.
    Close();
    NetworkController::Instance->SendRequest(NetworkRequests::AcceptPrivacyRequest());
  });
}

DESCRIBE(GDPRWindow) {
  BASE(Component);
  FIELD(text);
  OPERATIONS(ShowPrivacyPolicy, Accept, OnConsentUpdate);
}

void GDPRWindow::ShowPrivacyPolicy() {
  const std::string& policy = Vestra::Settings::Get().privacyPoliceURL;
  if (!IsText(policy)) return OpenInBrowser(policy);
  // The policy replaces the screen's own text, as this screen stands apart from the game's
  // windows.
  text->SetAsLangKey(policy);
}

}  // namespace Ostrel
