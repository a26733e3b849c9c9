/*
 * Fills rows and panels that each stand for one other player, and turns clicks on them into
 * requests or dialogs. Reuse binds a friend to a row, fills the common fields, subscribes to his
 * events and calls the virtual UpdateView, where a kind of row adds its own look. Click handlers
 * don't touch the view: they change the friend, and his events bring the row up to date.
 * RecommendedFriendPanel stands apart from that base, so its owner must call Init first and then
 * UpdateView whenever the look should change.
 */
#include "city/social/windows/friend_elements.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/settings_tables.h"
#include "city/feature_windows/message_window.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/map/subscriptions.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_dialogs.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "platform/files/key_value_file.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;
using NetworkRequests::FriendRequestAnswer;

DESCRIBE(MixedRow) { BASE(Component); }

DESCRIBE(BaseFriendElement) {
  BASE(Component);
  FIELDS(NameField, LevelField, Avatar);
  OPERATIONS(Visit);
}

DESCRIBE(FriendElement) {
  BASE(BaseFriendElement);
  FIELDS(RemoveButton, FbIcon);
  OPERATIONS(Remove);
}

DESCRIBE(ActiveFriendElement) {
  BASE(FriendElement);
  FIELDS(lastVisitTimeField, recentActiveBackground, energyIcon);
}

DESCRIBE(InactiveFriendElement) {
  BASE(FriendElement);
  FIELDS(CallButton, GiftsSentText);
  OPERATIONS(Call);
}

DESCRIBE(RecommendedFriendElement) {
  BASE(BaseFriendElement);
  FIELDS(MakeFriendsButton, requestSentText, makeFriendsButtonLoader, makeFriendsButtonText);
  OPERATIONS(MakeFriends);
}

DESCRIBE(SearchedFriendElement) { BASE(RecommendedFriendElement); }

DESCRIBE(IncomingFriendRequestElement) {
  BASE(BaseFriendElement);
  FIELDS(AcceptButton, DeclineButton, AcceptedBg, AcceptButtonText, Loader, ButtonsPanel, ErrorText);
  OPERATIONS(Accept, Decline);
}

DESCRIBE(OutgoingFriendRequestElement) {
  BASE(BaseFriendElement);
  FIELDS(CancelButton, AcceptedBg);
  OPERATIONS(Cancel);
}

DESCRIBE(FriendElementToggle) {
  BASE(BaseFriendElement);
  FIELDS(toggle, ZzzIcon);
}

DESCRIBE(RecommendedFriendPanel) {
  BASE(Component);
  FIELDS(UpField, DownField, AcceptButton, DeclineButton, AcceptButtonText, Loader);
  OPERATIONS(Accept, Decline);
}

DESCRIBE(NextFriendElement) {
  BASE(BaseFriendElement);
  FIELDS(cityLabel);
}

namespace {

// Without a key it is hidden.
void ShowAbout(Text& field, std::string_view key, const Friend& other) {
  field.Object().SetActive(!key.empty());
  if (!key.empty()) field.SetText(Localization::LocEx(key, JsonObject{{"name", other.Name()}}));
}

// Counts full spans of 24 hours, not calendar days: 23 hours ago is today even across midnight, 47
// hours gives 1 and so yesterday, 49 hours gives 2 and the counted text. A time slightly in the
// future comes out as 0 and reads as today.
std::string DayOfHelp(DateTime helped) {
  const int days = static_cast<int>((DateTime::Now() - helped).TotalDays());
  if (days >= 2) return Localization::LocEx("#HELP_DAYS_AGO", days);
  return Localization::Loc(days == 1 ? "#HELP_YESTERDAY" : "#HELP_TODAY");
}

}  // namespace

// Works on its own copy, so the caller's list keeps its order. SortFunc gives a negative number
// when the first goes before the second, and equals stay as they came. Entries are dereferenced,
// so a null that stands for a header row may be put in only after sorting.
FriendList Sorted(FriendList friends) {
  std::ranges::stable_sort(
      friends, [](const Ptr<Friend>& a, const Ptr<Friend>& b) { return Friend::SortFunc(*a, *b) < 0; });
  return friends;
}

