#include <cstdlib>

#include "city/economy/level.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "journeys/kit/newcomer.h"
#include "merge/quests/quest_controller.h"

using namespace Journeys;

namespace {

int NumberIn(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

bool HasLevel(int level) { return Ostrel::TheProfile().Level->Value.Get() >= level; }
bool HasDoneOrder(int id) { return Vestra::TheOrders().IsQuestClear(id); }
bool HasFinishedStory(int id) { return Ostrel::TheQuests().IsQuestFinished(id); }

}  // namespace

// LEVEL=30 LAST_ORDER=1790 LAST_QUEST=150 plays through all that there is, DIARY=1 tells how he gets on. With
// KEEP=folder he keeps his files there at each level and tenth order, and FILES=folder/level_10_orders_60
// goes on from them.
TEST_CASE_FIXTURE(Newcomer, "newcomer: he plays as the game hints, and nothing keeps him stuck") {
  if (const char* const files = std::getenv("FILES")) {
    GoesOnFrom(files);
  } else {
    Begins({.isNew = true, .getsCityTutorial = true, .seed = NumberIn("SEED", 1)});
    PassesFirstTutorial();
  }
  const int level = NumberIn("LEVEL", 4), order = NumberIn("LAST_ORDER", 1090),
            quest = NumberIn("LAST_QUEST", 119);
  PlaysUntil([&] { return HasLevel(level) && HasDoneOrder(order) && HasFinishedStory(quest); });
  Reports();
}
