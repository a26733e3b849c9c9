#include "local/city.h"
#include "platform/data/encoding.h"
#include "platform/files/cipher.h"

// Other players. There are none on this machine, so what is sent to them arrives nowhere, but nothing fails.
namespace Vestra {

using namespace platform;

namespace {

constexpr int day = 86400;

// What the player takes up, or what has run out, is gone from his lists.
JsonObject ResolveRequest(LocalCity& city, const JsonObject& question) {
  for (const char* ids : {"accepted", "granted", "expired"}) {
    for (const JsonValue& id : ListOf(question, ids)) {
      for (const char* list : {"requests", "requestsAccepted"})
        city.Section(list).Remove(std::to_string(id.ToInt()));
    }
  }
  return {{"accepted", ListOf(question, "accepted")}, {"granted", ListOf(question, "granted")}};
}

JsonObject GetRequests(LocalCity& city, const JsonObject&) {
  return {{"requests", city.Section("requests")}, {"requestsAccepted", city.Section("requestsAccepted")}};
}

JsonObject GetWakeUpAward(LocalCity&, const JsonObject& question) {
  return {{"friendIds", ListOf(question, "recipients")}};
}
JsonObject WakeUp(LocalCity&, const JsonObject&) { return {{"success", true}}; }
JsonObject GetWakeUpState(LocalCity&, const JsonObject&) { return {{"awakened_friends", JsonArray()}}; }

JsonObject GetAssistance(LocalCity&, const JsonObject&) { return {{"available", JsonObject()}}; }

// The same for a player as long as he keeps his city.
std::string HashOf(LocalCity& city) { return ToHex(Md5(city.Player().GetText("merge_udid"))).substr(0, 12); }

JsonObject GetUserHash(LocalCity& city, const JsonObject&) {
  return {{"hashInfo", JsonObject{{"hash", HashOf(city)}, {"expiration", ServerSeconds() + day}}}};
}
JsonObject GetUserByHash(LocalCity& city, const JsonObject& question) {
  if (question.GetText("hash") != HashOf(city)) return {};
  return {{"hashInfo", JsonObject{{"player_id", city.Player().GetInt("player_id", 0)},
                                  {"expiration", ServerSeconds() + day}}}};
}
JsonObject SendFriendRequest(LocalCity&, const JsonObject&) { return {{"state", "sent"}}; }

JsonObject ResolveEncouragements(LocalCity&, const JsonObject& question) {
  return {{"granted", ListOf(question, "granted")}};
}

const CityAnswers answers{
    {"Request\\ResolveRequest", ResolveRequest},
    {"Request\\GetRequests", GetRequests},
    {"Request\\GetWakeUpAward", GetWakeUpAward},
    {"Request\\WakeUp", WakeUp},
    {"Request\\GetWakeUpState", GetWakeUpState},
    {"Assistance\\GetAssistance", GetAssistance},
    {"Friend\\GetUserHash", GetUserHash},
    {"Friend\\GetUserByHash", GetUserByHash},
    {"Friend\\SendFriendRequest", SendFriendRequest},
    {"Encouragement\\ResolveEncouragements", ResolveEncouragements},
};

}  // namespace
}  // namespace Vestra
