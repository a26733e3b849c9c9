#include "city/social/windows/social_window.h"

#include <charconv>

#include "city/config/localization.h"
#include "city/economy/client_vars.h"
#include "city/hud/audio/audio_components.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/mail/mail_managers.h"
#include "city/social/social_controller.h"
#include "city/social/windows/social_tabs.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(SocialWindow) {
  BASE(BaseWindow);
  FIELDS(friendsTabPanel, searchTabPanel, mailTabPanel, requestTabPanel, requestTabCountField,
         mailTabCountField, closeBtn, loaderPanel);
  OPERATIONS(OpenSearchTab, OpenRequestTab);
}

DESCRIBE(SearchFriendWindow) {
  BASE(BaseWindow);
  FIELDS(searchPanel, resultPanel, loadingPanel, searchButton, closeButton, inputField, emptyInfo,
         searchedFriendsLayout);
  OPERATIONS(OnSearchClick);
}

void SocialWindow::AddToQueue(Tab tab) {
  if (!WindowManager::Instance->IsWindowInQueueOrOpen(PREFAB_PATH))
    WindowManager::Instance->AddWindowToQueue(PREFAB_PATH, tab);
}

std::vector<Ref<SocialTab>> SocialWindow::Tabs() const {
  return {friendsTabPanel, searchTabPanel, mailTabPanel, requestTabPanel};
}

void SocialWindow::Init(const Tab& tab) {
  for (const Ref<SocialTab>& page : Tabs()) page->SetOpen(false);
  SetLoading(true);
  UpdateBadges();
  TheSocial().UpdateDataByCb({this, [this, tab] { OnLoaded(tab); }}).OwnedBy(TheSocial());
}

void SocialWindow::SetLoading(bool isLoading) {
  for (const Ref<SocialTab>& page : Tabs()) page->toggle->SetInteractable(!isLoading);
  closeBtn->SetInteractable(!isLoading);
  CloseOnClickFree = !isLoading;
  loaderPanel->SetActive(isLoading);
}

void SocialWindow::OnLoaded(Tab tab) {
  SetLoading(false);
  const ProfileController& player = *ProfileController::Instance;
  if (!player.ClientVars->GetBool(FIRST_OPEN)) {
    player.ClientVars->SaveVar(FIRST_OPEN, true);
    player.EventManager->SocialWindowFirstOpen();
  }
  UpdateBadges();
  SocialTab& first = *Tabs().at(static_cast<std::size_t>(ChooseTab(tab)) - 1);
  first.toggle->SetOn(true);
  first.SetOpen(true);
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

SocialWindow::Tab SocialWindow::ChooseTab(Tab asked) const {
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

void SocialWindow::OpenSearchTab() { searchTabPanel->toggle->SetOn(true); }
void SocialWindow::OpenRequestTab() { requestTabPanel->toggle->SetOn(true); }

void SocialWindow::SetTutorial(WindowedTutorialStep& step, int, TutorialStepInfo stepInfo) {
  Guide(step, stepInfo).OwnedBy(step);
}

Task<> SocialWindow::Guide(Ref<WindowedTutorialStep> step, TutorialStepInfo stepInfo) {
  co_await Until([loader = loaderPanel] { return !loader || !loader->IsSwitchedOn(); });
  const bool isAboutStranger = stepInfo == TutorialStepInfo::showFirstRecommendedFriend;
  (isAboutStranger ? searchTabPanel->toggle : friendsTabPanel->toggle)->SetOn(true);
  co_await NextFrame();  // for its layout

  const Ref<Button> target = isAboutStranger
                                 ? searchTabPanel->RevealFirstRecommendedFriend()
                                 : friendsTabPanel->ScrollToFriend(stepInfo == TutorialStepInfo::botCity
                                                                       ? TheSocial().Bot()
                                                                       : TheSocial().GetHelpableFriend());
  if (!target) co_return step->EndCurrentTutorial();
  step->UnlockChildren({target->Object()});
  step->CreateHole().SetTo(*target,
                           {.canPass = step->CanPass, .sizeScale = 1, .shakeEnabled = isAboutStranger});
  // A visit begins before the button's other listeners hear of the tap.
  target->OnClick.Add(step, &TutorialStep::Finish);
  FriendProfileController::Instance->OnLoadingStarted.Add(step, &TutorialStep::Finish);
}

// --- SearchFriendWindow

void SearchFriendWindow::Init() {
  inputAudioField = New<AudioInputField>(*inputField);
  resultPanel->SetActive(false);
  SetupLoading(false);
  OnInputEndEdit("");
  inputField->OnValueChanged.Add(this, &SearchFriendWindow::OnInputEndEdit);
  FriendProfileController::Instance->OnLoadingStarted.Add(this, [this] { Close(); });
}

std::optional<int> SearchFriendWindow::TypedId() const {
  const std::string& digits = inputField->GetText();
  int id = 0;  // also for one that is too large
  std::from_chars(digits.data(), digits.data() + digits.size(), id);
  return id != 0 ? std::optional(id) : std::nullopt;
}

void SearchFriendWindow::OnInputEndEdit(std::string typed) {
  std::erase_if(typed, [](char sign) { return sign < '0' || sign > '9'; });
  inputField->SetText(typed);
  searchButton->SetInteractable(TypedId().has_value());
}

Task<> SearchFriendWindow::OnSearchClick() {
  const int id = TypedId().value();
  if (id == ProfileController::Instance->PlayerId) co_return ShowResult({}, "#MOBILE_DONOT_SEARCH_YOURSELF");
  SetupLoading(true);
  co_await *TheSocial().FetchPlayers({id});
  SetupLoading(false);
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
