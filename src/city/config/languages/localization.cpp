#include "city/config/languages/localization.h"

#include <algorithm>
#include <set>

#include "city/config/download/haul_processor.h"
#include "city/config/languages/inflections.h"
#include "core/helpers/validation.h"
#include "core/text/format_string.h"
#include "platform/content/content.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/font.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/text/text_map.h"
#include "platform/text/texts.h"

namespace Ostrel {

using namespace platform;
using Vestra::ReadOnlyRxProperty;
using Vestra::Report;

DESCRIBE(Localization) { BASE(Component); }

namespace {

constexpr std::string_view MOBILE_POSTFIX = "_MOBILE";
constexpr std::string_view separators = " \n\t(){}'\":;,.!";
constexpr std::string_view wordForm = "\\form";  // no place in a text has a name like this
constexpr std::string_view mergeLanguageKey = "Localize";

using Words = TextMap<std::string>;

struct Texts {
  Property<Language> currentLanguage{Localization::DefaultLanguage};
  ReadOnlyRxProperty<Language> CurrentLanguage{currentLanguage};
  Words dictionary;
  TextMap<Words> dictionaryExt;
  std::set<std::string, std::less<>> missing;  // what the log has told
};

void Begin(Texts& texts);

Texts& All() {
  static Texts& texts = *MakeForGood([] {
    auto* made = new Texts;
    Begin(*made);
    return made;
  });
  return texts;
}

Words TableOf(const JsonObject& json) {
  Words table;
  for (const auto& [key, text] : json) {
    if (text.Kind() == JsonKind::Text) table.emplace(key, text.AsText());
  }
  return table;
}

void TakeTexts(Texts& texts, Language language, std::string_view content) {
  try {
    const JsonObject json = JsonObject::Parse(content);
    if (!json.IsEmpty()) Log("Localization: prepare language by content: {}", json.begin()->key);
    texts.dictionary = TableOf(json[ToText(language)].AsObject());
    Language grammar = language;
    FromName(json.GetText("WrittenIn"), grammar);
    Inflections::Follow(grammar);
  } catch (const Error& error) {
    throw ConfigsException(
        Format("Localization: MakeJson: json for {} not well formatted or misses {} key {}", ToText(language),
               ToText(language), error.what()));
  }
}

// The texts that ship with the program are there before anything can be fetched.
std::optional<std::string> ShippedTexts(Language language) {
  const std::string name = GetAssetName(language);
  return ReadContent("texts/" + name.substr(0, name.rfind(".zip")));
}

void Begin(Texts& texts) {
  const Language language = Localization::GetUserLanguage();
  Log("Localization: initial language: {}", ToText(language));
  Language shipped = language;
  auto content = ShippedTexts(language);
  if (!content) {
    LogError("Localization: failed to find initial lang `{}`, falling back to default `{}`", ToText(language),
             ToText(Localization::DefaultLanguage));
    shipped = Localization::DefaultLanguage;
    content = ShippedTexts(shipped);
  }
  if (content) {
    TakeTexts(texts, shipped, *content);
  } else {
    texts.dictionary.clear();
    Report::Error(Format("Localization: failed to find default initial lang `{}`", ToText(shipped)));
  }
  texts.dictionaryExt.clear();  // they came with the last session
  texts.currentLanguage.Set(language);
}

std::string Capitals(std::string_view key) {
  std::string capitals(key);
  for (char& letter : capitals) {
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  }
  return capitals;
}

const std::string* FindIn(const Words& table, std::string_view key) {
  const auto found = table.find(key);
  return found == table.end() ? nullptr : &found->second;
}

const std::string* GetLocValue(std::string_view key) {
  const Texts& texts = All();
  if (!texts.dictionaryExt.empty()) {
    const auto ext = texts.dictionaryExt.find(NameOf(texts.currentLanguage.Get()));
    if (ext != texts.dictionaryExt.end()) {
      if (const std::string* text = FindIn(ext->second, key)) return text;
    }
  }
  return FindIn(texts.dictionary, key);
}

// The variant for phones is taken when there is one, but not by references from one key to another.
const std::string* FindFirst(std::string key) {
  if (key.ends_with(MOBILE_POSTFIX)) {
    if (const std::string* text = GetLocValue(key)) return text;
    return GetLocValue(std::string_view(key).substr(0, key.size() - MOBILE_POSTFIX.size()));
  }
  const std::size_t length = key.size();
  if (const std::string* text = GetLocValue(key.append(MOBILE_POSTFIX))) return text;
  return GetLocValue(std::string_view(key).substr(0, length));
}

bool IsKey(std::string_view word) { return word.size() > 1 && word.starts_with('#'); }

void AppendWithLines(std::string& to, std::string_view text) {
  constexpr std::string_view lineBreak = "<br>";
  for (std::size_t at; (at = text.find(lineBreak)) != std::string_view::npos;) {
    to.append(text.substr(0, at)) += '\n';
    text.remove_prefix(at + lineBreak.size());
  }
  to += text;
}

// Adds the translation of a key; one without, or one that leads back to itself, stands for itself.
void AppendTranslation(std::string& to, std::string_view key) {
  const std::string* text = FindFirst(Capitals(key));
  std::vector<std::string> seen;
  while (text && IsKey(*text)) {
    std::string reference = Capitals(*text);
    if (std::ranges::find(seen, reference) != seen.end()) {
      text = nullptr;
      break;
    }
    text = GetLocValue(reference);
    seen.push_back(std::move(reference));
  }
  if (text) return AppendWithLines(to, *text);
  to += key;
  if (All().missing.contains(key)) return;
  All().missing.emplace(key);
  LogWarning("Localization: there is no text for {}", key);
}

// Word by word, so that a key is never found inside a longer one.
std::string GetLocalizedValue(std::string_view text) {
  std::string translated;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t end = std::min(text.find_first_of(separators, at), text.size());
    const std::string_view word = text.substr(at, end - at);
    if (IsKey(word)) {
      AppendTranslation(translated, word);
    } else {
      translated += word;
    }
    if (end < text.size()) translated += text[end];
    at = end + 1;
  }
  return translated;
}

std::string LocLocal(std::string_view key) {
  return key.contains('#') ? GetLocalizedValue(Trimmed(key)) : std::string(key);
}

bool TouchesArabic(std::string_view text) {
  if (text.size() < 2) return false;
  std::size_t first = 0, last = text.size() - 1;
  while (last > 0 && (text[last] & 0xC0) == 0x80) --last;
  return last > 0 && (IsArabic(NextLetter(text, first)) || IsArabic(NextLetter(text, last)));
}

// Widgets write from the left to the right.
std::string ForDisplay(std::string text) {
  const bool isShaped = Localization::CurrentLanguage() == Language::Arabic || TouchesArabic(text);
  return isShaped ? ShapeArabic(text) : text;
}

std::string LocExLocal(std::string_view key, const JsonValue& param, std::string_view form);

struct Prepared {
  JsonValue value;
  bool isSimple = true;
};

JsonValue Translated(const JsonValue& text) {
  return text.AsText().starts_with('#') ? JsonValue(LocLocal(text.AsText())) : text;
}

JsonValue MakeInflection(const JsonArray& form) {
  return Inflections::InflectExpression(LocLocal(form[0].AsText()), form[1].AsText(), form[2].AsText(),
                                        form[3].ToInt());
}

bool IsWordForm(const JsonValue& value) {
  return value.Kind() == JsonKind::Object && value.AsObject().Contains(wordForm);
}

Prepared ProcessParams(const JsonValue& param) {
  if (param.Kind() == JsonKind::Text) return {Translated(param)};
  if (param.Kind() != JsonKind::Object) return {param};
  const JsonObject object = param.AsObject();
  if (IsWordForm(param)) return {MakeInflection(object[wordForm].AsArray())};

  if (!object.IsEmpty() && object.begin()->key.starts_with('#')) {  // texts with values of their own
    std::string all;
    for (const auto& [key, value] : object) {
      if (!key.starts_with('#')) continue;
      if (!all.empty()) all += ' ';
      all += LocExLocal(key, value, Inflections::FORM_SINGULAR);
    }
    return {all};
  }
  const JsonObject prepared;
  for (const auto& [key, value] : object) {
    if (value.Kind() == JsonKind::Text) {
      prepared.Set(key, Translated(value));
    } else {
      prepared.Set(key, IsWordForm(value) ? MakeInflection(value.AsObject()[wordForm].AsArray()) : value);
    }
  }
  return {prepared, false};
}

std::string LocExLocal(std::string_view key, const JsonValue& param, std::string_view form) {
  const Prepared prepared = param.IsNull() ? Prepared{param, false} : ProcessParams(param);
  const std::string text = Utils::FormatString(LocLocal(key), prepared.value, prepared.isSimple);
  return Inflections::InflectExpression(text, Inflections::MAIN_INFLECTION, form);
}

}  // namespace

