#pragma once

#include <array>
#include <span>

#include "platform/object/enum.h"
#include "platform/text/format.h"

namespace platform {

using PlaceValue = internal::FormatValue;

// Texts of the content with places for values: "{0} of {1:N0}", "{0:00}:{1:D2}", "{0,5}". "{{" is a brace. A
// place without a value, a brace that stands alone and an unknown form raise.
std::string FillPlaces(std::string_view text, std::span<const PlaceValue> values);

// Values of enumerations are their names. Texts are not copied.
template <class... Values>
std::array<PlaceValue, sizeof...(Values)> PlaceValues(const Values&... values) {
  const auto one = []<class T>(const T& value) {
    if constexpr (NamedEnum<T>) {
      const auto name = NameOf(value);
      return name.empty() ? PlaceValue(value) : PlaceValue(name);
    } else {
      return PlaceValue(value);
    }
  };
  return {one(values)...};
}

template <class... Values>
std::string Fill(std::string_view text, const Values&... values) {
  return FillPlaces(text, PlaceValues(values...));
}

// A value as a text without a place: 1.5, 3, True.
void AppendValue(std::string& text, const PlaceValue& value);

}  // namespace platform
