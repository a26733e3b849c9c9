#include "ui/behaviours/jump_move_item_view.h"

#include <algorithm>

#include "core/constants/merge_game.h"
#include "platform/motion/object_tweens.h"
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

void JumpMoveItemView::JumpMove(const Vector3& worldPos, float, Callback<> onComplete) {
  StopMove();
  _onComplete = std::move(onComplete);
  const Ref<Canvas> canvas = Canvas::Around(Object());
  const float scale = canvas ? canvas->ScaleFactor() : 1;
  const Vector3 way = worldPos - Object().Position();

  // 0 for a way as long as a cell, 1 for one across the board.
  constexpr float cell = 140, acrossTheBoard = 1400;
  const float share = (way.Length() / scale - cell) / (acrossTheBoard - cell);
  const float move = Define::ItemJumpMoveDurationMin +
                     (Define::ItemJumpMoveDurationMax - Define::ItemJumpMoveDurationMin) * share;
  const float grow = 0.75f * move, hop = std::min(grow, 0.7125f);

  const Tween straight = MoveBy(Object(), way, move).Eased(Ease::OutQuad);
  straight.OnUpdated(this, [this, straight] {
    if (_goSpawnEffect && straight.Share() > 0.75f) _goSpawnEffect->SetActive(true);
  });
  straight.OnCompleted(this, &JumpMoveItemView::OnMoveComplete);
  Object().SetLocalScale(Vector3::One * 0.25f);
  ScaleTo(Object(), 1, grow);

  const float height = scale * (150 * share + 100);
  constexpr float worthABounce = 0.1f;  // seconds
  Sequence jump;
  const auto addHop = [&](float up, float seconds) {
    jump.Append(MoveBy(Object(), {0, up, 0}, seconds / 2).Eased(Ease::OutCubic));
    jump.Append(MoveBy(Object(), {0, -up, 0}, seconds / 2).Eased(Ease::InCubic));
  };
  addHop(height, hop);
  if (grow - hop > worthABounce) addHop(share * height / 6, grow - hop);

  Sequence()
      .Append(ScaleTo(Object(), 1.5f, hop / 2).Eased(Ease::OutCubic))
      .Append(ScaleTo(Object(), 1, hop / 2).Eased(Ease::InCubic))
      .Append(PunchScale(Object(), Vector3::One * 0.15f, move - grow, 1, 1));
}

void JumpMoveItemView::OnMoveComplete() {
  Object().SetLocalScale(Vector3::One);
  _onComplete();
}

}  // namespace Vestra
