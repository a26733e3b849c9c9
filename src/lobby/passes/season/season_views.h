#pragma once

#include "lobby/passes/widgets/pass_popups.h"
#include "lobby/passes/widgets/progress_views.h"

namespace Vestra {

class GuideController;
class MergeBoardController;
class QuestNeedView;
class SeasonPassController;
class SeasonPassStepController;
struct QuestItem;

class SeasonPassSource final : public PassSource {
 public:
  static void Describe(platform::Description<SeasonPassSource>);

  PassTrack Track() const override;
  int Exp() const override;
  int OpenStep() const override;
  platform::TimeSpan RemainTime() const override;
  bool HasNews() const override;
  void Accept(PassSlot slot) override;
  UnreceivedPassRewards Unreceived() const override;
  void Settle() override;
  std::string ShopKey() const override;
  bool IsRunning() const override;
  std::string PopupName() const override;
  std::string PurchaseName() const override { return "SeasonPassPurchase"; }
  std::string HelpName() const override { return "TutorialSeasonPass"; }

 private:
  platform::SignalStream Sources() const override;

  platform::Need<SeasonPassController> _seasonPassManager;
  platform::Need<SeasonPassStepController> _seasonPassStepManager;
};

// A decoration among the gifts of its guide is shown in the garden, once the player has left the popups.
class SeasonStepPopup final : public PassPopup {
 public:
  static void Describe(platform::Description<SeasonStepPopup>);

 private:
  void OnGuideBegins(const UnreceivedPassRewards& gifts) override;
  platform::Task<> TryShowLobbyObjectView();
  void TestMoveTo();  // to the step that was unlocked last

  std::string _receivedLobbyObject;
};

// What the next step lacks: experience, and items from the season's board.
class SeasonStepMissionView final : public PassStepWidget {
 public:
  static void Describe(platform::Description<SeasonStepMissionView>);
  void CanvasOut();  // fades away

 private:
  void OnWake() override;
  void OnEnable() override;
  void Redraw(const PassSource& pass) override;
  void TryUnlock();
  void Play();

  std::vector<platform::Ref<QuestNeedView>> _needItems;
  platform::Ref<PassSliderView> _sliderSeasonExp;
  TextRef _textLevel;
  ObjectRef _goCheck, _goLock;
  platform::Ref<platform::Button> _buttonUnlock, _buttonPlay;  // without the first, the row only tells

  platform::Need<SeasonPassStepController> _seasonPassStepManager;
};

void ShowSeasonNeeds(const std::vector<platform::Ref<QuestNeedView>>& views,
                     const std::vector<QuestItem>& needs);

// In the lobby: the way to the season's board.
class ButtonMoveToMissionGameSeason final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<ButtonMoveToMissionGameSeason>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override;

  platform::Need<SeasonPassController> _seasonPassManager;
};

// In the lobby: the way to the steps, also after the season while gifts are left.
class StepSeasonButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<StepSeasonButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;

  platform::Need<SeasonPassController> _seasonPassManager;
};

// On the season's board: the way to its orders, with the number of things that can be handed in. The guide
// may hide it.
class QuestSeasonButton final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestSeasonButton>);

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnCount(int value) const;

  ObjectRef _goCount;
  TextRef _textCount;

  platform::Need<GuideController> guide_;
  platform::Need<MergeBoardController> boards_;
};

}  // namespace Vestra
