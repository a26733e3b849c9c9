/*
 * Plays the stamp lottery and the scratch cards through their buttons, and compares what the
 * player owns before and after. Owning fills the inventory before the game begins and Owned counts
 * it later. Restarts and jumps in time between the steps show what is kept.
 */
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "journeys/player.h"

using namespace platform;
using namespace Journeys;
using namespace Ostrel;

namespace {

constexpr int seaStamp = 16813, aquarium = 16801, clover = 16816;

int Owned(int item) { return TheInventory().GetItemCount(item); }

template <int item, int count>
void Owning(const JsonObject& profile) {
  // Sets the whole inventory to this one item, so Owning<seaStamp, 4> lets him begin with four
  // stamps and nothing else.
  profile.Set("inventory", JsonObject{{std::to_string(item), count}});
}

}  // namespace

TEST_CASE_FIXTURE(Player, "lottery: a free draw a day, ten for diamonds, and a building for stamps") {
  Begins({.level = 6, .diamonds = 95, .city = Owning<seaStamp, 4>, .promotions = {{"lottery"}}});
  Sees("Every ticket wins.");
  TapsAtOnce("Every ticket wins.");
  Taps("Free draw");
  Taps(Named("AwardsPanel(Clone)/Take"));
  SeesNo(Named("AwardsPanel(Clone)"));
  CHECK(!CanSee("Free draw"));

  Taps("10 draws");
  Sees(Named("AwardsPanel(Clone)/Take"));
  Waits(3);
  Looks("ten prizes");
  PressesBack();
  SeesNo(Named("AwardsPanel(Clone)"));
  Waits(0.5f);
  // Counted right before the exchange, since the draws may have brought more stamps. With 7 here,
  // 3 must be left after the building is paid for.
  const int stamps = Owned(seaStamp);
  Taps(Named("Collection/A/Take"));
  Taps(Named("Foot/Ok"));
  WaitsUntil("the building has come", [] { return Owned(aquarium) == 1; });

  Restarts(TimeSpan::Days(1));
  CHECK(Owned(seaStamp) == stamps - 4);
  Taps(Named("StampsButton(Clone)"));
  Sees("Taken");
  Taps(Named("Rules"));
  Taps("OK");
  // The window goes during the lap; the prize stays.
  Taps("Free draw");
  Waits(0.5f);
  LetsPass(TimeSpan::Days(2));
  SeesNo("Stamp lottery");
}

TEST_CASE_FIXTURE(Player,
                  "scratch cards: a card opens by itself, outlasts a restart, and the pool runs empty") {
  Begins({.level = 6, .city = Owning<clover, 60>, .promotions = {{"scratchCards"}}});
  Sees("0/12");
  Taps(Named("Content/Hint"));
  Sees("where to find more");
  Taps(Named("Sale/Go"));
  Sees("A posy of 5 clovers");
  PressesBack();
  Taps(Named("CloverButton(Clone)"));
  Taps("New card");
  Sees("Collect");
  SeesNo(Named("Cover"));
  Looks("scratched");
  const std::string won = Reads(Named("Content/Progress"));
  // The first card is free, so all 60 clovers are still there although the progress has moved.
  CHECK((won != "0/12" && Owned(clover) == 60));

  Restarts();
  Taps(Named("CloverButton(Clone)"));
  CHECK(Reads(Named("Content/Progress")) == won);
  const auto cards = ThePromotions().GetActivePromotion<ScratchCardPromotion>();
  // Each further card costs 5 clovers, so 55 are left after the first, then 50, until the pool has
  // no more cards.
  for (int left = 55; !cards->Lottery.IsExhausted(); left -= 5) {
    Taps("New card");
    // The old card is scratched already, so that alone would pass too early. The purchase must be
    // over as well.
    WaitsUntil("the next card lies open", [&] { return !cards->Buying.Get() && cards->Card->IsScratched(); });
    CHECK(Owned(clover) == left);
  }
  Taps("Collect");
  SeesNo(Named("CloverButton(Clone)"));
  Waits(4);
}

TEST_CASE_FIXTURE(Player, "scratch cards: who lacks the clovers for a card is shown where they come from") {
  Begins({.level = 6, .promotions = {{"scratchCards"}}});
  Taps("New card");  // the first is free
  Sees("Collect");
  SeesNo(Named("Cover"));
  // The free card is used up and he owns no clovers, so this tap has to lead to the hint.
  Taps("New card");
  Sees(Named("Content/Show"));
  Waits(0.5f);
  SeesNo("Coins for diamonds");
  Looks("no clovers");
  Taps(Named("Content/Show"));
  Sees("where to find more");
}
