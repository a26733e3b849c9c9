/*
 * Moves and scales an item's view. MonoFacadeMove carries the root from cell to cell, while
 * FacadeScaleAnim scales the visual, so a flight and a swelling don't write to the same object.
 * FacadeSpawn chooses by spawn type: it first rests the view on its cell, then may let it jump
 * there from elsewhere or swell in place. A flight that completes ends in OnMoveComplete, which
 * settles the view on the item's current cell and publishes a message.
 */
#include "merge/board_views/items/facade_moves.h"

#include "merge/board/board_messages.h"
#include "merge/board_views/board/board_effects.h"
#include "merge/board_views/board/board_layout.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/board_views/items/facade_marks.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/tables/items/data_item.h"
#include "ui/behaviours/jump_move_item_view.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MonoFacadeMove) { BASE(FacadePart); }
DESCRIBE(FacadeScaleAnim) { BASE(FacadePart); }
DESCRIBE(FacadeSpawn) { BASE(FacadePart); }
DESCRIBE(MonoFacadeSpawnEffect) {
  BASE(FacadePart);
  FIELDS(_goJump, _goInventoryDrop, _goMerge);
}
DESCRIBE(FacadeEffectActivation) { BASE(FacadePart); }

// --- Travel

void MonoFacadeMove::PlaceAt(Coord coord) {
  // RestIn comes first because it stops the flight; a tween still running would carry the view off
  // the cell again.
  RestIn(_mergeItemParent->Object());
  Object().SetPosition(_boardSlotManager->PositionOf(coord));
}

void MonoFacadeMove::RestIn(SceneObject& parent) {
  StopMove();
  Object().SetParent(&parent, Keep::World);
  Object().SetLocalScale(Vector3::One);
  // Undoes the touch lock of JumpMove. StopMove alone doesn't, so a jump that is broken off stays
  // untouchable until the view rests again.
  SetTouch(true);
}

void MonoFacadeMove::Lift() {
  StopMove();
  Object().SetParent(&_mergeItemMoveParent->Object(), Keep::World);
}

void MonoFacadeMove::LinerMove(Coord coord, float duration) {
  // The parent stays as it is: a view that was lifted flies in the moving layer, another one in
  // the layer where it rests.
  StopMove();
  MoveTo(Object(), _boardSlotManager->PositionOf(coord), duration)
      .OnCompleted(this, &MonoFacadeMove::OnMoveComplete);
}

void MonoFacadeMove::JumpMove(Coord coord) {
  Lift();
  // Touch comes back on landing, when OnMoveComplete reaches RestIn through PlaceAt.
  SetTouch(false);
  const auto nearlyThere = [this] { _facade->Get<MonoFacadeSpawnEffect>().FireJump(); };
  JumpTo(Object(), _boardSlotManager->PositionOf(coord), BoardUIController::CanvasScale(),
         {this, nearlyThere})
      .OnCompleted(this, &MonoFacadeMove::OnMoveComplete);
}

void MonoFacadeMove::StopMove() { StopTweens(Object()); }

// The window may have another size by now.
void MonoFacadeMove::OnMoveComplete() {
  // The cell is asked of the item again and not kept from the start of the flight. If the item has
  // none by now, the view is left where it is, but the message still goes out.
  if (const auto cell = _facade->Item()->Cell()) PlaceAt(*cell);
  Publish(ItemMoveTweenComplete{});
}

void MonoFacadeMove::SetTouch(bool takesTouches) { Object().Find<Graphic>()->SetTouchTarget(takesTouches); }

// --- Swelling

void FacadeScaleAnim::HandlerDispose() { StopTweens(*this, true); }

void FacadeScaleAnim::ScaleIn(float seconds) {
  StopTweens(*this, true);
  // Starts at 0.7 and not at 0, so the item can be seen from the first frame.
  _facade->Visual().SetLocalScale(Vector3::One * 0.7f);
  ScaleTo(_facade->Visual(), 1, seconds).Eased(Ease::OutElastic).For(*this);
}

void FacadeScaleAnim::ScaleMerge(ItemType from, ItemType merged) {
  StopTweens(*this, true);
  const auto showMerged = [this, merged] { _facade->Get<MonoFacadeIcon>().SetIcon(merged, 1); };
  // MonoFacadeIcon has been given the merged item, so the old picture must be put back before the
  // swap can be seen.
  _facade->Get<MonoFacadeIcon>().SetIcon(from, 1);
  _facade->Visual().SetLocalScale(Vector3::One);
  // Shrinks for 0.15 seconds, swaps the picture at a tenth of the size, and grows for 0.25, 0.4 in
  // all. The swap is repeated on completion, so the merged picture is sure to be there at the end.
  Sequence()
      .Append(ScaleTo(_facade->Visual(), 0.1f, 0.15f))
      .AppendCall(this, showMerged)
      .Append(ScaleTo(_facade->Visual(), 1, 0.25f).Eased(Ease::OutBack))
      .For(*this)
      .OnCompleted(this, showMerged);
}

