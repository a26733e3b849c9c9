#pragma once

#include <string_view>

#include "platform/data/json_object.h"
#include "platform/text/texts.h"
#include "telemetry/report.h"

namespace Ostrel {

// Reads one row of what the server keeps. The game goes on without one that it can't read, and the developers
// hear of it. The server keeps it, for a game that can.
template <class F>
void ReadRow(std::string_view list, const platform::JsonValue& row, F read) {
  try {
    read();
  } catch (...) {
    Vestra::Report::Error(std::current_exception(),
                          platform::Format("\"{}\" has an unreadable row {}", list, row.ToJson()));
  }
}

}  // namespace Ostrel
