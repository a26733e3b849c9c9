#pragma once

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/math.h"
#include "platform/stream/property.h"
#include "social/friends/fake_friend_data.h"

namespace Vestra {

class FriendsDataLocal;
class UserData;

enum class FriendsViewType { MyFriends = 1, Recommended, Received, Request, RemoveMyFriends };

// Hands the screens their lists of friends, real and scripted ones together. It asks the backend only when
// the last answer is some seconds old; when that fails, the saved lists are shown.
class FriendsController final : public platform::Counted {
 public:
  static inline platform::Ref<FriendsController> Instance;
  static inline int MaxFriendCount = 20;  // scripted ones are on top of it
  static inline int MaxFriendRequestCount = 20;
  static inline int NicknameChangeCost = 50;
  static constexpr float GetAllPresentsSec = 0.25f;  // from row to row
  static constexpr float reloadCooltimeSec_Recommend = 5;

  using Friends = platform::OrderedMap<std::string, platform::Ptr<IFriendData>>;  // by their ids
  using Told = std::vector<platform::Ptr<FriendData>>;

  FriendsDataLocal& Saved() const;
  bool IsMaxFriends() const { return RemainFriendsCount() == 0; }
  int RemainFriendsCount() const;
  int FakeCount(FakeFriendStatus status) const;
  std::string CountText() const;  // "(18/20)"

  // --- The lists
  platform::Task<Friends> GetMyList();
  platform::Task<Friends> GetMyPresentList();  // the same, when their presents have been fetched
  platform::Task<Friends> GetReceivedList() { return GetRequests(FakeFriendStatus::Received); }
  platform::Task<Friends> GetRequestList() { return GetRequests(FakeFriendStatus::Request); }
  platform::Task<Friends> GetRecommendedList(std::string searchInput = {});
  platform::Task<> RefreshFriends();                      // however fresh they are
  double GetCoolTimeSec(FriendsViewType viewType) const;  // since that list was fetched

  void SetMyList(const Told& friends);
  void SetReceivedList(const Told& friends);
  void SetRequestList(const Told& friends);
  void SetRecommendList(const Told& friends);
  void RemoveRecommend(const IFriendData& friendly) { recommendList.erase(friendly.UniqueID); }

  // --- Their presents
  using Senders = std::vector<platform::Ptr<IFriendData>>;
  // Those of real friends that are his now: another device of his may have taken some. Without an answer
  // there is no result, and the next list of presents finds out.
  platform::Task<std::optional<Senders>> TakePresents(Senders from);
  void CountPresents(int count, const platform::Vector3& shownAt);  // for the gauge, and for the events

  // --- Scripted friends
  void Init_Fake();  // they turn up, send their presents and answer the player's requests
  platform::Ptr<FakeFriendsList> GetFakeFriendsList() const { return _fakeFriendsList; }
  platform::Ptr<FakeFriendData> GetFakeFriendData(std::string_view id) const {
    return _fakeFriendsList->GetFakeFriendData(id);
  }
  void OnAddDebugFakeFriends(int id) { _fakeFriendsList->AddDebugFakeFriends(id); }

  // --- What waits for the player
  const platform::Property<int>& RequestCount() const { return requestCount_; }
  const platform::Property<int>& TotalCount() const { return totalCount_; }  // and presents
  platform::SignalStream GetTotalObservable() const;

 private:
  static constexpr float reloadCooltimeSec = 10;

  void OnMade() override;
  void TranslateFakes();
  void Count();
  platform::Task<Friends> GetRequests(FakeFriendStatus direction);
  void AddFakes(Friends& list, FakeFriendStatus status) const;
  void KeepStrangers(Friends& list) const;
  platform::Task<> BookPresents();

  platform::Need<UserData> _userData;
  platform::Ptr<FakeFriendsList> _fakeFriendsList = FakeFriendsList::GetInstance();
  Friends recommendList;
  // Requests of both directions come with one answer, and so have one time.
  platform::DateTime ReloadCooltime_MyList, ReloadCooltime_ReceivedList, ReloadCooltime_Recommend,
      ReloadCooltime_Remove, ReloadCooltime_PresentList;
  platform::Property<int> requestCount_, totalCount_;
};

}  // namespace Vestra
