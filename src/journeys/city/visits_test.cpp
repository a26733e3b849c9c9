/*
 * Journeys into a friend's city and back, which check what must be absent there and present again
 * at home. Visitor goes with Visits and returns with GoesHome, and each waits for a button of its
 * destination before the journey looks around.
 */
#include <algorithm>

#include "journeys/kit/screen.h"
#include "journeys/player.h"

using namespace Journeys;

namespace {

struct Visitor : Player {
  bool HasMergeButtons() const {
    return std::ranges::any_of(ReachableButtons(),
                               [](const auto& path) { return path.starts_with("LobbyHud/"); });
  }
  void OpensFriends() {
    TapsAtOnce(Named("LeftPanel/Friend"));  // before anything else opens
    Taps(Named("Tabs/FriendsTab"));
  }
  void Visits() {
    OpensFriends();
    Taps("Visit");
    Sees(Named("LeftBottomPanel/HomeButton"), 30);
    Waits(5);
  }
  void GoesHome() {
    Taps(Named("LeftBottomPanel/HomeButton"));
    Sees(Named("TopLeftPanel/ShopButton"), 30);
    Waits(3);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Visitor,
                  "visits: the garden's buttons are there again at home, whatever opened at a friend's") {
  Begins({.level = 12, .ordersUpTo = 1300});
  Waits(2);
  CHECK(HasMergeButtons());
  Visits();
  Taps(Named("LeftBottomPanel/MapButton"));
  Waits(1);
  // Back closes what the map button opened, so the check below is about the friend's city itself.
  PressesBack();
  Waits(1);
  CHECK_FALSE(HasMergeButtons());
  GoesHome();
  CHECK(HasMergeButtons());
}

TEST_CASE_FIXTURE(Visitor, "visits: his own events wait until he is home") {
  Begins({.level = 20, .ordersUpTo = 1790, .joinsLobbyEvents = true});
  Visits();
  CHECK_FALSE(CanSee("Alice"));
  GoesHome();
  Sees("Alice");
}
