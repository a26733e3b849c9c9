/*
 * Turns changes of the network's status into what the player sees. Init subscribes SetStatus,
 * which merely toggles a sign for a slow connection and leaves the game running while the status
 * is Normal or SlowPing. Any other status opens a window or screen and then unloads the game's
 * scenes. WrongVersion leads to the update window; the rest pass through ProcessError, which logs
 * them and chooses between the screen for technical work and the general error screen. The status
 * member is shared by these steps and has to be set first.
 */
#include "city/hud/status/ping_canvas.h"

#include "app/start_controller.h"
#include "city/config/languages/localization.h"
#include "city/feature_windows/system/consent_windows.h"
#include "city/feature_windows/system/system_screens.h"
#include "city/net/network.h"
#include "city/profile/profile_controller.h"
#include "city/windows/loading/loader_manager.h"
#include "core/behaviours/game_load.h"
#include "core/constants/environment.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "telemetry/analytics/player_properties.h"
#include "telemetry/delayed_log_sender.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PingCanvas) {
  BASE(Component);
  FIELDS(WaitPing);
}

namespace {

// The defaults serve every status without texts of its own.
struct Message {
  const char* title = "#OOPS_HEADER";
  const char* description = "#OOPS_TEXT";
};

Message MessageOf(NetStatus status) {
  switch (status) {
    case NetStatus::Disconnect:
      return {"#MOBILE_CONNECTION_PROBLEM_HEADER", "#MOBILE_CONNECTION_PROBLEM_DESC2"};
    case NetStatus::InitFail:
      return {"#MOBILE_LOST_CONNECTION_HEADER", "#MOBILE_LOST_CONNECTION_DESC"};
    case NetStatus::Banned:
      return {"#MOBILE_BAN_PANEL_HEADER", "#MOBILE_BAN_PANEL_DESC"};
    case NetStatus::ErrorSession:
      return {"#REPEAT_LOGIN", "#MOBILE_MULTIPLE_DEVICES_ERROR_DESC"};
    case NetStatus::DownloadError:
    case NetStatus::ConfigsLoadError:
      return {"#MOBILE_DOWNLOAD_ERROR_HEADER", "#MOBILE_DOWNLOAD_ERROR_DESC"};
    case NetStatus::UnknownError:
      // Sets the description alone; the title remains the default.
      return {.description = "#MOBILE_STRANGE_ERROR_NOTIF"};
    case NetStatus::OtherServerError:
      return {"#MOBILE_TECHNICAL_DIFFICULTIES_HEADER", "#MOBILE_TECHNICAL_DIFFICULTIES_DESC"};
    case NetStatus::ProxyResponse:
      return {"#WI_FI_AUTHORIZATION_ERROR_HEADER", "#WI_FI_AUTHORIZATION_ERROR_DESC"};
    default:
      return {};
  }
}

// Translated as a whole, so that date and number stand behind their words in either direction of writing.
std::string BanText(const std::string& until) {
  // The value of until is the message that came with the status, passed on by ShowErrorScreen.
  return Localization::Loc(Format("#MOBILE_BAN_PANEL_DESC {}\n#MOBILE_USER_ID {}\n\n#MOBILE_BAN_PANEL_DESC_2",
                                  until, Vestra::GameLoad::Instance->PlatformId));
}

// What the server says about the newer version: texts, and where it is to be had.
void OpenForceUpdate(std::string_view data) {
  // Created before the data is parsed, so the window appears even if the data is unusable.
  WindowForceUpdate& window = WindowForceUpdate::Create();
  std::string address = Vestra::GameStoreUtils::StoreUrl();
  try {
    const JsonObject wishes = JsonObject::Parse(data);
    // The new texts go in first, because the keys set below may be among them.
    if (const auto texts = wishes.GetObject("langs")) Localization::UpdateDictionaryExt(*texts);
    // Passes a value on only if it has something besides spaces, tabs and line breaks. An empty or
    // blank one leaves the window's own text or the store's address in place.
    const auto ifGiven = [&](std::string_view key, auto take) {
      const std::string value = wishes.GetText(key);
      if (value.find_first_not_of(" \t\n") != value.npos) take(value);
    };
    ifGiven("titleTextKey", [&](const std::string& key) { window.SetTitleTextKey(key); });
    ifGiven("msgTextKey", [&](const std::string& key) { window.SetMsgTextKey(key); });
    ifGiven("buttonTextKey", [&](const std::string& key) { window.SetButtonTextKey(key); });
    ifGiven("androidUpdateUrl", [&](const std::string& url) { address = url; });
  } catch (const Error&) {
    // It keeps its own texts.
  }
  // Stands after the catch so that the button works after a failed parse too, with the store's
  // address. The address is copied, since the local is gone by the time of the click.
  window.action = {window, [address] { TheDevice().OpenAddress(address); }};
}

}  // namespace

