/*
 * Reports the story events, the restaurant, the points of lobby events and the flowers. The caller
 * gives the event's key and the details; the rest is mostly read from the save inside WithSave and
 * sent through Tell or Track. Small helpers build the parameters that several events share and
 * give 0 where their source is missing. Telling is nearly free of side effects on the save, but
 * LogEvent_RESTAURANT_END clears the id of the running activity.
 */
#include "telemetry/analytics/events/story_events.h"

#include <array>

#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "merge/economy/energy_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

// Gives the whole hours since the running event opened; the cast drops the fraction, so 26.9 hours
// give 26. Without a save or a running event the result is 0, the same as in the first hour.
int GetEventTime() {
  const auto save = UserData::Instance;
  if (!save || !save->EventDataLocal->IsProgress()) return 0;
  return static_cast<int>((AppUtils::GetGameTime() - save->EventDataLocal->OpenTime.Get()).TotalHours());
}

int GetEventStartDays(DateTime start) { return static_cast<int>(AppUtils::GetFlooredDiffDays(start)); }

namespace {

// Looked up by the caller's key, so the number belongs to the event that is being reported.
Parameter PastOf(const UserData& save, std::string_view eventKey) {
  return {"EVENT_PAST", save.EventDataLocal->GetPastCompleteCount(eventKey)};
}

// How many days after its beginning.
Parameter EventRetention(const UserData& save, std::string_view eventKey) {
  // An event that the save does not hold gives 0 days, which looks the same as one that began
  // today.
  const auto event = save.LobbyEventLocal->GetLobbyEventData(eventKey);
  return {"EVENT_RETENTION", event ? GetEventStartDays(event->EventStartTime) : 0};
}

// Without a controller the number is 0. LogEvent_EVENT_TASK sends the same key with another
// source, the completed quests in the save.
Parameter ClearedDialogues() {
  const auto event = LocalEventDialogueController::Instance;
  return {"TASK_SEQUENCE", event ? event->GetPastClearQuests() : 0};
}

// Goes with clearing the board, planting and gifts, but not with the booster.
Parameter Factories(const UserData& save) {
  return {"FACTORY", save.FlowerGardenLocal->GetOpenedFactoryCount()};
}

}  // namespace

// --- Story events

void LogEvent_EVENT_TASK(MergeBoardIdent boardIdent, int questID) {
  WithSave([=](const UserData& save) {
    // A missing row gives TASK_EVENTCOIN 0 and does not hold the event back. TASK_SEQUENCE counts
    // the completed quests of the event's own list, not those of the main game.
    const auto row = EventQuestData::GetData(boardIdent, questID);
    Tell("EVENT_TASK", {UserLevel,
                        {"CATEGORY", questID},
                        EverPaid,
                        {"TASK_SEQUENCE", static_cast<int>(save.EventDataLocal->Quest->Completed.Size())},
                        {"TASK_EVENTCOIN", row ? row->RewardEventCoin : 0},
                        EventPast,
                        EventTime,
                        EventDay,
                        ConnectedDays});
  });
}

void LogEvent_EVENT_EXP(ItemType itemType) {
  Fence([=] {
    // Relies on these items standing together in ItemType from 01 to 05: another item placed
    // between them would be told as one of the event.
    const bool isOfEvent =
        itemType >= ItemType::shijian_jingyanzhi_01 && itemType <= ItemType::shijian_jingyanzhi_05;
    const auto item = DataItem::GetData(itemType);
    // The item or its tap data may be missing, and then nothing is sent. One tap holds both
    // amounts and isOfEvent picks one: with Event_XP 20 and XP 5, an event item tells 20 and
    // another item 5.
    const auto tap = item ? item->ItemTap.Get() : nullptr;
    if (!tap) return;
    Tell("EVENT_EXP", {{"CATEGORY", itemType},
                       EverPaid,
                       UserLevel,
                       {"EXP_TYPE", isOfEvent ? "Event" : "Main"},
                       {"EXP_AMOUNT", isOfEvent ? tap->Event_XP : tap->XP},
                       EventPast,
                       EventTime,
                       EventDay,
                       ConnectedDays});
  });
}

