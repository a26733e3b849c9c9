#pragma once

#include <map>

#include "city/net/requests/social_requests.h"
#include "city/social/socials.h"
#include "core/results/request_result.h"

namespace Ostrel {

class LoadableSprite;

// "From" is what the other player did, "To" what this one did.
ENUM(FriendStatus, Friend, Recommended, RequestedFrom, RequestedTo, DeclinedFrom, DeclinedTo,
     OutgoingRequestCancelled, IncomingRequestCancelled, Removed, AcceptPending, SendRequestPending, Other);
ENUM(FriendType, Normal, Bot);

// Another player of the city, whatever he is to this one.
class Friend final : public platform::Counted {
 public:
  static constexpr int MAX_HELP_TIMES_PER_PLAYER = 5;
  static constexpr std::string_view BOT_AVATAR_PATH = "Sprite/Avatars/profile_avatar_07";

  Friend(const platform::JsonObject& record,
         FriendStatus status);  // a record that lacks a needed part raises
  static platform::Ptr<LoadableSprite> ParseAvatar(const platform::JsonObject& record, int playerId);
  static std::map<Socials, std::string> GetNetwork(const platform::JsonObject& record);

  int PlayerId = 0;
  FriendType Type = FriendType::Normal;
  Socials Social = Socials::Default;
  std::map<Socials, std::string> SocialIDs;
  std::string Gender = "male";
  int GenderId = 1;  // for the grammar of texts
  std::optional<std::string> PersonalName;
  std::string CityName;
  const std::string& Name() const { return PersonalName ? *PersonalName : CityName; }
  platform::Ptr<LoadableSprite> Avatar;
  int Experience = 0, Level = 0, MaxPopulation = 0;
  platform::DateTime LastActivity, LastVisitDate;

  // --- Help
  int HelpEnergyLeft = 0;
  std::optional<platform::DateTime> LastIncomingHelp;
  bool IsActive() const;
  bool IsRecentActive() const;  // he has helped lately
  bool CanBeHelped() const;
  void Help() { --HelpEnergyLeft; }

  // --- One who has stayed away
  bool CanWakeUp() const;
  void WakeUp();
  void Awoke();
  platform::Event<> OnCalled;

  // --- Friendship. The status moves at once, before the server answers.
  using Answer = Vestra::RequestResult<NetworkRequests::FriendRequestAnswer>;
  FriendStatus Status() const { return status; }
  bool IsPending() const {
    return status == FriendStatus::AcceptPending || status == FriendStatus::SendRequestPending;
  }
  platform::Event<FriendStatus, FriendStatus>
      OnStatusChanged;  // the old and the new, also when they are equal
  platform::Ptr<Answer> SendFriendRequest(bool byLink, bool bySearch);
  platform::Ptr<Answer> AcceptFriendRequest();
  void DeclineFriendRequest();
  void CancelFriendRequest();
  bool CanRemove() const;
  void Remove();

  // --- What the server tells
  void Update(FriendStatus newStatus);
  void Update(const Friend& updated);
  void OnRemoved() { SetStatus(FriendStatus::Removed); }

  // Negative when the first stands earlier in lists.
  static int SortFunc(const Friend& first, const Friend& second);

 private:
  void SetStatus(FriendStatus next);

  FriendStatus status;
};
using FriendList = std::vector<platform::Ptr<Friend>>;

}  // namespace Ostrel
