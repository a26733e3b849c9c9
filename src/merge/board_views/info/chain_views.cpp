/*
 * Fills the views of a chain: its levels, the goods it gives or comes from, and its title and
 * prize. ItemInfoCell works out heights from the table row and sets them on its parts, so lists
 * can be laid out and scrolled by those numbers. What can be claimed is asked of the collection
 * controller each time, and clicks go on to ItemInfoPopup, which pays. The small helpers for bars,
 * hands and gliding are shared with the book and the popup.
 */
#include "merge/board_views/info/chain_views.h"

#include "core/resources/atlas_config.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board_views/info/book_popup.h"
#include "merge/board_views/info/item_info_popup.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/effects.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UnlockItemInfoView) {
  BASE(Component);
  FIELDS(Img_Item, Obj_Question, _goSelect, ArrowIcon, Btn_UnlockReward, Text_Index);
}
DESCRIBE(ChainLevels) {
  BASE(Component);
  FIELDS(infoView);
}
DESCRIBE(GoodInfoCell) {
  BASE(Component);
  FIELDS(Img_Item, Btn_Jump);
}
DESCRIBE(ChainGoods) {
  BASE(Component);
  FIELDS(_cell);
}
DESCRIBE(ItemInfoCell) {
  BASE(Component);
  FIELDS(TitleLabel, RewardText, RewardItem, RewardIcon, RewardButtonHand, RewardButton, Item, OutItem,
         SourceItem);
}

ChainRow RowOfChain(ItemCategory chain) { return GDEDataManager::Get<GDEItemCategoryData>(NameOf(chain)); }

const std::vector<ItemType>& LevelsOf(const GDEItemCategoryData& chain) {
  // Static, because a reference to it is returned and must outlive the call.
  static const std::vector<ItemType> none;
  const ItemCategory category = DataItem::GetItemCategoryInfo(chain.Key);
  return category == ItemCategory{} ? none : DataItem::GetItemTypes(category);
}

bool IsPrizeWaiting(ItemCategory chain) {
  const ItemCollectionController& book = *ItemCollectionController::Instance;
  const ChainRow row = RowOfChain(chain);
  // The row is tested first, as a chain may have none; a prize of 0 diamonds never waits.
  return row && row->CollectionJewel > 0 && book.CheckPerfectCollection(chain) &&
         !book.HasCollectionReward(chain);
}

bool AreCoinsWaiting(ItemType item) {
  const ItemCollectionController& book = *ItemCollectionController::Instance;
  // The table is read last, and just for items that are discovered and unpaid.
  return book.HasCollection(item) && !book.HasCollectionReward(item) &&
         DataItem::GetData(item)->InfoUnlockCoin > 0;
}

void ShowAsCollected(Image& icon, bool isDiscovered, bool isSeenOnly) {
  // Anything not discovered is drawn at about 59% opacity.
  icon.SetAlpha(isDiscovered ? 1 : 150 / 255.0f);
  icon.Object().FindOrAdd<GreyEffect>().SetEnabled(isSeenOnly);
}

void ShowShare(Slider& bar, int found, int total) {
  // 1 of 50 would be 0.02 and is shown as 0.1; nothing found stays at 0. A found count above 0
  // needs a total above 0.
  bar.SetValue(found > 0 ? std::max(0.1f, static_cast<float>(found) / total) : 0);
}

void PulseHand(SceneObject& hand, bool on) {
  // A stopped pulse can leave the hand at any size between 0.8 and 1, so the scale is reset before
  // it is shown or started again.
  StopTweens(hand);
  hand.SetLocalScale(Vector3::One);
  hand.SetActive(on);
  if (!on) return;
  // One round lasts 1.25 seconds: a quarter down, a quarter up, then the rest.
  Sequence()
      .Append(ScaleTo(hand, 0.8f, 0.25f))
      .Append(ScaleTo(hand, 1, 0.25f))
      .AppendPause(0.75f)
      .Repeated(kEndless);
}

void GlideTo(RectTransform& list, float offset) {
  // Two glides at once would both write the position.
  StopTweens(list);
  // Offsets below 0, which callers get when the content is shorter than its window, become 0.
  Animate(list, list.AnchoredPosition().y, std::max(0.0f, offset), 1,
          [&list](float y) { list.SetAnchoredPosition({0, y}); });
}

// --- Levels

void UnlockItemInfoView::OnWake() {
  Btn_UnlockReward->OnClick.Add(this, [this] { Collect(); });
  // The result counts as 1 or 0, so a click that pays nothing leaves the count as it was.
  Object().Find<Button>()->OnClick.Add(this, [this] { DataItem::AllRedCount -= Collect(); });
}

void UnlockItemInfoView::SetView(ItemType item) {
  currentItemType = item;
  // Seen only through a quest counts just while the item is not discovered, so one of three looks
  // applies: full icon, grey icon or question mark.
  const bool isDiscovered = book_->HasCollection(item),
             isSeenOnly = !isDiscovered && book_->HasCollectionQuest(item);
  Obj_Question->SetActive(!isDiscovered && !isSeenOnly);
  Img_Item->Object().SetActive(isDiscovered || isSeenOnly);
  Img_Item->SetSprite(AtlasConfig::Instance->GetItemIcon(item));
  ShowAsCollected(*Img_Item, isDiscovered, isSeenOnly);
  Text_Index->SetText(std::to_string(DataItem::GetLevel(item)));
  SetButton();
}

