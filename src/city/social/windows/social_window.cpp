/*
 * Runs the friends' window with its four pages, and the smaller window that looks up a player by
 * number. The first locks its controls while the social data loads; OnLoaded then unlocks them,
 * picks a page and connects the toggles and badges, so page switching works from that point on. A
 * tutorial takes the same route: Guide waits for the loader to go, turns the page's toggle and
 * points at a button there. The lookup window swaps its search, loading and result panels around
 * one request. Both close when a friend's profile begins to load.
 */
#include "city/social/windows/social_window.h"

#include <algorithm>
#include <charconv>

#include "city/config/languages/localization.h"
#include "city/economy/client_vars.h"
#include "city/hud/audio/audio_components.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/social/windows/friend_dialogs.h"
#include "city/social/windows/social_tabs.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/input/input.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SocialWindow) {
  BASE(BaseWindow);
  FIELDS(friendsTabPanel, searchTabPanel, mailTabPanel, requestTabPanel, requestTabCountField,
         mailTabCountField, closeBtn, loaderPanel);
  OPERATIONS(OpenSearchTab, OpenRequestTab);
}

DESCRIBE(SearchPanel) {
  BASE(Component);
  FIELDS(inputField, openButton, closeButton);
  OPERATIONS(OnOpened, OnClosed);
}

DESCRIBE(SearchFriendWindow) {
  BASE(BaseWindow);
  FIELDS(searchPanel, resultPanel, loadingPanel, searchButton, closeButton, inputField, emptyInfo,
         searchedFriendsLayout);
  OPERATIONS(OnSearchClick);
}

namespace {

// The page to which a tutorial points.
std::optional<SocialWindowTab> PageOf(TutorialStepInfo target) {
  using enum TutorialStepInfo;
  // An empty result means that the target has no page here: ChooseTab then goes on to its other
  // rules, and Guide ends the tutorial.
  if (target == helpFriendWithEnergy || target == botCity) return SocialWindowTab::Friends;
  return target == showFirstRecommendedFriend ? std::optional(SocialWindowTab::Search) : std::nullopt;
}

// A null pointer gives false, as dynamic_cast passes null through, so having no window in front
// counts as not standing on this one.
bool StandsOnFriends(const Ref<BaseWindow>& window) {
  return dynamic_cast<FriendDialog*>(window.Get()) || dynamic_cast<SearchFriendWindow*>(window.Get());
}

}  // namespace

// If the window is already queued or open, the tab asked for is dropped and the page does not
// change.
void SocialWindow::AddToQueue(Tab tab) {
  if (!TheWindows().IsWindowInQueueOrOpen(PREFAB_PATH)) TheWindows().AddWindowToQueue(PREFAB_PATH, tab);
}

// PanelOf uses the enum value less one as an index into this list, so the order must stay Friends,
// Search, Mail, Request, and a new kind needs its place in both.
std::vector<Ref<SocialTab>> SocialWindow::Tabs() const {
  return {friendsTabPanel, searchTabPanel, mailTabPanel, requestTabPanel};
}

void SocialWindow::Init(const Tab& tab) {
  for (const Ref<SocialTab>& page : Tabs()) page->SetOpen(false);
  SetLoading(true);
  UpdateBadges();
  // The back key closes all windows that let it: this one stays behind what stands on it.
  TheWindows().OnActiveWindowChanged.Add(this, [this](const Ref<BaseWindow>& front) {
    if (StandsOnFriends(front)) CloseOnClickFree = false;
  });
  TheWindows().OnWindowClosed.Add(this, [this](BaseWindow& closed) {
    // The window now in front is asked again, because one friend dialog may close and uncover
    // another; the block is lifted when none is left in front.
    if (StandsOnFriends(closed)) CloseOnClickFree = !StandsOnFriends(TheWindows().CurrentWindow());
  });
  // The social controller owns this task, not the window. The tab is copied into the callback
  // because the argument is a reference that may be gone by the time the data arrives.
  TheSocial().UpdateDataByCb({this, [this, tab] { OnLoaded(tab); }}).OwnedBy(TheSocial());
}

// The loader is also the signal that Guide waits on, so it has to change together with the
// toggles.
void SocialWindow::SetLoading(bool isLoading) {
  for (const Ref<SocialTab>& page : Tabs()) page->toggle->SetInteractable(!isLoading);
  closeBtn->SetInteractable(!isLoading);
  CloseOnClickFree = !isLoading;
  loaderPanel->SetActive(isLoading);
}

