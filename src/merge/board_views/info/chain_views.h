#pragma once

#include "core/constants/items.h"
#include "merge/board_views/widgets/rows.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// The pieces from which the pages of the collection book, and the popup of a single chain, are made.
namespace Vestra {

class GDEItemCategoryData;
class ItemCollectionController;

using ChainRow = platform::Ref<GDEItemCategoryData>;
using ChainRows = std::vector<ChainRow>;

ChainRow RowOfChain(ItemCategory chain);  // none for a chain that the book does not know
const std::vector<ItemType>& LevelsOf(const GDEItemCategoryData& chain);
bool IsPrizeWaiting(ItemCategory chain);  // it is complete, and its diamonds are not taken
bool AreCoinsWaiting(ItemType item);

// An item that was only seen is pale and grey.
void ShowAsCollected(platform::Image& icon, bool isDiscovered, bool isSeenOnly);
// A bar that is not empty shows at least a tenth.
void ShowShare(platform::Slider& bar, int found, int total);
// The hand that teaches the first prize of the book.
void PulseHand(platform::SceneObject& hand, bool on);
void GlideTo(platform::RectTransform& list, float offset);

// One level of a chain. Its discovery pays coins, once.
class UnlockItemInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<UnlockItemInfoView>);

  void SetView(ItemType item);
  void SetButton();
  void SetSelect(bool value);
  void SetIcon(bool show) { ArrowIcon->SetActive(show); }  // the arrow to the next level
  ItemType CurrentItemType() const { return currentItemType; }
  platform::Vector3 GetIconPos() const { return Img_Item->Object().Position(); }

 private:
  void OnWake() override;
  bool Collect();

  platform::Ref<platform::Image> Img_Item;
  platform::Ref<platform::SceneObject> Obj_Question, _goSelect, ArrowIcon;
  platform::Ref<platform::Button> Btn_UnlockReward;
  platform::Ref<platform::Text> Text_Index;

  platform::Need<ItemCollectionController> book_;
  ItemType currentItemType = ItemType::None;
};

// All levels of a chain, in rows of four.
class ChainLevels final : public platform::Component {
 public:
  static void Describe(platform::Description<ChainLevels>);

  static constexpr int Columns = 4;
  static int RowsFor(std::size_t cells) { return (static_cast<int>(cells) + Columns - 1) / Columns; }

  void Show(const std::vector<ItemType>& chain, ItemType selected);
  bool Select(ItemType item);  // false: it is not among them

 private:
  platform::Ref<UnlockItemInfoView> infoView;

  platform::Need<platform::Container> container_;
  Copies<UnlockItemInfoView> ItemList;
};

// Leads to the chain of its item.
class GoodInfoCell final : public platform::Component {
 public:
  static void Describe(platform::Description<GoodInfoCell>);

  void SetInfo(ItemType item);

 private:
  void OnWake() override;

  platform::Ref<platform::Image> Img_Item;
  platform::Ref<platform::Button> Btn_Jump;
  ItemType item_ = ItemType::None;
};

// What a chain gives, or what it comes from. It is away without any.
class ChainGoods final : public platform::Component {
 public:
  static void Describe(platform::Description<ChainGoods>);

  void Show(const std::vector<std::string>& names);

 private:
  platform::Ref<GoodInfoCell> _cell;

  platform::Need<platform::Container> container_;
  Copies<GoodInfoCell> cells_;
};

// One chain on a page of the book.
class ItemInfoCell final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemInfoCell>);

  static float GetItemViewCellSize(const GDEItemCategoryData& categoryData);  // without the prize

  void Show(const ChainRow& row, ItemType selected);
  void SetRewardHandHint(bool on) { PulseHand(*RewardButtonHand, on); }
  bool Select(ItemType item) { return Item->Select(item); }
  const ChainRow& Row() const { return row_; }

 private:
  void OnWake() override;
  void TakePrize();

  platform::Ref<platform::Text> TitleLabel, RewardText;
  platform::Ref<platform::SceneObject> RewardItem, RewardIcon, RewardButtonHand;
  platform::Ref<platform::Button> RewardButton;
  platform::Ref<ChainLevels> Item;
  platform::Ref<ChainGoods> OutItem, SourceItem;

  ChainRow row_;
};

}  // namespace Vestra