// EVENT_COUNT is the caller's total, while AMOUNT is the balance that the save holds at this
// moment, so the two need not agree.
void LogEvent_EVENT_CURRENCY(std::string_view eventKey, int totalCount) {
  WithSave([=](const UserData& save) {
    Tell("EVENT_CURRENCY", {{"EVENT_COUNT", totalCount},
                            EverPaid,
                            Uid,
                            UserLevel,
                            ConnectedDays,
                            {"EVENT_KEY", eventKey},
                            {"AMOUNT", save.EventCoin.Get()}});
  });
}

// Fills the shared buffer step by step, because one of the parameters goes in under a condition.
void LogEvent_STORY_EVENT_QUEST_CLEAR(std::string_view eventKey, int questID) {
  WithSave([=](const UserData& save) {
    ClearParameters(parameters);
    AddParameters(parameters, {UserLevel, Uid, EverPaid, ConnectedDays, EventTime});
    const auto& event = *save.EventDataLocal;
    // OpenTime belongs to the event that the save holds now. For another key the days would be
    // counted from the wrong start, so EVENT_RETENTION is left out and not sent as 0.
    if (event.CheckEventKey(eventKey)) {
      AddParameters(parameters, {{"EVENT_RETENTION", GetEventStartDays(event.OpenTime.Get())}});
    }
    AddParameters(parameters, {{"EVENT_KEY", eventKey}, {"QUEST_ID", questID}});
    LogEvent("STORY_EVENT_QUEST_CLEAR", parameters);
  });
}

// The stored number is taken as the openings before this one: 0 gives open_times 1 and
// is_first_open true, 3 gives 4 and false. It is read and not changed here, so raising it before
// the call would make a first opening look like a second.
void LogEvent_RESTAURANT_STARTS(const Ref<GDEQuestData>& data) {
  if (!data) return;
  WithSave([&](const UserData& save) {
    const int opened = save.EventDataLocal->LemonActivityNum;
    // An empty list has no front, so a quest that needs nothing tells None. Of several needed
    // items the first alone is told.
    const ItemType item =
        data->NeedItem.empty() ? ItemType::None : DataItem::GetItemType(data->NeedItem.front());
    Track("restaurant_starts", {{"event_id", data->Id},
                                {"item_id", item},
                                {"open_times", opened + 1},
                                {"is_first_open", opened == 0}});
  });
}

void LogEvent_RESTAURANT_END(int level, int id) {
  WithSave([=](const UserData& save) {
    // Takes the stored id and sets it to 0 in one step, so an end is told once: a second call
    // finds 0 and sends nothing until an id is stored again. The event_id that goes out is the
    // caller's, not the stored one.
    if (std::exchange(save.EventDataLocal->CurrentLemonActivityId, 0) == 0) return;
    Track("restaurant_end", {{"event_level", level}, {"event_id", id}});
  });
}

void LogEvent_CITYEVENT_PLAYTIME(std::string_view eventKey, std::string_view quest) {
  WithSave([=](const UserData& save) {
    Tell("CITYEVENT_PLAYTIME", {UserLevel,
                                {"CATEGORY", quest},
                                EverPaid,
                                ClearedDialogues(),
                                PastOf(save, eventKey),
                                EventTime,
                                EventDay,
                                ConnectedDays,
                                {"EVENT_KEY", eventKey}});
  });
}

// Tells the same state as CITYEVENT_PLAYTIME, but names no quest.
void LogEvent_CITYEVENT_ENDLOG(std::string_view eventKey) {
  WithSave([=](const UserData& save) {
    Tell("CITYEVENT_ENDLOG", {UserLevel,
                              EverPaid,
                              ClearedDialogues(),
                              PastOf(save, eventKey),
                              EventTime,
                              EventDay,
                              {"EVENT_KEY", eventKey},
                              ConnectedDays});
  });
}

