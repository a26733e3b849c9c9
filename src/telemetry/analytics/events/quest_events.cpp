/*
 * Reports the progress of quests, the guide and the passes. Quests of the merge game go out
 * through several functions, each with its own fields and its own choice of quests; those of the
 * city send only an id. The pass events share small helpers that each build one parameter from the
 * event key. These rely on PeriodicalOf, which yields the controller only for a periodical event's
 * key, so other passes get neutral values or, in the smallpass events, no report at all.
 */
#include "telemetry/analytics/events/quest_events.h"

#include "lobby/passes/periodical/periodical_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "platform/data/json.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/quest_tables.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/event.h"
#include "telemetry/analytics/events/session_events.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// --- Quests of the merge game

void ReportProgressQuestIdFinished(int questId) {
  using enum FirstProgress_V2;
  // Only these quests are steps of the first progress, and the ids must match exactly: 1070
  // reports its step, 1080 reports nothing. A new step needs both a value in the enum and a row
  // here.
  static constexpr std::pair<int, FirstProgress_V2> steps[] = {
      {1000, Quest_Finished_1000}, {1040, Quest_Finished_1040}, {1060, Quest_Finished_1060},
      {1070, Quest_Finished_1070}, {1150, Quest_Finished_1150}, {2040, Quest_Finished_2040},
      {2070, Quest_Finished_2070}, {3000, Quest_Finished_3000}};
  for (const auto& [id, step] : steps) {
    if (id == questId) ReportProgressV2(step);
  }
}

void ReportQuestFinished(int questId) {
  // Quests 1160 and 1180 are told on whatever day they are finished, 1150 and 3000 only while the
  // connected days are still 0. Finishing 1150 on day 0 sends "complete_task1150", on day 1
  // nothing. The id is part of the event's name, not a parameter.
  const bool isReported = questId == 1160 || questId == 1180;
  const bool isReportedOnFirstDay = questId == 1150 || questId == 3000;
  if (isReported || (isReportedOnFirstDay && GetConnectedDays() <= 0)) {
    Tell("complete_task" + std::to_string(questId));
  }
}

void LogEvent_MAIN_TASK(int questID, std::string_view areaKey, std::string_view fold, int progress) {
  WithSave([=](const UserData& save) {
    Tell("MAIN_TASK", {UserLevel,
                       {"CATEGORY", questID},
                       EverPaid,
                       TaskSequence,
                       ConnectedDays,
                       {"ZONE", areaKey},
                       {"FAVORITES", save.Quest->BookmarkKey},
                       {"FOLD", fold},
                       {"PROGRESS", progress}});
  });
  // Stands outside WithSave because it needs nothing from the save. The area's key is copied into
  // a string of its own.
  LogAppEvent_Ea("area_state",
                 {{"area_id", std::string(areaKey)}, {"area_progress", progress}, {"task_id", questID}});
}

void LogEvent_QUEST_LIST_ACTION(std::string_view type, std::string_view areaKey, std::string_view quests) {
  Tell("QUEST_LIST_ACTION", {UserLevel,
                             EverPaid,
                             TaskSequence,
                             ConnectedDays,
                             {"CATEGORY", areaKey},
                             {"TYPE", type},
                             {"QUEST_LIST", quests}});
}

namespace {

// Some numbers of quests tell how good an advertisement was that brought the player.
void TellAdvertisers(int count) {
  // The counts that have an event and a token of their own. The event's name is made from the
  // count, so a new row also makes a new event.
  static constexpr struct {
    int count;
    std::string_view token;
  } steps[] = {{1, "h9oyfs"}, {2, ""}, {6, "k2vneq"}, {10, "c7jmbd"}, {16, "z4wfru"}};
  // With count 6 this sends "quest_6_complete" and the token of that row; with count 3 no row
  // matches and only the token after the loop goes out.
  for (const auto& step : steps) {
    if (step.count != count) continue;
    Tell(Format("quest_{}_complete", count));
    LogAdjustEvent(step.token);
  }
  // Sent for every cleared quest, whether or not its count has a row.
  LogAdjustEvent("s6qkvh");
}

}  // namespace

void LogEvent_MissionGame_QuestClear(int count) {
  WithSave([=](const UserData& save) {
    Tell("QUEST_CLEARED",
         {Counted(save, "QUEST_CLEARED"), {"QUEST_ORDER", count}, EverPaid, UserLevel, ConnectedDays});
  });
  // Needs only the count, so it is called outside WithSave.
  TellAdvertisers(count);
}

