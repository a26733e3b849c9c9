/*
 * Plays a story as a growing list of rows in which the newest row decides when the next one comes.
 * The popup's Reload fetches the rows reached so far, and GetCellView hands each to a cell, whose
 * Fill shows it as a line, a choice, a quest or a custom cell. A finished line calls
 * TryPassToNext, which moves the story on and reloads, so the loop runs by itself until a choice,
 * a quest or the unsolved puzzle stops it, or the end leads to EndStory. Cells are reused, so a
 * new row must first stop what the old one left running.
 */
#include "lobby/story_events/dialogue/event_dialogue_popup.h"

#include "core/widgets/lists/scroll_followers.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/text_writer.h"
#include "lobby/events/event_widgets.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/story_events/dialogue/fortress_puzzle.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/board/board_messages.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/presses.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "ui/screens/screen_controller.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(EventDialogueItemView) {
  BASE(ListCell);
  FIELDS(_imgProfile, _eventQuestReward, _textDialogue, _textQuestDialogue, _textSelectorDialogue, _goDefault,
         _goQuest, _goSelector, _goProfile, _goQuestItems, _goBubbleArrowList, _goCustomList);
  FIELDS(_questInfos, _questCompleteInfos, _questSelectInfos, _btnComplete, _btnCantComplete,
         CanEarnEventPointsObjView, delaySec);
}
DESCRIBE(EventDialoguePopup) {
  BASE(BasePopup);
  FIELDS(_uiItemLeft, _uiItemRight, _uiItemSeparator, _uiItemDescriptSeparator, _uiItemCustom, _scroller,
         _enhancedScrollbar);
}
DESCRIBE(CityManDialoguePopup) {
  BASE(EventDialoguePopup);
  FIELDS(_btnInfo);
}

namespace {

bool IsOfFortress(const GDELocalEventDialogueQuestData& row) {
  return row.LocalEventKey == NameOf(LocalEvent::Fortress);
}

void SetActiveIfAny(const Ref<SceneObject>& object, bool isActive) {
  if (object) object->SetActive(isActive);
}

Task<> ScaleStep(Ref<SceneObject> face, float scale) {
  if (!face) co_return;
  StopTweens(face);
  co_await ScaleTo(*face, scale, 0.25f).Ended();
}

}  // namespace

// --- A row

void EventDialogueItemView::OnWake() {
  if (_btnCantComplete) _btnCantComplete->OnClick.Add(this, [this] { _uiViewEventDialogue->Hide(); });
  if (!_btnComplete) return;
  _btnComplete->OnClick.Add(this, [this] {
    if (TryCompleteQuest()) PlaySfx(SFX::xu_shiming_wanquande);
  });
}

// A reused cell may still play the effect of its former row, which would end by filling the cell
// again, so it is cut first. Fill can't do this itself, because TurnIntoLine calls it from within
// effect_.
void EventDialogueItemView::SetView(EventDialoguePopup& popup, const StoryRow& row) {
  if (effect_) effect_->Cut();
  _uiViewEventDialogue = popup;
  _data = row;
  Fill(false);
}

void EventDialogueItemView::Fill(bool forceWriting) {
  // The former row's wait could otherwise still move the story on.
  if (_delayTimer) _delayTimer->Cut();
  if (_textWriter) _textWriter->Init();
  if (_data->Type == CustomCell) return ShowCustom();
  if (!_textDialogue) return PassInNextFrame();

  using enum DialogueQuestType;
  const DialogueQuestType mode = story_->IsOpenOption(*_data)             ? Selector
                                 : _data == story_->GetCurrentQuestData() ? Quest
                                                                          : Default;
  for (const auto& [face, faceMode] :
       {std::pair(_goDefault, Default), {_goSelector, Selector}, {_goQuest, Quest}}) {
    if (!face) continue;
    // TurnIntoLine shrinks a face to 0, and a reused cell must not inherit that.
    StopTweens(face);
    face->SetLocalScale(Vector3::One);
    face->SetActive(faceMode == mode);
  }
  ShowSpeaker();
  // Set before the Show call, since Type runs its callback at once when there is no text; set
  // afterwards, it would block the choice for good.
  IsFXProgressing = true;
  mode == Selector ? ShowChoice() : mode == Quest ? ShowQuest() : ShowLine(forceWriting);
}

