/*
 * Plays a newcomer who puts up houses, gathers rent, hands in orders and clears away what the game
 * brings up in between. The longer deeds lean on Settles, which asks Follows and then Closes, turn
 * by turn, until neither has anything to do. LayOutTown writes the streets and castles that PutsUp
 * and CollectsRent count on, so its coordinates and scene ids must agree with theirs.
 */
#include "journeys/kit/novice.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/board.h"
#include "journeys/kit/city.h"
#include "journeys/kit/reach.h"
#include "journeys/kit/screen.h"
#include "merge/quests/quest_controller.h"
#include "platform/scenes/scene.h"
#include "platform/text/texts.h"
#include "platform/ui/controls/input_field.h"
#include "savedata/tables/quest_tables.h"
#include "ui/popups/ui_view_controller.h"

namespace Journeys {

using namespace platform;
using namespace Ostrel;
using Vestra::UIViewController;
using Vestra::Vector2i;

namespace {

constexpr int firstCastle = 100, castle = 75;

std::vector<Ptr<Entity>> Sites(int entityId) { return OwnCity().Entities.GetEntitiesById(entityId); }

}  // namespace

// The streets take scene ids 1 to 48, 24 cells each, and so stay below the castles' 100. Castle i
// stands at x = 122 + 4 * i: three of them come to 122, 126 and 130.
void Novice::LayOutTown(const JsonObject& city, int castles) {
  constexpr int road = 1001, west = 120, east = 144;
  city.Set("entities", JsonArray());
  city.Set("notReadyBuildings", JsonObject());
  city.Set("productions", JsonObject());
  int sceneId = 0;
  for (const int y : {111, 115}) {
    for (int x = west; x < east; ++x) PutEntity(city, road, ++sceneId, {x, y});
  }
  const JsonObject ready;
  for (int i = 0; i < castles; ++i) {
    PutEntity(city, castle, firstCastle + i, {west + 2 + 4 * i, 109});
    ready.Set(std::to_string(firstCastle + i), JsonObject{{"sceneId", firstCastle + i}});
  }
  city.Set("readyBuildings", ready);
}

// --- What opens a feature

const Entity& Novice::PutsUp(int entityId) {
  TakesFromShop(*this, *TheDataBase().GetEntityData(entityId));
  WaitsUntil("it is in his hand", [] { return IsWithinReach(Named("Buttons/Ok")); });
  Waits(1);  // the camera goes there
  // Row 113 lies between the streets at 111 and 115. The first house goes to x = 121, the second
  // to 125.
  const Vector2i plot{121 + 4 * plots_++, 113};
  LookAt(plot);
  Waits(0.5f);
  Taps(Cell(plot));
  Waits(0.5f);
  Taps(Named("Buttons/Ok"));
  WaitsUntil("it stands", [&] { return !Sites(entityId).empty(); });
  return *Sites(entityId).front();
}

void Novice::Builds(int entityId) {
  const Entity& site = PutsUp(entityId);
  Settles();
  Finishes(site);
}

void Novice::Finishes(const Entity& site) {
  const auto& building = *site.As<BuildingEntity>();
  while (!building.IsBuildingFinished()) {
    // Read before the tap, since the wait needs the old number to see that it has grown.
    const int step = building.CurrentBuildStepNumber();
    TapsOn(site);
    WaitsUntil("the step is done", [&] { return building.CurrentBuildStepNumber() > step; });
    Waits(1);
    Settles();
  }
}

void Novice::ReachesLevel(int level) {
  while (TheProfile().Level->Value.Get() < level) {
    CollectsRent();
    Settles();
  }
}

void Novice::CollectsRent() {
  // With three castles the calls take 100, 101 and 102; the fourth finds no 103, lets time pass
  // and begins again at 100. collected_ becomes 1 there, because castle 100 is taken in that same
  // call.
  Ptr<Entity> due = OwnCity().Entities.TryGetEntityBySceneId(firstCastle + collected_++);
  if (!due) {
    LetsPass(TimeSpan::Minutes(241));  // then all rents are due again
    collected_ = 1;
    due = OwnCity().Entities.TryGetEntityBySceneId(firstCastle);
    if (!due) Raise("this town has no castle");
  }
  TapsOn(*due);
  Waits(3);
}

// And all that come before it.
void Novice::HandsIn(int order) {
  const auto& orders = Vestra::TheOrders();
  while (!orders.IsQuestClear(order)) {
    const auto& open = orders.GetOpenedIds();
    // The first open order of type "Main" that asks for items. The choice is made anew each round,
    // until the wanted order itself is clear.
    const auto next = std::ranges::find_if(open, [](int id) {
      const auto row = Vestra::QuestData::GetData(id);
      return row->Type == "Main" && !row->NeedItem.empty();
    });
    if (next == open.end()) Raise("no order leads to {}", order);
    const int id = *next;
    FetchesNeedsOf(*this, *Vestra::QuestData::GetData(id));
    Taps("Deliver");
    WaitsUntil("it is handed in", [&] { return orders.IsQuestClear(id); });
    Settles();
  }
}

// --- What it brings

void Novice::Settles() {
  constexpr int patience = 80;
  int quiet = 0;
  // Three quiet turns in a row are needed, as a window may come a moment after the last one has
  // gone; one busy turn sets the count back to 0. Turns 0 to 80 are played, then it fails.
  for (int turn = 0; quiet < 3; ++turn) {
    if (turn > patience) {
      Looks("stuck");
      FAIL("this does not end: ", DescribeLesson(), "\n", DescribeScreen());
    }
    quiet = Follows() || Closes() ? 0 : quiet + 1;
    Waits(0.7f);
  }
}

// What is pointed at, by either game.
bool Novice::Follows() {
  if (const auto button = ButtonPointedAt()) {
    TapsAtOnce(*button);
    return true;
  }
  if (!TheTutorials().IsActive()) return false;
  Looks(DescribeLesson());
  const bool hasHole = TheTutorials().Hole->Object().IsActive();
  // In a friend's town he is to find houses that need help, and he has seen enough.
  if (const auto skip = PlaceWithinReach(Named("Buttons/Skip")); skip && !hasHole && TheMap().IsFriend) {
    TapsAtOnce(*skip);
    return true;
  }
  TapsAtOnce(hasHole ? MiddleOfHole() : Vector2(270, 480));
  Waits(0.3f);
  // Looked up only after the tap and a short wait, since the tap itself may select the field.
  if (const auto field = EventSystem::Selected(); field && field->Find<InputField>()) Types("Anna");
  return true;
}

bool Novice::Closes() {
  const auto touches = [this](const Target& answer) {
    const auto place = PlaceWithinReach(answer);
    if (place) TapsAtOnce(*place);
    return place.has_value();
  };
  // These two come before the check below, so they are answered even when no window or view is
  // reported open.
  if (touches(Named("Box/OK")) || touches(Named("Talk/Skip"))) return true;
  if (!TheWindows().IsAnyWindowOpen() && UIViewController::Instance->IsEmpty()) return false;
  for (const char* answer : {"Collect", "Go on", "Later", "Skip"}) {
    if (touches(answer)) return true;
  }
  // None of the known answers is in reach. It returns true whatever comes of this, so Settles
  // looks again.
  PressesBack();
  return true;
}

std::string Novice::DescribeLesson() const {
  const auto step = TheTutorials().CurrentStep();
  const auto window = TheWindows().CurrentWindow();
  return Format("{} in {}", step ? ClassNameOf(*step) : "no lesson",
                window ? ClassNameOf(*window) : "no window");
}

}  // namespace Journeys