void UnlockItemInfoView::SetButton() {
  Btn_UnlockReward->Object().SetActive(AreCoinsWaiting(currentItemType));
}

void UnlockItemInfoView::SetSelect(bool value) {
  // The selection mark is optional in the layout.
  if (_goSelect) _goSelect->SetActive(value);
}

bool UnlockItemInfoView::Collect() {
  const bool isPaid = ItemInfoPopup::OnInfoUnlockButtonClicked(currentItemType, GetIconPos());
  // Asked again after the payment, which makes the button disappear.
  SetButton();
  return isPaid;
}

void ChainLevels::Show(const std::vector<ItemType>& chain, ItemType selected) {
  ItemList.Show(*container_, *infoView, chain, [&](UnlockItemInfoView& view, const ItemType& level) {
    view.SetView(level);
    view.SetSelect(level == selected);
    // The position comes from the level's address, so it must be a reference into chain itself and
    // not a copy. With 6 levels the arrow follows 1, 2, 3 and 5: level 4 ends a row and level 6
    // ends the chain.
    view.SetIcon(level != chain.back() && (&level - chain.data() + 1) % Columns != 0);
  });
}

bool ChainLevels::Select(ItemType item) {
  const auto view = std::ranges::find(ItemList, item, [](const auto& one) { return one->CurrentItemType(); });
  // Marks the level without clearing another mark; Show is what resets them.
  if (view != ItemList.end()) (*view)->SetSelect(true);
  return view != ItemList.end();
}

// --- Goods

void GoodInfoCell::OnWake() {
  Btn_Jump->OnClick.Add(this, [this] {
    if (item_ != ItemType::None) ItemInfoPopup::Instance->ShowChain(item_);
  });
}

void GoodInfoCell::SetInfo(ItemType item) {
  item_ = item;
  Img_Item->SetEnabled(item != ItemType::None);
  // Without an item the old sprite stays set, but the image is disabled.
  if (item != ItemType::None) Img_Item->SetSprite(AtlasConfig::Instance->GetItemIcon(item));
}

void ChainGoods::Show(const std::vector<std::string>& names) {
  Object().SetActive(!names.empty());
  cells_.Show(*container_, *_cell, names,
              [](GoodInfoCell& cell, const std::string& name) { cell.SetInfo(DataItem::GetItemType(name)); });
}

// --- A chain on a page

namespace {

constexpr float cellWidth = 888, titleHeight = 70, prizeHeight = 150;

float LevelsHeight(const GDEItemCategoryData& chain) {
  const int rows = ChainLevels::RowsFor(LevelsOf(chain).size());
  // 5 levels take 2 rows: 2 * 220 + 10 = 450.
  return rows == 0 ? 0 : rows * 220 + 10;
}

float GoodsHeight(const std::vector<std::string>& goods) {
  // 5 goods take 2 rows: 2 * 180 + 73 = 433. The 73 is left out along with the empty block.
  return goods.empty() ? 0 : ChainLevels::RowsFor(goods.size()) * 180 + 73;
}

void SetHeight(Component& part, float height) {
  RectTransform::Of(part.Object()).SetSize({cellWidth, height});
}

}  // namespace

float ItemInfoCell::GetItemViewCellSize(const GDEItemCategoryData& categoryData) {
  // Must add up the same heights that Show gives the parts. 5 levels, 3 outputs and no sources
  // make 70 + 450 + 253 + 0 = 773; Show adds 150 for a waiting prize.
  return titleHeight + LevelsHeight(categoryData) + GoodsHeight(categoryData.GoodsOutput) +
         GoodsHeight(categoryData.GoodsSource);
}

void ItemInfoCell::OnWake() { RewardButton->OnClick.Add(this, &ItemInfoCell::TakePrize); }

void ItemInfoCell::Show(const ChainRow& row, ItemType selected) {
  row_ = row;
  const ItemCategory chain = DataItem::GetItemCategoryInfo(row->Key);
  const bool hasPrize = IsPrizeWaiting(chain);
  SetHeight(*this, GetItemViewCellSize(*row) + (hasPrize ? prizeHeight : 0));
  TitleLabel->SetText(AppUtils::I2Format(row->NameKey));
  RewardText->SetText(std::to_string(row->CollectionJewel));
  RewardIcon->SetActive(hasPrize);
  RewardItem->SetActive(hasPrize);
  SetRewardHandHint(hasPrize && chain == BookPopup::FirstChain);

  Item->Show(LevelsOf(*row), selected);
  SetHeight(*Item, LevelsHeight(*row));
  OutItem->Show(row->GoodsOutput);
  SetHeight(*OutItem, GoodsHeight(row->GoodsOutput));
  SourceItem->Show(row->GoodsSource);
  SetHeight(*SourceItem, GoodsHeight(row->GoodsSource));
}

void ItemInfoCell::TakePrize() {
  // A copy, because ShowType fills the cells again and that assigns row_.
  const ChainRow row = row_;
  if (!ItemInfoPopup::OnGetRewardButtonClicked(*row, RewardIcon->Position())) return;
  // The cell loses its prize height here; the list keeps its place instead of going back to the
  // top.
  ItemInfoPopup::Instance->ShowType(row->BookTagType, {.IsMove = false});
  ItemInfoPopup::OnRefreshBookPopupRed(DataItem::GetItemCategoryInfo(row->Key));
  --DataItem::AllRedCount;
}

}  // namespace Vestra
