/*
 * Runs the friends popup, the popup with the managing pages, the lobby button that leads to them,
 * and the counters that show what waits. A tap on the button opens the friends popup, which loads
 * its list before it shows itself; from there the managing popup is opened, and when that closes
 * it makes the first one reload. All of them share the saved data of FriendsController, which
 * holds the tutorial step, the scripted friends and the daily counts. Both popups call Init_Fake
 * before they load a list. The counters are independent of the popups and follow the controller's
 * streams.
 */
#include "social/friends/views/friends_popups.h"

#include "city/config/ground/locations_db.h"
#include "city/map/map.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/controls/page_view.h"
#include "platform/ui/input/button.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/social/friends_data_local.h"
#include "scene/game_time.h"
#include "scene/text_binding.h"
#include "social/common/guide_bubbles.h"
#include "social/friends/views/friend_rows.h"
#include "social/profile/profile_popups.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

// Looks in the saved data first, so the tutorial friend's row is returned just while he has the
// wanted status. Otherwise the result is null, and callers must check for it.
static Ref<FriendsItemView> TutorialRow(const Friends_BaseListView& list, FakeFriendStatus status) {
  const bool isThere =
      FriendsController::Instance->Saved().GetFakeFriends(status).contains(FriendsTutorial::FriendId);
  return isThere ? list.RowOf(FriendsTutorial::FriendId) : nullptr;
}

static float WidthOf(const FriendsItemView& row) { return RectTransform::Of(row.Object()).Width(); }

// --- Friends

DESCRIBE(FriendsPopup) {
  BASE(BasePopup);
  FIELDS(uiMyList, Btn_FriendsManaging, tutorialFriendsReceive, tutorialFriendsSend);
}

void FriendsPopup::Construct() {
  tutorialFriendsReceive->OnOff(false);  // until they have a row to point at
  tutorialFriendsSend->OnOff(false);
  Btn_FriendsManaging->OnClick.Add(this, [this] {
    _friendsManager->Saved().TryTutorial(FriendsTutorial::FriendsRequestBtn);
    const auto managing = UIViewController::GetView<FriendsManagingPopup>("FriendsManaging", false);
    // The task is owned by the popup it fills, not by the one whose button was tapped.
    managing->SetViewAsync().OwnedBy(managing);
  });
}

void FriendsPopup::SetView() {
  // Without an id nothing is loaded and the player gets the network dialog instead.
  if (UidController::Instance->EmptyId())
    return Social::ShowDialog("Popup_desc_friendnetworkerror", "Popup_title_networkerror");
  if (!AsksForName()) SetViewAsync().OwnedBy(this);
}

// True means that the name popup has taken over and the caller must stop. The callback handed to
// it starts SetViewAsync, where the name is checked once more.
bool FriendsPopup::AsksForName() {
  if (!_userData->ProfileData->NickName.Get().empty()) return false;
  SetProfilePopup::Open(ProfilePopupOpenedBy::Tutorial_Friend,
                        {this, [this] { SetViewAsync().OwnedBy(this); }});
  return true;
}

Task<> FriendsPopup::SetViewAsync() {
  _friendsManager->Saved().AppEventData.TryAddOpenCount();
  AnalyticsController::LogEvent_FRIENDS_REPEAT_POPUP(_friendsManager->Saved().AppEventData.PopupOpenCount);
  // The lock lives until the coroutine ends, so the early co_return below releases it too.
  const auto busy = _indicator->ScopeLock();
  _friendsManager->Init_Fake();
  co_await uiMyList->SetViewAsync();
  // The name popup's callback and the midnight timer start this task without going through
  // SetView, so the name is checked here as well before anything is shown.
  if (AsksForName()) co_return;
  Show();
  StartTimer();
}

// Refills the list without showing the popup, counting an opening or touching the timer, so it can
// be called while another popup lies above.
void FriendsPopup::ReloadData() {
  _friendsManager->Init_Fake();
  uiMyList->SetViewAsync().OwnedBy(this);
}

