/*
 * Fills the tiles of the bank and carries out their purchases: diamonds for real money, coins and
 * goods for diamonds, and awards for watched films. The tiles pass through BaseBankItem::Init,
 * which stores the window that Buy needs, and RefreshButtonState then works out buttons, price,
 * spinner and overlay from CanBuy, the wait for a store price and the state set from outside. What
 * delivers a purchase is bound to the profile or the purse and not to the tile, because the bank
 * may close before the answer comes.
 */
#include "city/offer_windows/bank/bank_items.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/ad_controllers.h"
#include "city/economy/currency_manager.h"
#include "city/feature_windows/paying/not_enough_cash_window.h"
#include "city/hud/hear_once.h"
#include "city/hud/icons/icons_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/profile_requests.h"
#include "city/offer_windows/bank/bank_shop.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/offers/offer_data.h"
#include "city/windows/window_manager.h"
#include "platform/device/store.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/scenes/template.h"
#include "platform/text/texts.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/ads/ad_placement.h"
#include "telemetry/analytics/events/currency_events.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"
#include "ui/screens/no_money_note.h"

namespace Ostrel {

using namespace platform;

// --- Any tile

DESCRIBE(BaseBankItem) {
  BASE(ListCell);
  FIELDS(Title, RealMoneyPrice, BankImage, Overlay, ButtonLoader, BuyButton, BuyItemButton, noBuyButton);
  OPERATIONS(Buy);
}

// Ends in RefreshButtonState, which asks the virtual CanBuy. A subclass must therefore have set
// whatever its CanBuy reads before it calls this.
void BaseBankItem::Init(BankWindow& window, std::string_view titleKey, std::string_view product) {
  bankWindow = window;
  inapp = product;
  // A tile with a store product cannot be used until OnBillingInitialized brings the price; one
  // without a product is usable at once.
  waitsForPrice = !inapp.empty();
  if (Title) Title->SetText(Localization::Loc(titleKey));
  SetState(false, true);
}

void BaseBankItem::ShowImage(std::string_view icon) {
  IconsManager::SetWaitAssetToImage(*BankImage, Format("{}{}", IMAGE_PATH, icon));
}

Ptr<BillingController::Purchase> BaseBankItem::GetPurchaseResult() const {
  return BillingController::Instance->GetPurchaseResult(inapp);
}

// A product that the store does not know never gets its price.
void BaseBankItem::OnBillingInitialized() {
  const Ref<StoreProduct> product = BillingController::Instance->GetProduct(inapp);
  if (!product) return;
  RealMoneyPrice->SetText(product->priceText);
  Vestra::NoMoneyNote::ShowWith(*RealMoneyPrice);
  waitsForPrice = false;
  RefreshButtonState();
}

void BaseBankItem::SetState(bool spinner, bool enable) {
  showSpinner = spinner;
  enableBuy = enable;
  RefreshButtonState();
}

void BaseBankItem::RefreshButtonState() {
  // A tile with a spinner keeps its buy button even if CanBuy turns false during the purchase.
  // While the store price is awaited the button is visible but cannot be pressed, and the loader
  // stands where the price will be.
  const bool canBuy = CanBuy() || showSpinner, waits = showSpinner || waitsForPrice;
  if (noBuyButton) noBuyButton->Object().SetActive(!canBuy);
  BuyButton->Object().SetActive(canBuy);
  for (const Ref<Button>& button : {BuyButton, BuyItemButton}) button->SetInteractable(IsUsable());
  RealMoneyPrice->Object().SetActive(!waits);
  ButtonLoader->SetActive(waits);
  Overlay->SetActive(!enableBuy);
}

DESCRIBE(BankPackItem) {
  BASE(BaseBankItem);
  FIELDS(BasePackValueText, PackValueFinalText, SalePercent, Discount);
}

// --- Diamonds

DESCRIBE(Billet) {
  BASE(Component);
  FIELD(Overlay);
}

DESCRIBE(BankItem) {
  BASE(BankPackItem);
  FIELDS(SaleDetialCashNumber, layout, salePanelTitle, salePanelDesc);
}

void BankItem::Init(const BankDB::Rate& rate, BankWindow& window) {
  BaseBankItem::Init(window, rate.IAP_Name, rate.IAP);
  ShowPack(rate.IAP_Name, rate.Icon, rate.BasePack, rate.FinalPack());
  SalePercent->SetText(Format("({}%)", rate.Discount));
  Discount->SetActive(rate.Discount > 0);
  if (rate.isVeryPopular) AddBillet(PREFAB_PATH_MOST_POPULAR);
  if (rate.isBestValue) AddBillet(PREFAB_PATH_BEST_PRICE);
}

// The sign of the sale stands in place of the badges.
void BankItem::Init(const BankSpecialOffer& offer, BankWindow& window) {
  const OfferData& data = *offer.Data;
  BaseBankItem::Init(window, data.TitleLocKey, data.ActionData->IAP());
  // The first old award gives the plain amount, and without one no bonus is shown. Awards must not
  // be empty, since at throws then.
  const auto oldCount =
      data.OldAwards.empty() ? std::nullopt : std::optional(data.OldAwards.front()->Count());
  ShowPack(data.TitleLocKey, data.ImagePrefabName, oldCount, data.Awards.at(0)->Count());
  salePanelTitle->SetText(data.GetDiscountText().value_or(""));
  salePanelDesc->Object().SetActive(!offer.BenefitDescKey.empty());
  salePanelDesc->SetText(Localization::Loc(offer.BenefitDescKey));
}

void BankItem::ShowPack(std::string name, std::string icon, std::optional<int> oldCount, int count) {
  resourceName = std::move(name);
  resourceIcon = std::move(icon);
  ShowImage(resourceIcon);
  // With an old count of 100 and a count of 150 the base is 100 and the bonus 50, so "100", "+50"
  // and "150" are shown. Without an old count the bonus is 0 and the first two texts are hidden.
  const int base = oldCount.value_or(count), bonus = count - base;
  for (const Ref<Text>& part : {BasePackValueText, SaleDetialCashNumber}) part->Object().SetActive(bonus > 0);
  BasePackValueText->SetText(Localization::LocNumber(base));
  SaleDetialCashNumber->SetText("+" + Localization::LocNumber(bonus));
  // A bonus as large as the base is written as a sum: 100 raised to 200 reads "100+100".
  PackValueFinalText->SetText(bonus == base ? Format("{}+{}", base, bonus) : std::to_string(count));
}

void BankItem::AddBillet(std::string_view path) {
  billet = Instantiate(*Template::Load(path), layout.Get()).Find<Billet>();
}

void BankItem::RefreshButtonState() {
  BaseBankItem::RefreshButtonState();
  // The first refresh comes from Init, before a badge is added, and a tile of a special offer
  // never gets one.
  if (billet) billet->Overlay->SetActive(Overlay->IsSwitchedOn());
}

void BankItem::Buy() {
  // Name and icon are copied, so the thanks can be shown after the tile is gone.
  const auto thank = [name = resourceName, icon = resourceIcon](const Resources& bought) {
    BankWindow::GiveAwardCallbackCommon(bought, name, icon);
  };
  bankWindow->Buy(*this, {ProfileController::Instance, thank});
}

DESCRIBE(GroupBankItem) {
  BASE(ListCell);
  FIELDS(_specialOfferItemPrefab, _bankItemPrefab, layout);
}

// Clears the row first, so another call replaces the tiles instead of adding to them. The shop may
// be null, and then the rates all get plain tiles.
void GroupBankItem::Init(const BankShop* shop, const BankDB::Packs& rates, BankWindow& window) {
  while (layout->ChildCount() > 0) layout->Child(0).DestroyNow();
  for (const auto& [id, rate] : rates) {
    // A special offer with the id of a rate takes that rate's place in the row and uses its own
    // prefab.
    const auto offer = shop ? shop->GetSpecialOffer(id) : std::nullopt;
    BankItem& tile = Instantiate(offer ? *_specialOfferItemPrefab : *_bankItemPrefab, layout.Get());
    tile.Object().SetName(rate->IAP);
    tile.Object().SetActive(true);
    if (offer) {
      tile.Init(*offer, window);
    } else {
      tile.Init(*rate, window);
    }
  }
}

// --- Coins and goods

DESCRIBE(ExchageItem) { BASE(BankPackItem); }

void ExchageItem::Init(Ptr<Package> package, BankWindow& window) {
  pack = std::move(package);
  // No store product is passed, so the tile does not wait for billing. The price text is filled
  // below with the price in diamonds.
  BaseBankItem::Init(window, pack->PackageName);
  BasePackValueText->SetText(Localization::LocNumber(pack->BasePack));
  PackValueFinalText->SetText(Localization::LocNumber(pack->FinalPack()));
  SalePercent->SetText(Format("+{}%", pack->Discount));
  Discount->SetActive(pack->Discount > 0);
  RealMoneyPrice->SetText(Localization::LocNumber(pack->CashPrice->Count()));
  ShowImage(pack->Icon());
}

// Pays at once when the player has enough diamonds. Otherwise the window that opens decides: its
// bank button turns this bank to the diamonds, and Enough goes on to Pay.
void ExchageItem::Buy() {
  if (TheCurrencies().HaveResource(*pack->CashPrice)) return Pay();
  const auto goOn = [this](NotEnoughCashResult result) {
    if (result == NotEnoughCashResult::BankButtonClicked) bankWindow->Init(BankType::Cash);
    if (result == NotEnoughCashResult::Enough) Pay();
  };
  TheWindows().OpenWindowOnTop(NotEnoughCashWindow::Data(pack->CashPrice->Count(), {this, goOn}));
}

void ExchageItem::Pay() {
  // Checked before any diamonds are taken, because the purpose and the analytics below know just
  // these two types.
  if (pack->AwardType != AwardType::money && pack->AwardType != AwardType::material)
    Raise("The bank exchanges no {}", ToText(pack->AwardType));
  // Captures the package and the window but not the tile, and is owned by the purse, so goods
  // already paid for arrive even if the bank has closed. The window is therefore tested before it
  // is closed.
  const auto deliver = [pack = pack, window = bankWindow](PayResult paid) {
    if (paid != PayResult::Success) return;
    CityServer().BuyResourcePack(NameOf(pack->AwardType), pack->Id);
    BankWindow::GiveBought({New<Resource>(pack->AwardType, pack->FinalPack())});
    Report(*pack);
    if (window) window->Close();
  };
  const auto purpose = pack->AwardType == AwardType::money ? PaymentPurpose::Coins : PaymentPurpose::Material;
  CurrencyManager& purse = TheCurrencies();
  purse.TryToUseResources({pack->CashPrice}, {purse, deliver},
                          {.Purpose = purpose, .CancelObservable = PriceAlwaysHolds()});
}

void ExchageItem::Report(const Package& bought) {
  using namespace Vestra::AnalyticsController;
  const int cash = bought.CashPrice->Count();
  // Material is logged as one event. Coins are logged from both sides: a pack of 500 coins for 10
  // diamonds gives 10 spent and 500 earned.
  if (bought.AwardType != AwardType::money) return Analytics::Instance->TrackBuyBankMaterial(cash, bought.Id);
  LogEvent_Currency_JewelSpent(cash, std::to_string(bought.Id), JewelSpent::BuyBankMoney);
  LogEvent_Currency_CoinEarned(bought.FinalPack(), CoinEarnedBy::Purchased_with_Cash, true);
}

DESCRIBE(GroupExchageItem) {
  BASE(ListCell);
  FIELDS(heading, _items);
}

void GroupExchageItem::Init(AwardType type, BankWindow& window) {
  heading->SetText(Localization::Loc(Localization::GetResourceTag(type)));
  const auto& packages = TheDataBase().ResourceExchangeDB->GetExchangePackage(type);
  // The map puts the packages in order of their keys, and the tiles take them in that order. With
  // three packages and five tiles the last two tiles are hidden; with more packages than tiles the
  // rest are not shown.
  const std::map byId(packages.begin(), packages.end());
  auto next = byId.begin();
  for (const Ref<ExchageItem>& tile : _items) {
    tile->Object().SetActive(next != byId.end());
    if (next != byId.end()) tile->Init(next++->second, window);
  }
}

// --- Films

DESCRIBE(BankAdItem) {
  BASE(BaseBankItem);
  FIELDS(type, minNum, maxNum, amount);
}

// Money and material have placements of their own; any other type uses the general one.
AdPlacementController& BankAdItem::Ads() const {
  const ProfileController& player = TheProfile();
  if (type == AwardType::money) return *player.BankAdMoneyAwardController;
  if (type == AwardType::material) return *player.BankAdMaterialAwardController;
  return *player.BankAdAwardController;
}

void BankAdItem::InitWindow(BankWindow& window) {
  Init(window, {});
  // The upper bound is left out of the draw, so 3 and 4 read "3", while 2 and 6 read "2–5".
  amount->SetText(maxNum - minNum > 1 ? Format("{}–{}", minNum, maxNum - 1) : std::to_string(minNum));
}

bool BankAdItem::CanBuy() const { return Ads().IsAdsAvailable(); }

// A film becomes ready without a word.
void BankAdItem::OnUpdate() {
  if (std::exchange(wasAvailable, CanBuy()) != wasAvailable) RefreshButtonState();
}

// The bank may close during the film: the award and the claim on the server belong to the profile.
void BankAdItem::Buy() {
  if (!CanBuy()) return;
  bankWindow->SetBuyingItem(this);
  ProfileController& player = TheProfile();
  // Drawn once before the film, so that the player's award and the claim sent to the server name
  // the same amount.
  const auto award = New<Resource>(type, RandomInt(minNum, maxNum));
  const Ref<Tie> giving = Ads().OnShowAdFinishedComplete.Add(player, [award](bool isWatched) {
    if (isWatched) AwardController::GiveAwards({award}, ShowAwardType::window);
  });
  // Ends the spinner in the window if it is still open. Each way out of the claim has to call
  // this, or the tile stays marked as being bought.
  const auto release = [window = bankWindow] {
    if (window) window->SetBuyingItem(nullptr);
  };
  const auto claim = [award, giving, release, place = Ads().Type()](bool counts,
                                                                    const std::string& transaction) {
    // Without the cut this listener would stay on the placement and give the same award again
    // after the next film.
    if (giving) giving->Cut();
    if (!counts) return release();
    const auto awards = JsonArray::Of(JsonObject{{"type", NameOf(award->Type)}, {"count", award->Count()}});
    NetworkController::Instance
        ->ObserveRequest(
            NetworkRequests::GetAdAwardRequest(AdUtils::GetPlacementId(place), transaction, awards))
        .Subscribe(
            ProfileController::Instance,
            [release](const Resources& granted) {
              // The answer is only logged, since the listener above gives the award. An error is
              // reported and frees the tile in the same way.
              Log("{}", Joined(granted, ", ", [](const Ptr<Resource>& one) { return one->ToString(); }));
              release();
            },
            nullptr,
            [release](const std::exception_ptr& error) {
              Vestra::Report::Error(error);
              release();
            });
  };
  // Both listeners are in place before the film starts, so a result that comes at once is not
  // missed.
  HearOnce(Ads().OnShowAdComplete, player, claim);
  Ads().ShowAd();
}

}  // namespace Ostrel