Task<FriendRequestAnswer> MakeFriendsWith(Ptr<Friend> other, bool bySearch) {
  // Read before the wait, because his status may have changed when the answer arrives, and the
  // check below must know which of the two requests was made.
  const bool hasAsked = other->Status() == FriendStatus::RequestedFrom;
  const FriendRequestAnswer answer =
      co_await *(hasAsked ? other->AcceptFriendRequest() : other->SendFriendRequest(bySearch, bySearch));
  if (answer.reason == FriendRequestAnswer::Reason::LimitReached) {
    MessageWindow::MakeOkMessage(
        Localization::LocEx("#MOBILE_FRIEND_LIMIT_NOTE", TheDataBase().FriendLimitsDb->MaxFriendsCount()));
  } else if (!hasAsked && answer.state == FriendRequestAnswer::State::Declined) {
    // Reached only for a request the player sent himself. Declined after accepting somebody else's
    // request passes without a report, and the limit is dealt with first.
    Vestra::Report::Error("unexpected Declined Reason ");
  }
  co_return answer;
}

void BindToPreference(Toggle& toggle, std::string_view key, bool initially, Vestra::Callback<> changed,
                      Counted& owner) {
  // Set silently and before the listener is added, so restoring the stored state neither writes it
  // back nor runs the callback. Callers therefore refresh their view themselves after binding.
  toggle.SetOnSilently(Preferences().GetInt(key, initially) == 1);
  // The lambda keeps the key as a view, so its characters must live as long as the subscription; a
  // constant does. The value is stored and flushed before the callback runs.
  toggle.OnValueChanged.Add(owner, [key, changed](bool isOn) {
    Preferences().Set(key, isOn ? 1 : 0);
    Preferences().Flush();
    changed();
  });
}

void MixedRow::ShowOnly(const SceneObject& shown) {
  // Children are compared by address, so the view of a kind must sit on a direct child of the row.
  // If it sat deeper, no child would match and the whole row would go dark. Show looks among
  // inactive objects too, because the kinds not shown last time are switched off.
  for (const auto& child : Object().Children()) child->SetActive(&*child == &shown);
}

// --- BaseFriendElement

void BaseFriendElement::Reuse(Ptr<Ostrel::Friend> shown) {
  // Must come first: the lines below and the UpdateView of derived rows read this member.
  Friend = std::move(shown);
  Avatar->SetAvatar(Friend->Avatar);
  // A player without a name goes by the name of his city.
  NameField->SetText(Friend->Name().empty() ? Friend->CityName : Friend->Name());
  // The level is optional in a row's layout, unlike the name and the avatar.
  if (LevelField) LevelField->SetText(Localization::LocNumber(Friend->Level));

  // List rows are recycled. Without untying, a row that went from one player to another would
  // still be redrawn by the events of the first.
  if (following_) following_->Untie();
  following_ = New<Subscriptions>();
  // The friend can outlive the row, so the callback holds a Ref and tests it before use.
  const auto update = [self = Ref(*this)] {
    if (self) self->UpdateView();
  };
  Friend->OnStatusChanged.Add(following_, update);
  Friend->OnCalled.Add(following_, update);
  // The events tell only of later changes, so the present state is drawn here once.
  UpdateView();
}

void BaseFriendElement::Visit() { FriendProfileController::Instance->LoadFriendCity(Friend); }

// --- Friends

void FriendElement::UpdateView() {
  // Derived rows override this method and call it first, so a new kind of friend row must do the
  // same to keep these two parts right.
  RemoveButton->SetActive(Friend->CanRemove());
  // Bots carry the Facebook icon as well as friends who came from there; on Chinese devices nobody
  // does.
  FbIcon->SetActive(!Localization::IsChinaDevice &&
                    (Friend->Social == Socials::Facebook || Friend->Type == FriendType::Bot));
}

void FriendElement::Remove() { FriendDialog::OpenRemoveFriendDialog(*Friend); }

