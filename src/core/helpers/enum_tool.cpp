/*
 * Supplies the number texts and the text comparison behind EnumTool's templates.
 */
#include "core/helpers/enum_tool.h"

#include <cctype>
#include <map>

#include "platform/text/texts.h"

namespace Vestra {

std::string_view EnumTool::NumberText(std::int64_t number) {
  // The map is never freed and its nodes do not move, so views handed out earlier stay valid as it
  // grows.
  static auto& texts = *new std::map<std::int64_t, std::string>;
  return texts.try_emplace(number, std::to_string(number)).first->second;
}

bool EnumTool::IsEqual(std::string_view a, std::string_view b, bool ignoreCase) {
  return ignoreCase ? platform::EqualInAnyCase(a, b) : a == b;
}

}  // namespace Vestra
