#pragma once

#include "platform/content/terms.h"
#include "platform/object/places.h"

// Texts of the merge game: translations of terms, with values in their places.
namespace Vestra::AppUtils {

bool CheckI2Key(std::string_view key);
bool CheckI2Key(std::string_view key, std::string_view language);

// A key without translation shows itself in red, and a translation that does not fit its values stays as it
// is; the log tells of both.
std::string FormatTerm(std::string_view key, std::string_view language,
                       std::span<const platform::PlaceValue> values);

void WarnOfMissingTerm(std::string_view key);  // once for each

template <class... Values>
std::string I2FormatByLanguage(std::string_view key, std::string_view language, const Values&... values) {
  return FormatTerm(key, language, platform::PlaceValues(values...));
}
template <class... Values>
std::string I2Format(std::string_view key, const Values&... values) {
  return FormatTerm(key, platform::Terms::Language(), platform::PlaceValues(values...));
}

// The price of a subscription is one a week.
std::string GetSubscriptionLocalization(std::string_view productId, std::string_view price);

}  // namespace Vestra::AppUtils
