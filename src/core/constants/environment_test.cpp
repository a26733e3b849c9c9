/*
 * Changes the test's device and checks that version number, network address and store page follow
 * at once, without a cached answer.
 */
#include "core/constants/environment.h"

#include "core/constants/testing.h"
#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "platform/net/reachability.h"

using namespace Vestra;
using namespace platform;

TEST_CASE_FIXTURE(World, "version, address and store page follow the device") {
  const auto services = New<Services>();
  services->device->appVersion = "2.10.5";
  CHECK(GlobalVars::VersionNumber() == 2105);
  CHECK(!Defines::GetMacAddress().empty());
  SetNetworkReachable(false);
  CHECK(Defines::GetMacAddress().empty());
  SetNetworkReachable(true);

  const PublishedGame published;
  services->device->packageId = "town.test";
  GameStoreUtils::MoveToStore();
  const auto journal = services->script->TakeJournal();
  // Stops the case here on an empty journal, which journal[0] below must not meet.
  REQUIRE(journal.size() == 1);
  CHECK(journal[0].ends_with("id=town.test"));
}
