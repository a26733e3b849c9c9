#include "city/tutorials/track_code.h"
#include "local/city.h"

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

const CityAnswers tutorialAnswers{{"UpdateTutorialStep", UpdateTutorialStep}};

}  // namespace
}  // namespace Vestra
