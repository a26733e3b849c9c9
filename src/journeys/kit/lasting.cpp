/*
 * Lists what must be the same before and after a restart, as one flat list of names with numbers.
 * TakeLastingState() begins with the city's name and merges in what each reader in the table `all`
 * returns. The readers look at the running game and its save and share no state, so their order
 * has no meaning as long as the names they make do not meet. CityInGame comes from mirror.cpp, so
 * whatever is mirrored there counts as lasting, too.
 */
#include "journeys/kit/lasting.h"

#include "city/economy/population.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/sea_order_board/sea_order_board_controller.h"
#include "journeys/kit/garden.h"
#include "journeys/kit/mirror.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Journeys {

using namespace platform;
using Ostrel::TheBingo;
using Ostrel::TheProfile;
using Vestra::TheSave;

namespace {

Belongings Bingo() {
  Belongings numbers;
  const Ostrel::BingoController& bingo = TheBingo();
  // Unless a game is being played the list stays empty, and Table is not touched.
  if (bingo.MainBingoStatus() != Ostrel::MainBingoStatus::Playing) return numbers;
  for (const auto letter : Ostrel::BingoLetters) {
    for (const int number : bingo.Table->FreeNumbers(letter)) numbers[Format("free number {}", number)] = 1;
  }
  return numbers;
}

Belongings CaptainsOrders() {
  Belongings orders;
  for (const auto& order : Ostrel::TheSeaOrders().Quests())
    orders[Format("captain's order {}", order->Id)] = 1;
  return orders;
}

Belongings People() {
  const Ostrel::Population& people = *TheProfile().Population;
  return {{"people", people.Current()}, {"room for people", people.Max()}};
}

// Not what comes and goes by the clock: bubbles, and what is being made or opened.
Belongings Boards() {
  Belongings items;
  for (const auto& [ident, board] : TheSave().DictBoardLocals) {
    for (std::size_t x = 0; x < board->BoardItems.size(); ++x) {
      for (std::size_t y = 0; y < board->BoardItems[x].size(); ++y) {
        // An empty cell gives no line. The cell is part of the name, so an item that has moved
        // counts as a change here, while InSave() in mirror.cpp counts by type alone.
        if (const auto& item = board->BoardItems[x][y])
          items[Format("{} at {},{} of {}", ToText(item->ItemType), x, y, NameOf(ident))] = 1;
      }
    }
    items[Format("waiting for room on {}", NameOf(ident))] = static_cast<int>(board->Stack.Size());
  }
  return items;
}

Belongings Orders() {
  Belongings orders;
  for (const int order : TheSave().Quest->Completed) orders[Format("done order {}", order)] = 1;
  return orders;
}

constexpr Belongings (*all[])() = {CityInGame, People, GardenLooks, Bingo, CaptainsOrders, Boards, Orders};

}  // namespace

Belongings TakeLastingState() {
  // The name stands in the key, so a city that lost its name shows up as one line gone and another
  // one come.
  Belongings state{{Format("city called {}", TheProfile().CityName), 1}};
  for (const auto read : all) state.merge(read());
  return state;
}

}  // namespace Journeys