// Tells the start or the end of one quest. Quests of all categories go into QUEST_PASS_RATE; those
// of the main board are told a second time as orders.
void LogEvent_QuestPassRate(int categoryCount, const QuestPassRateDataLocal::Quest& data) {
  // Every status other than Start is told as a clear: 2 in start_or_clear, and "order_completed"
  // below.
  const bool isStart = data.Status == QuestPassRateDataLocal::QuestStatus::Start;
  const bool isFirst = IsFirstPlay_V2();
  std::string now;
  DateTime::UtcNow().Spell(now);
  // The time is UTC, cut to its first 19 characters; a shorter text would pass unchanged. The
  // count for the category comes from the caller, while the repeat count is the quest's own.
  Tell("QUEST_PASS_RATE", {ca_uid,
                           {"first_time", isFirst ? 1 : 0},
                           {"device_wdate_key", now.substr(0, 19)},
                           {"quest_id", data.Id},
                           {"quest_category", data.Category},
                           {"retention", GetConnectedDays()},
                           {"start_or_clear", isStart ? 1 : 2},
                           {"quest_repeat_count", data.RepeatCount},
                           {"connect_count", data.ConnectCount},
                           {"quest_category_repeat_count", categoryCount},
                           UserLevel,
                           ConnectedDays,
                           EverPaid});
  if (data.Category != MergeBoardIdent::Main) return;
  Track(isStart ? "order_trigger" : "order_completed", {{"gameorder_id", data.Id}});
}

// Tells a quest of the main board together with the items it needs, as a trigger when it starts
// and as completed in any other status.
void LogEvent_Ea_QuestPassRate(const QuestPassRateDataLocal::Quest& data) {
  if (data.Category != MergeBoardIdent::Main) return;
  Fence([&] {
    OrderedMap<std::string, int> needs;
    // A need is either an item or a currency, and the currency's name is used when the item is
    // None. The names are the keys of the JSON object, so of two needs with the same name the
    // later count stays.
    for (const auto& [need, count] : QuestData::GetNeedItem(data.Id))
      needs[need.item != ItemType::None ? ToText(need.item) : ToText(need.currency)] = count;
    const std::string needed = ToJson(needs);
    if (data.Status == QuestPassRateDataLocal::QuestStatus::Start) {
      return Track("task_trigger",
                   {{"task_id", data.Id}, {"task_category", data.Category}, {"need_items", needed}});
    }
    // Whole calendar days from start to completion, sent as complete_times: started at 23:50 and
    // done at 00:10 gives 1, on the same day 0. A quest without a start date gives -1, which keeps
    // it apart from one done on its first day.
    const int days = data.StartDate == DateTime()
                         ? -1
                         : (AppUtils::GetGameTime().Date() - data.StartDate.Date()).DaysPart();
    Track("task_completed", {{"task_id", data.Id},
                             {"task_category", data.Category},
                             {"need_items", needed},
                             {"complete_times", days}});
  });
}

// --- Quests of the city

void LogEvent_Ea_CityQuest_Trigger(int questId) {
  // The same event names as for the merge game's quests, but with the id alone; task_category and
  // need_items are missing here.
  Track("task_trigger", {{"task_id", std::to_string(questId)}});
}
void LogEvent_Ea_CityQuest_Completed(int questId) {
  Track("task_completed", {{"task_id", std::to_string(questId)}});
}

// --- Guide and tutorials

void LogEvent_COMPLETE_GUIDE() { Tell("complete_guide"); }
void LogEvent_Tutorial_Finish(std::string_view tutorialStep) {
  Track("complete_noviceguide", {{"guide_step", tutorialStep}});
}

// --- Passes

// None for the key of another kind of pass.
static Ref<PeriodicalEventController> PeriodicalOf(std::string_view eventKey) {
  // The result may be null for a periodical key too, when the controller does not exist, so
  // callers must test it.
  const auto type = SeasonPassController::GetPassType(eventKey);
  if (type != SeasonPassController::PassEventType::PeriodicalEvent) return {};
  return PeriodicalEventController::Instance;
}

// Falls back to the event key itself. The smallpass events below return before that case, so they
// send the id made from the key and the pass index.
static std::string GetPeriodicalEventPassID(std::string_view eventKey) {
  const auto event = PeriodicalOf(eventKey);
  return event ? event->PassID(eventKey, event->GetPassIndex()) : std::string(eventKey);
}

// EVENT_DAY holds the pass index of the controller, and 0 for other passes. SEASON_PASS_GET_ITEM
// does not use this but takes its day from the caller.
static Parameter PassDay(std::string_view eventKey) {
  const auto event = PeriodicalOf(eventKey);
  return {"EVENT_DAY", event ? event->GetPassIndex() : 0};
}
// Full hours since the pass began, with the fraction cut off: 90 minutes give 1. A pass without a
// start time gives 0 instead of the huge span since the default date. It works for every kind of
// pass, as it asks SeasonPassController.
static Parameter PassTime(std::string_view eventKey) {
  const DateTime start = SeasonPassController::GetPassStartTime(std::string(eventKey));
  const TimeSpan since = start == DateTime() ? TimeSpan() : AppUtils::GetGameTime() - start;
  return {"EVENT_TIME", static_cast<int>(since.TotalHours())};
}
static Parameter PassesPlayed(std::string_view eventKey) {
  const auto event = PeriodicalOf(eventKey);
  return {"EVENT_PAST", event ? event->GetEventPassParticipatedCount() : 0};
}
static Parameter PlantPoints(std::string_view eventKey) {
  // Tested before the table is read, as the key of another pass need not have a row among the
  // periodical events.
  if (!PeriodicalOf(eventKey)) return {"AMOUNT", std::int64_t{0}};
  // The event's row names a category of items, whose points are added up as the amount.
  const std::string& plants = GDEDataManager::Get<GDEPeriodicalEventData>(eventKey)->ItemCategory;
  return {"AMOUNT", ItemDataUtils::GetTotalItemPoint(DataItem::GetItemCategoryInfo(plants))};
}

