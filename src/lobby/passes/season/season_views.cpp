/*
 * Connects the season to the shared pass widgets and provides the buttons that lead to its board,
 * steps and orders. SeasonPassSource answers for the pass by asking the two season controllers,
 * and merges their changes into one stream. The step row reads its state from the step controller
 * and unlocks through it, while the steps popup adds the showing of a decoration to the shared
 * guide. The buttons subscribe to the season's state to decide whether they are visible and what
 * number they carry.
 */
#include "lobby/passes/season/season_views.h"

#include "lobby/events/story_waits.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/panel/board_buttons.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "merge/quests/list/quest_parts.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/button.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SeasonPassSource) { BASE(PassSource); }
DESCRIBE(SeasonStepPopup) {
  BASE(PassPopup);
  OPERATIONS(TestMoveTo);
}
DESCRIBE(SeasonStepMissionView) {
  BASE(PassStepWidget);
  FIELDS(_needItems, _sliderSeasonExp, _textLevel, _goCheck, _goLock, _buttonUnlock, _buttonPlay);
}
DESCRIBE(ButtonMoveToMissionGameSeason) { BASE(LobbyColumnButton); }
DESCRIBE(StepSeasonButton) { BASE(LobbyColumnButton); }
DESCRIBE(QuestSeasonButton) {
  BASE(Component);
  FIELDS(_goCount, _textCount);
}

// --- The pass

PassTrack SeasonPassSource::Track() const { return _seasonPassStepManager->Track(); }
int SeasonPassSource::Exp() const { return _seasonPassManager->CurrentExp().Get(); }
int SeasonPassSource::OpenStep() const { return _seasonPassStepManager->UnlockStep(); }
TimeSpan SeasonPassSource::RemainTime() const { return _seasonPassManager->GetRemainTime(); }
void SeasonPassSource::Accept(PassSlot slot) { _seasonPassStepManager->AcceptReward(slot.step, slot.isVip); }
void SeasonPassSource::Settle() { _seasonPassStepManager->TryStartPastRewards(); }
std::string SeasonPassSource::ShopKey() const { return std::string(SeasonPassController::ShopKey); }
bool SeasonPassSource::IsRunning() const { return _seasonPassManager->IsEnableSeasonPass().Get(); }
std::string SeasonPassSource::PopupName() const { return std::string(SeasonPassStepController::ViewName); }

bool SeasonPassSource::HasNews() const {
  // An open step that still waits for its items is no news; one that can be unlocked now is, and
  // so is a gift that can be taken now.
  return _seasonPassStepManager->CanUnlockNext() || _seasonPassStepManager->RewardAvailable();
}

UnreceivedPassRewards SeasonPassSource::Unreceived() const {
  return _seasonPassStepManager->GetAllUnreceivedRewards();
}

SignalStream SeasonPassSource::Sources() const {
  // What the overrides above are worked out from has to be merged here, or listeners miss its
  // changes. ObservableCheckQuest brings in UnlockStep and the board's items; the remaining time
  // sends no signal.
  return Merge(_seasonPassManager->CurrentExp().Values().Signal(),
               _seasonPassManager->IsVip().Values().Signal(),
               _seasonPassManager->IsEnableSeasonPass().Values().Signal(),
               _seasonPassStepManager->ObservableCheckQuest(), Track().received.Changes().Signal(),
               Track().receivedVip.Changes().Signal());
}

void SeasonStepPopup::OnGuideBegins(const UnreceivedPassRewards& gifts) {
  PassPopup::OnGuideBegins(gifts);
  // The base call settles the gifts, but that does nothing while the season's event can still earn
  // points. An empty list afterwards shows that they were paid. The argument was filled before
  // that and still names the decoration.
  const bool wasPaid = Pass().Unreceived().slots.empty();
  if (!wasPaid || gifts.lobbyObject.empty()) return;
  // A task is started only if no name was waiting. If a second decoration comes while the first
  // task still waits, it replaces the name, and that task shows the newer one.
  if (std::exchange(_receivedLobbyObject, gifts.lobbyObject).empty()) TryShowLobbyObjectView().OwnedBy(this);
}

Task<> SeasonStepPopup::TryShowLobbyObjectView() {
  co_await WaitForPopups();
  ScreenController::Instance->Transition(ScreenState::Lobby);
  co_await WaitForLobby();
  // The name is taken after both waits, so the latest one counts. Emptying it lets the next
  // decoration start a new task.
  if (const auto decoration = LobbyObjectController::IsLobbyObject(std::exchange(_receivedLobbyObject, "")))
    co_await LobbyObjectController::Instance->TrySetLobbyObject(decoration);
}

void SeasonStepPopup::TestMoveTo() {
  Steps().Object().Find<PassStepList>()->MoveToStep(Pass().OpenStep(), 1);
}

// --- The next step

void ShowSeasonNeeds(const std::vector<Ref<QuestNeedView>>& views, const std::vector<QuestItem>& needs) {
  // Runs over the views, so leftovers from an earlier step or order are hidden: with 3 views and 2
  // needs, the third goes. Needs beyond the number of views are not drawn.
  for (std::size_t i = 0; i < views.size(); ++i) {
    ShowIf(views[i], i < needs.size());
    if (i < needs.size()) views[i]->SetData(needs[i]);
  }
}

void SeasonStepMissionView::OnWake() {
  OnPassTap(*this, _buttonUnlock, {this, [this] { TryUnlock(); }});
  OnPassTap(*this, _buttonPlay, {this, [this] { Play(); }});
}

