#include "lobby/passes/periodical/periodical_widgets.h"

#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/economy/get_effect.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "savedata/tables/rows/events.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PeriodicalPassSource) { BASE(PassSource); }
DESCRIBE(LobbyPeriodicalEventButton) {
  BASE(LobbyColumnButton);
  FIELDS(Go_Notice, Go_Book);
}
DESCRIBE(LobbyPeriodicalEventPassButton) { BASE(LobbyColumnButton); }
DESCRIBE(PeriodicalEventTimerView) { BASE(PassTimerView); }
DESCRIBE(OnOffByPeriodicalEvent) {
  BASE(Component);
  FIELDS(_active, _onlyInEvent);
}
DESCRIBE(PeriodicalEventObjectView) { BASE(Component); }
DESCRIBE(CanEarnPeriodicalEventPointView) {
  BASE(Component);
  FIELDS(Text_Point, _lobbyEventEarnType, _parent);
}
DESCRIBE(CanEarnPeriodicalEventPointsObjView) {
  BASE(Component);
  FIELDS(CanEarnEventPoints);
  OPERATIONS(Test_SetCanEarnPeriodicalEventPointView);
}
DESCRIBE(ShopBotanicalPassSelectorItemView) {
  BASE(Component);
  FIELDS(_goItemInventory, _goItemNormal, _goItemComplete);
}

// --- The pass

PassTrack PeriodicalPassSource::Track() const { return _eventManager->Track(); }
int PeriodicalPassSource::Exp() const { return _eventManager->GetPassEXP().Get(); }
TimeSpan PeriodicalPassSource::RemainTime() const { return _eventManager->GetPassRemainTime(); }
bool PeriodicalPassSource::HasNews() const { return _eventManager->HasUnreceivedReward(); }
void PeriodicalPassSource::Accept(PassSlot slot) { _eventManager->AcceptReward(slot.step, slot.isVip); }
std::string PeriodicalPassSource::ShopKey() const { return _eventManager->GetPassShopKey(); }
bool PeriodicalPassSource::IsRunning() const { return _eventManager->IsVipPurchasable(ShopKey()); }
std::string PeriodicalPassSource::PopupName() const {
  return std::string(PeriodicalEventController::PassView);
}

UnreceivedPassRewards PeriodicalPassSource::Unreceived() const {
  return _eventManager->GetAllUnreceivedPassRewards();
}

void PeriodicalPassSource::Settle() {
  _eventManager->TryStartPastPassRewards();
  _eventManager->TryResetLocalData(true);
}

SignalStream PeriodicalPassSource::Sources() const {
  const PeriodicalEventPassLocal& pass = _eventManager->GetEventPassLocalData();
  return Merge(pass.Exp.Values().Signal(), pass.IsVip.Values().Signal(), pass.Index.Values().Signal(),
               _eventManager->IsPassEnabled().Values().Signal(), _eventManager->GetObservablePassReceived());
}

// --- In the lobby

void LobbyPeriodicalEventButton::Construct() {
  Merge(_eventManager->IsEventEnabled().Values(), _eventManager->IsPassComingSoon().Values(),
        _eventManager->GetEventLocalData().IsEventStarted.Values())
      .Subscribe(this, [this] { TrySetObject(); });
}

bool LobbyPeriodicalEventButton::CantEnable() {
  const PeriodicalEventLocal& saved = _eventManager->GetEventLocalData();
  const bool isKnown = saved.IsEventStarted.Get() || _eventManager->IsPassComingSoon().Get();
  return !_eventManager->IsEventEnabled().Get() || !isKnown || saved.IsEventCompleteCheck;
}

void LobbyPeriodicalEventButton::SetObject(bool onOff) {
  LobbyColumnButton::SetObject(onOff);
  ShowIf(Go_Notice, _eventManager->IsPassComingSoon().Get());
  ShowIf(Go_Book, !_eventManager->IsPassComingSoon().Get());
}

