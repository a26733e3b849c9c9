#pragma once

#include "city/social/friend.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Animator;
class Button;
class Text;
class Toggle;
}  // namespace platform

// One other player, as a row of a list or on the HUD of his city.
namespace Ostrel {

class AvatarBehaviour;
class SocialController;

FriendList Sorted(FriendList friends);  // as lists of friends are
// Accepts his request when he has asked, else asks him. Tells the player when he has too many friends.
platform::Task<NetworkRequests::FriendRequestAnswer> MakeFriendsWith(platform::Ptr<Friend> other,
                                                                     bool bySearch = false);
// The device remembers how the switch stands.
void BindToPreference(platform::Toggle& toggle, std::string_view key, bool initially,
                      Vestra::Callback<> changed, platform::Counted& owner);

// A row of a list whose rows are of several kinds: it has a child for each, and shows one.
class MixedRow final : public platform::Component {
 public:
  static void Describe(platform::Description<MixedRow>);
  template <class Kind>
  Kind& Show() {
    Kind& view = *Object().FindBelow<Kind>(platform::Inactive::Include);
    ShowOnly(view.Object());
    return view;
  }

 private:
  void ShowOnly(const platform::SceneObject& shown);
};

class BaseFriendElement : public platform::Component {
 public:
  static void Describe(platform::Description<BaseFriendElement>);
  void Reuse(platform::Ptr<Ostrel::Friend> shown);
  void Visit();

  platform::Ptr<Ostrel::Friend> Friend;

 protected:
  virtual void UpdateView() {}  // also whenever his status changes, or he is called

 private:
  platform::Ref<platform::Text> NameField, LevelField;
  platform::Ref<AvatarBehaviour> Avatar;
  platform::Ptr<platform::Counted> following_;
};

class FriendElement : public BaseFriendElement {
 public:
  static void Describe(platform::Description<FriendElement>);
  void Remove();

 protected:
  void UpdateView() override;

 private:
  platform::Ref<platform::SceneObject> RemoveButton, FbIcon;
};

// The whole row is the way to his city.
class ActiveFriendElement final : public FriendElement {
 public:
  static void Describe(platform::Description<ActiveFriendElement>);

 private:
  void UpdateView() override;

  platform::Ref<platform::Text> lastVisitTimeField;
  platform::Ref<platform::SceneObject> recentActiveBackground, energyIcon;
};

class InactiveFriendElement final : public FriendElement {
 public:
  static void Describe(platform::Description<InactiveFriendElement>);
  void Call();

 private:
  void UpdateView() override;

  platform::Ref<platform::SceneObject> CallButton, GiftsSentText;
};

// Somebody who could become a friend.
class RecommendedFriendElement : public BaseFriendElement {
 public:
  static void Describe(platform::Description<RecommendedFriendElement>);
  void MakeFriends();
  platform::Ref<platform::Button> MakeFriendsButton;

 protected:
  void UpdateView() override;
  virtual bool WasSearched() const { return false; }

 private:
  platform::Task<> Ask();

  platform::Ref<platform::Text> requestSentText;
  platform::Ref<platform::SceneObject> makeFriendsButtonLoader, makeFriendsButtonText;
};

// Whoever is known by his number can be asked, whatever has been before.
class SearchedFriendElement final : public RecommendedFriendElement {
 public:
  static void Describe(platform::Description<SearchedFriendElement>);

 private:
  bool WasSearched() const override { return true; }
};

class IncomingFriendRequestElement final : public BaseFriendElement {
 public:
  static void Describe(platform::Description<IncomingFriendRequestElement>);
  platform::Task<> Accept();
  void Decline();

 private:
  void UpdateView() override;

  platform::Ref<platform::Button> AcceptButton, DeclineButton;
  platform::Ref<platform::SceneObject> AcceptedBg, AcceptButtonText, Loader, ButtonsPanel, ErrorText;
};

class OutgoingFriendRequestElement final : public BaseFriendElement {
 public:
  static void Describe(platform::Description<OutgoingFriendRequestElement>);
  void Cancel();

 private:
  void UpdateView() override;

  platform::Ref<platform::SceneObject> CancelButton, AcceptedBg;
};

class FriendElementToggle final : public BaseFriendElement {
 public:
  static void Describe(platform::Description<FriendElementToggle>);
  platform::Ref<platform::Toggle> toggle;

 private:
  void UpdateView() override { ZzzIcon->SetActive(!Friend->IsActive()); }

  platform::Ref<platform::SceneObject> ZzzIcon;
};

// --- On the HUD of a visit

// Where the friendship with the host stands, and what can be done about it.
class RecommendedFriendPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<RecommendedFriendPanel>);
  void Init(Friend& host) { friend_ = host; }
  void UpdateView();
  platform::Task<> Accept();
  void Decline() { friend_->DeclineFriendRequest(); }

 private:
  platform::Ref<platform::Text> UpField, DownField;
  platform::Ref<platform::Button> AcceptButton, DeclineButton;
  platform::Ref<platform::SceneObject> AcceptButtonText, Loader;
  platform::Ptr<Friend> friend_;
};

class NextFriendElement final : public BaseFriendElement {
 public:
  static void Describe(platform::Description<NextFriendElement>);
  void Init(platform::Ptr<Ostrel::Friend> next, bool showAnimation);

 private:
  platform::Ref<platform::Text> cityLabel;
};

}  // namespace Ostrel