// What was done on the pages above it shows when they close.
void FriendsPopup::OnStartShow() {
  BasePopup::OnStartShow();
  uiMyList->RefreshActiveCellViews();
  uiMyList->SetButtons();
  StartTimer();
}

void FriendsPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // The timer ends in SetViewAsync, which calls Show; left running, it would bring a hidden popup
  // back at midnight.
  if (Timer) Timer->Cut();
}

// Presents can be exchanged again at midnight.
void FriendsPopup::StartTimer() {
  // Both SetViewAsync and OnStartShow come here, so the earlier timer is cut to leave a single one
  // running.
  if (Timer) Timer->Cut();
  // At 22:30 the day's start is 00:00, one day more is the next midnight, and 1 h 30 min or 5400
  // seconds are left.
  const TimeSpan left = AppUtils::GetFlooredGameTime_Day().AddDays(1) - AppUtils::GetGameTime();
  Timer = InSeconds(static_cast<float>(left.TotalSeconds()), this, [this] { SetViewAsync().OwnedBy(this); });
}

void FriendsPopup::PointAtTutorialFriend() {
  // Both guides are put away first, so none stays at an old place when the tutorial friend has no
  // row now.
  tutorialFriendsReceive->OnOff(false);
  tutorialFriendsSend->OnOff(false);
  if (TutorialRow(*uiMyList, FakeFriendStatus::Friend)) PlaceGuides().OwnedBy(this);
}

Task<> FriendsPopup::PlaceGuides() {
  co_await Seconds(0.8f);
  // The row is looked up again because the list may have changed during the pause.
  const auto row = TutorialRow(*uiMyList, FakeFriendStatus::Friend);
  if (!row) co_return;
  tutorialFriendsReceive->OnOff(true);
  tutorialFriendsSend->OnOff(true);
  tutorialFriendsReceive->PlaceAt(row->ReceiveMark(), 0.2f * WidthOf(*row));
  tutorialFriendsSend->PlaceAt(row->GiveMark(), 0.03f * WidthOf(*row));
}

// --- The pages

DESCRIBE(FriendsManagingPopup) {
  BASE(BasePopup);
  FIELDS(pages, uiMyList, uiRecommendList, uiRequestList, uiRemoveList, Text_MyName, tutorialFriendsAccept,
         TabList);
}

void FriendsManagingPopup::Construct() {
  tutorialFriendsAccept->OnOff(false);
  pages->OnSelectionChanged.Add(this, &FriendsManagingPopup::OnSelectionChange);
}

// Opens the tab kept in currentFriendTabType: Recommended at first, and after a closing the one
// OnStartHide has put there.
Task<> FriendsManagingPopup::SetViewAsync() {
  const auto busy = _indicator->ScopeLock();
  _friendsManager->Init_Fake();
  co_await SetViewAsync(currentFriendTabType);
}

Task<> FriendsManagingPopup::SetViewAsync(FriendTabType tabType) {
  pages->CollectPages();
  // A tab's position in TabList is its page index, so the third entry jumps to page 2. A tab that
  // is not in the list causes no jump, though Load still runs for it.
  if (const auto page = std::ranges::find(TabList, tabType); page != TabList.end())
    pages->JumpTo(static_cast<int>(page - TabList.begin()));
  co_await Load(tabType);
  Show();
}

Task<> FriendsManagingPopup::Load(FriendTabType tabType) {
  // Stored before the wait, so the field already names the new tab while its list is loading.
  currentFriendTabType = tabType;
  if (tabType == FriendTabType::MyFriend) co_await uiMyList->SetViewAsync();
  if (tabType == FriendTabType::Recommended) co_await uiRecommendList->SetViewAsync();
  if (tabType == FriendTabType::Request) co_await uiRequestList->SetViewAsync();
  if (tabType == FriendTabType::RemoveMyFriends) co_await uiRemoveList->SetViewAsync();
}

