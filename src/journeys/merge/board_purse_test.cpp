/*
 * Checks the purse of the player: energy, coins, diamonds and level as the bar above the board
 * shows them, next to what the save holds. Saver adds to Player a way to read that bar and a way
 * to use an item. Amounts change by taps, by the clock and by calls to the controllers, and the
 * tests then compare either the text or the save. Where something can't be paid, they look for the
 * window or the words that answer, and for an unchanged purse or board.
 */
#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/guide/guide_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/shop_local.h"

namespace Journeys {
namespace {

using namespace Vestra;
using enum ItemType;
using platform::TimeSpan;

// What the board's upper bar counts.
struct Saver : Player {
  // Takes the path below Parts and gives the text as it is drawn, so the checks compare strings
  // such as "99/100" and not numbers.
  std::string Bar(const std::string& part) { return Reads(Named("Parts/" + part)); }
  // Of the two taps one takes effect: a generator used this way costs one energy, 100 to 99. The
  // wait lets the bar catch up before it is read.
  void Uses(Coord cell) {
    Taps(At(cell));
    Taps(At(cell));
    Waits(1.5f);
  }
};

TEST_CASE_FIXTURE(Saver, "purse: energy is spent on the board, and comes back while the game is closed") {
  Begins({.coins = 1234, .diamonds = 7, .energy = 100, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_04});
          }});
  GoesToBoard(*this);
  CHECK(Bar("Level/Inside") == "1");
  CHECK(Bar("Energy/Text") == "100/100");
  CHECK(Bar("Coin/Text") == "1234");
  CHECK(Bar("Jewel/Text") == "7");
  Uses({0, 0});
  CHECK(Bar("Energy/Text") == "99/100");
  // A point takes two minutes, and a few seconds are gone already. Leaving out the last digit
  // keeps the check from hanging on the exact frame.
  CHECK(Bar("Energy/Time").starts_with("1:5"));
  Looks("spent");
  // Ten seconds more than one point needs, so the missing one is back.
  Restarts(TimeSpan::Seconds(130));
  GoesToBoard(*this);
  CHECK(Bar("Energy/Text") == "100/100");

  EnergyController::Instance->Addhuoli_wuqiongTime(60);
  Waits(1);
  // The 60 given above are minutes, so the clock starts just below an hour. The use that follows
  // must leave the energy at 100.
  CHECK(Bar("Energy/Free/Text").starts_with("59:5"));
  Uses({0, 0});
  CHECK(TheSave().GetEnergy() == 100);
  Looks("endless");
}

TEST_CASE_FIXTURE(Saver,
                  "purse: the clock beside the energy counts down to the next point, whatever brings it") {
  Begins({.energy = 10});
  CHECK(Reads(Named("TopPanel/Energy/Time")).starts_with("1:5"));  // the town's
  GoesToBoard(*this);
  // Puts the town's clock 40 seconds ahead of the booster's, so that their points come at
  // different moments.
  LetsPass(TimeSpan::Seconds(40));
  TheSave().Shop->AddPurchaseCount("EnergyBooster_0");
  TheSave().EnergyBoosterEndTime.Set(TheSave().Shop->GetEnergyBoosterExpiredTime());
  for (int point = 0; point < 4; ++point) {  // the town's and the booster's take turns
    Waits(2);
    const int energy = TheSave().GetEnergy();
    const std::string left = Bar("Energy/Time");
    // stoi stops at the colon, so "1:18" gives 60 * 1 + 18 = 78 seconds.
    const int seconds = 60 * std::stoi(left) + std::stoi(left.substr(left.find(':') + 1));
    CAPTURE(left);
    // Stops three seconds early, when the point must not be there yet. The four seconds of waiting
    // then cross the moment, and exactly one point must have come.
    LetsPass(TimeSpan::Seconds(seconds - 3));
    CHECK(TheSave().GetEnergy() == energy);
    Waits(4);
    CHECK(TheSave().GetEnergy() == energy + 1);
  }
}

