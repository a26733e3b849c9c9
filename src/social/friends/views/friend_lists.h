#pragma once

#include "platform/ui/layout/recycling_list.h"
#include "social/friends/friends_controller.h"
#include "social/friends/service/nakama_friend_service.h"

namespace platform {
class Button;
class Image;
class InputField;
class Slider;
class Text;
}  // namespace platform

namespace Vestra {

class FakeFriendsItemView;
class FriendSeparatorItemView;
class FriendsItemView;
struct IIndicator;

ENUM(FriendTabType, None, MyFriend, Recommended, Received, Request, RemoveMyFriends);

// One of the lists of friends, as rows.
class Friends_BaseListView : public platform::Extends<platform::Component, platform::IListSource> {
 public:
  static void Describe(platform::Description<Friends_BaseListView>);

  virtual FriendsViewType GetFriendsViewType() const { return FriendsViewType::MyFriends; }
  virtual platform::Task<> SetViewAsync();
  virtual void SetButtons() {}  // those that act on all rows
  platform::Task<> ExplainRefusedGift(platform::Ptr<IFriendData> friendly, GiftErrorCode refusal);

  void RemoveData(const IFriendData& data);
  void ChangeData(const platform::Ptr<IFriendData>& data);
  void ReloadData() { ShowRows(0); }
  void RefreshActiveCellViews() { _scroller->RefreshActiveCellViews(); }
  platform::Ref<FriendsItemView> RowOf(std::string_view id) const;  // none while it is out of view

  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_datas.size()); }
  float GetCellViewSize(platform::RecyclingList& list, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 protected:
  using Rows = std::vector<platform::Ptr<IFriendData>>;
  static Rows RowsOf(const FriendsController::Friends& friends);

  void OnInjected() override { _scroller->SetSource(*this); }
  FriendsDataLocal& Saved() const { return _friendsManager->Saved(); }
  std::vector<platform::Ref<FriendsItemView>> RowsInView() const;

  Rows _datas;
  platform::Need<FriendsController> _friendsManager;
  platform::Need<IIndicator> _indicator;

 private:
  platform::Task<Rows> LoadMyFriends();
  platform::Task<Rows> LoadRequests();
  void ShowRows(float place);

  platform::Ref<FriendsItemView> cellView;
  platform::Ref<FakeFriendsItemView> cellViewFake;
  platform::Ref<FriendSeparatorItemView> cellViewSeparator;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<platform::SceneObject> nobody;  // the words in an empty list
  FriendTabType currentFriendTabType = FriendTabType::MyFriend;
};

// Suggestions, and the search.
class Friends_RecommendListView final : public Friends_BaseListView {
 public:
  static void Describe(platform::Description<Friends_RecommendListView>);

  FriendsViewType GetFriendsViewType() const override { return FriendsViewType::Recommended; }
  platform::Task<> SetViewAsync() override;
  platform::Task<> SetViewSearchAsync();
  bool CheckSearch() const;

 private:
  void OnWake() override;
  void OnEnable() override { StartSearchCooltimer(); }
  void OnSearchButtonClicked();
  void OnRefreshButtonClicked();
  double SecondsToRefresh() const;
  void StartSearchCooltimer();

  platform::Ref<platform::Text> Text_Cooltime;
  platform::Ref<platform::InputField> InputField_Friend;
  platform::Ref<platform::Button> Btn_Search, Btn_Refresh, Btn_Remove;
  platform::Ptr<platform::Tie> searchTimer;
};

class Friends_RequestListView final : public Friends_BaseListView {
 public:
  static void Describe(platform::Description<Friends_RequestListView>);
  FriendsViewType GetFriendsViewType() const override { return FriendsViewType::Request; }
};

class Friends_RemoveListView final : public Friends_BaseListView {
 public:
  static void Describe(platform::Description<Friends_RemoveListView>);

  FriendsViewType GetFriendsViewType() const override { return FriendsViewType::RemoveMyFriends; }
  platform::Task<> SetViewAsync() override;

 private:
  platform::Ref<platform::Text> Text_MainDesc, Text_MyFriends;
};

// The player's friends, with whom he exchanges presents. Those he takes fill a gauge, and a full gauge is a
// reward. In my_friends_list.cpp.
class Friends_MyListView final : public Friends_BaseListView {
 public:
  static void Describe(platform::Description<Friends_MyListView>);
  static inline platform::Ref<Friends_MyListView> FriendsMyListView;  // the newest

  platform::Task<> SetViewAsync() override;
  void SetButtons() override;

  void AddPresent(int count, const platform::Vector3& fromPosition);
  void SetPresentDebug(int count) { AddPresent(count, {}); }
  bool OnTryGetPresentClicked();  // pays when the gauge is full
  void OnSendPresentsToAllFriends();
  void OnReceivePresentsFromAllFriends();

 private:
  void OnInjected() override;
  void SetMaxPresent();
  float Fullness() const;
  void ShowBox();
  void ShowCount(int count);
  void MoveGauge();
  void FlyReward();

  // Those of all friends, in view or not, for whom it holds.
  Rows FriendsWho(bool (FriendsDataLocal::*can)(const IFriendData&) const, bool areScripted) const;
  platform::Task<> GiveAll(Rows real, Rows scripted);
  platform::Task<> ReceiveAll(Rows real, Rows scripted);
  platform::Task<> PlayRows(Rows real, Rows scripted, platform::Task<> (FriendsItemView::*effect)());

  platform::Ref<platform::Button> Btn_GiveAllOn, Btn_GiveAllOff, Btn_ReceiveAll, Btn_Present;
  platform::Ref<platform::Slider> Slider_Gift;
  platform::Ref<platform::Text> Text_GiftCount, Text_MainDesc;
  std::vector<platform::Ref<platform::Image>> Img_Present;  // closed, and full

  platform::Property<int> maxPresentCount;
  std::vector<std::string> rewardList;
  std::vector<int> rewardCount;
  int _beforePresentCount = 0;  // as it is shown
  platform::Tween slide_, counting_;
};

}  // namespace Vestra
