/*
 * Keeps the residents as users of the local backend and plays their part towards a player. Nothing
 * runs in the background: each call of LetResidentsAnswer catches up with the clock, first with
 * the town's friends and a stranger's request, then with accepted invitations and gifts.
 * ResidentUsers brings their records up to date beforehand, because both steps work with them.
 */
#include "local/city/residents.h"

#include "local/backend/backend.h"
#include "local/backend/friendships.h"
#include "local/city/city.h"
#include "local/city/population.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr int secondsToAccept = 5;
constexpr int secondsToBeNoticed = 600;  // after a player has given himself a name

// A user without an id is new and gets it, with its times, just once. Name, level, picture and
// last save are written at each call, so a change in the population table also reaches users who
// are there already.
JsonObject UserOf(LocalBackend& backend, const JsonObject& resident) {
  const std::string id = Format("resident-{}", resident.GetNonNullInt("player_id")),
                    name = resident.GetText("name");
  const JsonObject user = SectionOf(backend.Users(), id), metadata = SectionOf(user, "metadata");
  if (!user.Contains("id")) {
    user.Set("id", id);
    for (const char* time : {"createTime", "updateTime"}) user.Set(time, UtcText());
  }
  for (const char* member : {"username", "displayName"}) user.Set(member, name);
  metadata.Set("tag", id);
  metadata.Set("level", resident.GetNonNullInt("level"));
  metadata.Set("profile_image", resident.GetInt("picture", 0));
  metadata.Set("save_timestamp", ServerSeconds() - 3600 * resident.GetInt("hoursAway", 0));
  return user;
}

// Serves for asking and for accepting. It goes through the backend's own operation in the name of
// the one who asks, so the backend's rules apply.
void AskToBeFriends(LocalBackend& backend, const JsonObject& who, const JsonObject& whom) {
  BackendOperations::Find("friends/add")(backend, who, {{"ids", JsonArray::Of(whom["id"])}});
}

// Who is a friend in the town is one in the garden, too. They come when he knows his way there: his first
// lesson is about a single friend.
void BringTownFriends(LocalBackend& backend, const JsonObject& user) {
  const std::string me = user.GetText("id");
  for (const JsonObject& resident : Residents::All()) {
    if (resident.GetBool("bot", false) || resident.GetText("relation") != "friend") continue;
    const std::string him = UserOf(backend, resident).GetText("id");
    if (FriendsOf(backend, me).Contains(him)) continue;  // he has decided already
    // Each user has a list of his own, so a friendship must be entered on both sides.
    FriendsOf(backend, me).Set(him, int{Friends});
    FriendsOf(backend, him).Set(me, int{Friends});
  }
}

}  // namespace

std::vector<JsonObject> ResidentUsers(LocalBackend& backend) {
  std::vector<JsonObject> users;
  for (const JsonObject& resident : Residents::All()) {
    if (!resident.GetBool("bot", false)) users.push_back(UserOf(backend, resident));
  }
  return users;
}

void LetResidentsAnswer(LocalBackend& backend, const JsonObject& user) {
  const auto named = user.GetLong("profileTime", 0);
  if (named == 0) return;
  const std::string me = user.GetText("id");
  const std::vector<JsonObject> residents = ResidentUsers(backend);
  // Happens once: a player named at 1000 is noticed at his first look from 1600 on.
  if (!user.GetBool("wasNoticed", false) && ServerSeconds() >= named + secondsToBeNoticed) {
    user.Set("wasNoticed", true);
    // Comes before the search for a stranger, which would otherwise pick one of the town's
    // friends.
    BringTownFriends(backend, user);
    const auto stranger = std::ranges::find_if(residents, [&](const JsonObject& resident) {
      return !FriendsOf(backend, me).Contains(resident.GetText("id"));
    });
    if (stranger != residents.end()) AskToBeFriends(backend, *stranger, user);
  }

  for (const JsonObject& resident : residents) {
    const std::string him = resident.GetText("id");
    // An invitation noted at 1000 is accepted from 1005 on; one without a noted time counts from 0
    // and is accepted at once.
    const bool hasThought = ServerSeconds() >= SectionOf(user, "invited").GetLong(him, 0) + secondsToAccept;
    if (FriendsOf(backend, me).GetInt(him) == Invited && hasThought) AskToBeFriends(backend, resident, user);
    // The backend takes one a day, and only among friends.
    if (!HasNotification(backend, me, him, giftCode))
      BackendFunctions::Find("send_gift")(backend, resident, {{"user_id", me}, {"gift_id", "0"}});
    // The two ids are swapped against the check before the gift: this clears the other direction,
    // on every pass, whether a gift was due or not.
    ForgetNotifications(backend, him, me, {giftCode, acceptedCode});
  }
}

}  // namespace Vestra
