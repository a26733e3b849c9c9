/*
 * Walks through the shop's tabs and then through single purchase views, and takes a picture at
 * each stop. It holds no checks of its own; a second's wait before each picture of a tab or view
 * lets the screen settle.
 */
#include <doctest/doctest.h>

#include "journeys/kit/board.h"
#include "journeys/kit/store.h"
#include "merge/board/merge_board_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/ui/button.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/player/guide_local.h"
#include "savedata/shop/shop_local.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;


TEST_CASE_FIXTURE(Player, "shop: a first look") {
  Begins({.level = 5, .ordersUpTo = 1060, .coins = 500, .diamonds = 300});
  Looks("lobby");
  Taps(Named("Left/Shop"));
  for (const char* tab : {"FlashSale", "DailyDeals", "LimitedTime", "Boxes", "Energy", "Coins", "Diamonds"}) {
    Waits(1);
    Looks(tab);
    // Comes after the picture, so the next pass shows what this call has brought up, and "end"
    // shows the last one.
    ShopController::ShowShop(tab);
  }
  Waits(1);
  Looks("end");
  PressesBack();
  for (const char* view : {"BuyEnergy", "BuyEnergyBooster", "ExpandBoard", "BoosterPack", "MysteryIslandPurchase", "TimeCapsule"}) {
    Waits(1);
    UIViewController::ShowView(view);
    Waits(1);
    Looks(view);
    PressesBack();
  }
}

}  // namespace
}  // namespace Journeys
