/*
 * Tests the JSON types from outside. Random texts, some broken on purpose, go to both ParseJson
 * and Boost.JSON: the two must agree on which texts are right and, through Same, on the values,
 * and what ParseJson took must survive being written and read again. Fixed cases then cover shared
 * handles, member order, escapes, strict and converting getters, and JSON inside described
 * records.
 */
#include "platform/data/json_object.h"

#include <doctest/doctest.h>

#include <boost/json.hpp>
#include <random>

#include "platform/data/json.h"
#include "platform/object/errors.h"

using namespace platform;

namespace {

struct Request {
  static void Describe(Description<Request>);
  JsonObject data;
  JsonValue var;
  std::optional<JsonArray> awards;
};
DESCRIBE(Request) { FIELDS(data, var, awards); }

// Random JSON text: mostly right, with strange numbers, escapes and spaces, and now and then a sign too much.
class RandomText {
 public:
  explicit RandomText(unsigned seed) : random_(seed) {}

  std::string Make() {
    text_.clear();
    Value(0);
    // About one text in three gets one or two faults. They hit bytes, not letters, so an edit can
    // cut a ü in half. The loop stops at an empty text because Below can't take 0.
    for (unsigned faults = Below(3) ? 0 : 1 + Below(2); faults > 0 && !text_.empty(); --faults) {
      const auto at = Below(text_.size());
      if (Below(2)) {
        text_.erase(at, 1 + Below(3));
      } else {
        text_.insert(at, 1, Pick("{}[],:\"\\0123-+.eE tfn\n"));
      }
    }
    return text_;
  }

 private:
  std::size_t Below(std::size_t end) { return random_() % end; }
  char Pick(std::string_view signs) { return signs[Below(signs.size())]; }

  void Value(int depth) {
    Space();
    // Lists and objects, cases 7 and 8, are drawn only below depth 5, which ends the recursion.
    switch (Below(depth < 5 ? 9 : 7)) {
      case 0:
        text_ += "null";
        break;
      case 1:
        text_ += Below(2) ? "true" : "false";
        break;
      case 2:
      case 3:
      case 4:
        Number();
        break;
      case 5:
      case 6:
        Text();
        break;
      case 7:
        List(depth, '[', ']', false);
        break;
      case 8:
        List(depth, '{', '}', true);
        break;
    }
    Space();
  }
  void Space() {
    while (!Below(4)) text_ += Pick(" \n\t\r");
  }
  void Digits(std::size_t most) {
    for (auto count = 1 + Below(most); count > 0; --count) text_ += Pick("0123456789");
  }
  void Number() {
    if (!Below(3)) text_ += '-';
    if (Below(3)) {
      text_ += Pick("123456789");
      // With the digit before, this makes up to 23 digits, more than 64 bits can hold.
      if (Below(2)) Digits(Below(8) ? 5 : 22);
    } else {
      text_ += '0';
    }
    if (!Below(3)) {
      text_ += '.';
      Digits(20);
    }
    if (!Below(4)) {
      text_ += Pick("eE");
      if (Below(2)) text_ += Pick("+-");
      Digits(Below(5) ? 2 : 3);
    }
  }
  void Text() {
    text_ += '"';
    for (auto count = Below(12); count > 0; --count) {
      const char* const parts[] = {"a",   "b",    " ",    "ü",   "€",       "😀",
                                   "\\n", "\\\"", "\\\\", "\\/", "\\u00e9", "\\u20AC"};
      text_ += parts[Below(std::size(parts))];
    }
    text_ += '"';
  }
  void List(int depth, char begin, char end, bool names) {
    text_ += begin;
    const auto count = Below(20) ? Below(4) : Below(40);
    for (std::size_t i = 0; i < count; ++i) {
      if (i > 0) text_ += ',';
      if (names) {
        Space();
        // Text also makes empty names, so an object may repeat one; both readers then keep the
        // last value.
        Text();
        Space();
        text_ += ':';
      }
      Value(depth + 1);
    }
    Space();
    text_ += end;
  }

  std::mt19937 random_;
  std::string text_;
};

// Boost's kind decides which getter is called on ours. One of another kind raises instead of
// giving false, and the test's catch turns that into a failure, since Boost reported no error.
bool Same(const JsonValue& ours, const boost::json::value& theirs) {
  switch (theirs.kind()) {
    case boost::json::kind::null:
      return ours.IsNull();
    case boost::json::kind::bool_:
      return ours.AsBool() == theirs.get_bool();
    case boost::json::kind::int64:
      return ours.AsWhole() == theirs.get_int64();
    // Beyond the signed 64 bits, as with 9223372036854775808, ours is a fraction, so the two are
    // compared as doubles.
    case boost::json::kind::uint64:
      return ours.AsNumber() == static_cast<double>(theirs.get_uint64());
    case boost::json::kind::double_: {
      // Theirs is off by a little at times, and 0e400 is no number for it.
      const double other = theirs.get_double();
      return std::isnan(other) || std::abs(ours.AsNumber() - other) <= 1e-14 * std::abs(other);
    }
    case boost::json::kind::string:
      return ours.AsText() == std::string_view(theirs.get_string());
    case boost::json::kind::array: {
      const auto array = ours.AsArray();
      if (array.Size() != theirs.get_array().size()) return false;
      for (std::size_t i = 0; i < array.Size(); ++i)
        if (!Same(array[i], theirs.get_array()[i])) return false;
      return true;
    }
    case boost::json::kind::object: {
      const auto object = ours.AsObject();
      // With equal sizes it is enough to find each of their names in ours. The order of members is
      // not compared.
      if (object.Size() != theirs.get_object().size()) return false;
      for (const auto& [key, value] : theirs.get_object())
        if (!Same(object[std::string_view(key)], value)) return false;
      return true;
    }
  }
  return false;
}

}  // namespace