// Used when the player turns a page. The guide belongs to the request page, so other tabs are done
// once their list is loaded; the row is sought after the pause, when the list has had time to
// settle.
Task<> FriendsManagingPopup::SetViewAsync_Scrolled(FriendTabType tabType) {
  co_await Load(tabType);
  if (tabType != FriendTabType::Request) co_return;
  tutorialFriendsAccept->OnOff(false);
  co_await Seconds(0.4f);
  const auto row = TutorialRow(*uiRequestList, FakeFriendStatus::Received);
  if (!row) co_return;
  tutorialFriendsAccept->OnOff(true);
  tutorialFriendsAccept->PlaceAt(row->AcceptMark(), 0.03f * WidthOf(*row));
}

FriendTabType FriendsManagingPopup::ShownTab() const {
  // The index is clamped to the last tab: with four tabs, index 5 becomes 3. TabList must not be
  // empty, since size() - 1 would then wrap around and at() would throw.
  return TabList.at(std::min<std::size_t>(pages->SelectedIndex(), TabList.size() - 1));
}

void FriendsManagingPopup::OnSelectionChange() {
  // While the popup is hidden, SetViewAsync loads the page by itself; reacting to a selection
  // change then would load it a second time.
  if (!CheckVisible) return;
  SetViewAsync_Scrolled(ShownTab()).OwnedBy(this);
  FollowLesson();
}

void FriendsManagingPopup::FollowLesson() {
  FriendsDataLocal& saved = _friendsManager->Saved();
  if (ShownTab() == FriendTabType::Request) {
    saved.TryTutorial(FriendsTutorial::AcceptFriendBtn);
  } else if (saved.CurrentTutorialIndex.Get() == FriendsTutorial::AcceptFriendBtn) {
    // Just the accept step is taken back when its page is left. Any other step stays as it is
    // while the player turns pages.
    saved.TryTutorial_Force(FriendsTutorial::FriendsRequestBtn);
  }
}

void FriendsManagingPopup::OnStartShow() {
  BasePopup::OnStartShow();
  CheckVisible = true;
  AppUtils::I2SetFont(Text_MyName, _userData->ProfileData->NickName.Get());
  pages->CollectPages();
  // Selection changes before this point were ignored, so the page on which the popup opens gets
  // its lesson here.
  FollowLesson();
}

void FriendsManagingPopup::OnStartHide() {
  BasePopup::OnStartHide();
  CheckVisible = false;
  // The next opening without a given tab starts on the second page. at() throws if TabList has
  // fewer than two entries.
  currentFriendTabType = TabList.at(1);
  // Friends have been won or lost here.
  if (const auto friends = UIViewController::CheckView<FriendsPopup>("Friends")) friends->ReloadData();
}

// --- The button

DESCRIBE(FriendsButton) {
  BASE(Component);
  FIELDS(_tutorialFriends);
}

// The guide's stream decides whether the button is there, while each loaded location has the hint
// judged anew.
void FriendsButton::OnInjected() {
  Object().Find<Button>()->OnClick.Add(this, &FriendsButton::OnFriendsButtonClicked);
  guide_->ObsPossibleFriends().Subscribe(this, [this](bool isOpen) { Unlock(isOpen).OwnedBy(this); });
  Ostrel::TheMap().OnLocationLoaded.Add(this, &FriendsButton::ShowHint);
}

void FriendsButton::OnFriendsButtonClicked() {
  PlayClick();
  UIViewController::GetView<FriendsPopup>("Friends", false)->SetView();
  _friendsManager->Saved().TryTutorial(FriendsTutorial::FriendsControllerBtn);
}

