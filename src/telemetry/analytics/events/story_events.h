#pragma once

#include <string_view>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace Vestra {
class GDEQuestData;
}

// Events that last for a time: stories with boards of their own, seasons of the lobby with their points and
// flowers.
namespace Vestra::AnalyticsController {

int GetEventTime();  // whole hours since the running story event began; 0 without one
inline int GetEventDays() { return GetEventTime(); }
int GetEventStartDays(platform::DateTime start);

// --- Story events

void LogEvent_EVENT_TASK(MergeBoardIdent boardIdent, int questID);
void LogEvent_EVENT_EXP(ItemType itemType);
void LogEvent_EVENT_CURRENCY(std::string_view eventKey, int totalCount);
void LogEvent_STORY_EVENT_QUEST_CLEAR(std::string_view eventKey, int questID);

// The restaurant of the lemon tree.
void LogEvent_RESTAURANT_STARTS(const platform::Ref<GDEQuestData>& data);
void LogEvent_RESTAURANT_END(int level, int id);  // once for each time that it opened

ENUM(CityEventButton, CLOSE, ADS, Oneday XML("1day"), Threeday XML("3day"));
ENUM(CityEventOncePopup, None, GREEN, RED);
void LogEvent_CITYEVENT_PLAYTIME(std::string_view eventKey, std::string_view quest);
void LogEvent_CITYEVENT_ENDLOG(std::string_view eventKey);
void LogEvent_CITYEVENT_ENDPOPUP(std::string_view eventKey, CityEventButton button);
void LogEvent_CITYEVEMT_ONCEPOPUP(std::string_view eventKey, CityEventOncePopup choice);

// --- Points of the lobby's events

ENUM(EventPointEarnedCategory, Main_Task XML("Main Task"), Lemon_Task XML("Lemon Task"),
     Flower_Task XML("Flower Task"), FlowerBoard_Task XML("ETC"), FlowerPlanting XML("ETC"),
     Get_Gift XML("Get Gift"), MissionGame, Shop XML("ETC"), CityMan_Task XML("ETC"), Merge_Item XML("ETC"),
     Fortress_Task XML("ETC"), ETC = 99);
ENUM(EventPointSpentCategory, Decorate_Lobby XML("Decorate Lobby"), Buy_Item XML("Buy Item"), ETC);
void LogEvent_EVENT_POINT_EARNED(std::string_view eventKey, int value, int questID,
                                 EventPointEarnedCategory category);
void LogEvent_EVENT_POINT_EARNED(std::string_view eventKey, int value, std::string_view productID,
                                 EventPointEarnedCategory category);
void LogEvent_EVENT_POINT_SPENT(std::string_view eventKey, int value, std::string_view shopItem,
                                EventPointSpentCategory category);

// --- Flowers

void LogEvent_EVENT_FLOWER_BOOSTER(std::string_view eventKey);
void LogEvent_EVENT_FLOWER_BOARD_CLEAR(std::string_view item, int count, std::string_view eventKey,
                                       std::string_view periodicalKey);
void LogEvent_EVENT_FLOWER_PLANT(std::string_view areaName, int areaIndex, std::string_view item, int count,
                                 std::string_view eventKey, std::string_view periodicalKey);
void LogEvent_EVENT_FLOWER_GET_GIFT(std::string_view item, int count, std::string_view eventKey);

}  // namespace Vestra::AnalyticsController
