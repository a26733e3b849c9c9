/*
 * Fills the two windows in which a log-in asks the player to choose, and runs the Facebook log-in
 * button. Both windows take the same path: Init fills a left and a right side, a choice is stored
 * in decision and the window closes, and OnClose in the header hands the decision to whoever waits
 * for it. A choice between cities has to pass a yes/no question first, a choice between pictures
 * does not. The button keeps no state of its own and takes its look from the social controller.
 */
#include "city/social/accounts/account_windows.h"

#include "city/config/languages/localization.h"
#include "city/config/resource.h"
#include "city/economy/level.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/text/html.h"
#include "core/time/time_manager.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/tags.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ChooseProfileItem) {
  BASE(Component);
  FIELDS(TimeAgo, CityName, Name, Level, Cash, Coins, Goods, Avatar);
}

DESCRIBE(ChooseProfileWindow) {
  BASE(BaseWindow);
  FIELDS(LeftPanel, RightPanel, leftPanel, rightPanel);
  OPERATIONS(SelectLeft, SelectRight, DoNothing, OnButton);
}

DESCRIBE(AvatarPanel) {
  BASE(Component);
  FIELDS(AvatarBehaviour, Button, Name);
}

DESCRIBE(ChooseAvatarWindow) {
  BASE(BaseWindow);
  FIELDS(leftPanel, rightPanel);
}

DESCRIBE(FacebookLoginButton) {
  BASE(Component);
  FIELDS(Loader, Text);
}

// --- Two cities

std::string ChooseProfileWindow::TimeAgoText(TimeSpan span) {
  // Runs from the largest unit to the smallest, which the loop relies on: each step takes off its
  // whole units and leaves the rest to the smaller ones.
  static constexpr std::pair<std::string_view, int> units[] = {
      {"#WEEKS", 7 * 86400}, {"#DAYS", 86400}, {"#HOURS", 3600}, {"#MINUTES", 60}, {"#SECONDS", 1}};
  // Fractions of a second are dropped. A span below one second, or a negative one, reaches no unit
  // and leaves only the closing word.
  auto seconds = static_cast<std::int64_t>(span.TotalSeconds());
  std::string text;
  for (int taken = 0; const auto& [key, length] : units) {
    // Units that come to zero are skipped without being counted in taken. 16 days 5 hours are
    // 1400400 seconds: 2 weeks leave 190800, 2 days leave 18000, and the 5 hours are passed over
    // because two units are taken.
    if (seconds >= length && taken++ < 2)
      text = InReadingOrder({text, Localization::LocEx(key, seconds / length), " "});
    seconds %= length;
  }
  return InReadingOrder({text, Localization::Loc("#AGO")});
}

void ChooseProfileWindow::Init(const Data& data) {
  result_ = data.Result;
  ShowOwnCity();
  ShowOtherCity(data.AttachProfileList->ProfileData);
}

void ChooseProfileWindow::ShowOwnCity() {
  ProfileController& player = TheProfile();
  LeftPanel->TimeAgo->SetText(Localization::Loc("#ACTIVE_CITY"));
  LeftPanel->CityName->SetText(player.CityName);
  LeftPanel->Name->SetText(player.Name);
  LeftPanel->Level->SetText(Localization::LocNumber(player.Level->Value.Get()));
  LeftPanel->Cash->SetText(Localization::LocNumber(player.GetCurrencyCount(AwardType::cash)));
  LeftPanel->Coins->SetText(Localization::LocNumber(player.GetCurrencyCount(AwardType::money)));
  LeftPanel->Goods->SetText(Localization::LocNumber(player.GetCurrencyCount(AwardType::material)));
  LeftPanel->Avatar->SetAvatar(player.Avatar());
}

