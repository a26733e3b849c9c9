/*
 * Builds the collection book from the chain table: one cover for each page that has chains, with
 * its progress, red dot and hint hand. BookPopup collects the pages, fills the covers and glides
 * to the first one with a red dot. A reward taken elsewhere comes back through SetItemRed, which
 * lets the covers work out their marks again. BookButton keeps its own mark from a shared static
 * count, recounted when the screen changes or a view closes.
 */
#include "merge/board_views/info/book_popup.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/guide/guide_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/effects.h"
#include "savedata/tables/items/data_item.h"
#include "scene/localized_text.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BookContentCell) {
  BASE(Component);
  FIELDS(_hand, Reddot, mainImage, LookDetails, mainName, sliderText, slider, jumpButton, imagesList);
}
DESCRIBE(BookPopup) {
  BASE(BasePopup);
  FIELDS(content, scrollTransform, contentGridLayoutGroup, bookContentCell, slider, sliderText);
}
DESCRIBE(BookButton) {
  BASE(Component);
  FIELDS(button, RedIcon);
}

// Stops at the first level that passes; chains without levels count as no match.
static bool AnyItem(const ChainRows& chains, bool (*test)(ItemType)) {
  return std::ranges::any_of(
      chains, [test](const ChainRow& row) { return std::ranges::any_of(LevelsOf(*row), test); });
}

// --- A page's cover

bool BookContentCell::GetRedInfo(ItemType item) {
  // A waiting prize belongs to the chain, so it makes this true for each of its levels.
  return AreCoinsWaiting(item) || IsPrizeWaiting(DataItem::GetCategory(item));
}

bool BookContentCell::IsFound(ItemType item) {
  const ItemCollectionController& book = *ItemCollectionController::Instance;
  return book.HasCollection(item) || book.HasCollectionQuest(item);
}

// With the whole chain discovered, this holds until the item's own reward is taken, even if the
// chain's prize still waits.
bool BookContentCell::GetRewardInfo(ItemType item) {
  const ItemCategory chain = DataItem::GetCategory(item);
  return IsPrizeWaiting(chain) &&
         (DataItem::GetDiscoveredItemCount(item) != DataItem::GetItemTypeCount(chain) ||
          !ItemCollectionController::Instance->HasCollectionReward(item));
}

void BookContentCell::OnWake() {
  jumpButton->OnClick.Add(this, [this] {
    // cellNum is read at the click, so a cover that has been given another page opens that one.
    UIViewController::GetView<ItemInfoPopup>("ItemInfo")->ShowType(cellNum, {.isMoveFirstRewardPos = true});
    PulseHand(*_hand, false);
  });
}

void BookContentCell::InitInfo(BookTagType page) {
  // The page and its chains must be set before SetRed, which reads both.
  cellNum = page;
  gDEItems = ItemInfoPopup::GetcategoryDatas(page);
  mainName->SetText(AppUtils::I2Format(ItemInfoPopup::TitleKeyOf(page)));
  // Page value 1 takes picture 0; at() throws if a page has no picture.
  mainImage->SetSprite(imagesList.at(static_cast<int>(page) - 1));
  const bool isFound = AnyItem(gDEItems, IsFound);
  LookDetails->SetSprite(
      AtlasConfig::Instance->GetSprite(AtlasType::AtlasUI, isFound ? "Btn_Details" : "Ui_Locking"));
  mainImage->Object().FindOrAdd<GreyEffect>().SetEnabled(!isFound);
  const auto [found, total] = BookPopup::CountFinds(gDEItems);
  sliderText->SetText(Format("{}/{}", found, total));
  ShowShare(*slider, found, total);
  SetRed(page);
}

void BookContentCell::SetRed(BookTagType changedPage) {
  // The hand is worked out whichever page changed, while the dot below follows its own page alone.
  PulseHand(*_hand, cellNum == BookTagType::Common &&
                        GetRewardInfo(DataItem::GetItemTypes(BookPopup::FirstChain).back()));
  if (changedPage == cellNum) Reddot->SetActive(AnyItem(gDEItems, GetRedInfo));
}