void SocialWindow::OnLoaded(Tab tab) {
  SetLoading(false);
  const ProfileController& player = TheProfile();
  if (!player.ClientVars->GetBool(FIRST_OPEN)) {
    player.ClientVars->SaveVar(FIRST_OPEN, true);
    player.EventManager->SocialWindowFirstOpen();
  }
  UpdateBadges();
  // The first page is opened by hand because the toggles have no listeners yet. Connecting them
  // before this would also play the switching sound when the window opens.
  if (const Ref<SocialTab> first = PanelOf(ChooseTab(tab))) {
    first->toggle->SetOn(true);
    first->SetOpen(true);
  }
  for (const Ref<SocialTab>& page : Tabs()) {
    page->toggle->OnValueChanged.Add(page, [page](bool opened) {
      page->SetOpen(opened);
      if (opened) PlayCitySound(AudioClipType::QuestListSwitchQuest);
    });
  }
  TheSocial().OnIncomingRequestsChanged.Add(this, &SocialWindow::UpdateBadges);
  OnMailChanged(*this, {this, &SocialWindow::UpdateBadges});
  FriendProfileController::Instance->OnLoadingStarted.Add(this, [this] { Close(); });
}

// Search has the value 2, so its place is 1, the second panel. Default is 0, and less one it wraps
// to the largest size_t, fails the range check and ends in the error report; ChooseTab must have
// replaced it before.
Ref<SocialTab> SocialWindow::PanelOf(Tab tab) const {
  const std::size_t place = static_cast<std::size_t>(tab) - 1;
  if (place < Tabs().size()) return Tabs()[place];
  Vestra::Report::Error("tab init not implemented " + ToText(tab));
  return {};
}

// The first rule that fits wins: the running tutorial's page, the tab asked for, waiting requests,
// waiting mail, then friends. With Default, no tutorial, two requests and five messages, the
// answer is Request.
SocialWindow::Tab SocialWindow::ChooseTab(Tab asked) const {
  const auto* guide = dynamic_cast<const WindowedTutorialStep*>(TheTutorials().CurrentStep().Get());
  if (const auto guided = guide ? PageOf(guide->Alternative) : std::nullopt) return *guided;
  if (asked != Tab::Default) return asked;
  if (!TheSocial().IncomingRequests().empty()) return Tab::Request;
  return WaitingMailCount() > 0 ? Tab::Mail : Tab::Friends;
}

void SocialWindow::UpdateBadges() {
  const auto show = [](Text& badge, int count) {
    badge.Object().SetActive(count > 0);
    badge.SetText(std::to_string(count));
  };
  show(*requestTabCountField, static_cast<int>(TheSocial().IncomingRequests().size()));
  show(*mailTabCountField, WaitingMailCount());
}

// This turns the toggle and leaves it to the listener from OnLoaded to open the page, so the
// toggle and the page stay in step.
void SocialWindow::OpenSearchTab() { searchTabPanel->toggle->SetOn(true); }
void SocialWindow::OpenRequestTab() { requestTabPanel->toggle->SetOn(true); }

void SocialWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo stepInfo) {
  Guide(step, stepInfo).OwnedBy(step);
}

Task<> SocialWindow::Guide(Ref<WindowedTutorialStep> step, TutorialStepInfo stepInfo) {
  const std::optional<Tab> page = PageOf(stepInfo);
  if (!page) co_return step->EndCurrentTutorial();
  // The loader is captured by itself, so the wait also ends if it no longer exists.
  co_await Until([loader = loaderPanel] { return !loader || !loader->IsSwitchedOn(); });
  PanelOf(*page)->toggle->SetOn(true);
  co_await NextFrame();  // for its layout

  const bool isAboutStranger = page == Tab::Search;
  const Ref<Button> target = isAboutStranger
                                 ? searchTabPanel->RevealFirstRecommendedFriend()
                                 : friendsTabPanel->ScrollToFriend(stepInfo == TutorialStepInfo::botCity
                                                                       ? TheSocial().Bot()
                                                                       : TheSocial().GetHelpableFriend());
  // With nobody to point at, the tutorial ends here instead of waiting for a tap that cannot come.
  if (!target) co_return step->EndCurrentTutorial();
  step->UnlockChildren({target->Object()});
  step->CreateHole().SetTo(*target,
                           {.canPass = step->CanPass, .sizeScale = 1, .shakeEnabled = isAboutStranger});
  // A visit begins before the button's other listeners hear of the tap.
  target->OnClick.Add(step, &TutorialStep::Finish);
  FriendProfileController::Instance->OnLoadingStarted.Add(step, &TutorialStep::Finish);
}

