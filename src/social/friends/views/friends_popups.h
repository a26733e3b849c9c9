#pragma once

#include "social/friends/views/friend_lists.h"
#include "ui/popups/base_popup.h"

namespace platform {
class PageView;
}

namespace Vestra {

class GuideController;
class GuideFriends;

// The player's friends and their presents.
class FriendsPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<FriendsPopup>);

  void SetView();  // a player without a name is first asked for one
  platform::Task<> SetViewAsync();
  void ReloadData();
  void AddPresentCount(int count) { uiMyList->AddPresent(count, {}); }
  void PointAtTutorialFriend();

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  bool AsksForName();
  void StartTimer();
  platform::Task<> PlaceGuides();

  platform::Ref<Friends_MyListView> uiMyList;
  platform::Ref<platform::Button> Btn_FriendsManaging;
  platform::Ref<GuideFriends> tutorialFriendsReceive, tutorialFriendsSend;

  platform::Need<FriendsController> _friendsManager;
  platform::Need<UserData> _userData;
  platform::Need<IIndicator> _indicator;
  platform::Ptr<platform::Tie> Timer;
};

// Pages on which friends are found, asked, accepted and removed.
class FriendsManagingPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<FriendsManagingPopup>);

  platform::Task<> SetViewAsync();
  platform::Task<> SetViewAsync(FriendTabType tabType);
  const Friends_RecommendListView& GetRecommendList() const { return *uiRecommendList; }

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  FriendTabType ShownTab() const;
  void OnSelectionChange();
  void FollowLesson();  // it points at a request only while that is in sight
  platform::Task<> Load(FriendTabType tabType);
  platform::Task<> SetViewAsync_Scrolled(FriendTabType tabType);

  platform::Ref<platform::PageView> pages;
  platform::Ref<Friends_MyListView> uiMyList;
  platform::Ref<Friends_RecommendListView> uiRecommendList;
  platform::Ref<Friends_RequestListView> uiRequestList;
  platform::Ref<Friends_RemoveListView> uiRemoveList;
  platform::Ref<platform::Text> Text_MyName;
  platform::Ref<GuideFriends> tutorialFriendsAccept;
  std::vector<FriendTabType> TabList;  // page by page

  platform::Need<FriendsController> _friendsManager;
  platform::Need<UserData> _userData;
  platform::Need<IIndicator> _indicator;
  FriendTabType currentFriendTabType = FriendTabType::Recommended;
  bool CheckVisible = false;
};

// The lobby's way to the friends.
class FriendsButton final : public platform::Component {
 public:
  static void Describe(platform::Description<FriendsButton>);

 private:
  void OnInjected() override;
  void OnFriendsButtonClicked();
  platform::Task<> Unlock(bool isOpen);
  void ShowHint();
  void ReportYesterday();

  platform::Ref<GuideFriends> _tutorialFriends;
  bool isOpen_ = false;
  platform::Need<FriendsController> _friendsManager;
  platform::Need<GuideController> guide_;
};

// A number of things that wait for the player. Without any it is not shown.
class FriendsCountView : public platform::Component {
 public:
  static void Describe(platform::Description<FriendsCountView>);

 protected:
  virtual platform::Stream<int> Counts() const = 0;
  platform::Need<FriendsController> _friendsManager;

 private:
  void OnInjected() override;
  void OnCount(int value);
  platform::Ref<platform::Text> _textCount;
};

class FriendsText final : public FriendsCountView {
 public:
  static void Describe(platform::Description<FriendsText>);

 private:
  platform::Stream<int> Counts() const override { return _friendsManager->TotalCount().Values(); }
};

class FriendsRequestText final : public FriendsCountView {
 public:
  static void Describe(platform::Description<FriendsRequestText>);

 private:
  platform::Stream<int> Counts() const override { return _friendsManager->RequestCount().Values(); }
};

// Leaves out the requests for which there is no room.
class FriendsRedBadget final : public FriendsCountView {
 public:
  static void Describe(platform::Description<FriendsRedBadget>);

 private:
  platform::Stream<int> Counts() const override;
};

// The text beside it says how many friends there are, and how many there can be.
class MyFriendsText final : public platform::Component {
 public:
  static void Describe(platform::Description<MyFriendsText>);

 private:
  void OnInjected() override;
  platform::Need<FriendsController> _friendsManager;
};

}  // namespace Vestra
