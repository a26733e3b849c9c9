/*
 * Draws the entries of an event calendar and answers taps on them. SetView stores the event and
 * the item, then calls Redraw; for a group, the base class fetches its progress and passes it to
 * the virtual methods that set the look. The Christmas entry handles features itself and hands
 * groups on to the base class. Drawing also fills unlock_, which the info button and the taps on
 * features read later, so an entry has to be drawn before it is used. Whatever opens another view
 * leaves the calendar first.
 */
#include "lobby/events/calendar/calendar_entries.h"

#include "core/reactive/click_streams.h"
#include "core/widgets/bubbleup_notice.h"
#include "core/widgets/hold_buttons.h"
#include "lobby/events/booster/booster_views.h"
#include "lobby/events/calendar/calendar_popup.h"
#include "lobby/events/shop/shop_popups.h"
#include "lobby/events/shop/shop_progress.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "platform/draw/sprite.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/quest_tables.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(CalendarGroupEntry) {
  BASE(Component);
  FIELDS(_images, _sliderLobbyEventShop, _btnTouch, _sprites);
}
DESCRIBE(LobbyEventCalendarItemView) {
  BASE(CalendarGroupEntry);
  FIELDS(_goGroupList, _goProgress, _goUpdatePreview, _goOpenDate, _goLock, _goLockUpdate, _redDot,
         _goButtonEnd, _textNames, _textOpenDate, _textOpenDateLocked, _textUpdateLocked, Btn_Info);
}
DESCRIBE(ItemUnlockDescLobbyEventCalendarView) {
  BASE(Component);
  FIELDS(_goClear, _textDescToUnlock);
}
DESCRIBE(UnlockDescLobbyEventCalendarView) {
  BASE(Component);
  FIELDS(_toUnlockDescObj);
}

namespace {

void Notice(std::string_view term, const std::string& value = {}) {
  BubbleupNoticeView::Toast(I2Format(term, value));
}

}  // namespace

// --- Any group

void CalendarGroupEntry::OnWake() {
  UniRxAssistant::OnClickSoundAsObservable(*_btnTouch).Subscribe(this, [this] { OnTouched(); });
}

void CalendarGroupEntry::SetView(LobbyEvent lobbyEvent, LobbyEventCalendarItemData data) {
  _lobbyEvent = lobbyEvent;
  _data = std::move(data);
  Redraw();
}

void CalendarGroupEntry::Redraw() {
  const ProgressType progress = _lobbyEventManager->GetProgressType(_lobbyEvent, _data.key);
  // Such a group is only logged: its pictures, progress marks and slider are not updated.
  if (progress == ProgressType::None)
    return AppUtils::Error(Format("Event:{}, group:{} progress is strange", ToText(_lobbyEvent), _data.key));
  for (const auto& image : _images) image->SetSprite(_sprites[_data.key]);
  SetProgressObjects(progress);
  SetShopGroupView(progress);
  if (!_sliderLobbyEventShop) return;
  _sliderLobbyEventShop->SetGroup(_data.key);
  _sliderLobbyEventShop->SetSlider(_lobbyEvent);
}

UnlockInfo CalendarGroupEntry::GroupUnlockInfo() const {
  // The first group has none before it. It then counts as having enough bought there, and its
  // empty beforeAreaName keeps the second line of the description hidden.
  const auto previous = _lobbyEventManager->GetPreviousGroupKey(_lobbyEvent, _data.key);
  const auto header = LobbyEventController::GetShopGroupData(_lobbyEvent, _data.key);
  return {
      .isCompleteQuests = LobbyEventController::AreCompleted(header->NeedCompleteQuest),
      .currentAreaName = GroupName(_data.key),
      .maxClearBeforeShop = !previous || _lobbyEventManager->HasBoughtEnoughForNext(_lobbyEvent, *previous),
      .beforeAreaName = previous ? GroupName(*previous) : ""};
}