Localization::InflectionClass::operator JsonValue() const {
  return JsonObject{{std::string(wordForm), JsonArray::Of(expression, inf, mode, russianForm)}};
}

std::string Localization::Loc(std::string_view key, std::string_view inf, std::string_view mode,
                              bool needInflection) {
  std::string text = LocLocal(key);
  if (needInflection) text = Utils::WithoutPlaces(Inflections::InflectExpression(text, inf, mode));
  return ForDisplay(std::move(text));
}

std::string Localization::LocEx(std::string_view key, const JsonValue& param, std::string_view form) {
  return ForDisplay(LocExLocal(key, param, form));
}
std::string Localization::LocEx(const LocParams& parameters) {
  return LocEx(parameters.Key, parameters.Substitutions);
}

namespace {
bool HasFullWidthMarks() {
  return IsWithoutSpaces(Inflections::Grammar()) && Inflections::Grammar() != Language::Korean;
}
}  // namespace

std::string_view Localization::GetComma() { return HasFullWidthMarks() ? "、 " : ", "; }
std::string_view Localization::GetDot() { return HasFullWidthMarks() ? "。" : "."; }

const ReadOnlyRxProperty<Language>& Localization::CurrentLanguage() { return All().CurrentLanguage; }

Language Localization::GetUserLanguage() {
  const auto language =
      static_cast<Language>(Preferences().GetInt(SAVE_LANG_KEY, static_cast<int>(GetDeviceLanguage())));
  return IsCanSwitchToLanguage(language) && !NameOf(language).empty() ? language : DefaultLanguage;
}

