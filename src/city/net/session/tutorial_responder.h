#pragma once

#include <optional>

#include "platform/data/json_object.h"

namespace Ostrel {

// Plays the city's server for the first steps of the tutorial. It knows only what they ask.
namespace TutorialResponder {

// Of a whole envelope, also of a batch. Empty when there is no answer.
platform::JsonObject ParseRequestJsonObject(const platform::JsonObject& requestJsonObject);
std::optional<platform::JsonObject> GetResponseByMethod(const platform::JsonObject& dataObj);

}  // namespace TutorialResponder

}  // namespace Ostrel
