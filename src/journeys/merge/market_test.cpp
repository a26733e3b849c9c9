#include <algorithm>

#include "journeys/kit/board.h"
#include "merge/quests/quest_controller.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/quests.h"

namespace Journeys {
namespace {

using namespace platform;
using namespace Vestra;

bool IsOrdered(int order) { return TheOrders().GetOpenedIds().Contains(order); }

TEST_CASE_FIXTURE(Player, "market: when the garden is awake the neighbours order for ever") {
  constexpr int first = 1940;
  std::vector ring{first};
  const auto next = [&] { return QuestData::GetData(ring.back())->CompleteOpenQuest.front(); };
  Begins({.level = 12, .ordersUpTo = 1790, .save = [](UserData& save) {
            LayOut(save, {ItemType::dasao_gongju_05, ItemType::qingjieji_03});
          }});
  CHECK((IsOrdered(first) && IsOrdered(1800) && IsOrdered(1870)));
  GoesToBoard(*this);
  Looks("board");
  Taps(Named("QuestButton"));
  Sees("The garden market");
  Waits(1);
  Looks("list");
  PressesBack();
  Taps("Deliver");
  while (next() != first) {
    ring.push_back(next());
    WaitsUntil("the next one orders", [&] { return IsOrdered(ring.back()); });
    TheOrders().CompleteQuest_Force(ring.back());
  }
  WaitsUntil("it begins anew", [] { return IsOrdered(first); });

  // The game ended before the next one was opened, and brings a new order to the ring.
  TheSave().Quest->Opened.Remove(first);
  TheSave().Quest->Completed.Remove(ring[1]);
  Restarts();
  CHECK(IsOrdered(first));
  CHECK(std::ranges::count_if(ring, IsOrdered) == 1);
}

TEST_CASE_FIXTURE(Player,
                  "market: a garden that has heard a later part of its story first is told the rest") {
  Begins({.ordersUpTo = 1060, .save = [](UserData& save) {
            for (const int order : {1080, 1100, 1120}) save.Quest->Completed.Add(order);
            save.Quest->Opened.Remove(1080);
          }});
  GoesToBoard(*this);
  for (const int order : {1070, 1090, 1110, 1130, 1150}) {
    WaitsUntil("the next part begins", [&] { return IsOrdered(order); });
    TheOrders().CompleteQuest_Force(order);
  }
  WaitsUntil("the flower garden opens", [] { return IsOrdered(1170) && IsOrdered(1180); });
  Restarts();  // a forced order is not saved at once
  Taps("Collect");
}

}  // namespace
}  // namespace Journeys
