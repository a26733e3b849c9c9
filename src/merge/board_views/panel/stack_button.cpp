/*
 * Offers the next item of the stack as a button, with the number of items that wait. A click pops
 * the stack; the button and the count then both learn of it through the StackItem stream, not from
 * each other.
 */
#include "merge/board_views/panel/stack_button.h"

#include "core/resources/atlas_config.h"
#include "merge/board/item_stack_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/in_out_effect.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/board/merge_board_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(StackButton) {
  BASE(Component);
  FIELDS(_imageItem, _effectInOut, mapPos);
}
DESCRIBE(StackCountText) {
  BASE(Component);
  FIELDS(_textStackCount);
}

void StackButton::OnWake() {
  // Stays off until the stream brings an item.
  Object().SetActive(false);
  _effectInOut->Object().SetActive(false);
  Object().Find<Button>()->OnClick.Add(this, [this] { stack_->Pop(); });
  stack_->StackItem().Subscribe(this, [this](const Ref<MergeItemLocal>& next) {
    Object().SetActive(static_cast<bool>(next));
    if (!next) return _effectInOut->Out();
    _effectInOut->In();
    _imageItem->SetSprite(AtlasConfig::Instance->GetItemIcon(next->ItemType));
    // Items may follow each other faster than the 0.3 seconds of growth. The old tween has to end
    // first, or two would set the scale at once.
    StopTweens(Object());
    Object().SetLocalScale({});
    ScaleTo(Object(), 1, 0.3f);
  });
  boards_->BoardIdent().Subscribe(this, [this](MergeBoardIdent board) {
    // The parent is moved, so the button's own transform is left to the scaling. A board that has
    // no entry in mapPos gets a default one.
    RectTransform::Of(*Object().Parent()).SetAnchoredPosition(ForThisScreen(mapPos[board]));
  });
}

void StackButton::OnDisable() { StopTweens(Object(), true); }

void StackCountText::OnWake() {
  stack_->StackItem().Subscribe(this, [this](const Ref<MergeItemLocal>& next) {
    Object().SetActive(static_cast<bool>(next));
    const Ref<MergeBoardContent> board = MergeBoardController::Instance->Content();  // it may have been left
    if (next && board) _textStackCount->SetText(std::to_string(board->Data->Stack.Size()));
  });
}

}  // namespace Vestra
