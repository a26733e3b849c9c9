#include "app/main_controller.h"
#include "journeys/player.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

namespace Journeys {
namespace {

using namespace Vestra;

UserData& Save() { return *UserData::Instance; }

struct Unlucky : Player {
  void GoesOnWith(const char* button) {
    Waits(1);
    Looks("told");
    Taps(button);
    const auto hasLoaded = [] { return MainController::Instance && MainController::Instance->IsGameLoaded; };
    WaitsUntil("the game has loaded", hasLoaded, 40);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Unlucky,
                  "lost files: who loses his town is told first, and the other game's save is kept") {
  Begins({.ordersUpTo = 1060, .coins = 77});
  FindsDamaged("servers/city.json");
  Sees("Your town can't be read", 30);
  GoesOnWith("Begin anew");
  CHECK(Save().GetGold() == 77);  // as a new player has here
  bool isKept = false;
  for (const std::string& name : platform::FilesIn(platform::Folders().data))
    isKept |= name.find(".former") != std::string::npos;
  CHECK(isKept);
}

TEST_CASE_FIXTURE(Unlucky,
                  "lost files: who loses his friends is told first, and plays on with all the rest") {
  Begins({.ordersUpTo = 1060, .coins = 77});
  FindsDamaged("servers/backend.json");
  Sees("Your friends list can't be read", 30);
  GoesOnWith("Go on");
  CHECK(Save().GetGold() == 77);
  CHECK(Save().Quest->Completed.Contains(1060));
  Restarts();
}

}  // namespace Journeys
