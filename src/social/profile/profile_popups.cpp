/*
 * Runs the popups in which the player edits his name and picture, confirms a name, and learns of
 * new pictures. SetProfilePopup has two ways to save: a free change is checked and sent to the
 * friend service at once, while a name beyond the free changes goes, once checked, to the confirm
 * step of SetNicknamePopup, which asks for diamonds. In both, the service must accept the profile
 * before the new name and picture enter the save. Each wait for the service holds an indicator
 * lock. NewProfilePopup stands apart, and its button leads to the editor.
 */
#include "social/profile/profile_popups.h"

#include "core/reactive/click_streams.h"
#include "core/text/blanks.h"
#include "core/widgets/bubbleup_notice.h"
#include "merge/economy/fund_controller.h"
#include "merge/presses.h"
#include "platform/data/text_encoding.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/waits.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/controls/input_field.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/text_binding.h"
#include "social/friends/friends_controller.h"
#include "social/friends/service/nakama_friend_service.h"
#include "social/profile/profile_image_controller.h"
#include "social/profile/profile_image_views.h"
#include "social/profile/town_profile.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format, AppUtils::I2SetFont;

namespace {

constexpr std::string_view profileTitle = "Title_Profile_Edit";

}  // namespace

// --- Name and picture

DESCRIBE(SetProfilePopup) {
  BASE(BasePopup);
  FIELDS(Text_Nickname, Text_MyName, Btn_Edit, InputField, _uiScrollerProfileImage, profileItemView);
  OPERATIONS(OnCloseButtonClicked);
}

void SetProfilePopup::Open(ProfilePopupOpenedBy openedBy, const Callback<>& onChange) {
  // The arguments go by position: Show reads the origin at 0 and the callback at 1, so both places
  // must change together.
  UIViewController::ShowView("SetProfile", openedBy, onChange);
}

void SetProfilePopup::Construct() {
  Btn_Edit->OnClick.Add(this, &SetProfilePopup::OnEditButtonClicked);
  InputField->OnEndEdit.Add(this, [] { PlayClick(); });
  // The preview follows each tap in the picker, before anything is saved.
  _uiScrollerProfileImage->RefreshProfileViewEvent.Add(
      this, [this](int index) { profileItemView->SetData(index); });
}

void SetProfilePopup::Show(bool instantAction, const ViewArguments& args) {
  const ProfileDataLocal& profile = *_userData->ProfileData;
  // Pictures earned through items are granted now, ahead of SetDatas, so that the list already
  // shows them unlocked. No popup is needed while he is looking at them.
  ProfileImageController::Instance->TryAddProfile({ProfileCondition::NeedItems}, false);
  // A proposal is filled in just for a player without a name. For others the field stays empty,
  // which OnEditButtonClicked reads as keeping the old name.
  InputField->SetText(profile.NickName.Get().empty() ? TownProfile::ChosenName() : "");
  _uiScrollerProfileImage->SetDatas();
  profileItemView->SetData(profile.Profile.Get());
  // Until the picture has been changed once, the one from ChosenPicture is preselected, provided
  // he owns it. This has to follow SetDatas, which sets the selection back to the saved picture.
  const auto picture = profile.profileChangeCount.Get() == 0 ? TownProfile::ChosenPicture() : std::nullopt;
  if (picture && profile.ContainsProfileImage(*picture)) _uiScrollerProfileImage->SetSelected(*picture);
  I2SetFont(Text_MyName, InReadingOrder({I2Format("Text_MyName"), " :"}));
  I2SetFont(Text_Nickname, profile.NickName.Get());
  _openedBy = args.Get<ProfilePopupOpenedBy>(0);
  _onChangeAction = args.Get<Callback<>>(1);
  BasePopup::Show(instantAction, args);
}

