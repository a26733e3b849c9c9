/*
 * Checks the way from objects to JSON and back on a few described types that between them cover
 * the kinds of fields. The first cases compare written text, the next ones fill objects and write
 * them again, and the last ones compare error messages with their line and column. Several
 * expected texts depend on the order in FIELDS, on the default values of Save and on exact
 * columns, so a change to one of these has to be followed in the others.
 */
#include "platform/data/json.h"

#include <doctest/doctest.h>

#include <array>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "platform/object/errors.h"

using namespace platform;

namespace {

// The gap before 7 leaves numbers such as 5 without a name. As a field a colour is written as its
// number; as the key of a map by its name, or by its number where it has none.
ENUM(Colour, Red, Green XML("gruen"), Blue = 7);

// Stands in JSON as one text: "day 4" loses its first four signs and the rest is read as an int. A
// text without that beginning is refused.
struct Day {
  int day = 0;
  void Spell(std::string& text) const { text += "day " + std::to_string(day); }
  bool Unspell(std::string_view text) {
    if (!text.starts_with("day ")) return false;
    return FromText(typeOf<int>, &day, text.substr(4));
  }
};

// Stands in JSON as its bare value. Renew sets handlers to 0, which shows a test that the content
// was replaced through it and not written past it.
struct Counter {
  int value = 0;
  int handlers = 3;
  const int& Content() const { return value; }
  int& Renew() {
    handlers = 0;
    return value;
  }
};

class Thing : public Counted {
 public:
  static void Describe(Description<Thing>);
  int size = 1;
  std::vector<Ptr<Thing>> parts;
};

struct Point {
  static void Describe(Description<Point>);
  int x = 0, y = 0;
};

// The fields written and total are not described, so they don't appear in the text; the two hooks
// set them, and the tests read them to see that the hooks ran.
class Save {
 public:
  static void Describe(Description<Save>);

  void OnSerializing() { ++written; }
  void OnDeserialized() { total = level + static_cast<int>(names.size()); }
  bool IsRich() const { return level > 10; }

