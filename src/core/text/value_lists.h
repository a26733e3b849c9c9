#pragma once

#include <optional>
#include <type_traits>

#include "platform/data/json.h"

namespace Vestra::Extensions {

// "3;5;8" with ';' gives 3, 5 and 8. None for an empty text; a piece that is no T raises.
template <class T>
std::optional<std::vector<T>> StringToAnyTypeArray(std::string_view str, char split) {
  if (str.empty()) return {};
  std::vector<T> values;
  for (std::size_t start = 0; start <= str.size();) {
    const std::size_t end = std::min(str.find(split, start), str.size());
    const std::string_view piece = str.substr(start, end - start);
    if constexpr (std::is_same_v<T, std::string>) {
      values.emplace_back(piece);
    } else {
      values.push_back(platform::FromJson<T>(piece));
    }
    start = end + 1;
  }
  return values;
}

}  // namespace Vestra::Extensions
