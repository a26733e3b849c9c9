/*
 * Shows an offer to expand a board while that board is current, its level is reached and the
 * expansion is not owned. Board changes and purchases refresh its visibility, and on the main
 * board level changes do too. Becoming active starts a delayed task that may open the purchase
 * view unasked.
 */
#include "merge/board_views/board/item_contents_view.h"

#include "city/offer_windows/bank/bank_window.h"
#include "merge/board/merge_board_controller.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/board/board_expansion.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "ui/game_messages.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ItemContentsView) {
  BASE(Component);
  FIELDS(_ident, _btnBuy);
}

bool ItemContentsView::IsLevelUnlock() const { return IsExpansionOffered(*_userData, _ident); }
bool ItemContentsView::IsBuy() const { return HasExpansion(*_userData, _ident); }

void ItemContentsView::OnClickBuy() {
  if (_ident == MergeBoardIdent::Main) UIViewController::ShowView("ExpandBoard");
  if (_ident == MergeBoardIdent::LemonTree)
    Ostrel::BankWindow::OpenWindowOnTop(Ostrel::BankType::Material, false, true, ShopFrom::MissionGameEvent);
}

void ItemContentsView::OnWake() {
  _btnBuy->OnClick.Add(this, &ItemContentsView::OnClickBuy);
  Merge(boardManager->BoardIdent().Values().Signal(), Receive<PurchasedMsg>().Signal())
      .Subscribe(this, &ItemContentsView::Refresh);
  if (_ident == MergeBoardIdent::Main)
    _userData->Level.Changes().Subscribe(this, &ItemContentsView::OnRefreshState);
}

void ItemContentsView::Refresh() {
  Object().SetActive(MergeBoardController::Current() == _ident && IsShow());
}

void ItemContentsView::OnEnable() { OfferRow().WhileActive(this); }

void ItemContentsView::OnRefreshState() {
  // This may switch the view on, and OnEnable then starts an offer as well. The second task stops
  // at the day check, since the first stamps the day without waiting in between.
  Refresh();
  if (IsActive() && !_userData->Shop->IsFirstOpenExpandBoard) OfferRow().WhileActive(this);
}

// With the level that opens it comes a window that tells of the level.
Task<> ItemContentsView::OfferRow() {
  constexpr const char* offer = "ExpandBoardPopup";
  co_await Seconds(0.5f);
  // Tested after the pause, because the board or the ownership may have changed meanwhile.
  if (MergeBoardController::Current() != MergeBoardIdent::Main || !IsShow() || !Attention::IsOffersTurn())
    co_return;
  const DateTime now = AppUtils::GetGameTime();
  // The stamp holds the date without its time: an offer made on Monday at 15:00 blocks others up
  // to and including Tuesday 00:00.
  if (const DateTime* last = _userData->FirstViewTime.Find(offer); last && now <= last->AddDays(1)) co_return;
  Attention::TakeOffersTurn();
  // From here on, level changes no longer start the offer; OnEnable still does.
  _userData->Shop->IsFirstOpenExpandBoard = true;
  OnClickBuy();
  _userData->FirstViewTime.Set(offer, now.Date());
}

}  // namespace Vestra
