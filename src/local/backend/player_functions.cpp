/*
 * Answers calls about a player's save, profile, links to platforms and friends. Each function gets
 * the backend, the user who asks and the question, and returns a number with its data; the table
 * at the end ties them to their names. They share the user's JSON: "storage" has the texts of the
 * save, "metadata" his profile and level, "gifts" and "invite" what he has sent. These sections
 * are handles, so setting a member changes the user himself. SetUserData compares versions before
 * Store replaces a save, and FindSuggestions lists just those with a tag, as CreateProfile gives
 * one.
 */
#include <algorithm>

#include "core/text/blanks.h"
#include "core/text/letters.h"
#include "local/backend/backend.h"
#include "local/backend/friendships.h"
#include "local/city/city.h"
#include "local/city/residents.h"
#include "platform/data/encoding.h"
#include "platform/device/accounts.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"
#include "platform/object/random.h"

// The functions of the server around a player: his save, his profile, his friends. Each family has its own
// number for success.
namespace Vestra {

using namespace platform;

namespace {

// The first family answers 1 for success and the second 0, so a function must keep to the number
// its caller expects. A save refused because of another device is 2, not a number below zero.
constexpr int savedWell = 1, savedElsewhere = 2, doneWell = 0;
constexpr std::string_view versionKey = "save_version";

std::int64_t Milliseconds() { return ServerSeconds() * 1000; }

JsonObject StorageOf(const JsonObject& user) { return SectionOf(user, "storage"); }
JsonObject MetadataOf(const JsonObject& user) { return SectionOf(user, "metadata"); }

// A key that isn't stored is left out of the answer, not given as an empty text. Without "keys"
// the answer is empty.
JsonObject StoredUnder(const JsonObject& user, const JsonObject& question) {
  const JsonObject found;
  for (const JsonValue& key : question.GetArray("keys").value_or(JsonArray())) {
    if (const JsonValue* text = StorageOf(user).Find(key.AsText())) found.Set(key.AsText(), *text);
  }
  return found;
}

// A save has a version, also when an older program has sent it, which names none.
void Store(const JsonObject& user, const JsonObject& question) {
  const JsonObject data = question["data"].AsObject(), storage = StorageOf(user);
  // Set before the loop, so that a version among the data replaces the new one. Keys that aren't
  // sent keep their old text.
  if (data.Contains("save_player_data")) storage.Set(versionKey, NewGuid());
  for (const auto& [key, text] : data) storage.Set(key, text.AsText());
}

// Most versions are a visit and the time of its last deed, in as many digits for centuries. Who holds a later
// deed of a visit holds the earlier ones.
bool Holds(const std::string& version, const std::string& other) {
  // "a 0005" holds "a 0003": both begin with "a ", and the text is greater, which tells the later
  // one just with equally many digits. Where other has no space, find gives npos, npos + 1 is 0
  // and visit is empty, so nothing but the same version holds it.
  const std::string visit = other.substr(0, other.find(' ') + 1);
  return version == other || (!visit.empty() && version.starts_with(visit) && version > other);
}

// Whether the device that sends a save has not seen the present one. An older program doesn't tell.
bool IsSavedElsewhere(const JsonObject& user, const JsonObject& question) {
  const auto seen = question.GetArray("replaces");
  const std::string present = StorageOf(user).GetText(versionKey);
  // With "replaces" there but empty, a present version counts as unseen and the save is refused.
  // Without "replaces", or while no version is stored, it is taken.
  return seen && !present.empty() && std::ranges::none_of(*seen, [&](const JsonValue& version) {
           return Holds(version.AsText(), present);
         });
}

// A save without this note of its level and time counts as none.
FunctionAnswer SetUserData(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  // Asked before Store, which overwrites the version that is compared.
  if (IsSavedElsewhere(user, question)) return {savedElsewhere, {}};
  Store(user, question);
  const JsonObject metadata = MetadataOf(user);
  for (const char* number : {"level", "vip_level", "vip_point", "play_time"}) {
    metadata.Set(number, question.GetLong(number, 0));
  }
  metadata.Set("save_timestamp", ServerSeconds());
  // Written as text after the numbers are set: this copy doesn't follow later changes of the
  // metadata until the next save.
  StorageOf(user).Set("save_metadata", metadata.ToJson());
  return {savedWell, JsonObject{{"timestamp", ServerSeconds()}}};
}

FunctionAnswer DownloadSave(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  return {savedWell, StoredUnder(user, question)};
}

// The save of whoever else is linked with this account of a platform. Who signs in to his own again has
// nothing to choose from.
FunctionAnswer SyncDataWithAuth(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string account = OwnerOfLogIn(question.GetText("token"));
  // The token has to belong to the account that the question names. An empty owner is refused
  // first, as it would equal a missing userId.
  if (account.empty() || account != question.GetText("userId")) return {-1, {}};
  const std::string provider = question.GetText("provider");
  const char* member = provider == "facebook"    ? "facebookId"
                       : provider == "applesign" ? "appleId"
                                                 : "googleId";
  for (const auto& [id, other] : backend.Users()) {
    // The asking user is passed over. An empty object with success means that nobody else is
    // linked with the account.
    if (id != user.GetText("id") && other.AsObject().GetText(member) == account)
      return {savedWell, StoredUnder(other.AsObject(), question)};
  }
  return {savedWell, JsonObject()};
}

FunctionAnswer UploadSave(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  Store(user, question);
  return {savedWell, {}};
}

FunctionAnswer UnlinkFacebook(LocalBackend&, const JsonObject& user, const JsonObject&) {
  user.Remove("facebookId");
  return {doneWell, {}};
}
FunctionAnswer UnlinkApple(LocalBackend&, const JsonObject& user, const JsonObject&) {
  user.Remove("appleId");
  return {doneWell, {}};
}
FunctionAnswer UnlinkGoogle(LocalBackend&, const JsonObject& user, const JsonObject&) {
  user.Remove("googleId");
  return {doneWell, {}};
}

// Takes an account of a platform away from whoever has it; the game links it afterwards.
FunctionAnswer Hijack(LocalBackend& backend, const std::string& account, std::string_view member) {
  // An empty account would match each user without a link, since a missing member reads as empty.
  if (account.empty()) return {-1, {}};
  for (const auto& [id, other] : backend.Users()) {
    if (other.AsObject().GetText(member) == account) other.AsObject().Remove(member);
  }
  return {doneWell, {}};
}
FunctionAnswer HijackFacebook(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  return Hijack(backend, OwnerOfLogIn(question.GetText("fb_token")), "facebookId");
}
FunctionAnswer HijackApple(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  return Hijack(backend, question.GetText("apple_id"), "appleId");
}
FunctionAnswer HijackGoogle(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  return Hijack(backend, question.GetText("google_id"), "googleId");
}

// From now on this device opens the account that is linked with one of the given ones.
FunctionAnswer SetAsSecondaryDevice(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  constexpr std::pair<const char*, const char*> links[] = {
      {"fb_user_id", "facebookId"}, {"google_user_id", "googleId"}, {"apple_user_id", "appleId"}};
  for (const auto& [id, user] : backend.Users()) {
    bool isHim = id == question.GetText("nakama_id");
    for (const auto& [asked, member] : links) {
      const std::string account = question.GetText(asked);
      // Accounts left empty in the question are ignored, else they would fit a user without that
      // link. The first user who fits by his id or by one account is taken.
      isHim = isHim || (!account.empty() && user.AsObject().GetText(member) == account);
    }
    if (!isHim) continue;
    backend.Section("devices").Set(question.GetNonEmptyString("device_id"), id);
    return {doneWell, {}};
  }
  return {-1, {}};
}

FunctionAnswer SetRazezavirirId(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  MetadataOf(user).Set("razezavirir_id", question.GetNonEmptyString("razezavirir_id"));
  return {savedWell, {}};
}

// A page of all users, by their ids.
FunctionAnswer FilterUsers(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  int left = question.GetInt("limit", 100), skipped = question.GetInt("offset", 0);
  const JsonObject page;
  for (const auto& [id, user] : backend.Users()) {
    // With offset 2 and limit 3 the first two users are skipped, the next three are added and the
    // sixth ends the loop. Once below zero, skipped holds nobody back.
    if (skipped-- > 0) continue;
    if (left-- <= 0) break;
    page.Add(id, PublicUser(user.AsObject()));
  }
  return {savedWell, page};
}

// Keeps a name known whose call needs no work here, and answers it with success.
FunctionAnswer DoNothing(LocalBackend&, const JsonObject&, const JsonObject&) { return {doneWell, {}}; }

JsonObject GiftsOf(const JsonObject& user) {
  const JsonObject gifts = SectionOf(user, "gifts");
  // The list of today's recipients begins anew at midnight, as it does in the game. Where it ends at another
  // one, it was made yesterday, or for a friend whose clock is ahead.
  const DateTime today = DateTime::FromUnixSeconds(static_cast<double>(ServerSeconds())).ToLocal().Date();
  // The end of today, in milliseconds: at 15:00 on the 4th it is 00:00 on the 5th, by local time.
  // Whoever asks first on a new day thus renews the list, even by a mere look.
  const std::int64_t midnight = static_cast<std::int64_t>(today.AddDays(1).ToUnixSeconds()) * 1000;
  if (gifts.GetLong("reset_timestamp", 0) != midnight) {
    gifts.Set("recipients", JsonArray());
    gifts.Set("reset_timestamp", midnight);
  }
  return gifts;
}

JsonObject InvitesOf(const JsonObject& user) {
  const JsonObject invites = SectionOf(user, "invite");
  // Written back so that the answer has the numbers also for a user who has invited nobody. The
  // time below becomes now just where there is none.
  for (const char* number : {"rewards_claimed", "invites_sent"})
    invites.Set(number, invites.GetInt(number, 0));
  invites.Set("reset_timestamp", invites.GetLong("reset_timestamp", Milliseconds()));
  return invites;
}

FunctionAnswer GetMetadata(LocalBackend&, const JsonObject& user, const JsonObject&) {
  return {savedWell, JsonObject{{"gifts", GiftsOf(user)}, {"invite", InvitesOf(user)}}};
}

FunctionAnswer CheckUserName(LocalBackend&, const JsonObject&, const JsonObject& question) {
  return {savedWell, JsonObject{{"clean_word", question.GetText("user_name")}}};
}

FunctionAnswer UpdateAccount(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  const std::string name = question.GetNonEmptyString("user_name");
  // The name is kept in three places, which have to change together: FindSuggestions searches
  // "username", Described gives "displayName" as well, and the metadata have their own.
  user.Set("username", name);
  user.Set("displayName", name);
  user.Set("avatarUrl", question.GetText("avatar_url"));
  user.Set("updateTime", UtcText());
  MetadataOf(user).Set("user_name", name);
  MetadataOf(user).Set("profile_image", question.GetInt("profile_image", 0));
  return {doneWell, {}};
}

// Nobody is listed without a level, and his first save may still be on its way.
FunctionAnswer CreateProfile(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  UpdateAccount(backend, user, question);
  // The first eight characters of the id. The tag also marks that there is a profile, for
  // FindSuggestions looks for it.
  const std::string tag = user.GetText("id").substr(0, 8);
  const JsonObject metadata = MetadataOf(user);
  metadata.Set("tag", tag);
  // A level from an earlier save is kept if it is above 1, and so is the time of that save below.
  metadata.Set("level", std::max(metadata.GetInt("level", 0), 1));
  metadata.Set("save_timestamp", metadata.GetLong("save_timestamp", ServerSeconds()));
  user.Set("profileTime", ServerSeconds());
  return {doneWell, JsonObject{{"tag", tag}}};
}

FunctionAnswer UpdateStats(LocalBackend&, const JsonObject& user, const JsonObject& question) {
  for (const auto& [name, value] : question) MetadataOf(user).Set(name, value);
  return {doneWell, {}};
}

FunctionAnswer ClaimSocialReward(LocalBackend&, const JsonObject& user, const JsonObject&) {
  const JsonObject invites = InvitesOf(user);
  invites.Set("rewards_claimed", invites.GetInt("rewards_claimed", 0) + 1);
  invites.Set("invites_sent", 0);
  return {doneWell, {}};
}

FunctionAnswer SendInvite(LocalBackend&, const JsonObject& user, const JsonObject&) {
  const JsonObject invites = InvitesOf(user);
  invites.Set("invites_sent", invites.GetInt("invites_sent", 0) + 1);
  // 24 hours in milliseconds, counted from the latest invitation, so each one moves the time on.
  // The list of gifts ends at midnight instead.
  invites.Set("reset_timestamp", Milliseconds() + 86'400'000);
  return {doneWell, JsonObject{{"timestamp", invites["reset_timestamp"]}}};
}

JsonObject Described(const JsonObject& user) {
  return {{"id", user.GetText("id")},
          {"username", user.GetText("username")},
          {"display_name", user.GetText("displayName")},
          {"avatar_url", user.GetText("avatarUrl")},
          {"metadata", MetadataOf(user)}};
}

// Strangers who have a profile, in any order.
FunctionAnswer FindSuggestions(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  // Both sides are compared in small letters. An empty search is contained in each name and so
  // leaves out nobody.
  const std::string me = user.GetText("id"),
                    search = Ostrel::InSmallLetters(WithoutBlanksAround(question.GetText("search")));
  ResidentUsers(backend);
  std::vector<JsonObject> found;
  for (const auto& [id, value] : backend.Users()) {
    const JsonObject other = value.AsObject();
    // An entry in either list is enough, whatever its state; it need not be a full friendship.
    if (id == me || FriendsOf(backend, me).Contains(id) || FriendsOf(backend, id).Contains(me)) continue;
    // Each one goes to a random place, the end included: with two found, to 0, 1 or 2.
    if (MetadataOf(other).Contains("tag") &&
        Ostrel::InSmallLetters(other.GetText("username")).contains(search))
      found.insert(found.begin() + RandomInt(0, static_cast<int>(found.size()) + 1), Described(other));
  }
  return {doneWell, JsonObject{{"users", JsonArray::From(found)}}};
}

FunctionAnswer FindUserByTag(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  for (const auto& [id, other] : backend.Users()) {
    // A user without a tag is found by his whole id. The first who fits ends the search.
    if (MetadataOf(other.AsObject()).GetText("tag", id) == question.GetText("tag")) {
      return {doneWell, JsonObject{{"user", JsonArray::Of(Described(other.AsObject()))}}};
    }
  }
  return {-1, {}};
}

FunctionAnswer CheckFriends(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  const JsonArray known;
  // Asks whether such users exist, not whether they are friends. Unknown ids are dropped and the
  // order stays.
  for (const JsonValue& id : question.GetArray("userIds").value_or(JsonArray())) {
    if (backend.Users().Contains(id.AsText())) known.Add(id);
  }
  return {savedWell, known};
}

FunctionAnswer VisitFriend(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  const auto other = backend.Users().GetObject(question.GetText("userId"));
  if (!other) return {-1, {}};
  return {savedWell, JsonObject{{"Level_Home", StorageOf(*other).GetText("Level_Home")},
                                {"_ownedMonsters", StorageOf(*other).GetText("_ownedMonsters")}}};
}

// The first is also the answer for a user who exists but isn't a friend.
constexpr int nobodyThere = -1, alreadySent = -4;

FunctionAnswer SendGift(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string whom = question.GetText("user_id");
  const JsonObject gifts = GiftsOf(user);
  const JsonArray recipients = ListOf(gifts, "recipients");
  if (FriendsOf(backend, user.GetText("id")).GetInt(whom) != Friends) return {nobodyThere, gifts};
  for (const JsonValue& before : recipients) {
    if (before.AsText() == whom) return {alreadySent, gifts};
  }
  // The list is a handle into gifts, so the answer below already has the new recipient.
  recipients.Add(whom);
  // Both times are in seconds, unlike "reset_timestamp"; the gift ends after 7 * 86400 = 604800 of
  // them.
  backend.Notify(whom, giftCode, user.GetText("id"),
                 {{"gift_id", question.GetText("gift_id")},
                  {"reg_timestamp", ServerSeconds()},
                  {"expire_timestamp", ServerSeconds() + 7 * 86400}});
  return {doneWell, gifts};
}

// The ids come as one text, "1,2".
FunctionAnswer AddFacebookFriends(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  // The commas let whole ids be found: ",1,2," contains ",2,", while ",12," doesn't. An empty
  // account is left out, because without ids the text is ",,", which it would fit.
  const std::string ids = "," + question.GetText("friendIds") + ",";
  const JsonArray found;
  for (const auto& [id, other] : backend.Users()) {
    const std::string account = other.AsObject().GetText("facebookId");
    if (!account.empty() && ids.find("," + account + ",") != std::string::npos) found.Add(id);
  }
  BackendOperations::Find("friends/add")(backend, user, {{"ids", found}});
  return {doneWell, {}};
}

// A new function needs a line here to be reached. The text is the name that it is called by, so it
// can't change without the caller.
const BackendFunctions playerFunctions{
    {"set_user_data", SetUserData},
    {"save_download", DownloadSave},
    {"save_upload", UploadSave},
    {"sync_data_with_auth", SyncDataWithAuth},
    {"unlink_facebook", UnlinkFacebook},
    {"unlink_apple", UnlinkApple},
    {"unlink_google", UnlinkGoogle},
    {"update_social_map", DoNothing},
    {"hijack_facebook_link", HijackFacebook},
    {"hijack_apple_link", HijackApple},
    {"hijack_google_link", HijackGoogle},
    {"set_as_secondary_device", SetAsSecondaryDevice},
    {"set_razezavirir_id", SetRazezavirirId},
    {"filter_users", FilterUsers},
    {"get_metadata", GetMetadata},
    {"check_user_name", CheckUserName},
    {"create_profile", CreateProfile},
    {"update_account", UpdateAccount},
    {"update_user_stats", UpdateStats},
    {"claim_social_reward", ClaimSocialReward},
    {"send_social_network_invite", SendInvite},
    {"find_random_suggestions", FindSuggestions},
    {"find_user_by_tag", FindUserByTag},
    {"friend_check", CheckFriends},
    {"friend_visit", VisitFriend},
    {"send_gift", SendGift},
    {"add_friends_by_facebook", AddFacebookFriends},
};

}  // namespace
}  // namespace Vestra
