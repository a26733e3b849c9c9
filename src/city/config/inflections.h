#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/database/config_db_handler.h"
#include "city/config/language.h"

namespace Ostrel {

ENUM(DbMode, none, adjective);
ENUM(DbForm, acc_plural, acc_singular, main_singular, main_plural, gen_singular, gen_plural);

struct DbInflectionForm {
  static void Describe(platform::Description<DbInflectionForm>);

  std::string Base;    // one or more endings with commas between them
  std::string Prefix;  // the letters that may stand before the ending; any when it is empty
  DbMode Mode = DbMode::none;
  std::vector<DbForm> Forms;
  std::vector<std::string> FormsValues;  // of the form at the same place

 private:
  void CollectForms();
  std::optional<std::string> acc_plural, acc_singular, main_singular, main_plural, gen_singular, gen_plural;
};

struct DbInflectionLang {
  static void Describe(platform::Description<DbInflectionLang>);
  std::vector<DbInflectionForm> Forms;
};

// The table of word endings.
struct DbInflections {
  static constexpr ConfigsLib::ClientConfig Config{"inflections.xml", "inflections"};
  static void Describe(platform::Description<DbInflections>);

  std::vector<Language> Langs;
  std::vector<DbInflectionLang> Inflections;  // of the language at the same place

 private:
  void CollectLanguages();
  std::optional<DbInflectionLang> English, French, German, Russian, Spanish, Italian, Portuguese, Turkish,
      Arabic, Chinese, Japanese, Korean, Longlish;
};

// Puts words into their grammatical forms. A text marks an ending that changes by braces after a letter:
// "builde{r}".
class Inflections final : public ConfigDbHandler<DbInflections> {
 public:
  static constexpr std::string_view MAIN_INFLECTION = "main", FORM_SINGULAR = "singular",
                                    FORM_PLURAL = "plural";

  static void Build(const DbInflections& table);

  // `inf` is a case ("main", "gen", "acc"), `mode` "singular" or "plural". In Russian a number chooses the
  // form by `russianForm`: 0 one, 1 few, 2 many, -1 none.
  static std::string InflectExpression(std::string_view expression, std::string_view inf,
                                       std::string_view mode, int russianForm = -1);
  static std::string InflectExpressionByTag(std::string_view tag, std::string_view inf, std::string_view mode,
                                            int russianForm = -1);

 protected:
  void DbInitialized(bool) override { Build(Db); }
};

}  // namespace Ostrel
