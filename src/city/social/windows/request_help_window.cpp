/*
 * Lets the player choose friends and sends them a request for an item or an invitation to a party.
 * Init selects those who can be asked, and from then on toggles, friendship changes and logins
 * lead to UpdateState, which rebuilds the rows from the social data. The selection is kept apart
 * from the rows, so it survives a rebuild, less those who can't be asked any more. Fill picks the
 * kind of row by status, and SendRequests hands the selection over and closes the window.
 */
#include "city/social/windows/request_help_window.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/networks.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_elements.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/window_manager.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(RequestHelpWindow) {
  BASE(BaseWindow);
  FIELDS(itemIcon, hintText, countText, sendButtonText, facebookButton, selectAllToggle, showOnlyActiveToggle,
         sendButton, scroll);
  OPERATIONS(SendRequests, InviteFriends);
}

DESCRIBE(IncomingRequestsHeader) { BASE(Component); }

void RequestHelpWindow::OpenWindow(const RequestHelpData& data) {
  TheWindows().OpenWindowOnTop(PREFAB_PATH, data);
}

void RequestHelpWindow::Init(const RequestHelpData& wanted) {
  // Stored first, because SelectableFriends and the texts read it.
  data = wanted;
  countText->SetText(Format("{}/{}", data.Count, data.Value));
  IconsManager::Instance->SetItemIconToImage(*itemIcon, data.ItemId);
  BindToPreference(*showOnlyActiveToggle, SHOW_ONLY_ACTIVE_FRIENDS, true,
                   {this, &RequestHelpWindow::UpdateState}, *this);
  // Starts with everybody selected. The toggle for active friends must have its stored state by
  // now, since SelectableFriends looks at it.
  selectedFriends = SelectableFriends();
  selectAllToggle->OnValueChanged.Add(this, [this](bool all) {
    selectedFriends = all ? SelectableFriends() : FriendList();
    UpdateState();
  });
  TheSocial().OnFriendStatusChanged.Add(this, [this](Friend&, FriendStatus, FriendStatus status) {
    // Only these two outcomes change the make-up of the list here. Rows follow other changes by
    // themselves through their own subscriptions.
    if (status == FriendStatus::Friend || status == FriendStatus::DeclinedTo) UpdateState();
  });
  TheSocial().AddOnLoggedIn(this, &RequestHelpWindow::UpdateState);
  FriendProfileController::Instance->OnLoadingStarted.Add(this, [this] { Close(); });
  UpdateState();
}

FriendList RequestHelpWindow::SelectableFriends() const {
  FriendList friends = TheSocial().WithStatus(FriendStatus::Friend);
  // Leaves out bots where they are not wanted, sleeping friends while the toggle is on, and
  // whoever has been asked today already.
  std::erase_if(friends, [&](const Ptr<Friend>& one) {
    return (one->Type == FriendType::Bot && !data.WithBot) ||
           (showOnlyActiveToggle->IsOn() && !one->IsActive()) ||
           TheProfile().RequestsManager->AskedToday().contains(one->PlayerId);
  });
  return Sorted(friends);
}

std::string RequestHelpWindow::Hint(bool hasFriends) const {
  if (!hasFriends)
    return Localization::Loc(data.IsItem ? "#MOBILE_ALL_REQUESTS_SEND" : "#MOBILE_ALL_FRIENDS_INVITED");
  // The item's name is itself a key: id 12 gives "#CONSUME_12".
  if (data.IsItem) return Localization::LocEx("#FRIEND_ITEM_ASK_DESC", Format("#CONSUME_{}", data.ItemId));
  return Localization::Loc(Format("#WALL_{}_DESC", Notification::PartyKey(data.EventId)));
}

void RequestHelpWindow::UpdateState() {
  rows_ = SelectableFriends();
  // Must run while the rows hold only selectable friends, before the header and strangers are
  // added. Friends who become selectable later are not selected by themselves.
  std::erase_if(selectedFriends, [&](const Ptr<Friend>& one) { return std::ranges::count(rows_, one) == 0; });
  hintText->SetText(Hint(!rows_.empty()));
  facebookButton->SetActive(!Localization::IsChinaDevice && !TheSocial().IsLoggedIn(Socials::Facebook));
  UpdateSelection();

  const FriendList asking = Sorted(TheSocial().IncomingRequests());
  // The null entry is the header, added only when somebody asks. Three friends and two requests
  // make six rows, with the header at index 3.
  if (!asking.empty()) rows_.push_back(nullptr);
  rows_.insert(rows_.end(), asking.begin(), asking.end());
  // Recommendations appear only when there are neither friends to ask nor requests to answer.
  if (rows_.empty()) rows_ = TheSocial().RecommendedFriends();
  scroll->Show<MixedRow>(this, rows_.size(), [this](MixedRow& row, int index) { Fill(row, index); });
}

void RequestHelpWindow::UpdateSelection() {
  // Silent, because the listener would replace the selection: unticking one friend would turn this
  // toggle off and thereby clear all the others. Sizes are enough to compare, as UpdateState drops
  // whoever is not selectable and nobody is listed twice.
  selectAllToggle->SetOnSilently(selectedFriends.size() == SelectableFriends().size());
  sendButton->SetInteractable(!selectedFriends.empty());
  sendButtonText->SetText(InReadingOrder({Localization::Loc(data.IsItem ? "#ASK_FRIENDS" : "#INVITE"),
                                          Format(" ({})", selectedFriends.size())}));
}

void RequestHelpWindow::Fill(MixedRow& row, int index) {
  const Ptr<Friend> listed = rows_[index];
  if (!listed) {
    row.Show<IncomingRequestsHeader>();
    return;
  }
  // A request being accepted keeps its row, so the loader can be seen until the answer comes.
  if (listed->Status() == FriendStatus::RequestedFrom || listed->Status() == FriendStatus::AcceptPending)
    return row.Show<IncomingFriendRequestElement>().Reuse(listed);
  if (listed->Status() != FriendStatus::Friend) return row.Show<RecommendedFriendElement>().Reuse(listed);
  auto& element = row.Show<FriendElementToggle>();
  element.Reuse(listed);
  // A recycled row still has the listener of the friend it showed before. It must go before the
  // new state is set, or a click would change that friend's selection too.
  element.toggle->OnValueChanged.Clear();
  element.toggle->SetOnSilently(std::ranges::count(selectedFriends, listed) > 0);
  // Holds the friend and not the index, which may mean somebody else after the rows are rebuilt.
  element.toggle->OnValueChanged.Add(
      this, [this, listed](bool selected) { OnFriendSelectionStateChanged(listed, selected); });
}

void RequestHelpWindow::OnFriendSelectionStateChanged(const Ptr<Friend>& chosen, bool selected) {
  // Removed first in either case, so selecting him twice still leaves one entry.
  std::erase(selectedFriends, chosen);
  if (selected) selectedFriends.push_back(chosen);
  UpdateSelection();
}

void RequestHelpWindow::InviteFriends() {
  if (const auto facebook = TheSocial().GetFacebookSocial()) facebook->InviteFriends();
}

void RequestHelpWindow::SendRequests() {
  // The exchange empties the selection as it is handed over, so a repeated call has nobody left to
  // ask. The flag tells the receiver whether the id is an item's or a party's.
  TheProfile().RequestsManager->SendRequests(std::exchange(selectedFriends, {}),
                                             data.IsItem ? data.ItemId : data.EventId, data.IsItem);
  sendButton->SetInteractable(false);
  Close();
}

}  // namespace Ostrel
