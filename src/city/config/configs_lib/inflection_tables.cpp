/*
 * Reads word endings whose language and form are given by element names, and turns them into lists
 * side by side. Each element name has a private vector to read into; once reading is done,
 * CollectForms and CollectLanguages move the contents into the public pairs of lists through the
 * shared Collect. The public lists are therefore marked NotInText and stay empty until those steps
 * have run.
 */
#include "city/config/configs_lib/inflection_tables.h"

#include <utility>

#include "platform/object/described.h"

namespace ConfigsLib {

DESCRIBE(DbInflections::DbInflectionForm) {
  FIELD(Base).Named("base").AsAttribute();
  FIELD(Prefix).Named("prefix").AsAttribute();
  FIELD(Mode).Named("mode").AsAttribute();
  FIELD(Forms).NotInText();
  FIELD(FormsValues).NotInText();
  FIELD(acc_plural).Elements("acc_plural");
  FIELD(acc_singular).Elements("acc_singular");
  FIELD(main_singular).Elements("main_singular");
  FIELD(main_plural).Elements("main_plural");
  FIELD(gen_singular).Elements("gen_singular");
  FIELD(gen_plural).Elements("gen_plural");
  // Must name the function that fills Forms and FormsValues, for no element of the text does.
  AFTER_READING(CollectForms);
}
DESCRIBE(DbInflections::DbInflectionLang) { FIELD(Forms).Elements("form"); }
DESCRIBE(DbInflections) {
  FIELD(Langs).NotInText();
  FIELD(Inflections).NotInText();
  FIELD(English).Elements("English");
  FIELD(French).Elements("French");
  FIELD(German).Elements("German");
  FIELD(Russian).Elements("Russian");
  FIELD(Spanish).Elements("Spanish");
  FIELD(Italian).Elements("Italian");
  FIELD(Portuguese).Elements("Portuguese");
  FIELD(Turkish).Elements("Turkish");
  FIELD(Arabic).Elements("Arabic");
  FIELD(Chinese).Elements("Chinese");
  FIELD(Japanese).Elements("Japanese");
  FIELD(Korean).Elements("Korean");
  FIELD(Longlish).Elements("Longlish");
  AFTER_READING(CollectLanguages);
}

namespace {

// The elements are given in the order of their enumeration.
template <class Name, class Value>
void Collect(std::initializer_list<std::vector<Value>*> elements, std::vector<Name>& names,
             std::vector<Value>& values) {
  // The number goes up after an empty list too, so it stays in step with the enumeration. With no
  // acc_plural and two acc_singular endings, names becomes {1, 1} and values holds the two
  // endings.
  for (int number = 0; std::vector<Value> * ofOneName : elements) {
    // exchange leaves the source empty, so a second run would add nothing twice.
    for (Value& value : std::exchange(*ofOneName, {})) {
      // Both lists grow together, which keeps a name and its value at the same place.
      names.push_back(static_cast<Name>(number));
      values.push_back(std::move(value));
    }
    ++number;
  }
}

}  // namespace

void DbInflections::DbInflectionForm::CollectForms() {
  // The order must be that of DbForm, from acc_plural as 0 to gen_plural as 5. Swapping two lists
  // still compiles but labels their endings wrongly.
  Collect({&acc_plural, &acc_singular, &main_singular, &main_plural, &gen_singular, &gen_plural}, Forms,
          FormsValues);
}

void DbInflections::CollectLanguages() {
  // Follows DbLanguage, so Turkish, the eighth, gets 7. ChineseTraditional has no list, and being
  // last it shifts no other number.
  Collect({&English, &French, &German, &Russian, &Spanish, &Italian, &Portuguese, &Turkish, &Arabic, &Chinese,
           &Japanese, &Korean, &Longlish},
          Langs, Inflections);
}

}  // namespace ConfigsLib
