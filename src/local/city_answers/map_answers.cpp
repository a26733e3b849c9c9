#include "local/city.h"

// How much of the map is open.
namespace Vestra {

using namespace platform;

namespace {

JsonObject OpenLocation(LocalCity& city, const JsonObject& question) {
  city.Section("locations").Set(question.GetNonEmptyString("location"), JsonObject());
  return {{"success", true},
          {"entities", JsonObject()},
          {"notReadyBuildings", JsonObject()},
          {"readyBuildings", JsonObject()}};
}

const CityAnswers answers{
    {"OpenLocation", OpenLocation},
};

}  // namespace
}  // namespace Vestra
