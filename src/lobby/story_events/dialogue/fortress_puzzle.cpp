/*
 * Runs the fortress puzzle from the event's saved custom keys, which tell for a piece whether it
 * has been laid. Opening goes from SetView through the Open animation to OnOpenEnd, which gives
 * the pieces their places; waiting ones jump there at once, but the last waits for a click. A
 * landing piece records itself as laid, and the last one also starts the celebration. Hiding the
 * puzzle then reloads the story, whose custom cell passes on once IsSolved is true. Badges and
 * hints keep no state of their own and look at the keys again at each signal.
 */
#include "lobby/story_events/dialogue/fortress_puzzle.h"

#include "core/reactive/click_streams.h"
#include "merge/board/board_messages.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "ui/behaviours/jump_move_item_view.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;
using Piece = FortressPuzzleItemView;

DESCRIBE(FortressPuzzleRectPosition) { BASE(Component); }
DESCRIBE(FortressPuzzleItemView) {
  BASE(Component);
  FIELDS(_dialgoueIndex, _itemType, _goFX, _btn, _uiItemJumpMove, _animation);
  OPERATIONS(OnAnimationEnd);
}
DESCRIBE(FortressPuzzleView) {
  BASE(Component);
  FIELDS(_btnHide, _btnHideBG, _goBG, _goFinalImage, _uiItemFortressPuzzles, _textDesc, _textLastDesc,
         _rectPosFortressPuzzles, _rectPosLastPuzzle, _rectPosBackButton, _openAnimator);
  OPERATIONS(OnStartCompleteEffect, OnCompleteEnd, Test_Effect);
}
DESCRIBE(FortressPuzzleOpenAnimator) {
  BASE(Component);
  FIELDS(_uiFortressPuzzle);
  OPERATIONS(OnOpenEnd);
}
DESCRIBE(FortressPuzzleRedBadget) {
  BASE(Component);
  FIELDS(_uiFortressPuzzle);
}
DESCRIBE(FortressCustomViewKeyChecker) { BASE(Component); }
DESCRIBE(TutorialFortressCustomKeyChecker) {
  BASE(Component);
  FIELDS(type, _uiFortressPuzzle);
}
DESCRIBE(FortressDialoguePopup) {
  BASE(EventDialoguePopup);
  FIELDS(_btnInfo, _btnHide, _btnPuzzle, _uiFortressPuzzle, _tutorialFortress);
}

namespace {

constexpr float betweenClicks = 0.25f;

EventDataLocal& Saved() { return LocalEventDialogueController::Instance->Saved(); }

bool IsHandedIn(ItemType piece) {
  return static_cast<bool>(LocalEventDialogueController::Instance->GetPastNeedItemData(piece));
}

bool IsLaid(ItemType piece) { return Piece::EffectTypeOf(piece) == Piece::EffectType::AfterEffect; }

SignalStream KeyChanges(const LocalEventDialogueController& story) {
  return story.Saved().CustomKeyList.Changes().GatherPerFrame();
}

}  // namespace

// --- A piece

Piece::EffectType Piece::EffectTypeOf(Vestra::ItemType piece) {
  // Without a matching key the answer is NotEffect, so IsWaiting is false for such a piece even if
  // it was handed in.
  for (const EffectType state : {EffectType::BeforeEffect, EffectType::AfterEffect}) {
    if (Saved().CheckCustomKeyValue(NameOf(piece), static_cast<int>(state))) return state;
  }
  return EffectType::NotEffect;
}

bool Piece::IsWaiting(Vestra::ItemType piece) {
  return IsHandedIn(piece) && EffectTypeOf(piece) == EffectType::BeforeEffect;
}

bool Piece::IsLast() const { return _itemType == FortressPuzzleView::LastPiece; }

void Piece::OnWake() {
  if (_btn) OnClickSoundAsObservable(*_btn, betweenClicks).Subscribe(this, &Piece::OnClicked);
}

void Piece::SetView(FortressPuzzleView& uiFortressPuzzle, int targetIndex) {
  _animation->SetEnabled(false);
  _uiFortressPuzzle = uiFortressPuzzle;
  _targetIndex = targetIndex;
  const bool isShown = IsHandedIn(_itemType) && Saved().ContainsCustomKey(NameOf(_itemType));
  Object().SetActive(isShown);
  if (_btn) _btn->SetEnabled(IsLast() && NeedToShowEffect());
  // A laid piece rests at its target, a waiting one jumps there, and the last waits at its start
  // for the click. With no place for its index, a piece stays where it is.
  const auto [start, target] = uiFortressPuzzle.GetRectPos(targetIndex, IsLast());
  if (!isShown || !target) return;
  if (!NeedToShowEffect()) return RestAt(*target);
  IsLast() ? RestAt(*start) : StartFX();
}

