#include "merge/shop/tabs/shop_tab_view.h"

#include "city/config/languages/localization.h"
#include "core/collections/sequences.h"
#include "core/resources/atlas_config.h"
#include "core/time/time_formatter.h"
#include "core/time/time_util.h"
#include "merge/board/board_messages.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/shop_currency.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "merge/shop/tabs/shop_tab_data.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/events.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/pools/ui_pools_manager.h"
#include "telemetry/analytics/events/ad_events.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

static Ref<GDEShop_BaseData> TabSetting(std::string_view prefix, const std::string& tab) {
  return GDEDataManager::Get<GDEShop_BaseData>(Format("{}{}", prefix, tab));
}

// --- A row

static Ref<ShopItemView> SpawnEntry(std::string_view name, SceneObject& row) {
  const Needs needs(ShopController::Instance->GetContainer());
  return UIPoolsManager::Instance->Spawn<ShopItemView>(name, true, &row);
}

DESCRIBE(ShopRowItemView) { BASE(Component); }

void ShopRowItemView::SetView(const ShopSection::Row& row, const IShopPopup& host) {
  std::vector<Ref<ShopItemView>> shown;
  for (const ShopSection::Slot& entry : row) {
    if (!entry) continue;
    Ref<ShopItemView> view = GetItem(entry->Key);
    if (!view) view = SpawnEntry(entry->PrefabName, Object());
    if (!view) continue;
    view->Object().MoveLast();
    view->SetView(*entry);
    if (entry->IsNewItem) view->LockButtonBriefly();
    view->SetShopFrom(std::string(NameOf(host.GetShopFrom())));
    shown.push_back(view);
  }
  for (const Ref<ShopItemView>& view : std::exchange(shopItems, shown)) {
    if (view && !Contains(shown, view)) UIPoolsManager::Instance->Despawn(view->Object());
  }
}

Ref<ShopItemView> ShopRowItemView::GetItem(std::string_view shopKey) const {
  for (const Ref<ShopItemView>& view : shopItems) {
    if (view && view->HasShopData() && view->GetShopData().Key == shopKey) return view;
  }
  return nullptr;
}

Ref<ShopItemView> ShopRowItemView::GetItem(int index) const {
  return index < std::ssize(shopItems) ? shopItems[index] : nullptr;
}

// --- A tab

DESCRIBE(ShopTabView) {
  BASE(ListCell);
  FIELDS(Text_Name, Text_RemainTime, Obj_RemainTime, Obj_Title, Obj_Parent, bg_verticalLayout, titleBg,
         titleOutline, news);
  FIELDS(Btn_Refresh, Text_Refresh, Text_RefreshPrice, Img_RefreshAds, Img_RefreshCurrency);
}

void ShopTabView::OnWake() {
  if (Btn_Refresh.size() < 2) return;
  Btn_Refresh[1]->OnClick.Add(this, [this] { OnRefreshBtnClicked().OwnedBy(this); });
}

void ShopTabView::OnDisable() {
  if (tabTimer) tabTimer->Cut();
}

void ShopTabView::SetView(Ref<IShopPopup> host, ShopSection section) {
  UIShop = std::move(host);
  dataSet = std::move(section);
  tabKey = dataSet.First().TabID;
  _endTime = UpdateTabData(dataSet);
  SetTabImage();
  SetRefresh();
  SpawnItems();
  SetTabSubDatas();
  SetRemainTime();
  SetTitleState();
}

void ShopTabView::RefreshCellView() {
  _endTime = UpdateTabData(dataSet);
  SetRefresh();
  FillRows();
  SetTabSubDatas();
  SetRemainTime();
}

Ref<ShopItemView> ShopTabView::GetItem(std::string_view shopKey) const {
  for (const Ref<ShopRowItemView>& row : _rowShops) {
    if (const auto view = row->GetItem(shopKey)) return view;
  }
  return nullptr;
}

