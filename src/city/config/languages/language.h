#pragma once

#include <string>

#include "platform/object/enum.h"

namespace Ostrel {

// Saves, servers and the names of files know these.
ENUM(Language, English, French, German, Russian, Spanish, Italian, Portuguese, Turkish, Arabic, Chinese,
     Japanese, Korean, Longlish, ChineseTraditional, Dutch);

// Chinese, Japanese and Korean: written without spaces between the words.
constexpr bool IsWithoutSpaces(Language language) {
  return language == Language::Chinese || language == Language::ChineseTraditional ||
         language == Language::Japanese || language == Language::Korean;
}

std::string GetAssetName(Language language);              // "lang_english.json.zip"
std::string_view GetMergeLanguage(Language language);     // the merge game's name for it; empty for none
std::string_view GetLocaleByLanguage(Language language);  // "pt_BR"; empty for none
Language GetDeviceLanguage();
// Longlish is for developers: texts as long as they can become.
bool IsCanSwitchToLanguage(Language language);

namespace LangIconFileResolver {
std::string GetIconFileName(Language language);
std::string_view GetIconFileNameOnly(Language language);
}  // namespace LangIconFileResolver

namespace LangNameKeyResolver {
std::string_view GetKey(Language language);
}

}  // namespace Ostrel
