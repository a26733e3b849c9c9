/*
 * Runs the popups that sell energy and the energy button on the HUD. A popup first turns the
 * shop's day, then shows its entries, so the views read counts that are up to date. A purchase
 * goes through the ShopController; the popup closes if it succeeds and stays open if it does not.
 * The HUD button works on the city's energy instead, and derives its offer anew from gift, film
 * and energy value at each change and each click.
 */
#include "merge/shop/energy/buy_energy_popups.h"

#include <algorithm>

#include "backend/social/guild_help_list_controller.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/feature_windows/paying/energy_window.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/full_dialogue_view.h"
#include "merge/economy/energy_controller.h"
#include "merge/guide/content_possible.h"
#include "merge/presses.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "scene/game_time.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

namespace {

enum class NewDay { DailyCounts, DailyCountsAndLimits, AllCounts };

// Starts a new day for the tab of the entry, once its end has passed. The new end is the coming
// midnight, so further calls on the same day leave the counts alone.
void TurnDay(const BaseShopData& entry, NewDay starts) {
  ShopItemDailyCollection& tab = *TheSave().Shop->GetDailyItems(entry.TabID);
  const DateTime midnight = AppUtils::GetFlooredGameTime_Day().AddDays(1);
  if (!tab.CheckExpire()) {
    // An end three days ahead is pulled back to the coming midnight, while an earlier one stays.
    tab.End = std::min(tab.End, midnight);  // the device's clock may have been ahead
    return;
  }
  tab.End = midnight;
  for (const auto& [key, record] : tab.Items) {
    const auto other = DataShop::GetData(key);
    // Except with AllCounts, a record is reset if its entry still exists and is refreshed by time;
    // the others keep their counts.
    if (starts != NewDay::AllCounts && !(other && other->Has(SaleType::TimeRefresh))) continue;
    record->ResetPurchaseCount();
    if (starts == NewDay::DailyCountsAndLimits) record->ResetLimitedPurchaseCount();
  }
}

std::string ChargeTimeText(bool isBoosted) {
  return AppUtils::I2Format("DurationInfo_Minutes", isBoosted ? EnergyController::BoosterChargeMinute
                                                              : EnergyController::DefaultChargeMinute);
}

}  // namespace

// --- Energy

DESCRIBE(BuyEnergyPopup) {
  BASE(BasePopup);
  FIELDS(shopItem1, shopItem2, shopItemAds, shopBannerItem, goEnergy, goEnergyAds, goShop);
  FIELDS(Btn_GuildEnergy, goGuildEnergyNoti, TxtGuildEnergy);
  OPERATIONS(OnPurchaseButtonClicked, OnAdWatchButtonClicked);
}

// PlaceOfGood reads GetItem, so it needs a view before anything has been bought.
void BuyEnergyPopup::Construct() {
  GetItem = shopItem1;
  if (Btn_GuildEnergy) Btn_GuildEnergy->OnClick.Add(this, [] { UIViewController::ShowView("GuildEnergy"); });
}

// Picks the film by what the player has spent, in the order of the shop's list. With amounts 0, 10
// and 50, a player who spent 20 gets 50; one who spent 80 exceeds them all and gets the first paid
// one, 10. Without a sum the entry of amount 0 is taken.
BaseShopData BuyEnergyPopup::ChooseAdEntry(std::optional<float> spent) {
  std::vector<BaseShopData> films = DataShop::GetAllShopDatas();
  std::erase_if(films,
                [](const BaseShopData& entry) { return entry.TabID != NameOf(ShopTabID::EnergySpecial); });
  auto chosen = films.end();
  if (spent) {
    chosen = std::ranges::find_if(
        films, [&](const auto& film) { return static_cast<float>(film.PaymentAmount) >= *spent; });
    if (chosen == films.end())
      chosen = std::ranges::find_if(films, [](const auto& film) { return film.PaymentAmount > 0; });
  }
  // Also the way out for a payer when the list has no entry above 0. If this finds nothing either,
  // the shop data is unusable and the call raises.
  if (chosen == films.end()) chosen = std::ranges::find(films, 0, &BaseShopData::PaymentAmount);
  if (chosen == films.end()) Raise("the shop gives no energy for a film");
  return *chosen;
}

void BuyEnergyPopup::OnStartShow() {
  BasePopup::OnStartShow();
  Reset();
}