// With an empty field he keeps his name and changes only the picture.
void SetProfilePopup::OnEditButtonClicked() {
  PlayClick();
  const ProfileDataLocal& profile = *_userData->ProfileData;
  const std::string typed = InputField->GetText();
  // Emptiness is tested before trimming. A field with nothing but blanks is therefore not "keep my
  // name": it trims to an empty name and gets the warning below.
  const std::string name = typed.empty() ? profile.NickName.Get() : WithoutBlanksAround(typed);
  // The length is checked for typed names alone, so a saved name outside the limits doesn't stop
  // him from changing his picture.
  if (name.empty() || (!typed.empty() && !SetNicknamePopup::HasGoodLength(name))) {
    BubbleupNoticeView::Toast(SetNicknamePopup::LengthWarning());
    InputField->MarkWrong();
    return;
  }

  // Typing the current name again counts as no new name, so it costs nothing. A new name is free
  // while the count is below FreeChanges; once they are equal, the next one is paid.
  const bool isNewName = name != profile.NickName.Get();
  const bool isFree = !isNewName || profile.nickNameChangeCount.Get() < SetNicknamePopup::FreeChanges;
  (isFree ? ChangeForFree(name, isNewName) : ChangeForDiamonds(name)).OwnedBy(this);
  // The task was given its own copy of the name, so the field can be emptied while the service is
  // still being asked.
  InputField->SetText("");
}

Task<> SetProfilePopup::ChangeForFree(std::string name, bool isNewName) {
  // Held until the coroutine ends, on the failing path as well.
  const auto busy = _indicator->ScopeLock();
  // Read before the first wait, so the service, the log and the save all get the same picture even
  // if the selection changes meanwhile.
  const int picture = ProfileImageScrollerView::SelectedIndex;
  const auto cleaned = co_await TheFriendService().CheckUserName(name);
  // Without a cleaned name the second call isn't made. Either failure leaves the save as it was
  // and the popup open, and from here on the cleaned name replaces the typed one.
  if (!cleaned || !co_await TheFriendService().SetProfile(*cleaned, picture)) {
    Social::ShowNetworkFailure(profileTitle);
    co_return;
  }
  AnalyticsController::LogEvent_PROFILE_PICTURE_SET(picture, _openedBy, isNewName);
  TownProfile::Introduce(*cleaned, picture);
  _userData->ProfileData->SetNickName(*cleaned, isNewName);
  _userData->ProfileData->SetProfileImage(picture);
  SaveEverywhere();  // others see his level from the cloud's save
  Close();           // first, or it would come back from below what the action opens
  _onChangeAction();
}

Task<> SetProfilePopup::ChangeForDiamonds(std::string name) {
  const auto busy = _indicator->ScopeLock();
  const auto cleaned = co_await TheFriendService().CheckUserName(name);
  if (!cleaned) {
    Social::ShowNetworkFailure(profileTitle);
    co_return;
  }
  // SetConfirm also shows that popup. This one stays open beneath it until the name is confirmed;
  // then the callback closes it and runs the action of whoever opened it.
  UIViewController::GetView<SetNicknamePopup>("SetNickname", false)
      ->SetConfirm(*cleaned, ProfileImageScrollerView::SelectedIndex, {this, [this] {
                                                                         Close();
                                                                         _onChangeAction();
                                                                       }});
}

void SetProfilePopup::OnCloseButtonClicked() {
  PlayClick();
  Close();
}

// --- A name that is confirmed

DESCRIBE(SetNicknamePopup) {
  BASE(NoticePopup);
  FIELDS(_inputField, text_ConfirmName, text_NicknameTitle, text_NicknameBtn, text_NicknameCost);
  FIELDS(text_SubDescription, Obj_InputNickname, Obj_ConfirmNickname, Btn_Back);
}

bool SetNicknamePopup::HasGoodLength(std::string_view name) {
  // Counts letters rather than bytes, as one letter can take several bytes in UTF-8. Both limits
  // are allowed lengths.
  return LettersIn(name) >= MinText && LettersIn(name) <= MaxText;
}

std::string SetNicknamePopup::LengthWarning() {
  return I2Format("UINickname_LengthWarning2", MinText, MaxText);
}

void SetNicknamePopup::Construct() {
  NoticePopup::Construct();
  Btn_Back->OnClick.Add(this, [this] { Close(); });
}

// Begins with typing a name. samePicture makes Confirm send the picture that is saved at that
// time.
void SetNicknamePopup::SetView(Callback<> onChange, Callback<> onClose) {
  onChangeAction = std::move(onChange);
  onCloseAction = std::move(onClose);
  SetData(State::Input, "", samePicture);
}

