#include "journeys/kit/translated.h"

#include <algorithm>
#include <cstdlib>

#include "city/config/languages/localization.h"
#include "city/config/testing.h"
#include "local/city/city.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/window.h"
#include "platform/files/key_value_file.h"
#include "platform/text/texts.h"

namespace Journeys {

using namespace platform;

namespace {

struct Pair {
  std::string english, translated;
};

Ostrel::Language LanguageOf(const std::string& name) {
  Ostrel::Language language{};
  if (!FromName(name, language)) Raise("there is no language {}", name);
  return language;
}

std::vector<Pair> ReadPairs() {
  std::vector<Pair> pairs;
  const Ostrel::Language language = LanguageOf(PlayedLanguage());
  for (const char* game : {"lang", "terms"}) {
    const JsonObject translated = Ostrel::AuthoredTexts(language, game);
    for (const auto& [key, text] : Ostrel::AuthoredTexts(Ostrel::Language::English, game)) {
      if (translated.Contains(key)) pairs.push_back({text.AsText(), translated[key].AsText()});
    }
  }
  const JsonObject guilds = Vestra::ServerContent("guilds.json");
  for (const char* said : {"greetings", "answers"}) {
    for (const JsonValue& line : guilds[said].AsArray()) {
      if (line.Kind() == JsonKind::Object)
        pairs.push_back({line.AsObject().GetText("en"), Vestra::InGameLanguage(line)});
    }
  }
  return pairs;
}

// The longest piece between the places that the game fills.
std::string FixedPart(std::string_view text) {
  std::string_view longest;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = std::min(text.find_first_of("[{<", at), text.size());
    if (end - at > longest.size()) longest = text.substr(at, end - at);
    at = std::min(text.find_first_of("]}>", end), text.size() - 1) + 1;
  }
  return ShapeArabic(Trimmed(longest));  // as it stands on the screen
}

}  // namespace

std::string PlayedLanguage() {
  const char* const language = std::getenv("IN_LANGUAGE");
  return language ? language : "English";
}

void ChoosePlayedLanguage() {
  if (PlayedLanguage() == "English") return;
  const Ostrel::Language language = LanguageOf(PlayedLanguage());
  Preferences().Set(Ostrel::Localization::SAVE_LANG_KEY, static_cast<int>(language));
  Preferences().Set("Localize", Ostrel::GetMergeLanguage(language));
}

std::vector<std::string> Translated(std::string_view words) {
  if (PlayedLanguage() == "English") return {};
  static const std::vector<Pair> pairs = ReadPairs();
  constexpr std::size_t telling = 5;  // letters: "Level" of "Level 3"
  std::vector<std::string> same, containing, filled;
  for (const auto& [english, translated] : pairs) {
    const std::string part = FixedPart(translated), englishPart = FixedPart(english);
    if (part.empty()) continue;
    if (english == words) same.push_back(part);
    if (english.contains(words)) containing.push_back(part);
    if (englishPart.size() >= telling && words.contains(englishPart)) filled.push_back(part);
  }
  return !same.empty() ? same : !containing.empty() ? containing : filled;
}

Vector2 AsRead(Vector2 pixel) {
  return Terms::IsRightToLeft() ? Vector2(Window::Size().x - pixel.x, pixel.y) : pixel;
}

}  // namespace Journeys
