#include "local/city.h"

// What the city asks while it starts. It waits for these without a limit.
namespace Vestra {

using namespace platform;

namespace {

JsonObject GetRecommendedFriends(LocalCity&, const JsonObject&) {
  const JsonObject limits{{"OUTGOING_REQUEST_DAY_LIMIT", 4}, {"INCOMING_REQUEST_PENDING_LIMIT", 4}};
  const JsonObject requests{{"incoming", JsonObject()}, {"outgoing", JsonObject()}, {"limit", limits}};
  return {{"info", JsonObject()}, {"recommended", JsonArray()}, {"requests", requests}};
}

JsonObject GetEncouragements(LocalCity&, const JsonObject&) {
  return {{"origins", JsonArray()}, {"encouragements", JsonArray()}};
}

const CityAnswers answers{
    {"Friend\\GetRecommendedFriends", GetRecommendedFriends},
    {"Encouragement\\GetEncouragements", GetEncouragements},
};

}  // namespace
}  // namespace Vestra
