#pragma once

#include "local/backend/backend.h"

namespace Vestra {

// Groups as the backend keeps them, for all who answer about them.
namespace GroupRules {

enum Rank { Leader = 0, CoLeader = 1, Member = 2, AsksToJoin = 3 };
// What the group is told of its people.
enum ChannelCode {
  Joined = 3,
  Added = 4,
  Left = 5,
  Kicked = 6,
  Appointed = 7,
  Banned = 8,
  Dismissed = 9,
  Rejected = 55
};
constexpr int mostMembers = 30;

platform::JsonObject MembersOf(
    const platform::JsonObject& group);  // their ranks by their ids, with those who ask to join
int RankIn(const platform::JsonObject& group, std::string_view userId);  // a stranger is like one who asks
int CountMembers(const platform::JsonObject& group);
std::int64_t WhenJoined(const platform::JsonObject& group,
                        std::string_view userId);  // Unix time; 0 for those who were there from the beginning
std::optional<platform::JsonObject> GroupOf(const LocalBackend& backend,
                                            std::string_view userId);  // he has one at most

// These raise when it cannot be.
void RequireWelcome(const platform::JsonObject& group, const platform::JsonObject& user);
void Join(LocalBackend& backend, const platform::JsonObject& group,
          const platform::JsonObject& user);  // or ask to
void Admit(LocalBackend& backend, const platform::JsonObject& group, const platform::JsonObject& user,
           ChannelCode code);
void Leave(LocalBackend& backend, const platform::JsonObject& group,
           const platform::JsonObject& user);  // or take his request back; the last one takes the group along
// A member writes to his group. Requests for energy, helps and shares of packs have their rules.
void Say(LocalBackend& backend, const platform::JsonObject& group, const platform::JsonObject& user,
         const std::string& content);

std::string Envelope(std::string_view kind, std::string_view content);  // as the game writes its messages

}  // namespace GroupRules

}  // namespace Vestra
