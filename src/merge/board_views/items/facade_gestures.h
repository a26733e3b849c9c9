#pragma once

#include "merge/board_views/board/drop_zone.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/motion/tweens/tween.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/event_system.h"

// What a finger does with an item: it selects it, taps it once it is selected, and drags it.
namespace Vestra {

class BoardSlotController;
class InOutEffect;
class ItemInventoryController;
class ItemMergeHintController;
class ItemSelectController;

class FacadeFacadeDragAndDrop final : public FacadePart,
                                      public platform::IPointerDown,
                                      public platform::IPointerUp,
                                      public platform::IDrag {
 public:
  static void Describe(platform::Description<FacadeFacadeDragAndDrop>);
  static constexpr float Speed = 25;  // the share of its way to the finger that it goes in a second

  platform::Event<> DragBegin, DragEnd;

 private:
  void OnPointerDown(const platform::PointerEvent&) override { isPressed_ = true; }
  void OnBeginDrag(const platform::PointerEvent& event) override;
  void OnDrag(const platform::PointerEvent& event) override;
  void OnPointerUp(const platform::PointerEvent& event) override;
  void OnUpdate() override;
  void HandlerDispose() override { EndGesture(); }

  bool CanMove() const { return isPressed_ && _facade->Item()->PossibleMove(); }
  void EndGesture();
  void GiveUp();
  void Hover(platform::Ref<DropZone> zone);
  platform::Ref<DropZone> GetRaycastTarget(platform::Vector2 pointer) const;
  void DropOn(platform::Ref<DropZone> zone);

  platform::Need<BoardSlotController> slots_;
  platform::Need<ItemInventoryController> _inventoryController;
  bool isPressed_ = false;
  std::optional<platform::Vector2> finger_;  // while it is dragged
  platform::Ptr<platform::Tie> backKey_;     // likewise
  int shelfPlace_ = 0;                       // of a stored item, among the others in the bag
  platform::Ref<DropZone> hovered_;
};

// An item as the place where another one is dropped.
class MonoFacadeDropZone final : public DropZone {
 public:
  static void Describe(platform::Description<MonoFacadeDropZone>);

  bool MergeAble(const ItemFacade& dragged) const;
  void In(ItemFacade& dragged) override;
  void Out(ItemFacade& dragged) override;
  bool Drop(ItemFacade& dragged) override;

 private:
  void OnDisable() override;
  bool TradeWithBag(ItemFacade& dragged);
  bool MakeWay(ItemFacade& dragged);
  bool StandBeside(ItemFacade& dragged);

  platform::Ref<InOutEffect> _effectMergeAble;
  platform::Need<ItemFacade> _facade;
  platform::Need<ItemInventoryController> _inventoryController;
};

class FacadeSelect final : public FacadePart, public platform::IPointerClick {
 public:
  static void Describe(platform::Description<FacadeSelect>);

  platform::Property<bool> PropSelect;
  platform::Event<bool> OnClick;  // whether it was selected before

 private:
  void OnWake() override;
  void OnPointerClick(const platform::PointerEvent&) override;
  void Select();

  platform::Need<ItemSelectController> selection_;
  platform::Need<ItemInventoryController> bag_;
};

// Its object is there while a tap would do something.
class MonoFacadeTap final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeTap>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
};

class MonoFacadeSelectAnimation final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeSelectAnimation>);

 private:
  void OnWake() override;
};

// Marks of the selected item, which go while it is dragged.
class SelectionMark : public FacadePart {
 public:
  static void Describe(platform::Description<SelectionMark>);

 protected:
  void OnWake() override;
  virtual void Select(bool value) = 0;
};

// The frame. It stays on the cell while the item flies there.
class MonoFacadeSelectIndicator final : public SelectionMark {
 public:
  static void Describe(platform::Description<MonoFacadeSelectIndicator>);

 private:
  void OnWake() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  void Select(bool value) override;

  platform::Ref<platform::Image> ImageLeftUp, ImageLeftDown, ImageRightUp, ImageRightDown;
  platform::Need<BoardSlotController> _boardSlotManager;
};

// On an item that was moved and that an order needs.
class MonoFacadeMoveIndicator final : public SelectionMark {
 public:
  static void Describe(platform::Description<MonoFacadeMoveIndicator>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  void Select(bool value) override;

  platform::Ref<platform::SceneObject> obj;
  bool _isOnMain = false;
};

// Pulses while it is one of the two items that could be merged.
class FacadeHint final : public FacadePart {
 public:
  static void Describe(platform::Description<FacadeHint>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
  void HandlerDispose() override { SetHint(false); }

 private:
  bool IsHinted() const;
  void SetHint(bool value);

  platform::Need<ItemMergeHintController> _hintManager;
  platform::Tween _tween;
};

}  // namespace Vestra
