#pragma once

#include "core/constants/merge_game.h"
#include "merge/board_views/info/chain_views.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class ProductedFromItemView;

struct PageOptions {
  bool IsMove = true;                  // back to its top
  bool isMoveFirstRewardPos = false;   // and from there to the first thing that can be taken
  ItemType selected = ItemType::None;  // gets a frame
};

// Explains a chain: its levels, what it gives and where it comes from. Or all chains of one page of the book.
class ItemInfoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<ItemInfoPopup>);

  static inline platform::Ref<ItemInfoPopup> Instance;

  // --- One chain
  static void CheckAndShow(ItemType item);
  void ShowChain(ItemType item);

  // --- A page
  static std::string TitleKeyOf(BookTagType page);
  static ChainRows GetcategoryDatas(BookTagType page);
  void ShowType(BookTagType page, const PageOptions& options);
  void ShowSingle(ItemType itemType, bool isShowSelect);  // its page, scrolled to its chain
  void GoJumpItem(ItemType name, bool isShowSelect);
  void OnSetItemSelectState(ItemType name);

  // --- Rewards. They fly from that place. False: there is nothing to take.
  static bool OnInfoUnlockButtonClicked(ItemType item, const platform::Vector3& pos);
  static bool OnGetRewardButtonClicked(const GDEItemCategoryData& Category, const platform::Vector3& pos);
  static void OnRefreshBookPopupRed(ItemCategory itemCategory);
  static ItemType GetCoinType(int count);  // the pile that flies for so many
  static ItemType GetJewelType(int count);

  // --- The overlay with all that brings the chain
  void OnInfoButtonClicked(bool onOff);  // off: after three seconds
  void OnOffFromItems(bool onOff);
  void OnProductedListBGClicked();

 private:
  void Construct() override;
  void OnStartHide() override;
  void Present(bool isPage);
  void ShowRewardState();
  void FitLevels(std::size_t count);
  void ShowContents();

  platform::Ref<platform::Text> Text_CategoryName, Text_CategoryDesc, Text_RewardCount;
  platform::Ref<platform::SceneObject> _goChain, _goPage;

  platform::Ref<ChainLevels> panel_Items;
  platform::Ref<platform::LayoutElement> _panelItemsRootLayout;
  platform::Ref<platform::GridGroup> _panelItemsGridLayout;
  platform::Ref<platform::ScrollView> _scrollRect;
  platform::Ref<ChainGoods> _outItem, _sourceItem;
  platform::Ref<platform::Button> Btn_Reward, Btn_Info, Btn_InfoBG, Btn_Contents;
  platform::Ref<platform::SceneObject> Img_Reward, Go_Collection, Btn_AdditionalInfo;
  std::vector<platform::Ref<platform::SceneObject>>
      Obj_RewardOnOff;  // before the chain is complete, and after
  platform::Ref<ProductedFromItemView> UIItemFromItems;

  platform::Ref<ItemInfoCell> itemInfoCell;
  platform::Ref<platform::RectTransform> ItemPos, scrollRectTransform;
  platform::Ref<platform::Slider> DisSlider;
  platform::Ref<platform::Text> DisSliderText;

  platform::Need<ItemCollectionController> book_;
  platform::Need<platform::Container> container_;
  ItemType currentItemType = ItemType::None;
  ItemCategory currentCategory{};
  Copies<ItemInfoCell> ItemCells;
  platform::Ptr<platform::Tie> infoBtnTimer;
};

}  // namespace Vestra
