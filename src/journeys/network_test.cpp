/*
 * Cuts the network while he merges and taps on the board, then brings it back and checks that
 * nothing done meanwhile is lost. The first test kills the game afterwards, the second stays
 * offline until the game itself complains and loads again.
 */
#include "journeys/kit/board.h"
#include "platform/net/reachability.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Vestra;
using namespace Journeys;

namespace {

struct Commuter : Player {
  // Runs even if a test stops early, so the next one doesn't start without a network.
  ~Commuter() { SetNetworkReachable(true); }
};

}  // namespace

TEST_CASE_FIXTURE(Commuter,
                  "network: what is done in a tunnel is there behind it, and after the next start") {
  using enum ItemType;
  Begins({.level = 3, .ordersUpTo = 1060, .coins = 500, .energy = 50, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_04, huayuan_gongju_01, huayuan_gongju_01});
          }});
  IsUsedToError("there is no network");
  GoesToBoard(*this);
  SetNetworkReachable(false);
  Drags(At({1, 0}), At({2, 0}));
  for (int taps = 0; taps < 3; ++taps) Taps(At({0, 0}));
  Waits(10);
  Looks("tunnel");
  Taps(At({0, 0}));
  // Four taps on the toolbox have cost three energy, 50 to 47: the first one just selects it.
  CHECK(TheSave().GetEnergy() == 47);
  SetNetworkReachable(true);
  Waits(3);
  Looks("behind");
  Taps(At({0, 0}));
  Waits(2);
  IsKilled();
  CHECK(TheSave().GetEnergy() == 46);
  GoesToBoard(*this);
  CHECK(TypeAt({2, 0}) == huayuan_gongju_02);
}

TEST_CASE_FIXTURE(Commuter, "network: who is without it for long is told so, and goes on where he was") {
  using enum ItemType;
  Begins({.level = 3, .ordersUpTo = 1060, .coins = 77, .energy = 50, .save = [](UserData& save) {
            LayOut(save, {huayuan_gongjuxiang_04, huayuan_gongju_01, huayuan_gongju_01});
          }});
  IsUsedToError("there is no network");
  ExpectsError("Network> ProcessError");
  GoesToBoard(*this);
  SetNetworkReachable(false);
  Drags(At({1, 0}), At({2, 0}));
  Waits(0.5f);
  Taps(At({0, 0}));
  Taps(At({0, 0}));
  Waits(1);
  Taps(At({1, 0}));
  Taps("Sell");
  // Noted while still offline, to be compared after the reload.
  const int coins = TheSave().GetGold(), energy = TheSave().GetEnergy();
  CHECK(coins > 77);
  Sees("No connection", 90);  // the game asks for the server once in a while
  Waits(1);
  SetNetworkReachable(true);
  Taps("Load again");
  Sees(Named("ButtonBoardMain"), 60);
  GoesToBoard(*this);
  CHECK(TypeAt({2, 0}) == huayuan_gongju_02);
  CHECK(TheSave().GetGold() == coins);
  // Energy may have grown by one during the long wait, but what was spent must not come back.
  CHECK(TheSave().GetEnergy() <= energy + 1);
}