void ChooseProfileWindow::ShowOtherCity(const JsonObject& city) {
  // The server's time is brought to the client's clock first, since it is subtracted from the
  // client's Now.
  const DateTime lastActive = Vestra::TheTime().ServerTimestampToClientTime(city["lastActivity"].ToLong());
  RightPanel->TimeAgo->SetText(TimeAgoText(DateTime::Now() - lastActive));
  RightPanel->CityName->SetText(AsTyped(Vestra::HtmlDecode(city.GetText("city_name"))));
  RightPanel->Name->SetText(AsTyped(Vestra::HtmlDecode(city.GetText("name"))));
  RightPanel->Level->SetText(Localization::LocNumber(city.GetInt("level", 0)));
  RightPanel->Cash->SetText(Localization::LocNumber(city.GetInt("cash", 0)));
  RightPanel->Coins->SetText(Localization::LocNumber(city.GetInt("money", 0)));
  RightPanel->Goods->SetText(Localization::LocNumber(city.GetInt("material", 0)));
  RightPanel->Avatar->SetAvatar(Friend::ParseAvatar(city, city.GetNonNullInt("player_id")));
}

// Returns at once; the answer comes later through the callback. Only a yes stores the choice and
// closes the window. After a no it stays open with decision unchanged, so either side can still be
// picked.
void ChooseProfileWindow::Confirm(PlayerDecision choice, const ChooseProfileItem& panel) {
  MessageWindow::Data question(
      Localization::LocEx("#MOBILE_DEVICES_WARNING_DESC", JsonObject{{"name", panel.CityName->GetText()}}),
      MessageButtons::YES_NO, {this, [this, choice](bool isSure) {
                                 if (!isSure) return;
                                 decision = choice;
                                 Close();
                               }});
  question.PrefabPath = CONFIRMATION_PATH;
  WindowManager->OpenWindowOnTop(question);
}

// Toggles the details of the side that was pressed and switches off those of the other, so the two
// are not open together. A second press on the same side hides its details again.
void ChooseProfileWindow::OnButton(bool isLeft) {
  for (const Ref<SceneObject>& detail : leftPanel) detail->SetActive(isLeft && !detail->IsSwitchedOn());
  for (const Ref<SceneObject>& detail : rightPanel) detail->SetActive(!isLeft && !detail->IsSwitchedOn());
}

// --- Two pictures

void ChooseAvatarWindow::Init(const Data& data) {
  callback = data.callback;
  Offer(*leftPanel, PlayerDecision::Left, TheProfile().Avatar(), TheProfile().Name);
  // The account may have no name, and its side then shows an empty text.
  Offer(*rightPanel, PlayerDecision::Right, data.socialImpl->Avatar(), data.socialImpl->Name().value_or(""));
}

// Each panel's handler captures its own choice, so one method serves both sides. A press closes
// the window at once.
void ChooseAvatarWindow::Offer(AvatarPanel& panel, PlayerDecision choice, Ptr<LoadableSprite> avatar,
                               std::string name) {
  panel.AvatarBehaviour->SetAvatar(std::move(avatar));
  panel.Name->SetText(std::move(name));
  panel.Button->OnClick.Add(this, [this, choice] {
    decision = choice;
    Close();
  });
}

// --- FacebookLoginButton

void FacebookLoginButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, &FacebookLoginButton::Login);
  // Login refreshes the look only once, right after the start, so later changes have to come
  // through this subscription or OnEnable.
  TheSocial().AddOnLoggedIn(this, &FacebookLoginButton::UpdateStatus);
}

void FacebookLoginButton::Login() {
  SocialController& social = TheSocial();
  // The task is tied to the controller and not to this button, which may go away with its window
  // while the log-in is still running.
  social.LogInAndResolve(Socials::Facebook).OwnedBy(social);
  UpdateStatus();
}

// Derives the whole look from the controller's busy state, so it can be called repeatedly. While
// busy the button takes no presses, and the loader stands in for the text.
void FacebookLoginButton::UpdateStatus() {
  const bool isBusy = TheSocial().IsBusy(Socials::Facebook);
  Object().Find<Button>()->SetInteractable(!isBusy);
  Loader->SetActive(isBusy);
  Text->SetActive(!isBusy);
}

}  // namespace Ostrel
