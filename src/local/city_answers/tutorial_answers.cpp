#include "city/tutorials/track_code.h"
#include "local/city/city.h"

namespace Vestra {

using namespace platform;

namespace {

// With the town hall on the map he could not buy it again, and would be stuck in a second round.
JsonObject UpdateTutorialStep(LocalCity& city, const JsonObject& question) {
  using enum Ostrel::TrackCode;
  const auto step = static_cast<Ostrel::TrackCode>(question.GetNonNullInt("step"));
  city.List("tutorialSteps").Add(static_cast<int>(step));
  if (step == set_administratoin_finished || step == first_start_tutor_passed)
    city.Profile().Set("new_player", false);
  return {};
}

// The first thing that a new player does is to finish it.
void LayOutFirstSite(LocalCity& city) {
  const JsonObject site = ServerContent("first_site.json");
  const JsonArray entities = city.List("entities");
  if (!city.Profile().GetBool("new_player", false) ||
      FindIn(entities, "entityId", site.GetNonNullInt("entityId")))
    return;
  int sceneId = 1;
  for (const JsonValue& other : entities)
    sceneId = std::max(sceneId, other.AsObject().GetNonNullInt("sceneId") + 1);
  site.Set("sceneId", sceneId);
  entities.Add(site);
  city.Section("notReadyBuildings")
      .Set(std::to_string(sceneId), JsonObject{{"sceneId", sceneId}, {"currentBuildStep", 0}});
}

const SessionSteps tutorialSteps{{"first site", LayOutFirstSite}};
const CityAnswers tutorialAnswers{{"UpdateTutorialStep", UpdateTutorialStep}};

}  // namespace
}  // namespace Vestra
