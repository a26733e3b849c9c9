#pragma once

#include <string>

#include "city/config/configs_lib/inflection_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/languages/language.h"

namespace Ostrel {

// Puts words into their grammatical forms. A text marks an ending that changes by braces after a letter:
// "builde{r}".
class Inflections final : public ConfigDbHandler<ConfigsLib::DbInflections> {
 public:
  static constexpr std::string_view MAIN_INFLECTION = "main", FORM_SINGULAR = "singular",
                                    FORM_PLURAL = "plural";

  static void Build(const ConfigsLib::DbInflections& table);

  // The language whose rules hold. English stands in for one that has no texts, and keeps to its own rules.
  static Language Grammar();
  static void Follow(Language language);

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
