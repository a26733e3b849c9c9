/*
 * Checks that texts set through AppUtils follow a change of language with the values they were
 * given, and that typing takes its time from the letters. The steps build on one another, since
 * they share the terms, the language and the same text objects.
 */
#include "scene/text_binding.h"

#include "platform/loop/world.h"
#include "platform/ui/graphics/localize.h"
#include "platform/ui/layout/rect_transform.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a text on the screen follows the language with its values") {
  Terms::Add(R"({"English": {"Test_Gift": "{0} gifts", "Test_Long": "twenty letters <b>...</b>.."},
                 "Spanish": {"Test_Gift": "{0} regalos"}})");
  // The language belongs to the whole program, so it is set back however the test ends.
  const Finally back([] { Terms::SetLanguage("English"); });
  const auto make = [] {
    SceneObject& object = SceneObject::Make();
    object.Add<RectTransform>();
    return Ref(object.Add<Text>());
  };
  const Ref<Text> gift = make(), count = make(), story = make();
  // The string is gone after this line, so the Spanish text below can only come from a kept copy.
  AppUtils::I2Format(gift, "Test_Gift", std::string("two"));
  CHECK(gift->GetText() == "two gifts");
  AppUtils::I2SetFont(count, 7);
  Terms::SetLanguage("Spanish");
  CHECK(gift->GetText() == "two regalos");
  CHECK(count->GetText() == "7");
  AppUtils::I2FormatSetParams(*gift, 3);
  CHECK(gift->GetText() == "3 regalos");
  Localize& binding = *gift->Object().Find<Localize>();
  // Another font must outlast new values.
  binding.SetTerms("Test_Gift", "Font_Title");
  AppUtils::I2FormatSetParams(*gift, 4);
  CHECK(binding.FontTerm() == "Font_Title");
  AppUtils::I2Format(gift, "Test_Missing");
  CHECK(gift->GetText() == "<color=red>Localization Not Found</color>");

  AppUtils::I2FormatAnimation(story, "Test_Long");
  CHECK(story->GetText() == "");
  // The tags do not count as letters, which leaves 20 and a typing time of 0.7 seconds. Half of it
  // shows about ten.
  Run(0.35f);
  CHECK(story->GetText().starts_with("twenty"));
  CHECK(story->GetText().size() < 14);
  Run(0.5f);
  CHECK(story->GetText() == "twenty letters <b>...</b>..");
  // Empty references must be passed over.
  AppUtils::I2FormatAnimation({}, "Test_Long");
  AppUtils::I2SetFont(Ref<Text>(), 1);
}
