#pragma once

#include "core/constants/items.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/scroll_view.h"
#include "ui/popups/base_popup.h"

// Where items come from, and what comes out of them.
namespace Vestra {

class ItemCollectionController;

// An item with its name and level. All but the icon may be missing from a template.
class ItemInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemInfoView>);

  void SetItemInfo(std::string_view key);  // an item's name, "Diamond", "Coin" or "Energy"
  void SetItemInfo(ItemType item);
  void SetItemInfo(ItemType item,
                   bool checkHas);  // checkHas: one that the player never met is a question mark

  void SetAll();  // no level, no web, no question
  void SetLevel(bool onOff);
  void SetWeb(bool onOff);
  void SetQuestion(bool onOff);
  void OnInfoButtonClicked();
  platform::Vector3 GetIconPos() const { return Img_ItemIcon->Object().Position(); }

 private:
  void OnWake() override;
  void ShowItem(ItemType item);
  void ShowKnown(bool isKnown);

  platform::Ref<platform::Button> Btn_Information;
  platform::Ref<platform::Image> Img_ItemIcon, Img_Question, Img_Web;
  platform::Ref<platform::Text> Text_ItemName, Text_ItemLevelText;
  platform::Ref<platform::SceneObject> Obj_Question;

  platform::Need<ItemCollectionController> _itemCollectionManager;
  ItemType type = ItemType::None;
  bool availDetailView = false;
};

// One item of each chain that brings the items of another.
class ProductedFromItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductedFromItemView>);

  static std::vector<ItemType> SourcesOf(ItemCategory chain);
  static bool KnowsSourceOf(ItemCategory chain) { return IsFromFriends(chain) || !SourcesOf(chain).empty(); }
  void SetView(ItemCategory currentCategory);

 private:
  static bool IsFromFriends(ItemCategory chain) { return chain == ItemCategory::qipao_liuxingyinyue; }
  void SetItems(const std::vector<ItemType>& itemTypes);
  void SetLayouts(const std::vector<ItemType>& fromTypes);

  std::vector<platform::Ref<ItemInfoView>> _itemInfos;
  platform::Ref<platform::SceneObject> obj_FromFriends;
  platform::Ref<platform::RectTransform> panel_Items;
  platform::Ref<platform::ScrollView> _scrollRect;
};

// What a bag, a chest or a generator can give. It is shown with the item's type.
class ChestInfoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<ChestInfoPopup>);

  struct Content {
    ItemType item;
    bool isLocked;
  };
  static std::vector<Content> ContentsOf(ItemType item);
  void Show(bool instantAction, const ViewArguments& args) override;

 private:
  void SetDatas(ItemType item);

  std::vector<platform::Ref<ItemInfoView>> ItemInfos;
  platform::Ref<platform::Image> Img_ItemIcon;
  platform::Ref<platform::Text> Text_TitleName;
  platform::Ref<platform::RectTransform> Panel_Rect;
};

}  // namespace Vestra
