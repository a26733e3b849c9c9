#pragma once

#include <algorithm>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/object/enum.h"

// What stands in where somebody gives nothing.
namespace Vestra {

// A callback that does nothing, whatever it is told.
namespace Actions {
inline constexpr auto Empty = [](const auto&...) {};
}

namespace ActionExt {
// Calls what is present. Without it nothing happens, and the result is the type's default.
template <class F, class... Arguments>
auto NotNullCall(const F& action, Arguments&&... arguments)
    -> decltype(action(std::forward<Arguments>(arguments)...)) {
  using Result = decltype(action(std::forward<Arguments>(arguments)...));
  if (action) return action(std::forward<Arguments>(arguments)...);
  if constexpr (!std::is_void_v<Result>) return Result{};
}
}  // namespace ActionExt

namespace EnumHelper {
// In ascending order.
template <platform::NamedEnum T>
std::vector<T> ValuesOf() {
  std::vector<T> values = platform::ValuesOf<T>();
  std::ranges::sort(values);
  return values;
}
}  // namespace EnumHelper

namespace Dummies {
template <class T>
struct Lists {
  static inline const std::vector<T> Empty;
};
}  // namespace Dummies

namespace ArrayHelper {
// Every cell of a table, row by row.
template <class Table, class T>
void Fill(Table& table, const T& value) {
  for (auto& row : table) {
    for (auto& cell : row) cell = value;
  }
}
}  // namespace ArrayHelper

}  // namespace Vestra
