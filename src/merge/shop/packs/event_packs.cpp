/*
 * Sells the packs of lobby events in two ways. A season's pack comes in two sizes: GetPackageType
 * decides which one the player may get, and Choose turns that into a shop key. A pack from an
 * event's shop is settled in SetView, which picks the pack itself or its follow-up, together with
 * the sale text and the end time. Both ways must have targetKey ready before Show, because the
 * base looks the entry up while showing. ShowChristmasPack picks the popup by the sale type of a
 * pack.
 */
#include "merge/shop/packs/event_packs.h"

#include "lobby/events/lobby_event_controller.h"
#include "merge/shop/packs/multiple_packs.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

// --- In two sizes

DESCRIBE(LobbyEventPackPopup) {
  BASE(ShopItemPopupBase);
  FIELDS(_textTitle);
}

// Who has never paid sees only the simple one. A payer sees the premium one first, and a day after buying
// either size the other.
LobbyEventPackPopup::PackageType LobbyEventPackPopup::GetPackageType(std::string_view packageSimple,
                                                                     std::string_view packagePremium) {
  using enum PackageType;
  ShopLocal& shop = *TheSave().Shop;
  const auto simple = DataShop::GetData(packageSimple);
  // The dates of the simple size decide for both sizes.
  if (!simple || !simple->IsAvailableDate()) return None;
  const bool hasSimple = shop.HasBought(packageSimple), hasPremium = shop.HasBought(packagePremium);
  if (!shop.IsPayUser()) return hasSimple ? None : Pack599;
  // Equal means both or neither: with both bought nothing is left to offer, with neither the
  // premium size comes first. Below this line exactly one is bought.
  if (hasSimple == hasPremium) return hasSimple ? None : Pack999;

  // The size that was bought has a local record with a purchase time, so it is the one to ask.
  const DateTime bought =
      shop.GetShopItemLocal(hasSimple ? packageSimple : packagePremium)->LatestPurchaseTime();
  // The full 24 hours count as waiting: after a purchase on Monday at 10:00, the other size is
  // offered only once it is past 10:00 on Tuesday.
  if (AppUtils::GetGameTime() <= bought + TimeSpan::Hours(24)) return None;
  return hasSimple ? Pack999 : Pack599;
}

void LobbyEventPackPopup::Choose(LobbyEvent season, PackageType packageType, const char* simple,
                                 const char* premium) {
  // Stored even for None, since InitializeView takes the end of the clock from it. None leaves the
  // key as it was.
  season_ = season;
  if (packageType != PackageType::None) targetKey = packageType == PackageType::Pack999 ? premium : simple;
}

void LobbyEventPackPopup::SetView(PackageType) {
  // Needs the key from Choose, which is why the subclasses call that first; an unknown key raises
  // here, before anything is shown.
  Say(_textTitle, TargetEntry().NameKey);
  Show();
}

// Its points are worth nothing afterwards.
void LobbyEventPackPopup::InitializeView() { CountDownTo(PackRules::ShopEndOf(season_)); }

DESCRIBE(ChristmasPackPopup) { BASE(LobbyEventPackPopup); }

void ChristmasPackPopup::SetView(PackageType packageType) {
  Choose(LobbyEvent::Christmas_0, packageType, packageSimple_Christmas_0, packagePremium_Christmas_0);
  LobbyEventPackPopup::SetView(packageType);
}

DESCRIBE(HalloweenPackPopup) { BASE(LobbyEventPackPopup); }

void HalloweenPackPopup::SetView(PackageType packageType) {
  Choose(LobbyEvent::Halloween_0, packageType, packageSimple_Halloween_0, packagePremium_Halloween_0);
  LobbyEventPackPopup::SetView(packageType);
}

// --- From the event's shop

DESCRIBE(LobbyEventShopPackPopup) {
  BASE(ShopItemPopupBase);
  FIELDS(_textTitle, _textDesc, _textLobbyObjectDesc, _textSaledDesc, _itemInfos, _itemInfos_LobbyObject,
         _btnTryHide);
  FIELDS(_imageBG, _spritesBG, _goLobbyObject, _goDefaultObject);
}

