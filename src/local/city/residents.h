#pragma once

#include <vector>

#include "platform/data/json_object.h"

// The residents as users of the merge game's backend. What they do follows from the clock, and happens when
// a player looks.
namespace Vestra {

class LocalBackend;

std::vector<platform::JsonObject> ResidentUsers(LocalBackend& backend);  // they move in when first asked for

// They accept his requests after some seconds and send their friends a gift a day; one asks him herself.
void LetResidentsAnswer(LocalBackend& backend, const platform::JsonObject& user);

}  // namespace Vestra