void BuyEnergyPopup::Reset() {
  // Stands for closing without a purchase, until Buy puts the way of buying in its place.
  _adsButtonType = AdsButtonType::Cancel;
  const BaseShopData& energy = DataShop::EntryOf(targetKey);
  const BaseShopData film = ChooseAdEntry(
      userData_->Shop->IsPayUser() ? std::optional(userData_->PurchaseData->TotalUSD()) : std::nullopt);
  // Has to come before SetView and IsPurchasable below, which would otherwise go by the counts of
  // the day before. The film's tab also gets its limits reset, provided the film is refreshed at
  // hour 0.
  if (film.Has(SaleType::TimeRefresh) && Contains(film.RefreshHours, 0))
    TurnDay(film, NewDay::DailyCountsAndLimits);
  TurnDay(energy, NewDay::DailyCounts);

  for (const Ref<ShopItemView>& view : {shopItem1, shopItem2, shopItemAds}) {
    view->SetView(view == shopItemAds ? film : energy);
    view->LockButtonBriefly();
  }
  // Kept for OnStartHide, which reports on the film button if it was on offer when the popup was
  // filled.
  _isShowedAdsEnergy = shop_->IsPurchasable(film);
  goEnergyAds->SetActive(_isShowedAdsEnergy);
  goEnergy->SetActive(!_isShowedAdsEnergy);
  if (shopBannerItem) ShowBanner();
  ShowGuildHelp();
}

// The banner advertises the booster, so it goes away while the player has one, or while the guide
// does not allow shop sales yet.
void BuyEnergyPopup::ShowBanner() {
  const bool isOffered = !userData_->Shop->CheckEnergyBooster() && guide_->PossibleShopSale();
  Switch(shopBannerItem, isOffered);
  Switch(goShop, isOffered);
  shopBannerItem->SetView(DataShop::EntryOf(bannerTargetKey));
  shopBannerItem->LockButtonBriefly();
}

void BuyEnergyPopup::ShowGuildHelp() {
  Switch(Btn_GuildEnergy, guide_->PossibleGuild());
  const std::size_t helps = GuildHelpListController::GetHelps().size();
  Switch(goGuildEnergyNoti, helps > 0);
  Write(TxtGuildEnergy, std::to_string(helps));
}

void BuyEnergyPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // Without a film on offer there was no exposed button to report.
  if (!_isShowedAdsEnergy) return;
  AnalyticsController::LogEvent_LOBBY_AD_BUTTON_EXPOSED(
      _adsButtonType, static_cast<int>(shop_->GetCost(shopItem1->GetShopData())));
}

void BuyEnergyPopup::OnPurchaseButtonClicked() {
  // Reset gives both views the same entry, so the choice affects which view the goods fly from,
  // not what is bought.
  Buy(shopItem1->Object().IsActive() ? shopItem1 : shopItem2, AdsButtonType::Jewel).OwnedBy(this);
}

void BuyEnergyPopup::OnAdWatchButtonClicked() { Buy(shopItemAds, AdsButtonType::AD_Watch).OwnedBy(this); }

Task<> BuyEnergyPopup::Buy(Ref<ShopItemView> view, AdsButtonType way) {
  // Set before the purchase, so that PlaceOfGood already answers for the pressed view while
  // TryPurchase runs.
  GetItem = view;
  PlayClick();
  // A failed or cancelled purchase leaves the popup as it was, ready for another try.
  if (!co_await shop_->TryPurchase(view->GetShopData(), View->ViewName())) co_return;
  // Keeps a second press from buying again while the popup closes. The way of buying is noted
  // before Close, because OnStartHide logs it.
  for (const Ref<ShopItemView>& each : {shopItem1, shopItem2, shopItemAds}) each->SetButtonEnable(false);
  _adsButtonType = way;
  Close();
}

std::optional<Vector3> BuyEnergyPopup::PlaceOfGood(std::string_view, int index) const {
  return GetItem->PlaceOfGood(index);
}

// --- One entry

DESCRIBE(EnergyOfferPopup) {
  BASE(BasePopup);
  FIELDS(shopItem);
  OPERATIONS(OnPurchaseButtonClicked);
}

void EnergyOfferPopup::ShowEntry(const BaseShopData& entry) {
  shopItem->SetView(entry);
  shopItem->LockButtonBriefly();
}

// The common purchase of the popups with one entry. Derived popups choose the entry through
// ShowEntry and add their own effects in AfterPurchase, which runs after a success and before the
// popup closes.
Task<> EnergyOfferPopup::Buy() {
  PlayClick();
  const BaseShopData entry = shopItem->GetShopData();
  if (!co_await ShopController::Instance->TryPurchase(entry, View->ViewName())) co_return;
  AfterPurchase(entry);
  shopItem->SetButtonEnable(false);
  Close();
}

std::optional<Vector3> EnergyOfferPopup::PlaceOfGood(std::string_view, int index) const {
  return shopItem->PlaceOfGood(index);
}

DESCRIBE(BuyEnergyBoosterPopup) {
  BASE(EnergyOfferPopup);
  FIELDS(btn_Purchase, text_BeforeCharge, text_AfterCharge);
}

void BuyEnergyBoosterPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const BaseShopData& booster = DataShop::EntryOf(BuyEnergyPopup::bannerTargetKey);
  // Ahead of ShowEntry, so that the view is filled with the new day's counts.
  TurnDay(booster, NewDay::DailyCounts);
  ShowEntry(booster);
  Write(text_BeforeCharge, ChargeTimeText(false));
  Write(text_AfterCharge, ChargeTimeText(true));
}

