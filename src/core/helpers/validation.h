#pragma once

#include <map>
#include <ranges>
#include <string>

#include "platform/object/counted.h"
#include "platform/object/errors.h"

namespace Vestra {

// A table that content fills: its keys and values stand in the template as any other map.
template <class K, class V>
using UnitySerializedDictionary = std::map<K, V>;

// Whether what content should have filled holds no missing or destroyed object.
class GameValidor {
 public:
  template <class T>
  static bool Valid(const platform::Ref<T>& object) {
    return static_cast<bool>(object);
  }
  template <class T>
  static bool Valid(const platform::Ptr<T>& object) {
    return object && !object.HasEnded();
  }
  template <std::ranges::range T>
  static bool Valid(const T& all) {
    for (const auto& element : all) {
      if (!Valid(element)) return false;
    }
    return true;
  }
  template <class K, class V>
  static bool Valid(const std::map<K, V>& all) {
    return Valid(std::views::values(all));
  }
  template <std::ranges::range T>
  static bool ValidCount(const T& all, int count) {
    return std::ranges::distance(all) == count && Valid(all);
  }
};

}  // namespace Vestra

namespace Ostrel {

// Configuration data is missing or contradicts itself.
class ConfigsException : public platform::Error {
 public:
  using Error::Error;
  static constexpr std::string_view Name = "ConfigsException";
};

// Something is wrong in the user interface.
class UiException : public platform::Error {
 public:
  using Error::Error;
  static constexpr std::string_view Name = "UiException";
};

// One of the two.
class ConfigsOrUiException : public platform::Error {
 public:
  using Error::Error;
};

}  // namespace Ostrel
