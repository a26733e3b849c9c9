#include "city/config/languages/language.h"

#include <algorithm>

#include "core/helpers/debug.h"
#include "platform/content/terms.h"
#include "platform/device/services.h"
#include "platform/text/texts.h"

namespace Ostrel {

using namespace platform;

namespace {

struct Facts {
  Language language;
  std::string_view mergeLanguage, locale, icon, nameKey;
  std::string_view deviceLanguage;  // of a device on which the first start takes this language
};

constexpr Facts facts[] = {
    {Language::English, "English", "en", "icon_eng", "#SETTINGS_LANGUAGE_EN_MOBILE", "English"},
    {Language::French, "French", "fr", "icon_fra", "#SETTINGS_LANGUAGE_FR_MOBILE", "French"},
    {Language::German, "German", "de", "icon_deu", "#SETTINGS_LANGUAGE_DE_MOBILE", "German"},
    {Language::Russian, "", "", "icon_rus", "#SETTINGS_LANGUAGE_RU_MOBILE", {}},
    {Language::Spanish, "Spanish", "es", "icon_esp", "#SETTINGS_LANGUAGE_ES_MOBILE", "Spanish"},
    {Language::Italian, "Italian", "it", "icon_ita", "#SETTINGS_LANGUAGE_IT_MOBILE", "Italian"},
    {Language::Portuguese, "Portuguese", "pt_BR", "icon_por", "#SETTINGS_LANGUAGE_PT_MOBILE", "Portuguese"},
    {Language::Turkish, "", "", "icon_tur", "#SETTINGS_LANGUAGE_TR_MOBILE", {}},
    {Language::Arabic, "Arabic", "", "icon_ara", "#SETTINGS_LANGUAGE_ARA_MOBILE", {}},
    {Language::Chinese, "Chinese/Simplified", "zh_CN", "icon_chi", "#SETTINGS_LANGUAGE_ZHO_MOBILE",
     "ChineseSimplified"},
    {Language::Japanese, "Japanese", "ja", "icon_jap", "#SETTINGS_LANGUAGE_JP_MOBILE", "Japanese"},
    {Language::Korean, "Korean", "ko", "icon_kor", "#SETTINGS_LANGUAGE_KOR_MOBILE", "Korean"},
    {Language::Longlish, "", "", "icon_eng", "Longlish", {}},
    {Language::ChineseTraditional, "Chinese/Traditional", "zh_TW", "icon_chi",
     "#SETTINGS_LANGUAGE_ZHO_TR_MOBILE", "ChineseTraditional"},
    {Language::Dutch, "", "nl", "icon_nld", "#SETTINGS_LANGUAGE_NL_MOBILE", "Dutch"},
};

const Facts& FactsOf(Language language) {
  const auto found = std::ranges::find(facts, language, &Facts::language);
  return found == std::end(facts) ? facts[0] : *found;
}

}  // namespace

std::string GetAssetName(Language language) { return InSmallAscii("lang_" + ToText(language) + ".json.zip"); }

std::string_view GetMergeLanguage(Language language) {
  return Terms::SupportedLanguage(FactsOf(language).mergeLanguage);
}

std::string_view GetLocaleByLanguage(Language language) { return FactsOf(language).locale; }

Language GetDeviceLanguage() {
  const Ref<Services> services = Services::Instance();
  const std::string name = services ? services->device->language : std::string();
  if (name == "Chinese") return Language::ChineseTraditional;
  const auto found = std::ranges::find(facts, name, &Facts::deviceLanguage);
  return found == std::end(facts) || name.empty() ? Language::English : found->language;
}

bool IsCanSwitchToLanguage(Language language) {
  return language != Language::Longlish || Vestra::Debug::isDebugBuild;
}

std::string LangIconFileResolver::GetIconFileName(Language language) {
  return std::string("Sprite/Windows/SettingsWindow/flags/").append(GetIconFileNameOnly(language));
}
std::string_view LangIconFileResolver::GetIconFileNameOnly(Language language) {
  return FactsOf(language).icon;
}

std::string_view LangNameKeyResolver::GetKey(Language language) { return FactsOf(language).nameKey; }

}  // namespace Ostrel
