#pragma once

#include <vector>

#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "savedata/record.h"
#include "social/friends/fake_friend_data.h"

namespace Vestra {

// A present that waits to be collected. Times are ticks of the merge game's clock.
struct FriendsPresent {
  static void Describe(platform::Description<FriendsPresent>);
  std::string requestKey;  // empty for those of scripted friends, of which the server knows nothing
  std::string senderId;
  std::string senderNickname;
  int senderProfileImg = 0;
  std::int64_t sendTime = 0;
  std::int64_t expiredTime = 0;
  bool isBeingTaken = false;  // the server has been asked, and its answer has not been booked yet
  bool operator==(const FriendsPresent&) const = default;
};

// Counters for the analytics of the friends.
struct FriendsAppEventData {
  static void Describe(platform::Description<FriendsAppEventData>);
  int FullOfFriendsType = 0;
  std::int64_t LatestPresentResetTime = 0;
  std::int64_t LatestPopupOpenTime = 0;
  int SendPresentCountYesterday = 0;  // since the reset
  int ReceivePresentCountYesterday = 0;
  int PopupOpenCount = 0;  // of that day
  int RewardReceiveCount = 0;

  void TryAddOpenCount();
  void ResetPresentTime();
};

// The player's friends as the server told them last, and what happened between them.
class FriendsDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FriendsDataLocal>);

  using Friends = platform::ReactiveMap<std::string, Record<FriendData>>;  // by their ids
  Friends MyList;
  Friends ReceivedList;  // who asks to be a friend
  Friends RequestList;   // whom the player has asked
  platform::ReactiveMap<std::string, Record<FakeFriendData>> FakeFriendSaveDatas;
  platform::ReactiveMap<std::string, FriendsPresent> PresentList;  // by sender
  FriendsAppEventData AppEventData;
  ObscuredIntReactiveProperty CurrentPresentCount;
  ObscuredIntReactiveProperty CurrentPresentIndex;
  ObscuredIntReactiveProperty CurrentTutorialIndex;
  platform::OrderedMap<std::string, Record<FriendInteractionData>> InteractionDatas;  // by friend

  // --- What the server has told. The player himself is never among them.
  using FriendList = std::vector<platform::Ptr<FriendData>>;
  void SetMyList(const FriendList& friends);
  void SetRequestList(const FriendList& friends);
  void SetReceivedList(const FriendList& friends);
  void SetPresentList(const std::vector<FriendsPresent>& gifts);

  void AddtoRequestList(const platform::Ptr<FriendData>& friendly);
  bool CheckRequestList(const std::string& uniqueId) const { return RequestList.Contains(uniqueId); }
  void RemoveReceivedList(const IFriendData& friendly) { ReceivedList.Remove(friendly.UniqueID); }

  // --- Scripted friends
  void SetFakeFriendStatus(const std::string& id, FakeFriendStatus status);
  void SetFakeFriendImage(const std::string& id, int profile);
  platform::OrderedMap<std::string, platform::Ref<IFriendData>> GetFakeFriends(FakeFriendStatus status) const;
  void AddPresent(const IFriendData& friendly);

  const FriendsPresent* GetPresent(const std::string& uid) const { return PresentList.Find(uid); }
  int GetPresentCount() const;  // those that can be collected today

  bool CanGive(const IFriendData& friendly) const;  // today
  bool CanReceive(const IFriendData& friendly) const;
  void TakePresent(IFriendData& friendly);
  // False for a present that is not in the server's inbox any more, which is forgotten.
  bool BeginTaking(const std::string& sender, const std::vector<std::string>& inbox);
  std::vector<FriendsPresent> PresentsBeingTaken() const;

  void TryTutorial(int value);
  void TryTutorial_Force(int value) { CurrentTutorialIndex.Set(value); }

  // Each kind of interaction with a friend is allowed once a day, also when he was removed and added again.
  void AddInteraction(const std::string& uid, const std::string& key);
  bool CheckInteraction(const std::string& uid, const std::string& key) const;

 private:
  enum class Known { Update, Replace };
  static void SetList(Friends& list, const FriendList& friends, Known known);
};

}  // namespace Vestra
