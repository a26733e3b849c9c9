#include "lobby/events/points/multiplier_views.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/events/event_widgets.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "scene/text_binding.h"
#include "telemetry/ads/ads_controller.h"
#include "telemetry/analytics/events/ad_events.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CanMultipleEventPointView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _goList, _textMultiple, _isSelfActiveDisabled);
}
DESCRIBE(MultipleEventPointView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _btnFree, _goRemainTime, _textFree, _textRemainTime, _textMultiple);
}

namespace {

// At once, and whenever the event's multiplier is lengthened or runs out.
SignalStream MultiplierChanges(const LobbyEventKey& key) {
  return Receive<MultipleTimeUpdateMsg>()
      .Filter([key](const MultipleTimeUpdateMsg& update) { return update.EventKey == key; })
      .Signal()
      .StartWith(Nothing());
}

void ShowWhileOnOffer(Component& view, const LobbyEventController& events, LobbyEvent event) {
  events.ObservableCanEarnEventPoint().Subscribe(view, [object = Ref(view.Object()), event] {
    object->SetActive(LobbyEventController::CanMultiplePoint(event));
  });
}

std::string FactorOf(LobbyEvent event) {
  return MultiplierText(LobbyEventController::GetEventData(event)->MultipleValue);
}

}  // namespace

void CanMultipleEventPointView::OnWake() {
  for (const auto& text : _textMultiple) text->SetText(FactorOf(_lobbyEvent));
  // The offer tells when the time is up, but it may not have been opened since the game started.
  Merge(MultiplierChanges(_lobbyEvent), TimeUtil::IntervalRemainTime()).Subscribe(this, [this] {
    SetView();
  });
  if (!_isSelfActiveDisabled) ShowWhileOnOffer(*this, *_lobbyEventManager, _lobbyEvent);
}

void CanMultipleEventPointView::SetView() {
  const bool runs = _lobbyEventManager->GetCurrentMultipleType(_lobbyEvent) != MultipleType::Free;
  if (!_goList.empty()) ShowIf(_goList[0], !runs);
  if (_goList.size() > 1) ShowIf(_goList[1], runs);
}

void MultipleEventPointView::OnWake() {
  _textMultiple->SetText(FactorOf(_lobbyEvent));
  ShowWhileOnOffer(*this, *_lobbyEventManager, _lobbyEvent);
  MultiplierChanges(_lobbyEvent).Subscribe(this, [this] { SetView(); });
  TimeUtil::IntervalRemainTime().Subscribe(this, [this] { CountDown(); });
  UniRxAssistant::OnClickSoundAsObservable(*_btnFree).Subscribe(
      this, [this] { OnWatchAdsButtonClicked().OwnedBy(this); });
}

void MultipleEventPointView::SetView() {
  using enum MultipleType;
  _multipleType = _lobbyEventManager->GetCurrentMultipleType(_lobbyEvent);
  ShowIf(_btnFree, _multipleType != Full);
  ShowIf(_goRemainTime, _multipleType != Free);
  if (_multipleType != Full)
    AppUtils::I2Format(_textFree, _multipleType == Free ? "LobbyEvent_PointMultipleFree"
                                                        : "LobbyEvent_PointMultipleFreePlus");
  if (_multipleType == Free) return;

  const TimeSpan left = _lobbyEventManager->GetMultipleEndTime(_lobbyEvent) - AppUtils::GetGameTime();
  const std::string minutes = Format("{:02}:{:02}", left.MinutesPart(), left.SecondsPart());
  _textRemainTime->SetText(left.TotalHours() < 1 ? minutes : Format("{}:{}", left.HoursPart(), minutes));
}

void MultipleEventPointView::CountDown() {
  if (_multipleType == MultipleType::Free) return;
  SetView();
  if (_multipleType == MultipleType::Free) Publish(MultipleTimeUpdateMsg{LobbyEventKey(_lobbyEvent), true});
}

Task<> MultipleEventPointView::OnWatchAdsButtonClicked() {
  constexpr auto film = AnalyticsController::RewardAdsType::Event_HappyHour;
  if (!co_await AdsController::Instance()->AsyncShowRewardAd(film)) co_return;
  AnalyticsController::LogEvent_REWARD_AD_WATCHING_COMPLETED(film, "", 0);

  const LobbyEventKey key = _lobbyEvent;
  const GDELobbyEventData& event = *LobbyEventController::GetEventData(key);
  const DateTime now = AppUtils::GetGameTime(),
                 from = std::max(now, _lobbyEventManager->GetMultipleEndTime(key));
  TheSave().LobbyEventLocal->SetMultipleEndTime(key,
                                                std::min(from + TimeSpan::Minutes(event.AddedMultipleTime),
                                                         now + TimeSpan::Minutes(event.MaxMultipleTime)));
  SaveEverywhere();
  Publish(MultipleTimeUpdateMsg{key, false});
}

}  // namespace Vestra
