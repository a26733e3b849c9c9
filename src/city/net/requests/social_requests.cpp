#include "city/net/requests/social_requests.h"

#include <algorithm>
#include <map>

#include "city/net/objects/quest_data.h"

namespace Ostrel::NetworkRequests {

using namespace platform;

namespace {

bool Holds(const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; }

// Of a name that the answer must have.
DateTime NeededTime(const JsonObject& answer, std::string_view name) {
  const auto time = ReadServerTime(answer, name);
  if (!time) Raise("The server does not say when: {}", name);
  return *time;
}

}  // namespace

// --- Friends

RequestPtr GetUserByHashRequest(std::string_view hash, Callback<JsonObject> callback) {
  return Ask(NetworkRequestFriend::GetUserByHash, {{"hash", hash}}, callback);
}

RequestPtr GetUserHashRequest(Callback<UserHash> callback) {
  return Ask(NetworkRequestFriend::GetUserHash, {}, callback, [callback](const JsonObject& answer) {
    const JsonObject info = answer["hashInfo"].AsObject();
    callback({.Hash = info.GetText("hash"), .ExpirationTime = NeededTime(info, "expiration")});
  });
}

namespace {

FriendRequestAnswer ReadFriendRequest(const JsonObject& answer) {
  using State = FriendRequestAnswer::State;
  FriendRequestAnswer read{.Left = answer.GetInt("left")};
  const std::string state = answer["state"].AsText();
  if (state == "accepted") {
    read.state = State::Accepted;
  } else if (state == "sent") {
    read.state = State::Sent;
  } else if (state != "declined") {
    Raise("An invitation is in no such state as \"{}\"", state);
  }
  const JsonValue* reason = answer.Find("reason");
  if (!reason || reason->IsNull()) return read;
  if (reason->AsText() != "limitReached")
    Raise("An invitation fails for an unknown reason: {}", reason->AsText());
  read.reason = FriendRequestAnswer::Reason::LimitReached;
  return read;
}

}  // namespace

RequestPtr SendFriendRequestRequest(int playerId, bool byLink, Callback<FriendRequestAnswer> callback) {
  return Reading(NetworkRequestFriend::SendFriendRequest, {{"game_friend_id", playerId}, {"by_link", byLink}},
                 [callback](const JsonObject& answer) { callback(ReadFriendRequest(answer)); });
}

// --- Game requests, gifts and wake-ups

RequestPtr SendRequestRequest(const std::vector<int>& friends, int itemId, bool IsItem) {
  return Call(NetworkRequestRequest::SendRequest,
              {{"type", IsItem ? "request" : "event"},
               {"recipients", JsonArray::From(friends)},
               {"adinfo", JsonObject{{IsItem ? "itemId" : "eventId", itemId}}},
               {"notificationText", "notificationText"}});
}

namespace ResolveRequestRequest {

namespace {
JsonObject Resolved(const std::vector<int>& accepted, const std::vector<int>& granted,
                    const std::vector<int>& expired) {
  return {{"accepted", JsonArray::From(accepted)},
          {"declined", nullptr},
          {"expired", JsonArray::From(expired)},
          {"granted", JsonArray::From(granted)}};
}
}  // namespace

RequestPtr AcceptRequest(int requestId) {
  return Call(NetworkRequestRequest::ResolveRequest, Resolved({requestId}, {}, {}));
}
RequestPtr ReceiveGift(int requestId, Callback<bool> callback) {
  return Ask(NetworkRequestRequest::ResolveRequest, Resolved({}, {requestId}, {}), callback,
             [callback, requestId](const JsonObject& answer) {
               callback(answer.GetArray("granted") && Holds(IntsOf(answer, "granted"), requestId));
             });
}
RequestPtr Expire(const std::vector<int>& expired) {
  return Call(NetworkRequestRequest::ResolveRequest, Resolved({}, {}, expired));
}

}  // namespace ResolveRequestRequest

RequestPtr WakeUpRequestRequest(const std::vector<int>& playerIds) {
  return Call(NetworkRequestRequest::WakeUpRequest, {{"recipients", JsonArray::From(playerIds)}});
}

RequestPtr GetWakeUpAwardRequest(int playerId, Callback<bool> callback) {
  return Ask(NetworkRequestRequest::GetWakeUpAward, {{"recipients", JsonArray::Of(playerId)}}, callback,
             [callback, playerId](const JsonObject& answer) {
               callback(Holds(IntsOf(answer, "friendIds"), playerId));
             });
}

RequestPtr WakeUpRequest(Callback<bool> callback) {
  return Ask(NetworkRequestRequest::WakeUp, {}, callback,
             [callback](const JsonObject& answer) { callback(answer["success"].AsBool()); });
}

// --- Help on buildings

RequestPtr UseAssistanceRequest(int entityId, int sceneId, FriendHelpType type, std::string_view assistKey,
                                Callback<Resources> callback) {
  const JsonObject data{{"sceneId", sceneId},
                        {"entity_id", entityId},
                        {"type", NamesOf<FriendHelpType>().Find(static_cast<int>(type))->InXml()},
                        {"assistKey", assistKey}};
  return Reading(NetworkRequestAssistance::UseAssistance, data,
                 [sceneId, callback](const JsonObject& answer) {
                   const Resources awards = AwardsOf(answer);
                   GiveBuildingAwards(awards, sceneId, false);
                   callback(awards);
                 });
}

// --- Gifts of the game itself

CommunityGiftOrigin::CommunityGiftOrigin(const JsonObject& data)
    : Id(data["id"].ToInt()),
      Type(static_cast<CommunityGiftType>(data["type"].ToInt())),
      Resources(AwardsOf(data)) {}

CommunityGift::CommunityGift(const JsonObject& data, CommunityGiftOrigin origin)
    : Id(data["id"].ToInt()), ReceiveDate(NeededTime(data, "createdAt")), Origin(std::move(origin)) {}

namespace {

std::vector<CommunityGift> ReadGifts(const JsonObject& answer) {
  if (answer.Contains("error")) return {};
  std::map<int, CommunityGiftOrigin> origins;
  for (const JsonValue& element : answer["origins"].AsArray()) {
    const CommunityGiftOrigin origin(element.AsObject());
    if (!origins.emplace(origin.Id, origin).second) Raise("Two gifts have the origin {}", origin.Id);
  }
  std::vector<CommunityGift> gifts;
  for (const JsonValue& element : answer["encouragements"].AsArray()) {
    const JsonObject gift = element.AsObject();
    const auto origin = origins.find(gift["originId"].ToInt());
    if (origin == origins.end()) Raise("A gift comes from nowhere: {}", gift.ToJson());
    gifts.emplace_back(gift, origin->second);
  }
  return gifts;
}

}  // namespace

RequestPtr GetEncouragementsRequest(Callback<std::vector<CommunityGift>> callback) {
  return AtOnce(Ask(NetworkRequestEncouragement::GetEncouragements, {}, callback,
                    [callback](const JsonObject& answer) { callback(ReadGifts(answer)); }));
}
RequestPtr ResolveEncouragementsRequest(int requestId, Callback<std::vector<int>> callback) {
  return Ask(NetworkRequestEncouragement::ResolveEncouragements, {{"granted", JsonArray::Of(requestId)}},
             callback, [callback](const JsonObject& answer) { callback(IntsOf(answer, "granted")); });
}
RequestPtr UseCodeRequest(std::string_view code, bool grant, Callback<CommunityGift> callback) {
  return Ask(NetworkRequestEncouragement::UseCode, {{"code", code}, {"grant", grant}}, callback,
             [callback](const JsonObject& answer) {
               callback(CommunityGift(answer, CommunityGiftOrigin(answer["origin"].AsObject())));
             });
}

// --- Groups that compete

PlayerScore::PlayerScore(const JsonObject& data)
    : PlayerId(data["playerId"].ToInt()), Rank(data["rank"].ToInt()), Score(data["score"].ToInt()) {}

RequestPtr Leaderboards::GetGroupScoresRequest(int groupId, Callback<std::vector<PlayerScore>> callback) {
  return AtOnce(Ask(NetworkRequestLeaderboards::GetGroupScores, {{"group_id", groupId}}, callback,
                    [callback](const JsonObject& answer) {
                      std::vector<PlayerScore> scores;
                      for (const JsonValue& score : answer["scores"].AsArray()) {
                        if (score.Kind() == JsonKind::Object) scores.emplace_back(score.AsObject());
                      }
                      callback(scores);
                    }));
}
RequestPtr Leaderboards::GetGroupInfoRequest(int groupId, Callback<JsonObject> callback) {
  return AtOnce(Ask(NetworkRequestLeaderboards::GetGroupInfo, {{"group_id", groupId}}, callback));
}
RequestPtr Leaderboards::GetAwardRequest(int groupId, Callback<Resources> callback) {
  return AtOnce(AskAwards(NetworkRequestLeaderboards::GetAward, {{"group_id", groupId}}, callback));
}

}  // namespace Ostrel::NetworkRequests