void BuyEnergyBoosterPopup::AfterPurchase(const BaseShopData& entry) {
  ShowEventPoints(entry.LobbyEventPoint, entry, btn_Purchase);
}

DESCRIBE(BuyEventBoardPopup) { BASE(EnergyOfferPopup); }

void BuyEventBoardPopup::OnStartShow() {
  BasePopup::OnStartShow();
  Reset();
}

void BuyEventBoardPopup::Reset() {
  const BaseShopData& energy = DataShop::EntryOf(BuyEnergyPopup::targetKey);
  // Resets the purchase counts of the whole tab when its day has ended, including entries that are
  // not refreshed by time. Limited counts stay.
  TurnDay(energy, NewDay::AllCounts);
  ShowEntry(energy);
}

DESCRIBE(EnergyBoosterChargeTimeText) {
  BASE(Component);
  FIELDS(isBefore);
}

// The same component serves both sides of a comparison: with isBefore it writes the default charge
// time, without it the boosted one.
void EnergyBoosterChargeTimeText::OnEnable() { Write(Object().Find<Text>(), ChargeTimeText(!isBefore)); }

// --- On the HUD

DESCRIBE(BuyEnergyButton) {
  BASE(Component);
  FIELDS(EnergyButton, ADButton, FreeButton, EnergyPlus);
}

// Subscribes to whatever can alter the offer: the energy amount, the result of a film, the timer
// of the next film and the free gift. Other currencies are filtered out.
void BuyEnergyButton::OnStart() {
  const Ostrel::ProfileController& city = Ostrel::TheProfile();
  if (EnergyButton) EnergyButton->OnClick.Add(this, &BuyEnergyButton::OnClick);
  city.CurrencyManager->OnCurrencyCountChanged.Add(this, [this](Ostrel::AwardType type) {
    if (type == Ostrel::TheProfile().Energy->EnergyType) UpdateButtons();
  });
  Ostrel::TheProfile().Energy->OnShowAdResult.Add(this, &BuyEnergyButton::UpdateButtons);
  Ostrel::TheProfile().Energy->NextAdTimer().OnTimer.Add(this, &BuyEnergyButton::UpdateButtons);
  if (const auto& gift = city.DayliExpeditionFreeEnergy)
    gift->OnGetFreeEnergyObservable().Subscribe(this, &BuyEnergyButton::WatchFreeEnergy);
  WatchFreeEnergy();
}

// Each gift that is taken brings a new timer.
void BuyEnergyButton::WatchFreeEnergy() {
  const auto& gift = Ostrel::TheProfile().DayliExpeditionFreeEnergy;
  if (gift && gift->NextFreeenergyTimer)
    gift->NextFreeenergyTimer->OnTimer.Add(this, &BuyEnergyButton::UpdateButtons);
  // Refreshes right away, since the timer reports later, and a gift just taken has to vanish from
  // the button now.
  UpdateButtons();
}

// A gift goes before a film, and a film before a refill. An offer whose button is missing is
// passed over, so the next one gets its turn. With a ShowButtonValue of 20, an energy of 20 still
// offers the refill and 21 offers none.
BuyEnergyButton::Offer BuyEnergyButton::CurrentOffer() const {
  const Ostrel::ProfileController& city = Ostrel::TheProfile();
  const auto& gift = city.DayliExpeditionFreeEnergy;
  if (FreeButton && gift && gift->HaveAwardEnergy) return Offer::Gift;
  if (ADButton && city.Energy->IsAdsAvailable()) return Offer::Film;
  return city.Energy->Value() <= city.Energy->UiData.ShowButtonValue ? Offer::Refill : Offer::None;
}

// The offer is a single value, so at most one of the three objects is switched on.
void BuyEnergyButton::UpdateButtons() {
  const Offer offer = CurrentOffer();
  Switch(FreeButton, offer == Offer::Gift);
  Switch(ADButton, offer == Offer::Film);
  Switch(EnergyPlus, offer == Offer::Refill);
}

// Ignores the press while the level-up tutorial is at the step that points elsewhere. The offer is
// worked out again here rather than read from the visible buttons.
void BuyEnergyButton::OnClick() {
  const bool storyPointsElsewhere =
      DialogueController::IsProgress() && FullDialogueView::Instance &&
      FullDialogueView::Instance->CheckCurrentDialogue(DialogueController::LevelUpTutorialGroup,
                                                       DialogueController::LevelUpTutorialIndex);
  if (storyPointsElsewhere || CurrentOffer() == Offer::None) return;
  Ostrel::TheWindows().OpenWindowOnTop(Ostrel::BaseEnergyWindow::Data(*Ostrel::TheProfile().Energy));
}

}  // namespace Vestra
