/*
 * Runs the tabs of the social window: friends, mail, search and requests, along with buttons for
 * inviting and sharing. SocialTab::SetOpen gives a tab a fresh owner for its subscriptions, passes
 * it to OnOpen and unties it at the next change, so a closed tab hears nothing. The friends and
 * mail tabs rebuild a list of items and let a scrolling list fill its rows from it by index. The
 * search and request tabs create an element for each player in sections, and these elements keep
 * themselves up to date.
 */
#include "city/social/windows/social_tabs.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/map/subscriptions.h"
#include "city/profile/features/share_link_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/accounts/networks.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_dialogs.h"
#include "city/social/windows/social_window.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/need_resource_element.h"
#include "city/windows/window_manager.h"
#include "core/constants/settings.h"
#include "core/helpers/scene_objects.h"
#include "core/widgets/widget_extensions.h"
#include "merge/presses.h"
#include "platform/device/device.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SocialTab) {
  BASE(Component);
  FIELDS(toggle);
}

DESCRIBE(InactiveFriendsListHeader) {
  BASE(Component);
  FIELDS(wakeUpAllButton);
  OPERATIONS(WakeUpAll);
}

DESCRIBE(FriendsTab) {
  BASE(SocialTab);
  FIELDS(friendsScroll, activeFriendsOnlyToggle, activeFriendsOnlyPanel, friendsCountField);
}

DESCRIBE(MailRow) {
  BASE(Component);
  FIELDS(Avatar, Name, Text, buttonText, layout, giftIcon, buttonLoader, button);
  OPERATIONS(OnAcceptClick);
}

DESCRIBE(MailTab) {
  BASE(SocialTab);
  FIELDS(haveMailPanel, emptyPanel, acceptAllGiftsButton, sendAllRequestsButton, giftsCountField,
         requestsCountField);
  FIELDS(showGiftsToggle, showRequestsToggle, listView);
  OPERATIONS(AcceptAllGifts, SendAllRequests);
}

DESCRIBE(FriendsSection) {
  BASE(Component);
  FIELDS(elementPrefab);
}

DESCRIBE(SearchTab) {
  BASE(SocialTab);
  FIELDS(recommendedFriendsPanel, CommunityPanel, facebookElement, scrollRect);
  OPERATIONS(OpenCommunity, OpenForum);
}

DESCRIBE(RequestTab) {
  BASE(SocialTab);
  FIELDS(incomingFriendRequestsPanel, outgoingFriendRequestsPanel, recommendedFriendsPanel, scrollRect);
  OPERATIONS(OpenSearch);
}

DESCRIBE(InviteFriendsButton) {
  BASE(Component);
  FIELDS(button);
}

DESCRIBE(ShareLinkButton) {
  BASE(Component);
  FIELDS(loader, text);
  OPERATIONS(ShareLink);
}

namespace {

// Serves the button's state and the window it opens, so the button is live exactly when there is
// somebody to wake.
FriendList Sleepers() {
  FriendList sleepers = TheSocial().WithStatus(FriendStatus::Friend);
  std::erase_if(sleepers, [](const Ptr<Friend>& one) { return !one->CanWakeUp(); });
  return sleepers;
}

FriendList LatestOf(FriendList players, int most) {
  // Sorted before the cut, so the most recently active remain: 30 players with a limit of 20 keep
  // the latest 20, while 5 stay 5. The limit must not be negative, as it becomes an unsigned size.
  std::ranges::stable_sort(players, std::greater(), &Friend::LastActivity);
  if (std::ssize(players) > most) players.resize(static_cast<std::size_t>(most));
  return players;
}

// A list that has been shown before stays where it was.
std::optional<ExtListView::State> PlaceOf(const TileList& list) {
  return list.Items().empty() ? std::nullopt : std::optional(list.GetState());
}

}  // namespace

void SocialTab::SetOpen(bool isOpen) {
  // Untied even when the tab is opened twice in a row, so its subscriptions never double.
  if (const auto before = std::exchange(whileOpen_, nullptr)) before->Untie();
  Object().SetActive(isOpen);
  // The owner is stored in the member before OnOpen runs, and lives there until the next call.
  if (isOpen) OnOpen(*(whileOpen_ = New<Subscriptions>()));
}

// --- Friends

void InactiveFriendsListHeader::OnWake() {
  // Closing a window may follow a call to the sleepers, so the button is judged again then, as it
  // is on enabling.
  TheWindows().OnWindowClosed.Add(this, [this] { OnEnable(); });
}
void InactiveFriendsListHeader::OnEnable() { wakeUpAllButton->SetInteractable(!Sleepers().empty()); }
void InactiveFriendsListHeader::WakeUpAll() { WakeUpWindow::Open(Sleepers()); }