namespace {

// Shared by the two popups below, which differ in the name of the event and in the label of the
// choice.
void TellChoice(std::string_view event, std::string_view eventKey, std::string_view choice) {
  WithSave([=](const UserData& save) {
    Tell(event, {UserLevel,
                 {"CATEGORY", choice},
                 EverPaid,
                 ClearedDialogues(),
                 PastOf(save, eventKey),
                 EventTime,
                 EventDay,
                 {"EVENT_KEY", eventKey},
                 ConnectedDays});
  });
}

}  // namespace

void LogEvent_CITYEVENT_ENDPOPUP(std::string_view eventKey, CityEventButton button) {
  TellChoice("CITYEVENT_ENDPOPUP", eventKey, LabelOf(button, "CLOSE"));
}
void LogEvent_CITYEVEMT_ONCEPOPUP(std::string_view eventKey, CityEventOncePopup choice) {
  TellChoice("CITYEVEMT_ONCEPOPUP", eventKey, LabelOf(choice, "None"));
}

// --- Points of the lobby's events

namespace {

// source says where the points came from, as a QUEST_ID or a PRODUCT_NAME. It is a temporary of
// the caller and is captured by reference, so the lambda has to run before this function returns.
void TellPointsEarned(std::string_view eventKey, int value, EventPointEarnedCategory category,
                      const Parameter& source) {
  WithSave([&](const UserData& save) {
    Tell("EVENT_POINT_EARNED", {{"AMOUNT", value},
                                UserLevel,
                                {"CATEGORY", LabelOf(category, "ETC")},
                                EverPaid,
                                ConnectedDays,
                                source,
                                Uid,
                                EventRetention(save, eventKey),
                                {"EVENT_KEY", eventKey}});
  });
}

// What was bought in the event's shop.
struct EventPurchases {
  // Both counters below are set to 0 before this body runs, so a missing event leaves them at 0.
  explicit EventPurchases(const Ref<LobbyEventData>& event) {
    if (!event) return;
    for (const auto& [key, bought] : event->LobbyEventShopDatas) {
      const auto row = GDEDataManager::Get<GDELobbyEventShopData>(key);
      // The brackets choose the counter that is added to: a row without an ItemKey counts as a
      // decoration. A decoration bought 2 times and an item bought 3 times give 2 and 3, and a
      // SEQUENCE_TOTAL of 5. A purchase whose row is not in the table is left out.
      if (row) (row->ItemKey.empty() ? decorations : items) += bought.PurchaseCount;
    }
  }
  int decorations = 0, items = 0;
};

}  // namespace

// The type of the third argument picks the overload: a number is a quest, a text is a product.
void LogEvent_EVENT_POINT_EARNED(std::string_view eventKey, int value, int questID,
                                 EventPointEarnedCategory category) {
  TellPointsEarned(eventKey, value, category, {"QUEST_ID", questID});
}
void LogEvent_EVENT_POINT_EARNED(std::string_view eventKey, int value, std::string_view productID,
                                 EventPointEarnedCategory category) {
  TellPointsEarned(eventKey, value, category, {"PRODUCT_NAME", productID});
}

void LogEvent_EVENT_POINT_SPENT(std::string_view eventKey, int value, std::string_view shopItem,
                                EventPointSpentCategory category) {
  WithSave([=](const UserData& save) {
    // Counts what the save holds now, so this purchase is among them if the caller has stored it
    // before the call.
    const EventPurchases bought(save.LobbyEventLocal->GetLobbyEventData(eventKey));
    const auto energy = EnergyController::Instance;
    // IsEnergyBooster takes this as its second argument, but the time is not used afterwards.
    // Without an energy controller IS_BOOSTER is no.
    platform::DateTime end;
    Tell("EVENT_POINT_SPENT", {{"AMOUNT", value},
                               UserLevel,
                               {"CATEGORY", LabelOf(category, "ETC")},
                               {"CATEGORY_DETAIL", shopItem},
                               {"SEQUENCE_DECO", bought.decorations},
                               {"SEQUENCE_ITEM", bought.items},
                               {"SEQUENCE_TOTAL", bought.decorations + bought.items},
                               EverPaid,
                               ConnectedDays,
                               Uid,
                               EventRetention(save, eventKey),
                               {"EVENT_KEY", eventKey},
                               {"IS_BOOSTER", YesOrNo(energy && energy->IsEnergyBooster(eventKey, end))}});
  });
}

