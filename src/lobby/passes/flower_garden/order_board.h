#pragma once

#include "lobby/passes/flower_garden/order_cards.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class FlowerBoardQuestLocal;
class GDEFlowerBoardLevelData;
class PeriodicalEventController;
class PressingButton;

// From Sunday to Wednesday delivered flowers count towards gifts. Then the board rests, or serves the pass of
// the periodical event. Orders can be filled on every day.
struct FlowerWeek {
  enum class FlowerEventType { IsProgress, OnCoolTime, IsPeriodical };  // the save has their numbers

  FlowerEventType state;
  platform::DateTime end;

  static FlowerWeek At(platform::DateTime now, bool hasPeriodicalEvent);
  static bool IsOpen();  // as the save has it
};

// One day of the week. While a day of the pass is held, it tells about the event.
class ScheduleItemFlowerBoardQuestView final : public platform::Component {
 public:
  static void Describe(platform::Description<ScheduleItemFlowerBoardQuestView>);
  enum class State { Flower, Botanic, Rest };
  void SetView(State state);

 private:
  void OnWake() override;

  ObjectRef _goFlower, _goBotanic, _goRest;
  platform::Ref<PressingButton> _btnSelf;
  State state_ = State::Rest;
};

class ScheduleFlowerBoardQuestView final : public platform::Component {
 public:
  static void Describe(platform::Description<ScheduleFlowerBoardQuestView>);
  void ShowTooltip(bool onOff) const;

 private:
  void OnEnable() override;
  void Refresh() const;

  std::vector<platform::Ref<ScheduleItemFlowerBoardQuestView>> _items;  // from Monday
  ObjectRef _goTooltip;
  TextRef _txtRemainDays, _txtDayOfWeeks;
  platform::Ref<platform::Slider> slider;
  std::vector<float> progress{1, 0, 0.2f, 0.35f, 0.5f, 0.65f, 0.85f};  // from Sunday
  platform::Need<PeriodicalEventController> _periodicalEventManager;
};

// Nine orders for flowers, the bar that their flowers fill towards the next gift, and the week.
class FlowerBoardQuestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<FlowerBoardQuestPopup>);
  static constexpr std::string_view ViewName = "FlowerBoardQuest";

  void OnDelivered();

  void Test_Levelup();
  void Test_AddSend();
  void Test_RemoveData();  // as for a new player

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  void SetView();
  FlowerBoardQuestLocal& Saved() const;

  void SetCompleteTime();
  void ShowWeek();
  void ShowHeader() const;

  const GDEFlowerBoardLevelData& Gift() const;
  int NeedCount() const;
  float Filled() const;
  void ShowGift() const;
  platform::Task<> FillBar();
  bool OnTryGetRewardClicked();
  void LevelUp();

  ObjectRef Go_FlowerEvent, Go_PeriodicalEvent, Go_Waiting, Go_SubDescription, Go_GiftReady;
  TextRef Text_BoardCount, Text_RemainTime, Text_WatingRemainTime, Text_RewardItemCount,
      Text_PeriodicalNameKey;
  platform::Ref<PressingButton> Btn_Info;
  platform::Ref<platform::Image> Img_Reward;
  platform::Ref<platform::Slider> Slider_Flower;
  platform::Ref<platform::Button> Button_MoveToMissiongame;

  platform::Need<UserData> _userData;
  platform::Need<PeriodicalEventController> _periodicalEventManager;
  std::vector<platform::Ref<FlowerBoardQuestItemView>> cards_;
  platform::Property<int> beforeCount_;  // as it is shown
  platform::Ptr<platform::Job> filling_;
  Countdown timer_;
};

// On the flower garden's board, with the number of orders that can be filled.
class FlowerBoardQuestButton final : public platform::Component {
 public:
  static void Describe(platform::Description<FlowerBoardQuestButton>);

 private:
  void OnWake() override;
  void OnEnable() override;

  TextRef _textCount;
  platform::Need<FlowerBoardQuestController> _flowerBoardQuestController;
};

// Its object is there once the player has opened the flower garden.
class FlowerGardenOpenOnOff final : public platform::Component {
 public:
  static void Describe(platform::Description<FlowerGardenOpenOnOff>);

 private:
  void OnWake() override;

  platform::Need<UserData> _userData;
};

}  // namespace Vestra