void ShopTabView::SpawnItems() {
  UIPoolsManager& pool = *UIPoolsManager::Instance;
  for (const Ref<ShopRowItemView>& row : std::exchange(_rowShops, {})) pool.Despawn(row->Object());
  const float rows = static_cast<float>(dataSet.rows.size());
  Obj_Parent->Find<LayoutElement>()->SetPreferred(
      {-1, rows * (dataSet.RowHeight() + ShopSection::RowGap) - ShopSection::RowGap});
  const char* const name = tabKey == DataShop::DailyDeals ? "ShopRowItemView2" : "ShopRowItemView";
  while (_rowShops.size() < dataSet.rows.size())
    _rowShops.push_back(pool.Spawn<ShopRowItemView>(name, true, &*Obj_Parent));
  FillRows();
}

void ShopTabView::FillRows() {
  for (std::size_t i = 0; i < _rowShops.size(); ++i) _rowShops[i]->SetView(dataSet.rows[i], *UIShop);
  Switch(news, std::ranges::any_of(dataSet.Entries(), [](const BaseShopData* entry) {
           return ShopItemView::CallsForAttention(*entry);
         }));
}

// --- Its title

void ShopTabView::SetTabImage() {
  const bool hasTitle = !Contains(DataShop::SeasonPassTabKeys(), tabKey);
  Switch(Obj_Title, hasTitle);
  if (!hasTitle) return;
  if (tabKey.contains(DataShop::LimitedTimeSpecial))
    return Write(Text_Name, Ostrel::Localization::Loc("#EXPANSION_PACK"));
  if (tabKey.contains(DataShop::EventSale))
    return Say(Text_Name, TheSave().EventDataLocal->GetData()->NameKey);
  const auto name = TabSetting("TabNameKey_", tabKey);
  if (!name) return AppUtils::Error("No tab name! " + tabKey);
  Say(Text_Name, name->Var_0);
}

namespace {

struct TitleColors {
  Color ribbon, outline;
};

TitleColors TitleColorsOf(const std::string& tab) {
  if (DataShop::IsLimitedTimeTab(tab) || tab == DataShop::PeriodicalPass)
    return {Color::Bytes(0xC9, 0x4F, 0x45), Color::Bytes(0x8A, 0x17, 0x17)};
  if (tab == DataShop::Coins || tab == DataShop::Diamonds)
    return {Color::Bytes(0xE0, 0x93, 0x2A), Color::Bytes(0x84, 0x44, 0x10)};
  if (tab == DataShop::EventSale_Lemon)
    return {Color::Bytes(0x4E, 0x9A, 0x38), Color::Bytes(0x23, 0x6A, 0x19)};
  return {Color::Bytes(0xA6, 0x3A, 0x6B), Color::Bytes(0x71, 0x20, 0x77)};
}

}  // namespace

void ShopTabView::SetTitleState() {
  if (!titleBg) return;
  const auto [ribbon, outline] = TitleColorsOf(tabKey);
  titleBg->SetColor(ribbon);
  if (titleOutline) titleOutline->SetColor(outline);
}

// --- Its time

void ShopTabView::SetTabSubDatas() {
  Text_RemainTemp = Text_RemainTime;
  Obj_RemainTemp = Obj_RemainTime;
  const Ref<ShopItemView> first = _rowShops.front()->GetItem(0);
  if (!first || !first->Text_Timer || !first->Obj_Timer) return;
  const bool countsOnEntry =
      tabKey == DataShop::LimitedTimeSpecial || tabKey == DataShop::PeriodicalPass ||
      Contains(DataShop::SeasonPassTabKeys(), tabKey) ||
      (DataShop::IsLimitedTimeTab(tabKey) && first->Object().Find<ShopLimitedTimeItemView>());
  if (!countsOnEntry) return;
  Switch(Obj_RemainTime, false);
  Text_RemainTemp = first->Text_Timer;
  Obj_RemainTemp = first->Obj_Timer;
}

void ShopTabView::SetRemainTimeObj(bool isShown) {
  Switch(Obj_RemainTemp, isShown);
  Edges insets = bg_verticalLayout->Padding();
  insets.top = isShown && Obj_RemainTemp == Obj_RemainTime ? 136 : 73;
  bg_verticalLayout->SetPadding(insets);
}

