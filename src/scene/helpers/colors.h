#pragma once

#include <string>
#include <string_view>

#include "platform/object/math.h"

// Colours as texts write them.
namespace Vestra::AppUtils {

platform::Color GetColorFromHtmlString(
    std::string_view text);  // "#316b1f" or a name; white when it is neither
std::string GetHtmlStringFromColor(const platform::Color& color);  // "316B1F"

// The beginning of a coloured part of a text.
std::string GetTextMeshProColor(const platform::Color& color);
std::string GetTextMeshProColor(std::string_view text);  // six digits

}  // namespace Vestra::AppUtils
