/*
 * Connects the game to the backend for the player's profile, friends, gifts, invitations and
 * suggestions. Most operations first pass through SignedIn, which loads the player again if the
 * session now belongs to another account. Changes go to the backend first, and the friends book,
 * the inbox and _myUser follow once it agrees. Waiting for an answer gives other code a chance to
 * log out, which is why _myUser is tested again after some calls. Suggestions are different: they
 * live in the preferences and outlast a run.
 */
#include "social/friends/service/nakama_friend_service.h"

#include "backend/api/net_work_controller.h"
#include "backend/session/nakama_session_api.h"
#include "backend/social/nakama_friend_api.h"
#include "core/helpers/debug.h"
#include "platform/data/json.h"
#include "platform/files/key_value_file.h"
#include "social/common/timer.h"

namespace Vestra {

using namespace platform;

DESCRIBE(NakamaFriendService) { BASE(Component); }

// --- The player himself

// The game may have begun anew with another account.
bool NakamaFriendService::KnowsPlayer() const {
  const auto& account = NakamaSessionApi::Instance->Account;
  // The order matters: _isAuthenticated is set after _myUser, so testing it first keeps a missing
  // player from being read.
  return _isAuthenticated && account && account->id == _myUser->Id;
}

Task<bool> NakamaFriendService::SignedIn() { co_return KnowsPlayer() || co_await Authenticate(); }

// Signs in to the session, then loads the player unless he is the one already known. Without a
// session the player is dropped, but the books stay until an account is loaded.
Task<bool> NakamaFriendService::Authenticate() {
  if (!co_await NakamaSessionApi::Instance->Authenticate()) {
    _myUser = nullptr;
    co_return _isAuthenticated = false;
  }
  if (KnowsPlayer()) co_return true;
  // Another account must not inherit friends, inbox or cursor, so they go before its data is
  // loaded.
  Forget();
  try {
    const auto me = UserModel::FromApiUser<UserModel::Player>(NakamaSessionApi::Instance->Account.value());
    const FriendPayload::Metadata counts = co_await NakamaFriendApi::Instance->GetMetadata();
    me->InvitesSent = counts.invite.invites_sent;
    me->RewardsClaimed = counts.invite.rewards_claimed;
    // The backend counts in milliseconds, TimeUntil in seconds: 1700000000000 becomes 1700000000.
    me->InviteResetTimestamp = counts.invite.reset_timestamp / 1000;
    // TakeGifts writes into _myUser, so it has to be set by now.
    _myUser = me;
    TakeGifts(counts.gifts);
    _isAuthenticated = true;
  } catch (const std::exception&) {
    _isAuthenticated = false;
    Debug::LogException();
  }
  co_return _isAuthenticated;
}

Task<> NakamaFriendService::Authenticate(Callback<bool> callback) { callback(co_await Authenticate()); }

void NakamaFriendService::Forget() {
  _isAuthenticated = false;
  _friendsBook.Clear();
  _notifications.Clear();
  _notificationCursor.clear();
  _myUser = nullptr;
}

// Goes further than Forget, which is also used on a change of account: the session is made invalid
// and the saved suggestions are deleted.
void NakamaFriendService::Logout() {
  Forget();
  NakamaSessionApi::Instance->Invalidate();
  ClearSuggestionCache();
}

NakamaFriendService::Perhaps<std::string> NakamaFriendService::CheckUserName(std::string userName) {
  return NakamaFriendApi::Instance->CheckUserName(std::move(userName));
}

Task<bool> NakamaFriendService::SetProfile(std::string campName, int profileImage,
                                           std::string profilePicUrl) {
  if (!co_await SignedIn() || !_myUser) co_return false;
  // This reference keeps the player object alive if a logout clears _myUser during the calls
  // below. His fields change after the backend has agreed.
  const Ptr<UserModel::Player> me = _myUser;
  if (me->IsCreated()) {
    if (!co_await NakamaFriendApi::Instance->UpdateInfo(campName, profileImage, profilePicUrl))
      co_return false;
  } else {
    const auto tag = co_await NakamaFriendApi::Instance->CreateProfile(campName, profileImage, profilePicUrl);
    if (!tag) co_return false;
    // The tag comes from the backend when the profile is made; later updates leave it alone.
    me->Tag = *tag;
  }
  me->ProfileImage = profileImage;
  me->CampName = campName;
  me->ProfilePicUrl = profilePicUrl;
  co_return true;
}

Task<bool> NakamaFriendService::SetUserStats(FriendPayload::Stats stats) {
  if (!co_await SignedIn() || !_myUser || !_myUser->IsCreated()) co_return false;
  // The values are copied into the player first, because what is sent below is read back from him
  // by GetStats.
  _myUser->BestLevelId = stats.best_level;
  _myUser->TortoisePower = stats.tortoise_power;
  _myUser->TortoisesDiscovered = stats.tortoises_discovered;
  _myUser->Score = stats.score;
  _myUser->StarCount = stats.stars;
  co_return co_await NakamaFriendApi::Instance->UpdateStats(_myUser->GetStats());
}

// --- Friends

FriendsCategory NakamaFriendService::CategorizeFriends(const std::vector<BackendFriend>& entries) {
  constexpr int asked = 1, asks = 2, blocked = 3;
  FriendsCategory category;
  for (const BackendFriend& entry : entries) {
    const auto user = UserModel::FromApiUser<UserModel::Friend>(entry.user);
    // Disabled accounts and states above 3 are left out.
    if (user->Disabled || entry.state > blocked) continue;
    user->IsBlocked = entry.state == blocked;
    if (entry.state == asked) {
      category.pendingRequest.push_back(user);
    } else if (entry.state == asks) {
      category.pendingReceived.push_back(user);
    } else {
      // State 0 and blocked users both land here. A blocked one therefore counts as a friend for
      // IsFriend, and IsBlocked tells him apart.
      category.friends.push_back(user);
    }
  }
  return category;
}

Task<bool> NakamaFriendService::FetchFriends() {
  const auto entries = co_await NakamaFriendApi::Instance->GetFriends();
  // Without an answer the book keeps its old content and its old time.
  if (entries) _friendsBook.Populate(CategorizeFriends(*entries));
  co_return entries.has_value();
}

Task<bool> NakamaFriendService::UpdateFriends() { co_return co_await SignedIn() && co_await FetchFriends(); }

NakamaFriendService::Perhaps<FriendList> NakamaFriendService::GetFriendLists() {
  if (!co_await SignedIn()) co_return std::nullopt;
  // A fresh book is answered without looking at the network. A stale one is not handed out when
  // the fetch fails; the caller gets no list instead.
  if (_friendsBook.IsPopulated() || (NetWorkController::IsNetworkAvailable(0) && co_await FetchFriends()))
    co_return _friendsBook.GetList();
  co_return std::nullopt;
}

Task<bool> NakamaFriendService::InviteFriend(User user) {
  if (!co_await SignedIn() || !co_await NakamaFriendApi::Instance->AddFriend(user->Id)) co_return false;
  // Noted here at once, so HasInviteBeenSent is true without another fetch.
  _friendsBook.AddPendingRequest(user);
  RemoveCachedSuggestion(user->Id);
  co_return true;
}

Task<bool> NakamaFriendService::AcceptFriend(std::string id) {
  // The caller knows the person and not the notification, so the key is left empty and the inbox
  // is searched by sender below. RespondFriendRequest is the way for a caller who holds the
  // request.
  if (!co_await NakamaFriendApi::Instance->AcceptInvitation(id, "")) co_return false;
  _notifications.RemoveFrom(id);  // else answered requests would fill the inbox
  _friendsBook.AcceptPending(id);
  co_return true;
}

Task<bool> NakamaFriendService::RemoveFriend(std::string id) {
  if (!co_await NakamaFriendApi::Instance->RemoveFriend(id)) co_return false;
  // This also serves to refuse a request: the sender's entries leave the inbox even if he was no
  // friend.
  _notifications.RemoveFrom(id);
  _friendsBook.RemoveFriend(id);
  co_return true;
}

Task<NakamaFriendService::User> NakamaFriendService::GetUserByTag(std::string tag) {
  if (!co_await SignedIn()) co_return nullptr;
  // A blocked friend isn't taken from the book; his tag is passed on to the backend like an
  // unknown one.
  if (const User known = _friendsBook.GetFriendByTag(tag, false)) co_return known;
  co_return co_await NakamaFriendApi::Instance->FindUser(tag);
}

Task<bool> NakamaFriendService::BlockPlayer(User user) {
  if (!user) Debug::LogError("Tried to block a null player!");
  if (!user || !co_await SignedIn()) co_return false;
  RemoveCachedSuggestion(user->Id);
  co_return co_await NakamaFriendApi::Instance->BlockUser(user->Id);
}

Task<bool> NakamaFriendService::UnblockPlayer(User user) {
  if (!co_await SignedIn() || !co_await NakamaFriendApi::Instance->UnblockUser(user->Id)) co_return false;
  _friendsBook.RemoveFriend(user->Id);
  co_return true;
}

Task<bool> NakamaFriendService::AddFriendsByFacebook(Ids ids) {
  if (!co_await SignedIn()) co_return false;
  std::string joined;
  // The comma goes before an id unless it is the first, so 1, 2 and 3 become "1,2,3" and an empty
  // list stays an empty text.
  for (const std::string& id : ids) joined += (joined.empty() ? "" : ",") + id;
  const std::string question = JsonObject{{"friendIds", joined}}.ToJson();
  try {
    const auto answer =
        co_await NakamaSessionApi::Instance->CallFunction("add_friends_by_facebook", question);
    if (answer.status_code != 0) co_return false;
  } catch (const std::exception&) {
    Debug::LogException();
    co_return false;
  }
  _friendsBook.Clear();  // whoever asks next fetches them
  co_return true;
}

bool NakamaFriendService::HasInviteBeenSent(const User& user) const {
  // Friends count as invited too, blocked ones included, as do people who have asked the player
  // themselves.
  return user && !user->Id.empty() && (_friendsBook.IsPending(user->Id) || _friendsBook.IsFriend(user->Id));
}

// This changes the book. True means that the id was among the friends and has just been removed,
// so a second call with it gives false.
bool NakamaFriendService::IsStrangerEncounter(std::string_view id) {
  const auto known = _friendsBook.GetFriendById(id);
  if (known) _friendsBook.ClearExpiredFriend(*known);
  return static_cast<bool>(known);
}

// The friend is made up on the spot, anew at each call, and is not entered in the book, so
// searches by id or tag there don't find him.
FriendList NakamaFriendService::GetNPCs() {
  const auto npc = New<UserModel::Friend>();
  npc->Id = npc->RazezavirirId = "10000000000000000000000000000001";
  npc->ProfileType = UserModel::Friend::NPC;
  npc->Tag = "AAAAAAAAAA";
  npc->ProfilePicUrl = "Profile_picture_7";
  npc->Name = npc->CampName = "Sunny Hollow";
  npc->TortoisePower = npc->Score = npc->StarCount = 500;
  npc->TortoisesDiscovered = 1000;
  return {npc};
}

// --- Gifts of his own

static TimeSpan TimeUntil(std::int64_t unixSeconds) {
  // Negative once the moment has passed; the cooldown checks below rely on that.
  return Social::Date::FromUnixTime(unixSeconds) - DateTime::UtcNow();
}

void NakamaFriendService::TakeGifts(const FriendPayload::Gifts& gifts) {
  // The backend's list replaces the local one, so nothing has to be added up here and repeated
  // answers do no harm.
  _myUser->GiftRecipients = gifts.recipients;
  _myUser->GiftResetTimestamp = gifts.reset_timestamp / 1000;
}

Task<GiftErrorCode> NakamaFriendService::SendGiftToUser(User user, std::string giftId) {
  if (!co_await SignedIn()) co_return GiftErrorCode::ServerError;
  const auto answer = co_await NakamaFriendApi::Instance->SendGift(user->Id, giftId);
  const bool isSent = answer.status_code == 0;
  Debug::LogFormat("[Friend_log] SendGift response: {} {}", answer.status_code, isSent ? "True" : "False");
  if (isSent && _myUser) TakeGifts(answer.PayloadAs<FriendPayload::Gifts>());
  // The status is cast as it stands, so the values of GiftErrorCode have to match the backend's
  // codes, with 0 for success.
  co_return static_cast<GiftErrorCode>(answer.status_code);
}

int NakamaFriendService::GetGiftsRemaining() const {
  // More gifts sent than the limit give 0, not a negative number. Without a player the full limit
  // is returned.
  return std::max(0, GIFT_LIMIT - (_myUser ? _myUser->GiftsSent() : 0));
}

bool NakamaFriendService::IsGiftingCooldownExpired() const {
  // Stays false if the reset time can't be read inside the fence, so a failure counts as still
  // cooling down.
  bool isExpired = false;
  Fence([&] { isExpired = TimeUntil(_myUser->GiftResetTimestamp) < TimeSpan(); });
  return isExpired;
}

bool NakamaFriendService::HasUserBeenSentGift(const User& user) const {
  // Recipients count while the cooldown runs. With a reset at midnight, a gift sent at 23:00 still
  // counts at 23:59 and no longer at 00:01, though the list itself has not been cleared.
  return user && IsGiftingInCooldown() && std::ranges::count(_myUser->GiftRecipients, user->Id) > 0;
}

std::string NakamaFriendService::GetFormattedGiftCooldown() const {
  if (!_myUser) return {};
  // The display drops a minus sign, so without this floor a cooldown that ended a minute ago could
  // read as a minute left.
  const double seconds = std::max(0.0, TimeUntil(_myUser->GiftResetTimestamp).TotalSeconds());
  return Social::Timer::GetDisplayString(seconds, true);
}

// --- Invitations

Task<bool> NakamaFriendService::SocialInviteSent() {
  const auto reset = co_await NakamaFriendApi::Instance->SendSocialNetworkInvite();
  // The player is tested after the call because he may have logged out meanwhile; the count then
  // belongs to nobody here.
  if (!reset || !_myUser) co_return false;
  ++_myUser->InvitesSent;
  _myUser->InviteResetTimestamp = *reset / 1000;
  co_return true;
}

bool NakamaFriendService::IsSocialInviteInCooldown() const {
  return _myUser && TimeUntil(_myUser->InviteResetTimestamp) > TimeSpan();
}

Task<bool> NakamaFriendService::TryClaimSocialTortoise() {
  if (!co_await SignedIn() || !CanClaimSocialTortoise()) co_return false;
  if (!co_await NakamaFriendApi::Instance->ClaimSocialReward() || !_myUser) co_return false;
  // Mirrors the claim locally, so the counts are right before the next sign-in loads them from the
  // backend.
  _myUser->InvitesSent = 0;
  ++_myUser->RewardsClaimed;
  co_return true;
}

std::string NakamaFriendService::GetFormattedFindFriendsCooldown() {
  return Social::Timer::GetDisplayString(0, true);
}

// --- Suggestions

constexpr std::string_view suggestionsKey = "__friends_cache",
                           suggestionsTimeKey = "__friends_cache_timestamp";

NakamaFriendService::Perhaps<UserList> NakamaFriendService::GetRecommendedFriendsListAsync(
    std::string searchInput) {
  // Saved suggestions that haven't expired are returned without signing in or asking the backend.
  if (!IsSuggestionsCacheExpired()) co_return ReadCachedSuggestions();
  if (!co_await SignedIn()) co_return std::nullopt;
  auto users = co_await NakamaFriendApi::Instance->FindSuggestions(searchInput);
  // The candidates pass through a second backend call before they are shown. If either call fails
  // there is no result, and the saved list stays as it was.
  if (users) users = co_await NakamaFriendApi::Instance->CheckFriend(*users);
  if (!users) co_return std::nullopt;
  CacheSuggestions(*users);
  // An empty answer doesn't renew the time, so finding nobody once doesn't keep the player from
  // asking again for hours.
  if (!users->empty()) ResetSuggestionsCampTimestamp();
  co_return users;
}

// One that can't be read holds nobody: the next suggestions replace it.
UserList NakamaFriendService::ReadCachedSuggestions() {
  const std::string text = Preferences().GetText(suggestionsKey);
  UserList users;
  // If the text can't be parsed, users stays empty and the caller sees no suggestions.
  if (!text.empty()) Fence([&] { users = FromJson<UserList>(text); });
  return users;
}

void NakamaFriendService::CacheSuggestions(const UserList& users) {
  Preferences().Set(suggestionsKey, ToJson(users));
  Preferences().Flush();
}

void NakamaFriendService::RemoveCachedSuggestion(std::string_view id) {
  UserList users = ReadCachedSuggestions();
  // The list is written and flushed again when somebody was really removed; an unknown id costs a
  // read.
  if (std::erase_if(users, [&](const User& user) { return user->Id == id; }) > 0) CacheSuggestions(users);
}

void NakamaFriendService::ClearSuggestionCache() {
  Preferences().Delete(suggestionsKey);
  // The time goes with the list: left behind, it could make the emptied list pass for a fresh one.
  Preferences().Delete(suggestionsTimeKey);
  Preferences().Flush();
}

void NakamaFriendService::ResetSuggestionsCampTimestamp() {
  // Saves the moment nine hours ahead, not the present one: at 08:00 UTC it stores 17:00, as ticks
  // in text form, which GetSuggestionTimestamp reads back.
  Preferences().Set(suggestionsTimeKey, std::to_string((DateTime::UtcNow() + TimeSpan::Hours(9)).Ticks()));
}

DateTime NakamaFriendService::GetSuggestionTimestamp() {
  return DateTime(Social::Date::ReadNumber(suggestionsTimeKey));
}

// The component must have been added before this is called, as the test fixture does first of all,
// since Instance is dereferenced unchecked.
NakamaFriendService& TheFriendService() { return *NakamaFriendService::Instance; }

}  // namespace Vestra