void Piece::OnClicked() {
  if (!IsLast() || !NeedToShowEffect()) return;
  // Until Land records it the piece still counts as waiting, so the test above would let a second
  // click restart the jump; the disabled button doesn't.
  _btn->SetEnabled(false);
  StartFX();
}

void Piece::RestAt(const FortressPuzzleRectPosition& place) {
  _uiItemJumpMove->StopMove();
  _goFX->SetActive(false);
  Object().SetPosition(place.Object().Position());
  Object().SetLocalScale(place.Object().LocalScale());
}

void Piece::StartFX() {
  const auto [start, target] = _uiFortressPuzzle->GetRectPos(_targetIndex, IsLast());
  RestAt(*start);
  _uiItemJumpMove->JumpMove(target->Object().Position(), 1.5f, {this, [this] { Land(); }});
}

void Piece::Land() {
  _goFX->SetActive(true);
  _animation->SetEnabled(true);
  _animation->Play();
  // Recorded on landing, not at the start, so a jump that never ends leaves the piece waiting and
  // is played again next time. It must come before Celebrate, which may reload the story at once,
  // and the story then asks IsSolved.
  Saved().TryAddCustomKey(std::string(NameOf(_itemType)), static_cast<int>(EffectType::AfterEffect));
  if (IsLast()) _uiFortressPuzzle->Celebrate();
}

// --- The puzzle

bool FortressPuzzleView::IsSolved() { return IsLaid(LastPiece); }

bool FortressPuzzleView::CheckHasAllItems() {
  return std::ranges::all_of(DataItem::GetItemTypes(ItemCategory::baolei_zhenxiang), IsLaid);
}

bool FortressPuzzleView::NeedToShowEffect() const {
  return std::ranges::any_of(_uiItemFortressPuzzles,
                             [](const auto& piece) { return piece->NeedToShowEffect(); });
}

bool FortressPuzzleView::NeedToShowEffect(ItemType itemType) const {
  return std::ranges::any_of(_uiItemFortressPuzzles, [itemType](const auto& piece) {
    return piece->ItemType() == itemType && piece->NeedToShowEffect();
  });
}

FortressPuzzleView::Way FortressPuzzleView::GetRectPos(int index, bool isLast) const {
  if (index >= std::ssize(_rectPosFortressPuzzles) || !_rectPosFortressPuzzles[index]) return {};
  return {isLast ? _rectPosLastPuzzle : _rectPosBackButton, _rectPosFortressPuzzles[index]};
}

void FortressPuzzleView::OnWake() {
  OnClickSoundAsObservable(*_btnHide, betweenClicks).Subscribe(this, [this] {
    if (!_isEffecting) Hide();
  });
  OnClickSoundAsObservable(*_btnHideBG, betweenClicks).Subscribe(this, [this] {
    if (!_isEffecting) SetBG(false);
  });
}

void FortressPuzzleView::SetView() {
  Object().Find<Animator>()->SetEnabled(false);
  SetBG(false);
  // Keeps the puzzle's own close buttons dead until OnOpenEnd. Waiting pieces stay hidden until
  // then too, so that their jump is seen from its start.
  _isEffecting = true;
  _btnHide->Object().SetActive(true);
  for (const auto& piece : _uiItemFortressPuzzles) piece->Object().SetActive(IsLaid(piece->ItemType()));
  // Comes before OnOpened, because the badge that listens there asks IsOpen().
  SetObject(true);
  _openAnimator->SetTrigger("Open");
  SetText();
  OnOpened.Raise();
}

void FortressPuzzleView::OnOpenEnd() {
  _isEffecting = false;
  // A piece's index here picks its place, so _uiItemFortressPuzzles and _rectPosFortressPuzzles
  // must keep the same order: piece 3 goes to place 3.
  for (int index = 0; const auto& piece : _uiItemFortressPuzzles) piece->SetView(*this, index++);
}

void FortressPuzzleView::SetText() {
  const bool isLastReady = Piece::IsWaiting(LastPiece);
  // Both texts are off once all pieces are laid.
  _textDesc->Object().SetActive(!CheckHasAllItems() && !isLastReady);
  _textLastDesc->Object().SetActive(isLastReady);
}

