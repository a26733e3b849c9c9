/*
 * Takes the newcomer through side requests and trips to other places. A trip runs from Travels
 * through SailsTo and Explores to Digs, and then he is brought home. The counters favours_ and
 * trips_ outlive a call, so the next one tries another request or island. He acts by touches and
 * waits, and reads from the game's own state whether a step worked.
 */
#include <algorithm>

#include "city/config/ground/locations_db.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/obstacle_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "journeys/kit/city.h"
#include "journeys/kit/newcomer.h"
#include "journeys/kit/reach.h"
#include "platform/text/texts.h"

// What the townsfolk ask on the side, and what lies beyond the town.
namespace Journeys {

using namespace platform;
using namespace Ostrel;
using Vestra::Vector2i;

// He hands in what he has. Else he lets the list show him how one of them goes, each time another.
void Newcomer::DoesFavours() {
  constexpr Vector2 low{270, 250}, high{270, 500};
  constexpr int longestList = 6;
  const Named handIn{"Buttons/Use"}, help{"Buttons/Help"};
  GoesToCity();
  TouchesOn(Named("QuestButton"));
  Waits(1);
  // The remainder gives 0 to 5 pulls, so the seventh call starts at the top again. A request that
  // can be handed in stops the pulling early.
  for (int pulls = favours_++ % longestList; pulls > 0 && !IsWithinReach(handIn); --pulls) Pulls(low, high);
  if (!TouchesOn(handIn)) TouchesOn(help);
  Waits(1);
  GoesToCity();
  FinishesSites();
}

void Newcomer::Travels() {
  static constexpr std::string_view islands[] = {"Valley", "Sands", "Winter", "Highlands"};
  GoesToCity();
  lastTrip_ = DateTime::Now();
  // The rota moves on even when the island is out of reach, and lastTrip_ is set before, so a
  // failed voyage costs him the turn too.
  if (!SailsTo(islands[trips_++ % std::size(islands)])) return GoesToCity();
  ++visits_[std::string(TheMap().CurrentLocation->Id)];
  Explores();
  if (!IsWithinReach(Named("HomeButton"))) GoesToCity();  // something else lies over the place
  if (TheMap().CurrentLocation->Id != LocationData::def && !IsWithinReach(Named("HomeButton")) &&
      !SailsTo("Town"))
    FAIL("he finds no way home from ", TheMap().CurrentLocation->Id);
  GoesToCity();
}

// Whether he has arrived.
bool Newcomer::SailsTo(std::string_view island) {
  const std::string from(TheMap().CurrentLocation->Id);
  TouchesOn(Named("MapWindowButton"));
  Waits(2.5f);
  TouchesOn(Named(Format("{}/Island", island)));
  Waits(1);
  if (!IsWithinReach("Go there")) return false;
  TouchesOn("Go there");
  // A loaded map alone proves nothing, since it may still be the old one; the id must differ as
  // well. After thirty tries of a second each he gives up.
  for (int second = 0; second < 30; ++second) {
    Waits(1);
    if (TheMap().IsLoaded && TheMap().CurrentLocation->Id != from) return true;
  }
  return false;
}

// He builds what can be built there, and digs as long as his strength lasts.
void Newcomer::Explores() {
  const auto looksRound = [this] {
    for (int tries = 0; tries < 4 && Answers(true, tries); ++tries) Waits(0.5f);
  };
  Waits(3);
  looksRound();
  for (const auto& building : Buildings()) {
    // The number of steps bounds the touches, so a site that doesn't get on can't hold him here.
    for (int step = 0; step < building->BuildStepsCount() && !building->IsBuildingFinished(); ++step) {
      TouchesBuilding(*building);
      looksRound();
    }
  }
  if (TheMap().ExpeditionCharacter) Digs();
}

std::string Newcomer::DescribeTrips() const {
  std::string all = Format(", trips {}", trips_);
  for (const auto& [place, count] : visits_) all += Format(", to {} {}", place, count);
  return all;
}

void Newcomer::Digs() {
  constexpr std::size_t asFarAsHeSees = 12;
  const auto strength = [] { return TheProfile().ExpeditionEnergy->Value(); };
  const Vector2i here = TheMap().ExpeditionCharacter->GetPosition();
  std::vector<Ref<Entity>> obstacles;
  for (const auto& entity : OwnCity().EntitiesOnCurLoc()) {
    if (entity->As<ObstacleEntity>()) obstacles.push_back(*entity);
  }
  std::ranges::sort(obstacles, {}, [&](const auto& one) {
    return Vector2i::Distance(here, one->IsometricData->Position());
  });
  // They are sorted by now, so the twelve nearest to where the character first stood remain. The
  // order isn't renewed as it moves.
  obstacles.resize(std::min(obstacles.size(), asFarAsHeSees));
  for (const auto& obstacle : obstacles) {
    // At most two touches for one obstacle, then up to eight seconds for it to go. The reference
    // is tested each time because the obstacle may vanish meanwhile.
    for (int touch = 0; touch < 2 && obstacle && strength() > 0; ++touch) TouchesBuilding(*obstacle);
    for (int second = 0; second < 8 && obstacle; ++second) Waits(1);
  }
}

}  // namespace Journeys
