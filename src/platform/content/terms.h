#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/stream/event.h"

namespace platform {

// The texts of the screens by their terms. A language's files, content/texts/terms_english*.json, are read
// when it is first asked for.
class Terms {
 public:
  // What a language lacks is there in English. Null: there is no such term.
  static const std::string* Find(std::string_view term) { return Find(term, Language()); }
  static const std::string* Find(std::string_view term, std::string_view language);
  // Adds to what is there: {"English": {"Button_Close": "Close"}}.
  static void Add(std::string_view json, std::string_view file = {});

  static std::vector<std::string_view> Languages();  // those that have texts
  static std::string_view Language();                // English at first
  static std::string_view LanguageCode();
  static bool IsRightToLeft() { return LanguageCode() == "ar"; }
  // A name that no language has changes nothing.
  static void SetLanguage(std::string_view name);
  static Event<>& LanguageChanged();
  // The name that the language has here: "Chinese (Simplified)" for "Chinese/Simplified". Empty for none.
  static std::string_view SupportedLanguage(std::string_view name);
};

}  // namespace platform
