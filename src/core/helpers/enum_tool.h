#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "platform/object/enum.h"

namespace Vestra {

// The texts of enumerations, which much of the merge game uses as keys: of sounds, pictures, shop entries,
// events.
class EnumTool {
 public:
  // Ascending, negative ones last; always the same list.
  template <platform::NamedEnum T>
  static const std::vector<T>& AllValues() {
    static const std::vector<T> all = [] {
      std::vector<T> values = platform::ValuesOf<T>();
      std::ranges::sort(values, {}, [](T value) { return static_cast<std::uint32_t>(value); });
      return values;
    }();
    return all;
  }

  // Its name, or its number when it has none. The text lasts as long as the program.
  template <platform::NamedEnum T>
  static std::string_view ToEnumString(T value) {
    const std::string_view name = platform::NameOf(value);
    return name.empty() ? NumberText(static_cast<std::int64_t>(value)) : name;
  }
  template <platform::NamedEnum T>
  static std::string_view GetEnumString(T value) {
    return ToEnumString(value);
  }

  // Only names count, never numbers.
  template <platform::NamedEnum T>
  static std::optional<T> Parse(std::string_view value, bool ignoreCase) {
    for (const T candidate : AllValues<T>()) {
      if (IsEqual(ToEnumString(candidate), value, ignoreCase)) return candidate;
    }
    return {};
  }

 private:
  static std::string_view NumberText(std::int64_t number);
  static bool IsEqual(std::string_view a, std::string_view b, bool ignoreCase);
};

}  // namespace Vestra
