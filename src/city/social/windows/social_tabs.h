#pragma once

#include <map>

#include "city/social/windows/friend_elements.h"
#include "city/windows/lists/tile_list.h"

namespace Ostrel {

class IMailMessage;
class LocalizationComponent;

// One page of the friends' window. It follows the game only while it is the one that is shown.
class SocialTab : public platform::Component {
 public:
  static void Describe(platform::Description<SocialTab>);
  void SetOpen(bool isOpen);

  platform::Ref<platform::Toggle> toggle;

 protected:
  virtual void OnOpen(platform::Counted& whileOpen) = 0;

 private:
  platform::Ptr<platform::Counted> whileOpen_;
};

// --- Friends

class InactiveFriendsListHeader final : public platform::Component {
 public:
  static void Describe(platform::Description<InactiveFriendsListHeader>);
  void WakeUpAll();

 private:
  void OnWake() override;
  void OnEnable() override;

  platform::Ref<platform::Button> wakeUpAllButton;
};

// Those who are asleep stand last, unless the player has switched them off.
class FriendsTab final : public SocialTab {
 public:
  static void Describe(platform::Description<FriendsTab>);
  static constexpr std::string_view SHOW_ONLY_ACTIVE_FRIENDS = "SHOW_ONLY_ACTIVE_FRIENDS";

  platform::Ref<platform::Button> ScrollToFriend(
      const platform::Ptr<Friend>& wanted);  // empty when he is not listed

 private:
  void OnOpen(platform::Counted& whileOpen) override;
  void UpdateState();
  void Fill(MixedRow& row, int index);

  platform::Ref<TileList> friendsScroll;
  platform::Ref<platform::Toggle> activeFriendsOnlyToggle;
  platform::Ref<platform::SceneObject> activeFriendsOnlyPanel;
  platform::Ref<platform::Text> friendsCountField;
  FriendList items;  // an empty one stands for the sleepers' header
};

// --- Mail

// Any kind of message, with the button that takes or grants it.
class MailRow final : public platform::Component {
 public:
  static void Describe(platform::Description<MailRow>);
  void Reuse(IMailMessage& shown);
  void OnAcceptClick();

 private:
  void ShowSender();

  platform::Ref<AvatarBehaviour> Avatar;
  platform::Ref<platform::Text> Name, Text, buttonText;
  platform::Ref<platform::SceneObject> layout, giftIcon, buttonLoader;
  platform::Ref<platform::Button> button;
  platform::Ref<IMailMessage> message_;
};

class MailTab final : public SocialTab {
 public:
  static void Describe(platform::Description<MailTab>);
  static constexpr std::string_view GIFTS_SHOWN = "GIFTS_SHOWN", REQUESTS_SHOWN = "REQUESTS_SHOWN";

  void AcceptAllGifts();
  void SendAllRequests();

 private:
  void OnOpen(platform::Counted& whileOpen) override;
  void UpdateItems();

  platform::Ref<platform::SceneObject> haveMailPanel, emptyPanel, acceptAllGiftsButton, sendAllRequestsButton;
  platform::Ref<platform::Text> giftsCountField, requestsCountField;
  platform::Ref<platform::Toggle> showGiftsToggle, showRequestsToggle;
  platform::Ref<TileList> listView;
  std::vector<platform::Ptr<IMailMessage>> items;
};

// --- New friends

// A heading, and a row for each of some players. It is hidden while it has none.
class FriendsSection final : public platform::Component {
 public:
  static void Describe(platform::Description<FriendsSection>);
  void Show(const FriendList& players);
  void Remove(const Friend& player);
  std::vector<platform::Ref<BaseFriendElement>> Elements;

 private:
  platform::Ptr<platform::Template> elementPrefab;
};

class SearchTab final : public SocialTab {
 public:
  static void Describe(platform::Description<SearchTab>);
  platform::Ref<platform::Button> RevealFirstRecommendedFriend();  // his button; may be empty
  void OpenCommunity();
  void OpenForum();

 private:
  void OnOpen(platform::Counted& whileOpen) override;

  platform::Ref<FriendsSection> recommendedFriendsPanel;
  platform::Ref<platform::SceneObject> CommunityPanel, facebookElement;
  platform::Ref<platform::ScrollView> scrollRect;
};

class RequestTab final : public SocialTab {
 public:
  static void Describe(platform::Description<RequestTab>);
  void OpenSearch();
  void ScrollToElement(platform::SceneObject& element);

 private:
  void OnOpen(platform::Counted& whileOpen) override;
  void OnFriendStatusChanged(Friend& other, FriendStatus oldStatus, FriendStatus newStatus);

  platform::Ref<FriendsSection> incomingFriendRequestsPanel, outgoingFriendRequestsPanel,
      recommendedFriendsPanel;
  platform::Ref<platform::ScrollView> scrollRect;
};

// Only for those who are signed in with Facebook: else it goes away.
class InviteFriendsButton final : public platform::Component {
 public:
  static void Describe(platform::Description<InviteFriendsButton>);
  void InviteFriends();

 private:
  void OnWake() override;
  void OnEnable() override;

  platform::Ref<platform::Button> button;
};

// For the button beside it.
class ShareLinkButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ShareLinkButton>);
  void ShareLink();

 private:
  void OnEnable() override { Wait().WhileActive(this); }
  platform::Task<> Wait();
  void ShowWaiting(bool isWaiting);

  platform::Ref<platform::SceneObject> loader, text;
};

}  // namespace Ostrel
