/*
 * Checks the cutting of tagged text on its own, then typing through the frames of a World. A line
 * in Arabic script covers text that appears from its end.
 */
#include "platform/motion/tweens/look_tweens.h"

#include "platform/draw/text/arabic.h"
#include "platform/loop/world.h"

using namespace platform;

TEST_CASE("a text appears by letters, with its tags whole") {
  constexpr std::string_view kText = "Hé <color=red>du <b>da</b></color>!";
  CHECK(CountLetters(kText) == 9);
  const std::pair<int, std::string_view> cases[] = {
      {0, ""},    {2, "Hé"},  {4, "Hé <color=red>d</color>"}, {7, "Hé <color=red>du <b>d</b></color>"},
      {9, kText}, {99, kText}};
  for (const auto& [letters, shown] : cases) CHECK(FirstLetters(kText, letters) == shown);
  const std::string turned = ShapeArabic("دار");  // of three bytes each
  // Dropping two letters of three bytes leaves the one stored last, and the tags around it stay.
  CHECK(FirstLetters("<b>" + turned + "</b>", 1) == "<b>" + turned.substr(6) + "</b>");
}

TEST_CASE_FIXTURE(World, "typing takes its time") {
  struct Field : Counted {
    std::string text;
    void SetText(std::string value) { text = std::move(value); }
  };
  const Ptr<Field> field = New<Field>();
  // Four letters in a second, evenly: two after half of it.
  TypeTo(*field, "abcd", 1);
  Frame(0.5f);
  CHECK(field->text == "ab");
  Frame(0.5f);
  CHECK(field->text == "abcd");
}