TEST_CASE("random texts are read as another reader reads them") {
  RandomText random(20);
  int right = 0, wrong = 0;
  for (int i = 0; i < 20'000; ++i) {
    const auto text = random.Make();
    boost::json::error_code error;
    // The faults can leave broken UTF-8, which Boost refuses unless told otherwise.
    const auto theirs = boost::json::parse(text, error, {}, {.allow_invalid_utf8 = true});
    try {
      const auto ours = ParseJson(text);
      INFO(text);
      REQUIRE(!error);
      REQUIRE(Same(ours, theirs));
      REQUIRE(ParseJson(ours.ToJson({.indented = i % 2 == 0})) == ours);
      ++right;
    } catch (const Error& fault) {
      const std::string what = fault.what();
      if (what.ends_with("the number is too large")) continue;  // infinite for the other reader
      INFO(text, "\n", what);
      REQUIRE(error);
      ++wrong;
    }
  }
  // Without these bounds the loop could pass on texts that are nearly all right or nearly all
  // broken.
  CHECK(right > 5'000);
  CHECK(wrong > 2'000);
}

TEST_CASE("objects and arrays are shared handles in order") {
  JsonObject data{{"b", 1}, {"a", nullptr}};
  JsonObject envelope{{"action", "execute"}, {"data", data}};
  const auto batch = JsonArray::Of(data, 2.0, "x");
  // Both changes come after data was put into envelope and batch and must show in both. Set gives
  // b a value of another kind but leaves it in first place.
  data.Add("late", true);
  data.Set("b", "Entity\\BuyEntity");
  CHECK(envelope.ToJson() == R"({"action":"execute","data":{"b":"Entity\\BuyEntity","a":null,"late":true}})");
  CHECK(batch.ToJson() == R"([{"b":"Entity\\BuyEntity","a":null,"late":true},2.0,"x"])");
  CHECK_THROWS_WITH(data.Add("a", 1), "a JSON object has \"a\" already");
  CHECK_THROWS_WITH(data["c"], "a JSON object has no \"c\"");
  CHECK(data.Remove("b"));
  CHECK(envelope["data"].AsObject().begin()->key == "a");

  // Removing every second member must not disturb the lookup of those behind it, nor the order:
  // 999 stays last.
  JsonObject large;
  for (int i = 0; i < 1000; ++i) large.Add(std::to_string(i), i);
  for (int i = 0; i < 1000; i += 2) CHECK(large.Remove(std::to_string(i)));
  for (int i = 0; i < 1000; ++i) CHECK(large.GetInt(std::to_string(i), -1) == (i % 2 ? i : -1));
  CHECK(std::prev(large.end())->key == "999");

  // Two matching halves become one letter. A first half before an A, and a second half alone, each
  // become U+FFFD, and the A is kept.
  CHECK(ParseJson(R"("\ud83d\ude00 \ud83d\u0041 \ude00")").AsText() == "😀 \uFFFDA \uFFFD");
  // The byte FF is no UTF-8 and comes out as the replacement sign. The z also ends the hex escape
  // in the literal, which would take in further hex digits.
  CHECK(JsonValue("é😀\xFFz\x01").ToJson({.ascii = true}) == R"("\u00e9\ud83d\ude00\ufffdz\u0001")");

  // data now holds itself, so writing it has to raise instead of recursing without end. Clear
  // breaks the circle of handles.
  data.Add("self", data);
  CHECK_THROWS_AS(data.ToJson(), Error);
  data.Clear();
}

TEST_CASE("getters take what is there, or none, or raise") {
  const auto data = JsonObject::Parse(
      R"({"int": 3, "fraction": 2.5, "round": 2.0, "text": "4", "null": null, "big": 5000000000, "list": [], "on": true,
          "large": 1e300})");
  CHECK(data.GetInt("int") == 3);
  // GetInt doesn't convert: 2.0 is a fraction, "4" a text, and 5000000000 doesn't fit an int.
  for (const auto* key : {"round", "text", "null", "big", "list", "missing"}) CHECK(!data.GetInt(key));
  CHECK(data.GetLong("big", 0) == 5'000'000'000);
  CHECK(data.GetNumber("int", 0) == 3);
  CHECK(data.GetBool("on", false));
  CHECK(data.GetBool("int", false) == false);
  CHECK(data.GetArray("list")->IsEmpty());
  CHECK(!data.GetObject("list"));
  CHECK(data.Contains("null"));

  // Halfway between 2 and 3, so it goes to the even 2.
  CHECK(data["fraction"].ToInt() == 2);
  CHECK(data["text"].ToInt() == 4);
  CHECK(data["null"].ToInt() == 0);
  for (const auto* key : {"big", "list", "on", "large"}) CHECK_THROWS_AS(data[key].ToInt(), Error);
  CHECK_THROWS_WITH(data.GetNonNullInt("missing"), "int value not specified: missing");
  CHECK_THROWS_AS(data.GetNonEmptyString("list"), Error);
  CHECK_THROWS_WITH(data["int"].AsBool(), "true or false was expected in JSON, not a whole number");
}

TEST_CASE("records may hold JSON of any shape") {
  const auto request = FromJson<Request>(R"({"data": {"x": [1]}, "var": null})");
  CHECK(request.data.GetArray("x")->Size() == 1);
  // The null var and the unset awards are both left out.
  CHECK(ToJson(request) == R"({"data":{"x":[1]}})");
}
