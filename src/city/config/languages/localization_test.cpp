/*
 * Checks how texts are looked up, filled with values and shaped for Arabic, and how the language
 * is chosen, loaded, saved and named. Most cases use the City fixture, whose Speak saves a
 * language, starts the localization again and reads a small dictionary written in the test. Other
 * cases go through SetCurrentLanguage, which finds its files by the items of OuterSite and may
 * need frames to finish. Preferences, dictionary, Terms and OuterSite outlive a case, so the
 * fixture and the cases reset what they changed.
 */
#include "city/config/languages/localization.h"

#include "city/config/download/outer_site.h"
#include "city/config/testing.h"
#include "core/constants/settings.h"
#include "core/helpers/validation.h"
#include "platform/content/terms.h"
#include "platform/data/encoding.h"
#include "platform/device/services.h"
#include "platform/draw/text/arabic.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/files/zip.h"
#include "platform/loop/world.h"
#include "platform/net/testing.h"

using namespace platform;
using namespace Ostrel;

namespace {

// The city with these texts, in English again at the end.
struct City : World {
  City() { Localization::Start(); }
  // The saved choice is cleared before the start, so that the fresh start does not find the
  // language of the last case.
  ~City() {
    Preferences().Clear();
    Localization::Start();
    Terms::SetLanguage("English");
  }
  // The language is saved before Start, and the texts are read after it. They are wrapped under
  // the name of the language, as in {"Korean": {...}}, because ReadTexts refuses a file that lacks
  // that name. The errors are taken away here so that a later count holds just those of the case
  // itself.
  void Speak(Language language, const JsonObject& texts = {}) {
    Preferences().Set(Localization::SAVE_LANG_KEY, static_cast<int>(language));
    Localization::Start();
    Localization::ReadTexts(language, JsonObject{{ToText(language), texts}}.ToJson());
    TakeErrors();  // few languages ship with the program
  }
};

}  // namespace

TEST_CASE_FIXTURE(City, "every word that begins with # is looked up") {
  Speak(Language::English, {{"#A", "apple"},
                            {"#A_B", "pear"},
                            {"#LINES", "one<br>two"},
                            {"#PHONE", "mouse"},
                            {"#PHONE_MOBILE", "finger"},
                            {"#TO_PHONE", "#phone"},
                            {"#RING", "#RONG"},
                            {"#RONG", "#RING"},
                            {"#LEFT", "left [over] here"}});
  struct Case {
    const char *text, *expected;
  };
  // Case does not matter in a key, and a text with _MOBILE is preferred when there is one:
  // "#Phone" gives "finger". A key found inside a text does not get that preference, so
  // "#TO_PHONE" gives "mouse". "#A_MOBILE" falls back to "#A". "#RING" and "#RONG" lead to each
  // other, and the lookup ends with the key as it was written, just as for an unknown key. A place
  // in brackets without a value vanishes, which leaves two spaces in "left  here".
  for (const auto& [text, expected] : std::vector<Case>{{"no key", "no key"},
                                                        {"#a", "apple"},
                                                        {"#A_B, #A! (#A_B)", "pear, apple! (pear)"},
                                                        {"#A, #A_B", "apple, pear"},
                                                        {" #LINES ", "one\ntwo"},
                                                        {"#Phone", "finger"},
                                                        {"#PHONE_MOBILE", "finger"},
                                                        {"#A_MOBILE", "apple"},
                                                        {"#TO_PHONE", "mouse"},
                                                        {"#Ring", "#Ring"},
                                                        {"#None # x", "#None # x"},
                                                        {"#LEFT", "left  here"},
                                                        {"", ""}}) {
    CHECK(Localization::Loc(text) == expected);
  }
  CHECK(Localization::LocNumber(7) == "7");
  CHECK(Localization::GetComma() == ", ");

  // The extra texts win over those read before, until the language is read again.
  Localization::UpdateDictionaryExt({{"English", JsonObject{{"#A", "banana"}}}});
  CHECK(Localization::Loc("#A") == "banana");
  Speak(Language::English, {{"#A", "apple"}});
  CHECK(Localization::Loc("#A") == "apple");
}

