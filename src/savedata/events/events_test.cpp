/*
 * Plays lobby events and a story event through against small tables and a clock that is moved by
 * hand. Each case begins with an empty record and goes through its calls in order, so later checks
 * depend on the state that earlier lines left behind.
 */
#include "platform/data/json.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/testing.h"
#include "savedata/testing.h"
#include "scene/game_time.h"

namespace Vestra {
namespace {

using namespace platform;

struct EventWorld : SaveWorld {
  // The rows differ just where the code branches: Spring_0 has the type of a pass and Easter_0 has
  // not, Daily is reset and Ever is not, and Fortress ends at its highest level, 7, while Lemon
  // lasts for its 72 hours.
  GivenTables tables{R"({
    "LobbyEvent": {"Spring_0": {"Key": "Spring_0", "EventType": 2}, "Easter_0": {"Key": "Easter_0", "EventType": 1}},
    "LobbyEventShop": {"Daily": {"Key": "Daily", "ResetType": 1}, "Ever": {"Key": "Ever"}},
    "LobbyEventSeasonPass": {"Spring_0_0": {"DataKey": "Spring_0", "Step": 0},
                             "Spring_0_1": {"DataKey": "Spring_0", "Step": 1, "NeedXP": 10}},
    "LocalEvent": {"Lemon": {"Key": "Lemon", "OpenPeriod": 72, "Cooltime": 24}, "Fortress": {"Key": "Fortress", "OpenPeriod": 1, "EventEndType": 2}},
    "LocalEventLevel": {"Fortress_7": {"EventKey": "Fortress", "Level": 7}}})"};
};

TEST_CASE_FIXTURE(EventWorld, "rewards of an event's pass") {
  const auto events = New<LobbyEventLocal>();
  // Only an event with a pass gets the members of the pass, which shows in the text that is
  // written.
  CHECK(ToJson(*events->TryAddLobbyEventData("Spring_0")).contains(R"("IsVip":false,"GetRewardStep":[])"));
  CHECK_FALSE(ToJson(*events->TryAddLobbyEventData("Easter_0")).contains("IsVip"));
  int told = 0;
  events->GetObservablePassReceived("Spring_0")->Subscribe(*events, [&] { ++told; });
  CHECK_FALSE(events->GetObservablePassReceived("Easter_0"));

  // Refused at first because the pass is not VIP, accepted after SetPassVip, and refused again
  // because step 3 is taken by then.
  CHECK_FALSE(events->AcceptPassReward("Spring_0", 3, true));
  events->SetPassVip("Spring_0");
  CHECK(events->AcceptPassReward("Spring_0", 3, true));
  CHECK_FALSE(events->AcceptPassReward("Spring_0", 3, true));
  CHECK(told > 0);

  const auto step = events->GetLobbyEventData("Spring_0")->GetCurrentRewardStep();
  int reached = -1;
  step.Subscribe(*events, [&](int value) { reached = value; });
  // The subscriber hears the present step at once, before any points change.
  CHECK(reached == 0);
  events->AddEventPoint("Spring_0", 10);
  CHECK(reached == 1);
  events->UseEventPoint("Spring_0", 15);
  // 10 - 15 = -5: the points may go below zero, and PassStepOf treats that as 0.
  CHECK(events->GetEventPoint("Spring_0").Get() == -5);
}

TEST_CASE_FIXTURE(EventWorld, "the shop of an event") {
  const auto events = New<LobbyEventLocal>();
  for (const std::string key : {"Daily", "Daily", "Ever"}) events->PurchaseItem("Easter_0", key);
  clock.Move(TimeSpan::Days(1));
  CHECK(events->GetPurchaseCount("Easter_0", "Daily") == 0);
  CHECK(events->GetPurchaseCount("Easter_0", "Ever") == 1);

  const DateTime now = AppUtils::GetGameTime();
  for (const std::string key : {"A", "B"}) {
    events->SetShopProgresses("Easter_0", Record(New<LobbyEventShopGroup>(key, now, now)));
  }
  CHECK(events->GetNextShopGroupKey("Easter_0", "A") == "B");
  // B is the last group, and the search doesn't start over at A.
  CHECK_FALSE(events->GetNextShopGroupKey("Easter_0", "B"));
  events->SetShopGroupOpened("Easter_0", "A", 2);
  events->SetShopGroupOpened("Easter_0", "A", 1);
  CHECK(events->GetShopGroupData("Easter_0", "A")->OpenType == 2);
}

TEST_CASE_FIXTURE(EventWorld, "a story event from its start to its end") {
  const auto event = New<EventDataLocal>();
  CHECK(event->TryFinishEvent() == 0);
  event->SetEvent(*GDEDataManager::Get<GDELocalEventData>("Lemon"), 1200);
  const DateTime start = AppUtils::GetGameTime();
  clock.Move(TimeSpan::Hours(72));
  // Exactly at the end the run is still on; the smallest step of the clock after it ends it.
  CHECK(event->IsProgress());
  clock.Move(TimeSpan(1));
  CHECK_FALSE(event->IsProgress());
  CHECK(event->CheckGetReward());
  event->ExpandEndTime(30);
  // The run is already over here, so the 30 minutes count from now and not from the planned end.
  CHECK(event->EndTime.Get() == AppUtils::GetGameTime() + TimeSpan::Minutes(30));

  event->Level.Set(7);
  event->TryAddCustomKey("Puzzle", 3);
  CHECK(event->CheckCustomKeyValue("Puzzle", 3));
  CHECK(event->TryFinishEvent() == 1200);
  CHECK_FALSE(event->ContainsCustomKey("Puzzle"));
  CHECK(event->GetPastCompleteCount("Lemon") == 1);
  CHECK(event->DetailLocals["Lemon"].StartTime == start);
  const auto& lemon = *GDEDataManager::Get<GDELocalEventData>("Lemon");
  CHECK(event->GetRestBefore(lemon) == TimeSpan::Hours(24));
  clock.Move(-TimeSpan::Days(300));  // it was ahead
  // The finish now lies 300 days ahead. Without the special case for that, the player would wait
  // 301 days.
  CHECK(event->GetRestBefore(lemon) == TimeSpan());
  event->SetMaxLevel("Lemon", 5);
  CHECK(event->GetMaxLevel("Lemon") == 7);
  CHECK(event->GetMaxLevel("Fortress") == 1);

  event->SetEvent(*GDEDataManager::Get<GDELocalEventData>("Fortress"), 0);
  // Level is still the 7 set above, since TryFinishEvent resets Exp and nothing in this test
  // derives the level from it. 7 is the highest of Fortress, so its run is over although its hour
  // has just begun.
  CHECK(event->CheckGetReward());  // at its highest level it is over
  CHECK_FALSE(event->IsProgress());
}

}  // namespace
}  // namespace Vestra
