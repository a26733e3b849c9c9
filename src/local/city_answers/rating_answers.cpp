#include "local/city/city.h"

namespace Vestra {
namespace {

using namespace platform;

// The device remembers that it has asked, but another device asks again.
JsonObject RateApplication(LocalCity& city, const JsonObject&) {
  const JsonObject player = city.Player();
  if (player.GetBool("hasRated", false)) return city.Give({});
  player.Set("hasRated", true);
  return city.Give(ServerContent("rating.json")["awards"].AsArray());
}

const CityAnswers ratingAnswers{{"RateApplication", RateApplication}};

}  // namespace
}  // namespace Vestra
