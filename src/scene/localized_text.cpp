/*
 * Looks up the translation of a key, fills values into it and returns something that can be shown
 * even when that fails. FormatTerm does the work, and a missing term or a failed filling is logged
 * on the way.
 */
#include "scene/localized_text.h"

#include <set>

#include "platform/object/errors.h"
#include "scene/game_log.h"

namespace Vestra::AppUtils {

using namespace platform;

namespace {

std::string Listed(std::span<const PlaceValue> values) {
  std::string text;
  for (const PlaceValue& value : values) {
    if (!text.empty()) text += ", ";
    AppendValue(text, value);
  }
  return text;
}

}  // namespace

bool CheckI2Key(std::string_view key) { return Terms::Find(key); }
bool CheckI2Key(std::string_view key, std::string_view language) { return Terms::Find(key, language); }

// Views show their texts again and again.
void WarnOfMissingTerm(std::string_view key) {
  // Lives as long as the program and is shared by all callers. The language is no part of it, so a
  // key missing in two languages is told once.
  static std::set<std::string, std::less<>> told;
  if (told.contains(key)) return;
  told.emplace(key);
  platform::LogWarning("there is no translation of {}", key);
}

std::string FormatTerm(std::string_view key, std::string_view language, std::span<const PlaceValue> values) {
  const std::string* const translation = Terms::Find(key, language);
  // An empty translation counts as missing here, although CheckI2Key finds such a key.
  if (!translation || translation->empty()) {
    WarnOfMissingTerm(key);
    return std::string("<color=red>").append(key).append("</color>");
  }
  try {
    return FillPlaces(*translation, values);
  } catch (const platform::Error&) {
    Error(Fill("I2Format Exception {0} {1}", *translation, Listed(values)));
    LogException(std::current_exception());
    return *translation;
  }
}

std::string GetSubscriptionLocalization(std::string_view productId, std::string_view price) {
  // The match is by part of the name and minds upper and lower case.
  return productId.contains("subscription") ? I2Format("SubscriptionPriceInfo_Week", price)
                                            : std::string(price);
}

}  // namespace Vestra::AppUtils
