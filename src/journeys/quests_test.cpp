/*
 * Plays the town's story quests through the quest window and then looks at what a restart has
 * kept. The visible texts drive each journey, while the quest manager and the save are read at the
 * end, so a result counts once it has been stored.
 */
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "journeys/player.h"
#include "savedata/document/user_data.h"

using namespace platform;
using namespace Journeys;

namespace {

// Asks for the instance on each call, so nothing stale is left over from before a restart.
Ostrel::QuestManager& PlayersQuests() { return *Ostrel::ProfileController::Instance->QuestManager; }

// The town has its office and its first cottage: the gardener asks for three rents.
void AfterFirstCottage(const JsonObject& profile) {
  // The array is a handle into the profile, so adding to it changes the given town.
  const JsonArray complete = profile["quests"].AsObject()["complete"].AsArray();
  for (const int id : {201, 101}) complete.Add(id);
}

}  // namespace

TEST_CASE_FIXTURE(Player, "quests: a new town begins its story") {
  Begins();
  Taps(Named("QuestButton"));
  Sees("A plan for the town");
  Waits(1);
  Looks("overview");
  Taps(Named("Main/More"));
  Sees("A town needs a plan, and a plan needs an office.");
  Waits(1);
  Looks("story");
  PressesBack();
  SeesNo("A plan for the town");
  Restarts();
  CHECK(PlayersQuests().FindActiveQuest(201));
}

TEST_CASE_FIXTURE(Player, "quests: a task is skipped for diamonds, and its quest pays once") {
  Begins({.coins = 100, .diamonds = 10, .city = AfterFirstCottage});
  Taps(Named("QuestButton"));
  Sees("Knock, knock");
  Waits(1);
  Looks("list");
  Taps(Named("Marks/More"));
  Waits(1);
  Looks("side quest");
  Taps(Named("Buttons/Skip"));
  Sees("Three rents and three cups of tea.");
  Waits(1);
  Looks("complete");
  Taps("Collect");
  Waits(4);
  Restarts();
  CHECK(PlayersQuests().IsQuestFinished(401));
  // 100 + 60 = 160; a reward paid twice would make 220.
  CHECK(Vestra::UserData::Instance->GetGold() == 160);
  CHECK(Vestra::UserData::Instance->GetJewel() == 7);
}

TEST_CASE_FIXTURE(Player, "quests: the reward is kept by one who quits before he has collected it") {
  Begins({.coins = 100, .diamonds = 10, .city = AfterFirstCottage});
  Taps(Named("QuestButton"));
  Taps(Named("Buttons/Skip"));
  Sees("Collect");
  Waits(2);
  // He quits with "Collect" on the screen but untouched, so the 60 coins must have been booked
  // before that button is pressed.
  Restarts();
  CHECK(PlayersQuests().IsQuestFinished(401));
  CHECK(Vestra::UserData::Instance->GetGold() == 160);
  Taps(Named("QuestButton"));
  Sees("A town needs a bakery");
}
