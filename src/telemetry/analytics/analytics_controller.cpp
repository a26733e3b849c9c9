/*
 * Sends events and lasting properties to the telemetry service, with a different gate for each
 * receiver. Analytics and Adjust need only a Services instance, while Firebase events, Facebook
 * and Kochava also need a phone. Super properties go through SetAll, which merges into what the
 * service already keeps, so the device, log-in and player groups can be set in turn without
 * erasing one another. Tracking an event renews the time and the player group first.
 */
#include "telemetry/analytics/analytics_controller.h"

#include <algorithm>

#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/shop_local.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/event.h"
#include "telemetry/crashlytics_helper.h"
#include "telemetry/promo/build_info.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

constexpr std::string_view LogPrefix = "[Kochava]";

Ref<Telemetry> Everywhere() {
  const Ref<Services> services = Services::Instance();
  return services ? Ref<Telemetry>(services->telemetry) : nullptr;
}

// Firebase and Kochava get texts: true becomes "True" and 2 becomes "2". A new set is filled, so
// the caller's values keep their types.
Parameters AsTexts(const Parameters& parameters) {
  Parameters texts;
  for (const auto& [key, value] : parameters) texts.Set(key, TextOf(value));
  return texts;
}

}  // namespace

// The name must match exactly. On "Windows", for example, this gives null and the senders built on
// it do nothing.
Ref<Telemetry> OnPhones() {
  const Ref<Services> services = Services::Instance();
  if (!services) return {};
  const std::string& name = services->device->platformName;
  return name == "Android" || name == "IPhonePlayer" ? Ref<Telemetry>(services->telemetry) : nullptr;
}

void LogAppEvent_Ea(std::string_view eventName, const Parameters& parameters) {
  Fence([&] {
    const auto service = Everywhere();
    if (!service) return;
    // Must come before Track, since these properties go with the event; afterwards it would carry
    // the time of the previous one.
    UpdateSuperPropertiesEventTime();
    service->Track(eventName, parameters);
  });
}

void LogAppEvent_Ea_Once(std::string_view eventName, const Parameters& parameters,
                         std::string_view firstCheckId) {
  Fence([&] {
    const auto service = Everywhere();
    if (!service) return;
    UpdateSuperPropertiesEventTime();
    service->TrackFirst(eventName, parameters, firstCheckId);
  });
}

void LogAppEvent_Ea_UserSet(const Parameters& userProps, bool once) {
  const auto service = Everywhere();
  if (!service) return;
  if (once) {
    service->SetUserOnce(userProps);
  } else {
    service->SetUser(userProps);
  }
}

void LogAppEvent_Ea_UserAdd(const Parameters& userProps) {
  if (const auto service = Everywhere()) service->AddToUser(userProps);
}

void LogAppEvent_Firebase(std::string_view eventName, const Parameters& parameters) {
  const auto service = OnPhones();
  if (service && CrashlyticsHelper::FirebaseEnabled) service->SendToFirebase(eventName, AsTexts(parameters));
}

// Takes its arguments by value because the coroutine outlives the call, and views of the caller's
// strings could dangle before Firebase is ready. The platform is checked only after the wait.
Task<> AsyncLogEvent_Firebase_Clone(std::string logEvent, Parameters parameters) {
  co_await Until([] { return CrashlyticsHelper::FirebaseEnabled; });
  LogAppEvent_Firebase(logEvent, parameters);
}

void SetCommonParameters_Firebase() {
  const Ref<Services> services = Services::Instance();
  if (!services) return;
  services->telemetry->SetFirebaseProperty("LANGUAGE", services->device->language);
  services->telemetry->SetFirebaseProperty("APP_VERSION_CODE", GlobalVars::Version());
  services->telemetry->SetFirebaseProperty("PLATFORM", services->device->platformName);
}

void LogAppEvent_FB(std::string_view logEvent, const Parameters& parameters,
                    std::optional<float> valueToSum) {
  if (const auto service = OnPhones()) service->SendToFacebook(logEvent, parameters, valueToSum);
}

void LogAppEvent_Kochava(std::string_view eventName, const Parameters& parameters) {
  const auto service = OnPhones();
  if (!service) return;
  for (const auto& [key, value] : parameters) {
    // An empty value is reported but not left out: days 2 with an empty name logs one error and
    // still sends both.
    if (value.index() == 0) Debug::LogErrorFormat("{} 添加参数失败。 事件: {}", LogPrefix, eventName);
  }
  service->SendToKochava(eventName, AsTexts(parameters));
}

