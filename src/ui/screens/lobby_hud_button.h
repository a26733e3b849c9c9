#pragma once

#include <optional>
#include <vector>

#include "merge/guide/content_possible.h"
#include "platform/container/need.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/object/implements.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

class UserData;

ENUM(LobbyHideType, Right, Left);
ENUM(LobbyBtnType, Default, SelectShow);  // which of them Show shows
ENUM(LobbyBtnTutorialType, None, Friends, EventBtn, MailBox, StarterPack, MissionGameBtn, Interface, Guild,
     CrossPromotion, Book);

struct ILobbyHUDButton {
  virtual void Show(float duration) = 0;
  virtual void Hide(platform::Vector2 pos, float duration) = 0;
  virtual void TryInitUI() = 0;
  virtual bool IsShowed() const = 0;
  virtual platform::Vector2 InitPos() = 0;  // where it rests while it is shown
  virtual LobbyHideType HideType() const = 0;
};

struct ILobbyHUDButtonTutorial {
  virtual bool CantEnable() = 0;  // the feature behind the button cannot be used now
};

// For buttons that come and go: the column closes the gap, and the others learn where they rest now.
struct ILobbyHUDButtonLayout {
  virtual void LayoutUpdate() = 0;
  virtual void TrySetObject() = 0;
  virtual void SetObject(bool onOff) = 0;
};

// A button at the edge of the lobby. It slides off to its side when something covers the lobby.
class LobbyHUDButton : public platform::Extends<platform::Component, ILobbyHUDButton> {
 public:
  static void Describe(platform::Description<LobbyHUDButton>);

  void Show(float duration) override;
  void Hide(platform::Vector2 pos, float duration) override;
  void TryInitUI() override;

  void UpdateInitPos();  // it rests where it stands now
  bool CheckTutorial();  // its feature is not open yet
  void SetButtons();

  bool IsShowed() const override { return isShowed_; }
  platform::Vector2 InitPos() override;
  LobbyHideType HideType() const override { return hideType; }
  LobbyBtnType GetLobbyBtnType() const { return lobbyBtnType; }
  LobbyBtnTutorialType GetLobbyBtnTutorialType() const { return lobbyBtnTutorialType; }
  float Width() const { return RectTransform->Width(); }

 private:
  void OnInjected() override { RectTransform = Object().Find<platform::RectTransform>(); }
  void OnLateUpdate() override;
  void MakeReady(platform::Graphic& graphic);

  platform::Ref<platform::RectTransform> RectTransform;
  bool isShowed_ = true;
  platform::Tween Tweener;
  std::optional<platform::Vector2> initPos_;
  platform::Vector2 awayPos_;
  LobbyHideType hideType{};
  LobbyBtnType lobbyBtnType{};
  LobbyBtnTutorialType lobbyBtnTutorialType{};
  std::vector<platform::Ref<platform::Image>> Images;
  std::vector<platform::Ref<platform::Text>> Texts;
  platform::NeedIfAny<IContentPossible> _contentPossible;
  platform::NeedIfAny<UserData> _userData;
};

}  // namespace Vestra