void SeasonStepMissionView::OnEnable() {
  PassStepWidget::OnEnable();
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  // A fade that is still running would work against this one on the same alpha.
  StopTweens(group);
  group->SetAlpha(0);
  FadeTo(*group, 1, 0.3f);
}

void SeasonStepMissionView::CanvasOut() {
  Object().SetActive(true);
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  // Activating the object may just have started the fade-in of OnEnable. It is stopped and the
  // alpha set to full, so that the fade-out starts from a visible row.
  StopTweens(group);
  group->SetAlpha(1);
  FadeTo(*group, 0, 1).OnCompleted(this, [this] { Object().SetActive(false); });
}

void SeasonStepMissionView::Redraw(const PassSource& pass) {
  const SeasonPassStepState state = _seasonPassStepManager->GetStepState(_step);
  const bool isLacking = state == SeasonPassStepState::CurrentLock;
  const bool isOpen = SeasonPassController::Instance->IsShowLobbyIcon();
  // At most one of these three is visible. A step that is already open, or lies beyond the next
  // one, shows none of them.
  ShowIf(_buttonUnlock, state == SeasonPassStepState::CurrentPossibleUnlock);
  ShowIf(_buttonPlay, isLacking && isOpen);
  ShowIf(_goLock, isLacking && !isOpen);

  // The check mark follows the experience and not the unlocking, so a step can carry it while its
  // items are still lacking.
  const bool isReached = _step <= pass.Track().reachedStep;
  _textLevel->SetText(std::to_string(_step));
  ShowIf(_goCheck, isReached);
  ShowIf(_sliderSeasonExp, !isReached);
  _sliderSeasonExp->SetTargetStep(_step);
  ShowSeasonNeeds(_needItems, SeasonPassStepController::GetNeedItemInfos(_step));
}

// In the list of orders its button only leads to the steps.
void SeasonStepMissionView::TryUnlock() {
  // The row is used in two places. Finding a PassStepList above it tells that it stands among the
  // steps and may unlock here.
  const Ref<PassStepList> list = Object().FindAbove<PassStepList>();
  if (!list) {
    UIViewController::Instance->HideAll();
    UIViewController::ShowView(SeasonPassStepController::ViewName);
    return;
  }
  // Copied because reloading the list may give this row another step before the list moves.
  const int step = _step;
  // The hold is tested first, so that no items are taken while the guide is running.
  if (Pass().IsHeld() || !_seasonPassStepManager->TryUnlockStep(step)) return;
  list->ReloadCurrent();
  list->MoveToStep(step, 1);
}

void SeasonStepMissionView::Play() {
  if (Pass().IsHeld()) return;
  // Closes whichever popup holds the row, the steps or the orders, before going to the board.
  Object().FindAbove<BasePopup>()->Close();
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::Season);
}

// --- Buttons

void ButtonMoveToMissionGameSeason::Construct() {
  // The first value is skipped, so that the button reacts to later ones.
  _seasonPassManager->IsEnableSeasonPass().Values().Skip(1).Subscribe(this, [this] { TrySetObject(); });
}

bool ButtonMoveToMissionGameSeason::CantEnable() { return !_seasonPassManager->IsEnableSeasonPass().Get(); }
DateTime ButtonMoveToMissionGameSeason::GetEndTime() { return _seasonPassManager->GetEndTime(); }

void ButtonMoveToMissionGameSeason::OnButtonClicked() {
  PlayClick();
  ButtonMoveToMissionGame::OnClicked(MergeBoardIdent::Season);
}

void StepSeasonButton::Construct() {
  // Listens to the whole pass and not just to its end, since taking a gift can also decide whether
  // the button stays.
  PassSource::Of(*this).Changes().Subscribe(this, [this] { TrySetObject(); });
}

bool StepSeasonButton::CantEnable() { return !_seasonPassManager->IsShowLobbyIcon(); }

void StepSeasonButton::OnButtonClicked() {
  PlayClick();
  UIViewController::ShowView(SeasonPassStepController::ViewName);
}

void QuestSeasonButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [] {
    // Read at the press, because the same button can be used on both screens and the presses are
    // counted apart.
    const bool isInLobby = ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby;
    if (isInLobby) CountPress(LobbyPress::Quest);
    if (!isInLobby) CountPress(BoardPress::Quest);
    PlayClick();
    UIViewController::ShowView("SeasonQuest");
  });
  // Tied to the component and not to its active time, since this has to switch the button on again
  // after hiding it.
  boards_->BoardIdent().Subscribe(this, [this](MergeBoardIdent board) {
    Object().SetActive(board == MergeBoardIdent::Season || board == MergeBoardIdent::None);
  });
  guide_->ObsPossibleQuestButton().Subscribe(this,
                                             [this](bool isPossible) { Object().SetActive(isPossible); });
}

void QuestSeasonButton::OnEnable() {
  const auto quests = SeasonPassQuestController::Instance;
  // Clears the old number until the first signal brings a new one.
  OnCount(0);
  // This subscription lasts while the button is active, so each OnEnable makes a new one.
  Merge(quests->ObservableCheckQuest(), PassSource::Of(*this).Changes())
      .Subscribe(TiesWhileActive(), [self = Ref(*this), quests] {
        // The flag adds one: 2 ready orders and a step that can be unlocked give 3.
        self->OnCount(quests->CompleteCount() + SeasonPassStepController::Instance->CanUnlockNext());
      });
}

void QuestSeasonButton::OnCount(int value) const {
  ShowIf(_goCount, value > 0);
  _textCount->SetText(std::to_string(value));
}

}  // namespace Vestra
