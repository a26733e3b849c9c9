#pragma once

#include "merge/board/coord.h"
#include "merge/board_views/board/drop_zone.h"
#include "platform/ui/graphics/image.h"

namespace Vestra {

class BoardBGController;
class ItemZone;
class PivotCell;

// The ground of one cell.
class BoardSlot final : public DropZone {
 public:
  static void Describe(platform::Description<BoardSlot>);

  bool Drop(ItemFacade& dragged) override;

  Coord coord;
  platform::Ref<platform::Image> SoltBg;
};

// The cells of the largest board. All boards are played on them.
class BoardSlotController final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardSlotController>);
  static inline platform::Ref<BoardSlotController> Instance;

  void SetRow(int row, MergeBoardIdent boardIdent);
  BoardSlot& Get(Coord coord) const { return *_slots.at(coord.y * Define::BoardCol + coord.x); }
  platform::Vector3 PositionOf(Coord coord) const { return Get(coord).Object().Position(); }
  const ItemZone& Zone() const { return *_itemZone; }

 private:
  void OnWake() override;

  platform::Ref<BoardSlot> _slot;  // all are copies of it
  platform::Ref<ItemZone> _itemZone;
  platform::Ref<BoardBGController> _boardBgCtrl;
  platform::Ref<PivotCell> _pivotSlot;

  std::vector<platform::Ref<BoardSlot>> _slots;  // row by row
};

}  // namespace Vestra
