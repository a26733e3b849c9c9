#pragma once

#include <vector>

#include "local/city/city.h"

// What the residents are to the player, and what they do for him as time goes by. It is kept in the city's
// section "social"; content/local/population.json and friendship.json say how it begins.
namespace Vestra::SocialLife {

constexpr int kDay = 86400, kHelpsPerDay = 5;

// "friend", "asks" (he has asked the player), "asked", "recommended" or "stranger".
std::string RelationTo(LocalCity& city, const platform::JsonObject& resident);
void SetRelation(LocalCity& city, int playerId, std::string_view relation);
std::vector<platform::JsonObject> ResidentsWho(LocalCity& city, std::string_view relation);
bool IsAwake(LocalCity& city, const platform::JsonObject& resident);
platform::JsonObject RecordOf(LocalCity& city, const platform::JsonObject& resident);

// It happens when its time has come, also while the game is closed.
enum class Deed { AnswersFriendRequest, AnswersRequest, Returns };
void Plan(LocalCity& city, Deed deed, int playerId, const platform::JsonObject& details = {});

// Does what is due, and returns the messages that tell a running game of it.
std::vector<platform::JsonObject> Advance(LocalCity& city);

// Whether a friend had helped the building under this key. Afterwards he has not.
bool TakeHelp(LocalCity& city, int sceneId, std::string_view key);

// Lets a friend who has accepted an invitation join that party, while it is there and has room.
void SeatGuest(LocalCity& city, const platform::JsonObject& answer);

// Puts one of the game's gifts into the player's mail, and returns it.
platform::JsonObject ListGift(LocalCity& city, int originId);

}  // namespace Vestra::SocialLife
