/*
 * Adapts three accounts of the device, Facebook, Google Play Games and Apple, to the one interface
 * through which the game logs in. A log-in is a coroutine that gives true once the account can be
 * used, and a silent one gives up where Facebook or Apple would have to ask the player. Facebook's
 * goes on to read the profile, send it to the city's server and wait for the answer. Play Games
 * also carries the achievements, and Apple stores the user's id in the preferences, where the next
 * log-in checks it.
 */
#include "city/social/accounts/networks.h"

#include "city/config/database/data_base_controller.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/net/requests/network_request.h"
#include "city/profile/features/share_link_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/windows/loading/loader_manager.h"
#include "core/constants/settings.h"
#include "core/text/html.h"
#include "platform/device/accounts.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"

namespace Ostrel {

using namespace platform;

namespace {

// These look the client up at each call and dereference it, so the services must be set up before
// an account is used.
Facebook& FacebookClient() { return *Services::Instance()->facebook; }
PlayGames& PlayGamesClient() { return *Services::Instance()->playGames; }
AppleSignIn& AppleClient() { return *Services::Instance()->apple; }
// The tags mark the steps of a Facebook log-in, so the last one set tells how far it came.
void TagLogIn(std::string_view tag) { TheLoader().SetTag(tag); }

}  // namespace

// --- FacebookSocial

void FacebookSocial::OpenCommunity() { TheDevice().OpenAddress(Vestra::Settings::Get().COMMUNITY_PAGE); }

void FacebookSocial::InviteFriends() { TheProfile().ShareLinkController->ShareLink(); }

// Without a token there is no id: transform passes the empty optional on.
std::optional<std::string> FacebookSocial::Id() const {
  return FacebookClient().CurrentToken().transform([](const Facebook::Token& token) { return token.userId; });
}

std::string FacebookSocial::PictureAddress() const {
  return Format("{}{}/picture?width={}&height={}", Vestra::Settings::Get().graphUrl, Id().value_or(""),
                AVATAR_WIDTH, AVATAR_HEIGHT);
}

// Made at the first call and then kept with the id and address of that moment, so it needs a
// log-in to have come first.
Ptr<LoadableSprite> FacebookSocial::Avatar() const {
  if (!avatar) {
    avatar = New<CachedSprite>(SpriteCacheType::Avatars, Id().value_or(""), PictureAddress(),
                               std::string(AVATAR_NAME), std::string(ProfileController::MISSING_AVATAR_PATH));
  }
  return avatar;
}

// The steps depend on each other: the client is started once, activated each time, then a token is
// needed before the profile can be read. A failure in either of the last two gives false.
Task<bool> FacebookSocial::LogIn(bool silent) {
  TagLogIn("fb1");
  if (!FacebookClient().IsStarted()) {
    co_await FacebookClient().Start();
    TagLogIn("fb2");
  }
  TagLogIn("fb3");
  FacebookClient().Activate();
  if (!co_await GetToken(silent)) co_return false;
  TagLogIn("fb4");
  co_return co_await ReadProfile();
}

Task<bool> FacebookSocial::GetToken(bool silent) {
  // RefreshToken gives an error text, so an empty one means success. An open session needs no
  // dialog, which is why this comes before the silent check.
  if (FacebookClient().IsLoggedIn()) co_return (co_await FacebookClient().RefreshToken()).empty();
  if (silent) co_return false;
  TagLogIn("fb5");
  const Facebook::LogInAnswer answer = co_await FacebookClient().LogIn("public_profile,user_friends");
  TagLogIn("fb6");
  if (!answer.error.empty()) TagLogIn("fb7 error: " + answer.error);
  if (answer.cancelled || !answer.error.empty()) co_return false;
  // An answer without an error is taken to have left a token. If that token has already expired,
  // one refresh is tried before the log-in fails.
  if (FacebookClient().CurrentToken()->expiry >= DateTime::UtcNow()) co_return true;
  if ((co_await FacebookClient().RefreshToken()).empty()) co_return true;
  TagLogIn("fb8 request token error");
  co_return false;
}

Task<bool> FacebookSocial::ReadProfile() {
  const Facebook::GraphAnswer answer =
      co_await FacebookClient().Graph("/me?fields=name,birthday,locale,gender,email");
  if (!answer.error.empty()) co_return false;
  const JsonObject me = JsonObject::Parse(answer.text);
  name = me.GetText("name");
  // Turns the server's callback into something to await. The callback sets a copy, which works
  // because copies share one state. The log-in is thus not over until the server has answered.
  Completion<bool> told;
  // The name goes out HTML-encoded, while the member keeps it plain for Name.
  CityServer().SendSocialData(me.GetText("birthday"), me.GetText("locale"), PictureAddress(),
                              Vestra::HtmlEncode(name), me.GetText("gender"), me.GetText("email"),
                              {this, [told]() mutable { told.Set(true); }});
  co_return co_await told;
}

// An error on any page gives nothing at all instead of a partial list, so a caller can tell a
// failure from a player without friends.
Task<std::optional<FriendList>> FacebookSocial::GetFriends() {
  std::vector<std::string> ids;
  for (std::string page = "me/friends"; !page.empty();) {
    const Facebook::GraphAnswer answer = co_await FacebookClient().Graph(page);
    if (!answer.error.empty()) co_return std::nullopt;
    const JsonObject listed = JsonObject::Parse(answer.text);
    for (const JsonValue& person : listed["data"].AsArray()) ids.push_back(person.AsObject().GetText("id"));
    // The next page's address drives the loop. The last page has none, and a missing paging object
    // counts the same, so the text is empty and the loop ends.
    page = listed.GetObject("paging").value_or(JsonObject()).GetText("next");
  }
  // The network gives only ids, and the city's server has to turn them into players.
  Completion<JsonObject> players;
  CityServer().GetFriends(ids, Socials::Facebook,
                          {this, [players](const JsonObject& answer) mutable { players.Set(answer); }});
  FriendList friends;
  SocialHelper::CreateFriends(friends, co_await players);
  co_return friends;
}

void FacebookSocial::LogOut() { FacebookClient().LogOut(); }

// --- GPGSSocial

std::optional<std::string> GPGSSocial::Id() const { return PlayGamesClient().PlayerId(); }

Task<bool> GPGSSocial::LogIn(bool silent) {
  std::vector<std::string> ids;
  for (const Ptr<AchievementData>& row : TheDataBase().GetAllAchievementsData())
    ids.push_back(row->PlatformId());
  PlayGamesClient().SetAchievements(ids);
  // Authenticate runs only if the player is not in yet; the ids above are handed over either way.
  co_return PlayGamesClient().IsAuthenticated() || co_await PlayGamesClient().Authenticate(silent);
}

void GPGSSocial::LogOut() { PlayGamesClient().SignOut(); }

Task<bool> GPGSSocial::ReportProgress(std::string platformId, int percent) {
  co_return co_await PlayGamesClient().Report(platformId, percent);
}

Task<std::vector<IAchievementPlatform::State>> GPGSSocial::LoadAchievements() {
  std::vector<State> states;
  for (const PlayGames::Achievement& one : co_await PlayGamesClient().LoadAchievements())
    states.push_back({one.id, one.percent, one.completed});
  co_return states;
}

Task<std::vector<std::string>> GPGSSocial::LoadDescriptions() {
  co_return co_await PlayGamesClient().LoadDescriptions();
}

// --- AppleSocial

void AppleSocial::OnMade() { AppleClient().Revoked.Add(this, &AppleSocial::ClearId); }

// The optional always holds a text, so LogIn may dereference it and tests the text itself for
// being empty.
std::optional<std::string> AppleSocial::Id() const { return Preferences().GetText(AppleUserIdKey, ""); }

void AppleSocial::ClearId() {
  platform::Log("[AppleLogin]: Delete AppleUserId");
  Preferences().Delete(AppleUserIdKey);
}

// Tries the cheapest way first: the stored id, then the quick log-in, then the full one. The first
// two can fail without ending a log-in that may ask the player.
Task<bool> AppleSocial::LogIn(bool silent) {
  if (!AppleClient().isSupported) co_return false;
  if (const std::string stored = *Id(); !stored.empty()) {
    platform::Log("[AppleLogin]: CheckCredentialStatusForUserId - appleUserId : {}", stored);
    const AppleSignIn::StateAnswer answer = co_await AppleClient().StateOf(stored);
    if (answer.error.empty() && answer.state == AppleSignIn::CredentialState::Authorized) co_return true;
    // An id that could not be confirmed is dropped in both cases. An error in the check ends the
    // log-in here, while a state other than Authorized goes on to a new one.
    ClearId();
    if (!answer.error.empty()) {
      LogWarning("[AppleLogin]: Error while trying to get credential state {}", answer.error);
      co_return false;
    }
  }
  if (silent) co_return false;
  platform::Log("[AppleLogin]: AttemptQuickLogin");
  AppleSignIn::Credential credential = co_await AppleClient().QuickLogIn();
  if (!credential.error.empty()) {
    LogWarning("[AppleLogin]: Quick Login Failed {}", credential.error);
    credential = co_await AppleClient().LogIn();
  }
  // Looks at whichever credential came last, so it fails only when the full log-in has failed too.
  if (!credential.error.empty()) {
    LogWarning("[AppleLogin]: Sign in with Apple failed {}", credential.error);
    co_return false;
  }
  // An empty id would read as no account at the next log-in, so it is not stored.
  if (credential.userId.empty()) {
    LogWarning("[AppleLogin]: appleIdCredential is null");
    co_return false;
  }
  Preferences().Set(AppleUserIdKey, credential.userId);
  co_return true;
}

void AppleSocial::LogOut() {
  LogWarning("[AppleLogin]: LogOut");
  ClearId();
  AppleClient().Revoked.Remove(this, &AppleSocial::ClearId);
}

void AppleSocial::Update() {
  // exchange returns the former value, so the line is logged at the first call only, while the
  // client is updated at each.
  if (!std::exchange(isUpdated, true)) platform::Log("[AppleLogin]: Update appleAuthManager");
  AppleClient().Update();
}

}  // namespace Ostrel
