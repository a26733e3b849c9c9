#pragma once

#include <span>

#include "platform/object/format.h"

namespace platform {

using PlaceValue = internal::FormatValue;

// Texts of the content with places for values: "{0} of {1:N0}", "{0:00}:{1:D2}", "{0,5}". "{{" is a brace. A
// place without a value, a brace that stands alone and an unknown form raise.
std::string FillPlaces(std::string_view text, std::span<const PlaceValue> values);

template <class... Values>
std::string Fill(std::string_view text, const Values&... values) {
  if constexpr (sizeof...(Values) == 0) {
    return FillPlaces(text, {});
  } else {
    const PlaceValue all[] = {PlaceValue(values)...};
    return FillPlaces(text, all);
  }
}

// A value as a text without a place: 1.5, 3, True.
void AppendValue(std::string& text, const PlaceValue& value);

}  // namespace platform