void FriendsTab::OnOpen(Counted& whileOpen) {
  // Bound before UpdateState, which reads the toggle.
  BindToPreference(*activeFriendsOnlyToggle, SHOW_ONLY_ACTIVE_FRIENDS, false,
                   {this, &FriendsTab::UpdateState}, whileOpen);
  TheSocial().OnFriendStatusChanged.Add(whileOpen, [self = Ref(*this)] { self->UpdateState(); });
  UpdateState();
}

void FriendsTab::UpdateState() {
  items = Sorted(TheSocial().WithStatus(FriendStatus::Friend));
  // Counts all friends, before sleepers are taken out or the header is put in.
  friendsCountField->SetText(Localization::LocEx("#NEED_FRIENDS_MOBILE", static_cast<int>(items.size())));
  // Relies on Sorted placing the active friends before the sleeping ones: from here to the end
  // everybody is treated as asleep.
  const auto firstSleeper = std::ranges::find(items, false, &Friend::IsActive);
  activeFriendsOnlyPanel->SetActive(firstSleeper != items.end());
  // With five friends, three of them active, the toggle leaves three rows. Without it a null goes
  // in at index 3, making six rows with the header above the sleepers. When nobody sleeps, erasing
  // changes nothing and no header is added.
  if (activeFriendsOnlyToggle->IsOn())
    items.erase(firstSleeper, items.end());
  else if (firstSleeper != items.end())
    items.insert(firstSleeper, nullptr);
  friendsScroll->Show<MixedRow>(
      this, items.size(), [this](MixedRow& row, int index) { Fill(row, index); }, PlaceOf(*friendsScroll));
}

void FriendsTab::Fill(MixedRow& row, int index) {
  const Ptr<Friend> listed = items[index];
  if (!listed)
    row.Show<InactiveFriendsListHeader>();
  else if (listed->IsActive())
    row.Show<ActiveFriendElement>().Reuse(listed);
  else
    row.Show<InactiveFriendElement>().Reuse(listed);
}

Ref<Button> FriendsTab::ScrollToFriend(const Ptr<Friend>& wanted) {
  const auto found = std::ranges::find(items, wanted);
  // A null must be refused by itself, because it would match the entry of the header. A friend
  // hidden by the toggle is not found either.
  if (!wanted || found == items.end()) return {};
  const auto element =
      friendsScroll->Reveal(static_cast<int>(found - items.begin())).FindBelow<ActiveFriendElement>();
  // The row of a sleeping friend shows another kind of element, so there is no button to return
  // for him.
  return element ? element->Object().Find<Button>() : nullptr;
}

// --- Mail

void MailRow::Reuse(IMailMessage& shown) {
  // Kept for the click, which acts on the message shown last.
  message_ = shown;
  ShowSender();
  Text->SetText(shown.Text());
  // The row is recycled, and the awards of the previous message would otherwise pile up beside the
  // new ones.
  for (const auto& old : layout->Children()) old->Destroy();
  for (const Ptr<Resource>& award : shown.Resources())
    NeedResourceElement::Create(*award, *layout, ResourceElementType::mail);

  const auto* gift = dynamic_cast<const IGiftMessage*>(&shown);
  // Only a gift can be waiting: once it has left CanReceive, the loader replaces the caption and
  // the button is locked against a second click.
  const bool isWaiting = gift && gift->State.Get() != GiftMessageState::CanReceive;
  // A message that is no gift reads as joining when it brings no resources, and as sending when it
  // does.
  buttonText->SetText(Localization::Loc(gift                        ? "#FRIENDS_TAKE"
                                        : shown.Resources().empty() ? "#FRIENDS_JOIN"
                                                                    : "#FRIENDS_SEND"));
  buttonText->Object().SetActive(!isWaiting);
  buttonLoader->SetActive(isWaiting);
  button->SetInteractable(!isWaiting);
}

void MailRow::ShowSender() {
  // There are three cases: a known sender shows his avatar and name, an id that finds nobody is
  // called anonymous, and a message without an id is from the game itself. The last two show the
  // gift icon.
  const Ptr<Friend> sender = message_->PlayerId ? TheSocial().GetFriendById(*message_->PlayerId) : nullptr;
  Avatar->Object().SetActive(sender != nullptr);
  giftIcon->SetActive(!sender);
  if (sender) Avatar->SetAvatar(sender->Avatar);
  Name->SetText(sender ? sender->Name()
                       : Localization::Loc(message_->PlayerId ? "#ANONYMOUS_LAST_NAME" : "#FRIENDS_FROM_US"));
}

// The letter goes at once, and what it brings is seen only in the friend's town.
static void ThankForAnswer() { Vestra::ShowToast("Friends_Answered"); }

