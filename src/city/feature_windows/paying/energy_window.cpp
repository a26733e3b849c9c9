/*
 * Refills an energy pool, either with an advert or for a price. The base window runs the advert:
 * it locks the controls, waits for one result, passes a matching award on to be shown full screen
 * and unlocks again. EnergyWindow adds the purchase of whatever is missing up to the maximum, the
 * way to the inventory and a request to friends. UpdateState redraws it, both after an advert and
 * whenever the observed amount changes.
 */
#include "city/feature_windows/paying/energy_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/inventory/inventory_windows.h"
#include "city/feature_windows/paying/expedition_energy_window.h"
#include "city/net/requests/network_request.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/profile_controller.h"
#include "city/social/windows/request_help_window.h"
#include "core/widgets/bubbleup_notice.h"
#include "core/widgets/city_texts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

EnergyWindowData::EnergyWindowData(Ostrel::Energy& energy, std::optional<int> needCount,
                                   Vestra::Callback<> callback)
    : DefaultWindowInitializer(GetPrefab(energy)),
      Energy(energy),
      NeedCount(needCount),
      Callback(std::move(callback)) {}

std::string_view EnergyWindowData::GetPrefab(const Ostrel::Energy& energy) {
  // The prefab is chosen by the pool: expedition energy has its own, other types share the common
  // one.
  if (energy.EnergyType != AwardType::expedition_energy) return EnergyWindow::PREFAB_PATH;
  return ExpeditionEnergyWindow::PREFAB_PATH;
}

// --- For a film

DESCRIBE(BaseEnergyWindow) {
  BASE(BaseWindow);
  FIELDS(loader);
  OPERATIONS(ShowAds);
}

void BaseEnergyWindow::Init(const Data& data) {
  energy = data.Energy;
  callback = data.Callback;
}

void BaseEnergyWindow::ShowAds() {
  if (!energy->IsAdsAvailable()) {
    Vestra::BubbleupNoticeView::Toast(Localization::Loc("#COUNTDOWN_ENDED"));
    return;
  }
  Lock();
  energy->OnShowAdResult.Add(this, &BaseEnergyWindow::OnShowAdResult);
  energy->ShowAd();
}

void BaseEnergyWindow::OnShowAdResult(Vestra::ShowResult result, std::optional<ShowAdResponse> response) {
  // One subscription per advert: left in place, it would make the next result arrive twice.
  energy->OnShowAdResult.Remove(this, &BaseEnergyWindow::OnShowAdResult);
  loader->SetActive(false);
  UpdateState();
  const Resources awards =
      result == Vestra::ShowResult::Finished && response ? response->Awards() : Resources();
  if (awards.empty() || awards.front()->Type != energy->EnergyType) return Unlock();
  // The controls stay locked until the award has been shown; this handler is what releases them.
  AwardController::Instance->FullScreenAwardController->AddAward(New<FullScreenResourceAward>(
      awards.front(), OnFullScreenAwardCompleteHandler(this, &BaseEnergyWindow::Unlock), true));
}

void BaseEnergyWindow::Lock() {
  LockAll();
  // Unlock turns this on again, so every path after Lock has to reach it.
  CloseOnClickFree = false;
  loader->SetActive(true);
}

void BaseEnergyWindow::Unlock() {
  loader->SetActive(false);
  // If the window began to close in the meantime, its controls stay locked.
  if (State() != WindowState::Opened) return;
  UnlockAll();
  SetCloseOnClickFreeDelayed(true);
}

// --- For diamonds

DESCRIBE(EnergyWindow) {
  BASE(BaseEnergyWindow);
  FIELDS(priceTextField, energyCount, adAwardTimer, count, text, adAwardBuyPanel, inventoryButton, buyButton);
  OPERATIONS(Buy, OpenInventory, AskFriends);
}

