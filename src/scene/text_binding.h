#pragma once

#include "platform/ui/graphics/text.h"
#include "scene/localized_text.h"
#include "scene/strings.h"

// Texts on the screen that stay right when the player takes another language.
namespace Vestra::AppUtils {

void BindTerm(platform::Text& text, std::string_view key, std::span<const platform::PlaceValue> values);
void FormatBoundTerm(platform::Text& text, std::span<const platform::PlaceValue> values);
void RevealTerm(const platform::Ref<platform::Text>& text, std::string_view key,
                std::span<const platform::PlaceValue> values);
void ShowWithFont(const platform::Ref<platform::Text>& text, std::string value);

template <class... Values>
void I2Format(platform::Text& text, std::string_view key, const Values&... values) {
  BindTerm(text, key, platform::PlaceValues(values...));
}
template <class... Values>
void I2Format(const platform::Ref<platform::Text>& text, std::string_view key, const Values&... values) {
  BindTerm(*text, key, platform::PlaceValues(values...));
}
// Letter by letter.
template <class... Values>
void I2FormatAnimation(const platform::Ref<platform::Text>& text, std::string_view key,
                       const Values&... values) {
  RevealTerm(text, key, platform::PlaceValues(values...));
}
// The term that the text has already, with other values.
template <class... Values>
void I2FormatSetParams(platform::Text& text, const Values&... values) {
  FormatBoundTerm(text, platform::PlaceValues(values...));
}
// A value that is no translation: only its font follows the language.
template <class T>
void I2SetFont(const platform::Ref<platform::Text>& text, const T& value) {
  ShowWithFont(text, StringConcat(value));
}

}  // namespace Vestra::AppUtils
