/*
 * Supplies the values that many events share and puts the events together. Tell and Track both
 * refill the one shared parameters set, first with device, version and debug mark, then with the
 * caller's list; they differ only in handing it to LogEvent or LogAppEvent_Ea. The set keeps its
 * content until the next event.
 */
#include "telemetry/analytics/event.h"

#include "core/constants/environment.h"
#include "savedata/document/identifiers.h"
#include "scene/game_time.h"

namespace Vestra::AnalyticsController {

using namespace platform;

EventValue UserLevelValue() {
  const auto player = FindPlayer();
  // Without a player the level is an empty value, whereas EverPaidValue then answers NO.
  return player ? player->level : EventValue();
}
EventValue EverPaidValue() {
  const auto player = FindPlayer();
  return ValueOf(YesOrNo(player && player->hasPaid));
}
EventValue ConnectedDaysValue() { return GetConnectedDays(); }
EventValue UserIdValue() { return UidController::Instance->Id; }
EventValue DeviceIdValue() { return Defines::GetUniqueIdentifier(); }
EventValue DevicePlatformValue() { return ValueOf(Defines::platform); }

int GetConnectedDays() { return GetConnectedDays(AppUtils::GetGameTime()); }
int GetConnectedDays(DateTime fromDays) {
  const auto player = FindPlayer();
  return player ? (fromDays.Date() - player->firstAccess.Date()).DaysPart() : 0;
}

void ClearParameters(Parameters& parameters) {
  parameters.Clear();
  AddParameters(parameters, {device_id, {"APP_VERSION", GlobalVars::Version()}, {"IS_DEBUG", false}});
}

void AddParameters(Parameters& parameters, ParameterList list) {
  // Set replaces an equal name, so of COUNT 1 followed by COUNT 2 only the 2 stays.
  for (const Parameter& one : list) parameters.Set(one.key, one.value);
}

void Tell(std::string_view event, ParameterList list) {
  ClearParameters(parameters);
  AddParameters(parameters, list);
  LogEvent(event, parameters);
}

void Track(std::string_view event, ParameterList list) {
  ClearParameters(parameters);
  AddParameters(parameters, list);
  LogAppEvent_Ea(event, parameters);
}

}  // namespace Vestra::AnalyticsController
