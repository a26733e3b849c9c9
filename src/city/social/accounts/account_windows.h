/*
 * Declares the windows that put a log-in's question to the player, the data they are opened with,
 * and a button that starts a Facebook log-in. Each window starts with a default decision, changes
 * it only on a choice and delivers it from OnClose, so the one who asked gets an answer even if
 * nothing was picked. The defaults differ: the city window falls back to Nothing, the picture
 * window to Left.
 */
#pragma once

#include "city/social/accounts/social_conflict.h"
#include "city/windows/base_window.h"
#include "core/results/request_result.h"
#include "platform/loop/time.h"

namespace platform {
class Text;
}

// What a log-in asks of the player.
namespace Ostrel {

class AvatarBehaviour;

// One side of the city window. Both sides have the same parts, filled from the profile on the left
// and from the server's answer on the right.
class ChooseProfileItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ChooseProfileItem>);
  platform::Ref<platform::Text> TimeAgo, CityName, Name, Level, Cash, Coins, Goods;
  platform::Ref<AvatarBehaviour> Avatar;
};

struct ChooseProfileData {
  platform::Ptr<SocialConflict> AttachProfileList;
  platform::Ptr<Vestra::RequestResult<PlayerDecision>> Result;  // when the window has closed
  // ResolveConflict stays suspended until this result is answered, so data that never reaches a
  // window has to answer as well. Nothing makes it log the accounts out.
  void OnDropped() const { Result->OnResult(PlayerDecision::Nothing); }
};

// Two cities, of which this device can open one.
class ChooseProfileWindow final : public BaseWindow, public IWindowFromData<ChooseProfileData> {
 public:
  static void Describe(platform::Description<ChooseProfileWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ChooseProfile/ProfileWindow";
  static constexpr std::string_view CONFIRMATION_PATH = "Prefabs/UI/Windows/ChooseProfile/YesNoDuzidDialog";
  using Data = ChooseProfileData;
  // Needs no window, so the test can call it directly.
  static std::string TimeAgoText(platform::TimeSpan span);

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void SelectLeft() { Confirm(PlayerDecision::Left, *LeftPanel); }
  void SelectRight() { Confirm(PlayerDecision::Right, *RightPanel); }
  // Without a confirmed choice decision is still Nothing, and neither city is linked.
  void DoNothing() { Close(); }
  void OnButton(bool isLeft);  // the details of one side come and go

 private:
  void ShowOwnCity();
  void ShowOtherCity(const platform::JsonObject& city);
  void Confirm(PlayerDecision choice, const ChooseProfileItem& panel);
  void OnClose() override { result_->OnResult(decision); }

  platform::Ref<ChooseProfileItem> LeftPanel, RightPanel;
  // Not to be mixed up with LeftPanel and RightPanel, which hold the texts: these are the objects
  // that OnButton shows and hides.
  std::vector<platform::Ref<platform::SceneObject>> leftPanel, rightPanel;
  platform::Ptr<Vestra::RequestResult<PlayerDecision>> result_;
  PlayerDecision decision = PlayerDecision::Nothing;
};

class AvatarPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<AvatarPanel>);
  // The field has the same name as its type, so the type is written with its namespace.
  platform::Ref<Ostrel::AvatarBehaviour> AvatarBehaviour;
  platform::Ref<platform::Button> Button;
  platform::Ref<platform::Text> Name;
};

struct ChooseAvatarData {
  platform::Ptr<ISocial> socialImpl;
  Vestra::Callback<PlayerDecision> callback;  // when the window has closed
};

// The picture and name that the player has, or those of his account.
class ChooseAvatarWindow final : public BaseWindow, public IWindowFromData<ChooseAvatarData> {
 public:
  static void Describe(platform::Description<ChooseAvatarWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/ChooseAvatarWindow";
  using Data = ChooseAvatarData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  void Offer(AvatarPanel& panel, PlayerDecision choice, platform::Ptr<LoadableSprite> avatar,
             std::string name);
  void OnClose() override { callback(decision); }

  platform::Ref<AvatarPanel> leftPanel, rightPanel;
  Vestra::Callback<PlayerDecision> callback;
  // Left is the picture the player already has, so closing without a press chooses no change.
  PlayerDecision decision = PlayerDecision::Left;
};

// For the button beside it.
class FacebookLoginButton final : public platform::Component {
 public:
  static void Describe(platform::Description<FacebookLoginButton>);

 private:
  void OnWake() override;
  // The state may have changed while the button was switched off, so it is read again.
  void OnEnable() override { UpdateStatus(); }
  void Login();
  void UpdateStatus();

  platform::Ref<platform::SceneObject> Loader, Text;
};

}  // namespace Ostrel
