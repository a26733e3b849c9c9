#pragma once

#include <cstdint>
#include <string_view>

#include "core/constants/items.h"
#include "platform/object/enum.h"

namespace platform {
struct AdValue;
}

// Advertisements of the merge game. The names in brackets are those that events carry.
namespace Vestra::AnalyticsController {

ENUM(RewardAdsType, Lobby_Ads XML("Lobby Ads"), Missiongame_energy XML("Missiongame energy"), etc,
     Missiongame_TimeSkip XML("Missiongame Time Skip"), Event_HappyHour XML("Event Happy Hour"),
     CityMan_Ads XML("City Man Ads"), FlowerTask_Refresh XML("Flower Task Refresh"));
ENUM(AdsStepType, AD_Start XML("AD Start"), AD_Loading_fail XML("AD Loading fail"),
     AD_Not_Ready XML("AD Not Ready"), AD_to_game XML("AD to game"));
ENUM(AdsButtonType, Cancel, Jewel, AD_Watch XML("AD Watch"));

void LogEvent_REWARD_AD_WATCHING_STARTED(AdsStepType step, RewardAdsType type);
void LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType type);
void LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType type, std::string_view rewardItemId,
                                           int rewardCount);
void LogEvent_REWARD_AD_WATCHING_COMPLETED_TIME_SKIP(ItemType itemType);
void LogEvent_LOBBY_AD_ICON_EXPOSED();
void LogEvent_LOBBY_AD_BUTTON_EXPOSED(AdsButtonType type, int jewel);
// Of both games: the player asked for one, and saw it to its end.
void LogEvent_Ad_asked(std::string_view adsType);
void LogEvent_Ad_completed(std::string_view adsType);
void LogEvent_Load_ad_failed(std::string_view clsName, std::string_view errorMsg);
void LogEvent_Show_ad_failed(std::string_view errorMsg);

// What a film has brought. Small sums wait until they are worth telling.
void LogEvent_AdValue(const platform::AdValue& adValue, std::string_view mediationAdapterClass);
void LogEvent_tROAS(const platform::AdValue& adValue);

RewardAdsType GetRewardAdsTypeFromShopKey(std::string_view shopKey);

}  // namespace Vestra::AnalyticsController
