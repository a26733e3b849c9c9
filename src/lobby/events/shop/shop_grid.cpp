/*
 * Builds the list of goods an event sells, shows it in rows and carries out a purchase. ResetList
 * takes the goods of one group from OnSale, sorts them into _customList and copies them into
 * _datas, the cells that the scroller asks for through GetNumberOfCells and GetCellView.
 * ReloadData then redraws the scroller and looks up its target in _customList, so it has to come
 * after ResetList. Sell ends by running both again.
 */
#include "lobby/events/shop/shop_grid.h"

#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "core/widgets/bubbleup_notice.h"
#include "lobby/events/shop/decoration_popup.h"
#include "merge/economy/get_effect.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/shop/goods.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EventShopGrid) {
  BASE(Component);
  FIELDS(_lobbyEvent, cellViewRow, _scroller, rowCount);
}
DESCRIBE(SummerCalenderShopView) { BASE(EventShopGrid); }

void EventShopGrid::OnInjected() {
  // The set was first built with rowCount's default of 3. It is built again here, before the
  // scroller gets its source, because rowCount is a described field and may have another value by
  // now.
  _datas = EnhancedScrollerCellDataSet<EventShopCell>(rowCount);
  _scroller->SetSource(*this);
}

LobbyEventController::ShopRows EventShopGrid::OnSale(const LobbyEventKey& event, std::string_view group) {
  auto rows = LobbyEventController::GetShopList(event, group);
  // A negative Index keeps a good out of the shop, whatever its dates say.
  std::erase_if(rows, [](const auto& row) {
    return row->Index < 0 ||
           !TimeUtil::IsInside(AppUtils::GetGameTime(), row->GetStartDate(), row->GetEndDate());
  });
  std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->Index; });
  return rows;
}

void EventShopGrid::SetGroup(std::string group) {
  _groupKey = std::move(group);
  // The remembered key belongs to the group that is being left.
  _beforeShopKey.clear();
}

// What can be bought comes first, then what is locked, and last what is sold out.
void EventShopGrid::Sort(LobbyEventController::ShopRows& rows) const {
  std::ranges::stable_sort(rows, {}, [&](const auto& row) {
    // False sorts before true: a good that can be bought and isn't locked gives (false, false), a
    // locked one (false, true), a sold out one (true, ...). The sort is stable, so goods with
    // equal pairs stay in the order of their Index.
    return std::pair(!_lobbyEventManager->IsShopItemPurchasable(_lobbyEvent, row->Key),
                     _lobbyEventManager->IsShopItemLocked(_lobbyEvent, row->Key));
  });
}

void EventShopGrid::ResetList() {
  _customList = OnSale(_lobbyEvent, _groupKey);
  Sort(_customList);
  _datas.Clear();
  for (const auto& row : _customList) _datas.SetLastOrAdd(DataLobbyEventShop(*row));
  // Empty cells fill up the last row: with 7 goods and a rowCount of 3, two are added to make 9.
  for (auto cells = _customList.size(); cells % rowCount != 0; ++cells) _datas.SetLastOrAdd({});
}

void EventShopGrid::ReloadData(std::string key) {
  // A jump that still waits for the layout would otherwise pull the list to its older target.
  if (jump_) jump_->Stop();
  _scroller->ReloadData();
  if (key.empty()) key = DefaultTarget();
  // Row 0 also stands for a key that isn't in the list, so neither case starts a jump.
  if (GetDataIndex(key) > 0) jump_ = JumpOnceLaidOut(key).OwnedBy(this);
}

// The key is taken by value because the coroutine outlives the call that started it. Its row is
// looked up after the wait, in the list as it is by then.
Task<> EventShopGrid::JumpOnceLaidOut(std::string key) {
  co_await Until([this] { return _scroller->ScrollSize() > 0; });
  JumpToData(key);
}

int EventShopGrid::GetDataIndex(std::string_view key) const {
  const auto found = std::ranges::find_if(_customList, [key](const auto& row) { return row->Key == key; });
  // Whole division turns a place into a row: with 3 cells side by side, place 7 lies in row 2.
  return found == _customList.end() ? 0 : static_cast<int>(found - _customList.begin()) / rowCount;
}

