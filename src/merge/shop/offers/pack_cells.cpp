/*
 * Draws the goods of a pack into a row of cells and tells where each good ended up on the screen.
 * FillCells matches goods to cells by index and switches the rest off; a cell hides its old
 * pictures, writes the count and reveals the one picture that suits the key. The revealed pictures
 * come back under the same indices, and PlaceAmong later turns an index into a position. The title
 * and description of an offer are written separately from the offer's own table.
 */
#include "merge/shop/offers/pack_cells.h"

#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

using namespace platform;
using namespace ShopViews;

namespace {

// Goes through the cells like the key of a good, so that event points need no path of their own;
// ShowGood recognises it.
constexpr std::string_view eventPoints = "LobbyEventPoint";

bool IsCoins(std::string_view key) { return key == "Coin" || key == "Coins"; }
bool IsDiamonds(std::string_view key) { return key == "Diamond" || key == "Diamonds"; }

// Without a sprite it keeps that of its template.
Ref<Image> Reveal(const Ref<Image>& picture, Ptr<Sprite> sprite = nullptr) {
  Switch(picture, true);
  if (picture && sprite) picture->SetSprite(std::move(sprite));
  return picture;
}

}  // namespace

DESCRIBE(MultipleItemInfoView) {
  BASE(Component);
  FIELDS(Img_ItemIcon, Img_ShopItemIcon, Img_EnergyIcon, Img_EnergyInfinteIcon, Img_XPIcon,
         Img_LobbyEventPointIcon);
  FIELDS(Text_Count, Sprite_Jewel, Sprite_Coin, Sprite_Energy, viewType, _forceShowCount);
}

void MultipleItemInfoView::SetOff() {
  Switch(PackPictures{Img_ItemIcon, Img_ShopItemIcon, Img_EnergyIcon, Img_EnergyInfinteIcon, Img_XPIcon,
                      Img_LobbyEventPointIcon},
         false);
}

void MultipleItemInfoView::Begin(int count) {
  // Cells are filled again and again, so without this the picture of the previous good would stay
  // beside the new one.
  SetOff();
  Write(Text_Count, Format("x{}", count));
}

Ref<Image> MultipleItemInfoView::SetView(std::string_view ItemKey, int ItemCount) {
  return viewType == ViewType::Simple ? SetView_Simple(ItemKey, ItemCount)
                                      : SetView_Detailed(ItemKey, ItemCount);
}

Ref<Image> MultipleItemInfoView::SetView_Simple(std::string_view ItemKey, int ItemCount) {
  Begin(ItemCount);
  // Coins, diamonds and energy share one picture here and differ only in the sprite put on it.
  if (IsCoins(ItemKey)) return Reveal(Img_EnergyIcon, Sprite_Coin);
  if (IsDiamonds(ItemKey)) return Reveal(Img_EnergyIcon, Sprite_Jewel);
  if (ItemKey == CurrenciesData::Energy) return Reveal(Img_EnergyIcon, Sprite_Energy);
  return ShowGood(ItemKey, ItemCount);
}

Ref<Image> MultipleItemInfoView::SetView_Detailed(std::string_view ItemKey, int ItemCount) {
  Begin(ItemCount);
  // A count of 1 is hidden unless _forceShowCount is set; from 2 on it shows, as "x2". This has to
  // come before ShowGood, which can switch the count on again.
  Switch(Text_Count, ItemCount >= 2 || _forceShowCount);
  if (IsCoins(ItemKey) || IsDiamonds(ItemKey))
    return Reveal(Img_ShopItemIcon, ShopDataUtils::TryGetSprite_Shop(ItemKey, ItemCount));
  if (ItemKey == CurrenciesData::Energy) return Reveal(Img_EnergyIcon);
  return ShowGood(ItemKey, ItemCount);
}

Ref<Image> MultipleItemInfoView::ShowGood(std::string_view key, int count) {
  if (key == CurrenciesData::huoli_wuqiong) {
    // The count of this good is a duration, so even a 1 must be seen. Begin has written "x30" for
    // a count of 30; the text for minutes replaces it.
    Switch(Text_Count, true);
    Say(Text_Count, "DurationInfo_Minutes", count);
    return Reveal(Img_EnergyInfinteIcon);
  }
  if (key == eventPoints || ShopDataUtils::IsLobbyEventXP(key)) return Reveal(Img_LobbyEventPointIcon);
  return Reveal(key == CurrenciesData::XP ? Img_XPIcon : Img_ItemIcon,
                ShopDataUtils::TryGetSprite_Shop(key, count));
}

PackPictures FillCells(const PackCells& cells, const BaseShopData& entry, PackFilling filling) {
  // As long as the row of cells, not the list of goods: a hidden cell leaves an empty entry, which
  // keeps the indices equal to those of the goods.
  PackPictures pictures(cells.size());
  const std::size_t goods = entry.ItemKey.size();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const bool isGood =
        i < goods && (filling.withDecorations || !LobbyObjectController::IsLobbyObject(entry.ItemKey[i]));
    // The points take the cell right after the last good, even if decorations before it were left
    // out. With three goods and 50 points, cell 3 shows the points; a row of only three cells has
    // no room for them. Goods beyond the last cell are not shown either.
    const bool isPoints = i == goods && filling.withEventPoints && entry.LobbyEventPoint > 0;
    Switch(cells[i], isGood || isPoints);
    if (!isGood && !isPoints) continue;
    const std::string_view key = isGood ? std::string_view(entry.ItemKey[i]) : eventPoints;
    // The checked access makes a pack with fewer counts than keys fail here instead of reading
    // past the list.
    const int count = isGood ? entry.ItemCount.at(i) : entry.LobbyEventPoint;
    pictures[i] = filling.isDetailed ? cells[i]->SetView_Detailed(key, count) : cells[i]->SetView(key, count);
  }
  return pictures;
}

std::optional<Vector3> PlaceAmong(const PackPictures& pictures, int index) {
  // A good without a cell or with a hidden one has no place, and the caller can then look
  // elsewhere.
  if (index >= std::ssize(pictures) || !pictures[index]) return std::nullopt;
  return pictures[index]->Object().Position();
}

DESCRIBE(ShopViewAdvancedItemView) {
  BASE(Component);
  FIELDS(_textTitles, _textDescriptions);
}

void ShopViewAdvancedItemView::SetView(std::string_view targetKey) {
  const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(targetKey);
  // A key without an offer leaves both texts as they were.
  if (!offer) return;
  Say(_textTitles, offer->TitleKey);
  Say(_textDescriptions, offer->DescKey);
}

}  // namespace Vestra