std::string CalendarGroupEntry::OpenDate() const {
  return MonthAndDay(TheSave().LobbyEventLocal->GetShopGroupData(NameOf(_lobbyEvent), _data.key)->OpenTime);
}

void CalendarGroupEntry::OnTouched() {
  // Asks for the progress again at each tap, so a group that has opened or closed since it was
  // drawn is treated by its present state.
  switch (_lobbyEventManager->GetProgressType(_lobbyEvent, _data.key)) {
    case ProgressType::Progress:
      return OpenGroup();
    case ProgressType::UpdatePreview:
      return Notice("Tooltip_UpdateScheduled");
    case ProgressType::OpenScheduled:
      return Notice("Tooltip_OpenScheduledOn", OpenDate());
    case ProgressType::Locked: {
      // Unfinished quests are named first. Once they are done, what still locks the group is the
      // shopping in the group before, so the notice names that one.
      const UnlockInfo lock = GroupUnlockInfo();
      if (lock.isCompleteQuests) return Notice("Tooltip_BuyTargetEventShop", lock.beforeAreaName);
      return Notice("Tooltip_HaveToClearArea", lock.currentAreaName);
    }
    case ProgressType::None:
      return;
  }
}

ObjectRef CalendarGroupEntry::Picture() const { return _images.at(0)->Object(); }

Task<> CalendarGroupEntry::StartUnlockFXAsync() {
  if (!_data.feature) {
    // The entry is put back to its locked look, so that the Redraw at the height of the swelling
    // visibly unlocks it. Features skip this block and have no opening to save.
    SetProgressObjects(ProgressType::Locked);
    // Saved before the first wait, so the opening is kept even if the animation does not run to
    // its end.
    TheSave().LobbyEventLocal->SetShopGroupOpened(LobbyEventKey(_lobbyEvent), _data.key,
                                                  LobbyEventController::GroupUnlocked);
  }
  const ObjectRef picture = Picture();
  // A tween left from before would pull against the new one, and the swelling has to start from
  // size 1.
  StopTweens(picture);
  picture->SetLocalScale(Vector3::One);
  co_await ScaleTo(*picture, 1.2f, 0.25f).Ended();
  // Comes between the two scalings, so the new look appears while the picture is largest.
  Redraw();
  co_await ScaleTo(*picture, 1, 0.25f).Ended();
}

// --- At Christmas

void LobbyEventCalendarItemView::OnWake() {
  // Connects the touch button; without this call the entry would show but not react to taps.
  CalendarGroupEntry::OnWake();
  Btn_Info->DoWhenPressed.Add(this, &LobbyEventCalendarItemView::OnInfoPressed);
}

LobbyEventCalendarPopup& LobbyEventCalendarItemView::Calendar() const {
  // The result is used without a check, so an entry must stand somewhere below a calendar popup.
  // Inactive ones are found too, which matters after Close.
  return *Object().FindAbove<LobbyEventCalendarPopup>(Inactive::Include);
}

ObjectRef LobbyEventCalendarItemView::Picture() const {
  // The feature's number is the index: WinterFlowers takes picture 0 and SeasonPass picture 1. A
  // picture missing from the list makes at() throw.
  return _data.feature ? _goGroupList.at(std::to_underlying(*_data.feature)) : CalendarGroupEntry::Picture();
}

void LobbyEventCalendarItemView::Redraw() {
  // Everything optional is hidden first, because an entry may be drawn again with other data and
  // the paths below mostly switch things on.
  ShowIf(_goGroupList, false);
  ShowIf(_images, !_data.feature);
  ShowIf(std::vector{_goLockUpdate, _redDot, _goButtonEnd}, false);
  ShowIf(std::vector{_textOpenDateLocked, _textUpdateLocked}, false);
  if (!_data.feature) return CalendarGroupEntry::Redraw();

  // No mark stands for None, so this hides all four of them.
  SetProgressObjects(ProgressType::None);
  ShowIf(Picture(), true);
  if (_data.feature == LobbyEventCalendarItemData::Feature::WinterFlowers) return SetWinterFlowersView();
  SetSeasonPassView();
}