void PingCanvas::OnWake() { ShowSlowPing(false); }

void PingCanvas::Init(Network& network) {
  ShowSlowPing(false);
  // exchange returns the former value, so only the first Init subscribes. A second subscription
  // would handle each status twice.
  if (!std::exchange(isInited, true)) network.OnNetStatusChange.Add(this, &PingCanvas::SetStatus);
}

void PingCanvas::ShowSlowPing(bool shown) {
  if (WaitPing) WaitPing->SetActive(shown);
}

// For WrongVersion, exceptionInfo carries the server's JSON for the update window; otherwise it
// goes into the log.
void PingCanvas::SetStatus(NetStatus newStatus, const std::string& msg, const std::string& exceptionInfo,
                           const Ptr<BaseRequest>& request) {
  Log("PingCanvas: SetStatus: {}", NameOf(newStatus));
  // Stored before anything else, as ProcessError and ShowErrorScreen read the member instead of
  // taking a parameter.
  status = newStatus;
  ShowSlowPing(status == NetStatus::SlowPing);
  if (status == NetStatus::Normal || status == NetStatus::SlowPing) return;
  if (status == NetStatus::WrongVersion) {
    OpenForceUpdate(exceptionInfo);
  } else {
    // A status may come without a request; its description is then empty.
    ProcessError(msg, exceptionInfo, request ? request->DescribeMethods(", ") : "");
  }
  UnloadGame();
}

void PingCanvas::ProcessError(const std::string& msg, const std::string& exceptionInfo,
                              const std::string& request) {
  LogError("Network> ProcessError: {}", msg);
  // A ban gets a log entry of its own kind, and a lost connection gets none here beyond the error
  // line above.
  if (status == NetStatus::Banned) {
    DelayedLogSender::Instance->AddContactUsLog(msg, status);
  } else if (status != NetStatus::Disconnect) {
    DelayedLogSender::Instance->AddForceReloadLog(msg, status, request, exceptionInfo);
  }
  if (status == NetStatus::TechWork) {
    TechWorkScreen::CreateError(msg);
  } else {
    ShowErrorScreen(msg, request);
  }
}

void PingCanvas::ShowErrorScreen(const std::string& msg, const std::string& request) {
  const Message message = MessageOf(status);
  ErrorScreen::Builder screen;
  // Without a request the second line is left out, so the text is just the status in brackets and
  // the message.
  screen.DebugInformation(request.empty() ? Format("[{}] {}", NameOf(status), msg)
                                          : Format("[{}] {}\nrequest: [{}]", NameOf(status), msg, request));
  screen.Image(status)
      .Title(Localization::Loc(message.title))
      .Description(Localization::Loc(message.description));
  // An error may come before there is a profile or a player id; the screen then goes without it.
  const auto profile = ProfileController::Instance;
  if (profile && profile->PlayerId) screen.PlayerId(std::to_string(*profile->PlayerId));
  // The loader is asked only when GameLoad exists; otherwise the tag is empty and left out.
  const std::string tag = Vestra::GameLoad::Instance ? TheLoader().GetTag() : "";
  if (!tag.empty()) screen.LoadTag(tag);

  if (status == NetStatus::Banned) {
    // A ban sets the description again, now with the message as its date and the player's id.
    screen.Description(BanText(msg)).ContactUsButton();
    Vestra::AnalyticsController::PlayerBand_EventAnalytics();
  }
  if (status == NetStatus::UnknownError) {
    // Of the statuses handled here, this one offers both contact and another attempt.
    screen.ContactUsButton().ReloadButton(Localization::Loc("#IMESSAGE_ALERT_RETRY_BUTTON"));
  }
  screen.Build();
}

// The screen is all that is left until the player loads the game anew.
void PingCanvas::OpenGDPRWindow() {
  ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance, GDPRWindow::PREFAB_PATH_GDPR);
}

void PingCanvas::UnloadGame() {
  // FullDiskNotice calls this without a SetStatus, so the sign has to be hidden here as well.
  ShowSlowPing(false);
  Vestra::StartController::Instance->UnloadMainScene();
  Vestra::StartController::Instance->UnloadGameScene();
}

}  // namespace Ostrel
