#pragma once

#include <string>
#include <vector>

#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"

namespace platform {

class BackendSocket;
struct BackendMessages;

// The backend's own refusal. Everything else that goes wrong (nobody answers, nobody understands) is a plain
// Error.
class BackendError : public Error {
 public:
  enum Code {  // those of gRPC
    NotFound = 5,
    AlreadyExists = 6,
    PermissionDenied = 7,
    Internal = 13,
    Unavailable = 14,
    DataLoss = 15,
    Unauthenticated = 16
  };

  BackendError(int code, std::string text) : Error(std::move(text)), code(code) {}
  const int code;
};

// The backend has answered, but nobody can read what.
class UnreadableAnswer : public Error {
 public:
  using Error::Error;
};

// Who is signed in, and for how long.
struct BackendSession {
  std::string authToken, refreshToken;
  std::string userId;
  DateTime expiry, refreshExpiry;  // in UTC

  static BackendSession FromTokens(std::string authToken, std::string refreshToken);
  bool HasExpired() const { return expiry <= DateTime::UtcNow(); }
  bool HasRefreshExpired() const { return refreshExpiry <= DateTime::UtcNow(); }
};

// What the backend tells. Texts are empty where it has none.
struct BackendUser {
  static void Describe(Description<BackendUser>);
  std::string id, username, displayName, avatarUrl;
  std::string metadata;  // a JSON text
  std::string createTime, updateTime;
  std::string facebookId, appleId, googleId;
};
struct BackendFriend {
  static void Describe(Description<BackendFriend>);
  BackendUser user;
  int state = 0;  // 0 friend, 1 invited by us, 2 invites us, 3 blocked
};
struct BackendNotification {
  static void Describe(Description<BackendNotification>);
  std::string id;
  int code = 0;
  std::string senderId;
  std::string content;  // a JSON text
  std::string createTime;
};
struct BackendNotifications {
  static void Describe(Description<BackendNotifications>);
  std::vector<BackendNotification> notifications;
  std::string cursor;  // for the next page
};
struct BackendGroup {
  static void Describe(Description<BackendGroup>);
  std::string id, name, description;
  bool open = true;
  int memberCount = 0;
  std::string metadata;  // a JSON text
};
struct BackendMembership {
  static void Describe(Description<BackendMembership>);
  BackendGroup group;
  int state = 0;  // 0 leader, 1 co-leader, 2 member, 3 has asked to join
};
struct BackendMember {
  static void Describe(Description<BackendMember>);
  BackendUser user;
  int state = 0;
};

// The merge game's backend: accounts, friends, groups and functions of the server. Every operation raises
// when it fails.
class BackendClient final : public Counted {
 public:
  BackendClient(std::string_view scheme, std::string_view host, int port, std::string key);

  int resends = 1;  // further attempts when no connection comes about
  // By the unscaled game time. A deed of the player asks several questions in a row. When one stays without
  // an answer, those right behind it fail at once: else he would wait for each of them.
  double silentUntil = 0;

  Task<BackendSession> AuthenticateDevice(std::string deviceId);  // makes the user when there is none
  Task<BackendUser> GetAccount(BackendSession session);
  // Runs a function of the server. Its payload and its answer are texts of its own making.
  Task<std::string> CallFunction(BackendSession session, std::string id,
                                 std::optional<std::string> payload = {});

  enum class Platform { Facebook, Apple, Google };
  Task<> Link(BackendSession session, Platform platform, std::string token);

  using Names = std::vector<std::string>;
  Task<std::vector<BackendFriend>> ListFriends(BackendSession session, int limit);
  Task<> AddFriends(BackendSession session, Names ids);
  Task<> DeleteFriends(BackendSession session, Names ids, Names usernames = {});
  Task<> BlockFriends(BackendSession session, Names ids, Names usernames = {});
  Task<std::vector<BackendUser>> GetUsers(BackendSession session, Names ids);

  Task<BackendNotifications> ListNotifications(BackendSession session, int limit, std::string cursor = {});
  Task<> DeleteNotifications(BackendSession session, Names ids);

  Task<std::vector<BackendMembership>> ListOwnGroups(BackendSession session, int limit);
  Task<std::vector<BackendGroup>> ListGroups(BackendSession session, std::string pattern,
                                             int limit);  // "%name%"
  Task<> JoinGroup(BackendSession session, std::string group);
  Task<> LeaveGroup(BackendSession session, std::string group);
  Task<> DeleteGroup(BackendSession session, std::string group);

  Task<std::vector<BackendMember>> ListGroupUsers(BackendSession session, std::string group, int limit);
  enum class MemberDeed { Add, Kick, Promote, Demote, Ban };
  Task<> ChangeGroupUsers(BackendSession session, std::string group, MemberDeed deed, Names users);

  // The talk of a group: live, and what was said before, the newest first unless it goes forward.
  Ptr<BackendSocket> MakeSocket() const;
  Task<BackendMessages> ListMessages(BackendSession session, std::string channel, int limit, bool forward,
                                     std::string cursor = {});

 private:
  // The wire: a JSON object posted to /operation, and a JSON object back.
  Task<std::string> Call(std::string operation, std::string token, std::string body);
  Task<> Do(std::string operation, std::string token, std::string body);

  std::string address_;
  std::string key_;
};

}  // namespace platform
