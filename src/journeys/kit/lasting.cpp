#include "journeys/kit/lasting.h"

#include <map>

#include "city/config/goods/items_db.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/quest_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/garden.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Journeys {

using namespace platform;
using Ostrel::TheBingo;
using Ostrel::TheInventory;
using Ostrel::TheProfile;
using Ostrel::TheQuests;
using Vestra::TheSave;

namespace {

struct Lasting {
  const char* name;
  std::string (*read)();
};

std::string FreeNumbersOfBingo() {
  const Ostrel::BingoController& bingo = TheBingo();
  std::string numbers;
  if (bingo.MainBingoStatus() != Ostrel::MainBingoStatus::Playing) return numbers;
  for (const auto letter : Ostrel::BingoLetters)
    numbers += Joined(bingo.Table->FreeNumbers(letter), " ") + "; ";
  return numbers;
}

// Not what comes and goes by the clock: bubbles, and what is being made or opened.
std::string Boards() {
  std::string text;
  for (const auto& [ident, board] : TheSave().DictBoardLocals) {
    text += Format("{}:", NameOf(ident));
    for (const auto& column : board->BoardItems) {
      for (const auto& item : column) text += item ? " " + ToText(item->ItemType) : " -";
    }
    text += Format(" and {} more; ", board->Stack.Size());
  }
  return text;
}

std::string Items() {
  std::map<int, int> counts;
  for (const auto& item : TheInventory().Items()) counts[item.Data->Id] = item.Count;
  std::string text;
  for (const auto& [id, count] : counts) text += Format("{} of {}; ", count, id);
  return text;
}

constexpr Lasting all[] = {
    {"city's name", [] { return TheProfile().CityName; }},
    {"city", CityPlan},
    {"level", [] { return std::to_string(TheSave().Level.Get()); }},
    {"experience", [] { return std::to_string(TheSave().Exp.Get()); }},
    {"coins", [] { return std::to_string(TheSave().GetGold()); }},
    {"diamonds", [] { return std::to_string(TheSave().GetJewel()); }},
    {"material", [] { return std::to_string(TheProfile().GetCurrencyCount(Ostrel::AwardType::material)); }},
    {"items", Items},
    {"garden", GardenLooks},
    {"quests done", [] { return Joined(TheQuests().FinishedQuests, " "); }},
    {"bingo card", FreeNumbersOfBingo},
    {"boards", Boards},
    {"orders done", [] { return Joined(TheSave().Quest->Completed, " "); }},
};

}  // namespace

LastingState TakeLastingState() {
  LastingState state;
  for (const Lasting& lasting : all) state[lasting.name] = lasting.read();
  return state;
}

}  // namespace Journeys
