/*
 * Runs one popup in two modes: the details of a single chain, or a book page that lists its
 * chains. ShowChain and ShowType fill their part and end in Present, which swaps the two and opens
 * the popup if needed. GoJumpItem scrolls a page to a chain, and opens another page when the chain
 * isn't on this one. The static reward methods pay out for the popup and for the cells, and return
 * whether anything was paid so that callers know to update. An overlay with an item's sources
 * shares one timer between its opening and closing.
 */
#include "merge/board_views/info/item_info_popup.h"

#include "merge/board/item_collection_controller.h"
#include "merge/board_views/info/book_popup.h"
#include "merge/board_views/info/item_sources.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/events.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using AppUtils::I2Format;

DESCRIBE(ItemInfoPopup) {
  BASE(BasePopup);
  FIELDS(Text_CategoryName, Text_CategoryDesc, Text_RewardCount, _goChain, _goPage, panel_Items,
         _panelItemsRootLayout, _panelItemsGridLayout, _scrollRect, _outItem, _sourceItem);
  FIELDS(Btn_Reward, Btn_Info, Btn_InfoBG, Btn_Contents, Img_Reward, Go_Collection, Btn_AdditionalInfo, Obj_RewardOnOff,
         UIItemFromItems);
  FIELDS(itemInfoCell, ItemPos, scrollRectTransform, DisSlider, DisSliderText);
  OPERATIONS(OnInfoButtonClicked);
}

void ItemInfoPopup::Construct() {
  Instance = *this;
  Btn_Reward->OnClick.Add(this, [this] {
    // The category is read at the click, so this one handler serves whichever chain is shown.
    if (OnGetRewardButtonClicked(*RowOfChain(currentCategory), Img_Reward->Position())) ShowRewardState();
  });
  Btn_InfoBG->OnClick.Add(this, &ItemInfoPopup::OnProductedListBGClicked);
  Btn_Contents->OnClick.Add(this, &ItemInfoPopup::ShowContents);
}

void ItemInfoPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Also cuts the timer, so that it doesn't run on into the next opening.
  OnOffFromItems(false);
}

void ItemInfoPopup::Present(bool isPage) {
  _goChain->SetActive(!isPage);
  _goPage->SetActive(isPage);
  // A popup that is already open just changes its mode and isn't shown anew.
  if (!IsShown()) Show();
}

// --- One chain

void ItemInfoPopup::CheckAndShow(ItemType item) {
  // Counted before the test, so a press without an item counts too.
  CountPress(BoardPress::Information);
  if (item == ItemType::None) return;
  // The position in the season table is what PlantBook is opened with, so each row that doesn't
  // match must advance it.
  int index = 0;
  for (const GDEPeriodicalEventData& season : GDEDataManager::GetAllItems<GDEPeriodicalEventData>()) {
    if (season.ItemCategory == NameOf(DataItem::GetCategory(item))) {
      UIViewController::ShowView("PlantBook", index);
      return;
    }
    ++index;
  }
  if (const auto popup = UIViewController::GetView<ItemInfoPopup>("ItemInfo")) popup->ShowChain(item);
}

void ItemInfoPopup::ShowChain(ItemType item) {
  OnOffFromItems(false);
  // Item and category come first: ShowRewardState below and the button handlers read them.
  currentItemType = item;
  currentCategory = DataItem::GetCategory(item);
  Btn_AdditionalInfo->SetActive(currentCategory == ItemCategory::Fond ||
                                currentCategory == ItemCategory::diaoxiang);
  Btn_Info->Object().SetActive(ProductedFromItemView::KnowsSourceOf(currentCategory));
  Btn_Contents->Object().SetActive(!ChestInfoPopup::ContentsOf(item).empty());
  const ChainRow row = RowOfChain(currentCategory);
  // A chain without a row in the book falls back on the item's own name and description.
  Text_CategoryName->SetText(row ? I2Format(row->NameKey) : DataItem::GetNameLoc(item));
  Text_CategoryDesc->SetText(row ? I2Format(row->DescriptionKey) : DataItem::GetDescLoc(item));
  ShowRewardState();

  const auto& chain = DataItem::GetItemTypes(currentCategory);
  panel_Items->Show(chain, item);
  FitLevels(chain.size());
  _outItem->Show(row ? row->GoodsOutput : std::vector<std::string>());
  _sourceItem->Show(row ? row->GoodsSource : std::vector<std::string>());
  Present(false);
  _scrollRect->SetNormalizedPosition(1, Axis::Vertical);
}

