/*
 * Declares a small set of options and checks the values they take from given words, what they fall
 * back to, and the exact sentence for each kind of mistake.
 */
#include "platform/loop/command_line.h"

#include <doctest/doctest.h>

using namespace platform;

namespace {

struct Wishes : CommandLine {
  using CommandLine::CommandLine;
  bool quiet = Switch("--quiet", "says nothing");
  int frames = Count("--frames", "N", "ends after N frames", 7);
  double step = Number("--step", "SECONDS", "of a frame", 1, 60);
  std::string data = Text("--data", "FOLDER", "keeps the player's data in FOLDER", "home");
};

Wishes Read(std::vector<const char*> words) {
  // Stands in the place of the program's name, which the constructor skips. The words are copied
  // into strings, so the result outlives this vector.
  words.insert(words.begin(), "town");
  return Wishes(static_cast<int>(words.size()), words.data());
}

}  // namespace

TEST_CASE("every field takes its own words of the command line") {
  const Wishes wishes = Read({"--quiet", "--data", "/tmp/a b", "--frames", "300"});
  CHECK(wishes.quiet);
  CHECK(wishes.frames == 300);
  CHECK(wishes.data == "/tmp/a b");
  CHECK(wishes.Problem() == "");
  CHECK(Read({}).frames == 7);
  CHECK(Read({}).data == "home");
  CHECK(Read({"--help"}).HelpWanted());
  CHECK(Read({}).Help().find("--frames N") != std::string::npos);
}

TEST_CASE("a wrong command line says what is wrong") {
  CHECK(Read({"--frames"}).Problem() == "--frames needs a value");
  CHECK(Read({"--data", ""}).Problem() == "--data needs a value");
  // "3x" and "0.5" leave a rest behind the whole number, "-5" is not above 0, and "nan" has no
  // digits.
  for (const std::string word : {"3x", "-5", "0.5", "nan"}) {
    CHECK(Read({"--frames", word.c_str()}).Problem() ==
          "--frames needs a whole number above 0, not \"" + word + '"');
  }
  // All three can be read as numbers, but lie outside of the range.
  for (const std::string word : {"inf", "60.5", "-1"}) {
    CHECK(Read({"--step", word.c_str()}).Problem() ==
          "--step needs a number above 0 and up to 60, not \"" + word + '"');
  }
  CHECK(Read({"--quite"}).Problem() == "there is no option --quite");
  // The option takes the 3 and then finds its own name still in the list.
  CHECK(Read({"--frames", "3", "--frames", "4"}).Problem() == "--frames stands twice");
}