// --- Flowers

namespace {

bool HasBoughtSeeds(const UserData& save, std::string_view eventKey) {
  // Ties each season's event to the packs that count as seeds for it. A new season needs an entry
  // here, or its buyers are told as not having paid for seeds.
  static constexpr struct {
    std::string_view event;
    std::array<std::string_view, 2> packs;
  } seasons[] = {{"Halloween_0", {"HalloweenFlowerLimitedTime_2", "HalloweenFlowerLimitedTime_3"}},
                 {"Christmas_0", {"ChristmasFlowerLimitedTime_2", "ChristmasFlowerLimitedTime_3"}}};
  for (const auto& [event, packs] : seasons) {
    for (const std::string_view pack : packs) {
      // The key is compared first, so purchases are looked up for the matching event alone. One
      // purchase of either pack is enough: for Christmas_0 with the first pack at 0 and the second
      // at 1, the second round returns true.
      if (event == eventKey && save.Shop->GetPurchaseCount(pack) > 0) return true;
    }
  }
  // Reached by an event without an entry in the table as well as by a player who has bought
  // neither pack.
  return false;
}

}  // namespace

// EverPaid is about the player in general, while DID_PLAYER_EVER_PAY_SEED looks at the seed packs
// of this one event. The same player may have yes in the first and no in the second.
void LogEvent_EVENT_FLOWER_BOOSTER(std::string_view eventKey) {
  WithSave([=](const UserData& save) {
    Tell("EVENT_FLOWER_BOOSTER", {EventRetention(save, eventKey),
                                  {"BOOSTER_COUNT", save.LobbyEventLocal->GetBoosterCount(eventKey)},
                                  EverPaid,
                                  {"DID_PLAYER_EVER_PAY_SEED", YesOrNo(HasBoughtSeeds(save, eventKey))},
                                  Uid,
                                  UserLevel,
                                  ConnectedDays,
                                  {"EVENT_KEY", eventKey}});
  });
}

// Both keys go out as the caller gives them; neither is looked up in the save here.
void LogEvent_EVENT_FLOWER_BOARD_CLEAR(std::string_view item, int count, std::string_view eventKey,
                                       std::string_view periodicalKey) {
  WithSave([=](const UserData& save) {
    Tell("EVENT_FLOWER_BOARD_CLEAR", {{"CATEGORY", item},
                                      {"AMOUNT", count},
                                      UserLevel,
                                      EverPaid,
                                      ConnectedDays,
                                      Factories(save),
                                      {"EVENT_KEY", eventKey},
                                      {"PERIODICAL_KEY", periodicalKey}});
  });
}

// Name and index are joined into one place, so field and 2 give field_2. Changing the separator
// would split the reports of one place in two.
void LogEvent_EVENT_FLOWER_PLANT(std::string_view areaName, int areaIndex, std::string_view item, int count,
                                 std::string_view eventKey, std::string_view periodicalKey) {
  WithSave([=](const UserData& save) {
    Tell("EVENT_FLOWER_PLANT", {{"WHERE", Format("{}_{}", areaName, areaIndex)},
                                {"CATEGORY", item},
                                {"AMOUNT", count},
                                UserLevel,
                                EverPaid,
                                ConnectedDays,
                                Factories(save),
                                {"EVENT_KEY", eventKey},
                                {"PERIODICAL_KEY", periodicalKey}});
  });
}

// Takes no periodical key, unlike the board and plant events, so a gift is tied to eventKey alone.
void LogEvent_EVENT_FLOWER_GET_GIFT(std::string_view item, int count, std::string_view eventKey) {
  WithSave([=](const UserData& save) {
    Tell("EVENT_FLOWER_GET_GIFT", {{"CATEGORY", item},
                                   {"AMOUNT", count},
                                   EverPaid,
                                   UserLevel,
                                   ConnectedDays,
                                   Factories(save),
                                   {"EVENT_KEY", eventKey}});
  });
}

}  // namespace Vestra::AnalyticsController