void EventDialogueItemView::ShowSpeaker() {
  if (_imgProfile) {
    _imgProfile->SetView(_data->Actor, _data->ActorNameKey, ExpressionOf(*_data, _data->Expression));
    _imgProfile->SetColor(true);
  }
  // Only the first of several rows by one speaker has the portrait and the arrow; GetCellViewSize
  // makes the later ones lower to match.
  const bool isNewSpeaker =
      !LocalEventDialogueController::IsSameActor(_data, story_->GetPreviousData(*_data));
  SetActiveIfAny(_goProfile, isNewSpeaker);
  SetActiveAll(_goBubbleArrowList, isNewSpeaker);
}

// A quest that is done is a line too.
void EventDialogueItemView::ShowLine(bool forceWriting) {
  SetActiveIfAny(_goQuestItems, _data->IsQuest());
  ShowEach(_questCompleteInfos, QuestNeeds(*_data).Items(),
           [](auto& view, const QuestItem& need) { view.SetCompletedView(need); });
  // An old row gets its text at once. The current row types, waits delaySec and passes on. A row
  // forced by TurnIntoLine that is no longer current types too, but then only reloads, since the
  // story has already moved past it.
  const bool isCurrent = IsCurrent();
  if (!isCurrent && !forceWriting) return _textDialogue->SetText(I2Format(_data->DescriptionKey));
  const auto goOn = [this, isCurrent] {
    IsFXProgressing = false;
    if (!isCurrent) return _uiViewEventDialogue->ReloadData();
    if (IsCurrent()) _uiViewEventDialogue->TryPassToNext();  // else the story has gone on without this cell
  };
  Type(_textDialogue, _data->DescriptionKey,
       {this, [this, goOn] { _delayTimer = InSeconds(delaySec, this, goOn); }});
  PlayVoice();
}

void EventDialogueItemView::ShowChoice() {
  SetActiveIfAny(_goProfile, false);
  Type(_textSelectorDialogue, _data->TitleKey, {this, [this] { IsFXProgressing = false; }});
  ShowEach(_questSelectInfos, story_->GetSelectableDatas(_data->Index),
           [](auto& view, const StoryRow& option) { view.SetData(option); });
}

void EventDialogueItemView::ShowQuest() {
  SetText(GetPoint());
  ShowEach(_questInfos, QuestNeeds(*_data, std::nullopt).Items(),
           [](auto& view, const QuestItem& need) { view.SetView(need); });
  const bool isComplete = LocalEventDialogueController::IsCompletableQuest(*_data);
  if (_btnComplete) _btnComplete->Object().SetActive(isComplete);
  if (_btnCantComplete) _btnCantComplete->Object().SetActive(!isComplete);
  Type(_textQuestDialogue, _data->TitleKey, {this, [this] { IsFXProgressing = false; }});
  if (_eventQuestReward) _eventQuestReward->SetData(_data);
  PlayVoice();
}

// The fortress' story waits here until its puzzle is solved.
void EventDialogueItemView::ShowCustom() {
  if (!IsOfFortress(*_data)) return PassInNextFrame();
  const bool isSolved = FortressPuzzleView::IsSolved();
  _goCustomList.at(0)->SetActive(!isSolved);
  _goCustomList.at(1)->SetActive(isSolved);
  // While the puzzle is unsolved nothing here moves the story. The update makes the puzzle's hint
  // look again, and the reload after solving brings a cell back here to pass.
  isSolved ? PassInNextFrame() : Publish(FortressTutorialUpdate{});
}

void EventDialogueItemView::PassInNextFrame() {
  // Put off by a frame because Fill runs while the list is being served its cells: a ReloadData
  // made then could find _isReloading still set and be dropped.
  if (IsCurrent()) _delayTimer = InNextFrame(this, [this] { _uiViewEventDialogue->TryPassToNext(); });
}

// With nothing to type it is done at once.
void EventDialogueItemView::Type(const Ref<Text>& label, const std::string& term, Callback<> onTyped) {
  // A missing label still runs onTyped, or the story would stall at this cell.
  if (label) label->SetText("");
  if (!label || term.empty()) return onTyped();
  _textWriter = New<TextWriter>();
  _textWriter->StartWriter(*label, I2Format(term), TheDialogues().TextSpeed, std::move(onTyped));
}

void EventDialogueItemView::PlayVoice() const {
  if (!_data->VoiceKey.empty() && AppUtils::CheckI2Key(_data->VoiceKey))
    GameSoundController::Instance->PlayVoice(I2Format(_data->VoiceKey));
}

