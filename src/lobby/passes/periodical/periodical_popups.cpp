/*
 * Fills the popups around the periodical event and its pass when they open, largely from the event
 * controller. The pass popup chooses its text by the plant, the present pass and the passes to
 * come; after a guide it shows itself again or gives way to another popup. It also sets
 * IsEventStarted, which the notice reads to choose its own text. The notice runs a countdown that
 * must stop when it hides.
 */
#include "lobby/passes/periodical/periodical_popups.h"

#include "core/resources/atlas_config.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "platform/object/described.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"
#include "ui/popups/dialog_popups.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(PeriodicalEventPassPopup) {
  BASE(PassPopup);
  FIELDS(_btnBook, _btnGoMissiongame, _eventObject, _goEventComplete, _textDescription, _textButton);
}
DESCRIBE(PeriodicalEventPassPurchasePopup) { BASE(PassPurchasePopup); }
DESCRIBE(PeriodicalEventPassEndPopup) {
  BASE(BasePopup);
  FIELDS(_eventObject, _imgBox);
}
DESCRIBE(PeriodicalEventNoticePopup) {
  BASE(BasePopup);
  FIELDS(_eventObject, Text_RemainTime, Text_Description, Go_RemainTime);
}
DESCRIBE(TutorialEventPeriodicalPopup) {
  BASE(BasePopup);
  FIELDS(_txtEndDate, startTxt, _reWardText, _iconImage1, _iconImage2);
}
DESCRIBE(TutorialOpenBotanicalGardenPopup) {
  BASE(BasePopup);
  FIELDS(_textLevel, _textLevelDesc);
}

namespace {

ItemType RareSeedBoxOf(std::string_view eventKey) {
  // Any key other than Botanical_0 gets the second box, so an event with a box of its own needs a
  // branch here.
  return eventKey == "Botanical_0" ? ItemType::zhiwu_xiyoude_zhongzi_hezi_01
                                   : ItemType::mulan_xiyoude_zhongzi_hezi_01;
}

// Which of the nine texts tells the player where he stands.
int ProgressTextNumber(bool hasPlant, bool isPassDone, int passesToCome) {
  // Having the plant comes first: text 7 while the pass is unfinished, then 8 if more passes
  // follow and 9 if none does.
  if (hasPlant) return !isPassDone ? 7 : passesToCome == 0 ? 9 : 8;
  // Without the plant the texts go in pairs, and a finished pass takes the second: 1 and 2 with
  // two or more passes to come, 3 and 4 with one, 5 and 6 with none. One to come and a finished
  // pass give 3 + 1 = 4.
  return (passesToCome == 0 ? 5 : passesToCome == 1 ? 3 : 1) + isPassDone;
}

}  // namespace

// --- The pass

void PeriodicalEventPassPopup::Construct() {
  PassPopup::Construct();
  OnPassTap(*this, _btnBook, {this, [this] {
                                const int page = _eventManager->GetEventIndex(_eventManager->GetEventKey());
                                if (!Pass().IsHeld())
                                  UIViewController::ShowView(PeriodicalEventController::BookView, page);
                              }});
  OnPassTap(*this, _btnGoMissiongame, {this, [this] {
                                         // A held pass swallows the tap before any popup is
                                         // closed.
                                         if (Pass().IsHeld()) return;
                                         _viewManager->HideAll();
                                         ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::FlowerGarden);
                                       }});
}

void PeriodicalEventPassPopup::Show(bool instantAction, const ViewArguments& args) {
  SetView();
  const bool isUnsettled = _eventManager->HasUnreceivedRewardInPastPasses();
  // Gifts left in past passes override the caller's arguments, so the popup opens with the
  // AfterEvent guide whatever was asked for.
  PassPopup::Show(instantAction, isUnsettled ? ViewArguments::Of(Guide::AfterEvent) : args);
  // From now on the notice no longer uses its first text.
  _eventManager->GetEventLocalData().IsEventStarted.Set(true);
}

void PeriodicalEventPassPopup::SetView() {
  // Set before the early return, so the button is right even when the save belongs to no event;
  // the other parts then stay as they were.
  ShowIf(_btnGoMissiongame, _eventManager->IsPassEnabled().Get());
  const auto event = _eventManager->GetPlayedEventData();
  if (!event) return;
  const bool hasPlant = _eventManager->HasLastItem(*event), isDone = _eventManager->IsPassCompleted();
  // The index counts from 0: with 10 passes, index 7 leaves 2 and index 9 leaves none. An empty
  // list would give -1, hence the floor at 0.
  const int toCome = std::max(_eventManager->GetMaximumPassIndex() - 1 - _eventManager->GetPassIndex(), 0);
  _eventObject->Show(event->Key);
  ShowIf(_goEventComplete, hasPlant);
  I2Format(_textButton, isDone ? "UIBotanicalPass_Button_2" : "UIBotanicalPass_Button");
  // The inner call puts the translated name of the plant's category into the sentence.
  I2Format(_textDescription, Format("UIBotanicalPass_Desc_{}", ProgressTextNumber(hasPlant, isDone, toCome)),
           I2Format("CategoryName_" + event->ItemCategory));
}

