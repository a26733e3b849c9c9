/*
 * Checks the edges of a tab's states by moving the clock exactly onto them, and what clearing a
 * sale or reopening an offer leaves behind.
 */
#include "savedata/shop/shop_items.h"

#include "platform/loop/world.h"
#include "scene/game_time.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE_FIXTURE(World, "an offer of a tab is on sale, then in its cool time, then over") {
  const auto offers = New<ShopItemRepeatCollection>();
  // Nothing is set yet, and unset times lie in the past.
  CHECK(offers->GetProgressInfo() == ProgressInfo::Expire);
  const DateTime now = AppUtils::GetGameTime();
  offers->SetEndTime(now + TimeSpan::Minutes(1));
  offers->SetCoolTime(now + TimeSpan::Minutes(2));
  CHECK(offers->GetProgressInfo() == ProgressInfo::Progress);
  // Exactly at End, which already belongs to the cool time.
  clock.Move(TimeSpan::Minutes(1));
  CHECK(offers->GetProgressInfo() == ProgressInfo::Cooltime);
  // The end of the cool time still belongs to it, so it takes the extra TimeSpan(1) to get past.
  clock.Move(TimeSpan::Minutes(1) + TimeSpan(1));
  CHECK(offers->GetProgressInfo() == ProgressInfo::Expire);

  // Set in this order to show that a new offer removes the item.
  offers->SetCoolTimeItem("Pack_1");
  offers->SetItem("Pack_0");
  CHECK_FALSE(offers->CoolTimeItem);
}

TEST_CASE_FIXTURE(World, "a cleared sale keeps its slots; an offer notes each condition once") {
  const auto sale = New<ShopItemBoardCollection>(MergeBoardIdent::Main);
  sale->Items["FlashSale_0"] =
      Record(New<ShopItemBoardLocal>(MergeBoardIdent::Main, "FlashSale_0", "Gold_01", Currencies::Coin));
  sale->Items["FlashSale_0"]->PurchaseCount.Set(3);
  sale->Clear();
  CHECK(sale->Items["FlashSale_0"]->PurchaseCount.Get() == 0);
  CHECK(sale->Items["FlashSale_0"]->ItemKey.empty());

  const auto offer = New<ShopAdvancedOpen>();
  // The same condition twice: both appearances count, its index is kept once.
  offer->SetExpiredTime(AppUtils::GetGameTime(), 2);
  offer->SetExpiredTime(AppUtils::GetGameTime(), 2);
  CHECK(offer->AppearedCount == 2);
  CHECK(offer->AppearIndexes == std::vector{2});
}

}  // namespace
}  // namespace Vestra
