#include "merge/board_views/info/item_info_popup.h"

#include "core/resources/atlas_config.h"
#include "merge/board/item_collection_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "platform/ui/effects.h"
#include "savedata/tables/data_item.h"
#include "scene/localized_text.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UnlockItemInfoView) {
  BASE(Component);
  FIELDS(Img_Item, Obj_Question, _goSelect, ArrowIcon, Btn_UnlockReward, Text_Index);
}
DESCRIBE(ItemInfoPopup) {
  BASE(BasePopup);
  FIELDS(Text_CategoryName, Text_CategoryDesc, Text_RewardCount, Btn_Reward, Go_Collection, _outItem,
         _sourceItem, Obj_RewardOnOff, infoView, _outinfoView, _sourceinfoView, _scrollRect);
}

static Ref<GDEItemCategoryData> RowOf(ItemCategory chain) {
  return GDEDataManager::Get<GDEItemCategoryData>(NameOf(chain));
}

void UnlockItemInfoView::OnWake() {
  for (const auto& button : {Btn_UnlockReward, Object().Find<Button>()})
    button->OnClick.Add(this, &UnlockItemInfoView::Collect);
}

void UnlockItemInfoView::SetView(ItemType item, bool isSelected, bool hasNext) {
  currentItemType = item;
  const bool isDiscovered = book_->HasCollection(item),
             isKnown = isDiscovered || book_->HasCollectionQuest(item);
  Obj_Question->SetActive(!isKnown);
  Img_Item->Object().SetActive(isKnown);
  Img_Item->SetSprite(AtlasConfig::Instance->GetItemIcon(item));
  Img_Item->SetAlpha(isDiscovered ? 1 : 150 / 255.0f);
  Img_Item->Object().Find<GreyEffect>()->SetEnabled(!isDiscovered);
  Btn_UnlockReward->Object().SetActive(isDiscovered && !book_->HasCollectionReward(item));
  Text_Index->SetText(std::to_string(DataItem::GetLevel(item)));
  _goSelect->SetActive(isSelected);
  ArrowIcon->SetActive(hasNext);
}

void UnlockItemInfoView::Collect() {
  if (!book_->HasCollection(currentItemType) || book_->HasCollectionReward(currentItemType)) return;
  const int coins = DataItem::GetData(currentItemType)->InfoUnlockCoin;
  CountPress(BoardPress::CoinCollection);
  PlayClick();
  PlaySfx(SFX::xu_qingqiao_yingbi);
  FundController::Instance->AddGold(coins, FundController::CoinEarnedBy::ETC);
  book_->AddCollectionReward(currentItemType);
  GetEffectController::Instance->Get(ItemInfoPopup::GetCoinType(coins), Img_Item->Object().Position());
  Btn_UnlockReward->Object().SetActive(false);
}

// TODO(passes): the chains of the periodical events open their "PlantBook"
void ItemInfoPopup::CheckAndShow(ItemType item) {
  CountPress(BoardPress::Information);
  if (item == ItemType::None) return;
  if (const auto popup = UIViewController::GetView<ItemInfoPopup>("ItemInfo")) popup->ShowChain(item);
}

void ItemInfoPopup::Construct() { Btn_Reward->OnClick.Add(this, &ItemInfoPopup::OnGetRewardButtonClicked); }

void ItemInfoPopup::ShowChain(ItemType item) {
  constexpr int columns = 4;
  currentCategory = DataItem::GetCategory(item);
  const auto row = RowOf(currentCategory);
  Text_CategoryName->SetText(row ? AppUtils::I2Format(row->NameKey) : DataItem::GetNameLoc(item));
  Text_CategoryDesc->SetText(row ? AppUtils::I2Format(row->DescriptionKey) : DataItem::GetDescLoc(item));
  ShowRewardState();
  const auto& chain = DataItem::GetItemTypes(currentCategory);
  ItemInfos.Show(*container_, *infoView, chain, [&](auto& view, const ItemType& level) {
    view.SetView(level, level == item, level != chain.back() && (&level - chain.data() + 1) % columns != 0);
  });
  ShowGoods(_outItemList, *_outinfoView, *_outItem, row ? row->GoodsOutput : std::vector<std::string>());
  ShowGoods(_sourceItemList, *_sourceinfoView, *_sourceItem,
            row ? row->GoodsSource : std::vector<std::string>());
  if (!IsShown()) Show();
  _scrollRect->SetNormalizedPosition(1, Axis::Vertical);
}

void ItemInfoPopup::ShowGoods(Copies<ItemIconButton>& cells, const ItemIconButton& original,
                              SceneObject& section, const std::vector<std::string>& names) {
  section.SetActive(!names.empty());
  cells.Show(*container_, original, names,
             [](auto& cell, const std::string& name) { cell.SetItem(DataItem::GetItemType(name)); });
}

void ItemInfoPopup::ShowRewardState() {
  const auto row = RowOf(currentCategory);
  Go_Collection->SetActive(row && row->CollectionJewel > 0 && !book_->HasCollectionReward(currentCategory));
  if (!row) return;
  const bool isComplete = book_->CheckPerfectCollection(currentCategory);
  Text_RewardCount->SetText(std::to_string(row->CollectionJewel));
  Obj_RewardOnOff.at(0)->SetActive(!isComplete);
  Obj_RewardOnOff.at(1)->SetActive(isComplete);
}

void ItemInfoPopup::OnGetRewardButtonClicked() {
  if (book_->HasCollectionReward(currentCategory) || !book_->CheckPerfectCollection(currentCategory)) return;
  const int jewels = RowOf(currentCategory)->CollectionJewel;
  CountPress(BoardPress::JewelCollection);
  PlayClick();
  PlaySfx(SFX::xu_qingqiao_baoshi);
  FundController::Instance->AddJewel(jewels, FundController::JewelEarnedBy::Object_Collection_Reward);
  book_->AddCollectionReward(currentCategory);
  GetEffectController::Instance->Get(GetJewelType(jewels), Btn_Reward->Object().Position());
  ShowRewardState();
}

static ItemType LargestPile(ItemType smallest, int GDEItemTapData::* worth, int count) {
  ItemType largest = smallest;
  for (const ItemType pile : DataItem::GetItemTypes(DataItem::GetCategory(smallest))) {
    if ((*DataItem::GetData(pile)->ItemTap).*worth <= count) largest = pile;
  }
  return largest;
}

ItemType ItemInfoPopup::GetCoinType(int count) {
  return LargestPile(ItemType::Gold_01, &GDEItemTapData::Gold, count);
}
ItemType ItemInfoPopup::GetJewelType(int count) {
  return LargestPile(ItemType::Jewel_01, &GDEItemTapData::Jewel, count);
}

}  // namespace Vestra
