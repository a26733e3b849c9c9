#pragma once

#include "lobby/passes/periodical/periodical_widgets.h"
#include "lobby/passes/widgets/pass_popups.h"

namespace Vestra {

// While the pass before has gifts left, it shows that one, and hands them out.
class PeriodicalEventPassPopup final : public PassPopup {
 public:
  static void Describe(platform::Description<PeriodicalEventPassPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  void Construct() override;
  void SetView();
  void OnGuideBegins(const UnreceivedPassRewards&) override {}
  void OnReceiveAll() override { Pass().Settle(); }  // only now: the next pass begins with it
  platform::Task<> OnGuideEnds(Guide lastWords) override;

  platform::Ref<platform::Button> _btnBook, _btnGoMissiongame;
  platform::Ref<PeriodicalEventObjectView> _eventObject;
  ObjectRef _goEventComplete;
  TextRef _textDescription, _textButton;
  platform::Need<PeriodicalEventController> _eventManager;
};

// A ticket for a pass that is over would give nothing, so none is sold.
class PeriodicalEventPassPurchasePopup final : public PassPurchasePopup {
 public:
  static void Describe(platform::Description<PeriodicalEventPassPurchasePopup>);

 private:
  void OnTooLate() override;
};

class PeriodicalEventPassEndPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<PeriodicalEventPassEndPopup>);

 private:
  void OnStartShow() override;

  platform::Ref<PeriodicalEventObjectView> _eventObject;
  platform::Ref<platform::Image> _imgBox;
  platform::Need<PeriodicalEventController> _eventManager;
};

// Counts down to the next pass, and closes when that begins.
class PeriodicalEventNoticePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<PeriodicalEventNoticePopup>);

 private:
  void OnStartShow() override;
  void OnStartHide() override;

  platform::Ref<PeriodicalEventObjectView> _eventObject;
  TextRef Text_RemainTime, Text_Description;
  ObjectRef Go_RemainTime;
  platform::Need<PeriodicalEventController> _eventManager;
  Countdown _timer;
};

// How the passes lead to the plant.
class TutorialEventPeriodicalPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TutorialEventPeriodicalPopup>);

 private:
  void OnStartShow() override;

  TextRef _txtEndDate, startTxt, _reWardText;
  platform::Ref<platform::Image> _iconImage1, _iconImage2;
  platform::Need<PeriodicalEventController> _eventManager;
};

// From which level on the botanical garden is open.
class TutorialOpenBotanicalGardenPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<TutorialOpenBotanicalGardenPopup>);

 private:
  void OnStartShow() override;

  TextRef _textLevel, _textLevelDesc;
};

}  // namespace Vestra