  int level = 3;
  bool done = false;
  float speed = 0.1f;
  double exact = 2;
  std::string name = "a";
  Colour colour = Colour::Green;
  Day day;
  std::optional<Point> place;
  Ptr<Thing> thing;
  Counter gems;
  std::vector<std::string> names;
  std::deque<bool> flags;
  std::array<std::int8_t, 2> pair{};
  std::set<int> once;
  std::vector<Ptr<Thing>> cells;
  std::map<Colour, int> byColour;
  std::map<int, std::vector<Point>> byNumber;
  std::uint64_t seed = 0;
  int written = 0;
  int total = 0;
};

// The order of building: what the type says first wins nothing, what is read later does.
struct Item {
  static void Describe(Description<Item>);
  void Construct() { lives = kind * 10; }
  int lives = 0, kind = 0;
};

DESCRIBE(Thing) { FIELDS(size, parts); }
DESCRIBE(Point) { FIELDS(x, y); }
DESCRIBE(Save) {
  FIELDS(level, done, speed, exact, name, colour, day, place, thing, gems, names, flags, pair, once, cells,
         byColour);
  // This member's name in the text is "1", unlike the name of the field.
  FIELD(byNumber).Named("1");
  FIELDS(IsRich, seed);
  BEFORE_WRITING(OnSerializing);
  AFTER_READING(OnDeserialized);
}
DESCRIBE(Item) {
  FIELD(lives);
  FIELD(kind).ReadFirst();
  AFTER_FIRST(Construct);
}

// Ends what the test dropped.
struct Swept {
  ~Swept() { Sweep(); }
};

// Gives an empty text when nothing was raised, so a missing error fails the comparison too.
// Exceptions of other types pass through to the test framework.
std::string ErrorOf(auto deed) {
  try {
    deed();
  } catch (const Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST_CASE_FIXTURE(Swept, "a record is written whole, without what is empty") {
  Save save;
  // The empty place and thing are missing here, while empty lists and maps are written. The float
  // 0.1f appears as 0.1 because it is written as a float and not widened to a double first.
  CHECK(
      ToJson(save) ==
      R"({"level":3,"done":false,"speed":0.1,"exact":2.0,"name":"a","colour":1,"day":"day 0","gems":0,"names":[],)"
      R"("flags":[],"pair":[0,0],"once":[],"cells":[],"byColour":{},"1":{},"IsRich":false,"seed":0})");
  CHECK(save.written == 1);

  // Within a list an empty pointer is written as null, or the items behind it would move up. In
  // the map 5 comes before Blue, since the order is that of the numbers and Blue is 7.
  save.cells = {New<Thing>(), nullptr};
  save.byColour = {{Colour::Blue, 1}, {Colour{5}, 2}};
  const auto text = ToJson(save);
  CHECK(text.find(R"("cells":[{"size":1,"parts":[]},null])") != std::string::npos);
  CHECK(text.find(R"("byColour":{"5":2,"Blue":1})") != std::string::npos);
}

TEST_CASE("fractions are written as short as they read back") {
  // The cases stand on both sides of the bounds: 0.00001 is still written out and 1e-6 is not,
  // 999999999999999 is written out and 1e15 is not.
  const std::pair<double, const char*> cases[] = {{-0.0, "-0.0"},
                                                  {-3, "-3.0"},
                                                  {-12.625, "-12.625"},
                                                  {0.00001, "0.00001"},
                                                  {1e-6, "1e-06"},
                                                  {1e15, "1e+15"},
                                                  {999999999999999, "999999999999999.0"},
                                                  {0.1 + 0.2, "0.30000000000000004"},
                                                  {0.12345678901234, "0.12345678901234"}};
  for (const auto& [number, text] : cases) {
    CHECK(ToJson(number) == text);
    // Comparing texts also catches a lost sign, because -0.0 == 0.0 holds for the numbers.
    CHECK(ToJson(FromJson<double>(text)) == text);
  }
}

TEST_CASE("long texts are written whole and in order") {
  std::vector<std::string> texts;
  std::string expected = "[";
  // Sizes grow by 1 up to 8 and then by about an eighth, so the pieces meet the writer's buffer of
  // 4096 at many offsets and finally exceed it. The text with a line break takes the path for
  // escapes, the plain one the path for copying.
  for (std::size_t size = 1; size < 10000; size += 1 + size / 8) {
    const std::string letters(size, 'a');
    texts.insert(texts.end(), {letters, letters + '\n'});
    expected += '"' + letters + "\",\"" + letters + "\\n\",";
  }
  expected.back() = ']';
  CHECK(ToJson(texts) == expected);
}

TEST_CASE_FIXTURE(Swept, "a record is filled from what the text has, and keeps the rest") {
  Save save;
  // Red must survive, because a map keeps its entries, and "old" must go, because a list is
  // replaced.
  save.byColour = {{Colour::Red, 1}};
  save.names = {"old"};
  FromJson(
      R"({"LEVEL": 12, "done": true, "speed": 1e-1, "unknown": [1, {"a": null}], "colour": "Blue", "day": "day 4",
               "place": {"y": 2}, "thing": {"parts": [null, {"size": 5}]}, "gems": 9, "names": ["x", "\u00e9\n"],
               "flags": [true], "pair": [1, -128], "once": [3, 1, 3], "byColour": {"Green": 2, "7": 3},
               "1": {"-4": [{"x": 1}]}, "IsRich": false, "seed": 18446744073709551615})",
      save);
  CHECK(save.level == 12);
  CHECK(save.done);
  CHECK(save.speed == 0.1f);
  CHECK(save.exact == 2);
  CHECK(save.colour == Colour::Blue);
  CHECK(save.day.day == 4);
  CHECK(save.place->y == 2);
  CHECK(!save.thing->parts[0]);
  CHECK(save.thing->parts[1]->size == 5);
  CHECK(save.gems.value == 9);
  CHECK(save.gems.handlers == 0);
  CHECK(save.names == std::vector<std::string>{"x", "é\n"});
  CHECK(save.flags == std::deque<bool>{true});
  CHECK(save.pair[1] == -128);
  CHECK(save.once == std::set<int>{1, 3});
  CHECK(save.byColour == std::map<Colour, int>{{Colour::Red, 1}, {Colour::Green, 2}, {Colour::Blue, 3}});
  CHECK(save.byNumber[-4][0].x == 1);
  CHECK(save.seed == 18446744073709551615u);
  // Level 12 and two names, added up by the hook after all fields were read.
  CHECK(save.total == 14);

  // IsRich is true in this text and is passed over when read; it is computed again from the level.
  const auto again = FromJson<Save>(ToJson(save));
  CHECK(ToJson(again) == ToJson(save));
  CHECK(ToJson(FromJson<Save>(ToJson(save, JsonStyle::Indented))) == ToJson(save));
}

TEST_CASE_FIXTURE(Swept, "fields that others follow from are read first") {
  // The lives stand before the kind in the text, and still 7 wins over the 40 that Construct
  // derives.
  const auto item = FromJson<Item>(R"({"lives": 7, "kind": 4})");
  CHECK(item.lives == 7);
  CHECK(FromJson<Item>(R"({"kind": 4})").lives == 40);
}

TEST_CASE_FIXTURE(Swept, "faults of content are told with their places") {
  // Without a list for problems the first fault raises.
  CHECK(ErrorOf([] { FromJson<Save>("{\"level\": 1,\n \"pair\": [1, 200]}"); }) ==
        "2:14 Save.pair[1]: 200 does not fit here");

  // With a list reading goes on to the end, so the level behind six faults still arrives. The 1 in
  // names is no fault, since a text takes a number as it is written. Within place the messages
  // name Point, the innermost class.
  Problems problems;
  const auto save = FromJson<Save>(R"({"levle": 1, "names": [1, {}], "colour": "Geen",
  "place": {"x": [], "z": 1}, "pair": [1, 2, 3], "level": 5})",
                                   {.allNamesKnown = true, .problems = &problems, .file = "save.json"});
  const char* expected[] = {
      "save.json:1:11 Save.levle: Save has no such field; did you mean \"level\"?",
      "save.json:1:27 Save.names[1]: a text should stand here",
      "save.json:1:42 Save.colour: there is no value \"Geen\"; did you mean \"Green\"?",
      "save.json:2:18 Point.x: a number should stand here",
      "save.json:2:27 Point.z: Point has no such field",
      "save.json:2:46 Save.pair[2]: the list has no room for this",
  };
  REQUIRE(problems.size() == std::size(expected));
  for (std::size_t i = 0; i < problems.size(); ++i) CHECK(problems[i] == expected[i]);
  CHECK(save.level == 5);
}

