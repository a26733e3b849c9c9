/*
 * Turns item tables into views: a cell for one item, a strip of the chains that bring a given
 * chain, and a popup with what an item holds. Strip and popup first collect a plain list of items
 * from the data, then fill cells of the first kind from it through ShowEach. In a cell SetItemInfo
 * must come first and the switches for level, web and question after it, since they correct what
 * it has shown. A tap on a cell leads on to ItemInfoPopup.
 */
#include "merge/board_views/info/item_sources.h"

#include "core/collections/sequences.h"
#include "core/resources/atlas_config.h"
#include "merge/board/item_collection_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/tables/items/data_item.h"
#include "scene/game_log.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ItemInfoView) {
  BASE(Component);
  FIELDS(Btn_Information, Img_ItemIcon, Img_Question, Img_Web, Text_ItemName, Text_ItemLevelText,
         Obj_Question);
}
DESCRIBE(ProductedFromItemView) {
  BASE(Component);
  FIELDS(_itemInfos, obj_FromFriends, panel_Items, _scrollRect);
}
DESCRIBE(ChestInfoPopup) {
  BASE(BasePopup);
  FIELDS(ItemInfos, Img_ItemIcon, Text_TitleName, Panel_Rect);
}

// --- One item

void ItemInfoView::OnWake() {
  if (Btn_Information) Btn_Information->OnClick.Add(this, &ItemInfoView::OnInfoButtonClicked);
}

// The flag is cleared first, and only ShowItem sets it again. So a pile such as Gold_06 for
// "Coin", or a name that is no item, leaves a cell that does not react to a tap. A pile changes
// the icon alone; the texts stay as they were.
void ItemInfoView::SetItemInfo(std::string_view key) {
  availDetailView = false;
  using enum ItemType;
  const ItemType pile = key == "Diamond"  ? Jewel_04
                        : key == "Coin"   ? Gold_06
                        : key == "Energy" ? huoli_05
                                          : None;
  if (pile != None) return AtlasConfig::SetItemIcon2(pile, *Img_ItemIcon);
  Ref<GDEItemData> row;
  DataItem::GetDataByName(key, row) ? ShowItem(row->ItemType())
                                    : AppUtils::Error(Format("\"{}\" is no item", key));
}

void ItemInfoView::SetItemInfo(ItemType item) {
  ShowItem(item);
  ShowKnown(true);
}

// With checkHas, an item neither discovered nor seen in a quest loses its icon to the question
// mark; without it the icon is shown in any case. ShowAsCollected still learns the true state.
void ItemInfoView::SetItemInfo(ItemType item, bool checkHas) {
  ShowItem(item);
  const bool isDiscovered = _itemCollectionManager->HasCollection(item),
             isSeenOnly = !isDiscovered && _itemCollectionManager->HasCollectionQuest(item);
  ShowKnown(isDiscovered || isSeenOnly || !checkHas);
  ShowAsCollected(*Img_ItemIcon, isDiscovered, isSeenOnly);
}

void ItemInfoView::ShowItem(ItemType item) {
  type = item;
  availDetailView = true;
  AtlasConfig::SetItemIcon2(item, *Img_ItemIcon);
  if (Text_ItemName) Text_ItemName->SetText(DataItem::GetNameLoc(item));
  if (Text_ItemLevelText)
    Text_ItemLevelText->SetText(AppUtils::I2Format("Tooltip_Level", DataItem::GetLevel(item)));
}

void ItemInfoView::ShowKnown(bool isKnown) {
  if (Img_Question) Img_Question->Object().SetActive(!isKnown);
  Img_ItemIcon->Object().SetActive(isKnown);
}

void ItemInfoView::SetAll() {
  SetLevel(false);
  SetWeb(false);
  SetQuestion(false);
}

void ItemInfoView::SetLevel(bool onOff) {
  if (Text_ItemLevelText) Text_ItemLevelText->Object().SetActive(onOff);
}

void ItemInfoView::SetWeb(bool onOff) {
  if (Img_Web) Img_Web->Object().SetActive(onOff);
}

// This and ShowKnown both switch the icon, so the later call wins. Switching the question off does
// not make the cell tappable again; that takes a new ShowItem.
void ItemInfoView::SetQuestion(bool onOff) {
  Img_ItemIcon->Object().SetActive(!onOff);
  if (Obj_Question) Obj_Question->SetActive(onOff);
  if (onOff) availDetailView = false;  // it still holds the item that it showed before
}

void ItemInfoView::OnInfoButtonClicked() {
  if (!availDetailView) return;
  PlayClick();
  ItemInfoPopup::CheckAndShow(type);
}

// --- Where a chain comes from

namespace {

// Collects at most one item per source chain. The first one found stands for its chain, so the
// order of the searches decides both the order and the choice.
class SourceSearch {
 public:
  explicit SourceSearch(ItemCategory chain) : chain_(chain) {
    const auto first = DataItem::GetFirstData(chain);
    isOfEvent_ = first && !first->EventKey.empty();
  }

  // The items that have, in one of these links, a row whose list names an item of the chain.
  template <class Row, class... Links>
  void Through(std::vector<std::string> Row::* list, Links... links) {
    // Goes backwards: first the rows that name an item of the chain, then the items that point at
    // such a row. An item counts if one of its links is set and has the row's name.
    for (const Row& row : GDEDataManager::GetAllItems<Row>()) {
      if (std::ranges::none_of(row.*list, [this](const std::string& name) { return IsSought(name); }))
        continue;
      for (const GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
        if (((item.*links && (item.*links)->Name == row.Name) || ...)) Add(item);
      }
    }
  }

