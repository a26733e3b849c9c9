/*
 * Runs the writer in a test World and compares the label after each frame.
 */
#include "lobby/dialogues/text_writer.h"

#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "the writer types whole letters in their order, inside their tags and lines") {
  // Each shaped letter takes three bytes, so substr(6) holds the last letter and substr(3) the
  // last two.
  const std::string peace = ShapeArabic("سلم");
  const struct {
    std::string text;
    std::vector<std::string> steps;
  } cases[] = {{"ä<b>ö</b><", {"ä<b></b>", "ä<b>ö</b>", "ä<b>ö</b><"}},
               {"a\nb", {"a\n", "a\n", "a\nb"}},
               {peace, {peace.substr(6), peace.substr(3), peace}}};
  Text& text = SceneObject::Make().Add<Text>();
  const auto writer = New<TextWriter>();
  for (const auto& [whole, steps] : cases) {
    writer->StartWriter(text, whole, 20);
    for (const std::string& step : steps) {
      CHECK(writer->CanSkip);
      // A letter is due every 0.05 seconds, so frames of 0.06 bring the count to 1, 2 and 3 (1.2,
      // 2.4 and 3.6 rounded down).
      Frame(0.06f);
      CHECK(text.GetText() == step);
    }
    CHECK_FALSE(writer->CanSkip);
  }

  // A slow computer does not make him wait for it.
  writer->StartWriter(text, "abcdefgh", 20);
  // 0.2 seconds at speed 20 make 4 letters due at once.
  for (const char* step : {"abcd", "abcdefgh"}) {
    Frame(0.2f);
    CHECK(text.GetText() == step);
  }
}
