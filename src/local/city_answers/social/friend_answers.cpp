#include "city/config/configs_lib/progress_tables.h"
#include "local/city/population.h"
#include "local/city_answers/social/social_life.h"
#include "local/shipped_table.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"

// Friendships that begin and end.
namespace Vestra {

using namespace platform;
using SocialLife::RelationTo, SocialLife::ResidentsWho, SocialLife::SetRelation;

namespace {

JsonObject AskedResident(const JsonObject& question) {
  const int id = question.GetNonNullInt("game_friend_id");
  const auto resident = Residents::Find(id);
  if (!resident) Raise("There is no player {}", id);
  return *resident;
}

JsonObject GetRecommendedFriends(LocalCity& city, const JsonObject&) {
  const JsonObject info, incoming, outgoing;
  const JsonArray recommended;
  for (const JsonObject& resident : Residents::All()) {
    const std::string relation = RelationTo(city, resident),
                      id = std::to_string(resident.GetNonNullInt("player_id"));
    if (relation == "friend" || relation == "stranger") continue;
    info.Set(id, SocialLife::RecordOf(city, resident));
    if (relation == "recommended")
      recommended.Add(resident["player_id"]);
    else
      (relation == "asks" ? incoming : outgoing).Set(id, "sent");
  }
  const JsonObject limits{{"OUTGOING_REQUEST_DAY_LIMIT", 4}, {"INCOMING_REQUEST_PENDING_LIMIT", 4}};
  const JsonObject requests{{"incoming", incoming}, {"outgoing", outgoing}, {"limit", limits}};
  return {{"info", info}, {"recommended", recommended}, {"requests", requests}};
}

// The bot does not count.
bool HasEnoughFriends(LocalCity& city) {
  return std::ssize(ResidentsWho(city, "friend")) - 1 >=
         ShippedTable<ConfigsLib::DbFriendLimits>().MaxFriendsCount;
}

JsonObject SendFriendRequest(LocalCity& city, const JsonObject& question) {
  const JsonObject resident = AskedResident(question);
  const int id = resident.GetNonNullInt("player_id");
  const std::string relation = RelationTo(city, resident);
  if (relation == "friend") return {{"state", "declined"}};
  if (HasEnoughFriends(city)) return {{"state", "declined"}, {"reason", "limitReached"}};
  if (relation == "asks") {
    SetRelation(city, id, "friend");
    return {{"state", "accepted"}, {"left", SocialLife::kHelpsPerDay}};
  }
  SetRelation(city, id, "asked");
  SocialLife::Plan(city, SocialLife::Deed::AnswersFriendRequest, id);
  return {{"state", "sent"}};
}

// Also takes the player's own request back.
JsonObject DeclineFriendRequest(LocalCity& city, const JsonObject& question) {
  const JsonObject resident = AskedResident(question);
  if (RelationTo(city, resident).starts_with("ask"))
    SetRelation(city, resident.GetNonNullInt("player_id"), "stranger");
  return {};
}

JsonObject RemoveFriend(LocalCity& city, const JsonObject& question) {
  const JsonObject resident = AskedResident(question);
  if (RelationTo(city, resident) == "friend" && !resident.Contains("bot"))
    SetRelation(city, resident.GetNonNullInt("player_id"), "recommended");
  return {};
}

// --- Invitation links

// The same for a player as long as he keeps his city.
std::string HashOf(LocalCity& city) { return ToHex(Md5(city.Player().GetText("merge_udid"))).substr(0, 12); }

JsonObject LinkInfo(const char* name, const JsonValue& value) {
  return {{"hashInfo", JsonObject{{name, value}, {"expiration", ServerSeconds() + SocialLife::kDay}}}};
}

JsonObject GetUserHash(LocalCity& city, const JsonObject&) { return LinkInfo("hash", HashOf(city)); }

JsonObject GetUserByHash(LocalCity& city, const JsonObject& question) {
  const std::string hash = question.GetText("hash");
  if (hash == HashOf(city)) return LinkInfo("player_id", city.Player()["player_id"]);
  for (const JsonObject& resident : Residents::All())
    if (!hash.empty() && resident.GetText("hash") == hash)
      return LinkInfo("player_id", resident["player_id"]);
  return {};
}

// --- Their help

JsonObject GetAssistance(LocalCity& city, const JsonObject&) {
  return {{"available", SectionOf(city.Section("assistance"), "available")}};
}

JsonObject DeclineAssistance(LocalCity& city, const JsonObject& question) {
  for (const auto& [sceneId, keys] : SectionOf(question, "scenes"))
    for (const JsonValue& key : keys.AsArray())
      SocialLife::TakeHelp(city, JsonValue(sceneId).ToInt(), key.AsText());
  return {};
}

const CityAnswers friendAnswers{
    {"Friend\\GetRecommendedFriends", GetRecommendedFriends},
    {"Friend\\SendFriendRequest", SendFriendRequest},
    {"Friend\\DeclineFriendRequest", DeclineFriendRequest},
    {"Friend\\RemoveFriend", RemoveFriend},
    {"Friend\\GetUserHash", GetUserHash},
    {"Friend\\GetUserByHash", GetUserByHash},
    {"Assistance\\GetAssistance", GetAssistance},
    {"Assistance\\DeclineAssistance", DeclineAssistance},
};

}  // namespace
}  // namespace Vestra
