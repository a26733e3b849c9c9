/*
 * Supplies the common values and the few steps by which events are filled and sent. An event
 * clears the shared parameters, adds its own list and is then logged from that same map, which
 * keeps its contents until the next event begins.
 */
#include "telemetry/analytics/events/event.h"

#include "core/constants/environment.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/identifiers.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "telemetry/analytics/events/board_events.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// Without a save the value is empty, but the key is still sent.
EventValue UserLevelValue() {
  const auto save = UserData::Instance;
  return save ? save->Level.Get() : EventValue();
}
EventValue EverPaidValue() {
  const auto save = UserData::Instance;
  return ValueOf(YesOrNo(save && save->Shop->IsPayUser()));
}
EventValue ConnectedDaysValue() { return GetConnectedDays(); }
EventValue CompletedQuestsValue() {
  const auto save = UserData::Instance;
  return save ? static_cast<int>(save->Quest->Completed.Size()) : EventValue();
}
EventValue EventTimeValue() { return GetEventTime(); }
EventValue EventPastValue() {
  const auto save = UserData::Instance;
  return save ? save->EventDataLocal->GetPastCompleteCount() : EventValue();
}
EventValue BoardValue() { return ValueOf(CurrentBoard); }
EventValue UserIdValue() { return UidController::Instance->Id; }
EventValue DeviceIdValue() { return Defines::GetUniqueIdentifier(); }
EventValue DevicePlatformValue() { return ValueOf(Defines::platform); }

// Reading also counts: GetCount raises the counter, so calling this twice for one event would
// count it twice.
Parameter Counted(const UserData& save, const std::string& event) {
  return {"valueToSum", save.AppEventData->GetCount(event)};
}

// Comes before an event's own parameters; called after them, it would wipe them out.
void ClearParameters(Parameters& parameters) {
  parameters.Clear();
  AddParameters(parameters, {device_id, {"APP_VERSION", GlobalVars::Version()}, {"IS_DEBUG", false}});
}

void AddParameters(Parameters& parameters, ParameterList list) {
  // Later entries replace earlier ones of the same key.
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