void ActiveFriendElement::UpdateView() {
  FriendElement::UpdateView();
  energyIcon->SetActive(Friend->CanBeHelped());
  const bool recent = Friend->IsRecentActive();
  recentActiveBackground->SetActive(recent);
  // LastIncomingHelp is dereferenced only for a recent friend, so IsRecentActive may hold only
  // where that time is set. Helped 49 hours ago, he gets the visited text with "2 days"; otherwise
  // the line shows his city.
  lastVisitTimeField->SetText(
      recent
          ? Localization::LocEx("[visited] [day]", JsonObject{{"visited", "#MOBILE_FRIEND_VISITED_YOUR_CITY"},
                                                              {"day", DayOfHelp(*Friend->LastIncomingHelp)}})
          : Friend->CityName);
}

void InactiveFriendElement::UpdateView() {
  FriendElement::UpdateView();
  // The button and the note exclude each other. After a call, OnCalled brings the row here again,
  // which swaps them once CanWakeUp no longer holds.
  CallButton->SetActive(Friend->CanWakeUp());
  GiftsSentText->SetActive(!Friend->CanWakeUp());
}

void InactiveFriendElement::Call() { WakeUpWindow::Open({Friend}); }

// --- Those who could be

void RecommendedFriendElement::UpdateView() {
  // A status that is not listed, such as Recommended, has no note, and the city name takes its
  // place.
  static const std::map<FriendStatus, std::string_view> notes{
      {FriendStatus::Friend, "#MOBILE_FRIEND_ALREADY"},
      {FriendStatus::RequestedTo, "#MOBILE_REQUEST_SUBMITTED"},
      {FriendStatus::RequestedFrom, "#FRIENDS_HAS_ASKED"},
      {FriendStatus::DeclinedFrom, "#MOBILE_REQUEST_DECLINE"},
      {FriendStatus::Removed, "#MOBILE_FRIEND_REQUEST_LOST"}};
  const FriendStatus status = Friend->Status();
  requestSentText->SetText(notes.contains(status) ? Localization::Loc(notes.at(status)) : Friend->CityName);
  // In these states there is nothing left to ask, so the button goes away. RequestedFrom is not
  // among them: the button stays, and MakeFriendsWith then accepts his request instead of sending
  // one.
  const bool isSettled = status == FriendStatus::Friend || status == FriendStatus::RequestedTo ||
                         status == FriendStatus::Removed;
  // After he has declined, an ordinary row shows the note without a button, while a searched one
  // keeps the button for another try.
  MakeFriendsButton->Object().SetActive(!isSettled &&
                                        (WasSearched() || status != FriendStatus::DeclinedFrom));
  // While an answer is awaited the button stays in place but takes no click, so no second request
  // goes out, and the loader stands where its text was.
  MakeFriendsButton->SetInteractable(!Friend->IsPending());
  makeFriendsButtonLoader->SetActive(Friend->IsPending());
  makeFriendsButtonText->SetActive(!Friend->IsPending());
}

void RecommendedFriendElement::MakeFriends() { Ask().OwnedBy(this); }

// The friend is copied into the coroutine's parameter, so a row reused for somebody else in the
// meantime does not change who is asked. The answer is dropped because the status event redraws
// the row.
Task<> RecommendedFriendElement::Ask() { co_await MakeFriendsWith(Friend, WasSearched()); }

void IncomingFriendRequestElement::UpdateView() {
  const bool isAccepted = Friend->Status() == FriendStatus::Friend;
  // Pending counts as open, since accepting moves the status on from RequestedFrom. Without it the
  // buttons would vanish and the error text would flash up while the answer is on its way.
  const bool isOpen = Friend->Status() == FriendStatus::RequestedFrom || Friend->IsPending();
  AcceptedBg->SetActive(isAccepted);
  ButtonsPanel->SetActive(isOpen);
  // What remains is a request that is neither open nor accepted, for example one that was
  // declined.
  ErrorText->SetActive(!isOpen && !isAccepted);
  AcceptButton->SetInteractable(!Friend->IsPending());
  DeclineButton->SetInteractable(!Friend->IsPending());
  Loader->SetActive(Friend->IsPending());
  AcceptButtonText->SetActive(!Friend->IsPending());
}

Task<> IncomingFriendRequestElement::Accept() { co_await MakeFriendsWith(Friend); }