// --- The book

BookPopup::Finds BookPopup::CountFinds(const ChainRows& chains) {
  Finds finds;
  for (const ChainRow& row : chains) {
    const auto& levels = LevelsOf(*row);
    // The last level is asked on behalf of its chain; an empty chain has none, and adds nothing to
    // either sum.
    if (!levels.empty()) finds.found += DataItem::GetObtainItemCount(levels.back());
    finds.total += static_cast<int>(levels.size());
  }
  return finds;
}

void BookPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // Back to the start first, since RefreshView may then begin a glide from here.
  content->SetAnchoredPosition({});
  RefreshView();
}

void BookPopup::RefreshView() {
  // The set drops repeated pages and orders them by their enum value.
  std::set<BookTagType> pages;
  for (const GDEItemCategoryData& row : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    if (row.BookTagType != BookTagType::None) pages.insert(row.BookTagType);
  }
  cells.Show(*container_, *bookContentCell, std::vector(pages.begin(), pages.end()),
             [](BookContentCell& cell, BookTagType page) { cell.InitInfo(page); });
  const auto firstRed = std::ranges::find_if(cells, [](const auto& cell) { return cell->IsRed(); });
  if (firstRed != cells.end()) OnMoveFirstRedPosition(static_cast<int>(firstRed - cells.begin()));

  const int found = DataItem::GetAllDiscoveredItemCount(),
            total = DataItem::GetCurrentAllDiscoveredItemCount();
  ShowShare(*slider, found, total);
  // Whole percents, rounded down: 37 of 150 gives 24%. An empty total gives 0 instead of a
  // division by zero.
  sliderText->SetText(Format("{}%", total > 0 ? 100 * found / total : 0));
}

void BookPopup::OnMoveFirstRedPosition(int index) {
  // One glide for each opening: later refreshes leave the list where the player has it, until
  // OnDisable clears the flag.
  if (std::exchange(isMove, true)) return;
  const float height = contentGridLayoutGroup->CellSize().y;
  const auto rows = (cells.end() - cells.begin() + 1) / 2;
  // Covers stand two to a row. With 7 covers of height 300 in a window of 800, index 5 is in row 2
  // at 600, but the end of the list limits the glide to 1200 - 800 = 400. If all fits, the limit
  // is negative and GlideTo turns it into 0.
  GlideTo(*content, std::min(height * (index / 2), height * rows - scrollTransform->Height()));
}

void BookPopup::SetItemRed(const GDEItemCategoryData& gDEItem) {
  for (const auto& cell : cells) cell->SetRed(gDEItem.BookTagType);
}

// --- Its button

void BookButton::OnInjected() {
  UniRxAssistant::OnClickSoundAsObservable(*button).Subscribe(this, [] { ShowBookPopup(); });
  guide_->ObsPossibleBook().Subscribe(this, [this](bool isOpen) { Object().SetActive(isOpen); });
  // The button also stands on the board, and stays on the screen while the book is read.
  Merge(_screenManager->ScreenState().Values().Signal(), Receive<UIViewPop>().Signal())
      .Subscribe(this, [this] {
        // The recount must come first, as ShowRed just reads the stored number.
        GetRedCount();
        ShowRed();
      });
}

void BookButton::ShowRed() { RedIcon->SetActive(DataItem::AllRedCount > 0); }

int BookButton::GetRedCount() {
  // Starts from zero, so repeated calls don't add up.
  DataItem::AllRedCount = 0;
  for (const GDEItemCategoryData& row : GDEDataManager::GetAllItems<GDEItemCategoryData>()) {
    if (row.BookTagType == BookTagType::None) continue;  // he would look for it on every page
    DataItem::AllRedCount +=
        static_cast<int>(std::ranges::count_if(LevelsOf(row), BookContentCell::GetRedInfo));
  }
  return DataItem::AllRedCount;
}

void BookButton::ShowBookPopup() { UIViewController::ShowView("Book"); }

}  // namespace Vestra
