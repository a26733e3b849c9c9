/*
 * Tests the filling of translated texts, the shipped term files and the helpers for joining and
 * decoding strings. The first case adds terms of its own and counts what is logged, the next two
 * go through the shipped content, and the last one needs no World.
 */
#include "scene/localized_text.h"

#include "platform/content/content.h"
#include "platform/data/json_object.h"
#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"
#include "scene/game_log.h"
#include "scene/strings.h"

using namespace platform;
using namespace Vestra;

namespace {
// Counts warnings for as long as it lives. The log holds its address, so it must stay in place and
// take itself off the list at the end.
struct Warnings {
  Warnings() { AddLogListener(&Note, this); }
  ~Warnings() { RemoveLogListener(&Note, this); }
  static void Note(void* self, const LogLine& line) {
    static_cast<Warnings*>(self)->count += line.kind == LogKind::Warning;
  }
  int count = 0;
};
}  // namespace

TEST_CASE_FIXTURE(World, "texts of the merge game are translated and filled") {
  Terms::Add(R"({"English": {"Test_Two": "{0} of {1:N0}", "Test_Empty": ""}})");
  CHECK(AppUtils::I2Format("Test_Two", 3, 1500) == "3 of 1,500");
  // No Korean text was added, so the English one answers.
  CHECK(AppUtils::I2FormatByLanguage("Test_Two", "Korean", "x", 2.0) == "x of 2");
  CHECK(AppUtils::GetSubscriptionLocalization("gold_subscription_1", "$2") == "$2 a week");
  CHECK(AppUtils::GetSubscriptionLocalization("gold_1", "$2") == "$2");

  // A key without text shows itself and is logged once, also with the log switched off.
  const Warnings warnings;
  AppUtils::IsLog = false;
  // Switches the log on again even when a check ends the case early.
  const Finally on([] { AppUtils::IsLog = true; });
  CHECK(AppUtils::CheckI2Key("Test_Empty"));
  CHECK_FALSE(AppUtils::CheckI2Key("Test_Unknown"));
  CHECK(AppUtils::I2Format("Test_Empty") == "<color=red>Test_Empty</color>");
  for (int i = 0; i < 2; ++i)
    CHECK(AppUtils::I2Format("Test_Unknown", 1) == "<color=red>Test_Unknown</color>");
  // One for Test_Empty and one for Test_Unknown; the second round of the loop adds none, nor do
  // the calls of CheckI2Key.
  CHECK(warnings.count == 2);

  // Values that do not fit leave the translation as it is.
  CHECK(AppUtils::I2Format("Test_Two", 3) == "{0} of {1:N0}");
  // With IsLog off only the exception is logged. Taking the errors also clears them for the count
  // below.
  CHECK(TakeErrors().size() == 1);
  AppUtils::IsLog = true;
  AppUtils::I2Format("Test_Two", 3);
  const auto errors = TakeErrors();
  // With IsLog on, the line with the text and its values comes first and the exception second.
  REQUIRE(errors.size() == 2);
  CHECK(errors[0] == "I2Format Exception {0} of {1:N0} 3");
}

TEST_CASE_FIXTURE(World, "the shipped texts of the merge game can be filled") {
  const JsonObject languages = JsonObject::Parse(*ReadContent("texts/terms_english.json"));
  for (const auto& [term, text] : languages["English"].AsObject()) {
    CHECK_MESSAGE(!AppUtils::I2Format(term, "one", "two").contains("<color=red>"), term);
    // Texts that need shaping are let off; the others must be stored just as the file has them.
    CHECK((NeedsShaping(text.AsText()) || text.AsText() == *Terms::Find(term)));
  }
}

// Turning a text round can tear its places apart.
TEST_CASE_FIXTURE(World, "Arabic texts take the same values as the English ones") {
  const std::vector<std::string> files = ContentNames("texts/terms_arabic");
  // Without files the loops below would check nothing and still pass.
  REQUIRE_FALSE(files.empty());
  for (const std::string& file : files) {
    for (const auto& [term, text] : ParseJson(*ReadContent(file), file).AsObject()["Arabic"].AsObject()) {
      CAPTURE(term);
      REQUIRE(AppUtils::CheckI2Key(term, "English"));
      for (const char* value : {"<1>", "<2>"}) {
        // Each value must appear in both languages or in neither, while their order may differ.
        CHECK(AppUtils::I2FormatByLanguage(term, "Arabic", "<1>", "<2>").contains(value) ==
              AppUtils::I2FormatByLanguage(term, "English", "<1>", "<2>").contains(value));
      }
    }
  }
}

TEST_CASE("texts are joined, cut by bytes and repaired") {
  CHECK(AppUtils::StringConcat("Quest_", 12, '_', 1.5f, std::string("x")) == "Quest_12_1.5x");
  CHECK(AppUtils::CheckStringEmpty("0"));
  CHECK_FALSE(AppUtils::CheckStringEmpty("00"));
  // The letter é takes two bytes. Two bytes from 0 cut it in half, and the half becomes the
  // replacement character; two bytes from 1 take it whole.
  CHECK(AppUtils::ByteSubstring("née", 0, 2) == "n\uFFFD");
  CHECK(AppUtils::ByteSubstring("née", 1, 2) == "é");
  // The two bytes of é, C3 and A9, are each read as a letter.
  CHECK(AppUtils::Utf16ToUtf8("é") == "Ã©");
  // The bytes of 한 in the Korean encoding, each read as a letter of its own.
  CHECK(AppUtils::GetKoreanEncodedString("ÇÑ") == "한");
  CHECK(AppUtils::GetKoreanEncodedUTF8("a").contains("a"));
}
