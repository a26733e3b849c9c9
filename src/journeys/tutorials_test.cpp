#include "city/economy/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/feature_windows/shop/shop_tiles.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/track_code.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/screen.h"
#include "journeys/player.h"
#include "savedata/document/user_data.h"
#include "ui/screens/screen_controller.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TutorialController;

namespace {

constexpr int townHall = 1, office = 303;

bool IsGuided() { return TutorialController::Instance->IsActive(); }
Ostrel::Entity& Owned(int entityId) { return *Ostrel::CityOf(false).GetEntityByEntityId(entityId); }

struct Pupil : Player {
  void HearsWelcome() {
    Sees("Good morning, Mayor!");
    Waits(0.5f);
    Looks("welcome");
    for (int page = 0; page < 4; ++page) Taps("Go on");
  }
  void WaitsForHole(std::string_view picture) {
    WaitsUntil("the hole is shown", [] { return TutorialController::Instance->Hole->Object().IsActive(); });
    Waits(0.6f);
    Looks(picture);
  }
  void TapsShownBuilding(int entityId) {
    WaitsForHole(Format("building {}", entityId));
    Taps(Footprint(Owned(entityId)));
  }
  // The only one that the mask leaves free.
  void TapsShownOffer() {
    WaitsForHole("offer");
    Taps(Named("Buttons/Buy"));
  }
  void PlacesOffice() {
    Sees("Open the shop!");
    WaitsForHole("shop button");
    TapsAtOnce(Named("WarehouseButton"));
    Taps(Named("ShopButton"));
    Sees("Build it!");
    TapsShownOffer();
    WaitsForHole("placing");
    Taps(Named("Buttons/Ok"));
  }
};

}  // namespace

TEST_CASE_FIXTURE(Pupil, "tutorials: the first start leads from the welcome to the board") {
  Begins({.isNew = true, .getsCityTutorial = true});
  std::vector<int> codes;
  const auto listener = New<Ostrel::TutorialSteps>();
  Ostrel::ProfileController::Instance->EventManager->OnTutorStepEnd.Add(
      listener, [told = &codes](Ostrel::TrackCode code) { told->push_back(static_cast<int>(code)); });
  HearsWelcome();
  TapsShownBuilding(townHall);
  PlacesOffice();
  TapsShownBuilding(office);
  CHECK(Owned(office).IsometricData->Position() == Vestra::Vector2i(134, 112));
  Taps(Named("Buttons/Collect"));
  for (const char* words : {"what the town needs next", "Tap it once more"}) {
    Sees(words);
    WaitsForHole(words);
    Taps(Vector2{270, 500});
  }
  Sees("Come and see!");
  WaitsForHole("board button");
  Taps(Named("ButtonBoardMain"));
  WaitsUntil("the board is shown", [] {
    return Vestra::ScreenController::Instance->ScreenState().Get() == Vestra::ScreenState::MissionGame;
  });
  listener->Untie();
  CHECK(codes == std::vector{50, 51, 52, 53,  62,  63,  66,  67,  68,  69, 70,
                             71, 80, 81, 130, 131, 132, 133, 134, 135, 999});
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
}

TEST_CASE_FIXTURE(Pupil, "tutorials: who quits during the first start gets on") {
  Begins({.isNew = true, .getsCityTutorial = true});
  HearsWelcome();
  TapsShownBuilding(townHall);
  Sees("Open the shop!");
  Restarts();
  HearsWelcome();
  PlacesOffice();
  WaitsForHole("office");
  Restarts();
  Waits(1);
  CHECK_FALSE(IsGuided());
  CHECK(CanSee(Named("QuestButton")));
}