// --- SearchPanel

void SearchPanel::OnWake() {
  openButton->OnClick.Add(this, &SearchPanel::Open);
  closeButton->OnClick.Add(this, &SearchPanel::Close);
  inputAudioField = New<AudioInputField>(*inputField);
}

// The slide is a cycle of four calls: Open, OnOpened, Close, OnClosed. Each button is locked as
// its movement starts, and the opposite one is unlocked when the movement has ended, so a tap in
// mid-slide cannot turn it round.
void SearchPanel::Open() {
  Object().Find<Animator>()->SetFlag("opened", true);
  openButton->SetInteractable(false);
}

void SearchPanel::OnOpened() {
  inputField->SetInteractable(true);
  closeButton->SetInteractable(true);
  inputField->Focus();
}

void SearchPanel::Close() {
  Object().Find<Animator>()->SetFlag("opened", false);
  closeButton->SetInteractable(false);
  inputField->SetInteractable(false);
  inputField->SetText("");
}

void SearchPanel::OnClosed() { openButton->SetInteractable(true); }

// --- SearchFriendWindow

void SearchFriendWindow::Init() {
  resultPanel->SetActive(false);
  SetupLoading(false);
  // An empty text locks the search button from the start, before anything is typed.
  OnInputEndEdit("");
  inputField->OnValueChanged.Add(this, &SearchFriendWindow::OnInputEndEdit);
  inputField->OnEndEdit.Add(this, [this] {
    // Editing may also end without a confirmation, so the keystrokes are checked for one. An empty
    // or zero number keeps the button locked and stops the search here too.
    const auto isConfirmation = [](const Keystroke& stroke) { return stroke.key == EditKey::Confirm; };
    if (std::ranges::any_of(Input::Keystrokes(), isConfirmation) && searchButton->IsInteractable())
      searchButton->Click();
  });
  FriendProfileController::Instance->OnLoadingStarted.Add(this, [this] { Close(); });
}

// from_chars leaves the number untouched when there are no digits or they overflow an int, so zero
// covers both. "0042" gives 42, while "000" gives nothing.
std::optional<int> SearchFriendWindow::TypedId() const {
  const std::string& digits = inputField->GetText();
  int id = 0;  // also for one that is too large
  std::from_chars(digits.data(), digits.data() + digits.size(), id);
  return id != 0 ? std::optional(id) : std::nullopt;
}

// Typing "12a-3" leaves "123". As the minus sign goes too, the number cannot be negative. Text
// that is already clean comes through unchanged.
void SearchFriendWindow::OnInputEndEdit(std::string typed) {
  std::erase_if(typed, [](char sign) { return sign < '0' || sign > '9'; });
  inputField->SetText(typed);
  searchButton->SetInteractable(TypedId().has_value());
}

// A valid number must be in the field, or value() throws; the search button is enabled on that
// same condition.
Task<> SearchFriendWindow::OnSearchClick() {
  const int id = TypedId().value();
  // The player's own number is answered at once, without a request.
  if (id == TheProfile().PlayerId) co_return ShowResult({}, "#MOBILE_DONOT_SEARCH_YOURSELF");
  SetupLoading(true);
  co_await *TheSocial().FetchPlayers({id});
  SetupLoading(false);
  // This must follow SetupLoading(false), which shows the search panel again; ShowResult hides it.
  // A player still unknown after the fetch comes back empty and gets the message instead of a row.
  ShowResult(TheSocial().GetFriendById(id), "#MOBILE_RESULT_EMPTY");
}

void SearchFriendWindow::SetupLoading(bool on) {
  loadingPanel->SetActive(on);
  searchPanel->SetActive(!on);
  CloseOnClickFree = !on;
  closeButton->SetInteractable(!on);
}

void SearchFriendWindow::ShowResult(const Ptr<Friend>& found, std::string_view emptyKey) {
  searchPanel->SetActive(false);
  resultPanel->SetActive(true);
  searchedFriendsLayout->Show(found ? FriendList{found} : FriendList{});
  emptyInfo->Object().SetActive(!found);
  emptyInfo->SetText(Localization::Loc(emptyKey));
}

}  // namespace Ostrel
