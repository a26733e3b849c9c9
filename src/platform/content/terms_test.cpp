/*
 * Tests the lookup with made-up terms that are added to the real tables and stay there.
 */
#include "platform/content/terms.h"

#include "platform/loop/world.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a term is looked up in the present language, else in English") {
  Terms::Add(R"({"English": {"Test_Only": "only", "Test_Tea": "tea"}, "Spanish": {"Test_Tea": "té"}})");
  int changes = 0;
  Terms::LanguageChanged().Add(Process(), [&] { ++changes; });
  // The language is shared by the whole program, so it is set back even when a check ends the case
  // early.
  const Finally back([] { Terms::SetLanguage("English"); });

  CHECK(*Terms::Find("Test_Tea") == "tea");
  CHECK(*Terms::Find("Test_Tea", "Spanish") == "té");
  Terms::SetLanguage("Spanish");
  Terms::SetLanguage("Spanish");
  Terms::SetLanguage("Klingon");
  // Of the three calls only the first counts: the second names the present language, the third an
  // unknown one.
  CHECK(changes == 1);
  CHECK(Terms::LanguageCode() == "es");
  CHECK(*Terms::Find("Test_Tea") == "té");
  CHECK(*Terms::Find("Test_Only") == "only");
  CHECK_FALSE(Terms::Find("Test_Nothing"));
  CHECK(Terms::SupportedLanguage("Chinese/Simplified") == "Chinese (Simplified)");
  CHECK(Terms::SupportedLanguage("Russian").empty());
  CHECK_THROWS_AS(Terms::Add(R"({"Klingon": {}})", "file"), Error);
}
