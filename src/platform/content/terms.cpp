/*
 * Keeps one table of texts for each language and answers lookups from it, with English as the last
 * resort. A table is filled from the content files on the first lookup or addition. Reading files
 * and adding texts by hand both go through Terms::Add, which in turn asks for the table, so the
 * two call each other. The tables and the present language are shared by the whole program.
 */
#include "platform/content/terms.h"

#include <algorithm>
#include <optional>

#include "platform/content/content.h"
#include "platform/data/json_object.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/errors.h"
#include "platform/text/text_map.h"

namespace platform {

namespace {

using Table = TextMap<std::string>;

// No texts means that the files were not read yet; an empty table means that they were and gave
// nothing.
struct KnownLanguage {
  std::string_view name, code;
  std::optional<Table> texts;
};

KnownLanguage languages[] = {{"English", "en"},
                             {"French", "fr"},
                             {"German", "de"},
                             {"Spanish", "es"},
                             {"Italian", "it"},
                             {"Portuguese", "pt"},
                             {"Japanese", "ja"},
                             {"Korean", "ko"},
                             {"Chinese (Simplified)", "zh-CN"},
                             {"Chinese (Traditional)", "zh-TW"},
                             {"Arabic", "ar"}};
// Never null, and it points into the array above, so comparing pointers compares languages.
KnownLanguage* current = &languages[0];

// Both "Chinese (Simplified)" and "Chinese/Simplified" become "chinesesimplified"; setting the bit
// 0x20 turns "C" (0x43) into "c" (0x63).
std::string SmallLetters(std::string_view name) {
  std::string letters;
  for (const char letter : name) {
    if (isalpha(static_cast<unsigned char>(letter))) letters += static_cast<char>(letter | 0x20);
  }
  return letters;
}

KnownLanguage* FindLanguage(std::string_view name) {
  for (KnownLanguage& language : languages) {
    if (language.name == name) return &language;
  }
  const std::string letters = SmallLetters(name);
  const auto found = std::ranges::find(languages, letters, [](auto& one) { return SmallLetters(one.name); });
  return found == std::end(languages) ? nullptr : found;
}

// Arabic is joined in every language: the name of that language stands in English sentences too.
void AddTexts(KnownLanguage& language, const JsonObject& texts) {
  // A term that is there already gets the later text.
  for (const auto& [term, text] : texts) {
    (*language.texts)[term] = ShapeArabic(text.AsText());
  }
}

const Table& TextsOf(KnownLanguage& language) {
  if (language.texts) return *language.texts;
  // The table must exist before the files are read: Terms::Add comes back here for the same
  // language and would otherwise start reading again without end.
  language.texts.emplace();
  const std::vector<std::string> files = ContentNames("texts/terms_" + SmallLetters(language.name));
  if (files.empty()) LogWarning("there are no texts in {}", language.name);
  for (const std::string& file : files) {
    Fence([&] { Terms::Add(*ReadContent(file), file); });
  }
  return *language.texts;
}

}  // namespace

const std::string* Terms::Find(std::string_view term, std::string_view name) {
  KnownLanguage* const language = name == current->name ? current : FindLanguage(name);
  // An unknown language leaves a null here, and only English is searched.
  for (KnownLanguage* one : {language, &languages[0]}) {
    if (!one) continue;
    const Table& texts = TextsOf(*one);
    if (const auto found = texts.find(term); found != texts.end()) return &found->second;
  }
  return nullptr;
}

void Terms::Add(std::string_view json, std::string_view file) {
  for (const auto& [name, texts] : ParseJson(json, file).AsObject()) {
    KnownLanguage* const language = FindLanguage(name);
    if (!language) Raise("{}: there is no language {}", file, name);
    // The files come first, so that an added text replaces theirs and not the other way round.
    // When a later name in the same JSON is unknown, the languages before it keep what they got.
    TextsOf(*language);
    AddTexts(*language, texts.AsObject());
  }
}

std::vector<std::string_view> Terms::Languages() {
  std::vector<std::string_view> names;
  for (const KnownLanguage& language : languages) {
    if (!ContentNames("texts/terms_" + SmallLetters(language.name)).empty()) names.push_back(language.name);
  }
  return names;
}

std::string_view Terms::Language() { return current->name; }
std::string_view Terms::LanguageCode() { return current->code; }

void Terms::SetLanguage(std::string_view name) {
  KnownLanguage* const language = FindLanguage(name);
  if (!language || language == current) return;
  // Set before the event is raised, so that listeners already see the new language.
  current = language;
  LanguageChanged().RaiseFenced();
}

Event<>& Terms::LanguageChanged() {
  static auto& changed = *new Event<>;
  return changed;
}

std::string_view Terms::SupportedLanguage(std::string_view name) {
  const KnownLanguage* const language = FindLanguage(name);
  return language ? language->name : std::string_view();
}

}  // namespace platform