void MailRow::OnAcceptClick() {
  // A gift is received without a toast; only an answered request is followed by one.
  if (auto* gift = dynamic_cast<IGiftMessage*>(message_.Get())) return gift->Receive();
  if (auto* request = dynamic_cast<IRequestMessage*>(message_.Get())) {
    request->Accept();
    ThankForAnswer();
  }
}

void MailTab::OnOpen(Counted& whileOpen) {
  const Vestra::Callback<> update{this, &MailTab::UpdateItems};
  // Both toggles get their stored state before the first UpdateItems, which decides by them what
  // is listed.
  BindToPreference(*showGiftsToggle, GIFTS_SHOWN, true, update, whileOpen);
  BindToPreference(*showRequestsToggle, REQUESTS_SHOWN, true, update, whileOpen);
  OnMailChanged(whileOpen, update);
  UpdateItems();
}

void MailTab::UpdateItems() {
  items.clear();
  // Handles one sort of mail: the button, toggle and count depend on whether there are messages,
  // and only the listing depends on the toggle. So the count stays true while its messages are
  // hidden.
  const auto list = [&](const auto& messages, Toggle& shown, SceneObject& allButton, platform::Text& count,
                        std::string_view some, std::string_view none) {
    allButton.SetActive(!messages.empty());
    shown.Object().SetActive(!messages.empty());
    count.SetText(messages.empty() ? Localization::Loc(none)
                                   : Localization::LocEx(some, static_cast<int>(messages.size())));
    if (shown.IsOn()) items.insert(items.end(), messages.begin(), messages.end());
    return !messages.empty();
  };
  const ProfileController& player = TheProfile();
  const bool hasGifts = list(player.GiftMessagesManager->Messages(), *showGiftsToggle, *acceptAllGiftsButton,
                             *giftsCountField, "#NEWS_GIFTS", "#NO_GIFTS");
  const bool hasRequests = list(player.RequestMessagesManager->Messages(), *showRequestsToggle,
                                *sendAllRequestsButton, *requestsCountField, "#NEWS_COUNT", "#NO_REQUESTS");
  std::ranges::stable_sort(items, [](const Ptr<IMailMessage>& a, const Ptr<IMailMessage>& b) {
    // The dates are swapped between the pairs, so types go upwards but dates downwards. With equal
    // types and dates 5 for a and 3 for b, the pairs compare 3 < 5, and a, the newer, goes first.
    return std::pair(a->MessageType, b->ReceiveDate) < std::pair(b->MessageType, a->ReceiveDate);
  });
  // Judged by the mail there is, not by what is listed: with both toggles off the panel stays, so
  // they can be turned on again.
  haveMailPanel->SetActive(hasGifts || hasRequests);
  emptyPanel->SetActive(!hasGifts && !hasRequests);
  listView->Show<MailRow>(
      this, items.size(), [this](MailRow& row, int index) { row.Reuse(*items[index]); }, PlaceOf(*listView));
}

void MailTab::AcceptAllGifts() {
  // Takes the gifts from the manager and not from the list, so those hidden by the toggle are
  // received too.
  for (const auto& gift : TheProfile().GiftMessagesManager->Messages()) gift->Receive();
}

void MailTab::SendAllRequests() {
  for (const auto& request : TheProfile().RequestMessagesManager->Messages()) request->Accept();
  // One toast for the whole lot.
  ThankForAnswer();
}

// --- New friends

void FriendsSection::Show(const FriendList& players) {
  // Rebuilds the section from nothing. The exchange empties Elements first, so it never holds the
  // old elements beside the new.
  for (const Ref<BaseFriendElement>& old : std::exchange(Elements, {})) old->Object().Destroy();
  // A section without players hides itself, as it does when Remove takes out the last one.
  Object().SetActive(!players.empty());
  for (const Ptr<Friend>& player : players)
    Elements.emplace_back(Instantiate(*elementPrefab, &Object()).Find<BaseFriendElement>())->Reuse(player);
}

void FriendsSection::Remove(const Friend& player) {
  std::erase_if(Elements, [&](const Ref<BaseFriendElement>& element) {
    // Compares the identity of the object and not the id, so the caller must pass the same Friend
    // that the element shows.
    if (element->Friend.Get() != &player) return false;
    element->Object().Destroy();
    return true;
  });
  Object().SetActive(!Elements.empty());
}

void SearchTab::OnOpen(Counted& whileOpen) {
  // Drawn once on opening. Somebody asked from here keeps his row, which shows the new status
  // itself.
  recommendedFriendsPanel->Show(TheSocial().RecommendedFriends());
  CommunityPanel->SetActive(!Localization::IsChinaDevice);
  TheSocial().AddOnLoggedIn(whileOpen, [element = facebookElement] {
    element->SetActive(!Localization::IsChinaDevice && !TheSocial().IsLoggedIn(Socials::Facebook));
  });
}

