/*
 * Shows the shop as a scrolling list of sections and brings the wanted tab into view; the buttons
 * that lead to the bank are here too. Show reads the tab and the origin from the arguments, and
 * OnStartShow then builds the sections for that origin and hands them to the list, which asks back
 * for one cell per row. The jump to a tab waits until the list has been laid out. The wanted tab
 * is shared state: hiding the popup empties it, which also ends a jump still waiting.
 */
#include "merge/shop/tabs/shop_popup.h"

#include "city/offer_windows/bank/bank_window.h"
#include "core/collections/sequences.h"
#include "merge/board/board_messages.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "merge/shop/tabs/shop_tab_view.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/input/button.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/season_pass_local.h"
#include "scene/game_log.h"
#include "telemetry/analytics/events/shop_view_events.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ShopPopup) {
  BASE(BasePopup);
  FIELDS(_tabCell, _tabCellWithoutTitle, _scroller, _btnHide);
}

void ShopPopup::Show(bool instantAction, const ViewArguments& args) {
  tabTarget = args.Get<std::string>(0);
  // The origin may be given as a value or as its name. The name is tried second, so it has the
  // last word, and Lobby stands when neither is given.
  shopFrom = args.Get(1, ShopFrom::Lobby);
  FromName(args.Get<std::string>(1), shopFrom);
  UserData& save = TheSave();
  if (shopFrom == ShopFrom::MissionGameSeason && save.SeasonPass->EndTime.Get() == DateTime())
    AppUtils::Error("Season Pass End Not Set!");
  AnalyticsController::LogEvent_VIEW_SHOP_POPUP(tabTarget.empty() ? NameOf(shopFrom) : tabTarget);
  save.AppEventData->AddShopVisitCount();
  BasePopup::Show(instantAction);
}

void ShopPopup::OnStartShow() {
  BasePopup::OnStartShow();
  ShowTab(tabTarget).OwnedBy(this);
  openTime = GameTime();
}

void ShopPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Clearing the target releases a ShowTab that still waits for the list; its jump then finds an
  // empty tab and does nothing.
  tabTarget.clear();
  scrollerTweener.Kill();
  if (openTime < GameTime())
    AnalyticsController::LogEvent_VIEW_SHOP_TIME(static_cast<int>(GameTime() - openTime));
}

void ShopPopup::OnDisable() { Publish(GuideHand{false, GuideHandType::Shop_ExpandBoard, -1}); }

// --- Its list

Task<> ShopPopup::ShowTab(std::string tab) {
  tabTarget = tab;
  // The sections must be ready before the list gets its source, because ReloadData draws on them
  // through GetCellView.
  dataSet = ShopSection::AllFor(shopFrom);
  for (ShopSection& section : dataSet) section.PutShortRowsFirst();
  _scroller->SetSource(*this);
  _scroller->ReloadData();
  if (tab.empty()) co_return;
  // Positions mean nothing until the list has a scroll size, so the jump waits for one. It then
  // goes to tabTarget and not to tab, since a later call may have changed the goal meanwhile.
  co_await Until([this] { return _scroller->ScrollSize() > 0 || tabTarget.empty(); });
  JumpToData(tabTarget, 0);
}

// The empty tab means that the list is rebuilt without a jump. It also cancels the target of an
// earlier call that is still waiting.
void ShopPopup::ResetView() { ShowTab({}).OwnedBy(this); }

void ShopPopup::RefreshCells() { _scroller->RefreshActiveCellViews(); }

ListCell& ShopPopup::GetCellView(RecyclingList& list, int row) {
  // Sections of the season pass use the template without a title; the rest share the ordinary one.
  const bool isPass = Contains(DataShop::SeasonPassTabKeys(), dataSet[row].key);
  ShopTabView& cell = list.TakeCell(isPass ? _tabCellWithoutTitle : _tabCell);
  cell.SetView(*this, dataSet[row]);
  return cell;
}