int EventDialogueItemView::GetPoint() {
  const auto source =
      IsOfFortress(*_data) ? EventPointEarnedCategory::Fortress_Task : EventPointEarnedCategory::CityMan_Task;
  return LobbyEventController::GetCurrentEvents(source).empty()
             ? 0
             : LocalEventDialogueController::GetQuestEventPoints(_data);
}

void EventDialogueItemView::SetText(int point) {
  if (CanEarnEventPointsObjView) CanEarnEventPointsObjView->SetText(point);
}

bool EventDialogueItemView::TryCompleteQuest() {
  // Row and place are taken before CompleteQuest, so the points belong to this quest and start
  // from its button even if the cell changes meanwhile.
  const StoryRow quest = _data;
  const Vector3 place = (_btnComplete ? _btnComplete->Object() : Object()).Position();
  if (!story_->CompleteQuest(*quest)) return false;
  if (_eventQuestReward) _eventQuestReward->ShowGetFX();
  LobbyEventController::Instance->AddCurrentEventPoint(
      LocalEventDialogueController::GetQuestEventPoints(quest), quest->Index, place,
      EventPointEarnedCategory::CityMan_Task);
  effect_ = StartGetRewardFX().OwnedBy(this);
  return true;
}

void EventDialogueItemView::OnSelectButtonClicked(const StoryRow& option) {
  if (IsFXProgressing) return;
  // The cell becomes the chosen row now; TurnIntoLine later fills it from _data and so types the
  // chosen line.
  _data = option;
  story_->Choose(*option);
  effect_ = StartSelectFX(option->SelectableIndex).OwnedBy(this);
}

Task<> EventDialogueItemView::StartGetRewardFX() { return TurnIntoLine(_goQuest, 1.2f); }

Task<> EventDialogueItemView::StartSelectFX(int index) {
  IsFXProgressing = true;
  // The chosen option's effect isn't awaited, while the others fade one after another. Of three
  // with index 1, option 0 fades, then 1 starts and 2 fades beside it, and then the whole face
  // shrinks.
  for (int i = 0; i < std::ssize(_questSelectInfos); ++i) {
    if (i == index) {
      _questSelectInfos[i]->StartSelectFX();
    } else if (_questSelectInfos[i]->IsActive()) {
      co_await _questSelectInfos[i]->StartUnselectFX();
    }
  }
  co_await TurnIntoLine(_goSelector, 1.1f);
}

Task<> EventDialogueItemView::TurnIntoLine(Ref<SceneObject> face, float swell) {
  IsFXProgressing = true;
  co_await ScaleStep(face, swell);
  co_await ScaleStep(face, 0);
  Fill(true);
  // Fill has just put the face back to full size; without this the line would flash up before it
  // grows.
  if (_goDefault) _goDefault->SetLocalScale({});
  co_await ScaleStep(_goDefault, 1.2f);
  co_await ScaleStep(_goDefault, 1);
  IsFXProgressing = false;
}

// --- The popup

void EventDialoguePopup::Construct() {
  _scroller->SetSource(this);
  if (_enhancedScrollbar) _enhancedScrollbar->Init(*_scroller);
}

void EventDialoguePopup::OnStartShow() {
  // Place 0 means the story has not begun. The first index must be saved before ReloadData asks
  // for the rows reached so far.
  if (story_->Place() == 0) story_->Saved().SetDialogueID(story_->GetFirstIndex());
  BasePopup::OnStartShow();
  ReloadData();
}

void EventDialoguePopup::OnStartHide() {
  // Otherwise a reload cut short by closing, or the one that ended the story, would block
  // reloading at the next showing.
  _isReloading = _reloadComplete = false;
  BasePopup::OnStartHide();
}

void EventDialoguePopup::TryPassToNext() {
  if (story_->TryPassToNextIndex()) ReloadData();
}

void EventDialoguePopup::ReloadData() {
  // Calls made during a reload join it: three while GetReward is open lead to one Reload, which
  // reads the story only after that wait.
  if (!std::exchange(_isReloading, true)) Reload().OwnedBy(this);
}

Task<> EventDialoguePopup::Reload() {
  _reloadComplete = false;
  co_await _viewManager->WaitUntilHide("GetReward");
  // _isReloading stays set on this way out, so no later call can start EndStory again while the
  // popup is shown.
  if (IsShown() && story_->IsReachToMax()) co_return co_await EndStory();
  if (IsShown()) {
    _currentDatas = story_->GetProgressDialogueQuests();
    _scroller->ReloadData(_currentDatas.empty() ? 0 : 1);
  }
  _isReloading = false;
}