TEST_CASE_FIXTURE(Saver,
                  "purse: coins, energy and experience are tapped off the board, up to the next level") {
  Begins({.coins = 0, .diamonds = 0, .energy = 100, .save = [](UserData& save) {
            LayOut(save, {Gold_03, huoli_02, XP_04});
          }});
  GoesToBoard(*this);
  Uses({0, 0});
  CHECK(Bar("Coin/Text") == "8");
  Uses({1, 0});
  // Energy from the board may go beyond the limit of 100, which holds for what the clock brings.
  CHECK(Bar("Energy/Text") == "106/100");
  Uses({2, 0});
  Taps("Collect");
  Waits(1.5f);
  Looks("next_level");
  CHECK(Bar("Level/Inside") == "2");
  CHECK(TheSave().GetJewel() > 0);
  const int energy = TheSave().GetEnergy();
  // A kill gives the game no chance to save on its way out, so the new level and its reward must
  // have been written before.
  IsKilled();
  GoesToBoard(*this);
  CHECK(Bar("Level/Inside") == "2");
  CHECK(TheSave().GetEnergy() == energy);
}

TEST_CASE_FIXTURE(Saver, "purse: who lacks energy or diamonds is offered some, and loses nothing") {
  // Set up before Begins, so that the answer is in place when the game starts and asks for it.
  const platform::GivenContent other("local/other_game.json", R"({"success": true, "data": {
      "app_nick": "orchard", "show_lobby_icon_on": 1, "url": "https://town.example/orchard",
      "icon_image": "https://promo.localhost/bakery.png", "banner_image": "https://promo.localhost/house.png"}})");
  Begins({.ordersUpTo = 1180, .diamonds = 0, .energy = 0, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_04, lansede_xiongbu_01});
          }});
  Taps(Named("Right/CrossPromotion"));
  Sees("Try our other game");
  Looks("other_game");
  Taps("Have a look");
  GoesToBoard(*this);
  const auto& windows = Ostrel::WindowManager::Instance;
  Uses({0, 0});
  CHECK(windows->IsAnyWindowOpen());
  // The first free cell beside the two items laid out, where a product would be expected.
  CHECK(TypeAt({2, 0}) == None);
  Looks("no_energy");
  PressesBack();
  Waits(1.5f);
  Taps(At({1, 0}));
  Taps(Named("Buttons/Open"));
  Taps(Named("Buttons/OpenNow"));
  // Another window may be the current one for a while, so the wait asks for its type and not just
  // for any window.
  WaitsUntil("the bank is open",
             [&] { return dynamic_cast<Ostrel::BankWindow*>(windows->CurrentWindow().Get()) != nullptr; });
  Waits(1);
  Looks("no_diamonds");
  CHECK(TheSave().GetJewel() == 0);
  CHECK(TypeAt({1, 0}) == lansede_xiongbu_01);
}

TEST_CASE_FIXTURE(Saver, "purse: whoever wants coins too early is told what the bank waits for") {
  int orders = 0;
  std::string reason;
  SUBCASE("the shop on the board") { orders = 1030, reason = "Fill a few more orders"; }
  SUBCASE("his first gift from it") { orders = 1040, reason = "The bank opens with your first gift"; }
  Begins({.ordersUpTo = orders});
  GuideController::Instance->GetStep(TutorialStep::ShopPurchase).Set(false);
  GoesToBoard(*this);
  Taps(Named("Parts/Coin"));
  Sees(reason);
  Looks("too_early");
}

TEST_CASE_FIXTURE(Saver, "purse: rewards show themselves, then fly to their places") {
  Begins();
  GoesToBoard(*this);
  const auto rewards = platform::New<RewardsInfoData>("Coin", 50);
  rewards->Add(huayuan_shoutao_02, 2);
  // The name has to become an item type first. A short-lived list is built from it, and the key of
  // its first entry is taken.
  rewards->Add((*platform::New<RewardsInfoData>("huoli_wuqiong", 60))[0].first, 60);
  const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward");
  for (const int box : {1, 2, 3}) {
    popup->SetViewDelayed(rewards, box).OwnedBy(popup);
    Waits(0.8f);
    Looks("box");
    Sees("x50");
    Waits(0.5f);
    Looks("rewards");
    // The amount must be gone within two seconds, as it leaves the box when the rewards take off.
    SeesNo("x50", 2);
    Looks("flight");
    Waits(1);
  }
}

}  // namespace
}  // namespace Journeys
