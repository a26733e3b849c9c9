/*
 * Reads a user's friends and searches or prunes his notifications in the sections of the backend.
 * A notification matches only when sender and code both agree, the one test that HasNotification
 * and ForgetNotifications share.
 */
#include "local/backend/friendships.h"

#include "local/backend/backend.h"

namespace Vestra {

using namespace platform;

static bool IsNotification(const JsonValue& one, std::string_view senderId, int code) {
  return one.AsObject().GetText("senderId") == senderId && one.AsObject().GetInt("code") == code;
}

JsonObject FriendsOf(const LocalBackend& backend, std::string_view userId) {
  return SectionOf(backend.Section("friends"), userId);
}

bool HasNotification(const LocalBackend& backend, std::string_view userId, std::string_view senderId,
                     int code) {
  for (const JsonValue& one : ListOf(backend.Section("notifications"), userId)) {
    if (IsNotification(one, senderId, code)) return true;
  }
  return false;
}

void ForgetNotifications(const LocalBackend& backend, std::string_view userId, std::string_view senderId,
                         std::initializer_list<int> codes) {
  const JsonArray inbox = ListOf(backend.Section("notifications"), userId);
  // Goes from the last to the first, since RemoveAt moves later entries down: an index still to
  // come keeps its entry.
  for (std::size_t i = inbox.Size(); i-- > 0;) {
    if (std::ranges::any_of(codes, [&](int code) { return IsNotification(inbox[i], senderId, code); }))
      inbox.RemoveAt(i);
  }
}

}  // namespace Vestra
