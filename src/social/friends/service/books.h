#pragma once

#include "platform/object/ordered_map.h"
#include "platform/stream/event.h"
#include "social/friends/service/request_models.h"

// What the service of the friends remembers of the backend's answers.
namespace Vestra {

using UserList = std::vector<platform::Ptr<UserModel>>;
using FriendList = std::vector<platform::Ptr<UserModel::Friend>>;
using RequestList = std::vector<platform::Ptr<BaseRequestModel>>;

struct FriendsCategory {
  FriendList friends;
  UserList pendingRequest;   // whom the player has asked
  UserList pendingReceived;  // who asks him
};

class FriendsBook {
 public:
  static constexpr int REFRESH_FRIENDS_INTERVAL_MINUTES = 10;

  void Populate(const FriendsCategory& category);
  void Clear();
  bool IsStale() const;
  bool IsPopulated() const { return _isPopulated && !IsStale(); }

  const FriendList& GetList() const { return _friends; }
  platform::Ptr<UserModel::Friend> GetFriendById(std::string_view id) const;
  platform::Ptr<UserModel::Friend> GetFriendByTag(std::string_view tag, bool includeBlocked) const;
  bool IsFriend(std::string_view id) const { return static_cast<bool>(GetFriendById(id)); }
  void RemoveFriend(std::string_view id);
  void ClearExpiredFriend(const UserModel::Friend& expired) { RemoveFriend(std::string(expired.Id)); }

  UserList PendingRequestList() const { return UsersOf(_pendingRequest); }
  UserList PendingReceivedList() const { return UsersOf(_pendingReceived); }
  platform::Ptr<UserModel> GetPending(std::string_view id) const;
  bool IsPending(std::string_view id) const { return static_cast<bool>(GetPending(id)); }
  void AddPendingRequest(const platform::Ptr<UserModel>& user) { _pendingRequest[user->Id] = user; }
  void AddPendingReceived(const platform::Ptr<UserModel>& user) { _pendingReceived[user->Id] = user; }
  void RemovePending(std::string_view id);
  void AcceptPending(std::string_view id);  // whichever of the two has asked

 private:
  using UsersById = platform::OrderedMap<std::string, platform::Ptr<UserModel>>;
  static UserList UsersOf(const UsersById& users);

  bool _isPopulated = false;
  platform::DateTime _lastUpdate;  // in UTC
  UsersById _pendingRequest, _pendingReceived;
  FriendList _friends;
};

// Gifts and requests, in the order in which they came.
class NotificationsBook {
 public:
  platform::Event<> OnChanged;

  void Add(const platform::Ptr<BaseRequestModel>& request);  // unless its key is known
  void Remove(std::string_view key);
  void RemoveFrom(std::string_view senderId);
  void Clear();
  RequestList GetList(int limit) const;  // gifts first: many requests would hide them
  int GetCount() const { return static_cast<int>(_notifications.size()); }
  bool IsStale() const;
  void SetLastUpdated(platform::DateTime date) { lastUpdated = date; }

 private:
  platform::OrderedMap<std::string, platform::Ptr<BaseRequestModel>> _notifications;
  platform::DateTime lastUpdated;  // in UTC
};

}  // namespace Vestra