// More than three rows scroll.
void ItemInfoPopup::FitLevels(std::size_t count) {
  const auto heightOf = [&grid = *_panelItemsGridLayout](int rows) {
    // Gaps lie between rows, hence one fewer than rows, and none for an empty list. With cells of
    // 200, spacing 10 and padding 5 + 5, 4 rows need 800 + 30 + 10 = 840.
    return rows * grid.CellSize().y + std::max(0, rows - 1) * grid.Spacing().y + grid.Padding().top +
           grid.Padding().foot;
  };
  const int rows = ChainLevels::RowsFor(count);
  RectTransform::Of(panel_Items->Object()).SetLength(Axis::Vertical, heightOf(rows));
  // The list has its full height, but the frame around it asks for three rows at most: 630 in the
  // example above, against 840 for the content.
  _panelItemsRootLayout->SetPreferred({-1, heightOf(std::min(rows, 3))});
}

void ItemInfoPopup::ShowRewardState() {
  const ChainRow row = RowOfChain(currentCategory);
  // The prize is shown before the chain is complete as well, and goes away once it is taken.
  Go_Collection->SetActive(row && row->CollectionJewel > 0 && !book_->HasCollectionReward(currentCategory));
  if (!row) return;
  const bool isComplete = book_->CheckPerfectCollection(currentCategory);
  Text_RewardCount->SetText(std::to_string(row->CollectionJewel));
  // Entry 0 stands for an incomplete chain and entry 1 for a complete one, so the list needs both.
  Obj_RewardOnOff.at(0)->SetActive(!isComplete);
  Obj_RewardOnOff.at(1)->SetActive(isComplete);
}

void ItemInfoPopup::ShowContents() {
  PlayClick();
  UIViewController::ShowView("ChestInfo", currentItemType);
}

// --- A page

std::string ItemInfoPopup::TitleKeyOf(BookTagType page) {
  return Format("Handbook_Ver01_Tips_{}", static_cast<int>(page));
}

ChainRows ItemInfoPopup::GetcategoryDatas(BookTagType page) {
  // Rows keep the order of the table, which is also the order of the cells on the page.
  ChainRows rows;
  for (GDEItemCategoryData& row : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    if (row.BookTagType == page) rows.emplace_back(row);
  }
  return rows;
}

static ItemType FirstWithReward(const ChainRows& rows) {
  // Coins on a level go before the prize of the same chain, but an earlier chain goes before a
  // later one whatever it has. For a prize, the first level stands in for the chain.
  for (const ChainRow& row : rows) {
    const auto& levels = LevelsOf(*row);
    if (const auto item = std::ranges::find_if(levels, AreCoinsWaiting); item != levels.end()) return *item;
    if (IsPrizeWaiting(DataItem::GetItemCategoryInfo(row->Key))) return levels.front();
  }
  return ItemType::None;
}

void ItemInfoPopup::ShowType(BookTagType page, const PageOptions& options) {
  Text_CategoryName->SetText(I2Format(TitleKeyOf(page)));
  if (options.IsMove) {
    // A glide still running would move the list away again after the reset.
    StopTweens(ItemPos);
    ItemPos->SetAnchoredPosition({});
  }
  OnInfoButtonClicked(false);
  const ChainRows rows = GetcategoryDatas(page);
  ItemCells.Show(*container_, *itemInfoCell, rows,
                 [&](ItemInfoCell& cell, const ChainRow& row) { cell.Show(row, options.selected); });
  const auto [found, total] = BookPopup::CountFinds(rows);
  DisSliderText->SetText(Format("{}/{}", found, total));
  ShowShare(*DisSlider, found, total);
  Present(true);
  // Comes after the cells are filled, as the jump adds up their heights. If nothing waits, the
  // item is None and the jump does nothing.
  if (options.isMoveFirstRewardPos) GoJumpItem(FirstWithReward(rows), false);
}

void ItemInfoPopup::ShowSingle(ItemType itemType, bool isShowSelect) {
  const ChainRow row = RowOfChain(DataItem::GetCategory(itemType));
  // Chains outside the book have no page to open.
  if (!row || row->BookTagType == BookTagType::None) return;
  ShowType(row->BookTagType, {.selected = isShowSelect ? itemType : ItemType::None});
  GoJumpItem(itemType, isShowSelect);
}