Task<> PeriodicalEventPassPopup::OnGuideEnds(Guide) {
  co_await Seconds(0.8f);
  // The popup may have been closed during the wait, and must not come back or bring up another one
  // then.
  if (!IsShown()) co_return;
  const bool isComing = _eventManager->IsPassComingSoon().Get();
  if (!isComing && !_eventManager->IsEventEnd().Get()) {
    // Showing it anew repeats SetView and the check for gifts of past passes.
    Show();
    co_return;
  }
  Hide();
  const auto event = _eventManager->GetPlayedEventData();
  // CheckShowPassEndPopup starts a popup of its own when it returns true, so the notice or end
  // popup opens only if it returns false. With no played event, nothing follows the hiding.
  if (event && !_eventManager->CheckShowPassEndPopup())
    UIViewController::ShowView(isComing ? event->NoticeName : event->EndPopupName);
}

void PeriodicalEventPassPurchasePopup::OnTooLate() {
  DialogPopup::Instance->DialogForget("UIBotanicalPass_IsOver", "NameKey_GoldenTicket");
}

// --- Before and after

void PeriodicalEventPassEndPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // The key comes from the save, not from the schedule, which has no event between two seasons.
  const std::string key = _eventManager->GetEventLocalData().EventKey.Get();
  _eventObject->Show(key);
  _imgBox->SetSprite(AtlasConfig::Instance->GetItemIcon(RareSeedBoxOf(key)));
}

void PeriodicalEventNoticePopup::OnStartShow() {
  BasePopup::OnStartShow();
  const auto event = _eventManager->GetEventData();
  if (!event) return;
  _eventObject->Show(event->Key);
  // The order matters: a player who has never opened the pass popup gets the first text even if a
  // pass is about to start. The last text names the weekday on which passes open.
  if (!_eventManager->GetEventLocalData().IsEventStarted.Get()) {
    I2Format(Text_Description, "Popup_EventBotanicalGarden_text");
  } else if (_eventManager->IsPassComingSoon().Get()) {
    I2Format(Text_Description, "Popup_EventBotanicalGarden_text_2");
  } else {
    I2Format(Text_Description, "Popup_EventBotanicalGarden_text_3",
             PeriodicalEventController::DayOfWeekName(event->PassStartDayOfWeek));
  }

  const DateTime start = _eventManager->GetComingPassStartTime();
  const bool isAhead = start > AppUtils::GetGameTime();
  ShowIf(Go_RemainTime, isAhead);
  // The countdown runs to the start of the pass and carries the callback that closes the notice. A
  // start already past gets no countdown, and its row is hidden.
  if (isAhead) _timer.Start(*this, Text_RemainTime, start, {this, [this] { Close(); }}, {TimeForm::Clock});
}

void PeriodicalEventNoticePopup::OnStartHide() {
  BasePopup::OnStartHide();
  GameSoundController::Instance->PlayBGM();
  // Without this the countdown could go on after the popup is gone and still call Close.
  _timer.Stop();
}

// --- Help

void TutorialEventPeriodicalPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const auto event = _eventManager->GetEventData();
  if (!event) return;
  const ItemType box = RareSeedBoxOf(event->Key), plant = DataItem::GetItemType(event->LastItemType);
  _iconImage1->SetSprite(AtlasConfig::Instance->GetItemIcon(box));
  _iconImage2->SetSprite(AtlasConfig::Instance->GetItemIcon(plant));
  I2Format(_reWardText, "Tutorial_Botanical_Main_4", DataItem::GetNameLoc(box), DataItem::GetNameLoc(plant));
  I2Format(_txtEndDate, "Tutorial_Botanical_EndDate", MonthAndDay(_eventManager->GetEventEndTime()));
  // This is the start of the present pass, not of the event, so it moves on from week to week,
  // while the end date above is that of the whole event.
  I2Format(startTxt, "Tutorial_Botanical_StartDate", MonthAndDay(_eventManager->GetPassStartTime()));
}

void TutorialOpenBotanicalGardenPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const auto opening = QuestData::GetData(71999);
  // If the quest is missing from the tables, the level falls back to 1; both texts below use the
  // same number.
  const int level = opening ? opening->NeedLevel : 1;
  _textLevel->SetText(std::to_string(level));
  I2Format(_textLevelDesc, "UIBotanicGarden_Desc_01", level);
}

}  // namespace Vestra