void Localization::ReadTexts(Language language, std::string_view content) {
  TakeTexts(All(), language, content);
}

void Localization::UpdateDictionaryExt(const JsonObject& data) {
  TextMap<Words> tables;
  for (const auto& [language, texts] : data) {
    if (texts.Kind() == JsonKind::Object) tables.emplace(language, TableOf(texts.AsObject()));
  }
  All().dictionaryExt = std::move(tables);
}

Task<> Localization::SetCurrentLanguage(Language language) {
  const std::optional<std::string> content = co_await HaulProcessor::RequestZip(GetAssetName(language));
  Log("Localization: language content recieved: {} => {} bytes", ToText(language),
      content ? content->size() : 0);
  try {
    ReadTexts(language, content.value_or(""));
  } catch (...) {
    if (content) HaulProcessor::Forget(GetAssetName(language));
    throw;
  }
  SetMergeLanguage(language);
  All().currentLanguage.SetAndTell(language);
  Preferences().Set(SAVE_LANG_KEY, static_cast<int>(language));
}

Task<> Localization::SyncLanguage() { return SetCurrentLanguage(CurrentLanguage()); }

void Localization::SyncMergeLanguage() { SetMergeLanguage(CurrentLanguage()); }

void Localization::SetMergeLanguage(Language language) {
  if (Terms::Language() == GetMergeLanguage(language)) return;
  Terms::SetLanguage(GetMergeLanguage(language));
  Preferences().Set(mergeLanguageKey, Terms::Language());
}

void Localization::FollowMergeLanguage() {
  const auto isSame = [](Language language) { return GetMergeLanguage(language) == Terms::Language(); };
  if (isSame(CurrentLanguage())) return;
  const std::vector<Language> languages = ValuesOf<Language>();
  const auto same = std::ranges::find_if(languages, isSame);
  if (same != languages.end()) Preferences().Set(SAVE_LANG_KEY, static_cast<int>(*same));
}

void Localization::Start() { Begin(All()); }

void Localization::OnWake() {
  Start();
  SingletonBehaviour::OnWake();
}

void Localization::OnDestroy() {
  SingletonBehaviour::OnDestroy();
  Log("Localization: destroyed");
}

}  // namespace Ostrel
