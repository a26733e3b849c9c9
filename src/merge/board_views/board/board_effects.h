/*
 * Declares the service that shows effects on the board, either at a cell or between two free
 * positions.
 */
#pragma once

#include "core/constants/items.h"
#include "merge/board/coord.h"
#include "platform/container/need.h"
#include "platform/ui/layout/rect_transform.h"

namespace Vestra {

class BoardSlotController;

class BoardEffectController final : public platform::Counted {
 public:
  void Spawn(PrefabType prefabType, Coord coord);
  void MergeOutEffect(ItemType type, const platform::Vector3& fromPos, const platform::Vector3& toPos);

 private:
  // Both stand in the scene, so they are looked up later and not when this service is made.
  platform::NeedLater<BoardSlotController> _boardSlotManager;
  platform::NeedLater<platform::RectTransform> _parent{ZenId::BoardEffectParent};
};

}  // namespace Vestra
