/*
 * Holds in memory what the backend last said about the player's friends and inbox. Populate
 * replaces the friends and both pending lists together and stamps the time; between fetches, the
 * accept and remove methods keep the lists in step with answers the backend has already confirmed.
 * The inbox is keyed by RequestKey, so the same notification arriving twice is kept once.
 * Listeners hear of its changes through OnChanged, and both books judge by age whether a new fetch
 * is due.
 */
#include "social/friends/service/books.h"

namespace Vestra {

using namespace platform;

// A friend listed twice is kept once, the first entry winning; in the pending maps a later entry
// with the same id replaces the earlier one.
void FriendsBook::Populate(const FriendsCategory& category) {
  Clear();
  for (const auto& user : category.friends) {
    if (!IsFriend(user->Id)) _friends.push_back(user);
  }
  for (const auto& user : category.pendingRequest) AddPendingRequest(user);
  for (const auto& user : category.pendingReceived) AddPendingReceived(user);
  _isPopulated = true;
  _lastUpdate = DateTime::UtcNow();
}

void FriendsBook::Clear() {
  _friends.clear();
  _pendingRequest.clear();
  _pendingReceived.clear();
  // _lastUpdate may stay as it is, because IsPopulated needs this flag as well.
  _isPopulated = false;
}

bool FriendsBook::IsStale() const {
  return DateTime::UtcNow() - _lastUpdate > TimeSpan::Minutes(REFRESH_FRIENDS_INTERVAL_MINUTES);
}

Ptr<UserModel::Friend> FriendsBook::GetFriendById(std::string_view id) const {
  const auto found = std::ranges::find_if(_friends, [&](const auto& user) { return user->Id == id; });
  return found == _friends.end() ? nullptr : *found;
}

Ptr<UserModel::Friend> FriendsBook::GetFriendByTag(std::string_view tag, bool includeBlocked) const {
  const auto found = std::ranges::find_if(
      _friends, [&](const auto& user) { return user->Tag == tag && (includeBlocked || !user->IsBlocked); });
  return found == _friends.end() ? nullptr : *found;
}

void FriendsBook::RemoveFriend(std::string_view id) {
  std::erase_if(_friends, [&](const auto& user) { return user->Id == id; });
}

UserList FriendsBook::UsersOf(const UsersById& users) {
  UserList list;
  for (const auto& [id, user] : users) list.push_back(user);
  return list;
}

Ptr<UserModel> FriendsBook::GetPending(std::string_view id) const {
  for (const UsersById* users : {&_pendingRequest, &_pendingReceived}) {
    if (const auto found = users->find(id); found != users->end()) return found->second;
  }
  return nullptr;
}

void FriendsBook::RemovePending(std::string_view id) {
  _pendingRequest.erase(id);
  _pendingReceived.erase(id);
}

void FriendsBook::AcceptPending(std::string_view id) {
  // The pointer keeps the user alive past RemovePending, which erases the map entries that held
  // him. An unknown id changes nothing.
  const Ptr<UserModel> user = GetPending(id);
  if (!user) return;
  RemovePending(id);
  if (!IsFriend(id)) _friends.push_back(New<UserModel::Friend>(*user));
}

void NotificationsBook::Add(const Ptr<BaseRequestModel>& request) {
  if (_notifications.contains(request->RequestKey)) return;
  _notifications[request->RequestKey] = request;
  OnChanged.Raise();
}

void NotificationsBook::Remove(std::string_view key) {
  if (_notifications.erase(key)) OnChanged.Raise();
}

void NotificationsBook::RemoveFrom(std::string_view senderId) {
  // Keys are gathered first because Remove erases from the map this loop walks. OnChanged is
  // raised once per removed entry.
  std::vector<std::string> keys;
  for (const auto& [key, request] : _notifications) {
    if (request->From && request->From->Id == senderId) keys.push_back(key);
  }
  for (const std::string& key : keys) Remove(key);
}

void NotificationsBook::Clear() {
  _notifications.clear();
  OnChanged.Raise();
  lastUpdated = {};
}

RequestList NotificationsBook::GetList(int limit) const {
  RequestList gifts, others;
  for (const auto& [key, request] : _notifications) {
    (dynamic_cast<const GiftRequestModel*>(request.Get()) ? gifts : others).push_back(request);
  }
  // Gifts go in front before the cut: two gifts and three requests with a limit of 4 give both
  // gifts and the first two requests.
  gifts.insert(gifts.end(), others.begin(), others.end());
  if (std::ssize(gifts) > limit) gifts.resize(static_cast<std::size_t>(limit));
  return gifts;
}

bool NotificationsBook::IsStale() const { return DateTime::UtcNow() - lastUpdated > TimeSpan::Seconds(30); }

}  // namespace Vestra
