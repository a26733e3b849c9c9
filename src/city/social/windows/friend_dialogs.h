/*
 * Declares windows that show one friend or several: a player's card with a befriend button, a
 * question with a yes action, and a call to sleeping friends. Opening code hands over a payload, a
 * player id, a FriendDialogData or a FriendList, and it arrives in the window's Init. The card
 * keeps the Friend it was opened for, the question keeps only the callback to run, and the wake-up
 * window keeps its list until the click.
 */
#pragma once

#include "city/social/friend.h"
#include "city/windows/base_window.h"

namespace platform {
class Text;
}

// Small windows about one friend, or a few.
namespace Ostrel {

class AvatarBehaviour;
class BaseFriendElement;
class LocalizationComponent;

// The card of the player with this id, who may be the player himself.
class MakeFriendsWindow final : public BaseWindow, public IWindowFromData<int> {
 public:
  static void Describe(platform::Description<MakeFriendsWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/MakeFriendsWindow";

  using BaseWindow::Init;
  // The using-declaration above keeps BaseWindow's own Init overloads visible, which this override
  // would otherwise hide by name.
  void Init(const int& playerId) override;
  void Visit();
  platform::Task<> OnActionClick();

 private:
  void ShowCard(platform::Ptr<LoadableSprite> face, const std::string& name, const std::string& cityName,
                int hisLevel);
  void UpdateState();
  bool CanMakeFriends() const;

  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::Text> friendName, city, level, desc, makeFriendsButtonText;
  platform::Ref<platform::Button> visitButton, makeFriendsButton;
  platform::Ref<platform::SceneObject> makeFriendsButtonLoader;
  platform::Ptr<Friend> friend_;  // none on the player's own card
};

struct FriendDialogData {
  // The member bears the name of its type, so the type is written with its namespace.
  platform::Ptr<Ostrel::Friend> Friend;
  std::string Title, Description;  // keys; the second takes his name
  // Runs some time after the dialog was opened. An action that depends on his status has to test
  // it again inside, as OutgoingFriendRequestElement::Cancel does.
  Vestra::Callback<> YesAction;
};

class FriendDialog final : public BaseWindow, public IWindowFromData<FriendDialogData> {
 public:
  static void Describe(platform::Description<FriendDialog>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/FriendDialog";
  using Data = FriendDialogData;
  static void Open(const Data& data);
  static void OpenRemoveFriendDialog(Friend& leaving);

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnYesClick();

 private:
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::Text> levelField;
  platform::Ref<platform::SceneObject> energyIcon;
  platform::Ref<LocalizationComponent> title, description;
  Vestra::Callback<> yesAction;
};

class WakeUpWindow final : public BaseWindow, public IWindowFromData<FriendList> {
 public:
  static void Describe(platform::Description<WakeUpWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/FriendWakeUp/FriendWakeUpWindow";
  static void Open(const FriendList& sleepers);

  using BaseWindow::Init;
  // The list may hold a single friend, from InactiveFriendElement::Call, or the whole set that the
  // list header gathers.
  void Init(const FriendList& sleepers) override;
  void OnClickCall();

 private:
  platform::Ref<platform::SceneObject> layout, avatarPanel;
  platform::Ref<LocalizationComponent> title, description;
  platform::Ref<AvatarBehaviour> avatar;
  FriendList friends;
};

}  // namespace Ostrel
