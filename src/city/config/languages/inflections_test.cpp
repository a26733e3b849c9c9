#include "city/config/languages/inflections.h"

#include "platform/data/xml.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Ostrel;
using ConfigsLib::DbInflections;

TEST_CASE_FIXTURE(World, "words take the form that a text asks for") {
  const Finally back([] { Inflections::Follow(Language::English); });
  const auto table = FromXml<DbInflections>(R"(<inflections>
    <Russian>
      <form base="а,я" prefix="бв"><gen_singular>ы</gen_singular><gen_plural>х</gen_plural></form>
      <form base="а"><main_plural>и</main_plural></form>
      <form base="ый" mode="adjective"><acc_plural>ых</acc_plural></form>
    </Russian>
    <German><form base=""><main_plural>n</main_plural></form></German>
  </inflections>)",
                                            {.root = "inflections", .allNamesKnown = true});
  CHECK(table.Langs == std::vector{DbInflections::DbLanguage::German, DbInflections::DbLanguage::Russian});
  Inflections::Build(table);

  struct Case {
    const char *text, *inf, *mode;
    int russianForm;
    const char* expected;
  };
  Inflections::Follow(Language::Russian);
  for (const auto& [text, inf, mode, russianForm, expected] :
       std::vector<Case>{{"рыб{а}", "gen", "plural", -1, "рыбх"},
                         {"рыб{а} и рек{а}", "gen", "plural", -1, "рыбх и реки"},
                         {"рек{а}", "main", "singular", -1, "река"},
                         {"рыб{а}", "", "", 0, "рыба"},
                         {"рыб{а}", "", "", 1, "рыбы"},
                         {"рыб{а}", "", "", 2, "рыбх"},
                         {"нов{ый}", "", "", 2, "новых"},
                         {"cat{s}", "gen", "plural", -1, "cats"},
                         {"{а} б{а", "gen", "plural", -1, "{а} б{а"},
                         {"б{\n}в{а}", "gen", "singular", -1, "б{\n}вы"}}) {
    CHECK(Inflections::InflectExpression(text, inf, mode, russianForm) == expected);
  }
  Inflections::Follow(Language::German);
  CHECK(Inflections::InflectExpression("Blume{}", "acc", "plural") == "Blumen");
  Inflections::Follow(Language::Longlish);
  CHECK(Inflections::InflectExpression("cat{s} dog{s}", "main", "plural") == "cat dog");

  const auto wrong = FromXml<DbInflections>(
      "<inflections><French><form><gen_plural>a</gen_plural><gen_plural>b</gen_plural></form></French></"
      "inflections>");
  CHECK_THROWS_AS(Inflections::Build(wrong), Error);
}
