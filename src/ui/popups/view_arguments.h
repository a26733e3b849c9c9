#pragma once

#include <any>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/counted.h"

namespace Vestra {

// What a popup is opened with, by position. The caller may give fewer values than the popup knows.
//   ShowView("ItemInfo", itemType, true);
//   const bool fromBoard = arguments.Get(1, false);
class ViewArguments {
 public:
  ViewArguments() = default;
  template <class... T>
  static ViewArguments Of(const T&... values) {
    ViewArguments arguments;
    (arguments.values_.push_back(Kept(values)), ...);
    return arguments;
  }

  std::size_t Size() const { return values_.size(); }

  // The fallback when there is none of that type at this place.
  template <class T>
  T Get(std::size_t place, T fallback = {}) const {
    if (place >= values_.size()) return fallback;
    if constexpr (requires { typename T::Target; }) {
      const auto* object = std::any_cast<platform::Ptr<platform::Counted>>(&values_[place]);
      auto* wanted = object ? dynamic_cast<typename T::Target*>(object->Get()) : nullptr;
      return wanted ? T(*wanted) : fallback;
    } else {
      const T* value = std::any_cast<T>(&values_[place]);
      return value ? *value : fallback;
    }
  }

 private:
  template <class T>
  static std::any Kept(const T& value) {
    if constexpr (std::is_base_of_v<platform::Counted, T>) {
      return platform::Ptr<platform::Counted>(const_cast<T&>(value));
    } else if constexpr (requires { typename T::Target; }) {
      return platform::Ptr<platform::Counted>(value);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
      return std::string(std::string_view(value));
    } else {
      return value;
    }
  }

  std::vector<std::any> values_;
};

}  // namespace Vestra
