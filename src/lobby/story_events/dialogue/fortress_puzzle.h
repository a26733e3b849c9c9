/*
 * Puts a jigsaw inside a story popup and ties the two together. The popup's button opens
 * FortressPuzzleView, which holds the pieces and their places side by side, and animation clips
 * call back into it when a step is over. Whether a piece is laid is no member of these classes but
 * is read from the saved keys at each question, so puzzle, badges, hints and story go by the same
 * answer. Solving travels back to the popup through its Instance when the puzzle hides.
 */
#pragma once

#include "lobby/story_events/dialogue/event_dialogue_popup.h"
#include "platform/motion/animator.h"

// The truth about the fortress is a picture of twelve pieces. A piece appears on the board, is handed in for
// a quest, and jumps into its place when the player next looks at the puzzle. The last one he lays himself.
namespace Vestra {

class FortressPuzzleView;
class JumpMoveItemView;

// Marks a place, with a scale.
class FortressPuzzleRectPosition final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressPuzzleRectPosition>);
};

// Goes from a start to its place once and rests there from then on; the way is SetView, StartFX,
// Land, and OnAnimationEnd after the landing clip.
class FortressPuzzleItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressPuzzleItemView>);

  // NotEffect is the answer when no key matches either of the others.
  INNER_ENUM(EffectType, BeforeEffect, AfterEffect, NotEffect = 99);  // as the event's custom keys hold them
  static EffectType EffectTypeOf(Vestra::ItemType piece);
  static bool IsWaiting(Vestra::ItemType piece);  // handed in, but not laid

  Vestra::ItemType ItemType() const { return _itemType; }
  int GetDialogueIndex() const { return _dialgoueIndex; }
  EffectType GetCurrentEffectType() const { return EffectTypeOf(_itemType); }
  bool NeedToShowEffect() const { return IsWaiting(_itemType); }

  void SetView(FortressPuzzleView& uiFortressPuzzle, int targetIndex);
  void OnClicked();
  void OnAnimationEnd() { _animation->SetEnabled(false); }

 private:
  void OnWake() override;
  bool IsLast() const;
  void RestAt(const FortressPuzzleRectPosition& place);
  void StartFX();
  void Land();

  int _dialgoueIndex = 0;
  Vestra::ItemType _itemType{};
  platform::Ref<platform::SceneObject> _goFX;
  platform::Ref<platform::Button> _btn;
  platform::Ref<JumpMoveItemView> _uiItemJumpMove;
  platform::Ref<platform::Animator> _animation;

  // SetView sets both this and the index, so it must run before StartFX can.
  platform::Ref<FortressPuzzleView> _uiFortressPuzzle;
  int _targetIndex = 0;
};

class FortressPuzzleView final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressPuzzleView>);

  // The one piece that is laid by a click. Laying it solves the puzzle, whatever the state of the
  // others.
  static constexpr ItemType LastPiece = ItemType::baolei_zhenxiang_12;
  static bool IsSolved();
  static bool CheckHasAllItems();
  bool NeedToShowEffect() const;
  bool NeedToShowEffect(ItemType itemType) const;

  void SetView();
  void Hide();
  bool IsOpen() const { return Object().IsSwitchedOn(); }
  // Raised early in the opening, when IsOpen() is already true but no waiting piece has jumped
  // yet.
  platform::Event<> OnOpened;

  struct Way {
    platform::Ref<FortressPuzzleRectPosition> start, target;
  };
  Way GetRectPos(int index, bool isLast) const;
  void Celebrate();  // the last piece lies

  // For its clips.
  void OnOpenEnd();
  void OnStartCompleteEffect() { _goBG->SetActive(true); }
  void OnCompleteEnd();
  // Plays the completion without touching the saved keys.
  void Test_Effect() { SetBG(true); }

 private:
  void OnWake() override;
  void SetText();
  void SetObject(bool onOff);
  void SetBG(bool onOff);

  platform::Ref<platform::Button> _btnHide, _btnHideBG;
  platform::Ref<platform::SceneObject> _goBG, _goFinalImage;
  std::vector<platform::Ref<FortressPuzzleItemView>> _uiItemFortressPuzzles;
  platform::Ref<platform::Text> _textDesc, _textLastDesc;
  std::vector<platform::Ref<FortressPuzzleRectPosition>> _rectPosFortressPuzzles;
  // Where jumps begin: the last piece starts from the first of these, the others from the second.
  platform::Ref<FortressPuzzleRectPosition> _rectPosLastPuzzle, _rectPosBackButton;
  platform::Ref<platform::Animator> _openAnimator;

  // _isEffecting makes the puzzle's own buttons deaf during its opening and completion;
  // isNeedToReload remembers until Hide that the story has to be reloaded.
  bool _isEffecting = false, isNeedToReload = false;
};

// Passes the end of the opening on to the puzzle, which sends its pieces to their places only
// then.
class FortressPuzzleOpenAnimator final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressPuzzleOpenAnimator>);

  void OnOpenEnd() { _uiFortressPuzzle->OnOpenEnd(); }

 private:
  platform::Ref<FortressPuzzleView> _uiFortressPuzzle;
};

// Pieces wait to be laid.
class FortressPuzzleRedBadget final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressPuzzleRedBadget>);

 private:
  void OnInjected() override;

  platform::Ref<FortressPuzzleView> _uiFortressPuzzle;
  platform::Need<LocalEventDialogueController> story_;
};

// Some piece that has appeared is not laid.
class FortressCustomViewKeyChecker final : public platform::Component {
 public:
  static void Describe(platform::Description<FortressCustomViewKeyChecker>);

 private:
  void OnInjected() override;

  platform::Need<LocalEventDialogueController> story_;
};

// Leads to the last piece.
class TutorialFortressCustomKeyChecker final : public platform::Component {
 public:
  static void Describe(platform::Description<TutorialFortressCustomKeyChecker>);

  // A hint of type FromDialogue goes away while the puzzle is open, one of type LastPiece doesn't.
  INNER_ENUM(Type, FromDialogue, LastPiece);

 private:
  void OnInjected() override;

  Type type{};
  platform::Ref<FortressPuzzleView> _uiFortressPuzzle;
  platform::Need<LocalEventDialogueController> story_;
};

// Adds the puzzle to the story: its button opens it, and leaving it after the last piece is laid
// reloads the list.
class FortressDialoguePopup final : public EventDialoguePopup {
 public:
  static void Describe(platform::Description<FortressDialoguePopup>);

  // Set in Construct and empty before that, so FortressPuzzleView::Hide tests it before it reloads
  // the story.
  static inline platform::Ref<FortressDialoguePopup> Instance;

 private:
  void Construct() override;
  void OnStartShow() override;

  platform::Ref<platform::Button> _btnInfo, _btnHide, _btnPuzzle;
  platform::Ref<FortressPuzzleView> _uiFortressPuzzle;
  platform::Ref<TutorialFortressCustomKeyChecker> _tutorialFortress;
};

}  // namespace Vestra
