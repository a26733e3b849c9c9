#pragma once

#include <initializer_list>

#include "savedata/document/user_data.h"
#include "telemetry/analytics/analytics_controller.h"

namespace platform {
class Telemetry;
}

// The words in which the families write their events:
//
//   Tell("OBJ_SELLED", {Counted("OBJ_SELLED"), {"OBJ_NAME", name}, EverPaid, UserLevel, ConnectedDays});
namespace Vestra::AnalyticsController {

// --- Values: all that the services take, the names of enumerations, and texts of any kind

inline const platform::EventValue& ValueOf(const platform::EventValue& value) { return value; }
inline platform::EventValue ValueOf(std::string_view text) { return std::string(text); }
inline platform::EventValue ValueOf(const std::string& text) { return text; }
inline platform::EventValue ValueOf(const char* text) { return std::string(text); }
template <platform::NamedEnum E>
platform::EventValue ValueOf(E value) {
  return platform::ToText(value);
}
template <class T>
  requires std::is_arithmetic_v<T>
platform::EventValue ValueOf(T number) {
  return number;
}
template <class T>
platform::EventValue ValueOf(const std::optional<T>& value) {
  return value ? ValueOf(*value) : platform::EventValue();
}

// What many events say in the same way.
struct CommonParameter {
  std::string_view key;
  platform::EventValue (*value)();
};

struct Parameter {
  template <class T>
  Parameter(std::string_view key, const T& value) : key(key), value(ValueOf(value)) {}
  Parameter(const CommonParameter& common) : key(common.key), value(common.value()) {}

  std::string_view key;
  platform::EventValue value;
};

platform::EventValue UserLevelValue();
platform::EventValue EverPaidValue();
platform::EventValue ConnectedDaysValue();
platform::EventValue CompletedQuestsValue();
platform::EventValue UserIdValue();
platform::EventValue DeviceIdValue();
platform::EventValue DevicePlatformValue();
platform::EventValue EventTimeValue();
platform::EventValue EventPastValue();
platform::EventValue BoardValue();

inline constexpr CommonParameter UserLevel{"USER_LEVEL", &UserLevelValue};
inline constexpr CommonParameter EverPaid{"DID_PLAYER_EVER_PAY", &EverPaidValue};
inline constexpr CommonParameter ConnectedDays{"CONNECTED_DAYS", &ConnectedDaysValue};
inline constexpr CommonParameter TaskSequence{"TASK_SEQUENCE", &CompletedQuestsValue};
inline constexpr CommonParameter Uid{"UID", &UserIdValue};
inline constexpr CommonParameter CaUid{"CA_UID", &UserIdValue};
inline constexpr CommonParameter ca_uid{"ca_uid", &UserIdValue};
inline constexpr CommonParameter DeviceId{"DEVICE_ID", &DeviceIdValue};
inline constexpr CommonParameter device_id{"device_id", &DeviceIdValue};
inline constexpr CommonParameter DevicePlatform{"DEVICE_PLATFORM", &DevicePlatformValue};

// Of the story event that runs: hours since it began, which both names mean, and how often one was completed.
inline constexpr CommonParameter EventTime{"EVENT_TIME", &EventTimeValue};
inline constexpr CommonParameter EventDay{"EVENT_DAY", &EventTimeValue};
inline constexpr CommonParameter EventPast{"EVENT_PAST", &EventPastValue};
inline constexpr CommonParameter Board{"TYPE", &BoardValue};

inline std::string_view YesOrNo(bool yes) { return yes ? "YES" : "NO"; }

// What the next change of a nickname is called after so many.
inline std::string_view NicknameReset(int changeCount) {
  return changeCount == 0 ? "First Set" : changeCount == 1 ? "Free Reset" : "Jewel Reset";
}

// The label that an enumeration gives for one of its values; the other text for numbers that it does not
// know.
template <platform::NamedEnum E>
std::string_view LabelOf(E value, std::string_view otherwise) {
  const auto* entry = platform::NamesOf<E>().Find(static_cast<std::int64_t>(value));
  return entry ? entry->InXml() : otherwise;
}

// Some services exist on phones only.
platform::Ref<platform::Telemetry> OnPhones();

// --- Events. Each begins the parameters afresh, with the device and the program.

using ParameterList = std::initializer_list<Parameter>;

void ClearParameters(Parameters& parameters);
void AddParameters(Parameters& parameters, ParameterList list);

void Tell(std::string_view event, ParameterList list = {});   // for the hook alone
void Track(std::string_view event, ParameterList list = {});  // for the event analytics

// Events about what stands in the save. Without one they are left out, and no fault in it reaches the caller.
template <class F>
void WithSave(F tell) {
  if (const auto save = UserData::Instance) platform::Fence([&] { tell(*save); });
}
// The event's own counter in the save, with this time.
Parameter Counted(const UserData& save, const std::string& event);

}  // namespace Vestra::AnalyticsController