// Carries no AMOUNT, unlike the purchase and the end of a pass.
void LogEvent_SEASON_PASS_STARTED(std::string_view eventKey) {
  Tell("SEASON_PASS_STARTED", {UserLevel,
                               Uid,
                               EverPaid,
                               ConnectedDays,
                               PassDay(eventKey),
                               PassTime(eventKey),
                               {"EVENT_KEY", eventKey},
                               PassesPlayed(eventKey)});
}
void LogEvent_SEASON_PASS_PURCHASED(std::string_view shopKey, std::string_view eventKey) {
  Tell("SEASON_PASS_PURCHASED", {UserLevel,
                                 Uid,
                                 EverPaid,
                                 ConnectedDays,
                                 {"CATEGORY", shopKey},
                                 PassDay(eventKey),
                                 PassTime(eventKey),
                                 {"EVENT_KEY", eventKey},
                                 PassesPlayed(eventKey),
                                 PlantPoints(eventKey)});
}
void LogEvent_SEASON_PASS_END(std::string_view eventKey) {
  Tell("SEASON_PASS_END", {UserLevel,
                           Uid,
                           EverPaid,
                           ConnectedDays,
                           PassDay(eventKey),
                           PassTime(eventKey),
                           {"EVENT_KEY", eventKey},
                           PassesPlayed(eventKey),
                           PlantPoints(eventKey)});
}
// Day, step and VIP flag come from the caller and describe the reward taken, not the present state
// of the pass.
void LogEvent_SEASON_PASS_GET_ITEM(std::string_view lobbyEvent, std::string_view rewardItem, int stepCount,
                                   bool isVip, int eventDay) {
  Tell("SEASON_PASS_GET_ITEM", {Uid,
                                UserLevel,
                                {"CATEGORY", rewardItem},
                                EverPaid,
                                ConnectedDays,
                                {"TYPE", isVip ? "VIP" : "COMMON"},
                                {"SEQUENCE", stepCount},
                                {"EVENT_KEY", lobbyEvent},
                                {"EVENT_DAY", eventDay}});
}
void LogAppEvent_PeriodicalEventPassStep(std::string_view eventKey) {
  const auto event = PeriodicalOf(eventKey);
  // Without the controller there is no stage to tell, so the event is dropped rather than sent
  // with zeros.
  if (!event) return;
  Track("smallpass", {{"smallpass_id", GetPeriodicalEventPassID(eventKey)},
                      {"is_golden", event->IsPassVip()},
                      {"pass_stage", event->Track().reachedStep}});
}
void LogAppEvent_PeriodicalEventPassBuyVIP(std::string_view eventKey) {
  const auto event = PeriodicalOf(eventKey);
  if (!event) return;
  // There is no is_golden here, since the event itself says that the golden pass was bought.
  Track("buy_smallpassgolden",
        {{"smallpass_id", GetPeriodicalEventPassID(eventKey)}, {"pass_stage", event->Track().reachedStep}});
}
void LogAppEvent_PeriodicalEventPassGetReward(std::string_view eventKey, int step, bool isVip,
                                              const RewardData& rewardData) {
  const auto event = PeriodicalOf(eventKey);
  if (!event) return;
  // The stage is that of the reward claimed, which may lie below the step reached. is_extraReward
  // speaks of this reward, is_golden of the whole pass, so a common reward claimed in a golden
  // pass sends false and true.
  Track("smallpass_claim", {{"smallpass_id", GetPeriodicalEventPassID(eventKey)},
                            {"pass_stage", step},
                            {"is_extraReward", isVip},
                            {"is_golden", event->IsPassVip()},
                            {"item_id", rewardData.GetRewardStr()}});
}
// Takes a finished pass id, not an event key, and does not ask the controller, so the report does
// not depend on which pass is running by then.
void LogAppEvent_PeriodicalEventPassSettlement(std::string_view smallpassId, int step, bool isVip) {
  Track("smallpass_settlement", {{"smallpass_id", smallpassId}, {"pass_stage", step}, {"is_golden", isVip}});
}

}  // namespace Vestra::AnalyticsController
