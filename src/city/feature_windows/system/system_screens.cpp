/*
 * Puts up the screens that stand outside the game's windows: an error, server works and a forced
 * update. Make creates each of them from its template. An error screen is put together by a chain
 * of Builder calls and stays hidden until Build, while the tech work screen sets itself up from
 * the server's data and counts down. Both of these leave by destroying themselves and loading the
 * main scene.
 */
#include "city/feature_windows/system/system_screens.h"

#include "app/start_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/social/accounts/networks.h"
#include "core/helpers/debug.h"
#include "core/time/time_formatter.h"
#include "platform/data/json_object.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SystemScreen) {
  BASE(Component);
  FIELDS(preloaderPlaceHolder);
}
DESCRIBE(ErrorScreen) {
  BASE(SystemScreen);
  FIELDS(title, description, playerId, loadTag, debugDescription, blueOkButton, greenOkButton,
         disconnectImage, systemErrorImage, invalidSessionImage, downloadErrorImage, bannedImage,
         fullDiskImage);
}
DESCRIBE(TechWorkScreen) {
  BASE(SystemScreen);
  FIELDS(timer, timerLable, loading, reloadButton, communityButton);
}
DESCRIBE(WindowForceUpdate) {
  BASE(SystemScreen);
  FIELDS(titleText, msgText, buttonText);
  OPERATIONS(OnClick);
}

namespace {

template <class Screen>
Screen& Make(std::string_view path) {
  const Ptr<Template> original = Template::Load(path);
  if (!original) Raise("there is no screen {}", path);
  // The template has to carry a Screen component, since the result of Find is dereferenced at
  // once.
  return *Instantiate(*original).template Find<Screen>();
}

// For fields that ErrorScreen hides when it wakes: giving one a text is also what makes it
// visible.
void Show(const Ref<Text>& field, const std::string& text) {
  field->SetText(text);
  field->Object().SetActive(true);
}

}  // namespace

void SystemScreen::OnWake() {
  // Only a screen at the root asks to survive loads; one with a parent shares the fate of that
  // parent.
  if (!Object().Parent()) Object().SurviveLoads();
  const auto preloader =
      Template::Load(Localization::IsChinaDevice ? "Prefabs/UI/Loaders/content/PreloaderChina"
                                                 : "Prefabs/UI/Loaders/content/Preloader");
  // The preloader is an extra: without its template or its place the screen works all the same.
  if (preloader && preloaderPlaceHolder) Instantiate(*preloader, preloaderPlaceHolder.Get());
}

// --- Something went wrong

void ErrorScreen::OnWake() {
  SystemScreen::OnWake();
  // Buttons and optional texts start hidden, and the Builder turns on what it is asked for. This
  // has to run before the Builder's calls, or it would hide their results again.
  for (const auto& button : {blueOkButton, greenOkButton}) button->Object().SetActive(false);
  for (const auto& text : {playerId, loadTag, debugDescription}) text->Object().SetActive(false);
}

void ErrorScreen::SetOkButton(Button& button, const std::string& text, void (ErrorScreen::*onClick)()) {
  button.Object().SetActive(true);
  // The Builder keeps the whole screen inactive at this point, so the label is found only if
  // inactive objects are searched too.
  button.Object().FindBelow<Text>(Inactive::Include)->SetText(text);
  // ReloadButton may run twice, first from the Builder's constructor and then with a text of the
  // caller's. Clearing leaves one handler, so a click reloads once.
  button.OnClick.Clear();
  button.OnClick.Add(this, onClick);
}

void ErrorScreen::OnReloadClick() {
  // A screen that survives loads would otherwise remain over the new scene.
  Object().Destroy();
  Vestra::StartController::Instance->LoadMainScene();
}

void ErrorScreen::OnContactClick() { FacebookSocial::OpenCommunity(); }

// Starts from a complete default: title, reload button and the system error picture. The screen is
// hidden meanwhile, so no half-built state is seen.
ErrorScreen::Builder::Builder() : window(Make<ErrorScreen>("Prefabs/UI/ErrorScreen")) {
  window->Object().SetActive(false);
  Title(Localization::Loc("#OOPS_HEADER"));
  ReloadButton();
  window->systemErrorImage->Object().SetActive(true);
}

ErrorScreen::Builder& ErrorScreen::Builder::Title(const std::string& text) {
  // The comma runs the setter first and then yields the builder, so that calls can be chained.
  return window->title->SetText(text), *this;
}
ErrorScreen::Builder& ErrorScreen::Builder::Description(const std::string& text) {
  return window->description->SetText(text), *this;
}
ErrorScreen::Builder& ErrorScreen::Builder::PlayerId(const std::string& id) {
  return Show(window->playerId, "ID: " + id), *this;
}
ErrorScreen::Builder& ErrorScreen::Builder::LoadTag(const std::string& tag) {
  return Show(window->loadTag, tag), *this;
}
ErrorScreen::Builder& ErrorScreen::Builder::DebugInformation(const std::string& text) {
  // Outside a debug build the text is dropped, and the chain goes on as usual.
  if (Vestra::Debug::isDebugBuild) Show(window->debugDescription, text);
  return *this;
}

