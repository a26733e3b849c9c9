/*
 * Buttons that lead out of the game, to a mail, an address or the store, and a component that
 * hides its object when a setting is missing. The mail can be started by HelpMail or by
 * HelpMailButton; both end in SendMail, but only the button counts the press and plays the click.
 */
#include "ui/behaviours/service_buttons.h"

#include "core/constants/environment.h"
#include "core/constants/settings.h"
#include "core/reactive/click_streams.h"
#include "merge/presses.h"
#include "platform/device/services.h"
#include "platform/net/http_message.h"
#include "platform/object/described.h"
#include "platform/text/texts.h"
#include "savedata/document/identifiers.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(HelpMail) { BASE(Component); }
DESCRIBE(HelpMailButton) {
  BASE(Component);
  OPERATIONS(Click);
}
DESCRIBE(OpenURLButton) {
  BASE(Component);
  FIELDS(url);
  OPERATIONS(Click);
}
DESCRIBE(NeedsSetting) {
  BASE(Component);
  FIELDS(name);
}
DESCRIBE(VestraPimbrookButton) {
  BASE(Component);
  OPERATIONS(OnClick);
}

static void Pressed(LobbyPress category) {
  // Presses are counted only in the lobby, while the click sounds on every screen.
  if (ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby) CountPress(category);
  PlayClick();
}

void HelpMail::OnWake() {
  ComponentObservableTriggerExtensions::OnPointerClickAsObservable(*this).Subscribe(this, [] { SendMail(); });
}

std::string HelpMail::EscapeURL(std::string_view text) {
  std::string escaped;
  // In a query a space may be written as +, but a mail program would show that as a plus. "a b"
  // therefore becomes "a%20b".
  for (const char letter : EscapeForQuery(text)) escaped += letter == '+' ? "%20" : std::string(1, letter);
  return escaped;
}

void HelpMail::SendMail() {
  Device& device = TheDevice();
  const std::string body =
      "Please fill in here\n\n\n\n\n\n\nSystem Info\n" +
      Format("Ver.{} \nOs.{}\nApp.{}\nDevice:{} {}\nLanguage:{} \nDeviceID:{} \nUserID:{}\n\n\n",
             device.appVersion, device.platformName, device.productName, device.model, device.name,
             device.language, device.uniqueId, UidController::Instance->Id);
  // Subject and body are escaped separately, so that no & or line break in them disturbs the
  // address.
  device.OpenAddress(Format("mailto:{}?subject={}&body={}", Settings::Get().supportMailbox,
                            EscapeURL("[Pimbrook] Inquiry Mail"), EscapeURL(body)));
}

void HelpMailButton::Click() {
  Pressed(LobbyPress::Question);
  HelpMail::SendMail();
}

void OpenURLButton::Click() {
  Pressed(LobbyPress::ETC);
  // A text without "://" is taken as the name of a setting that holds the address.
  TheDevice().OpenAddress(url.contains("://") ? url : Settings::Get().TextOf(url));
}

void NeedsSetting::OnEnable() {
  // It only ever switches off; nothing here turns the object on again.
  if (!Settings::Get().Has(name)) Object().SetActive(false);
}

void VestraPimbrookButton::OnClick() {
  PlayClick();
  GameStoreUtils::MoveToStore();
}

}  // namespace Vestra