void LobbyEventCalendarItemView::SetName(const std::string& term) const {
  for (const TextRef& text : _textNames) I2Format(text, term);
}

// At most one of the four marks is visible afterwards, since each is tied to a different progress.
void LobbyEventCalendarItemView::SetProgressObjects(ProgressType progress) {
  ShowIf(_goProgress, progress == ProgressType::Progress);
  ShowIf(_goUpdatePreview, progress == ProgressType::UpdatePreview);
  ShowIf(_goOpenDate, progress == ProgressType::OpenScheduled);
  ShowIf(_goLock, progress == ProgressType::Locked);
}

void LobbyEventCalendarItemView::SetShopGroupView(ProgressType progress) {
  SetName("NameKey_" + _data.key);
  // The info button is offered only while the group is still closed to the player and there are
  // conditions to explain.
  ShowIf(Btn_Info, progress == ProgressType::OpenScheduled || progress == ProgressType::Locked);
  if (progress == ProgressType::OpenScheduled)
    I2Format(_textOpenDate, "UIChristmasCalendar_OpenDate", OpenDate());
  unlock_ = GroupUnlockInfo();
  // The dot depends on what can be bought now, whatever the progress is.
  ShowIf(_redDot, !_lobbyEventManager->GetPurchasableShopList(_lobbyEvent, _data.key).empty());
}

void LobbyEventCalendarItemView::SetWinterFlowersView() {
  // Only the first two fields are given. The others keep their defaults, which mean that no group
  // comes before.
  unlock_ = {LobbyEventController::AreCompleted({LobbyEventChangeablesButton::FlowerGardenQuest}),
             I2Format("QuestTitle_FlowerGarden")};
  SetName("NameKey_WinterFlowers");
  ShowIf(_goLock, !unlock_.isCompleteQuests);
  ShowIf(Btn_Info, !unlock_.isCompleteQuests);
}

void LobbyEventCalendarItemView::SetSeasonPassView() {
  const GDESeasonPassData& season = *SeasonPassData::GetData();
  // The quest may have no row; the area name is then left empty.
  const auto quest = QuestData::GetData(season.ConditionQuest);
  unlock_ = {LobbyEventController::AreCompleted({season.ConditionQuest}),
             quest ? I2Format(quest->Title) : ""};
  const bool isComing = AppUtils::GetGameTime() < season.GetStartDate();
  // The lock ends with the season: after the end date, unfinished quests no longer show it. Before
  // the start both flags can be true, and then the date and the lock appear together.
  const bool isLocked = !unlock_.isCompleteQuests && AppUtils::GetGameTime() <= season.GetEndDate();
  if (isComing)
    I2Format(_textOpenDateLocked, "UIChristmasCalendar_OpenDate", MonthAndDay(season.GetStartDate()));
  SetName("UIItemCalendar_SeasonPassOn");
  ShowIf(_textUpdateLocked, !isComing);
  ShowIf(_textOpenDateLocked, isComing);
  ShowIf(_goLockUpdate, isComing);
  ShowIf(_goLock, isLocked);
  ShowIf(Btn_Info, isComing || isLocked);
  // The end sign is what remains: the season has started, nothing locks it, and the pass is still
  // not enabled.
  ShowIf(_goButtonEnd, !isComing && !isLocked && !SeasonPassController::Instance->IsEnableSeasonPass().Get());
}

