/*
 * Fills the pages that advertise packs on event screens and handles their presses. ShowPack is the
 * shared last step: each kind of page first decides which pack and which store product to show,
 * then hands both over. The lobby shop's page looks its pack up again from its key on every call,
 * while a calendar page shows the copy it was given, so SetData has to come before SetView. The
 * scroller matches its pooled pages to the keys that can still be bought, fills them and starts
 * again at the first.
 */
#include "merge/shop/packs/pack_banners.h"

#include "merge/shop/packs/event_packs.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/store/billing_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

DESCRIBE(PackBanner) {
  BASE(SimpleScrollItem);
  FIELDS(_textTitle, _textPrice, _textPriceBeforeSaled, _goSaledPrice);
}

void PackBanner::ShowPack(const BaseShopData& pack, const std::string& productId) {
  const BillingController& store = *BillingController::Instance;
  Say(_textTitle, pack.NameKey);
  // Pages are filled more than once, so the prices followed for the previous pack are dropped
  // before new ones are followed.
  prices_.Clear();
  if (pack.PurchaseType == PurchaseType::AD) Say(_textPrice, "UIBuyEnergy_WatchAds");
  if (pack.PurchaseType == PurchaseType::Free) Say(_textPrice, "Text_FreeReward");
  if (pack.PurchaseType == PurchaseType::InApp)
    prices_.Follow(_textPrice, store.ObsLocalizedPrice(productId));
  // SalePriceKey is itself a product of the store: its localized price is shown as the old one,
  // and nothing is calculated from the discount.
  Switch(_goSaledPrice, !pack.SalePriceKey.empty());
  if (!pack.SalePriceKey.empty())
    prices_.Follow(_textPriceBeforeSaled, store.ObsLocalizedPrice(pack.SalePriceKey));
}

// --- In an event's shop

DESCRIBE(LobbyEventShopPackScrollItemView) {
  BASE(PackBanner);
  FIELDS(_shopKey, _goItemInfo, _goTripleComplete);
}

void LobbyEventShopPackScrollItemView::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, &LobbyEventShopPackScrollItemView::OnButtonClicked);
}

void LobbyEventShopPackScrollItemView::SetView() {
  const auto pack = DataShop::GetData(_shopKey);
  if (!pack) return;
  Switch(_goTripleComplete, IsTripleComplete());
  // The info depends on the other object too: a template without _goTripleComplete keeps its info
  // hidden, even before the bonus is received.
  Switch(_goItemInfo, _goTripleComplete && !IsTripleComplete());

  const auto followUp = PackRules::FollowUpInPlaceOf(*pack);
  const BaseShopData& shown = followUp ? *followUp : *pack;
  // A pack without parts, or one that can still be bought whole, is shown as itself. Otherwise the
  // first part on sale stands in for it, and with none left the texts stay as they were.
  if (shown.ShopKeyList.empty() || ShopController::Instance->IsPurchasable(shown))
    return ShowPack(shown, shown.InAppKey);
  const std::vector<BaseShopData> parts = PackRules::PartsOnSale(shown);
  if (!parts.empty()) ShowPack(parts.front(), parts.front().InAppKey);
}

bool LobbyEventShopPackScrollItemView::IsTripleComplete() const {
  const auto pack = DataShop::GetData(_shopKey);
  return pack && pack->Has(SaleType::TriplePack) && PackRules::IsBonusReceived(*pack);
}

bool LobbyEventShopPackScrollItemView::IsAvailable() {
  const auto pack = DataShop::GetData(_shopKey);
  return pack && PackRules::IsAvailable(*pack);
}

void LobbyEventShopPackScrollItemView::OnButtonClicked() {
  // This check also proves that the entry exists, which EntryOf below relies on.
  if (!IsAvailable()) return;
  const BaseShopData& pack = DataShop::EntryOf(_shopKey);
  const auto event = PackRules::EventOf(pack);
  // The event decides when the pack names a known one; the text of the key counts only without it.
  // A key with "Christmas" in it does nothing if its event is another.
  if (event ? event == LobbyEvent::Christmas_0 : _shopKey.contains("Christmas")) ShowChristmasPack(pack);
}