void LobbyEventShopPackPopup::Construct() {
  // The sale type is looked up at the click, so it is that of the follow-up if one has taken the
  // pack's place.
  _btnTryHide->OnClick.Add(this, [this] { Leave(*this, TargetEntry().Has(SaleType::OnceOffer)); });
}

void LobbyEventShopPackPopup::SetView(std::string_view shopKey) {
  targetKey = shopKey;
  const BaseShopData asked = TargetEntry();
  const auto followUp = PackRules::FollowUpInPlaceOf(asked);
  // The pack has a follow-up whose turn has not come, so the pack's own time is still running and
  // the clock shows it.
  if (!asked.ChangeToTargetKey.empty() && !followUp) {
    Say(_textSaledDesc, "Tooltip_LimitedTimeSaled");
    _endTime = PackRules::EndTimeOf(asked);
  } else if (!followUp && asked.Has(SaleType::OnceOffer)) {
    Say(_textSaledDesc, "Tooltip_OneTimeSuggestion");
    // An unset time hides the clock, as a single offer has none.
    _endTime = {};
  } else {
    Say(_textSaledDesc, "popup_starterpack_text2");
    // Reached by a follow-up, whatever its sale type, and by a plain pack; both last as long as
    // the event.
    _endTime = LobbyEventController::GetEventEndTime();
  }
  const BaseShopData& shown = followUp ? *followUp : asked;
  // From here on the follow-up is the entry on sale: the cells, the purchase and the decoration
  // offer all go by this key.
  targetKey = shown.Key;
  Say(_textTitle, shown.NameKey);
  Say(_textDesc, shown.DescKey);
  Show();
}

void LobbyEventShopPackPopup::OnStartShow() {
  // Relies on SetView for both the key and the end time. The base call comes last and does not
  // undo the clock, because this class leaves InitializeView empty.
  SetItems();
  SetBGs();
  CountDownTo(_endTime);
  ShopItemPopupBase::OnStartShow();
}

void LobbyEventShopPackPopup::OnStartHide() {
  ShopItemPopupBase::OnStartHide();
  // Otherwise the clock would run on behind a hidden popup.
  _timer.Stop();
}

void LobbyEventShopPackPopup::SetItems() {
  const BaseShopData pack = TargetEntry();
  const bool hasDecoration = !DecorationsOf(pack).empty();
  Switch(_goDefaultObject, !hasDecoration);
  Switch(_goLobbyObject, hasDecoration);
  Switch(_textLobbyObjectDesc, hasDecoration);
  // FillCells only touches the row it is given, so the other row has to be switched off by hand,
  // or it would still show the pack of an earlier show.
  Switch(hasDecoration ? _itemInfos : _itemInfos_LobbyObject, false);
  image_Items = FillCells(hasDecoration ? _itemInfos_LobbyObject : _itemInfos, pack);
}

void LobbyEventShopPackPopup::SetBGs() {
  if (_imageBG && !_spritesBG.empty()) _imageBG->SetSprite(_spritesBG.front());
}

void LobbyEventShopPackPopup::AfterPurchaseAction() { OfferDecoration(TargetEntry()); }

DESCRIBE(ChristmasShopPackPopup) { BASE(LobbyEventShopPackPopup); }

void ChristmasShopPackPopup::SetBGs() {
  const int index = TargetEntry().Index;
  // An index without a sprite keeps the present background: with three sprites, 2 takes the last
  // one and 3 changes nothing.
  if (index >= 0 && index < std::ssize(_spritesBG)) _imageBG->SetSprite(_spritesBG[index]);
}

void ShowChristmasPack(const BaseShopData& pack) {
  // Tested first, so a pack with both sale types opens the triple popup. That one gets no key,
  // because it has its own in _shopKey.
  if (pack.Has(SaleType::TriplePack)) {
    UIViewController::ShowView(ChristmasTriplePackPopup::ViewName);
  } else if (pack.Has(SaleType::MultiplePack)) {
    // The view is fetched first and shown by its own SetView, once the key is in place.
    UIViewController::GetView<MultiplePackPopup>(ChristmasMultiplePackPopup::ViewName, false)
        ->SetView(pack.Key);
  } else {
    UIViewController::GetView<LobbyEventShopPackPopup>("ChristmasShopPack", false)->SetView(pack.Key);
  }
}

}  // namespace Vestra
