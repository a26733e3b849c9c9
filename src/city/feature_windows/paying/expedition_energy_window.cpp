#include "city/feature_windows/paying/expedition_energy_window.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/panels/energy_widget.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/statistics_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_parts.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view kTrackedName = "AdventureSaleEnergyWindow";

class RouteToWidget final : public AwardRoute {
 public:
  explicit RouteToWidget(Vector3 icon) : icon_(icon) {}
  std::optional<Vector3> DestinationOf(const AwardPart&) const override { return icon_; }

 private:
  const Vector3 icon_;
};

}  // namespace

// --- The rows

DESCRIBE(ExpeditionEnergyItem) {
  BASE(Component);
  FIELDS(text, amount, price, icon, bestPrice, button);
}

void ExpeditionEnergyItem::Init(const ItemData& energyItem, Vestra::Callback<Vector3> onClick,
                                bool isBestPrice) {
  IconsManager::Instance->SetItemIconToImage(*icon, energyItem.Id);
  price->SetText(std::to_string(energyItem.Price->Count()));
  text->SetText(Localization::Loc(Localization::GetItem(energyItem.Id)));
  amount->SetText(Format("+{}", energyItem.Bonus.value().at(0)->Count()));
  button->OnClick.Add(this, [this, onClick] { onClick(button->Object().Position()); });
  bestPrice->SetActive(isBestPrice);
}

DESCRIBE(ExpeditionEnergyOffer) {
  BASE(Component);
  FIELDS(timer, button, awaitGO);
}

void ExpeditionEnergyOffer::Show(bool isDue, Vestra::TimerManager::IReadOnlyTimer* next) {
  if (waiting_) waiting_->Cut();
  SetShown(*button, isDue);
  awaitGO->SetActive(!isDue);
  if (isDue || !next || !next->IsActive()) return timer->Clear();
  timer->SetTimer(*next);
  waiting_ = next->OnTimer.Add(this, [this] { InNextFrame(this, [this] { UpdateView(); }); });
}

DESCRIBE(ExpeditionEnergyAdvertisementItem) { BASE(ExpeditionEnergyOffer); }

void ExpeditionEnergyAdvertisementItem::Init(Energy& pool, Vestra::Callback<> onClick) {
  energy = pool;
  button->OnClick.Add(this, [onClick] { onClick(); });
  pool.OnShowAdResult.Add(this, [this] { UpdateView(); });
  UpdateView();
}

void ExpeditionEnergyAdvertisementItem::UpdateView() {
  Show(energy->IsAdsAvailable(), &energy->NextAdTimer());
}

DESCRIBE(ExpeditionEnergyFreeItem) { BASE(ExpeditionEnergyOffer); }

void ExpeditionEnergyFreeItem::Init(DayliExpeditionFreeEnergy& portion, Vestra::Callback<Vector3> onClick) {
  daily = portion;
  button->OnClick.Add(this, [this, onClick] { onClick(button->Object().Position()); });
  portion.OnGetFreeEnergyObservable().Subscribe(this, [this] { UpdateView(); });
  UpdateView();
}

void ExpeditionEnergyFreeItem::UpdateView() {
  Show(daily->HaveAwardEnergy, daily->NextFreeenergyTimer.Get());
}

// --- The window

DESCRIBE(ExpeditionEnergyWindow) {
  BASE(BaseEnergyWindow);
  FIELDS(itemPrefab, panel, advertisementItem, freeItem, energyWidget);
}

void ExpeditionEnergyWindow::Init(const Data& data) {
  BaseEnergyWindow::Init(data);
  Analytics::Instance->TrackWindow(kTrackedName, Analytics::WindowEvent::Opened);
  AddItemsForSale();
  advertisementItem->Init(*energy, {this, &BaseEnergyWindow::ShowAds});
  const auto& daily = TheProfile().DayliExpeditionFreeEnergy;
  SetShown(*freeItem, static_cast<bool>(daily));
  if (daily) freeItem->Init(*daily, {this, &ExpeditionEnergyWindow::GiveFreeEnergy});
}

void ExpeditionEnergyWindow::AddItemsForSale() {
  std::vector<Ptr<ItemData>> items;
  for (const int id : energy->UiData.RestoreItemToBuy) items.push_back(TheDataBase().GetItemData(id));
  const auto best = std::ranges::max_element(
      items, {}, [](const auto& item) { return item->Bonus.value().at(0)->Count(); });
  for (int place = 0; const Ptr<ItemData>& item : items) {
    SceneObject& row = Instantiate(*itemPrefab, &*panel);
    row.SetSiblingIndex(place++);
    row.Find<ExpeditionEnergyItem>()->Init(*item, {this, [this, item](Vector3 from) { Buy(item, from); }},
                                           item == *best);
  }
}

void ExpeditionEnergyWindow::Buy(Ptr<ItemData> itemData, Vector3 buttonPos) {
  const auto onPaid = [window = Ref(*this), itemData, buttonPos](PayResult paid) {
    if (paid != PayResult::Success) return;
    CityServer().BuyAndUse(itemData->Id);
    Give(window, *itemData->Bonus, buttonPos);
  };
  TheCurrencies().TryToUseResources(
      {itemData->Price}, {energy, onPaid},
      {.Purpose = PaymentPurpose::Energy, .CancelObservable = PriceAlwaysHolds()});
}

void ExpeditionEnergyWindow::GiveFreeEnergy(Vector3 buttonPos) {
  Lock();
  DayliExpeditionFreeEnergy& daily = *TheProfile().DayliExpeditionFreeEnergy;
  daily.OnGetFreeEnergyObservable().Take(1).Subscribe(
      energy, [window = Ref(*this), buttonPos](const Resources& awards) {
        Give(window, awards, buttonPos);
        if (window) window->Unlock();
      });
  daily.GetFreeEnergy();
}

// It counts also when the window has gone meanwhile.
void ExpeditionEnergyWindow::Give(const Ref<ExpeditionEnergyWindow>& window, const Resources& awards,
                                  Vector3 buttonPos) {
  if (!window || window->State() != WindowState::Opened) return TheProfile().AddResources(awards);
  AwardController::Instance->GiveSingleAwards(
      awards, *window, buttonPos, New<RouteToWidget>(window->energyWidget->EnergyIcon->Object().Position()));
}

void ExpeditionEnergyWindow::OnClose() {
  Analytics::Instance->TrackWindow(kTrackedName, Analytics::WindowEvent::Closed);
  BaseEnergyWindow::OnClose();
}

DESCRIBE(ExpeditionEnergyWidgetSetup) { BASE(Component); }

void ExpeditionEnergyWidgetSetup::OnStart() { Object().Find<EnergyWidget>()->InitEnergy(true); }

}  // namespace Ostrel
