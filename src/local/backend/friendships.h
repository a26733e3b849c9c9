#pragma once

#include <initializer_list>

#include "platform/data/json_object.h"

// The ties between the users of the merge game's backend.
namespace Vestra {

class LocalBackend;

enum Friendship { Friends = 0, Invited = 1, InvitesUs = 2, Blocked = 3 };
inline constexpr int invitationCode = -2, acceptedCode = -3, giftCode = 10;  // of notifications

platform::JsonObject FriendsOf(const LocalBackend& backend, std::string_view userId);  // a Friendship by id

bool HasNotification(const LocalBackend& backend, std::string_view userId, std::string_view senderId,
                     int code);
void ForgetNotifications(const LocalBackend& backend, std::string_view userId, std::string_view senderId,
                         std::initializer_list<int> codes);

}  // namespace Vestra
