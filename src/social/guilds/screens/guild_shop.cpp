/*
 * Puts the guild shop into the lobby and shows its packs for a limited time. The button checks
 * anew each day and whenever the guild id changes whether there is something to buy before the end
 * date. The popup deals the packs out to a fixed set of cells, then starts a countdown that hides
 * it when the sale ends.
 */
#include "social/guilds/screens/guild_shop.h"

#include <algorithm>

#include "core/time/time_util.h"
#include "platform/object/described.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/purchase_data_local.h"
#include "scene/game_time.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_parts.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildShopButton) { BASE(LobbyColumnButton); }

void GuildShopButton::Construct() {
  Merge(TimeUtil::IntervalDay(), GuildIdController::Instance->ReactiveId.Values().Signal())
      .Subscribe(this, [this] { TrySetObject(); });
}

// The end itself no longer counts as open: at exactly GetEndTime the button is already off.
bool GuildShopButton::CantEnable() {
  return !ShopController::Instance->CanBuyGuildShopItems() || GetEndTime() <= AppUtils::GetGameTime();
}

void GuildShopButton::OnButtonClicked() { UIViewController::ShowView(GuildShopPopup::ViewName); }

DESCRIBE(GuildShopItemView) {
  BASE(Component);
  FIELDS(part, _uiItemInfoView_Guild, _goTitles);
}

void GuildShopItemView::SetView(const BaseShopData& pack, Callback<> onPurchase) {
  part->SetView(pack.Key, std::move(onPurchase));
  part->SetViewName(GuildShopPopup::ViewName);
  // The digit is raised before each test, so the first title belongs to keys ending in 1, the
  // second to those ending in 2. A key ending in 3 shows just the third.
  for (char digit = '0'; const Ref<SceneObject>& title : _goTitles)
    Switch(title, pack.Key.ends_with(++digit));
  const auto& gift = pack.GuildReward;
  // Both lists are tested because front() needs an element in each. The view shows the first
  // reward alone.
  const bool hasGift = gift && !gift->ItemKey.empty() && !gift->ItemCount.empty();
  Switch(_uiItemInfoView_Guild, hasGift);
  if (hasGift) _uiItemInfoView_Guild->SetView(gift->ItemKey.front(), gift->ItemCount.front());
}

DESCRIBE(GuildShopPopup) {
  BASE(BasePopup);
  FIELDS(_uiItemShops, _textRemainTime);
}

void GuildShopPopup::Show(bool instantAction, const ViewArguments& args) {
  if (PlayerGuildId().empty()) return;
  SetItems();
  BasePopup::Show(instantAction, args);
  // Started after the popup is shown. HideIfShown covers the case that the player has closed it
  // before the time runs out.
  timer.Start(*this, _textRemainTime, ShopController::GetGuildShopEndDate(),
              {this, [this] { ShopViews::HideIfShown(*this); }});
}

// Who has paid before sees the largest first.
void GuildShopPopup::SetItems() {
  auto packs = ShopController::Instance->GetGuildShopItems().value_or(std::vector<BaseShopData>());
  // Stable, so packs with the same Index keep their order; indexes 1, 2, 3 become 3, 2, 1.
  if (TheSave().PurchaseData->VIPTotalAmount() != VIPType::None)
    std::ranges::stable_sort(packs, std::greater(), &BaseShopData::Index);
  for (std::size_t i = 0; i < _uiItemShops.size(); ++i) {
    // Cells without a pack are switched off, so with no list from the controller none is left on.
    // Packs beyond the number of cells are not shown.
    Switch(_uiItemShops[i], i < packs.size());
    if (i < packs.size()) _uiItemShops[i]->SetView(packs[i], {});
  }
}

std::optional<Vector3> GuildShopPopup::PlaceOfGood(std::string_view shopKey, int index) const {
  for (const Ref<GuildShopItemView>& cell : _uiItemShops) {
    // The first cell that knows the good decides; the position comes from the pack view inside it.
    if (const auto place = cell->part->PlaceOfGood(shopKey, index)) return place;
  }
  return std::nullopt;
}

}  // namespace Vestra