// --- Coming

void FacadeSpawn::Initialize(ItemContent& item, const ItemSpawnInfo& info) {
  using enum ItemSpawnType;
  // Such an item isn't placed on a cell here; EnterBag, for one, can give its view a parent.
  if (info.SpawnType == Warehouse) return;
  // Done for all the remaining types, so a case that returns at once leaves the view resting on
  // its cell.
  _facade->Get<MonoFacadeMove>().PlaceAt(info.Coord);
  FacadeScaleAnim& scale = _facade->Get<FacadeScaleAnim>();
  const MergeItemLocal& saved = *item.ItemLocal;
  switch (info.SpawnType) {
    case Inventory:
      return;
    case Exist:
      // The effect is only for a locked item in plain sight: one in a bubble, a parcel or a locked
      // area gets none.
      if (!saved.Lock || saved.InsideBubble || saved.Visibility != ItemVisibility::Visible ||
          !item.IsUnlockArea())
        return;
      // The cell is copied because info is only a reference and may be gone after the delay. Tied
      // to Use(), the effect is dropped if the item goes first.
      InSeconds(0.25f, _facade->Use(), [this, cell = info.Coord] {
        _boardEffectManager->Spawn(PrefabType::Effect_DestroyMergeItem, cell);
      });
      return;
    case Coord:
      return JumpFrom(_boardSlotManager->PositionOf(info.FromCoord), info.Coord);
    case FlowerFactory:
      return JumpFrom(info.Factory->Position(), info.Coord);
    case Stack:
      // Without a stack button the view simply stays on the cell where PlaceAt put it.
      if (_transformStackButton) JumpFrom(_transformStackButton->Object().Position(), info.Coord);
      return;
    case Merge:
      // With no merged items known there is no old picture to begin with, so the view just swells.
      return info.Merged.empty() ? scale.ScaleIn()
                                 : scale.ScaleMerge(info.Merged.front()->ItemType, saved.ItemType);
    case Unhidden:
      return scale.ScaleUnhidden();
    default:
      return scale.ScaleIn();
  }
}

void FacadeSpawn::JumpFrom(const Vector3& place, Coord cell) {
  // Overrides the position from PlaceAt. Lift keeps the world position, so the jump starts from
  // here.
  Object().SetPosition(place);
  _facade->Get<MonoFacadeMove>().JumpMove(cell);
}

void MonoFacadeSpawnEffect::Initialize(ItemContent&, const ItemSpawnInfo& info) {
  _goJump->SetActive(false);
  _goMerge->SetActive(info.SpawnType == ItemSpawnType::Merge);
  // An undone sale gets the drop effect too, though FacadeSpawn lets it swell by its default case.
  _goInventoryDrop->SetActive(info.SpawnType == ItemSpawnType::Inventory ||
                              info.SpawnType == ItemSpawnType::UndoSale);
}

void FacadeEffectActivation::Initialize(ItemContent&, const ItemSpawnInfo&) {
  // A bump cut short by the end of the last item may have left the visual off its centre.
  _facade->Visual().SetLocalPosition({});
  Receive<EffectItemActivation>().Subscribe(
      _facade->Use(), [this](const EffectItemActivation& activation) { Bump(activation); });
}

void FacadeEffectActivation::Bump(const EffectItemActivation& activation) {
  const auto cell = _facade->Item()->Cell();
  if (!cell || !_facade->Item()->IsUnlockArea() ||
      DataItem::GetCategory(activation.ItemType) != ItemCategory::shijian_tiaoguo)
    return;
  // The push points away from the activated cell, and the delay grows with distance, which makes
  // the wave. For away = (0, 3) the visual moves by (0, -50) after 3 / 30 = 0.1 seconds, taking
  // 0.25 out and 0.25 back.
  const Vector2 away = cell->ToVector2() - activation.Coord.ToVector2();
  _facade->Visual().SetLocalPosition({});
  MoveLocalTo(_facade->Visual(), away.Normalized() * Vector2(50, -50), 0.25f)
      .Repeated(2, Loop::ThereAndBack)
      .Delayed(away.Length() / 30);
}

}  // namespace Vestra
