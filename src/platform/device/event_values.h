#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "platform/loop/time.h"

namespace platform {

// A value that goes out with an event.
using EventValue =
    std::variant<std::monostate, std::string, int, std::int64_t, float, double, bool, DateTime>;

// "True" and "False" for a truth, nothing for a missing value.
std::string TextOf(const EventValue& value);

// Names and values in the order in which they were set; one that is set again moves to the end.
class EventValues {
 public:
  using Entry = std::pair<std::string, EventValue>;

  EventValues() = default;
  EventValues(std::initializer_list<Entry> entries) : entries_(entries) {}

  void Set(std::string_view name, EventValue value);
  void Clear() { entries_.clear(); }
  const EventValue* Find(std::string_view name) const;
  bool IsEmpty() const { return entries_.empty(); }
  std::size_t Size() const { return entries_.size(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }

  std::string Text() const;  // "name=value, other=value"
  bool operator==(const EventValues&) const = default;

 private:
  std::vector<Entry> entries_;
};

}  // namespace platform