void EnergyWindow::Init(const Data& data) {
  BaseEnergyWindow::Init(data);
  needCount = data.NeedCount.value_or(0);
  // Must be set before the subscription below, as UpdateState prices the refill with it.
  fullEnergyItem = TheDataBase().GetItemData(energy->UiData.RestoreItemToBuy.at(0));
  TheCurrencies().ObserveResourceCount(ResourceType(energy->EnergyType)).Subscribe(this, [this] {
    UpdateState();
  });
}

// With a maximum of 30 and 22 in the pool this is 8; with 35 in the pool it is 0, not a negative
// amount.
int EnergyWindow::MissingEnergy() const { return std::max(0, energy->MaxEnergy() - energy->Value()); }

void EnergyWindow::UpdateState() {
  const int missing = MissingEnergy();
  ShowAdOffer();
  inventoryButton->Object().SetActive(
      TheInventory().HaveEnergyPack({AwardType::energy, AwardType::recharge}));
  priceTextField->SetText(std::to_string(fullEnergyItem->PriceOfPoints(missing)));
  energyCount->SetText(Format("+{}", missing));
  buyButton->SetInteractable(missing > 0);
  // The two are opposites: a need of 0 or 1, or none given, shows the text, and from 2 on the
  // counter.
  text->Object().SetActive(needCount < 2);
  count->Object().SetActive(needCount > 1);
  Utils::SetCounterColorsWithOutline(*count, energy->Value(), needCount, false, false);
}

void EnergyWindow::AskFriends() {
  const Ptr<ItemData> askEnergyItem = TheDataBase().GetItemData(energy->UiData.RestoreItemToAskFriend);
  RequestHelpWindow::OpenWindow({askEnergyItem->Id, 1, askEnergyItem->Limit});
}

// A film becomes ready without a word, so this is looked at in every frame.
void EnergyWindow::ShowAdOffer() {
  // A frame can come before Init has set the pool.
  if (!energy) return;
  const bool isOffered = energy->IsAdsAvailable();
  adAwardBuyPanel->SetActive(isOffered);
  adAwardTimer->Object().SetActive(!isOffered);
  if (isOffered) return;
  if (!TheAds().IsReady()) return adAwardTimer->SetText(Localization::Loc("#TRY_AGAIN_LATER"));
  // An inactive timer reads as 00:00:00; with 3725 seconds left it reads 01:02:05.
  const TimeSpan left = energy->NextAdTimer().IsActive() ? energy->NextAdTimer().TimeLeft() : TimeSpan();
  adAwardTimer->SetText(
      Format("{:02}:{:02}:{:02}", left.HoursPart(), left.MinutesPart(), left.SecondsPart()));
}

// What is paid for counts also when the window has gone meanwhile.
void EnergyWindow::Buy() {
  // Taken once, so the price, the server request and the energy added all speak of the same
  // number, even if the pool changes while paying.
  const int points = MissingEnergy();
  const auto price = New<Resource>(fullEnergyItem->Price->Type, fullEnergyItem->PriceOfPoints(points));
  // Holds copies and a Ref in place of this, since it may run after the window is gone.
  const auto refill = [window = Ref(*this), pool = energy->EnergyType, drink = fullEnergyItem->Id, points,
                       price](PayResult paid) {
    if (paid != PayResult::Success) return;
    CityServer().BuyEnergy(drink, points);
    TheCurrencies().AddValue(pool, points);
    using namespace Vestra::AnalyticsController;
    if (price->Type == AwardType::cash) LogEvent_Currency_JewelSpent(price->Count(), "", JewelSpent::Energy);
    if (window) window->Close();
  };
  // Tied to energy and not to the window, so closing the window does not take the callback away.
  TheCurrencies().TryToUseResources(
      {price}, {energy, refill}, {.Purpose = PaymentPurpose::Energy, .CancelObservable = PriceAlwaysHolds()});
}

void EnergyWindow::OpenInventory() {
  Close();
  InventoryCategoryWindow::OpenInventoryByCategory(InventoryCategory::Energy);
}

}  // namespace Ostrel
