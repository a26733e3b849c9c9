/*
 * Prepares a city in which a lesson will start, and then goes through that lesson. The static
 * functions write into the saved city before play: which quests are done, what is owned, what is
 * half built. The others act in the running game and wait for the hole before they tap, or for the
 * tutorial to end.
 */
#include "journeys/kit/pupil.h"

#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/mayor.h"
#include "platform/data/json_object.h"
#include "platform/text/format.h"

namespace Journeys {

using namespace platform;
using Ostrel::TheTutorials;

void Pupil::IsPast(const JsonObject& city, std::initializer_list<int> quests) {
  for (const int id : quests) city["quests"].AsObject()["complete"].AsArray().Add(id);
}

// Completes 100 to 499 and three more ids, except the open ones: with one of these left open, 402
// are added.
void Pupil::IsPastAllBut(const JsonObject& city, const std::set<int>& open) {
  std::vector<int> quests{1001, 1002, 10135};
  for (int id = 100; id < 500; ++id) quests.push_back(id);
  for (const int id : quests)
    if (!open.contains(id)) IsPast(city, {id});
}

void Pupil::Owns(const JsonObject& city, int entityId, bool isStored) {
  // The scene ids are fixed, so a city has room for one placed entity and one stored.
  const int sceneId = isStored ? 901 : 900;
  PutEntity(city, entityId, sceneId, {133, 112}, isStored);
  city["readyBuildings"].AsObject().Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}});
}

void Pupil::IsBuilding(const JsonObject& city, int entityId, Vestra::Vector2i cell) {
  Mayor::Add(city, entityId, cell);
  const std::string site = std::to_string(Mayor::addedId);
  // A site must be listed as unfinished only, so its entry moves from one list to the other and
  // starts at step 0.
  city["readyBuildings"].AsObject().Remove(site);
  city["notReadyBuildings"].AsObject().Set(site,
                                           JsonObject{{"sceneId", Mayor::addedId}, {"currentBuildStep", 0}});
}

bool Pupil::IsGuided() { return TheTutorials().IsActive(); }
Ostrel::Entity& Pupil::Owned(int entityId) { return *Ostrel::OwnCity().GetEntityByEntityId(entityId); }

void Pupil::WaitsForHole(std::string_view picture) {
  WaitsUntil("the hole is shown", [] { return TheTutorials().Hole->Object().IsActive(); });
  Waits(0.6f);
  Looks(picture);
}

void Pupil::TapsIntoHole(std::string_view picture) {
  WaitsForHole(picture);
  Taps(MiddleOfHole());
}

void Pupil::TapsShownBuilding(int entityId) {
  WaitsForHole(Format("building {}", entityId));
  Taps(Footprint(Owned(entityId)));
}

void Pupil::IsLetGo() {
  WaitsUntil("the tutorial is over", [] { return !IsGuided(); });
}

void Pupil::HasHadEnough() {
  Taps(Vector2{20, 940});
  IsLetGo();
}

void Pupil::FinishesSite() {
  const auto& site = *Mayor::Added().As<Ostrel::BuildingEntity>();
  // Counts from 0, as IsBuilding leaves the site. With three steps it waits for the numbers 1, 2
  // and 3 in turn, so no tap comes before the last one has worked.
  for (int step = 0; step < site.BuildStepsCount(); ++step) {
    LookAt(site.IsometricData->Position());
    Taps(Footprint(site));
    WaitsUntil("the step is done", [&] { return site.CurrentBuildStepNumber() > step; });
  }
}

}  // namespace Journeys
