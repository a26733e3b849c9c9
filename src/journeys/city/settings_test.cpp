#include <doctest/doctest.h>

#include <algorithm>

#include "journeys/player.h"
#include "platform/device/service_script.h"

namespace Journeys {
namespace {

TEST_CASE_FIXTURE(Player, "settings: the buttons at the foot lead to the support and the players") {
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

}  // namespace
}  // namespace Journeys