// Nothing is sent here: the request is declined only when the dialog runs its callback.
void IncomingFriendRequestElement::Decline() {
  FriendDialog::Open({Friend,
                      "#MOBILE_CANCEL_INCOMING_REQUEST_HEADER",
                      "#MOBILE_CANCEL_INCOMING_REQUEST_DESC",
                      {Friend, &Friend::DeclineFriendRequest}});
}

void OutgoingFriendRequestElement::UpdateView() {
  // For a status other than these two, both parts are hidden.
  CancelButton->SetActive(Friend->Status() == FriendStatus::RequestedTo);
  AcceptedBg->SetActive(Friend->Status() == FriendStatus::Friend);
}

// His answer may come while the player thinks it over.
void OutgoingFriendRequestElement::Cancel() {
  FriendDialog::Open({Friend,
                      "#MOBILE_CANCEL_YOUR_REQUEST_HEADER",
                      "#MOBILE_CANCEL_YOUR_REQUEST_DESC",
                      {Friend, [asked = Ref(*Friend)] {
                         // The friend is captured and not the row, which may show another player
                         // by then. The test is made at the click: if he has accepted meanwhile,
                         // nothing is cancelled.
                         if (asked->Status() == FriendStatus::RequestedTo) asked->CancelFriendRequest();
                       }}});
}

// --- On the HUD

void RecommendedFriendPanel::UpdateView() {
  using enum FriendStatus;
  constexpr std::string_view invite = "#MOBILE_GET_FRIEND_RIGHT_NOW", asks = "#MOBILE_WANT_TO_BE_YOUR_FRIEND",
                             declined = "#MOBILE_REQUEST_DECLINE", lost = "#MOBILE_FRIEND_REQUEST_LOST";
  // How the panel looks for one status: a text key for each line, where an empty key hides the
  // line, and how many buttons there are.
  struct Look {
    std::string_view up, down = {};
    int buttons = 0;
  };
  static const std::map<FriendStatus, Look> looks{{Recommended, {invite, {}, 1}},
                                                  {Other, {invite, {}, 1}},
                                                  {SendRequestPending, {invite, {}, 1}},
                                                  {RequestedTo, {invite, "#MOBILE_REQUEST_SUBMITTED"}},
                                                  {DeclinedFrom, {invite, declined}},
                                                  {OutgoingRequestCancelled, {invite, declined}},
                                                  {RequestedFrom, {asks, {}, 2}},
                                                  {AcceptPending, {asks, {}, 2}},
                                                  {DeclinedTo, {asks, declined}},
                                                  {IncomingRequestCancelled, {asks, lost}},
                                                  {Removed, {lost}},
                                                  {FriendStatus::Friend, {}}};
  // at throws for a missing key, so a new FriendStatus needs an entry in the table. RequestedTo,
  // for example, gives the invitation above, the submitted note below and no buttons; Friend hides
  // everything.
  const Look& look = looks.at(friend_->Status());
  ShowAbout(*UpField, look.up, *friend_);
  ShowAbout(*DownField, look.down, *friend_);
  // The count adds up: 1 shows only the accept button, 2 shows decline beside it.
  AcceptButton->Object().SetActive(look.buttons >= 1);
  DeclineButton->Object().SetActive(look.buttons >= 2);
  AcceptButton->SetInteractable(!friend_->IsPending());
  DeclineButton->SetInteractable(!friend_->IsPending());
  AcceptButtonText->SetActive(!friend_->IsPending());
  Loader->SetActive(friend_->IsPending());
}

// Serves both meanings of the button, since MakeFriendsWith chooses between accepting and asking
// by his status.
Task<> RecommendedFriendPanel::Accept() { co_await MakeFriendsWith(friend_); }

void NextFriendElement::Init(Ptr<Ostrel::Friend> next, bool showAnimation) {
  // Has to precede the city label, which reads the Friend member set by it; the parameter is moved
  // from here.
  Reuse(std::move(next));
  cityLabel->SetText(Friend->CityName);
  Animator& animator = *Object().Find<Animator>();
  if (!animator.IsActive()) return;  // a window hides it: it comes in when that has closed
  // Advancing by 0 leaves the animation at its start, to play from there. Advancing by the full
  // length of the state jumps to its end, so the element stands in its final place at once.
  animator.Advance(showAnimation ? 0 : animator.LengthOf(animator.State()));
}

}  // namespace Ostrel
