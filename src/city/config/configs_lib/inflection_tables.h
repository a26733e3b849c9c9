#pragma once

#include <string>
#include <vector>

#include "city/config/configs_lib/client_config.h"
#include "platform/object/enum.h"

namespace ConfigsLib {

// The endings of words. In the text an element's name says which language or form it is; after reading they
// stand in lists side by side, as in the binary form.
struct DbInflections {
  static constexpr ClientConfig Config{"inflections.xml", "inflections"};
  static void Describe(platform::Description<DbInflections>);

  // With the numbers of the city's languages.
  INNER_ENUM(DbLanguage, English, French, German, Russian, Spanish, Italian, Portuguese, Turkish, Arabic,
             Chinese, Japanese, Korean, Longlish, ChineseTraditional);
  INNER_ENUM(DbMode, none, adjective);
  INNER_ENUM(DbForm, acc_plural, acc_singular, main_singular, main_plural, gen_singular, gen_plural);

  struct DbInflectionForm {
    static void Describe(platform::Description<DbInflectionForm>);

    std::string Base;    // one or more endings with commas between them
    std::string Prefix;  // the letters that may stand before the ending; any when it is empty
    DbMode Mode = DbMode::none;
    std::vector<DbForm> Forms;
    std::vector<std::string> FormsValues;  // of the form at the same place

   private:
    void CollectForms();
    std::vector<std::string> acc_plural, acc_singular, main_singular, main_plural, gen_singular, gen_plural;
  };
  struct DbInflectionLang {
    static void Describe(platform::Description<DbInflectionLang>);
    std::vector<DbInflectionForm> Forms;
  };

  std::vector<DbLanguage> Langs;
  std::vector<DbInflectionLang> Inflections;  // of the language at the same place

 private:
  void CollectLanguages();
  std::vector<DbInflectionLang> English, French, German, Russian, Spanish, Italian, Portuguese, Turkish,
      Arabic, Chinese, Japanese, Korean, Longlish;
};

}  // namespace ConfigsLib
