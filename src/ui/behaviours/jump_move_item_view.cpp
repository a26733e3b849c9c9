/*
 * Moves an item along a straight way while hops and changes of size run beside it. JumpMove stops
 * what is under way, stores the callback and starts JumpTo; the end of the straight tween leads to
 * OnMoveComplete, which calls that callback.
 */
#include "ui/behaviours/jump_move_item_view.h"

#include <algorithm>

#include "core/constants/merge_game.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Vestra {

using namespace platform;

DESCRIBE(JumpMoveItemView) {
  BASE(Component);
  FIELDS(_goSpawnEffect);
}

void JumpMoveItemView::StopMove() {
  if (_goSpawnEffect) _goSpawnEffect->SetActive(false);
  StopTweens(Object());
}

Tween JumpTo(SceneObject& object, const Vector3& place, float scale, Callback<> nearlyThere) {
  const Vector3 way = place - object.Position();

  // 0 for a way as long as a cell, 1 for one across the board.
  constexpr float cell = 140, acrossTheBoard = 1400;
  // At scale 2 a way of 1540 is 770 units, and (770 - 140) / 1260 = 0.5. Shorter or longer ways
  // fall outside 0 to 1 and follow the same line.
  const float share = (way.Length() / scale - cell) / (acrossTheBoard - cell);
  const float move = Define::ItemJumpMoveDurationMin +
                     (Define::ItemJumpMoveDurationMax - Define::ItemJumpMoveDurationMin) * share;
  // The hop stops growing once move passes 0.95 seconds. At 1.25, grow is 0.9375 and hop 0.7125,
  // which leaves 0.225 for the bounce.
  const float grow = 0.75f * move, hop = std::min(grow, 0.7125f);

  const Tween straight = MoveBy(object, way, move).Eased(Ease::OutQuad);
  Sequence().AppendPause(0.75f * move).For(object).OnCompleted(object, [nearlyThere] { nearlyThere(); });
  object.SetLocalScale(Vector3::One * 0.25f);
  ScaleTo(object, 1, grow);

  const float height = scale * (150 * share + 100);
  constexpr float worthABounce = 0.1f;  // seconds
  Sequence jump;
  // Each hop goes up and down by the same amount, so it adds nothing to the way in the end.
  const auto addHop = [&](float up, float seconds) {
    jump.Append(MoveBy(object, {0, up, 0}, seconds / 2).Eased(Ease::OutCubic));
    jump.Append(MoveBy(object, {0, -up, 0}, seconds / 2).Eased(Ease::InCubic));
  };
  addHop(height, hop);
  if (grow - hop > worthABounce) addHop(share * height / 6, grow - hop);

  Sequence()
      .Append(ScaleTo(object, 1.5f, hop / 2).Eased(Ease::OutCubic))
      .Append(ScaleTo(object, 1, hop / 2).Eased(Ease::InCubic))
      .Append(PunchScale(object, Vector3::One * 0.15f, move - grow, 1, 1));
  return straight;
}

void JumpMoveItemView::JumpMove(const Vector3& worldPos, float, Callback<> onComplete) {
  // Must come before the new tweens start, since it stops those of the object.
  StopMove();
  _onComplete = std::move(onComplete);
  const Ref<Canvas> canvas = Canvas::Around(Object());
  const auto sparkle = [this] {
    if (_goSpawnEffect) _goSpawnEffect->SetActive(true);
  };
  JumpTo(Object(), worldPos, canvas ? canvas->ScaleFactor() : 1, {this, sparkle})
      .OnCompleted(this, &JumpMoveItemView::OnMoveComplete);
}

void JumpMoveItemView::OnMoveComplete() {
  Object().SetLocalScale(Vector3::One);
  _onComplete();
}

}  // namespace Vestra
