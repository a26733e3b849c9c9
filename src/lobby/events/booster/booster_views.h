#pragma once

#include "lobby/events/event_widgets.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class ShineEffect;
}  // namespace platform

// While an event's flower blooms in all beds of the flower garden, energy comes back faster.
namespace Vestra {

class ChangeObjectController;

// The mark of one bed.
class LobbyEventChangeableItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventChangeableItemView>);

  bool CurrentOnOff = false;  // also while it is still on its way there
  void SetOnOff(bool onOff);
  platform::Task<> SetOnOff_FX(bool onOff);
  platform::Task<> SetImages(int index);  // lets that picture swell for a moment

 private:
  void OnDisable() override { InitScale(); }
  void InitScale() const;
  void FadeOnPicture(float alpha, float seconds) const;

  std::vector<ObjectRef> img_IsAchieved;  // the empty bed, and the blooming one
};

class LobbyEventChangeableSliderView final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyEventChangeableSliderView>);
  void SetSlider();

 private:
  void OnWake() override;
  void OnEnable() override { SetSlider(); }  // flowers wither without a message

  LobbyEvent _lobbyEvent{};
  std::vector<ObjectRef> _goList;  // only with all beds
  platform::Ref<platform::ShineEffect> _uiShiny;
  TextRef _textCount;
  ObjectRef _goCleared;
  platform::Need<ChangeObjectController> _changeObjectManager;
};

class LobbyEventChangeablePopup : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventChangeablePopup>);
  int GetAchieveCount() const;

 protected:
  void Construct() override;
  void OnStartShow() override;
  virtual std::string FlowerKey() const;

 private:
  platform::Task<> StartChangeCountEffect(int before, int after);
  void OnPlayButtonClicked();

  LobbyEvent _lobbyEvent{};
  std::vector<platform::Ref<LobbyEventChangeableItemView>> _uiItemLobbyEventChangeables;
  platform::Ref<platform::Button> _btnPlay, _btnInfo;
  ObjectRef _goBoosterOn;
  TextRef _textButton;
  platform::Need<ChangeObjectController> _changeObjectManager;
};

class HalloweenBoosterPopup final : public LobbyEventChangeablePopup {
 public:
  static void Describe(platform::Description<HalloweenBoosterPopup>);

 private:
  void OnStartShow() override;
  void OnStartHide() override;
};

class ChristmasBoosterPopup final : public LobbyEventChangeablePopup {
 public:
  static void Describe(platform::Description<ChristmasBoosterPopup>);

 private:
  std::string FlowerKey() const override { return "hua_dongtian_05"; }
};

class LobbyEventChangeablesButton final : public LobbyEventButton {
 public:
  static void Describe(platform::Description<LobbyEventChangeablesButton>);
  static constexpr int FlowerGardenQuest = 36590;  // restores the beds

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  platform::DateTime GetEndTime() override;
};

}  // namespace Vestra
