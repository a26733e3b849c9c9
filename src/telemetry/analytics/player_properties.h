#pragma once

#include <string_view>

namespace Ostrel {
struct PlayerInfoData;
}

// What the event analytics know of the player himself.
namespace Vestra::AnalyticsController {

void Init_EventAnalytics();  // once a run: from now on the end of each visit is told

// Of the city.
void UpdatePlayerInfo_EventAnalytics(const Ostrel::PlayerInfoData& data);  // a session has begun
void PlayerBand_EventAnalytics();                                          // the player is banned
void PayInfo_EventAnalytics(bool isFirstPay, float priceUSD, std::string_view productId);
void UpdatePlayerQuest_EventAnalytics(int questId);
void OnQuitUpdatePlayerInfo_EventAnalytics();

}  // namespace Vestra::AnalyticsController
