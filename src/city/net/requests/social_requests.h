#pragma once

#include "city/net/requests/wire_values.h"

// Calls between players.
namespace Ostrel::NetworkRequests {

// --- Friends

RequestPtr GetUserByHashRequest(std::string_view hash, Callback<platform::JsonObject> callback);
struct UserHash {
  std::string Hash;                   // what the player shares, so that others find him
  platform::DateTime ExpirationTime;  // in the time of this device
};
RequestPtr GetUserHashRequest(Callback<UserHash> callback);

struct FriendRequestAnswer {
  INNER_ENUM(State, Declined, Accepted, Sent);
  INNER_ENUM(Reason, LimitReached);
  State state = State::Declined;
  std::optional<Reason> reason;
  std::optional<int> Left;  // the help energy for the new friend
};
// Also accepts an invitation: it is one in return.
RequestPtr SendFriendRequestRequest(int playerId, bool byLink, Callback<FriendRequestAnswer> callback);

// --- Game requests, gifts and wake-ups

RequestPtr SendRequestRequest(const std::vector<int>& friends, int itemId,
                              bool IsItem);  // or help with an event

// The player takes them up, or they have run out.
namespace ResolveRequestRequest {
RequestPtr AcceptRequest(int requestId);
RequestPtr ReceiveGift(int requestId, Callback<bool> callback);  // whether it is his now
RequestPtr Expire(const std::vector<int>& expired);
}  // namespace ResolveRequestRequest

RequestPtr WakeUpRequestRequest(const std::vector<int>& playerIds);
RequestPtr GetWakeUpAwardRequest(int playerId, Callback<bool> callback);
RequestPtr WakeUpRequest(Callback<bool> callback);

// --- Help on buildings

ENUM(FriendHelpType, building, production, event, delete_ XML("delete"));
RequestPtr UseAssistanceRequest(int entityId, int sceneId, FriendHelpType type, std::string_view assistKey,
                                Callback<Resources> callback = {});

// --- Gifts of the game itself

ENUM(CommunityGiftType, Simple, Weekly, Spring, Summer, Autumn, Winter, Xmas, StValentine, StPatrick, Easter,
     FourthJuly, Halloween, Thanksgiving);
struct CommunityGiftOrigin {
  explicit CommunityGiftOrigin(const platform::JsonObject& data);
  int Id;
  CommunityGiftType Type;
  ::Ostrel::Resources Resources;
};
struct CommunityGift {
  CommunityGift(const platform::JsonObject& data, CommunityGiftOrigin origin);
  int Id;
  platform::DateTime ReceiveDate;  // in the time of this device
  CommunityGiftOrigin Origin;
};
RequestPtr GetEncouragementsRequest(Callback<std::vector<CommunityGift>> callback);
RequestPtr ResolveEncouragementsRequest(int requestId, Callback<std::vector<int>> callback);
RequestPtr UseCodeRequest(std::string_view code, bool grant, Callback<CommunityGift> callback);

// --- Groups that compete

struct PlayerScore {
  explicit PlayerScore(const platform::JsonObject& data);
  int PlayerId, Rank, Score;
};
namespace Leaderboards {
RequestPtr GetGroupScoresRequest(int groupId, Callback<std::vector<PlayerScore>> callback);
RequestPtr GetGroupInfoRequest(int groupId, Callback<platform::JsonObject> callback);
RequestPtr GetAwardRequest(int groupId, Callback<Resources> callback);
}  // namespace Leaderboards

}  // namespace Ostrel::NetworkRequests
