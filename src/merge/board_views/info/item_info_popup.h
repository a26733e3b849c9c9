#pragma once

#include "core/constants/items.h"
#include "merge/board_views/widgets/item_widgets.h"
#include "merge/board_views/widgets/rows.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/text.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class ItemCollectionController;

// One level of a chain. Its discovery pays coins, once.
class UnlockItemInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<UnlockItemInfoView>);

  void SetView(ItemType item, bool isSelected, bool hasNext);

 private:
  void OnWake() override;
  void Collect();

  platform::Ref<platform::Image> Img_Item;
  platform::Ref<platform::SceneObject> Obj_Question, _goSelect, ArrowIcon;
  platform::Ref<platform::Button> Btn_UnlockReward;
  platform::Ref<platform::Text> Text_Index;

  platform::Need<ItemCollectionController> book_;
  ItemType currentItemType = ItemType::None;
};

// TODO(book): the pages of the collection book, and the list of all that produces a chain
// Explains a chain: its levels, what it gives and where it comes from.
class ItemInfoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<ItemInfoPopup>);

  static void CheckAndShow(ItemType item);
  void ShowChain(ItemType item);

  // The pile that flies for so many.
  static ItemType GetCoinType(int count);
  static ItemType GetJewelType(int count);

 private:
  void Construct() override;
  void ShowRewardState();
  void OnGetRewardButtonClicked();
  void ShowGoods(Copies<ItemIconButton>& cells, const ItemIconButton& original,
                 platform::SceneObject& section, const std::vector<std::string>& names);

  platform::Ref<platform::Text> Text_CategoryName, Text_CategoryDesc, Text_RewardCount;
  platform::Ref<platform::Button> Btn_Reward;
  platform::Ref<platform::SceneObject> Go_Collection, _outItem, _sourceItem;
  std::vector<platform::Ref<platform::SceneObject>> Obj_RewardOnOff;
  platform::Ref<UnlockItemInfoView> infoView;
  platform::Ref<ItemIconButton> _outinfoView, _sourceinfoView;
  platform::Ref<platform::ScrollView> _scrollRect;

  platform::Need<ItemCollectionController> book_;
  platform::Need<platform::Container> container_;
  ItemCategory currentCategory{};
  Copies<UnlockItemInfoView> ItemInfos;
  Copies<ItemIconButton> _outItemList, _sourceItemList;
};

}  // namespace Vestra