  // Finds chains that turn into this one by a merge, a merge bonus or a timer. The chain's own
  // items are left out, or each level that merges into the next would make the chain its own
  // source.
  void ThroughOtherChains() {
    for (const GDEItemData& item : GDEDataManager::GetAllItems<GDEItemData>()) {
      const bool spawnsIt = std::ranges::any_of(item.GetAllMergeSpawnData(),
                                                [this](const auto& bonus) { return bonus->Type == chain_; });
      if (item.Type != chain_ && (spawnsIt || IsSought(item.Merge) || IsSought(item.TimerChangeTarget)))
        Add(item);
    }
  }

  std::vector<ItemType> sources;

 private:
  bool IsSought(const std::string& name) const {
    Ref<GDEItemData> item;
    return DataItem::GetDataByName(name, item) && item->Type == chain_ &&
           !Contains(sources, item->ItemType());
  }

  // An event's item is listed only for a chain that itself belongs to an event. If levels 4, 5 and
  // 6 of a chain all qualify, just the one that comes first in the table is kept.
  void Add(const GDEItemData& item) {
    if (!item.EventKey.empty() && !isOfEvent_) return;
    if (std::ranges::find(sources, item.Type, DataItem::GetCategory) == sources.end())
      sources.push_back(item.ItemType());
  }

  ItemCategory chain_;
  bool isOfEvent_;
};

}  // namespace

std::vector<ItemType> ProductedFromItemView::SourcesOf(ItemCategory chain) {
  if (chain == ItemCategory::XP || chain == ItemCategory::shijian_jingyanzhi) return {};
  SourceSearch search(chain);
  search.Through(&GDEReachingProductData::Items, &GDEItemData::ReachingProduct,
                 &GDEItemData::SelfReachingProduct);
  search.Through(&GDEDisposableProductData::Items, &GDEItemData::DisposableProduct);
  search.Through(&GDEDisposableProductData::Consumed, &GDEItemData::DisposableProduct);
  search.Through(&GDEChestData::Items, &GDEItemData::Chest);
  search.ThroughOtherChains();
  return search.sources;
}

void ProductedFromItemView::SetView(ItemCategory currentCategory) {
  // Must be switched before the two calls below, as both read its state.
  obj_FromFriends->SetActive(IsFromFriends(currentCategory));
  const std::vector<ItemType> sources = SourcesOf(currentCategory);
  SetItems(sources);
  SetLayouts(sources);
}

void ProductedFromItemView::SetItems(const std::vector<ItemType>& itemTypes) {
  ShowEach(_itemInfos, itemTypes, [](ItemInfoView& view, ItemType source) {
    view.SetItemInfo(source, false);
    view.SetAll();
  });
  // With no source at all the first cell becomes a question mark, so the strip is not blank.
  if (!itemTypes.empty() || obj_FromFriends->IsSwitchedOn()) return;
  _itemInfos.at(0)->Object().SetActive(true);
  _itemInfos.at(0)->SetQuestion(true);
}

void ProductedFromItemView::SetLayouts(const std::vector<ItemType>& fromTypes) {
  constexpr int pitch = 132, gap = 22, mostWithoutScrolling = 5;
  // The friends' entry takes a place like a source. Three sources and friends make 4 * 132 - 22 =
  // 506; an empty list still gets one place, 110. Scrolling starts at six.
  const int count = std::max<int>(1, fromTypes.size() + obj_FromFriends->IsSwitchedOn());
  panel_Items->SetAnchoredPosition({});
  panel_Items->SetLength(Axis::Horizontal, count * pitch - gap);
  _scrollRect->SetEnabled(count > mostWithoutScrolling);
}

// --- What an item gives

std::vector<ChestInfoPopup::Content> ChestInfoPopup::ContentsOf(ItemType item) {
  std::vector<Content> contents;
  const auto add = [&](const std::vector<std::string>& names, bool areLocked) {
    for (const std::string& name : names)
      contents.push_back({DataItem::GetDataByName(name)->ItemType(), areLocked});
  };
  // Only the first kind of product that is set counts: an item with both a chest and a reaching
  // product shows the chest's list. Each name listed must have an item row, since its type is read
  // straight from it.
  const GDEItemData& row = *DataItem::GetData(item);
  if (row.DisposableProduct) {
    add(row.DisposableProduct->Items, row.DisposableProduct->IsLock);
  } else if (row.Chest) {
    add(row.Chest->Items, false);
  } else if (row.ReachingProduct) {
    add(row.ReachingProduct->Items, false);
  }
  return contents;
}

void ChestInfoPopup::Show(bool instantAction, const ViewArguments& args) {
  if (args.Size() == 0) return BasePopup::Show(instantAction, args);
  SetDatas(args.Get<ItemType>(0));
  BasePopup::Show();
}

void ChestInfoPopup::SetDatas(ItemType item) {
  constexpr float rowHeight = 330;
  const std::vector<Content> contents = ContentsOf(item);
  AtlasConfig::SetItemIcon2(item, *Img_ItemIcon);
  Text_TitleName->SetText(DataItem::GetNameLoc(item));
  ShowEach(ItemInfos, contents, [](ItemInfoView& view, const Content& content) {
    view.SetItemInfo(content.item);
    view.SetLevel(true);
    view.SetWeb(content.isLocked);
    view.SetQuestion(false);
  });
  // An empty list still gets one row, 330 high; two rows make 660.
  Panel_Rect->SetLength(Axis::Vertical, std::max(1, ChainLevels::RowsFor(contents.size())) * rowHeight);
}

}  // namespace Vestra