Ref<Button> SearchTab::RevealFirstRecommendedFriend() {
  if (recommendedFriendsPanel->Elements.empty()) return {};
  // The cast is unchecked, so the element prefab of this section must carry a
  // RecommendedFriendElement or a class derived from it.
  auto& first = static_cast<RecommendedFriendElement&>(*recommendedFriendsPanel->Elements.front());
  Vestra::ScrollRectExt::ImmediateScrollTo(*scrollRect, RectTransform::Of(first.Object()));
  return first.MakeFriendsButton;
}

void SearchTab::OpenCommunity() { FacebookSocial::OpenCommunity(); }
void SearchTab::OpenForum() { TheDevice().OpenAddress(Vestra::Settings::Get().FORUM_URL); }

void RequestTab::OnOpen(Counted& whileOpen) {
  incomingFriendRequestsPanel->Show(
      LatestOf(TheSocial().IncomingRequests(), TheSocial().IncomingRequestShowCount));
  outgoingFriendRequestsPanel->Show(
      LatestOf(TheSocial().OutgoingRequests(), TheSocial().OutgoingRequestShowCount));
  // Read after the incoming section has been filled. Only incoming requests suppress the
  // recommendations; outgoing ones do not count.
  const bool hasRequests = !incomingFriendRequestsPanel->Elements.empty();
  recommendedFriendsPanel->Show(hasRequests ? FriendList() : TheSocial().RecommendedFriends());
  TheSocial().OnFriendStatusChanged.Add(
      whileOpen, [self = Ref(*this)](Friend& other, FriendStatus from, FriendStatus to) {
        self->OnFriendStatusChanged(other, from, to);
      });
}

// One who has become a friend stays, and his row says so.
void RequestTab::OnFriendStatusChanged(Friend& other, FriendStatus, FriendStatus newStatus) {
  // A new request rebuilds the section, so that order and limit hold again: with a limit of 20,
  // the 21st request pushes out the one whose player was active longest ago.
  if (newStatus == FriendStatus::RequestedTo)
    outgoingFriendRequestsPanel->Show(
        LatestOf(TheSocial().OutgoingRequests(), TheSocial().OutgoingRequestShowCount));
  if (newStatus == FriendStatus::OutgoingRequestCancelled || newStatus == FriendStatus::Removed)
    outgoingFriendRequestsPanel->Remove(other);
  // Only the player's own refusal takes an incoming row away. If the other side withdraws, the row
  // stays and shows its error text.
  if (newStatus == FriendStatus::DeclinedTo) incomingFriendRequestsPanel->Remove(other);
}

void RequestTab::OpenSearch() { TheWindows().OpenWindowOnTop(SearchFriendWindow::PREFAB_PATH); }

void RequestTab::ScrollToElement(SceneObject& element) {
  Vestra::ScrollRectExt::ImmediateScrollTo(*scrollRect, RectTransform::Of(element));
}

// --- Invitations

void InviteFriendsButton::OnWake() {
  button->OnClick.Add(this, &InviteFriendsButton::InviteFriends);
  TheSocial().OnLoggedOut.Add(this, [this](Socials network) {
    // The button exists only for a Facebook login; logging out of another network leaves it alone.
    if (network == Socials::Facebook) Object().Destroy();
  });
}

void InviteFriendsButton::OnEnable() {
  if (!TheSocial().IsLoggedIn(Socials::Facebook)) Object().Destroy();
}

// Uses the network without a null test, relying on OnEnable and the logout listener to have
// removed the button when there is no login.
void InviteFriendsButton::InviteFriends() { TheSocial().GetFacebookSocial()->InviteFriends(); }

void ShareLinkButton::ShareLink() {
  TheProfile().ShareLinkController->ShareLink();
  // Started after ShareLink, since Wait ends as soon as Sharing is found to be off.
  Wait().WhileActive(this);
}

Task<> ShareLinkButton::Wait() {
  ShowWaiting(true);
  // The controller's flag is watched instead of a result, so the button is released whichever way
  // the sharing ends.
  co_await Until([] { return !TheProfile().ShareLinkController->Sharing; });
  ShowWaiting(false);
}

void ShareLinkButton::ShowWaiting(bool isWaiting) {
  text->SetActive(!isWaiting);
  loader->SetActive(isWaiting);
  // The button sits on the same object as this component and is locked while the loader shows, so
  // sharing can't be started twice from it.
  Object().Find<Button>()->SetInteractable(!isWaiting);
}

}  // namespace Ostrel
