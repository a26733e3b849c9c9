#pragma once

#include <optional>

#include "core/results/callback.h"
#include "core/results/singletons.h"
#include "platform/loop/task.h"
#include "social/friends/service/books.h"

namespace platform {
struct BackendFriend;
struct BackendNotification;
}  // namespace platform

namespace Vestra {

enum class GiftErrorCode {
  Success = 0,
  ServerError = -1,
  RecipientInboxFull = -2,
  RecipientLimitReached = -3,
  RecipientAlreadySent = -4
};
enum class FriendRequestResponseType { ACCEPT = 0, REJECT = 1, REJECT_AND_BLOCK = 3 };

// The player's friends at the backend: his profile, who is a friend or wants to be, gifts and suggestions.
// Most operations sign in when that has not happened yet. One that fails says so and changes nothing.
class NakamaFriendService final : public MonoSingleton<NakamaFriendService> {
 public:
  static void Describe(platform::Description<NakamaFriendService>);

  static constexpr int GIFT_LIMIT = 5;    // between two resets
  static constexpr int INVITE_LIMIT = 4;  // so many earn the reward
  static constexpr int INBOX_LIMIT = 100;

  template <class T>
  using Perhaps = platform::Task<std::optional<T>>;
  using User = platform::Ptr<UserModel>;
  using Ids = std::vector<std::string>;

  // --- The player himself
  platform::Task<bool> Authenticate();
  platform::Task<> Authenticate(Callback<bool> callback);
  bool IsAuthenticated() const { return _isAuthenticated; }
  void Logout();
  bool IsSocialModuleEnabled() const { return true; }
  platform::Ptr<UserModel::Player> GetMyUserModel() const { return _myUser; }
  bool HasCampProfileBeenSet() const { return _myUser && !_myUser->CampName.empty(); }
  Perhaps<std::string> CheckUserName(std::string userName);  // the name without bad words
  platform::Task<bool> SetProfile(std::string campName, int profileImage, std::string profilePicUrl = {});
  platform::Task<bool> SetUserStats(FriendPayload::Stats stats);

  // --- Friends
  const FriendsBook& Book() const { return _friendsBook; }
  platform::Task<bool> FetchFriends();
  platform::Task<bool> UpdateFriends();  // also when the book is fresh
  Perhaps<FriendList> GetFriendLists();
  platform::Task<bool> InviteFriend(User user);
  platform::Task<bool> AcceptFriend(std::string id);
  platform::Task<bool> RemoveFriend(std::string id);  // or a request, sent or received
  platform::Task<User> GetUserByTag(std::string tag);
  platform::Task<bool> BlockPlayer(User user);
  platform::Task<bool> UnblockPlayer(User user);
  platform::Task<bool> AddFriendsByFacebook(Ids ids);
  bool HasInviteBeenSent(const User& user) const;
  bool IsStrangerEncounter(std::string_view id);  // a friend is taken out of the book
  static FriendList GetNPCs();
  // The backend offers neither visits nor hiding, so nothing happens and nobody is called back.
  void VisitCampGS(const User&, const Callback<>&, const Callback<>&) const {}
  void SetUserShowHideStatus(const User&, bool /*isHidden*/, const Callback<>&, const Callback<>&) const {}
  bool IsUserHidden(const User&) const { return false; }
  static FriendsCategory CategorizeFriends(const std::vector<platform::BackendFriend>& entries);

  // --- What others have sent, in friend_notifications.cpp
  struct AcceptedInvite {
    std::string notificationId, friendId;
  };
  struct NotificationCategory {
    std::vector<platform::Ptr<GiftRequestModel>> gifts;
    std::vector<platform::Ptr<FriendRequestModel>> pendingInvites;
    std::vector<AcceptedInvite> acceptedInvites;
  };
  using Notifications = std::vector<platform::BackendNotification>;

  platform::Event<>& RefreshFriendsPipEvent() { return _notifications.OnChanged; }
  Perhaps<RequestList> GetRequestsList();
  int GetRequestCount() const { return _notifications.GetCount(); }
  NotificationCategory CategorizeNotifications(const Notifications& notifications) const;
  platform::Task<bool> ParseNotifications(Notifications notifications);
  platform::Task<bool> RespondFriendRequest(platform::Ptr<FriendRequestModel> request,
                                            FriendRequestResponseType responseType);
  platform::Task<bool> RespondGiftRequest(Ids giftKeys);
  Perhaps<Ids> StillWaiting(Ids giftKeys);  // those that no other device of his has taken

  // --- Gifts of his own. The backend decides; the counts only foretell it.
  platform::Task<GiftErrorCode> SendGiftToUser(User user, std::string giftId = "0");
  int GetGiftsRemaining() const;  // heedless of a reset that is due
  bool IsGiftingCooldownExpired() const;
  bool IsGiftingInCooldown() const { return GetGiftsRemaining() < GIFT_LIMIT && !IsGiftingCooldownExpired(); }
  int GetNumberOfGiftsLeftToSend() const { return IsGiftingInCooldown() ? GetGiftsRemaining() : GIFT_LIMIT; }
  bool HasUserBeenSentGift(const User& user) const;
  std::string GetFormattedGiftCooldown() const;

  // --- Invitations over social networks, and their reward
  int GetSocialInvitesSent() const { return _myUser ? _myUser->InvitesSent : 0; }
  platform::Task<bool> SocialInviteSent();
  bool IsSocialInviteInCooldown() const;
  bool CanClaimSocialTortoise() const { return GetSocialInvitesSent() >= INVITE_LIMIT; }
  platform::Task<bool> TryClaimSocialTortoise();
  static std::string GetFormattedFindFriendsCooldown();

  // --- Suggestions. The device keeps the last ones, but the backend is always asked.
  Perhaps<UserList> GetRecommendedFriendsListAsync(std::string searchInput);
  static bool IsSuggestionsCacheExpired() { return true; }
  static UserList ReadCachedSuggestions();
  static void CacheSuggestions(const UserList& users);
  static void RemoveCachedSuggestion(std::string_view id);
  static void ClearSuggestionCache();
  static void ResetSuggestionsCampTimestamp();
  static platform::DateTime GetSuggestionTimestamp();

 private:
  bool KnowsPlayer() const;
  void Forget();
  platform::Task<bool> SignedIn();
  void TakeGifts(const FriendPayload::Gifts& gifts);
  void FileGifts(const NotificationCategory& news);
  platform::Task<bool> FileRequests(std::vector<platform::Ptr<FriendRequestModel>> requests);

  platform::Ptr<UserModel::Player> _myUser;
  bool _isAuthenticated = false;
  FriendsBook _friendsBook;
  NotificationsBook _notifications;
  std::string _notificationCursor;
};

NakamaFriendService& TheFriendService();

}  // namespace Vestra