void ItemInfoPopup::GoJumpItem(ItemType name, bool isShowSelect) {
  constexpr float gap = 60;
  const ChainRow row = name == ItemType::None ? nullptr : RowOfChain(DataItem::GetCategory(name));
  if (!row) return;
  // Stays empty if no cell holds the chain, which differs from an offset of 0 for the first cell.
  std::optional<float> offset;
  float length = 0;
  for (const auto& cell : ItemCells) {
    if (cell->Row() == row) offset = length;
    // The sum goes on past the match, since the end of the list is needed too. Heights 500, 800
    // and 300 put the third cell at 560 + 860 = 1420 and the length at 1780.
    length += RectTransform::Of(cell->Object()).Height() + gap;
  }
  // ShowSingle fills the cells with the chain's own page and jumps again; that time the chain is
  // found, so the two calls don't go round endlessly.
  if (!offset) return ShowSingle(name, isShowSelect);
  // The gap after the last cell doesn't count. In a window of 1000 the example stops at 1780 - 60
  // - 1000 = 720 instead of 1420.
  GlideTo(*ItemPos, std::min(*offset, length - gap - scrollRectTransform->Height()));
  if (isShowSelect) OnSetItemSelectState(name);
}

void ItemInfoPopup::OnSetItemSelectState(ItemType name) {
  for (const auto& cell : ItemCells) {
    // The first cell that has the item ends the search.
    if (cell->Select(name)) return;
  }
}

// --- Rewards

bool ItemInfoPopup::OnInfoUnlockButtonClicked(ItemType item, const Vector3& pos) {
  // Asked again at the click, so a second one after the payment gets nothing.
  if (!AreCoinsWaiting(item)) return false;
  const int coins = DataItem::GetData(item)->InfoUnlockCoin;
  CountPress(BoardPress::CoinCollection);
  PlayClick();
  PlaySfx(SFX::xu_qingqiao_yingbi);
  FundController::Instance->AddGold(coins, FundController::CoinEarnedBy::ETC);
  // Has to be recorded before the book is refreshed, or its dot would still count these coins.
  ItemCollectionController::Instance->AddCollectionReward(item);
  OnRefreshBookPopupRed(DataItem::GetCategory(item));
  GetEffectController::Instance->Get(GetCoinType(coins), pos);
  return true;
}

bool ItemInfoPopup::OnGetRewardButtonClicked(const GDEItemCategoryData& Category, const Vector3& pos) {
  const ItemCategory chain = DataItem::GetItemCategoryInfo(Category.Key);
  // The same guard as for coins: once AddCollectionReward has recorded the chain, another click
  // returns false.
  if (!IsPrizeWaiting(chain)) return false;
  CountPress(BoardPress::JewelCollection);
  PlayClick();
  PlaySfx(SFX::xu_qingqiao_baoshi);
  FundController::Instance->AddJewel(Category.CollectionJewel,
                                     FundController::JewelEarnedBy::Object_Collection_Reward);
  ItemCollectionController::Instance->AddCollectionReward(chain);
  GetEffectController::Instance->Get(GetJewelType(Category.CollectionJewel), pos);
  return true;
}

void ItemInfoPopup::OnRefreshBookPopupRed(ItemCategory itemCategory) {
  // The book may not have been built yet, and a chain may have no row; in both cases there is
  // nothing to refresh.
  if (const ChainRow row = RowOfChain(itemCategory); row && BookPopup::Instance)
    BookPopup::Instance->SetItemRed(*row);
}

static ItemType LargestPile(ItemType smallest, int GDEItemTapData::* worth, int count) {
  ItemType largest = smallest;
  for (const ItemType pile : DataItem::GetItemTypes(DataItem::GetCategory(smallest))) {
    // Keeps the last pile that fits, so the chain must rise in worth to give the largest. With
    // piles of 1, 5 and 20, a count of 12 gives the pile of 5; a count below them all gives the
    // smallest.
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

// --- The overlay

void ItemInfoPopup::OnOffFromItems(bool onOff) {
  // Any direct switch overrules a pending one, so an old timer can't close an overlay that was
  // just opened.
  if (infoBtnTimer) infoBtnTimer->Cut();
  Btn_InfoBG->Object().SetActive(onOff);
}

void ItemInfoPopup::OnInfoButtonClicked(bool onOff) {
  // Restarts the wait: a second false within 3 seconds counts from then.
  if (infoBtnTimer) infoBtnTimer->Cut();
  if (!onOff) {
    // Closing this way is delayed, whereas OnOffFromItems(false) closes at once.
    infoBtnTimer = InSeconds(3, this, [this] { OnOffFromItems(false); });
    return;
  }
  CountPress(BoardPress::PopupInformation);
  OnOffFromItems(true);
  // Shows the sources of the chain last set by ShowChain; ShowType doesn't change it.
  UIItemFromItems->SetView(currentCategory);
}

void ItemInfoPopup::OnProductedListBGClicked() {
  PlayClick();
  OnOffFromItems(false);
}

}  // namespace Vestra