TEST_CASE_FIXTURE(City, "Arabic is turned round once, however often it is looked up, and English never") {
  Speak(Language::Arabic, {{"#SHOP", "محل زهور"}, {"#BUILD", "هل تبني [building]؟"}, {"#OOPS", "Oops!"}});
  // The dictionary holds Arabic in reading order, while Loc returns joined letter forms in the
  // order they are drawn.
  const std::string shop = Localization::Loc("#SHOP");
  CHECK(shop == "ﺭﻮﻫﺯ ﻞﺤﻣ");
  // Code may pass on a text that was looked up already, so a second lookup must leave it as it is.
  CHECK(Localization::Loc(shop) == shop);
  // A value may come as a key or as a finished text, and both must give the same sentence.
  CHECK(Localization::LocEx("#BUILD", shop) == Localization::LocEx("#BUILD", "#SHOP"));
  // A text without Arabic letters keeps its order even while the language is Arabic.
  CHECK(Localization::Loc("#OOPS") == "Oops!");
}

TEST_CASE_FIXTURE(City, "values stand in the places of a text") {
  // The forms after the bar are chosen by the number, and # inside them stands for it: a count of
  // 1 gives "1 apple", 2 gives "2 apples". The place [end] has no value and leaves nothing behind.
  Speak(Language::English, {{"#SOLD", "[who] sold [count|# apple|# apples][end]"},
                            {"#N", "[n|# day|# days]"},
                            {"#APPLE", "apple"},
                            {"#OF", "of [n]"}});
  CHECK(Localization::LocEx("#SOLD", JsonObject{{"who", "#APPLE"}, {"count", 1}}) == "apple sold 1 apple");
  CHECK(Localization::LocEx("#SOLD", JsonObject{{"who", "Ann"}, {"count", 2}}) == "Ann sold 2 apples");
  CHECK(Localization::LocEx(LocParams{"#N", 1}) == "1 day");
  // A fraction counts up to the next whole number here: 2.1 becomes 3 and takes the plural.
  CHECK(Localization::LocEx("#N", 2.1f) == "3 days");
  CHECK(Localization::LocEx("#OF", "#APPLE") == "of apple");
  // An object whose names are keys is itself a list of texts, each with its own number: "#OF" with
  // 1 gives "of 1", "#N" with 3 gives "3 days". Joined by a space they fill [n], hence "of of 1 3
  // days".
  CHECK(Localization::LocEx("#OF", JsonObject{{"#OF", 1}, {"#N", 3}}) == "of of 1 3 days");
  CHECK(Localization::LocEx("#OF") == "of ");
}

TEST_CASE_FIXTURE(City, "the language lasts, and brings the merge game along") {
  CHECK(Localization::CurrentLanguage() == Language::English);
  std::string told;
  // Subscribing calls the function at once with the present language, which is why the list of
  // languages told starts with English before anything changes.
  Localization::CurrentLanguage().Subscribe(Process(), [&](Language now) { told += ToText(now) + " "; });
  Speak(Language::Korean);
  CHECK(Localization::GetUserLanguage() == Language::Korean);
  Localization::SyncMergeLanguage();
  CHECK(Terms::Language() == "Korean");
  CHECK(Preferences().GetText("Localize") == "Korean");

  // The texts of English are delivered with the program, those of Turkish are not there.
  OuterSite::Instance().ConfigsData.Items = {{.Name = GetAssetName(Language::English)}};
  // The change is finished some frames later, so the checks wait for the task before they look at
  // the texts.
  const auto english = Localization::SetCurrentLanguage(Language::English);
  FramesUntil(*this, [&] { return english.IsDone(); });
  CHECK(told == "English Korean English ");
  CHECK(Localization::Loc("#MONTH_3") == "March");
  CHECK(Terms::Language() == "English");
  CHECK(TakeErrors().empty());
  // When the texts of a language cannot be had, the old language and its texts stay in use, and
  // the failure shows up as two errors.
  Localization::SetCurrentLanguage(Language::Turkish).OwnedBy(Process());
  CHECK(Localization::CurrentLanguage() == Language::English);
  CHECK(Localization::Loc("#MONTH_3") == "March");
  CHECK(TakeErrors().size() == 2);
  OuterSite::Instance() = {};

  // The name inside the file must be that of the language asked for.
  CHECK_THROWS_AS(Localization::ReadTexts(Language::French, R"({"English": {}})"), ConfigsException);
  // No language has the number 99, so the saved value is passed over and English is taken.
  Preferences().Set(Localization::SAVE_LANG_KEY, 99);
  CHECK(Localization::GetUserLanguage() == Language::English);
}

