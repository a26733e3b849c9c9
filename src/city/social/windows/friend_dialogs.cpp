#include "city/social/windows/friend_dialogs.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/level.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_messages.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_elements.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- MakeFriendsWindow

DESCRIBE(MakeFriendsWindow) {
  BASE(BaseWindow);
  FIELDS(avatar, friendName, city, level, desc, visitButton, makeFriendsButton, makeFriendsButtonText,
         makeFriendsButtonLoader);
  OPERATIONS(Visit, OnActionClick);
}

void MakeFriendsWindow::Init(const int& playerId) {
  ProfileController& player = TheProfile();
  if (playerId == player.PlayerId) {
    ShowCard(player.Avatar(), player.Name, player.CityName, player.Level->Value.Get());
  } else {
    friend_ = TheSocial().GetFriendById(playerId);
    ShowCard(friend_->Avatar, friend_->Name(), friend_->CityName, friend_->Level);
    friend_->OnStatusChanged.Add(this, &MakeFriendsWindow::UpdateState);
  }
  UpdateState();
}

void MakeFriendsWindow::ShowCard(Ptr<LoadableSprite> face, const std::string& name,
                                 const std::string& cityName, int hisLevel) {
  avatar->SetAvatar(std::move(face));
  friendName->SetText(name);
  city->SetText(cityName);
  level->SetText(std::to_string(hisLevel));
}

bool MakeFriendsWindow::CanMakeFriends() const {
  using enum FriendStatus;
  return friend_ && (friend_->Status() == Recommended || friend_->Status() == Other ||
                     friend_->Status() == RequestedFrom);
}

void MakeFriendsWindow::UpdateState() {
  using enum FriendStatus;
  static const std::map<FriendStatus, std::string_view> notes{
      {RequestedFrom, "#MOBILE_WANT_TO_BE_YOUR_FRIEND"},
      {RequestedTo, "#MOBILE_REQUEST_SUBMITTED"},
      {Removed, "#MOBILE_FRIEND_REQUEST_LOST"},
      {DeclinedFrom, "#MOBILE_REQUEST_DECLINE"},
      {DeclinedTo, "#MOBILE_REQUEST_DECLINE"},
      {OutgoingRequestCancelled, "#MOBILE_REQUEST_DECLINE"},
      {IncomingRequestCancelled, "#MOBILE_FRIEND_REQUEST_LOST"}};
  const std::optional<FriendStatus> status = friend_ ? std::optional(friend_->Status()) : std::nullopt;
  const std::string_view note = !status                   ? "#HUD_IT_IS_YOU"
                                : notes.contains(*status) ? notes.at(*status)
                                                          : "#MOBILE_GET_FRIEND_RIGHT_NOW";
  desc->Object().SetActive(status != FriendStatus::Friend);
  desc->SetText(Localization::LocEx(note, JsonObject{{"name", friendName->GetText()}}));

  const bool isPending = friend_ && friend_->IsPending();
  visitButton->Object().SetActive(status && status != Removed);
  makeFriendsButton->Object().SetActive(status != FriendStatus::Friend && status != Removed);
  makeFriendsButton->SetInteractable(!isPending);
  makeFriendsButtonLoader->SetActive(isPending);
  makeFriendsButtonText->Object().SetActive(!isPending);
  makeFriendsButtonText->SetText(Localization::Loc(CanMakeFriends() ? "#FRIENDS_ADD" : "#OK"));
}

// Whoever accepts need not wait for the answer; whoever asks learns here that he has too many friends.
Task<> MakeFriendsWindow::OnActionClick() {
  if (friend_ && friend_->Status() == FriendStatus::RequestedFrom) {
    MakeFriendsWith(friend_).OwnedBy(TheSocial());
    Close();
    co_return;
  }
  if (CanMakeFriends() && (co_await MakeFriendsWith(friend_)).reason) co_return;
  Close();
}

void MakeFriendsWindow::Visit() {
  FriendProfileController::Instance->LoadFriendCity(friend_);
  Close();
}

// --- FriendDialog

DESCRIBE(FriendDialog) {
  BASE(BaseWindow);
  FIELDS(avatar, levelField, energyIcon, title, description);
  OPERATIONS(OnYesClick);
}

void FriendDialog::Open(const Data& data) { TheWindows().OpenWindowOnTop(PREFAB_PATH, data); }

void FriendDialog::OpenRemoveFriendDialog(Friend& leaving) {
  Open({leaving, "#UNFRIEND_MOBILE", "#MOBILE_KICK_OFF_FRIEND", {leaving, &Friend::Remove}});
}

void FriendDialog::Init(const Data& data) {
  yesAction = data.YesAction;
  title->SetAsLangKey(data.Title);
  description->Set({data.Description, JsonObject{{"name", data.Friend->Name()}}});
  levelField->SetText(std::to_string(data.Friend->Level));
  energyIcon->SetActive(data.Friend->CanBeHelped());
  avatar->SetAvatar(data.Friend->Avatar);
}

void FriendDialog::OnYesClick() {
  std::exchange(yesAction, {})();
  Close();
}

// --- WakeUpWindow

DESCRIBE(WakeUpWindow) {
  BASE(BaseWindow);
  FIELDS(layout, avatarPanel, title, description, avatar);
  OPERATIONS(OnClickCall);
}

void WakeUpWindow::Open(const FriendList& sleepers) { TheWindows().OpenWindowOnTop(PATH_PREFAB, sleepers); }

void WakeUpWindow::Init(const FriendList& sleepers) {
  friends = sleepers;
  for (const Ptr<Resource>& award : WakeUpGiftMessage::Reward()) {
    const auto& element = NeedResourceElement::Create(*award, *layout, ResourceElementType::big);
    if (award->Type == AwardType::item && award->Count() == 1)
      element.Count->SetText(Localization::Loc(Format("#CONSUME_{}", award->ResourceType().Id.value())));
  }
  avatarPanel->SetActive(friends.size() == 1);
  if (friends.size() != 1) {
    title->SetAsLangKey("#MOBILE_WAKE_ALL_HEADER");
    return description->SetAsLangKey("#MOBILE_WAKE_ALL_TEXT #MOBILE_WAKE_ALL_REWARD");
  }
  title->Set({"#MOBILE_WAKE_UP_DESC_1", JsonObject{{"name", friends.front()->Name()}}});
  description->Set({"#MOBILE_WAKE_UP_DESC_2", friends.front()->GenderId});
  avatar->SetAvatar(friends.front()->Avatar);
}

void WakeUpWindow::OnClickCall() {
  for (const Ptr<Friend>& sleeper : std::exchange(friends, {})) sleeper->WakeUp();
  Close();
}

}  // namespace Ostrel
