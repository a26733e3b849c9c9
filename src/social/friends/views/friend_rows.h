/*
 * Declares the list rows used by the friends lists and the mail picture that presents fly into. A
 * list binds a friend to a row through SetView, and the row sums up how that friend stands with
 * the player as a Standing. Taps go to virtual handlers, and the work behind them runs in tasks
 * that take the friend as a parameter. The scripted row keeps the base row's parts but replaces
 * the standing, the tap handlers and Remove. Separators are cells of their own, without any of
 * these deeds.
 */
#pragma once

#include "platform/stream/property.h"
#include "platform/ui/layout/recycling_list.h"
#include "social/friends/friends_controller.h"
#include "ui/popups/indicator.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Vestra {

class Friends_BaseListView;

// A picture that pops up while somebody holds it: the mail, into which presents fly.
class FXUIView final : public platform::Component, public IIndicator {
 public:
  static void Describe(platform::Description<FXUIView>);

  // Holds are counted, so they may overlap: two holders take the count through 0, 1, 2, 1, 0. Each
  // Inc needs one Dec, as no lower bound is kept here; Clear drops all holds at once.
  void Inc() override { _count.Set(_count.Get() + 1); }
  void Dec() override { _count.Set(_count.Get() - 1); }
  void Clear() override { _count.Set(0); }

 private:
  void OnInjected() override;
  // Tweens still running on the picture are stopped with it, so they do not go on while the object
  // is disabled.
  void OnDisable() override { StopTweens(_image); }
  platform::Task<> StartFX(bool onOff);

  platform::Property<int> _count;
  platform::Ref<platform::Image> _image;
  bool currentOnOff = false;
};

// A real player in one of the lists, with all that can be done with him there. Rows are used again while the
// backend is asked, so each deed keeps the friend of its tap.
class FriendsItemView : public platform::ListCell {
 public:
  static void Describe(platform::Description<FriendsItemView>);

  void SetView(Friends_BaseListView& list, platform::Ptr<IFriendData> friendly);
  // Needs a friend in the row, because data is dereferenced as it is. The marks below likewise
  // need their vectors to be filled.
  const IFriendData& GetData() const { return *data; }
  // CanGive is 1 and CanReceive is 2, so Btn_Gift must hold at least three parts. The tutorial
  // guides of FriendsPopup are placed at these two marks.
  const platform::SceneObject& GiveMark() const { return *Btn_Gift[CanGive]; }
  const platform::SceneObject& ReceiveMark() const { return *Btn_Gift[CanReceive]; }
  // Index 1 is the accept part, following the order reject, accept in the vector.
  const platform::SceneObject& AcceptMark() const { return *Btn_ReceivedFriend[1]; }

  void RefreshCellView() override;
  void UpdateFamiliarity();
  platform::Task<> GetEffectAsync();
  platform::Task<> GetBGEffectAsync();
  platform::Task<> SendEffectAsync();

 protected:
  using Friend = platform::Ptr<IFriendData>;

  // Where the friend stands with the player.
  struct Standing {
    // All flags start as false, so GetStanding has to set just those that apply.
    bool isFriend = false, canGive = false, canReceive = false;
    bool asks = false, wasAsked = false, canBeAsked = false;
  };
  // Virtual because a scripted friend's standing comes from another source than a real player's.
  virtual Standing GetStanding() const;
  void SetButtons();

  virtual void OnSendGiftButtonClicked();
  virtual void OnGetGiftButtonClicked();
  virtual void OnRequestFriendButtonClicked();
  virtual void OnRequestCancelButtonClicked();
  virtual void OnRemoveFriendButtonClicked();
  virtual void OnAcceptFriendButtonClicked();
  virtual void OnRejectFriendButtonClicked();

  FriendsDataLocal& Saved() const { return _friendsManager->Saved(); }
  bool HasPresent() const;
  bool HasRoomForFriend() const;  // else the player is told
  void AskToRemove();
  virtual platform::Task<> Remove(Friend friendly);
  // These notes can take a reference since they are plain functions and finish before the caller's
  // friend can go away, unlike the tasks, which may be suspended.
  void NoteGiven(const Friend& friendly);
  void NoteReceived(const Friend& friendly);
  void MoveToRequests(const Friend& friendly);
  platform::Task<> ShowChangedFriends();

  platform::Ref<Friends_BaseListView> _uiViewFriendsBaseList;
  Friend data;
  platform::Need<FriendsController> _friendsManager;
  platform::Need<IIndicator> _indicator;

 private:
  // The values serve as indices into Btn_Gift: Given 0, CanGive 1, CanReceive 2. A change of order
  // here must be matched by the order of the parts in that vector.
  enum GiftState { Given, CanGive, CanReceive };

  void OnWake() override;
  bool IsMyFriend() const;
  // The friend is taken by value so that the coroutine keeps its own pointer. After a co_await,
  // data may already belong to another friend, and a reference parameter could dangle.
  platform::Task<> SendGift(Friend friendly);
  platform::Task<> GetGift(Friend friendly);
  platform::Task<> Request(Friend stranger);
  platform::Task<> CancelRequest(Friend stranger);
  platform::Task<> Accept(Friend stranger);
  platform::Task<> Reject(Friend stranger);

  using Part = platform::Ref<platform::SceneObject>;
  platform::Ref<platform::Image> Img_Profile, Icon_Get, Icon_Send;
  platform::Ref<platform::Text> Text_User, Text_User2, Text_Level, Text_LatestAccesTime,
      Text_LatestAccesTime2;
  platform::Ref<platform::Text> Text_GetGift, Text_Familiarity;
  Part Obj_Get, Obj_Familiarity, Btn_RemoveFriend, Text_GreenName;
  std::vector<Part> Btn_Gift;            // by GiftState
  std::vector<Part> Btn_RequestFriend;   // withdraw, ask
  std::vector<Part> Btn_ReceivedFriend;  // reject, accept
  platform::Ref<platform::Button> Btn_Send, Btn_Get, Btn_Request, Btn_RequestCancel, Btn_Remove, Btn_Accept,
      Btn_Reject, Btn_PresentOff;
  Part _transformSlider;  // where received presents land
  platform::Ref<FXUIView> _fxMail;
};

// A scripted friend: nobody has to be asked.
class FakeFriendsItemView final : public FriendsItemView {
 public:
  static void Describe(platform::Description<FakeFriendsItemView>);

 private:
  Standing GetStanding() const override;
  void OnSendGiftButtonClicked() override;
  void OnGetGiftButtonClicked() override;
  void OnRequestFriendButtonClicked() override;
  void OnRequestCancelButtonClicked() override;
  void OnRemoveFriendButtonClicked() override;
  void OnAcceptFriendButtonClicked() override;
  void OnRejectFriendButtonClicked() override;

  // The cast is not checked at run time, so this row may be bound to FakeFriendData and nothing
  // else.
  FakeFriendData& Fake() const { return static_cast<FakeFriendData&>(*data); }
  bool Is(FakeFriendStatus status) const { return Fake().GetFakeFriendStatus() == status; }
  platform::Task<> Remove(Friend friendly) override;
};

// Its content also arrives as IFriendData, the same interface that the friend rows are given.
class FriendSeparatorItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<FriendSeparatorItemView>);
  void SetView(const IFriendData& separator);

 private:
  platform::Task<> GetRequestListCount(FriendRequestType friendRequestType);

  platform::Ref<platform::Text> Text_Name, Text_NobodyHint;
  platform::Ref<platform::Image> Img_BG;
};

}  // namespace Vestra
