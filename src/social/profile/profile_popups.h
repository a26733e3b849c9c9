#pragma once

#include "social/common/notice_popups.h"
#include "telemetry/analytics/events/lobby_events.h"

namespace platform {
class InputField;
}

namespace Vestra {

class ProfileImageItemView;
class ProfileImageScrollerView;
class UserData;
struct IIndicator;

using AnalyticsController::ProfilePopupOpenedBy;

// The player's name and picture. It opens with who has opened it, and with a Callback<> for after a change.
class SetProfilePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<SetProfilePopup>);
  static void Open(ProfilePopupOpenedBy openedBy, const Callback<>& onChange = {});

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void OnEditButtonClicked();
  void OnCloseButtonClicked();

 private:
  void Construct() override;
  platform::Task<> ChangeForFree(std::string name, bool isNewName);
  platform::Task<> ChangeForDiamonds(std::string name);

  platform::Ref<platform::Text> Text_Nickname, Text_MyName;
  platform::Ref<platform::Button> Btn_Edit;
  platform::Ref<platform::InputField> InputField;
  platform::Ref<ProfileImageScrollerView> _uiScrollerProfileImage;
  platform::Ref<ProfileImageItemView> profileItemView;

  platform::Need<UserData> _userData;
  platform::Need<IIndicator> _indicator;
  Callback<> _onChangeAction;
  ProfilePopupOpenedBy _openedBy = ProfilePopupOpenedBy::None;
};

// Asks whether a new name is right, and takes its price.
class SetNicknamePopup final : public NoticePopup {
 public:
  static void Describe(platform::Description<SetNicknamePopup>);
  static constexpr int MinText = 2, MaxText = 15;
  static bool HasGoodLength(std::string_view name);  // the town takes no other names either
  static std::string LengthWarning();
  static constexpr int FreeChanges = 2;  // the first name, and one change

  void SetView(Callback<> onChange, Callback<> onClose);  // the player types the name here
  void SetConfirm(std::string nickName, int selectedProfileImage, Callback<> onComplete);
  void OnCloseButtonClicked() override;

 private:
  using NoticePopup::SetView;
  enum class State { Input, Confirm };
  static constexpr int samePicture = -1;

  void Construct() override;
  void SetData(State state, std::string nickName, int selectedProfileImage);
  void SetDescription();
  platform::Task<> Warn(std::string warning);
  platform::Task<> TakeInput();
  platform::Task<> Confirm();

  platform::Ref<platform::InputField> _inputField;
  platform::Ref<platform::Text> text_ConfirmName, text_NicknameTitle, text_NicknameBtn, text_NicknameCost,
      text_SubDescription;
  platform::Ref<platform::SceneObject> Obj_InputNickname, Obj_ConfirmNickname;
  platform::Ref<platform::Button> Btn_Back;

  platform::Need<UserData> _userData;
  platform::Need<IIndicator> _indicator;
  Callback<> onChangeAction;
  State _state = State::Input;
  std::string _nickName;
  int _selectedProfileImage = samePicture;
};

// It opens with the indexes of the pictures that are new.
class NewProfilePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<NewProfilePopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  void Construct() override;
  void OnStartShow() override;
  void SetDatas(const std::vector<int>& newList);
  void SetText(const std::vector<int>& newList);

  platform::Ref<ProfileImageItemView> _uiItemProfileImageSingle;
  platform::Ref<platform::SceneObject> _objSingle, _objMultiple, _targetParent;
  platform::Ref<platform::Text> _textDesc;
  platform::Ref<platform::Button> _btnToEdit;
  platform::Need<UserData> _userData;
};

// Beside a button of the settings.
class SetProfileButton : public platform::Component {
 public:
  static void Describe(platform::Description<SetProfileButton>);

 private:
  void OnWake() override;
};

class SetNicknameButton final : public SetProfileButton {
 public:
  static void Describe(platform::Description<SetNicknameButton>);
};

}  // namespace Vestra
