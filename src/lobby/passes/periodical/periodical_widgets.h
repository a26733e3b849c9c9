#pragma once

#include "lobby/events/points/point_badges.h"
#include "lobby/passes/widgets/progress_views.h"

// The small things by which the season of the botanical garden shows.
namespace Vestra {

class PeriodicalEventController;

class PeriodicalPassSource final : public PassSource {
 public:
  static void Describe(platform::Description<PeriodicalPassSource>);

  PassTrack Track() const override;
  int Exp() const override;
  platform::TimeSpan RemainTime() const override;
  bool HasNews() const override;
  void Accept(PassSlot slot) override;
  UnreceivedPassRewards Unreceived() const override;
  void Settle() override;
  std::string ShopKey() const override;
  bool IsRunning() const override;
  bool SellsTicket() const override { return IsRunning(); }
  std::string PopupName() const override;
  std::string PurchaseName() const override { return "EventPassPurchase_Botanical_0"; }
  std::string HelpName() const override { return "TutorialEventPeriodical"; }

 private:
  platform::SignalStream Sources() const override;

  platform::Need<PeriodicalEventController> _eventManager;
};

// Announces the next pass on the day before it; otherwise it opens the book of plants.
class LobbyPeriodicalEventButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<LobbyPeriodicalEventButton>);

  bool CantEnable() override;
  void SetObject(bool onOff) override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override;
  TimeForm GetTimeForm() const override { return TimeForm::Seconds; }

  ObjectRef Go_Notice, Go_Book;
  platform::Need<PeriodicalEventController> _eventManager;
};

class LobbyPeriodicalEventPassButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<LobbyPeriodicalEventPassButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override;
  TimeForm GetTimeForm() const override { return TimeForm::Seconds; }

  platform::Need<PeriodicalEventController> _eventManager;
};

// Of the whole event, not of its pass.
class PeriodicalEventTimerView final : public PassTimerView {
 public:
  static void Describe(platform::Description<PeriodicalEventTimerView>);

 private:
  platform::TimeSpan TimeLeft() const override;
};

// Its object is there while a pass is played, or while none is.
class OnOffByPeriodicalEvent final : public platform::Component {
 public:
  static void Describe(platform::Description<OnOffByPeriodicalEvent>);

 private:
  void OnWake() override;

  bool _active = true;
  bool _onlyInEvent = false;  // away for a player who takes no part
  platform::Need<PeriodicalEventController> _eventManager;
};

// The place of an event's rare plant.
class PeriodicalEventObjectView final : public platform::Component {
 public:
  static void Describe(platform::Description<PeriodicalEventObjectView>);
  void Show(std::string_view eventKey, bool isGrey = false);

 private:
  ObjectRef _fxObject;
};

// Says how much experience a deed earns for the pass. Only orders for flowers and their planting earn any.
class CanEarnPeriodicalEventPointView final : public platform::Component {
 public:
  static void Describe(platform::Description<CanEarnPeriodicalEventPointView>);
  void SetText(int point);

 private:
  void OnWake() override;
  void CheckEnable();

  TextRef Text_Point;
  LobbyEventEarnType _lobbyEventEarnType{};
  platform::Ref<CanEarnEventPointsObjView> _parent;  // whose kind of deed counts; else that of one above
  platform::Need<PeriodicalEventController> _eventManager;
  int point_ = 0;
};

// Which of these badges stand in a view, for whoever makes its template.
class CanEarnPeriodicalEventPointsObjView final : public platform::Component {
 public:
  static void Describe(platform::Description<CanEarnPeriodicalEventPointsObjView>);
  void Test_SetCanEarnPeriodicalEventPointView();

  std::vector<platform::Ref<CanEarnPeriodicalEventPointView>> CanEarnEventPoints;
};

// The look of the ticket that is on offer: with a place in the bag, without, or after the plant was found.
class ShopBotanicalPassSelectorItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopBotanicalPassSelectorItemView>);

 private:
  void OnEnable() override;

  ObjectRef _goItemInventory, _goItemNormal, _goItemComplete;  // without the last, the second stands in
};

}  // namespace Vestra
