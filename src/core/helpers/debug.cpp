/*
 * Reduces a source path to its bare name: "src/core/debug.cpp" becomes "debug".
 */
#include "core/helpers/debug.h"

namespace Vestra {

std::string_view DebugConsole::GetFileName(std::string_view filePath) {
  // Without a separator find_last_of gives npos, and adding 1 wraps to 0, so nothing is cut.
  filePath.remove_prefix(filePath.find_last_of("/\\") + 1);
  return filePath.substr(0, filePath.rfind('.'));
}

}  // namespace Vestra