// --- In the summer's calendar

DESCRIBE(SummerCalendarBannerItemView) {
  BASE(PackBanner);
  FIELDS(Btn_Banner, _bannerSprites, _imageBanner, _textSale, _textSaleDescription);
}

void SummerCalendarBannerItemView::OnWake() {
  if (Btn_Banner) Btn_Banner->OnClick.Add(this, &SummerCalendarBannerItemView::OnButtonClicked);
}

// Of a choice, the dearest part.
static std::string AdvertisedProductOf(const BaseShopData& pack) {
  // With parts of 4.99 and 9.99 on sale, the product of the second is returned. With one part left
  // the size is 1, and the pack's own product is used.
  const auto parts =
      pack.Has(SaleType::MultiplePack) ? PackRules::PartsOnSale(pack) : std::vector<BaseShopData>();
  return parts.size() >= 2 ? std::ranges::max(parts, {}, &BaseShopData::InAppUSD).InAppKey : pack.InAppKey;
}

void SummerCalendarBannerItemView::SetView() {
  if (!_data) return;
  ShowPack(*_data, AdvertisedProductOf(*_data));
  ShowDiscount(_data->DiscountedRate, _textSale, _textSaleDescription);
  const auto picture = _bannerSprites.find(_data->Key);
  // A key without a picture leaves the sprite that the image already has.
  if (_imageBanner && picture != _bannerSprites.end()) _imageBanner->SetSprite(picture->second);
}

bool SummerCalendarBannerItemView::IsAvailable() { return _data && PackRules::IsAvailable(*_data); }

void SummerCalendarBannerItemView::OnButtonClicked() {
  if (!_data) return;
  if (const auto calendar = UIViewController::CheckView<BasePopup>("SummerCalendar")) calendar->Close();
  const auto shop = ShopController::Instance;
  // The popup's task is owned by the shop and not by this page, because the calendar around the
  // page has just been told to close.
  shop->ShowShopAdvancedPopup(GDEDataManager::Get<GDEShop_AdvancedData>(_data->Key), true).OwnedBy(shop);
}

DESCRIBE(SummerCalendarBannerScrollerView) {
  BASE(SimpleScrollRect);
  FIELDS(_scrollContent);
}

void SummerCalendarBannerScrollerView::SetView(LobbyEvent lobbyEvent) {
  std::vector<std::string> keys = ShopController::Instance->GetCurrentSeasonalBannerKeys(lobbyEvent);
  std::erase_if(keys, [](const std::string& key) { return !ShopController::Instance->IsPurchasable(key); });
  // Set in both directions, so a strip that was hidden returns once a key can be bought again.
  Object().SetActive(!keys.empty());
  if (keys.empty()) return;

  UIPoolsManager& pool = *UIPoolsManager::Instance;
  // Only the difference is spawned or returned: three pages for five keys get two more, five pages
  // for three keys lose the last two. Afterwards _scrollItems and keys have the same size, which
  // the loop over both needs.
  while (_scrollItems.size() < keys.size())
    _scrollItems.push_back(
        pool.Spawn<SimpleScrollItem>("SummerCalBanner_PearlPack", true, _scrollContent.Get()));
  for (; _scrollItems.size() > keys.size(); _scrollItems.pop_back())
    pool.Despawn(_scrollItems.back()->Object());
  for (std::size_t i = 0; i < keys.size(); ++i) {
    const auto banner = _scrollItems[i]->Object().Find<SummerCalendarBannerItemView>();
    banner->SetData(DataShop::EntryOf(keys[i]));
    banner->SetView();  // a page is seen while it slides in
  }
  AssignElements();
  // The base must be named, since SetView(LobbyEvent) hides its overload.
  SimpleScrollRect::SetView(0);
}

}  // namespace Vestra
