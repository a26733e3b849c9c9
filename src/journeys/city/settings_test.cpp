#include <doctest/doctest.h>

#include <algorithm>

#include "core/constants/testing.h"
#include "journeys/player.h"
#include "platform/device/service_script.h"

namespace Journeys {
namespace {

TEST_CASE_FIXTURE(Player, "settings: the buttons at the foot lead to the support and the players") {
  const Vestra::PublishedGame published;
  Begins({.ordersUpTo = 1060});
  Taps(Named("Left/Settings"));
  for (const auto& [button, address] : {std::pair("Write to us", "mailto:"), {"Community", "/community"}}) {
    services->script->TakeJournal();
    Taps(button);
    CHECK_MESSAGE(std::ranges::any_of(services->script->TakeJournal(),
                                      [&](const std::string& call) {
                                        return call.starts_with("device.open") && call.contains(address);
                                      }),
                  button);
  }
}

TEST_CASE_FIXTURE(Player, "settings: nothing leads to a page or an account that the game doesn't have") {
  Begins({.ordersUpTo = 1060});
  Taps(Named("Left/Settings"));
  Sees("Reminders");
  for (const char* gone : {"Write to us", "Community", "Facebook: sign in"}) CHECK_FALSE(CanSee(gone));
  Looks("garden");
  Taps("Town");
  Taps(Named("SettingsTab"));
  for (const char* gone : {"Help", "Community", "Facebook", "Sign in"}) CHECK_FALSE(CanSee(gone));
  Looks("town");
}

TEST_CASE_FIXTURE(Player, "settings: without a letter nothing hangs below the news") {
  Begins({.ordersUpTo = 1060});
  Taps(Named("AwardMail"));
  Sees("Nothing new today.");
  CHECK_FALSE(CanSee(Named("List/Foot")));
  Looks("news");
}

}  // namespace
}  // namespace Journeys
