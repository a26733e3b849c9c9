#pragma once

#include "lobby/events/event_widgets.h"
#include "merge/board_views/board/drop_zone.h"
#include "platform/ui/input/event_system.h"
#include "ui/popups/base_popup.h"

// Where grown flowers are kept.
namespace Vestra {

class FlowerGardenInventoryController;
class InOutEffect;

// On the flower garden's board. A press opens the store, and a grown flower that is dropped on it goes in.
class FlowerGardenInventoryButton final : public DropZone {
 public:
  static void Describe(platform::Description<FlowerGardenInventoryButton>);

  void In(ItemFacade& dragged) override;
  void Out(ItemFacade&) override;
  bool Drop(ItemFacade& dragged) override;

 private:
  void OnWake() override;
  bool Takes(ItemFacade& dragged) const;

  platform::Ref<InOutEffect> _effectInOut;
  ObjectRef _effectStore;
  platform::Need<FlowerGardenInventoryController> _inventoryManager;
};

// The stack of one slot, whose place is its parent. A tap puts one flower on the board; dragged onto another
// slot, it joins a stack of its kind or changes places with any other.
class FlowerGardenInventoryItemView final
    : public platform::Extends<platform::Component, platform::IPointerClick, platform::IDrag> {
 public:
  static void Describe(platform::Description<FlowerGardenInventoryItemView>);

  void SetInfo(int slotIndex);
  void InfoValidate() const;
  int SlotIndex() const { return slotIndex_; }
  platform::Vector3 Home() const { return Object().Parent()->Position(); }

 private:
  void OnPointerClick(const platform::PointerEvent&) override;
  void OnBeginDrag(const platform::PointerEvent& event) override;
  void OnDrag(const platform::PointerEvent& event) override { pointer_ = event.position; }
  void OnEndDrag(const platform::PointerEvent& event) override;
  void OnUpdate() override;
  void Pop() const;
  void DropTo(FlowerGardenInventoryItemView& other);
  void MoveHomeFrom(const platform::Vector3& place) const;

  platform::Ref<platform::Image> _imageIcon;
  TextRef _textCount;

  platform::Need<FlowerGardenInventoryController> _inventoryManager;
  int slotIndex_ = 0;
  std::optional<platform::Vector2> pointer_;  // while it is dragged
};

class FlowerGardenInventoryPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<FlowerGardenInventoryPopup>);
  // The nearest one that a stack at this place would touch.
  platform::Ref<FlowerGardenInventoryItemView> SlotAt(const platform::Vector3& place) const;

 private:
  void Construct() override;
  void OnStartShow() override;

  platform::Need<FlowerGardenInventoryController> _inventoryManager;
  std::vector<platform::Ref<FlowerGardenInventoryItemView>> _slots;
};

}  // namespace Vestra
