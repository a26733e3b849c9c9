#include "core/helpers/enum_tool.h"

#include <cctype>
#include <map>

namespace Vestra {

std::string_view EnumTool::NumberText(std::int64_t number) {
  static auto& texts = *new std::map<std::int64_t, std::string>;
  return texts.try_emplace(number, std::to_string(number)).first->second;
}

bool EnumTool::IsEqual(std::string_view a, std::string_view b, bool ignoreCase) {
  if (!ignoreCase) return a == b;
  return std::ranges::equal(
      a, b, {}, [](unsigned char c) { return std::tolower(c); },
      [](unsigned char c) { return std::tolower(c); });
}

}  // namespace Vestra
