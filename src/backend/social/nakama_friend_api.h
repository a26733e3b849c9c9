#pragma once

#include "backend/session/nakama_session_api.h"
#include "backend/social/friend_payloads.h"
#include "social/friends/user_model.h"

namespace Vestra {

// The social functions of the merge game's backend: profile, friends, invitations, notifications, gifts. What
// fails is logged, and the result says so: false, or none.
class NakamaFriendApi final : public MonoSingleton<NakamaFriendApi> {
 public:
  static void Describe(platform::Description<NakamaFriendApi>);

  template <class T>
  using Perhaps = platform::Task<std::optional<T>>;
  using Response = RpcResponse<>;
  using Ids = std::vector<std::string>;
  using Users = std::vector<platform::Ptr<UserModel>>;

  // --- The player's own profile

  Perhaps<std::string> CheckUserName(std::string userName);  // the name without bad words
  Perhaps<std::string> CreateProfile(std::string userName, int profileImage,
                                     std::string avatarUrl);  // his tag
  platform::Task<bool> UpdateInfo(std::string userName, int profileImage, std::string avatarUrl);
  platform::Task<FriendPayload::Metadata> GetMetadata();  // this one raises
  platform::Task<bool> UpdateStats(FriendPayload::Stats stats);
  platform::Task<bool> ClaimSocialReward();
  Perhaps<std::int64_t> SendSocialNetworkInvite();  // when invitations begin anew, in Unix milliseconds

  // --- Friends. A tag is a user name, not an id.

  Perhaps<std::vector<platform::BackendFriend>> GetFriends();  // the first 100, in every state
  platform::Task<bool> AddFriend(std::string userId);
  platform::Task<bool> RemoveFriend(std::string userId);
  platform::Task<bool> BlockUser(std::string userId);
  platform::Task<bool> UnblockUser(std::string userId);
  platform::Task<bool> AcceptInvitation(std::string id, std::string notificationId);
  platform::Task<bool> DeclineInvitation(std::string tag, std::string notificationId, bool block);
  Perhaps<Users> FindSuggestions(std::string searchInput);
  platform::Task<platform::Ptr<UserModel>> FindUser(std::string tag);
  Perhaps<std::vector<platform::BackendUser>> GetUsers(Ids ids);
  Perhaps<Users> CheckFriend(Users users);  // those that still exist

  struct VisitData {
    static void Describe(platform::Description<VisitData>);
    std::string camp;
    std::string tortoises;
  };
  Perhaps<VisitData> VisitFriend(std::string userId);

  // --- Notifications, of which gifts are some

  Perhaps<platform::BackendNotifications> GetNotifications(int limit, std::string cursor);
  platform::Task<bool> ConsumeNotifications(Ids ids);
  platform::Task<Response> SendGift(std::string toUserId, std::string giftId);  // -1 when it fails
  platform::Task<bool> ConsumeGifts(Ids giftUids);
};

}  // namespace Vestra