void LobbyEventCalendarItemView::TouchSeasonPass() {
  const GDESeasonPassData& season = *SeasonPassData::GetData();
  // The checks go from the date to the end of the season to the quests, and the first that fails
  // gives the one notice shown.
  if (AppUtils::GetGameTime() < season.GetStartDate())
    return Notice("Tooltip_OpenScheduledOn", MonthAndDay(season.GetStartDate()));
  // Both must hold. A player whose first access lies before the end gets past this even when the
  // lobby icon is gone.
  if (!SeasonPassController::Instance->IsShowLobbyIcon() && TheSave().FirstAccessDate > season.GetEndDate())
    return Notice("Tooltip_EventEndDesc");
  if (!unlock_.isCompleteQuests) return Notice("Tooltip_HaveToClearArea", unlock_.currentAreaName);
  LeaveCalendar();
  UIViewController::ShowView(SeasonPassStepController::ViewName);
}

void LobbyEventCalendarItemView::OnTouched() {
  if (!_data.feature) {
    CalendarGroupEntry::OnTouched();
  } else if (_data.feature == LobbyEventCalendarItemData::Feature::WinterFlowers) {
    TouchWinterFlowers();
  } else {
    TouchSeasonPass();
  }
  // Runs after every branch, also when the touch has just closed the calendar.
  Calendar().HideInfoBg();
}

void LobbyEventCalendarItemView::LeaveCalendar() const {
  Calendar().Close();
  Calendar().ClearStack();
}

void LobbyEventCalendarItemView::OpenGroup() {
  LeaveCalendar();
  if (_lobbyEvent != LobbyEvent::Christmas_0) return;
  UIViewController::GetView<ChristmasShopPopup>(ChristmasShopPopup::ViewName)->TryShowAsync(true, _data.key);
}

void LobbyEventCalendarItemView::TouchWinterFlowers() {
  if (!unlock_.isCompleteQuests) return Notice("Tooltip_HaveToClearArea", unlock_.currentAreaName);
  // Outside the time for earning points the tap is ignored without a notice, and the calendar
  // stays open.
  if (!LobbyEventController::CanEarnEventPoint(_lobbyEvent)) return;
  LeaveCalendar();
  UIViewController::ShowView("ChristmasBooster");
}

// A tap is too short for a press, and with a mouse nobody would think of holding: its release shows it too.
void LobbyEventCalendarItemView::OnInfoPressed(bool isPressed) {
  Calendar().HideInfoBg();
  // The description is placed at the button and filled from unlock_, as it was at the last
  // drawing.
  Calendar().ShowInfoView(Btn_Info->Object().Position(), unlock_);
  OnOffFromItems(true);
  // Only a release starts the countdown: pressed at 0 and let go after 1 second, the description
  // goes at 4. This must follow OnOffFromItems(true), which would cut the new timer.
  if (!isPressed) infoBtnTimer = After(3).Subscribe(this, [this] { OnOffFromItems(false); });
}

void LobbyEventCalendarItemView::OnOffFromItems(bool onOff) {
  // Drops a hiding that is still due, or an earlier release would close a description that has
  // just been shown again.
  if (infoBtnTimer) infoBtnTimer->Cut();
  Calendar().SetInfoShown(onOff);
}

void ItemUnlockDescLobbyEventCalendarView::SetText(std::string_view key, const std::string& area) const {
  I2Format(_textDescToUnlock, key, area);
}

void UnlockDescLobbyEventCalendarView::ShowInfoView(const UnlockInfo& info) const {
  // The list needs at least two lines, quests first and the group before second; at() throws if
  // one is missing.
  const auto &own = _toUnlockDescObj.at(0), &before = _toUnlockDescObj.at(1);
  own->SetClear(info.isCompleteQuests);
  own->SetText("Tooltip_DescToUnlockEventShop1", info.currentAreaName);
  // The hidden line is still filled in below, which does no harm and saves a second branch.
  ShowIf(before, !info.beforeAreaName.empty());
  before->SetClear(info.maxClearBeforeShop);
  before->SetText("Tooltip_DescToUnlockEventShop2", info.beforeAreaName);
}

}  // namespace Vestra