Task<> EventDialoguePopup::EndStory() {
  constexpr int expOfWholeStory = 1000;
  events_->AddEventXp(expOfWholeStory);
  SaveEverywhere();  // from now on its prize is due, whenever he comes for it
  co_await Seconds(_completeDelay);
  IsOpen() ? Hide() : _viewManager->Remove(*View);  // it may have been closed or covered meanwhile
  ScreenController::Instance->Transition(ScreenState::Lobby,
                                         {this, [this] { events_->ShowEventEndPopup(); }});
}

Task<> EventDialoguePopup::WaitUntilReload() {
  // This frame gives a Reload just asked for time to clear the flag left by the last one. The wait
  // also ends when the popup is hidden, so callers must ask IsShown again.
  co_await NextFrame();
  co_await Until([this] { return _reloadComplete || !IsShown(); });
  co_await NextFrame();
}

Ref<EventDialogueItemView> EventDialoguePopup::GetLastDialogueItem() const {
  const Ref<ListCell> cell = _scroller->CellAt(static_cast<int>(_currentDatas.size()) - 1);
  return cell ? cell->Object().Find<EventDialogueItemView>() : nullptr;
}

Task<> EventDialoguePopup::CompleteWhenShown(StoryRow quest) {
  co_await WaitUntilReload();
  // The order of the tests matters: back() may be read only once a last cell is known to exist. If
  // another row is the newest by now, nothing is handed in.
  if (IsShown() && GetLastDialogueItem() && _currentDatas.back() == quest)
    GetLastDialogueItem()->TryCompleteQuest();
}

// A description or custom row whose original is not set falls back to the separator.
EventDialoguePopup::Look EventDialoguePopup::LookOf(const GDELocalEventDialogueQuestData& row) const {
  if (row.Type == SpokenLine)
    return row.CharacterPos == 0 ? Look{_uiItemLeft, "UILeftEventDialogue_"}
                                 : Look{_uiItemRight, "UIRightEventDialogue_"};
  if (row.Type == Description && _uiItemDescriptSeparator) return {_uiItemDescriptSeparator, "Description_"};
  if (row.Type == CustomCell && _uiItemCustom) return {_uiItemCustom, "Custom_"};
  return {_uiItemSeparator, "Separator_"};
}

float EventDialoguePopup::GetCellViewSize(RecyclingList&, int index) {
  const StoryRow& row = _currentDatas.at(index);
  const float height = RectTransform::Of(LookOf(*row).original->Object()).Height();
  const bool isWaiting = row->IsQuest() && row->Index == story_->Place();
  switch (row->Type) {
    case SpokenLine: {
      // Two options add 2 * 140 - 125 = 155 to the height, three add 295.
      if (story_->IsOpenOption(*row))
        return height + story_->GetSelectableDatas(row->Index).size() * 140 - 125;
      // A line of 200 by the same speaker as the row before becomes 149.5 high, or 229.5 while it
      // is a quest still to be done.
      const bool goesOn =
          index > 0 && LocalEventDialogueController::IsSameActor(row, _currentDatas[index - 1]);
      return height - (goesOn ? 50.5f : 0) + (isWaiting ? 80 : 0);
    }
    case Description:
      return height + (isWaiting ? 180 : 0);
    case CustomCell:
      // This height changes when the puzzle is solved, so the list must be reloaded then; the
      // puzzle's Hide does it.
      return height + (IsOfFortress(*row) && FortressPuzzleView::IsSolved() ? 540 : 0);
    default:
      return height;
  }
}

ListCell& EventDialoguePopup::GetCellView(RecyclingList& list, int index) {
  const auto [original, name] = LookOf(*_currentDatas.at(index));
  EventDialogueItemView& cell = list.TakeCell(original);
  cell.Object().SetName(Format("{}{}", name, index));
  cell.SetView(*this, _currentDatas[index]);
  _reloadComplete = true;
  // Scrolling may have taken away the cell whose effect would have brought the next row.
  if (_currentDatas.back()->Index != story_->Place()) InNextFrame(this, [this] { ReloadData(); });
  return cell;
}

void CityManDialoguePopup::Construct() {
  // One second instead of the default two before EndStory closes the popup.
  _completeDelay = 1;
  _btnInfo->OnClick.Add(this, [] { UIViewController::ShowView("TutorialEventCityManComplete"); });
  EventDialoguePopup::Construct();
}

}  // namespace Vestra