static std::string ClockText(TimeSpan left) {
  if (left.TotalDays() >= 1) return Ostrel::TimeFormatter::StaticTimeToString(left);
  const int seconds = std::max(static_cast<int>(left.TotalSeconds()), 0);
  return Format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void ShopTabView::SetRemainTime() {
  if (tabTimer) tabTimer->Cut();
  SetRemainTimeObj(_endTime != DateTime());
  if (_endTime == DateTime()) return;
  const TimeSpan left = _endTime - AppUtils::GetGameTime();
  Write(Text_RemainTemp, ClockText(left));
  if (left > TimeSpan())
    tabTimer = TimeUtil::IntervalRemainTime().Skip(1).Subscribe(this, &ShopTabView::Tick);
}

void ShopTabView::Tick() {
  const TimeSpan left = _endTime - AppUtils::GetGameTime();
  if (left < TimeSpan()) return RefreshCellView();
  Write(Text_RemainTemp, ClockText(left));
}

// --- New goods for a price

static PurchaseType KindOfPrice(const GDEShop_BaseData& price) {
  PurchaseType kind = PurchaseType::None;
  FromName(price.Var_0, kind);
  return kind;
}

bool ShopTabView::CheckCanRefresh() const {
  const auto limit = TabSetting("TabRefreshCount_", tabKey);
  return limit && TheSave().Shop->GetRefreshCount(tabKey) < limit->Var_3;
}

void ShopTabView::SetRefresh() {
  const auto price = TabSetting("TabRefresh_", tabKey);
  Edges insets = bg_verticalLayout->Padding();
  insets.foot = price ? 125 : 26;
  bg_verticalLayout->SetPadding(insets);
  for (std::size_t face = 0; face < Btn_Refresh.size(); ++face)
    Switch(Btn_Refresh[face], price && (face == 1) == CheckCanRefresh());

  const auto limit = TabSetting("TabRefreshCount_", tabKey);
  if (!price || !limit) return;
  const int left = limit->Var_3 - TheSave().Shop->GetRefreshCount(tabKey);
  for (const Ref<Text>& counter : Text_Refresh) Write(counter, Format("{}/{}", left, limit->Var_3));
  ShowRefreshPrice(*price);
}

void ShopTabView::ShowRefreshPrice(const GDEShop_BaseData& price) {
  const PurchaseType kind = KindOfPrice(price);
  const auto currency = ShopCurrency::Of(kind);
  if (!currency && kind != PurchaseType::AD) return;
  Switch(Img_RefreshAds, !currency);
  Switch(Img_RefreshCurrency, currency);
  Switch(Text_RefreshPrice, currency);
  if (!currency) return;
  for (const Ref<Text>& text : Text_RefreshPrice) Write(text, std::to_string(price.Var_3));
  for (const Ref<Image>& icon : Img_RefreshCurrency)
    icon->SetSprite(AtlasConfig::Instance->GetShopIcon(currency->icon));
}

Task<> ShopTabView::OnRefreshBtnClicked() {
  const std::string tab = tabKey;
  const auto price = TabSetting("TabRefresh_", tab);
  if (!price || !CheckCanRefresh()) co_return;
  const PurchaseType kind = KindOfPrice(*price);
  const std::string purpose(kind == PurchaseType::AD ? NameOf(AnalyticsController::RewardAdsType::etc)
                                                     : "RefreshButton");
  if (!co_await ShopController::Instance->CheckCanPurchase(kind, price->Var_3, {purpose})) co_return;
  ShopController::Instance->DeductCost(
      kind, price->Var_3, {std::string(NameOf(AnalyticsController::JewelSpent::ShopRefresh)), tab});

  ShopLocal& record = *TheSave().Shop;
  if (tab == DataShop::FlashSale || tab.contains(DataShop::EventSale))
    record.GetBoard(DataShop::GetBoardType(tab))->Clear();
  Publish(ShopTabRefresh{tab});
  record.AddRefreshCount(tab, 1);
  RefreshCellView();
  SaveEverywhere();  // the price is gone for good, so the new goods stay too
}

}  // namespace Vestra