// A step beyond FriendsBtn keeps the button visible even when the guide reports false. The step is
// read once, before the waits, and the hint stays off until they are over.
Task<> FriendsButton::Unlock(bool isOpen) {
  const int step = _friendsManager->Saved().CurrentTutorialIndex.Get();
  const bool isVisible = isOpen || step > FriendsTutorial::FriendsBtn;
  _tutorialFriends->OnOff(false);
  if (isVisible && step == _tutorialFriends->tutorialType) co_await Seconds(1.5f);
  // Dialogues, popups and tutorials put the buttons away; those come back a moment after the last of them.
  for (const Ref lobby = LobbyUIController::Instance; lobby && lobby->IsAway();) {
    // The loop asks again after the delay, because something else may have put the buttons away in
    // the meantime. Without a lobby there is no wait.
    co_await lobby->WaitUntilShow();
    co_await Seconds(TopHudController::ShowDelay);
  }
  // Must be set before ShowHint, which reads it.
  isOpen_ = isVisible;
  Object().SetActive(isVisible);
  ShowHint();
  if (isVisible) ReportYesterday();
}

void FriendsButton::ShowHint() {
  const Ostrel::Map& map = Ostrel::TheMap();
  // The hint needs the player's own map at its default location. While no location is loaded,
  // CurrentLocation is null and the hint stays hidden.
  const bool isInOwnTown =
      !map.IsFriend && map.CurrentLocation && map.CurrentLocation->Id == Ostrel::LocationData::def;
  _tutorialFriends->OnOff(isOpen_ && isInOwnTown);
}

// With 0 days since the last reset it returns and changes nothing; from 1 day on it logs both
// counts and then resets. If the popup's open time is still 0, nothing is logged but the reset is
// done.
void FriendsButton::ReportYesterday() {
  FriendsAppEventData& counts = _friendsManager->Saved().AppEventData;
  if (counts.LatestPopupOpenTime != 0) {
    if (FriendInteractions::DaysSince(counts.LatestPresentResetTime) < 1) return;
    AnalyticsController::LogEvent_FRIENDS_SEND_GIFT(counts.SendPresentCountYesterday);
    AnalyticsController::LogEvent_FRIENDS_GET_GIFT(counts.ReceivePresentCountYesterday);
  }
  counts.ResetPresentTime();
}

// --- Numbers

DESCRIBE(FriendsCountView) {
  BASE(Component);
  FIELDS(_textCount);
}
DESCRIBE(FriendsText) { BASE(FriendsCountView); }
DESCRIBE(FriendsRequestText) { BASE(FriendsCountView); }
DESCRIBE(FriendsRedBadget) { BASE(FriendsCountView); }
DESCRIBE(MyFriendsText) { BASE(Component); }

void FriendsCountView::OnInjected() {
  // Comes before the subscription, since a stream that delivers a count at once may turn the
  // object on, and hiding it afterwards would undo that.
  Object().SetActive(false);
  Counts().Subscribe(this, &FriendsCountView::OnCount);
}

void FriendsCountView::OnCount(int value) {
  // The text is optional; a badge without one is merely shown or hidden.
  if (_textCount) _textCount->SetText(std::to_string(value));
  Object().SetActive(value > 0);
}

// Counted afresh at each change of the total. With room for 3 friends, 5 requests, 2 presents and
// 1 scripted request it gives min(3, 5) + 2 + 1 = 6; the limit does not apply to scripted friends.
Stream<int> FriendsRedBadget::Counts() const {
  return _friendsManager->GetTotalObservable().Map([friends = Ref(*_friendsManager)](Nothing) {
    const FriendsDataLocal& saved = friends->Saved();
    return std::min(friends->RemainFriendsCount(), static_cast<int>(saved.ReceivedList.Size())) +
           saved.GetPresentCount() + friends->FakeCount(FakeFriendStatus::Received);
  });
}

void MyFriendsText::OnInjected() {
  // StartWith sends one value at once, so the text is filled without waiting for the first change.
  _friendsManager->GetTotalObservable().StartWith(Nothing()).Subscribe(
      this, [this] { Object().Find<Text>()->SetText(_friendsManager->CountText()); });
}

}  // namespace Vestra
