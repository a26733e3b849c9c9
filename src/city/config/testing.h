#pragma once

#include <algorithm>

#include "city/config/languages/language.h"
#include "platform/data/json_object.h"
#include "platform/files/files.h"
#include "platform/text/format.h"
#include "platform/text/texts.h"

namespace Ostrel {

// The texts of a language as they were written, before the build fills their gaps with English. `game` is
// "lang" for the city's and "terms" for those of the merge game.
inline platform::JsonObject AuthoredTexts(Language language, std::string_view game = "lang") {
  const std::string stem =
      platform::InSmallAscii(platform::Format("{}_{}", game, platform::ToText(language)));
  const platform::JsonObject texts;
  for (const std::string& file : platform::FilesIn("content/texts")) {
    if (file != stem + ".json" && !file.starts_with(stem + "_")) continue;
    const auto written = platform::JsonObject::Parse(platform::ReadFile("content/texts/" + file));
    for (const auto& [key, text] : written[platform::ToText(language)].AsObject()) texts.Set(key, text);
  }
  return texts;
}

inline bool HasText(std::string_view key) {
  static const platform::JsonObject texts = AuthoredTexts(Language::English);
  constexpr std::string_view mobile = "_MOBILE";
  if (key.ends_with(mobile)) key.remove_suffix(mobile.size());
  return texts.Contains(key) || texts.Contains(std::string(key).append(mobile));
}

}  // namespace Ostrel