// Skips the typing, so the name must have passed the service's check already.
void SetNicknamePopup::SetConfirm(std::string nickName, int selectedProfileImage, Callback<> onComplete) {
  onChangeAction = std::move(onComplete);
  SetData(State::Confirm, std::move(nickName), selectedProfileImage);
}

// Both entrances and the step from input to confirmation end here. The fields are set before
// SetDescription, which reads the state and the name, and a warning left from before is hidden.
void SetNicknamePopup::SetData(State state, std::string nickName, int selectedProfileImage) {
  _state = state;
  _nickName = std::move(nickName);
  _selectedProfileImage = selectedProfileImage;
  text_SubDescription->SetAlpha(0);
  SetDescription();
  _inputField->SetText(_userData->ProfileData->NickName.Get());
  Show();
}

void SetNicknamePopup::SetDescription() {
  const int changes = _userData->ProfileData->nickNameChangeCount.Get();
  // The price shows in the confirm step alone, and just when the free changes are used up. The
  // button then carries the cost in place of its label, never both.
  const bool confirms = _state == State::Confirm, costs = confirms && changes >= FreeChanges;
  Obj_InputNickname->SetActive(!confirms);
  Obj_ConfirmNickname->SetActive(confirms);
  Btn_Back->Object().SetActive(confirms);
  text_NicknameCost->Object().SetActive(costs);
  text_NicknameBtn->Object().SetActive(!costs);

  I2Format(text_NicknameTitle, confirms       ? "UINickname_ConfirmTitleKey"
                               : changes == 0 ? "UINameKey_initialTitle"
                                              : "UINickname_TitleKey");
  I2Format(text_NicknameBtn, confirms ? "Text_OK" : "Popup_btn_Continue");
  I2Format(Text_Description, changes == 0   ? "UINickname_ChangeFirst"
                             : changes == 1 ? "UINickname_ChangeSecond"
                                            : "UINickname_ChangeThird");
  I2SetFont(text_ConfirmName, _nickName);
  I2SetFont(text_NicknameCost, FriendsController::NicknameChangeCost);
}

void SetNicknamePopup::OnCloseButtonClicked() {
  // One button drives both steps: in the input state it checks the name and moves on, in the
  // confirm state it pays. Neither step closes the popup unless the name is accepted.
  PlayClick();
  (_state == State::Input ? TakeInput() : Confirm()).OwnedBy(this);
}

Task<> SetNicknamePopup::Warn(std::string warning) {
  I2SetFont(text_SubDescription, warning);
  co_await FadeTo(*text_SubDescription, 1, 0.25f).Ended();
  co_await Seconds(0.5f);
  // Not awaited: the task ends as the text starts to fade, about 0.75 seconds after it began to
  // appear.
  FadeTo(*text_SubDescription, 0, 0.25f);
}

Task<> SetNicknamePopup::TakeInput() {
  const std::string typed = WithoutBlanksAround(_inputField->GetText());
  const bool isSame = typed == _userData->ProfileData->NickName.Get();
  // An unchanged name is refused here, unlike in SetProfilePopup, since there is no picture to
  // change with it. It gets its own warning, ahead of the one about length.
  if (isSame || !HasGoodLength(typed)) {
    _inputField->MarkWrong();
    co_await Warn(isSame ? I2Format("UINickname_SameWarning") : LengthWarning());
    co_return;
  }
  const auto busy = _indicator->ScopeLock();
  const auto cleaned = co_await TheFriendService().CheckUserName(typed);
  // The state is looked at again because the popup can be set up anew during the wait. The name
  // moves on to confirmation just while input is still expected.
  if (cleaned && _state == State::Input) {
    SetData(State::Confirm, *cleaned, samePicture);
  } else {
    Social::ShowNetworkFailure();
  }
}

