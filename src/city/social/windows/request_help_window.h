#pragma once

#include "city/social/friend.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class MixedRow;
class TileList;

struct RequestHelpData {
  int ItemId = 0;            // that is shown, and asked for unless it is an invitation
  int Count = 0, Value = 0;  // "2/5"
  bool IsItem = true;        // else friends are invited to the party with this id
  int EventId = 0;
  bool WithBot = true;
};

// Stands above those who want to be friends.
class IncomingRequestsHeader final : public platform::Component {
 public:
  static void Describe(platform::Description<IncomingRequestsHeader>);
};

// Asks friends for an item, or to a party. A player with nobody to ask is shown whom he could befriend.
class RequestHelpWindow final : public BaseWindow, public IWindowFromData<RequestHelpData> {
 public:
  static void Describe(platform::Description<RequestHelpWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/RequestHelpWindow/RequestHelpWindow";
  static constexpr std::string_view SHOW_ONLY_ACTIVE_FRIENDS = "REQUEST_WINDOW_SHOW_ONLY_ACTIVE_FRIENDS";
  static void OpenWindow(const RequestHelpData& data);

  using BaseWindow::Init;
  void Init(const RequestHelpData& wanted) override;
  void SendRequests();
  void InviteFriends();
  std::optional<TrackData> GetTrackData() const override {
    return TrackData{FirstSessionTrackName::ask_friends};
  }

 private:
  FriendList SelectableFriends() const;
  std::string Hint(bool hasFriends) const;
  void UpdateState();
  void UpdateSelection();
  void Fill(MixedRow& row, int index);
  void OnFriendSelectionStateChanged(const platform::Ptr<Friend>& chosen, bool selected);

  platform::Ref<platform::Image> itemIcon;
  platform::Ref<platform::Text> hintText, countText, sendButtonText;
  platform::Ref<platform::SceneObject> facebookButton;
  platform::Ref<platform::Toggle> selectAllToggle, showOnlyActiveToggle;
  platform::Ref<platform::Button> sendButton;
  platform::Ref<TileList> scroll;

  RequestHelpData data;
  FriendList selectedFriends, rows_;  // an empty row is the header
};

}  // namespace Ostrel
