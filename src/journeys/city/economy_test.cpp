/*
 * Tests energy, unlocking, the fortune wheel, item limits and client variables by calling the
 * controllers directly, without windows. A test sets or notes a balance, makes its calls, and then
 * kills or restarts the game to see that the result was kept.
 */
#include "city/economy/ad_controllers.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/fortune_wheel_controller.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "journeys/player.h"

using namespace platform;
using namespace Ostrel;
using namespace Journeys;

namespace {

constexpr int kPlank = 101, kCoupon = 10686, kTownhouse = 15;

struct Treasurer : Player {
  static int Has(AwardType type) { return TheCurrencies().GetCurrencyCount(type); }
  // The order is coins, diamonds, material; the wheel test relies on these indexes.
  static std::vector<int> Purse() {
    return {Has(AwardType::money), Has(AwardType::cash), Has(AwardType::material)};
  }

  void Spins() {
    TheFortuneWheel().Spin({});
    Waits(1);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Treasurer, "economy: energy and films come back while the game is closed") {
  Begins({.energy = 50, .city = [](const JsonObject& city) {
            city["showAd"].AsObject()["ad_accelerate"].AsObject()["current_ads"].AsObject().Set("count", 0);
          }});
  Restarts(TimeSpan::Seconds(370));
  // One point comes every 120 seconds, and the remainder is kept: 370 seconds give 3 points, 490
  // in all give 4, and 620 give 5.
  CHECK(TheProfile().Energy->Value() == 53);
  CHECK(TheProfile().AdAccelerateController->GetCurrentAdsCount() == 0);
  LetsPass(TimeSpan::Seconds(120));
  CHECK(TheProfile().Energy->Value() == 54);
  IsKilled(TimeSpan::Seconds(130));
  CHECK(TheProfile().Energy->Value() == 55);
  CHECK(TheProfile().AdAccelerateController->GetCurrentAdsCount() == 1);
}

TEST_CASE_FIXTURE(Treasurer, "economy: a building is unlocked for diamonds, once and for good") {
  Begins({.diamonds = 50});
  REQUIRE_FALSE(OwnCity().IsEntityUnlocked(kTownhouse));
  std::vector<PayResult> results;
  for (int tries = 0; tries < 2; ++tries)
    OwnCity().TryToUnlockEntityByCash(kTownhouse,
                                      {&TheProfile(), [&](PayResult paid) { results.push_back(paid); }});
  // The second try finds the building unlocked and ends as Cancelled, so the price is paid once.
  CHECK(results == std::vector{PayResult::Success, PayResult::Cancelled});
  const int left = Has(AwardType::cash);
  CHECK(left < 50);
  Waits(1);
  IsKilled();
  CHECK(OwnCity().IsEntityUnlocked(kTownhouse));
  CHECK(Has(AwardType::cash) == left);
}

TEST_CASE_FIXTURE(Treasurer, "economy: the wheel takes a coupon, then diamonds, and no award is lost") {
  Begins({.city = [](const JsonObject& city) {
    city["inventory"].AsObject().Set(std::to_string(kCoupon), 1);
    // With a single sector a spin can only win 10 material, so the sums below are exact.
    city["luckyWheel"].AsObject()["wheel"].AsObject().Set(
        "sectors", JsonArray::Parse(R"([{"awards": [{"type": "material", "count": 10}]}])"));
  }});
  const std::vector<int> before = Purse();
  Spins();
  CHECK(TheInventory().GetItemCount(kCoupon) == 0);
  CHECK(Purse() == before);
  Spins();  // without having confirmed the first award
  // The second spin has already paid out the first award; this call pays the second, which makes 2
  // x 10 = 20 material.
  TheFortuneWheel().ApplyCurAward();
  const std::vector after{before[0], before[1] - TheFortuneWheel().GetCashPrice(), before[2] + 20};
  CHECK(Purse() == after);
  IsKilled();
  CHECK(Purse() == after);
  CHECK(TheInventory().GetItemCount(kCoupon) == 0);
}

TEST_CASE_FIXTURE(Treasurer, "economy: items stay within their limit, and variables keep their kind") {
  Begins();
  Inventory& items = TheInventory();
  std::string heard;
  items.OnLimitReached.Add(&items, [&] { heard += "full;"; });
  items.OnItemCountChanged.Add(&items,
                               [&](int, int count, int diff) { heard += Format("{} by {};", count, diff); });
  // The count is held between 0 and 200, but the event reports the difference asked for, not the
  // one applied. Adding 0 raises nothing, and the limit is reported on reaching it, not again for
  // the 1 that follows.
  for (const int diff : {300, 1, 0, -500}) items.AddItem(kPlank, diff);
  items.Untie();
  CHECK(heard == "full;200 by 300;200 by 1;0 by -500;");
  CHECK(items.CanHaveMore(kPlank, 200));
  CHECK_FALSE(items.CanHaveMore(kPlank, 201));

  TheClientVars().SaveVar("number", 3);
  TheClientVars().SaveVar("text", "3");
  TheClientVars().SaveVar("huge", 1LL << 40);
  Waits(1);
  IsKilled();
  const ClientVars& variables = TheClientVars();
  // A text "3" is not turned into a number, and 1 << 40 does not fit an int, so both give the
  // fallback of 7. GetBool, which gets no fallback here, throws on a number instead.
  CHECK(variables.GetInt("number", 7) == 3);
  CHECK(variables.GetInt("text", 7) == 7);
  CHECK(variables.GetInt("huge", 7) == 7);
  CHECK_THROWS(variables.GetBool("number"));
}
