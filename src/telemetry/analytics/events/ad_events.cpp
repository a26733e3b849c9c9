/*
 * Reports the course of advertisements and the money they bring. Events with names in capitals and
 * the revenue go through Tell, which puts the device and program values in front; requests,
 * completions and failures named by a plain ad type or message go straight to LogAppEvent_Ea with
 * their own values alone. LogEvent_tROAS is the one that keeps state, two running sums in the
 * preferences, so its calls build on each other.
 */
#include "telemetry/analytics/events/ad_events.h"

#include "platform/device/ad_paid.h"
#include "platform/files/key_value_file.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

void LogEvent_REWARD_AD_WATCHING_STARTED(AdsStepType step, RewardAdsType type) {
  Tell("REWARD_AD_WATCHING_STARTED", {{"STEP", LabelOf(step, "etc")},
                                      {"ACCESSED_BY", LabelOf(type, "etc")},
                                      DevicePlatform,
                                      UserLevel,
                                      ConnectedDays});
}

void LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType type) {
  // Tell has already put device_id in; naming it again replaces that entry and does not double it.
  Tell("REWARD_AD_WATCHING_COMPLETED", {{"ACCESSED_BY", LabelOf(type, "etc")},
                                        DevicePlatform,
                                        UserLevel,
                                        ConnectedDays,
                                        device_id,
                                        ca_uid,
                                        EverPaid});
}

// Shares its event name with the overload above; REWARD_TYPE and HOW_MANY_REWARDS are what sets it
// apart.
void LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType type, std::string_view rewardItemId,
                                           int rewardCount) {
  Tell("REWARD_AD_WATCHING_COMPLETED", {{"ACCESSED_BY", LabelOf(type, "etc")},
                                        {"REWARD_TYPE", rewardItemId},
                                        {"HOW_MANY_REWARDS", rewardCount},
                                        DevicePlatform,
                                        UserLevel,
                                        ConnectedDays,
                                        device_id,
                                        ca_uid,
                                        EverPaid});
}

// Another form of the same completed event, with the type fixed to the time skip and the item
// given as OBJ_NAME.
void LogEvent_REWARD_AD_WATCHING_COMPLETED_TIME_SKIP(ItemType itemType) {
  Tell("REWARD_AD_WATCHING_COMPLETED", {{"ACCESSED_BY", LabelOf(RewardAdsType::Missiongame_TimeSkip, "etc")},
                                        DevicePlatform,
                                        UserLevel,
                                        ConnectedDays,
                                        device_id,
                                        ca_uid,
                                        {"OBJ_NAME", itemType},
                                        EverPaid});
}

void LogEvent_LOBBY_AD_ICON_EXPOSED() {
  WithSave([](const UserData& save) {
    Tell("LOBBY_AD_ICON_EXPOSED", {{"HOW_MANY_ICONS_EXPOSED", save.AppEventData->LobbyRewardAds_ExposeCount},
                                   {"HOW_MANY_ICONS_CLICKED", save.AppEventData->LobbyRewardAds_ClickCount},
                                   DevicePlatform,
                                   ConnectedDays});
  });
}

void LogEvent_LOBBY_AD_BUTTON_EXPOSED(AdsButtonType type, int jewel) {
  // The event name has no LOBBY in it, and the category is fixed to the energy popup of the
  // Missiongame.
  Tell("AD_BUTTON_EXPOSED", {{"CATEGORY", "Missiongame energy popup"},
                             {"BUTTON_CLICKED", LabelOf(type, "etc")},
                             {"HOW_MANY_JEWELS", jewel},
                             EverPaid});
}

void LogEvent_Ad_asked(std::string_view adsType) {
  LogAppEvent_Ea("advertisement", {{"adsType", std::string(adsType)}});
}

void LogEvent_Ad_completed(std::string_view adsType) {
  constexpr std::string_view adCompletedToken = "vrzdue";
  // Adjust takes a token and no values, so the completion goes out twice: by token there, and as
  // complete_ad with the ad type to the analytics.
  LogAdjustEvent(adCompletedToken);
  LogAppEvent_Ea("complete_ad", {{"adsType", std::string(adsType)}});
}

void LogEvent_Load_ad_failed(std::string_view clsName, std::string_view errorMsg) {
  LogAppEvent_Ea("ad_failed_to_load",
                 {{"className", std::string(clsName)}, {"errMsg", std::string(errorMsg)}});
}

void LogEvent_Show_ad_failed(std::string_view errorMsg) {
  LogAppEvent_Ea("ad_failed_to_show", {{"errMsg", std::string(errorMsg)}});
}

// --- What the films bring, in dollars

static double Dollars(const platform::AdValue& adValue) { return static_cast<double>(adValue.micros) / 1e6; }

void LogEvent_AdValue(const platform::AdValue& adValue, std::string_view mediationAdapterClass) {
  // Amounts arrive in millionths: 12500 micros are told as 0.0125.
  Tell("Ad_Impression_Revenue", {{"value", Dollars(adValue)},
                                 {"currency", "USD"},
                                 {"precisionType", adValue.precision},
                                 {"adNetwork", mediationAdapterClass}});
}

// Holds the event back until enough has come together. With 0.004 three times, the kept sum goes
// to 0.004, then 0.008, and at 0.012 it passes leastTold, so the third call sends the event and
// the sum starts again from 0.
void LogEvent_tROAS(const platform::AdValue& adValue) {
  constexpr double leastTold = 0.01;
  constexpr const char *untold = "VodereTroasCache", *all = "AdCashEarnings";
  const double amount = Dollars(adValue);
  auto sum = static_cast<float>(amount + platform::Preferences().GetFloat(untold));
  if (sum >= leastTold) {
    Tell("Total_Ads_Revenue_001", {{"value", amount}, {"currency", "USD"}});
    sum = 0;
  }
  // Written on both paths: the grown sum while it waits, 0 after the event. Without this write the
  // old amounts would count again.
  platform::Preferences().Set(untold, sum);
  // This second sum is not reset here; it grows by each amount, whether an event was sent or not.
  platform::Preferences().Set(all, static_cast<float>(amount + platform::Preferences().GetFloat(all)));
}

RewardAdsType GetRewardAdsTypeFromShopKey(std::string_view shopKey) {
  // Keys are compared whole, capitals included; any other key, even an empty one, gives etc.
  if (shopKey == "AdsEnergy_0") return RewardAdsType::Missiongame_energy;
  return shopKey == "EventProlong_Ads" ? RewardAdsType::CityMan_Ads : RewardAdsType::etc;
}

}  // namespace Vestra::AnalyticsController
