/*
 * Checks the built-in tables for the order of the story and of the seasons. For the story it
 * searches all orders that can open while a given one is never done; if a later order is still
 * reached, the player could see it too early. It also checks that no order can stay closed for
 * good, and that events and their passes follow each other in time.
 */
#include <algorithm>
#include <set>

#include "core/collections/sequences.h"
#include "platform/loop/world.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/static_tables.h"

// What the tables tell must be true in whatever order a player lives through it.
namespace Vestra {

using namespace platform;

namespace {

// Whether some way through the orders leads to one of them while the other is still undone.
bool ComesEarly(int order, int forerunner) {
  // Holds each order that can be opened at all, beginning with 1000. Orders never leave it, so the
  // result does not depend on the sequence in which they are done.
  std::set<int> open{1000};
  // Whatever is open counts as done, except the forerunner, which may open but never gets
  // finished.
  const auto isDone = [&](int id) { return id != forerunner && open.contains(id); };
  // Runs until a pass adds nothing, since an order may be opened by one that stands further down
  // the table. With sizes 1, 3, 3 it compares 0 with 1, then 1 with 3, then stops at 3 with 3.
  for (std::size_t known = 0; std::exchange(known, open.size()) != open.size();) {
    for (const GDEQuestData& row : GDEDataManager::GetAllItems<GDEQuestData>()) {
      if (!isDone(row.Id)) continue;
      for (const int next : row.CompleteOpenQuest) {
        // Being named by a finished order is not enough: all that the next one waits for must be
        // done. One that waits for nothing opens at once.
        if (std::ranges::all_of(
                GDEDataManager::Get<GDEQuestData>(std::to_string(next))->NeedCompleteQuestToOpen, isDone))
          open.insert(next);
      }
    }
  }
  return open.contains(order);
}

}  // namespace

TEST_CASE_FIXTURE(World, "no order speaks of what is yet to be done") {
  DataLoad::InitFromResources();
  static constexpr struct {
    // Each pair is the order that has to be done first, then the one whose text relies on it.
    int forerunner, order;
    std::string_view because;
  } story[] = {{1070, 1100, "lilies need a pond"},
               {1120, 1150, "tea is served when the kiosk is found"},
               {1170, 1210, "a bed blooms once it is weeded"},
               {1220, 1230, "the clock strikes in the hall that the key opens"},
               {1220, 1240, "where the picture hangs as well"},
               {1260, 1270, "the fish sits in the basin that is found first"},
               {1260, 1280, "and so does the robin"},
               {1270, 1290, "its face is free before it is washed"},
               {1330, 1340, "the pump works once it is mended"},
               {1320, 1340, "and nothing holds the water back"},
               {1320, 1420, "which makes the guests wet"},
               {1260, 1430, "water needs a basin"},
               {1330, 1430, "a pump"},
               {1350, 1430, "and an open valve"},
               {1440, 1450, "the lemon trees stand behind the thicket"},
               {1480, 1500, "lemons are pressed in a clean press"},
               {1500, 1510, "lemonade is made before it gets company"},
               {1500, 1520, "and before it is sold"},
               {1540, 1550, "the well is dug before its crank is forged"},
               {1600, 1610, "the prize is won at the fair"},
               {1620, 1630, "the maze has a keeper, who has the key"},
               {1620, 1640, "and nobody is lost in it before"},
               {1650, 1660, "the arrows are found before they point wrong"},
               {1740, 1750, "the box lies under the hollow stone"},
               {1750, 1760, "and the letter in the box"}};
  for (const auto& [forerunner, order, because] : story)
    CHECK_FALSE_MESSAGE(ComesEarly(order, forerunner), order, " can come before ", forerunner, ", but ",
                        because);
  // If the search never got beyond its start, all the checks above would pass for nothing. Here it
  // has to reach 1620 with 1600 undone.
  CHECK(ComesEarly(1620, 1600));  // the search does find ways

  for (const GDEQuestData& row : GDEDataManager::GetAllItems<GDEQuestData>()) {
    // An order is opened only by finishing one that names it. If it waits for two and just one of
    // them names it, finishing the other last would never open it, so each of them has to name it.
    for (const int before : row.NeedCompleteQuestToOpen) {
      const auto forerunner = GDEDataManager::Get<GDEQuestData>(std::to_string(before));
      CHECK_MESSAGE(Contains(forerunner->CompleteOpenQuest, row.Id), "when ", before, " is the last that ",
                    row.Id, " waits for, it stays closed");
    }
  }
}

TEST_CASE_FIXTURE(World, "the garden has one season at a time") {
  DataLoad::InitFromResources();
  DateTime last;
  for (const GDELobbyEventData& event : GDEDataManager::GetAllItems<GDELobbyEventData>()) {
    // Relies on the rows standing in order of time. A start at the very moment the last one ends
    // fails too.
    CHECK_MESSAGE(event.GetPointStartDate() > last, event.Key, " begins before the one above it is over");
    // The shop of an event may close later than its points end, so the later of both counts.
    last = std::max(event.GetPointEndDate(), event.GetShopEndDate());
  }
  for (const GDESeasonPassData& pass : GDEDataManager::GetAllItems<GDESeasonPassData>()) {
    // A pass may fill the whole time in which its event gives points, but not reach beyond it.
    CHECK(pass.GetStartDate() >= pass.LobbyEvent->GetPointStartDate());
    CHECK(pass.GetEndDate() <= pass.LobbyEvent->GetPointEndDate());
  }
}

}  // namespace Vestra
