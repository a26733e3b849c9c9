/*
 * Obtains the device's push token and passes a new one to analytics, customer support and the
 * subscribers of TokenSubject. With Firebase switched off it never asks. The remaining classes do
 * little more than describe themselves to the platform.
 */
#include "city/hud/notifications/push_notifications.h"

#include "platform/device/services.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"
#include "telemetry/crashlytics_helper.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AndroidNotificationsControllerImpl) { BASE(Component); }

void AndroidNotificationsControllerImpl::OnStart() {
  if (!Vestra::CrashlyticsHelper::FirebaseEnabled) return;
  Notifications& device = *Services::Instance()->notifications;
  // Both handlers are added before the token is asked for, so an answer that comes at once still
  // finds its listener.
  device.TokenReceived.Add(this, &AndroidNotificationsControllerImpl::OnTokenReceived);
  device.MessageReceived.Add(this,
                             [](const std::string& from) { Log("Received a new message from: {}", from); });
  device.AskForToken();
}

void AndroidNotificationsControllerImpl::OnTokenReceived(const std::string& token) {
  Log("Received Registration Token: {}...",
      token.substr(0, 6));  // whoever knows all of it can write to the player
  // The same token may arrive again; only a changed one is passed on.
  if (token == currentToken) return;
  Analytics::Instance->UpdateFirebaseTokenForUnistallTrackingOnAndroid(token);
  HelpShiftController::Instance->registerDeviceToken(token);
  TokenSubject.Send(token);
  // Stored last, so if a receiver above throws, the token is not taken as known and its next
  // arrival is passed on again.
  currentToken = token;
}

DESCRIBE(NotificationsController) {
  BASE(Component);
  FIELD(AmazonInitializer);
}
DESCRIBE(ATTAuth) { BASE(Component); }

DESCRIBE(HelpShiftController) {
  BASE(Component);
  OPERATIONS(OnShowFAQsClick, OnShowConversationClick);
}

void HelpShiftController::Unsupported(std::string_view operation) {
  LogWarning("HelpShiftController: {}: unsupported platform", operation);
}

}  // namespace Ostrel