ErrorScreen::Builder& ErrorScreen::Builder::Image(NetStatus status) {
  // The constructor turned the default picture on, so it goes off first; a status without a
  // picture of its own turns it on again below. Pictures chosen by an earlier call are not turned
  // off, so one choice for each builder is expected.
  window->systemErrorImage->Object().SetActive(false);
  const auto picture = [&] {
    switch (status) {
      case NetStatus::Disconnect:
      case NetStatus::InitFail:
        return window->disconnectImage;
      case NetStatus::Banned:
        return window->bannedImage;
      case NetStatus::ErrorSession:
        return window->invalidSessionImage;
      case NetStatus::DownloadError:
        return window->downloadErrorImage;
      default:
        return window->systemErrorImage;
    }
  }();
  picture->Object().SetActive(true);
  return *this;
}

ErrorScreen::Builder& ErrorScreen::Builder::FullDiskImage() {
  window->systemErrorImage->Object().SetActive(false);
  window->fullDiskImage->Object().SetActive(true);
  return *this;
}

ErrorScreen::Builder& ErrorScreen::Builder::ContactUsButton() {
  // Contact uses the blue button and reload the green one, so adding this leaves the default
  // reload button in place.
  window->SetOkButton(*window->blueOkButton, Localization::Loc("#MOBILE_CONTACT_US"),
                      &ErrorScreen::OnContactClick);
  return *this;
}
ErrorScreen::Builder& ErrorScreen::Builder::ReloadButton(const std::string& text) {
  // An empty text stands for the default label.
  window->SetOkButton(*window->greenOkButton, text.empty() ? Localization::Loc("#OOPS_RELOAD_BUTTON") : text,
                      &ErrorScreen::OnReloadClick);
  return *this;
}

ErrorScreen& ErrorScreen::Builder::Build() {
  window->Object().SetActive(true);
  return *window;
}

// --- The server is being repaired

TechWorkScreen& TechWorkScreen::CreateError(std::string_view data) {
  TechWorkScreen& screen = Make<TechWorkScreen>("Prefabs/UI/TechWorkWindow");
  screen.Init(data);
  return screen;
}

void TechWorkScreen::Init(std::string_view data) {
  // The buttons and the first timer are set before the data is read, so a screen with unreadable
  // data can still reload.
  reloadButton->OnClick.Add(this, &TechWorkScreen::OnReloadClick);
  communityButton->OnClick.Add(this, [] { FacebookSocial::OpenCommunity(); });
  // Reloads after RELOAD_TIME_MINUTES in any case, also when the end of the works is unknown or
  // already past.
  timerManager->MakeTimer(TimeSpan::Minutes(RELOAD_TIME_MINUTES))
      ->OnTimer.Add(this, &TechWorkScreen::OnReloadClick);
  timer->SetText("00:00:00");
  loading->SetActive(false);

  std::optional<std::int64_t> end, now;
  try {
    const JsonObject times = JsonObject::Parse(data);
    if (!times.Find("date") || !times.Find("serverTime")) return;
    // Both times come from the server, so the clock of the device plays no part in the countdown.
    end = times["date"].ToLong();
    now = times["serverTime"].ToLong();
  } catch (const Error&) {
    return;  // the time of the end is not known
  }
  // With date 1000 and serverTime 400 the countdown runs for 600 seconds. If that is longer than
  // RELOAD_TIME_MINUTES, the first timer reloads earlier.
  if (*end > *now) {
    const auto worksEnd = timerManager->MakeTimer(TimeSpan::Seconds(static_cast<double>(*end - *now)));
    worksEnd->OnTimer.Add(this, &TechWorkScreen::OnReloadClick);
    worksEnd->ObserveTimeLeft().Subscribe(this, [this](TimeSpan left) {
      timer->SetText(
          TimeFormatter::RunningTimeToString(left, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT));
    });
  } else {
    // The announced end has been reached, so the countdown gives way to the loading sign until a
    // timer or the button reloads.
    timer->Object().SetActive(false);
    timerLable->SetActive(false);
    loading->SetActive(true);
  }
}

void TechWorkScreen::OnReloadClick() {
  // Two timers and the button can all lead here. The exchange returns the former value, so only
  // the first call goes on and the main scene is loaded once.
  if (std::exchange(reload, true)) return;
  // Stopped before the screen is destroyed, so that no timer fires into it afterwards.
  timerManager->StopAll();
  Object().Destroy();
  Vestra::StartController::Instance->LoadMainScene();
}

// --- A newer version

WindowForceUpdate& WindowForceUpdate::Create() {
  return Make<WindowForceUpdate>("Prefabs/UI/WindowForceUpdate");
}

// This screen takes text keys and leaves the translation to its labels, unlike ErrorScreen, whose
// builder takes finished text.
void WindowForceUpdate::SetTitleTextKey(std::string_view key) { titleText->SetAsLangKey(key); }
void WindowForceUpdate::SetMsgTextKey(std::string_view key) { msgText->SetAsLangKey(key); }
void WindowForceUpdate::SetButtonTextKey(std::string_view key) { buttonText->SetAsLangKey(key); }

}  // namespace Ostrel