TEST_CASE_FIXTURE(Swept, "faults of the text are told with their places") {
  // Point has no field "a", so the values here are merely skipped, and their errors have to be
  // found on that way too.
  const std::pair<const char*, const char*> cases[] = {
      {"", "1:1 the text ends where a value should stand"},
      {"{\"a\": 1", "1:8 the text ends too early"},
      {"{\"a\" 1}", "1:6 a colon is missing"},
      {"{\n\"a\": 01}", "2:6 a number can't begin with 0"},
      {"{\"a\": 1e999}", "1:7 the number is too large"},
      {"{\"a\": \"\\u12\"}", "1:10 four hexadecimal digits are missing"},
      {"{\"a\": \"b", "1:7 the text in quotes has no end"},
      {"{} {}", "1:4 something stands after the end"},
      {"{,}", "1:2 a name in quotes should stand here"},
      {"{\"a\": tru}", "1:7 no value begins like this"},
  };
  for (const auto& [text, error] : cases) CHECK(ErrorOf([&] { FromJson<Point>(text); }) == error);
  // The brackets are never closed, but the depth has to be noticed before the end of the text is
  // reached.
  CHECK(
      ErrorOf([] { FromJson<Point>("{\"a\": " + std::string(100000, '[')); }).ends_with("nested too deeply"));
}
