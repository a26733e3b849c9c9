#pragma once

#include "merge/board_views/board/drop_zone.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/ui/input/scroll_view.h"

// The bag on the main board.
namespace Vestra {

class GuideController;
class GuideHandAnimation;
class InOutEffect;
class ItemInventoryController;
class MergeBoardController;

// What is dropped on it goes into the bag.
class BoardInventoryButton : public DropZone {
 public:
  static void Describe(platform::Description<BoardInventoryButton>);

  bool Drop(ItemFacade& dragged) override;

 protected:
  platform::Need<ItemInventoryController> _inventoryManager;
};

// And a press on this one opens the bag.
class InventoryButton final : public BoardInventoryButton {
 public:
  static void Describe(platform::Description<InventoryButton>);

  void In(ItemFacade& dragged) override;
  void Out(ItemFacade&) override;
  bool Drop(ItemFacade& dragged) override;

 private:
  void OnWake() override;
  void OnDisable() override;
  platform::Task<> OnClick();

  platform::Ref<InOutEffect> _effectInOut;
  platform::Ref<platform::SceneObject> _effectStore;
  platform::Ref<GuideHandAnimation> guideHand;
  platform::Need<GuideController> guide_;
};

// The shelf below the board, on which the views of the stored items rest.
class BoardInventoryPopup final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardInventoryPopup>);
  static inline platform::Ref<BoardInventoryPopup> Instance;

  platform::SceneObject& Content() const;

 private:
  void OnWake() override;
  void OnEnable() override;
  void Fill();

  platform::Ref<platform::ScrollView> Scroller;
  platform::Need<ItemInventoryController> _inventoryManager;
  platform::Need<GuideController> guide_;
  platform::Need<MergeBoardController> boards_;
};

}  // namespace Vestra