void LogAdjustEvent(std::string_view logEvent) {
  const auto service = Everywhere();
  if (service && !logEvent.empty()) service->SendToAdjust(logEvent);
}

// --- Super properties

namespace {

void SetAll(std::initializer_list<Parameter> values) {
  const auto service = Everywhere();
  if (!service) return;
  // Starts from the kept set, because SetSuperProperties gets the whole of it; starting empty
  // would drop what the other callers stored.
  Parameters all = service->SuperProperties().value_or(Parameters());
  AddParameters(all, values);
  service->SetSuperProperties(std::move(all));
}

// Without daylight saving time, which is never the smaller offset.
int HoursOfTimeZone() {
  const int year = DateTime::Now().Year();
  const auto offset = [year](int month) {
    return DateTime(year, month, 1, 0, 0, 0, DateKind::Local).Offset().HoursPart();
  };
  // Summer falls in January or July depending on the hemisphere: offsets of 1 and 2 give 1, 11 and
  // 10 give 10, -5 and -4 give -5.
  return std::min(offset(1), offset(7));
}

}  // namespace

void SetupSuperProperties() {
  const Ref<Services> services = Services::Instance();
  if (!services) return;
  const Device& device = *services->device;
  SetAll({{"event_time", DateTime::UtcNow()},
          {"user_platform", device.platformName},
          {"country", device.region},
          {"timezone", HoursOfTimeZone()},
          {"APP_VERSION", GlobalVars::Version()},
          {"BUILD_NUMBER", Builder::BuildInfo::BuildNumber()},
          {"device_ram", device.memoryMegabytes / 1024},
          {"IS_DEBUG", false}});
}

void SetSuperPropertiesFromLogin() {
  const auto& city = Ostrel::ProfileController::Instance;
  if (city && city->PlayerId) SetAll({{"player_id", std::to_string(*city->PlayerId)}});
}

void UpdateSuperPropertiesEventTime() {
  const auto save = _canLogUserData ? UserData::Instance : nullptr;
  // Before the log-in or without a save only the time changes; player values set earlier stay, as
  // SetAll removes no names.
  if (!save) return SetAll({{"event_time", DateTime::UtcNow()}});
  SetAll({{"event_time", DateTime::UtcNow()},
          {"current_level", save->Level.Get()},
          {"current_coin", save->GetGold()},
          {"current_jewel", save->GetJewel()},
          {"current_energy", save->GetEnergy()},
          {"is_pay", save->Shop->IsPayUser()},
          {"reg_appversion", save->RegAppVersion}});
}

// --- The player

int GetConnectedDays() { return GetConnectedDays(AppUtils::GetGameTime()); }
int GetConnectedDays(DateTime fromDays) {
  const auto save = UserData::Instance;
  // Both sides lose their time of day, so midnights are counted, not spans of 24 hours: first
  // access at 23:50 and a call at 00:10 give 1.
  return save ? (fromDays.Date() - save->FirstAccessDate.Date()).DaysPart() : 0;
}

// Joins a mark in the preferences with one in the save. Without a save, a true answer holds for
// the whole run; with one, the call that finds its flag unset also sets it, so the next call gives
// false.
bool IsFirstPlay_V2() {
  constexpr std::string_view key = "IsFirstPlay";  // 0 after the first start, then 1
  static bool isFirstPlay = false;
  if (!isFirstPlay) {
    const bool isKept = Preferences().Has(key);
    isFirstPlay = !isKept || Preferences().GetInt(key) == 0;
    // A missing key is written as 0 and a kept 0 as 1, after which the preferences no longer
    // answer yes.
    if (isFirstPlay) Preferences().Set(key, isKept ? 1 : 0);
  }
  const auto save = UserData::Instance;
  if (!save) return isFirstPlay;
  if (std::exchange(save->IsFirstPlay, 1) == 1) isFirstPlay = false;
  // Saved at once, so that the flag just set to 1 is not lost if the program ends early.
  if (const auto& saver = UserProfileSaveController::Instance; isFirstPlay && saver) saver->Save(true);
  return isFirstPlay;
}

}  // namespace Vestra::AnalyticsController
