#include "city/config/languages/language.h"

#include <algorithm>
#include <array>

#include "core/helpers/debug.h"
#include "platform/content/terms.h"
#include "platform/device/services.h"

namespace Ostrel {

using namespace platform;

namespace {

struct Facts {
  std::string_view mergeLanguage, locale, icon, nameKey;
  std::string_view deviceLanguage;  // of a device on which the first start takes this language
};

constexpr std::array<Facts, 15> facts = {{
    {"English", "en", "icon_eng", "#SETTINGS_LANGUAGE_EN_MOBILE", "English"},
    {"French", "fr", "icon_fra", "#SETTINGS_LANGUAGE_FR_MOBILE", "French"},
    {"German", "de", "icon_deu", "#SETTINGS_LANGUAGE_DE_MOBILE", "German"},
    {"", "", "icon_rus", "#SETTINGS_LANGUAGE_RU_MOBILE", {}},
    {"Spanish", "es", "icon_esp", "#SETTINGS_LANGUAGE_ES_MOBILE", "Spanish"},
    {"Italian", "it", "icon_ita", "#SETTINGS_LANGUAGE_IT_MOBILE", "Italian"},
    {"Portuguese", "pt_BR", "icon_por", "#SETTINGS_LANGUAGE_PT_MOBILE", "Portuguese"},
    {"", "", "icon_tur", "#SETTINGS_LANGUAGE_TR_MOBILE", {}},
    {"Arabic", "", "icon_ara", "#SETTINGS_LANGUAGE_ARA_MOBILE", {}},
    {"Chinese/Simplified", "zh_CN", "icon_chi", "#SETTINGS_LANGUAGE_ZHO_MOBILE", "ChineseSimplified"},
    {"Japanese", "ja", "icon_jap", "#SETTINGS_LANGUAGE_JP_MOBILE", "Japanese"},
    {"Korean", "ko", "icon_kor", "#SETTINGS_LANGUAGE_KOR_MOBILE", "Korean"},
    {"", "", "icon_eng", "Longlish", {}},
    {"Chinese/Traditional", "zh_TW", "icon_chi", "#SETTINGS_LANGUAGE_ZHO_TR_MOBILE", "ChineseTraditional"},
    {"", "nl", "icon_nld", "#SETTINGS_LANGUAGE_NL_MOBILE", "Dutch"},
}};

const Facts& FactsOf(Language language) {
  const auto index = static_cast<std::size_t>(language);
  return facts[index < facts.size() ? index : 0];
}

}  // namespace

std::string GetAssetName(Language language) {
  std::string name = "lang_" + ToText(language) + ".json.zip";
  std::ranges::transform(name, name.begin(), tolower);
  return name;
}

std::string_view GetMergeLanguage(Language language) {
  return Terms::SupportedLanguage(FactsOf(language).mergeLanguage);
}

std::string_view GetLocaleByLanguage(Language language) { return FactsOf(language).locale; }

Language GetDeviceLanguage() {
  const Ref<Services> services = Services::Instance();
  const std::string name = services ? services->device->language : std::string();
  if (name == "Chinese") return Language::ChineseTraditional;
  const auto found = std::ranges::find(facts, name, &Facts::deviceLanguage);
  return found == facts.end() || name.empty() ? Language::English
                                              : static_cast<Language>(found - facts.begin());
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
