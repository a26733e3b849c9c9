#include "journeys/player.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "scene/scene_game.h"

using namespace platform;
using namespace Journeys;
using namespace Vestra;

static void Ask(int group) {
  SceneGame::Instance()->dialogueManager->StartDiaglogue(group).OwnedBy(Process());
}

TEST_CASE_FIXTURE(Player, "dialogues: the first one is typed, leads on by its answer, and plays once") {
  Begins();
  Ask(100);
  Sees("Oh! You must");
  CHECK_FALSE(CanSee("from next door."));
  Taps(Named("Touch"));
  CHECK(CanSee("from next door."));
  Taps("Skip");  // as far as the choice
  Taps("Is it safe?");
  Sees(Named("Line/Next"));
  Taps(Named("Touch"));
  Sees("there are thorns");
  Taps("Skip");
  WaitsUntil("it is over", [] { return !DialogueController::IsProgress(); });

  Restarts();
  Ask(100);
  CHECK_FALSE(DialogueController::IsProgress());
}