TEST_CASE_FIXTURE(City, "a language file without its texts does not stay in the cache") {
  ConfigsData& configs = OuterSite::Instance().ConfigsData;
  configs.Items = {{.Name = GetAssetName(Language::English)}};
  const std::string path = configs.Items[0].CachedPath();
  // The file is zipped and masked with the mask from the settings, so that it can be unpacked and
  // the failure comes from the JSON inside, which has no texts for English. Such a file has to
  // leave the cache, or the next attempt would meet it again.
  WriteFile(path, Masked(Zip({{"lang_english.json", "{}"}}),
                         static_cast<unsigned char>(Vestra::Settings::Get().configMask)));
  Localization::SetCurrentLanguage(Language::English).OwnedBy(Process());
  CHECK(TakeErrors().size() == 1);
  CHECK_FALSE(FileExists(path));
  OuterSite::Instance() = {};
}

TEST_CASE("each language has its names") {
  CHECK(GetAssetName(Language::ChineseTraditional) == "lang_chinesetraditional.json.zip");
  CHECK(GetLocaleByLanguage(Language::Portuguese) == "pt_BR");
  // A language that the merge game lacks gives an empty name.
  CHECK(GetMergeLanguage(Language::Russian) == "");
  CHECK(GetMergeLanguage(Language::Chinese) == "Chinese (Simplified)");
  CHECK(LangIconFileResolver::GetIconFileName(Language::Korean) ==
        "Sprite/Windows/SettingsWindow/flags/icon_kor");
  // A number outside the enum falls back to the key of English.
  CHECK(LangNameKeyResolver::GetKey(static_cast<Language>(77)) == "#SETTINGS_LANGUAGE_EN_MOBILE");

  const auto services = New<Services>();
  const auto on = [&](const char* device) {
    services->device->language = device;
    return GetDeviceLanguage();
  };
  // The plain "Chinese" of a device means the traditional script, and the simplified one has its
  // own name. Russian is a language of the enum, yet a device set to it starts in English.
  CHECK(on("Chinese") == Language::ChineseTraditional);
  CHECK(on("ChineseSimplified") == Language::Chinese);
  CHECK(on("Dutch") == Language::Dutch);
  CHECK(on("Russian") == Language::English);
}

TEST_CASE_FIXTURE(City, "every language that can be chosen is there, and lacks nothing that English has") {
  const JsonObject english = AuthoredTexts(Language::English);
  // The loop goes over the enum itself, so a newly added language is checked without a change
  // here. Longlish is left out.
  for (const auto& entry : NamesOf<Language>().Entries()) {
    const auto language = static_cast<Language>(entry.value);
    if (language == Language::Longlish) continue;
    OuterSite::Instance().ConfigsData.Items = {{.Name = GetAssetName(language)}};
    const auto chosen = Localization::SetCurrentLanguage(language);
    FramesUntil(*this, [&] { return chosen.IsDone(); });
    CHECK(Localization::CurrentLanguage() == language);
    const JsonObject written = AuthoredTexts(language);
    if (written.IsEmpty())  // English stands in for it
      CHECK(Localization::LocEx("#EXERCISE_BUILD_BUILDING", JsonObject{{"count", 1}, {"object", "kiosk"}}) ==
            "Build a new kiosk");
    for (const char* key : {"#BUILDING_21", "#MOBILE_LOADING_SCREEN_JOKE_3", "#MOBILE_CITY_NAME_1"}) {
      // English fills gaps text by text: a key that the language lacks is expected in English
      // while its other keys keep their own texts. ShapeArabic is applied whatever the language,
      // since texts without Arabic letters come out of it unchanged.
      const JsonValue& text = written.Contains(key) ? written[key] : english[key];
      CHECK(Localization::Loc(key) == ShapeArabic(text.AsText()));
    }
  }
  OuterSite::Instance() = {};
}
