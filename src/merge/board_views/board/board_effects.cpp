/*
 * Puts effects over the board, all below one parent: pooled prefabs on a cell, and item icons that
 * start at one point and are sent to another.
 */
#include "merge/board_views/board/board_effects.h"

#include "core/resources/atlas_config.h"
#include "core/resources/prefab_config.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/economy/get_effect.h"

namespace Vestra {

using namespace platform;

void BoardEffectController::Spawn(PrefabType prefabType, Coord coord) {
  // The pool may return nothing, and then the effect is simply left out.
  if (const auto effect = PrefabConfig::Instance->SpawnPool(prefabType, &_parent->Object()))
    effect->SetPosition(_boardSlotManager->PositionOf(coord));
}

void BoardEffectController::MergeOutEffect(ItemType type, const Vector3& fromPos, const Vector3& toPos) {
  GetEffect& effect = GetEffect::Spawn(AtlasConfig::Instance->GetItemIcon(type), fromPos, _parent->Object());
  effect.SetScaleMergeOutEffect(toPos).OwnedBy(effect);
}

}  // namespace Vestra
