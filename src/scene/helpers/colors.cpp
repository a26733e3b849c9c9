/*
 * Turns colours into six hexadecimal digits or an opening colour tag, and reads them back from
 * text; writing leaves out the alpha.
 */
#include "scene/helpers/colors.h"

#include <cmath>

#include "platform/object/places.h"

namespace Vestra {

using namespace platform;

Color AppUtils::GetColorFromHtmlString(std::string_view text) {
  Color color;
  color.Unspell(text);
  return color;
}

std::string AppUtils::GetHtmlStringFromColor(const Color& color) {
  // Clamping keeps each channel to two digits. Half of 255 is 127.5, which rounds to the even 128,
  // or 80.
  const auto byte = [](float channel) { return static_cast<int>(std::nearbyint(Clamp01(channel) * 255)); };
  return Format("{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
}

std::string AppUtils::GetTextMeshProColor(const Color& color) {
  return GetTextMeshProColor(GetHtmlStringFromColor(color));
}
std::string AppUtils::GetTextMeshProColor(std::string_view text) { return Format("<color=#{}>", text); }

}  // namespace Vestra
