#pragma once

#include <string>

#include "platform/data/json_object.h"

namespace Ostrel::Utils {

// Fills the places of a text: "[count|# building|# buildings]". Each names a value and may give a text for
// one and for many, or for one, few, many and none; "#" in it is the number. Words go into the form that the
// place asks for; "[building|inside]" begins a name small, as inside a sentence. "[\(]" and the like are
// letters that would mean something else.
//
// With isSimpleType the parameter itself is the value of every place, else it is an object with a member for
// each.
std::string FormatString(std::string_view data, const platform::JsonValue& param, bool isSimpleType);

// The text when there are no values for it.
std::string WithoutPlaces(std::string text);

}  // namespace Ostrel::Utils
