/*
 * Keeps named values in a plain list, where order matters more than fast lookup, and writes them
 * as text for the journal.
 */
#include "platform/device/event_values.h"

#include <algorithm>

#include "platform/text/format.h"
#include "platform/text/texts.h"

namespace platform {

std::string TextOf(const EventValue& value) {
  return std::visit(
      [](const auto& held) -> std::string {
        using T = std::decay_t<decltype(held)>;
        if constexpr (std::is_same_v<T, std::monostate>) return {};
        if constexpr (std::is_same_v<T, std::string>) return held;
        // A bool is an arithmetic type too, so this branch must return before the next one formats
        // it as a number.
        if constexpr (std::is_same_v<T, bool>) return held ? "True" : "False";
        if constexpr (std::is_arithmetic_v<T>) return Format("{}", held);
        if constexpr (std::is_same_v<T, DateTime>) return ToText(held);
      },
      value);
}

void EventValues::Set(std::string_view name, EventValue value) {
  // Erasing and appending, instead of overwriting, moves the name to the end: a, b becomes b, a
  // when a is set again.
  std::erase_if(entries_, [name](const Entry& entry) { return entry.first == name; });
  entries_.emplace_back(name, std::move(value));
}

// The pointer leads into the list, so it must not be used after the next Set or Clear.
const EventValue* EventValues::Find(std::string_view name) const {
  const auto found = std::ranges::find(entries_, name, &Entry::first);
  return found == entries_.end() ? nullptr : &found->second;
}

std::string EventValues::Text() const {
  return Joined(entries_, ", ", [](const auto& entry) { return entry.first + "=" + TextOf(entry.second); });
}

}  // namespace platform
