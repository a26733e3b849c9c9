#pragma once

#include <string>
#include <vector>

#include "platform/object/enum.h"

// What the backend's social functions tell and are told.
namespace Vestra::FriendPayload {

struct UserMetadata {
  static void Describe(platform::Description<UserMetadata>);
  int level = 0;
  std::int64_t save_timestamp = 0;  // Unix seconds
  std::string tag;                  // by which others find the player
  std::string best_level;
  std::string razezavirir_id;
  std::string user_name;
  std::string garden_content;
  int profile_image = 0;
  int helped_count = 0;
  std::string request_message_key;
  int tortoise_power = 0, tortoises_discovered = 0, score = 0, stars = 0;
  bool disabled = false;
};

struct User {
  static void Describe(platform::Description<User>);
  std::string id, username, display_name, avatar_url;
  UserMetadata metadata;
};

struct Stats {
  static void Describe(platform::Description<Stats>);
  std::string best_level;
  int tortoise_power = 0, tortoises_discovered = 0, score = 0, stars = 0;
};

// Times are Unix milliseconds.
struct Gifts {
  static void Describe(platform::Description<Gifts>);
  std::vector<std::string> recipients;  // to whom the player has given something today
  std::int64_t reset_timestamp = 0;
};
struct Invites {
  static void Describe(platform::Description<Invites>);
  int rewards_claimed = 0;
  int invites_sent = 0;
  std::int64_t reset_timestamp = 0;
};
struct Metadata {
  static void Describe(platform::Description<Metadata>);
  Gifts gifts;
  Invites invite;
};
struct Invite {
  static void Describe(platform::Description<Invite>);
  std::int64_t timestamp = 0;
};

// The content of the notification that brings a gift.
struct Gift {
  static void Describe(platform::Description<Gift>);
  std::string gift_id;
  std::int64_t reg_timestamp = 0, expire_timestamp = 0;
};

struct UpdateInfoResponse {
  static void Describe(platform::Description<UpdateInfoResponse>);
  std::string tag;
};
struct CheckUserNameResponse {
  static void Describe(platform::Description<CheckUserNameResponse>);
  std::string clean_word;
};

}  // namespace Vestra::FriendPayload