float EventShopGrid::GetScrollPositionForDataIndexRate(std::string_view key) const {
  const int row = GetDataIndex(key);
  // Past this line row - 1 is a valid row and the division has a divisor above zero.
  if (row == 0 || _scroller->ScrollSize() <= 0) return 0;
  if (row == _datas.Count() - 1) return 1;
  // The far edge of the row before is where this row begins, here as a share of the whole scroll
  // size.
  return _scroller->ScrollPositionOf(row - 1, RecyclingList::Edge::After) / _scroller->ScrollSize();
}

bool EventShopGrid::OffersFreeItem() const {
  return std::ranges::any_of(_customList, [&](const auto& row) {
    return _lobbyEventManager->IsFreeTutorialShopItem(row->Key) &&
           _lobbyEventManager->IsShopItemPurchasable(_lobbyEvent, row->Key) &&
           !_lobbyEventManager->IsShopItemLocked(_lobbyEvent, row->Key);
  });
}

float EventShopGrid::GetCellViewSize(RecyclingList&, int) {
  return RectTransform::Of(cellViewRow->Object()).Height();
}

ListCell& EventShopGrid::GetCellView(RecyclingList& list, int row) {
  LobbyEventShopRowItemView& view = list.TakeCell(cellViewRow);
  view.Object().SetName(Format("LobbyEventShopItemView_{}", row));
  view.SetView(_datas[row]);
  return view;
}

// --- Selling

bool EventShopGrid::CanAfford(const GDELobbyEventShopData& row, std::string_view category) {
  // Points that exactly match the cost are enough.
  if (LobbyEventController::Instance->GetEventPoint(row.LobbyEvent) >= row.Cost) return true;
  BubbleupNoticeView::Toast(AppUtils::I2Format("LobbyObjectShop_NeedMoreCurrencies",
                                               LobbyEventController::GetCurrencyName(row.LobbyEvent)));
  AnalyticsController::LogEvent_CURRENCY_LACK("EventPoint", row.Cost, {std::string(category), row.Key});
  return false;
}

void EventShopGrid::Sell(const std::string& key, const Image& picture, BasePopup& shop) {
  const GDELobbyEventShopData& row = *GDEDataManager::Get<GDELobbyEventShopData>(key);
  // A click that arrives after the shop has begun to close, or after the good was sold out, does
  // nothing.
  if (!shop.IsShown() || !_lobbyEventManager->IsShopItemPurchasable(_lobbyEvent, key)) return;
  if (row.LobbyObject) {
    // A decoration costs nothing yet at this point. Its key is kept so that the list can open at
    // it when the shop comes back.
    _beforeShopKey = key;
    shop.Hide();
    return LobbyEventChangeObjectPopup::Open(key);
  }
  if (!CanAfford(row, "Purchase")) return;

  // ItemKey and ItemCount run in parallel, one count for each key.
  for (std::size_t i = 0; i < row.ItemKey.size(); ++i)
    ShopDataUtils::TryGetItem(row.ItemKey[i], row.ItemCount.at(i));
  // The effect takes its sprite and position before the reload below, while the cell still shows
  // what was bought.
  _getEffectManager->Get(picture.GetSprite(), picture.Object().Position());
  TheSave().LobbyEventLocal->PurchaseItem(row.LobbyEvent, key);
  _lobbyEventManager->UseEventPoint(_lobbyEvent, row.Cost, key, EventPointSpentCategory::Buy_Item);
  // The purchase is already recorded, so the sort sees the good's new state, and the reload
  // follows it to its new row.
  ResetList();
  ReloadData(key);
  // Saving comes last, so that the items, the purchase and the spent points are stored together.
  SaveEverywhere();
}

// --- In summer

void SummerCalenderShopView::SetView(std::string groupKey) {
  SetGroup(std::move(groupKey));
  ResetList();
  ReloadData();
}

std::string SummerCalenderShopView::DefaultTarget() const {
  // SetView clears this key through SetGroup, so it counts for later reloads in the same group.
  if (!_beforeShopKey.empty()) return _beforeShopKey;
  const auto isThere = [&](const auto& row) {
    return _lobbyEventManager->IsShopItemPurchasable(Event(), row->Key);
  };
  const auto first = FirstOr(_customList, isThere, nullptr);
  // With nothing left to buy the key is empty, and ReloadData makes no jump.
  return first ? first->Key : "";
}

}  // namespace Vestra
