/*
 * Checks what reaches each service by reading the journal of the script platform. Calls leave
 * lines there and Lines takes them out, so a check sees only what came since the last one.
 * FirebaseEnabled is global: the fixture clears it at the start, and the tests in which it becomes
 * true clear it again at their end.
 */
#include "telemetry/analytics/analytics_controller.h"

#include "platform/device/services.h"
#include "platform/loop/world.h"
#include "savedata/document/identifiers.h"
#include "telemetry/analytics/events/event.h"
#include "telemetry/crashlytics_helper.h"

using namespace platform;
using namespace Vestra;
namespace Controller = Vestra::AnalyticsController;

namespace {

struct Events : World {
  Events() { CrashlyticsHelper::FirebaseEnabled = false; }
  std::vector<std::string> Lines() { return services->script->TakeJournal(); }
  Ptr<Services> services = New<Services>();
};

}  // namespace

TEST_CASE_FIXTURE(Events,
                  "an event begins with the device and the program, and keeps the last of equal names") {
  Controller::Tell("OBJ_SELLED", {{"OBJ_NAME", "Gold_01"}, {"COUNT", 1}, {"COUNT", 2}, Controller::EverPaid});
  // Tell leaves the journal empty; its result is read from the shared parameters instead.
  CHECK(Lines().empty());
  std::string names;
  for (const auto& [name, value] : Controller::parameters) names += name + "=" + TextOf(value) + ";";
  CHECK(names.starts_with("device_id="));
  CHECK(names.ends_with("IS_DEBUG=False;OBJ_NAME=Gold_01;COUNT=2;DID_PLAYER_EVER_PAY=NO;"));
  Controller::Track("login");
  const auto lines = Lines();
  REQUIRE(lines.size() == 2);
  CHECK(lines[0].starts_with("analytics.superProperties event_time="));
  CHECK(lines[1].starts_with("analytics.track login device_id="));
}

TEST_CASE_FIXTURE(Events, "every service has its own rules") {
  Controller::LogAdjustEvent("");
  Controller::LogAppEvent_Firebase("early");
  Controller::AsyncLogEvent_Firebase_Clone("patient", {{"is", true}}).OwnedBy(services);
  Controller::LogAppEvent_Kochava("login", {{"days", 2}, {"name", {}}});
  // The one error is for the empty name; the event goes out all the same.
  CHECK(TakeErrors().size() == 1);
  CHECK(Lines() == std::vector<std::string>{"kochava.event login days=2, name="});
  CrashlyticsHelper::FirebaseEnabled = true;
  // The waiting coroutine needs a frame to notice the flag. The early event did not wait, so it
  // does not come back.
  Frame();
  CHECK(Lines() == std::vector<std::string>{"firebase.event patient is=True"});
  services->device->platformName = "Windows";
  Controller::LogAppEvent_Firebase("late");
  CHECK(Lines().empty());
  CrashlyticsHelper::FirebaseEnabled = false;
}

TEST_CASE_FIXTURE(Events, "crash reports tell the marks of before they were ready") {
  auto& helper = SceneObject::Make().Add<CrashlyticsHelper>();
  helper.AddMarker("no-obb");
  helper.AddMarker("no-obb");
  helper.SetUserId("7");
  CHECK(Lines().empty());
  Frame();
  Frame();
  REQUIRE(CrashlyticsHelper::FirebaseEnabled);
  CHECK(Lines().back().starts_with("firebase.property PLATFORM="));
  helper.AddMarker("testgroup-Timers");
  helper.RemoveMarker("unknown");
  // The marker added twice shows up once, and removing an unknown one writes no line.
  CHECK(Lines() == std::vector<std::string>{"crash.key Markers=no-obb, testgroup-Timers"});
  CrashlyticsHelper::FirebaseEnabled = false;
}
