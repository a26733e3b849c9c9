#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace Ostrel::Utils {

// A text that ships with the program, by its name in content/resources. None when there is no such text.
std::optional<std::string> LoadTextResource(std::string_view name);

// Where only this program keeps files, and what it can make again.
std::string GetAndroidFriendlyFilesPath();
std::string GetAndroidFriendlyCachePath();

bool IsNullOrWhiteSpace(std::string_view value);

// All that are equal to the item; false when there was none.
template <class T>
bool RemoveFromQueue(const T& item, std::deque<T>& q) {
  return std::erase(q, item) > 0;
}

}  // namespace Ostrel::Utils
