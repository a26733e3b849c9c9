/*
 * Checks the rules for when lobby events run, what their items and leftover points are worth, and
 * when seasonal views appear. Each case drives static or directly callable methods against a clock
 * and a save that the fixture supplies, so moving the clock or completing an order is what changes
 * the answers. The schedule cases share one small table of three events, while the later ones
 * bring their own data or pass plain numbers. Most checks sit on a boundary, so a shift of one
 * second or one index shows up.
 */
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/mission_game_event_manager.h"
#include "lobby/events/notices/end_popups.h"
#include "lobby/events/notices/notice_views.h"
#include "lobby/events/points/period_views.h"
#include "platform/data/json.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;
using Events = LobbyEventController;

struct Season : SaveWorld {
  // This body runs after the members below are initialised, so the save is already loaded and the
  // tables are given before the clock is set.
  Season() {
    clock.Set(DateTime(2030, 6, 1, 10));
    save->FirstAccessDate = DateTime(2030, 5, 1);
  }
  Ptr<UserData> save = UserProfileSaveController::Load(true);
  GivenTables tables{R"({"LobbyEvent": {
    "Summer_0": {"Key": "Summer_0", "EventType": "EventPoint", "PointStartDate": 20300601, "PointEndDate": 20300605,
                 "ShopStartDate": 20300602, "ShopEndDate": 20300606, "PointStartDateMin": 20300501,
                 "ShopDuration": 48, "StartQuest": [7], "EarnPointType": [6]},
    "Anniversary1st": {"Key": "Anniversary1st", "EventType": "JustEvent", "PointStartDate": 20300601,
                       "PointEndDate": 20300605, "PointStartDateMin": 20300501},
    "Easter_0": {"Key": "Easter_0", "EventType": "EventPass", "PointStartDate": 20300601, "PointEndDate": 20300605,
                 "PointStartDateMin": 20300501, "StartableVersion": 999999}}})"};
};

TEST_CASE_FIXTURE(Season,
                  "an event runs for who came in time, has the program for it and has done its orders") {
  // Three rows, three reasons: Summer_0 waits for order 7, Anniversary1st runs but has no points
  // to list, and Easter_0 asks for a higher version than the program has.
  CHECK(Events::GetCurrentEvents().empty());
  CHECK(Events::CanEarnEventPoint(LobbyEvent::Anniversary1st));

  save->Quest->Completed.Add(7);
  CHECK(Events::GetCurrentEvents() == std::vector<std::string>{"Summer_0"});
  CHECK(Events::GetCurrentEvents(EventPointEarnedCategory::MissionGame).size() == 1);
  CHECK(Events::GetCurrentEvents(EventPointEarnedCategory::Shop).empty());
  CHECK_FALSE(Events::CanEarnEventPoint(LobbyEvent::Summer_0, LobbyEventEarnType::PlantingFlowers));
  CHECK(Events::GetRemainTime(LobbyEvent::Summer_0) == TimeSpan());  // its shop opens tomorrow

  // Midnight of PointStartDateMin still counts as in time, and one second later does not. Both
  // remaining events carry that date, so the query over all events turns false too.
  save->FirstAccessDate = DateTime(2030, 5, 1, 0, 0, 1);
  CHECK_FALSE(Events::CanEarnEventPoint());
}

TEST_CASE_FIXTURE(Season,
                  "a player's own time begins when he is ready, and ends with the shop at the latest") {
  // Early: 2 June 10:00 plus the 48 hours of ShopDuration gives 4 June 10:00. Late: 5 June 10:00
  // plus 48 hours would pass ShopEndDate, so the last second of 6 June cuts it short.
  DateTime ready(2030, 6, 2, 10), end(2030, 6, 4, 10);
  SUBCASE("early") {}
  SUBCASE("late") { ready = DateTime(2030, 6, 5, 10), end = DateTime(2030, 6, 6, 23, 59, 59); }
  CHECK_FALSE(Events::CanEarnEventPoint(LobbyEvent::Summer_0));
  clock.Set(ready);
  save->Quest->Completed.Add(7);
  // Must come before GetRemainTime, which begins the player's own time; until then the end is the
  // default DateTime.
  CHECK(Events::TryGetEventEndTime(LobbyEvent::Summer_0) == DateTime());
  CHECK(Events::GetRemainTime(LobbyEvent::Summer_0) == end - ready);

  clock.Set(end);
  CHECK(Events::CanUseEventPoint(LobbyEvent::Summer_0));
  // The end second itself still belongs to the event. In the early case the table's dates run on,
  // so it is the player's own time that closes both using and earning.
  clock.Move(TimeSpan::Seconds(1));
  CHECK_FALSE(Events::CanUseEventPoint(LobbyEvent::Summer_0));
  CHECK_FALSE(Events::CanEarnEventPoint(LobbyEvent::Summer_0));
}

