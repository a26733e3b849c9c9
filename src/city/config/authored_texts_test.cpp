/*
 * Checks the authored texts from both sides: what the sources and screens ask for must exist in
 * English, and translations must fit the English texts. FindKeysWithoutText scans files as plain
 * text for quoted keys, while PlacesIn compares the gaps that values are put into. The posts and
 * residents in content/local carry their languages within each entry, so CheckLanguagesIn walks
 * that JSON itself. Files are read by relative paths, so the tests have to run from the project's
 * root.
 */
#include <doctest/doctest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "city/config/testing.h"
#include "platform/data/faults.h"
#include "platform/draw/text/arabic.h"

// Compares the texts of the city with the code and the screens that ask for them.
using namespace platform;
using namespace Ostrel;

namespace {

// A "#" with six or eight hexadecimal digits, such as #FFFFFF, is a colour and not a key.
bool IsColor(std::string_view word) {
  return (word.size() == 7 || word.size() == 9) && word.find_first_not_of("#0123456789ABCDEF") == word.npos;
}

// Whole keys in quotes. Those that are put together from an id are checked with the rows of the tables.
void FindKeysWithoutText(std::string_view source, std::string_view file, Problems& problems) {
  for (std::size_t at = 0; (at = source.find("\"#", at)) != source.npos;) {
    // Steps from the quote to the "#", so the key and its reported place begin there, and the next
    // search starts behind this quote.
    const std::size_t end = source.find_first_not_of("#_0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ", ++at);
    const std::string_view key = source.substr(at, end - at);
    // A key is whole if the closing quote follows directly. One that ends with "_", like
    // "#BUILDING_", is only the beginning of a key that gets an id later.
    const bool isWhole = key.size() > 1 && source[end] == '"' && !key.ends_with('_') && !IsColor(key);
    // On the first line rfind finds nothing, and adding 1 to npos gives 0, the start of the text.
    const std::size_t line = source.rfind('\n', at) + 1;
    // The space after the slashes keeps web addresses from counting as comments.
    const bool isInComment = source.substr(line, at - line).contains("// ");
    if (isWhole && !isInComment && key != "#NO_TAG" && !HasText(key)) {
      problems.push_back(Format("{} there is no text {}", PlaceInText(source, at, file), key));
    }
  }
}

// The names of the values that a text takes: "n" of "[n|# day|# days]".
std::set<std::string> PlacesIn(const std::string& text) {
  // A set, because a translation may name the places in another order or use one of them twice.
  std::set<std::string> places;
  for (std::size_t at = 0; (at = text.find('[', at)) != text.npos;) {
    const std::size_t end = text.find_first_of("|]", ++at);
    places.insert(text.substr(at, end - at));
  }
  return places;
}

}  // namespace

TEST_CASE("every key that the code or a screen names has an English text") {
  Problems problems;
  // Of the four strings only #OKAY is a fault: #OK has a text, #BUILDING_ is a beginning and
  // #FFFFFF a colour. Its "#" is the 19th character.
  FindKeysWithoutText(R"(Loc("#OK") + Loc("#OKAY") + "#BUILDING_" + "#FFFFFF")", "sample.cpp", problems);
  // Empties the list, so the scan of the real files starts without the sample's fault.
  REQUIRE(std::exchange(problems, {}) == Problems{"sample.cpp:1:19 there is no text #OKAY"});

  for (const char* folder :
       {"src", "content/templates", "content/scenes", "content/local", "content/tutorial"}) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
      const std::string path = entry.path();
      // Tests are left out, as they name keys on purpose that do not exist, like the sample above.
      if (entry.is_directory() || path.ends_with("_test.cpp") || path.ends_with(".md")) continue;
      FindKeysWithoutText(ReadFile(path), path, problems);
    }
  }
  for (const std::string& problem : problems) FAIL_CHECK(problem);
}

TEST_CASE("a translation has the keys and the places of the English texts, and is shaped only once") {
  const JsonObject english = AuthoredTexts(Language::English);
  REQUIRE_FALSE(AuthoredTexts(Language::Arabic).IsEmpty());
  for (const Language language : ValuesOf<Language>()) {
    for (const auto& [key, text] : AuthoredTexts(language)) {
      INFO(ToText(language), " ", key);
      // Only keys that English lacks fail here; texts missing from German or Arabic are found by
      // the last test.
      REQUIRE(english.Contains(key));
      CHECK(PlacesIn(text.AsText()) == PlacesIn(english[key].AsText()));
      // Shaping a text that is shaped already would spoil it, so the result must no longer ask for
      // it.
      CHECK_FALSE(NeedsShaping(ShapeArabic(text.AsText())));
    }
  }
}

// Returns how many texts there are.
static int CheckLanguagesIn(const JsonValue& content) {
  int texts = 0;
  if (content.Kind() == JsonKind::Array) {
    for (const JsonValue& value : content.AsArray()) texts += CheckLanguagesIn(value);
  } else if (content.Kind() == JsonKind::Object) {
    const JsonObject object = content.AsObject();
    for (const auto& [_, value] : object) texts += CheckLanguagesIn(value);
    // An object with "en" is a text and needs the other languages too; one without it only passes
    // on the count of what it holds.
    if (!object.Contains("en")) return texts;
    ++texts;
    for (const char* language : {"de", "ar"})
      CHECK_MESSAGE(object.Contains(language), language, " ", content.ToJson());
  }
  return texts;
}

TEST_CASE("the game's own post and its residents speak every language that it does") {
  for (const char* file : {"mails", "guilds", "population"}) {
    INFO(file);
    // A count of 0 would mean that nothing was compared, so it fails.
    CHECK(CheckLanguagesIn(JsonObject::Parse(ReadFile(Format("content/local/{}.json", file)))) > 0);
  }
}

TEST_CASE("every English text has its German and Arabic one") {
  for (const char* game : {"lang", "terms"}) {
    const JsonObject english = AuthoredTexts(Language::English, game);
    // Without any English texts the loops below would pass without a check.
    REQUIRE_FALSE(english.IsEmpty());
    for (const Language language : {Language::German, Language::Arabic}) {
      const JsonObject texts = AuthoredTexts(language, game);
      for (const auto& [key, text] : english)
        CHECK_MESSAGE(texts.Contains(key), ToText(language), " lacks ", game, " ", key);
    }
  }
}
