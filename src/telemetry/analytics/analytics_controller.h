#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/device/event_values.h"
#include "platform/loop/task.h"
#include "platform/object/enum.h"

// What the merge game tells about itself. Each thing that can happen has an operation of its own, in the
// header of its family: LogEvent_OBJ_SELLED and its like return at once and never fail their callers. Here
// stand the ways by which they leave.
namespace Vestra::AnalyticsController {

using platform::DateTime;
using Parameters = platform::EventValues;

// --- The services

// Takes the events that no service wants. The values of the last event stay in parameters.
inline void LogEvent(std::string_view, const Parameters&) {}
inline Parameters parameters;

// The event analytics.
void LogAppEvent_Ea(std::string_view eventName, const Parameters& parameters);
// The service counts it once for each check id.
void LogAppEvent_Ea_Once(std::string_view eventName, const Parameters& parameters,
                         std::string_view firstCheckId);
void LogAppEvent_Ea_UserSet(const Parameters& userProps, bool once = false);
void LogAppEvent_Ea_UserAdd(const Parameters& userProps);

// Lost while Firebase is not ready.
void LogAppEvent_Firebase(std::string_view eventName, const Parameters& parameters = {});
platform::Task<> AsyncLogEvent_Firebase_Clone(std::string logEvent, Parameters parameters);  // waits for it
void SetCommonParameters_Firebase();

void LogAppEvent_FB(std::string_view logEvent, const Parameters& parameters,
                    std::optional<float> valueToSum = {});
void LogAppEvent_Kochava(std::string_view eventName, const Parameters& parameters = {});
void LogAdjustEvent(std::string_view logEvent);  // by its token; an empty one is none

// Meant for a database, which this game does not have.
ENUM(AppEventType, app, user_level, quest_clear, energy_0, buy_energy, buy_inventory, buy_safe,
     buy_energy_box, buy_flash_sale, buy_jewel, buy_coin, board_full, board_almost_full, sell_object,
     sell_object_source, merge_impossible, merge_max_xp, merge_max_jewel, merge_max_gold, merge_level_4,
     merge_level_5, merge_level_6, merge_level_7, merge_level_8, merge_level_9_more, Shop_open, BGM_off,
     effect_off);
inline void LogDBEvent(AppEventType) {}
template <class Value>
void LogDBEvent(AppEventType, const Value&) {}

// --- What goes with every tracked event

void SetupSuperProperties();            // the device and the program
void UpdateSuperPropertiesEventTime();  // the time, and what the player has
void SetSuperPropertiesFromLogin();     // who he is
inline bool _canLogUserData = false;    // since the log-in to the service

// --- The player

// Whole days since the save was first used; 0 on that day.
int GetConnectedDays();
int GetConnectedDays(DateTime fromDays);
// True once for each save, or for each device that has none.
bool IsFirstPlay_V2();

}  // namespace Vestra::AnalyticsController
