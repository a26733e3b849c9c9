/*
 * Declares the popup of the bag, its rows and the button that buys another place. The rows are
 * copies of one template, and each holds the item it shows, or none. The button reaches the popup
 * through Instance, which Construct sets.
 */
#pragma once

#include "merge/board_views/widgets/rows.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class ItemInventoryController;
class MergeItemLocal;

// One place of the bag.
class InventoryScrollerRowCellItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<InventoryScrollerRowCellItemView>);

  void SetData(platform::Ref<MergeItemLocal> item);  // none: it is free
  void ShowExpandEffect();

 private:
  void OnWake() override;
  void OnClick();

  platform::Ref<platform::SceneObject> _goExist, _expandEffect;
  platform::Ref<platform::Button> _buttonIcon, _buttonInfo;

  platform::Need<ItemInventoryController> _inventoryManager;
  // Replaced on each reload, so a handler that needs the item after a Pop has to copy the
  // reference first.
  platform::Ref<MergeItemLocal> _data;
};

// Buys one more place.
class InventoryExpansionButton final : public platform::Component {
 public:
  static void Describe(platform::Description<InventoryExpansionButton>);

  void OnClickExtensions();

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textPrice;
  platform::Ref<platform::SceneObject> _goDisable,
      GuideHand;  // the first takes its place when all are bought
  platform::Need<ItemInventoryController> _inventoryManager;
};

// Fills its list as the show starts, but waits until the show is finished before it opens the
// tutorial dialog.
class InventoryPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<InventoryPopup>);
  static inline platform::Ref<InventoryPopup> Instance;

  // Does nothing while the popup is hidden.
  void ShowExpandEffect();
  static bool CanShowTutorial();

 private:
  void Construct() override;
  void OnStartShow() override;
  void OnFinishedShow() override;
  void OnFinishedHide() override;
  void ReloadScroll();

  platform::Ref<InventoryScrollerRowCellItemView> _slot;
  platform::Ref<platform::ScrollView> _scroller;

  platform::Need<ItemInventoryController> _inventoryManager;
  platform::Need<platform::Container> container_;
  // One for each entry in ReloadScroll, in the same order. ShowExpandEffect relies on the last one
  // being a place at the end.
  Copies<InventoryScrollerRowCellItemView> slots_;
};

}  // namespace Vestra
