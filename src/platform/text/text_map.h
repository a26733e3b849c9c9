#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

namespace platform {

struct TextHash : std::hash<std::string_view> {
  using is_transparent = void;
};

// Values by text, found by any kind of text without a copy of it.
template <class T>
using TextMap = std::unordered_map<std::string, T, TextHash, std::equal_to<>>;

}  // namespace platform