void FortressPuzzleView::Celebrate() {
  // The story hears of it only when the puzzle hides, so it doesn't move on behind the
  // celebration.
  isNeedToReload = true;
  IsOpen() ? SetBG(true) : Hide();  // it may have been closed during the jump
}

void FortressPuzzleView::SetBG(bool onOff) {
  if (!onOff) {
    _goBG->SetActive(false);
    _goFinalImage->SetActive(CheckHasAllItems());
    return;
  }
  SetActiveAll({_textDesc->Object(), _textLastDesc->Object(), _btnHide->Object()}, false);
  _isEffecting = true;
  // _goBG comes on later, when OnStartCompleteEffect is called; OnCompleteEnd then clears
  // _isEffecting and brings the close button back.
  Object().Find<Animator>()->SetEnabled(true);
  Object().Find<Animator>()->SetTrigger("Complete");
  PlaySfx(SFX::xu_bei_baolei_mao_mi_wanquande);
}

void FortressPuzzleView::OnCompleteEnd() {
  _btnHide->Object().SetActive(true);
  _isEffecting = false;
  PlaySfx(SFX::xu_mao_hudie);
}

void FortressPuzzleView::SetObject(bool onOff) {
  Object().SetActive(onOff);
  // Closing in the middle of an animation ends the busy state, or a missing end call could leave
  // the buttons dead. Opening keeps the flag as SetView has set it.
  _isEffecting &= onOff;
}

void FortressPuzzleView::Hide() {
  // Switched off before the update goes out, since the hint that hears it asks IsOpen().
  SetObject(false);
  if (std::exchange(isNeedToReload, false) && FortressDialoguePopup::Instance)
    FortressDialoguePopup::Instance->ReloadData();
  Publish(FortressTutorialUpdate{});
}

// --- Its hints

void FortressPuzzleRedBadget::OnInjected() {
  Merge(KeyChanges(*story_), story_->Saved().DialogueQuestID.Values().DelayFrames(1).Signal(),
        ValuesOf(_uiFortressPuzzle->OnOpened, *_uiFortressPuzzle))
      .Subscribe(this, [this] {
        Object().SetActive(_uiFortressPuzzle->NeedToShowEffect() && !_uiFortressPuzzle->IsOpen());
      });
}

void FortressCustomViewKeyChecker::OnInjected() {
  KeyChanges(*story_).StartWith(Nothing()).Subscribe(this, [this] {
    // Wider than the badge: a piece that has its key but was not handed in counts as well.
    const auto isLoose = [](const auto& key) {
      return key.second != static_cast<int>(Piece::EffectType::AfterEffect);
    };
    Object().SetActive(std::ranges::any_of(story_->Saved().CustomKeyList, isLoose));
  });
}

void TutorialFortressCustomKeyChecker::OnInjected() {
  const auto isOfStory = [](const UIViewPush& push) {
    return push.View && push.View->ViewName() == "FortressDialogue";
  };
  Merge(KeyChanges(*story_).StartWith(Nothing()), Receive<UIViewPush>().Filter(isOfStory).Signal(),
        Receive<FortressTutorialUpdate>().Signal())
      .Subscribe(this, [this] {
        // The hint in the story has done its work once the puzzle is open; the one of type
        // LastPiece stays until the piece is laid.
        const bool isPassed = type == Type::FromDialogue && _uiFortressPuzzle && _uiFortressPuzzle->IsOpen();
        Object().SetActive(Piece::IsWaiting(FortressPuzzleView::LastPiece) && !isPassed);
      });
}

// --- The story round it

void FortressDialoguePopup::Construct() {
  Instance = *this;
  OnClickSoundAsObservable(*_btnInfo).Subscribe(
      this, [] { UIViewController::ShowView("TutorialEventFortressComplete"); });
  OnClickSoundAsObservable(*_btnPuzzle, betweenClicks).Subscribe(this, [this] {
    // SetView publishes no FortressTutorialUpdate, so the hint is switched off by hand below.
    _uiFortressPuzzle->SetView();
    _tutorialFortress->Object().SetActive(false);
  });
  OnClickSoundAsObservable(*_btnHide, betweenClicks).Subscribe(this, [this] {
    // One button serves two layers: the first press closes the puzzle, the next the popup.
    _uiFortressPuzzle->IsOpen() ? _uiFortressPuzzle->Hide() : Hide();
  });
  EventDialoguePopup::Construct();
}

void FortressDialoguePopup::OnStartShow() {
  // The popup starts with the story in view, even if it was last closed with the puzzle open.
  _uiFortressPuzzle->Hide();
  EventDialoguePopup::OnStartShow();
}

}  // namespace Vestra
