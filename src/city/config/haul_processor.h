#pragma once

#include <optional>
#include <string>

#include "platform/loop/task.h"

namespace Ostrel {

// Delivers the configuration files of the city.
class HaulProcessor {
 public:
  // The text in a zipped file: "lang_english.json.zip" holds "lang_english.json". None when there is no such
  // file.
  static platform::Task<std::optional<std::string>> RequestZip(std::string name);
};

}  // namespace Ostrel