TEST_CASE_FIXTURE(SaveWorld,
                  "the chance of an event's item: a generator's own, its chain's, or the usual one") {
  using enum ItemType;
  // Chances pair with their lists by position, and both the specific and the level list are one
  // chance short on purpose.
  const auto data = FromJson<Ptr<GDELobbyEventMissiongameEarnData>>(R"({
    "ProductChance": 0.1, "MergeChance": 0.05, "MergeLevelList": [3, 4, 5], "MergeLevelChanceList": [0.25, 0.3],
    "SpecificProductList": ["huayuan_gongjuxiang_04", "huayuan_gongjuxiang_05"], "SpecificProductChanceList": [0.5],
    "CategoryProductList": ["huayuan_gongjuxiang"], "CategoryProductChanceList": [0.2]})");
  const auto tap = [&](ItemType type) {
    return MissionGameEventManager::GetRatioFromEarnData(CreateType::Product, type, None, *data);
  };
  const auto merge = [&](ItemType type) {
    return MissionGameEventManager::GetRatioFromEarnData(CreateType::Merge, None, type, *data);
  };
  CHECK(tap(huayuan_gongjuxiang_04) == 0.5f);
  // Second in its list, but there is no second chance, so its chain's 0.2 applies.
  CHECK(tap(huayuan_gongjuxiang_05) == 0.2f);
  CHECK(tap(huapen_05) == 0.1f);
  CHECK(merge(huayuan_gongju_04) == 0.3f);
  // Level 5 is third in MergeLevelList, which has only two chances, so MergeChance applies.
  CHECK(merge(huayuan_gongju_05) == 0.05f);
  data->MergeCategoryProductList = {"huayuan_gongju"};
  CHECK(merge(huayuan_gongju_04) == 0.05f);
}

TEST_CASE("points that are left become coins") {
  CHECK(LobbyEventEndPopup::CoinsFor(1234, 0.15f, 10'000) == 185);
  CHECK(LobbyEventEndPopup::CoinsFor(1234, 0.15f, 100) == 100);
  // 0.29f lies just under 0.29: multiplied in double and cut off, this would give 28.
  CHECK(LobbyEventEndPopup::CoinsFor(100, 0.29f, 100) == 29);
  CHECK(LobbyEventEndPopup::CoinsFor(-5, 0.5f, 100) == 0);
}

TEST_CASE_FIXTURE(SaveWorld, "a view of the title knows its season and its hours") {
  const auto view = New<DuringJustEventPeriodTimeView>();
  // The hours wrap past midnight: 22:00 is in, 2:00 is already out. Midnight of 1 February fits
  // the hours but fails on the season.
  view->startTime = 22, view->endTime = 2;
  const std::pair<DateTime, bool> moments[] = {{{2021, 12, 5, 1, 59}, true},
                                               {{2021, 12, 5, 2}, false},
                                               {{2022, 1, 31, 22}, true},
                                               {{2022, 2, 1}, false}};
  for (const auto& [moment, isShown] : moments) {
    clock.Set(moment);
    CHECK(view->CheckPeriod(LobbyEvent::Christmas_0) == isShown);
  }
}

TEST_CASE_FIXTURE(SaveWorld, "the button of the fan art contest is there for eleven days") {
  const auto button = New<LobbyFirstFanArtContestButton>();
  // Both ends are inclusive, from midnight of the 10th to midnight of the 21st.
  const std::pair<DateTime, bool> moments[] = {{{2022, 6, 9, 23, 59, 59}, false},
                                               {{2022, 6, 10}, true},
                                               {{2022, 6, 21}, true},
                                               {{2022, 6, 21, 0, 0, 1}, false}};
  for (const auto& [moment, isShown] : moments) {
    clock.Set(moment);
    CHECK(button->CantEnable() == !isShown);
  }
}

}  // namespace
}  // namespace Vestra