DateTime LobbyPeriodicalEventButton::GetEndTime() {
  return _eventManager->IsPassComingSoon().Get() ? _eventManager->GetComingPassStartTime()
                                                 : _eventManager->GetEventEndTime();
}

void LobbyPeriodicalEventButton::OnButtonClicked() {
  const auto event = _eventManager->GetEventData();
  if (!event || _eventManager->CheckShowPassEndPopup()) return;
  if (_eventManager->IsPassComingSoon().Get()) {
    UIViewController::ShowView(event->NoticeName);
  } else {
    UIViewController::ShowView(PeriodicalEventController::BookView, _eventManager->GetEventIndex(event->Key));
  }
}

void LobbyPeriodicalEventPassButton::Construct() {
  _eventManager->IsPassEnabled().Values().Skip(1).Subscribe(this, [this] { TrySetObject(); });
}

bool LobbyPeriodicalEventPassButton::CantEnable() { return !_eventManager->IsPassEnabled().Get(); }
DateTime LobbyPeriodicalEventPassButton::GetEndTime() { return _eventManager->GetPassEndTime(); }

void LobbyPeriodicalEventPassButton::OnButtonClicked() {
  UIViewController::ShowView(PeriodicalEventController::PassView);
}

// --- Anywhere

TimeSpan PeriodicalEventTimerView::TimeLeft() const {
  return PeriodicalEventController::Instance->GetEventRemainTime();
}

void OnOffByPeriodicalEvent::OnWake() {
  Merge(_eventManager->IsEventEnabled().Values(), _eventManager->IsPassEnabled().Values())
      .Subscribe(this, [this] {
        Object().SetActive(_eventManager->IsPassEnabled().Get() == _active &&
                           (!_onlyInEvent || _eventManager->IsEventEnabled().Get()));
      });
}

void PeriodicalEventObjectView::Show(std::string_view eventKey, bool isGrey) {
  if (_fxObject) GiveBack(*_fxObject);
  _fxObject = GetEffectController::Instance->ShowPeriodicalEventObjectFx(eventKey, Object());
  if (!_fxObject) return;
  _fxObject->FindOrAdd<GreyEffect>().SetEnabled(isGrey);
  const Color colour = isGrey ? Color(0.8f, 0.8f, 0.8f, 1) : Color::White;
  for (const Ref<Image>& image : _fxObject->FindAll<Image>()) image->SetColor(colour);
}

void CanEarnPeriodicalEventPointView::OnWake() {
  const auto owner = _parent ? _parent : Object().FindAbove<CanEarnEventPointsObjView>(Inactive::Include);
  if (owner) _lobbyEventEarnType = owner->lobbyEventEarnType;
  _eventManager->IsPassEnabled().Subscribe(this, [this] { CheckEnable(); });
}

void CanEarnPeriodicalEventPointView::SetText(int point) {
  point_ = point;
  Text_Point->SetText(std::to_string(point));
  CheckEnable();
}

void CanEarnPeriodicalEventPointView::CheckEnable() {
  const bool earns = _lobbyEventEarnType == LobbyEventEarnType::FlowerBoardQuest ||
                     _lobbyEventEarnType == LobbyEventEarnType::PlantingFlowers;
  Object().SetActive(earns && point_ > 0 && _eventManager->IsPassEnabled().Get());
}

void CanEarnPeriodicalEventPointsObjView::Test_SetCanEarnPeriodicalEventPointView() {
  CanEarnEventPoints = Object().FindAllBelow<CanEarnPeriodicalEventPointView>(Inactive::Include);
}

void ShopBotanicalPassSelectorItemView::OnEnable() {
  const auto season = PeriodicalEventController::Instance;
  if (!season || !season->IsEventValid()) return;
  const bool hasPlace = season->IsInventoryPassShopKey(season->GetPassShopKey());
  const bool isAfterPlant = !hasPlace && _goItemComplete && season->IsEventComplete();
  ShowIf(_goItemInventory, hasPlace);
  ShowIf(_goItemNormal, !hasPlace && !isAfterPlant);
  ShowIf(_goItemComplete, isAfterPlant);
}

}  // namespace Vestra
