#pragma once

#include "platform/loop/task.h"
#include "platform/stream/stream.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Vestra {

class MergeBoardLocal;
class UserData;

// One of the saves that the player chooses from.
class UserProfileView final : public platform::Component {
 public:
  static void Describe(platform::Description<UserProfileView>);

  platform::Ptr<UserData> Data;
  void SetData(platform::Ptr<UserData> data);
  void EnableInitData();  // it stands for a new game
  bool IsSelect() const { return _toggle->IsOn(); }
  void Select(bool select, float duration);
  platform::Stream<bool> OnToggleValueChanged() const { return changes_; }

 private:
  void OnWake() override;
  void OnStart() override;
  void ShowItems(const MergeBoardLocal& items);

  platform::Ref<platform::Text> _textQuest, _textDate;
  platform::Ref<platform::Text> _textBag, _textWaiting;  // items in the bag, and those that wait for room
  // Of the city that is played on this device, whichever save he takes: a card that lets him choose has none
  // of them.
  platform::Ref<platform::Text> _textGold, _textJewel, _textXp;
  platform::Ref<platform::RectTransform> board;  // by what lies there he knows his game best
  platform::Ref<platform::Toggle> _toggle;
  platform::Ref<platform::Image> _imgDisable;
  platform::Ref<platform::SceneObject> _goInitData;
  platform::Subject<bool> changes_;
};

// Shall the game go on with the device's save or with the cloud's?
class UserProfileSelectPopup final : public platform::Component {
 public:
  static void Describe(platform::Description<UserProfileSelectPopup>);

  // Give one of the two, when the player has decided and the view has gone.
  platform::Task<platform::Ptr<UserData>> Show(platform::Ptr<UserData> localData,
                                               platform::Ptr<UserData> serverData);
  // There is no save on the device: its card stands for a new game.
  platform::Task<platform::Ptr<UserData>> ShowFirst(platform::Ptr<UserData> localData,
                                                    platform::Ptr<UserData> serverData);
  void Show();
  void Hide();

 private:
  void OnWake() override;
  platform::Ptr<UserData> Chosen() const;  // none yet

  platform::Ref<UserProfileView> _userServer, _userLocal;
  platform::Ref<platform::Button> _buttonSelect;
};

}  // namespace Vestra
