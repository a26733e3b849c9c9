#include <cstdlib>

#include "city/economy/level.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/newcomer.h"
#include "merge/quests/quest_controller.h"

using namespace Journeys;

namespace {

int NumberIn(const char* variable, int otherwise) {
  const char* const text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

int OrdersDone() {
  return static_cast<int>(Vestra::QuestController::Instance->GetCompletedIds().Get().size());
}
int CityLevel() { return Ostrel::ProfileController::Instance->Level->Value.Get(); }

}  // namespace

// LEVEL=10 plays further, and ORDERS=80 through all orders.
TEST_CASE_FIXTURE(Newcomer,
                  "newcomer: the first tutorial leads to the board, where no order keeps him stuck") {
  Begins({.isNew = true, .getsCityTutorial = true, .seed = NumberIn("SEED", 1)});
  PassesFirstTutorial();
  const int level = NumberIn("LEVEL", 1), orders = NumberIn("ORDERS", 10);
  PlaysUntil([&] { return CityLevel() >= level && OrdersDone() >= orders; });
  Reports();
}
