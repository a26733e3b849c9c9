#pragma once

#include <map>

#include "city/social/social.h"
#include "core/results/callback.h"
#include "core/results/request_result.h"
#include "platform/loop/time.h"

namespace Ostrel {

class AchievementController;
class FacebookSocial;
class SocialConflict;
enum class FriendStatus;
enum class PlayerDecision;

ENUM(SocialStatus, None, LoggingIn, LoggedIn);

// The accounts under which the player is logged in, and all other players whom the city knows.
class SocialController final : public platform::Counted {
 public:
  using LogInResult = Vestra::RequestResult<bool>;
  static constexpr platform::TimeSpan UpdateInterval = platform::TimeSpan::Minutes(20);

  platform::Ptr<LogInResult> Init();  // logs in to the city's own friends
  platform::Task<> OnGameLoad();      // and to the networks of the device
  void InitAchievementsController();
  void Update();

  // --- Log-ins

  // One that is under way is shared.
  platform::Ptr<LogInResult> LogIn(Socials social, bool silent, bool resolveImmediatly);
  platform::Task<> LogInAndResolve(Socials social);
  void LogOut(Socials social);
  bool IsLoggedIn(Socials social) const { return static_cast<bool>(GetSocial(social)); }
  SocialStatus GetSocialStatus(Socials social) const;
  // Both are empty unless logged in.
  platform::Ptr<ISocial> GetSocial(Socials social) const;
  platform::Ptr<FacebookSocial> GetFacebookSocial() const;

  // handler(network, success), after every attempt. Who stands logged in already is told at once.
  template <class Owner, class F>
  void AddOnLoggedIn(Owner&& owner, F handler) {
    TellLogIns({owner, handler});
    OnLoggedInInternal.Add(owner, std::move(handler));
  }
  template <class Owner, class F>
  void RemoveOnLoggedIn(Owner&& owner, F member) {
    Log("OnLoggedIn remove");
    OnLoggedInInternal.Remove(owner, member);
  }
  platform::Event<Socials> OnLoggedOut;

  // --- Accounts that lead to another city. They wait for the player's choice.

  bool HaveConflict() const { return !conflicts.empty(); }
  bool HaveConflict(Socials social) const;
  bool IsBusy(Socials social) const { return loggingInSocials.contains(social) || HaveConflict(social); }
  platform::Task<> ResolveConflicts();
  platform::Event<Socials> OnConflict, OnConflictResolved;

  // --- The other players, in the order in which they came

  const FriendList& Friends() const { return friends; }  // whatever their status
  FriendList WithStatus(FriendStatus status) const;
  FriendList RecommendedFriends() const;
  FriendList IncomingRequests() const;
  FriendList OutgoingRequests() const;
  // Empty when there is none.
  platform::Ptr<Friend> GetFriendById(int playerId) const;
  platform::Ptr<Friend> Bot() const;
  platform::Ptr<Friend> GetHelpableFriend() const;  // the bot last
  bool CanHelpAnyFriend() const;

  void UpdateData();
  platform::Task<> UpdateDataByCb(Vestra::Callback<> cb);  // only when the last one is long ago
  void AddFriendsOrUpdateExisting(Socials social, const FriendList& list);
  void UpdateFriends(Socials social, const FriendList& list);  // those of the network whom it lacks leave
  platform::Ptr<Vestra::RequestResult<>> FetchPlayers(const std::vector<int>& playersIds);
  void SendFriendRequest(std::string_view getFriendHash);  // of an invitation link

  platform::Event<Friend&, FriendStatus, FriendStatus> OnFriendStatusChanged;
  platform::Event<int> OnFriendsCountChange;
  platform::Event<> OnIncomingRequestsChanged;

  int IncomingRequestShowCount = 15, OutgoingRequestShowCount = 30;
  void DebugSetIncomingRequestShowCount(int count) { IncomingRequestShowCount = count; }
  void DebugSetOutgoingRequestShowCount(int count) { OutgoingRequestShowCount = count; }

 private:
  static void Log(std::string_view line);
  void TellLogIns(const Vestra::Callback<Socials, bool>& handler) const;
  platform::Task<> RunLogIn(Socials social, bool silent, bool resolveImmediatly,
                            platform::Ptr<LogInResult> result);
  platform::Task<bool> TryLogIn(Socials social, bool silent, bool resolveImmediatly);
  platform::Task<bool> Link(platform::Ptr<ISocial> backEnd,
                            bool resolveImmediatly);  // whether it is this city's now
  platform::Task<platform::Ptr<SocialConflict>> AttachSocial(platform::Ptr<ISocial> socialImpl);
  platform::Task<PlayerDecision> ResolveConflict(int playerId, bool relogin);
  platform::Task<> MoveToCityOf(platform::Ptr<SocialConflict> conflict);
  platform::Task<> Refresh();
  int Merge(Socials social, const FriendList& list);
  void TellMerged(int added);
  void OnStatusChanged(Friend& entry, FriendStatus oldStatus, FriendStatus newStatus);
  void AddFromShortInfo(const platform::JsonObject& answer, const std::vector<int>& ids, FriendStatus status);
  void OpenInvitation(int playerId, const platform::JsonObject& shortInfo);
  void OnAcceptedRequst(const platform::JsonObject& message);
  void OnDeclinedRequst(const platform::JsonObject& message);
  void OnRemoveFriend(const platform::JsonObject& message);
  void OnSendRequest(const platform::JsonObject& message);

  std::map<Socials, platform::Ptr<LogInResult>> loggingInSocials;
  std::map<Socials, platform::Ptr<ISocial>> pendingLoginSocials;
  std::vector<platform::Ptr<ISocial>> loggedInSocials;  // in the order in which their log-ins ended
  platform::Event<Socials, bool> OnLoggedInInternal;
  std::map<int, platform::Ptr<SocialConflict>> conflicts;  // by the other city's player
  platform::Ptr<AchievementController> achievementController;
  FriendList friends;
  platform::DateTime lastUpdateFriendDate;
};

SocialController& TheSocial();

}  // namespace Ostrel
