#include "local/city.h"

// How much of the map is open.
namespace Vestra {

using namespace platform;

namespace {

JsonObject BuyExpansion(LocalCity& city, const JsonObject& question) {
  city.List(question.GetBool("extra", false) ? "expansionsExtra" : "expansions")
      .Add(question.GetNonNullInt("expansion_id"));
  return {};
}

JsonObject OpenLocation(LocalCity& city, const JsonObject& question) {
  city.Section("locations").Set(question.GetNonEmptyString("location"), JsonObject());
  return {{"success", true},
          {"entities", JsonObject()},
          {"notReadyBuildings", JsonObject()},
          {"readyBuildings", JsonObject()}};
}

const CityAnswers answers{
    {"BuyExpansion", BuyExpansion},
    {"OpenLocation", OpenLocation},
};

}  // namespace
}  // namespace Vestra
