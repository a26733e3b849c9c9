/*
 * Fills the order list's rows for story events: one kind for an order that opens an event, the
 * other for the event itself. SetData draws a row from its group, and OnWake wires the buttons,
 * whose presses close the list before leading to the lobby or to the event's board. The second
 * kind takes its names from the group but its state, level and time from the shared events_
 * controller, which its timers keep following once SetData has started them.
 */
#include "merge/quests/list/event_cells.h"

#include "core/reactive/click_streams.h"
#include "core/time/time_util.h"
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/countdown.h"
#include "platform/object/described.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/quest_tables.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(EventQuestScrollerCellItemView) {
  BASE(QuestListCell);
  FIELDS(_level, _eventLevel, _icon, _buttonShow, _buttonIsEventAlreadyProgress, _goIsComplete);
}
DESCRIBE(OpenEventScrollerCellItemTimerView) {
  BASE(Component);
  FIELDS(targetEvent, _enabled, _disabled, _textRemainTime);
}
DESCRIBE(OpenEventScrollerCellItemView) {
  BASE(QuestListCell);
  FIELDS(_textNames, _textDesc, _textShow, _textComplete, _textExp, _textLevel, _targetEventCellViews,
         _timers, _buttonShow, _buttonComplete, _sliderExp);
}

// --- On offer

void EventQuestScrollerCellItemView::OnWake() {
  OnClickSoundAsObservable(*_buttonShow, 0.5f).Subscribe(this, &EventQuestScrollerCellItemView::OnClickShow);
  OnClickSoundAsObservable(*_buttonIsEventAlreadyProgress, 0.5f).Subscribe(this, [this] {
    // Called for its message alone: the answer is not used, so the press still goes on to the
    // order's popup.
    RefuseWhileEventRuns(*_data);
    OnClickShow();
  });
}

void EventQuestScrollerCellItemView::SetData(const QuestGroup& group) {
  // The group must hold at least one order, as the row shows the front one.
  _data = group.dataList.front();
  _goIsComplete->SetActive(_data->IsComplete());
  if (_icon) _icon->SetIcon(*_data);
  // Both labels get the same data and each decides for itself: a level with a TargetEvent shows on
  // the label marked _isOfEvent, one without it on the other, and null hides both.
  _level->SetData(_data->As<QuestProgressLevel>());
  _eventLevel->SetData(_data->As<QuestProgressLevel>());
  Object().Find<QuestSummary>()->SetData(_data, _buttonShow->Object());
  const bool isBlocked = TheOrders().IsEventAlreadyProgress(_data->Id);
  _buttonShow->Object().SetActive(!isBlocked);
  _buttonIsEventAlreadyProgress->Object().SetActive(isBlocked);
}

// An order for a level has no card above the board: without its popup nobody could hand it in.
void EventQuestScrollerCellItemView::OnClickShow() {
  CloseList();
  // The lambda keeps the id and not this row, because it runs only after the list is closed and
  // the lobby has come up.
  LeadToLobby({QuestController::Instance,
               [id = _data->Id] { TheOrders().ShowQuestInfoView(*QuestData::GetData(id)); }});
}

// --- Running

void OpenEventScrollerCellItemTimerView::Set(std::string_view eventKey) {
  // A timer for another event is set to zero once and never subscribes, so it stays on its
  // disabled look.
  if (!TargetEventCellItemView::Matches(targetEvent, eventKey)) return SetRemainTime({});
  Merge(TimeUtil::IntervalRemainTime(), events_->observableCheckEvent()).Subscribe(TiesWhileActive(), [this] {
    SetRemainTime(events_->Saved().IsProgress() ? events_->GetLeftTime() : TimeSpan());
  });
}

void OpenEventScrollerCellItemTimerView::SetRemainTime(TimeSpan timeSpan) {
  // Less than a second counts as over: with 0.4 seconds left, _disabled is already on.
  const bool isLeft = timeSpan >= TimeSpan::Seconds(1);
  _textRemainTime->SetText(RemainTimeText(timeSpan));
  _enabled->SetActive(isLeft);
  _disabled->SetActive(!isLeft);
}

void OpenEventScrollerCellItemView::OnWake() {
  // The two streams are merged before the limit, so both buttons share one half-second window.
  Merge(OnClickSoundAsObservable(*_buttonShow), OnClickSoundAsObservable(*_buttonComplete))
      .OncePer(0.5f)
      .Subscribe(this, &OpenEventScrollerCellItemView::OnClickShow);
}

void OpenEventScrollerCellItemView::SetData(const QuestGroup& group) {
  const QuestLocalEvent& event = *group.First().As<QuestLocalEvent>();
  for (const auto& label : _textNames) label->SetText(I2Format(event.NameKey));
  _textDesc->SetText(I2Format(event.DescKey));
  ShowMarkers(_targetEventCellViews, event.EventKey);
  for (const auto& timer : _timers) timer->Set(event.EventKey);
  ShowProgress(event.EventKey);
  _buttonShow->Object().SetActive(events_->Saved().IsProgress());
  _buttonComplete->Object().SetActive(!events_->Saved().IsProgress());
  _textShow->SetText(I2Format(event.As<QuestOpenedLocalEvent>() ? "Text_Play" : "Tooltip_Receive"));
  _textComplete->SetText(I2Format(events_->GetRewardList().empty() ? "Text_See" : "Tooltip_Receive"));
}

void OpenEventScrollerCellItemView::ShowProgress(std::string_view eventKey) {
  const bool hasLevels = eventKey == NameOf(LocalEvent::Lemon);
  _textLevel->SetText(std::to_string(events_->Level().Get()));
  // The event with levels shows points against the next level; the others show the story's share,
  // cut and not rounded: 0.456 gives "45 %".
  _textExp->SetText(hasLevels ? Format("{}/{}", events_->Exp().Get(), events_->NextExp())
                              : Format("{} %", static_cast<int>(story_->Share() * 100)));
  _sliderExp->SetValue(hasLevels ? events_->LevelUpPercent() : story_->Share());
}

void OpenEventScrollerCellItemView::OnClickShow() {
  CloseList();
  // The state is read at the press and not when the row was drawn, so an event that ended
  // meanwhile leads to its end popup. If neither test holds, the list just closes.
  if (events_->Saved().IsProgress()) {
    GoToBoard(LocalEventController::GetBoardIdent(events_->Key().Get()));
  } else if (events_->IsEventProgress()) {
    LeadToLobby({this, [this] { events_->ShowEventEndPopup(); }});
  }
}

}  // namespace Vestra
