/*
 * Replaces endings marked by braces with the form that the current language needs. Build turns the
 * table into a map from language to ending to the letter before it, with an InflectionItem at the
 * bottom. InflectExpression finds the marks and asks EndingFor for each, which looks in that map
 * through GetItem. The map and the current grammar are shared by the whole program; an ending the
 * map does not know stays as written, without its braces.
 */
#include "city/config/languages/inflections.h"

#include <map>

#include "city/config/languages/localization.h"
#include "platform/text/text_map.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbInflections;

namespace {

using Inflection = DbInflections::DbInflectionForm;
using DbMode = DbInflections::DbMode;

// The forms of one ending.
class InflectionItem {
 public:
  explicit InflectionItem(std::string baseEnding) : def_(std::move(baseEnding)) {}
  InflectionItem(const Inflection& row, std::string baseEnding)
      : def_(std::move(baseEnding)), mode_(row.Mode) {
    // Forms and values are paired by place, and what is left over in the longer list is ignored.
    for (std::size_t i = 0; i < row.Forms.size() && i < row.FormsValues.size(); ++i) {
      const std::string form = ToText(row.Forms[i]);
      if (!data_.emplace(form, row.FormsValues[i]).second)
        Raise("the ending {} has two forms {}", def_, form);
    }
  }

  // Tries the case asked for, then the main one, then the ending itself: "gen" with "plural" looks
  // for "gen_plural", then "main_plural". The view points into this item.
  std::string_view getForm(std::string_view inf, std::string_view form) const {
    for (const std::string_view kind : {inf, Inflections::MAIN_INFLECTION}) {
      const auto found = data_.find(std::string(kind).append("_").append(form));
      if (found != data_.end()) return found->second;
    }
    return def_;
  }
  // A noun takes gen_singular for 1 and gen_plural for 2, while an adjective takes acc_plural for
  // both. Missing forms fall back as in getForm.
  std::string_view getRussianForm(int index) const {
    if (index == 0) return def_;
    if (mode_ == DbMode::adjective) return getForm("acc", Inflections::FORM_PLURAL);
    return getForm("gen", index == 1 ? Inflections::FORM_SINGULAR : Inflections::FORM_PLURAL);
  }

 private:
  std::map<std::string, std::string, std::less<>> data_;
  std::string def_;
  DbMode mode_ = DbMode::none;
};

constexpr std::string_view anyLetter = "*";

using ByLetter = std::map<std::string, InflectionItem, std::less<>>;  // the letter before the ending
std::map<Language, TextMap<ByLetter>> genericMap;
Language grammar = Localization::DefaultLanguage;

ByLetter LettersOf(const Inflection& row, const std::string& ending) {
  ByLetter items;
  // No Prefix means one entry under "*", which GetItem tries after the exact letter.
  if (row.Prefix.empty()) items.emplace(anyLetter, InflectionItem(row, ending));
  for (std::size_t at = 0; at < row.Prefix.size();) {
    const std::size_t start = at;
    // Moves at past one whole letter, which may be several bytes, so a Prefix "rt" gives the keys
    // "r" and "t".
    NextLetter(row.Prefix, at);
    items.insert_or_assign(row.Prefix.substr(start, at - start), InflectionItem(row, ending));
  }
  return items;
}

TextMap<ByLetter> MapOf(const DbInflections::DbInflectionLang& language) {
  TextMap<ByLetter> map;
  for (const Inflection& row : language.Forms) {
    // The <= lets an empty Base give one empty ending, which serves the mark "{}". "a,b" gives "a"
    // and "b".
    for (std::size_t at = 0; at <= row.Base.size();) {
      const std::size_t end = std::min(row.Base.find(',', at), row.Base.size());
      const std::string ending = row.Base.substr(at, end - at);
      for (auto& [letter, item] : LettersOf(row, ending))
        map[ending].insert_or_assign(letter, std::move(item));
      at = end + 1;
    }
  }
  return map;
}

// None when the table does not know the ending after this letter.
const InflectionItem* GetItem(std::string_view ending, std::string_view letter) {
  // A language that was not built gets an empty map here, so nothing is found in it.
  const TextMap<ByLetter>& map = genericMap[Inflections::Grammar()];
  const auto letters = map.find(ending);
  if (letters == map.end()) return nullptr;
  auto found = letters->second.find(letter);
  if (found == letters->second.end()) found = letters->second.find(anyLetter);
  return found == letters->second.end() ? nullptr : &found->second;
}

std::string_view EndingFor(std::string_view ending, std::string_view letter, std::string_view inf,
                           std::string_view mode, int russianForm) {
  // Longlish drops the ending: "builde{r}" becomes "builde".
  if (Inflections::Grammar() == Language::Longlish) return {};
  const InflectionItem* const item = GetItem(ending, letter);
  if (!item) return ending;
  // In other languages the number is ignored and mode decides.
  const bool isCounted = russianForm != -1 && Inflections::Grammar() == Language::Russian;
  return isCounted ? item->getRussianForm(russianForm) : item->getForm(inf, mode);
}

}  // namespace

Language Inflections::Grammar() { return grammar; }
// Takes effect from the next lookup; the maps are not rebuilt.
void Inflections::Follow(Language language) { grammar = language; }

void Inflections::Build(const DbInflections& table) {
  for (std::size_t i = 0; i < table.Langs.size() && i < table.Inflections.size(); ++i) {
    // A language without rows keeps the map it had.
    if (table.Inflections[i].Forms.empty()) continue;
    // The cast goes by number, so the values in Langs must be numbered as in Language.
    genericMap[static_cast<Language>(table.Langs[i])] = MapOf(table.Inflections[i]);
  }
}

std::string Inflections::InflectExpression(std::string_view expression, std::string_view inf,
                                           std::string_view mode, int russianForm) {
  std::string text;
  std::size_t done = 0;
  for (std::size_t open = expression.find('{'); open != std::string_view::npos;
       open = expression.find('{', open + 1)) {
    // Also true for a brace right after a replaced mark: in "a{b}{c}" the "{c}" stays as text.
    // Testing open == done first keeps open - 1 from going below zero.
    if (open == done || expression[open - 1] == '\n') continue;  // there is no letter before it
    const std::size_t close = expression.find('}', open);
    // With no closing brace ahead, no later mark can be complete either; the rest is copied as it
    // is.
    if (close == std::string_view::npos) break;
    const std::string_view ending = expression.substr(open + 1, close - open - 1);
    // A mark may not span lines. The search resumes at the next opening brace, which may lie
    // before this closing one.
    if (ending.contains('\n')) continue;

    // Steps back over UTF-8 continuation bytes to the start of the letter, so that a letter of
    // several bytes is looked up whole.
    std::size_t letter = open - 1;
    while (letter > done && (expression[letter] & 0xC0) == 0x80) --letter;
    text += expression.substr(done, open - done);
    text += EndingFor(ending, expression.substr(letter, open - letter), inf, mode, russianForm);
    // In "builde{r}" open is 6 and close 8, so copying resumes at 9.
    done = close + 1;
    open = close;
  }
  // Adds what follows the last mark, or the whole text when there was none.
  return text.append(expression.substr(done));
}

std::string Inflections::InflectExpressionByTag(std::string_view tag, std::string_view inf,
                                                std::string_view mode, int russianForm) {
  return InflectExpression(Localization::Loc(tag), inf, mode, russianForm);
}

}  // namespace Ostrel