// Whoever can't pay is told so before the backend learns the name.
Task<> SetNicknamePopup::Confirm() {
  const Ref<ProfileDataLocal> profile = _userData->ProfileData;
  // Read before anything changes, so the event logged below carries the count from before this
  // change.
  const int changes = profile->nickNameChangeCount.Get();
  const int price = TownProfile::PriceOfName();
  // The service takes name and picture together, so samePicture is first resolved to the saved
  // one.
  const int picture = _selectedProfileImage == samePicture ? profile->Profile.Get() : _selectedProfileImage;
  if (!FundController::Instance->EnoughJewel(price)) {
    FundController::DialogNotEnoughResourceJewel("Diamonds", price, FundController::JewelSpent::Etc);
    co_return;
  }

  const auto busy = _indicator->ScopeLock();
  // The order carries the meaning: the name is noted as unpaid before the service hears of it, and
  // TakePaidName follows once it is accepted. If the game stops in between, the note is what
  // remains.
  TownProfile::NoteUnpaidName(_nickName);
  if (!co_await TheFriendService().SetProfile(_nickName, picture) || _state != State::Confirm) {
    Social::ShowNetworkFailure(profileTitle);
    co_return;
  }
  AnalyticsController::LogEvent_FRIENDS_RESET_NAME(changes);
  _inputField->SetText(_nickName);
  TownProfile::TakePaidName(_nickName, picture);
  Close();
  // The callback is taken out of the field before it runs, so it can't run twice, and an action
  // that opens this popup again can store a new one without it being wiped.
  std::exchange(onChangeAction, {})();
}

// --- New pictures

DESCRIBE(NewProfilePopup) {
  BASE(BasePopup);
  FIELDS(_uiItemProfileImageSingle, _objSingle, _objMultiple, _targetParent, _textDesc, _btnToEdit);
}

void NewProfilePopup::Construct() {
  UniRxAssistant::OnClickSoundAsObservable(*_btnToEdit, 0.25f).Subscribe(this, [this] {
    Hide(true);
    SetProfilePopup::Open(ProfilePopupOpenedBy::New_Profile);
  });
}

void NewProfilePopup::Show(bool instantAction, const ViewArguments& args) {
  // An empty list is skipped because SetText reads the first entry.
  if (const auto pictures = args.Get<std::vector<int>>(0); !pictures.empty()) SetDatas(pictures);
  BasePopup::Show(instantAction, args);
}

void NewProfilePopup::OnStartShow() {
  // Once the popup starts to show, these pictures no longer count as recent.
  _userData->ProfileData->ClearRecentProfileList();
  BasePopup::OnStartShow();
}

void NewProfilePopup::SetDatas(const std::vector<int>& newList) {
  SetText(newList);
  // Clears the items of the previous show. The children are copied first, since despawning takes
  // them out of the list being walked.
  for (const Ptr<SceneObject>& item : auto(_targetParent->Children())) ProfileImageItemView::Despawn(*item);
  const bool isSingle = newList.size() == 1;
  _objSingle->SetActive(isSingle);
  _objMultiple->SetActive(!isSingle);
  for (const int index : newList) {
    // One picture uses the view built into the popup; with three, three items are spawned under
    // _targetParent.
    const auto item = isSingle ? _uiItemProfileImageSingle : ProfileImageItemView::Spawn(*_targetParent);
    item->SetTouchable(false);
    item->SetData(index);
    // Must come after SetData, whose refresh sets all the marks anew and would undo this one.
    item->SetSelectedBg(true);
  }
}

void NewProfilePopup::SetText(const std::vector<int>& newList) {
  const std::string first =
      I2Format(ProfileImageController::IsProfileImage(std::to_string(newList[0]))->NameKey);
  if (newList.size() == 1) return I2Format(_textDesc, "UIProfileNew_Desc1", first);
  // Names the first picture and counts the others: three new ones give its name and 2.
  I2Format(_textDesc, "UIProfileNew_Desc2", first, static_cast<int>(newList.size()) - 1);
}

// --- Buttons

DESCRIBE(SetProfileButton) { BASE(Component); }
DESCRIBE(SetNicknameButton) { BASE(SetProfileButton); }

void SetProfileButton::OnWake() {
  // The origin given here ends up in the analytics event that ChangeForFree logs.
  Object().Find<Button>()->OnClick.Add(this, [] { SetProfilePopup::Open(ProfilePopupOpenedBy::Option); });
}

}  // namespace Vestra