float ShopPopup::ScrollTargetOf(const std::string& tab) const {
  const auto found = std::ranges::find(dataSet, ShopSection::KeyOf(tab), &ShopSection::key);
  // An unknown tab and the first one both lead to the top, and the last leads to the very end. Any
  // other starts where the row before it ends, so row 2 of 5 is reached at the far edge of row 1.
  if (found == dataSet.end() || found == dataSet.begin()) return 0;
  if (found + 1 == dataSet.end()) return _scroller->ScrollSize();
  return _scroller->ScrollPositionOf(static_cast<int>(found - dataSet.begin()) - 1,
                                     RecyclingList::Edge::After);
}

void ShopPopup::JumpToData(const std::string& tab, float time) {
  if (tab.empty()) return;
  // A running animation is stopped first, or it would go on pulling the list away from the new
  // place.
  scrollerTweener.Kill();
  if (time == 0) return _scroller->SetScrollPosition(ScrollTargetOf(tab));
  scrollerTweener =
      Animate(this, _scroller->ScrollPosition(), ScrollTargetOf(tab), time, [this](float position) {
        _scroller->SetScrollPosition(position);
      }).Eased(Ease::OutCubic);
}

Ref<ShopItemView> ShopPopup::GetItem(std::string_view shopKey) const {
  // Only cells the list holds at the moment are searched. An entry in a section that is scrolled
  // out of reach gives null even though the shop sells it.
  for (const Ref<ListCell>& cell : _scroller->ActiveCells()) {
    if (const auto view = cell->Object().Find<ShopTabView>()->GetItem(shopKey)) return view;
  }
  return nullptr;
}

std::optional<Vector3> ShopPopup::PlaceOfGood(std::string_view shopKey, int index) const {
  const auto view = GetItem(shopKey);
  return view ? view->PlaceOfGood(index) : std::nullopt;
}

// --- The way to the bank

DESCRIBE(ShopButton) {
  BASE(Component);
  FIELDS(TabType);
}

ShopFrom ShopButton::OriginOf(MergeBoardIdent board) {
  static constexpr std::pair<MergeBoardIdent, ShopFrom> origins[] = {
      {MergeBoardIdent::FlowerGarden, ShopFrom::MissionGameFlower},
      {MergeBoardIdent::LemonTree, ShopFrom::MissionGameEvent},
      {MergeBoardIdent::CityMan, ShopFrom::MissionGameCityMan},
      {MergeBoardIdent::Fortress, ShopFrom::MissionGameFortress},
      {MergeBoardIdent::Season, ShopFrom::MissionGameSeason}};
  const auto found = std::ranges::find(origins, board, [](const auto& origin) { return origin.first; });
  // A board that isn't in the table counts as the lobby.
  return found == std::end(origins) ? ShopFrom::Lobby : found->second;
}

void ShopButton::OnWake() { Object().Find<Button>()->OnClick.Add(this, &ShopButton::OnClick); }

void ShopButton::OnClick() {
  // Taps count only on the merge board's screen. There the material page is open from the start,
  // while the others wait for the tutorial's purchase step and until then only tell when they
  // open.
  if (screens_->ScreenState().Get() != ScreenState::MissionGame) return;
  if (TabType != Ostrel::BankType::Material && !guide_->IsFinish(TutorialStep::ShopPurchase))
    return Ostrel::BankWindow::TellWhenItOpens();
  OpenBank(TabType);
}

void ShopButton::OpenBank(Ostrel::BankType page) {
  UIViewController::Instance->HideAll();
  // The current board is asked for only while its screen is up; from anywhere else the origin is
  // the lobby.
  const bool isOnBoard = ScreenController::Instance->ScreenState().Get() == ScreenState::MissionGame;
  Ostrel::BankWindow::OpenWindowOnTop(
      page, false, isOnBoard, isOnBoard ? OriginOf(MergeBoardController::Current()) : ShopFrom::Lobby);
}

DESCRIBE(ObjectShopTutorialOnOff) { BASE(Component); }

void ObjectShopTutorialOnOff::OnWake() {
  // The object switches itself off and on from here, so the subscription has to go on while it is
  // off, or nothing would bring it back.
  guide_->ObsPossibleShopSale().Subscribe(this, [this](bool isOpen) { Object().SetActive(isOpen); });
}

}  // namespace Vestra
