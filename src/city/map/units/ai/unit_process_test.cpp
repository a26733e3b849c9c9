/*
 * Runs three nested processes up to a wait in the innermost, lets that one act on the stack, and
 * compares the order in which the levels go on and end.
 */
#include "city/map/units/ai/unit_process.h"

#include <doctest/doctest.h>

#include "platform/object/counted.h"

using namespace platform;
using namespace Ostrel;

namespace {

// A life of three levels that writes down what happens: capitals begin a level, small letters end it.
struct Diary {
  UnitProcess Life() {
    const Finally end([&] { text += 'l'; });
    text += 'L';
    co_yield Errand();
    text += '.';
    co_yield UnitProcess::Wait();
  }
  UnitProcess Errand() {
    const Finally end([&] { text += 'e'; });
    text += 'E';
    co_yield Step();
    text += '!';
  }
  UnitProcess Step() {
    const Finally end([&] { text += 's'; });
    text += 'S';
    co_yield UnitProcess::Wait();
    midway(stack);
    text += '-';
  }

  void (*midway)(ProcessStack&);
  std::string text;
  // Declared after text so that it is destroyed first: frames still waiting write their small
  // letter into text.
  ProcessStack stack;
};

}  // namespace

TEST_CASE("unit processes: what the innermost does to the stack") {
  // Break drops Errand at once, so its e comes before the dash; after Clear, Step still runs to
  // its end, and then Errand and Life are dropped from the top down.
  const struct {
    void (*midway)(ProcessStack&);
    std::string then;
  } cases[] = {
      {[](ProcessStack&) {}, "-s!e."},
      {[](ProcessStack& stack) { stack.Break(); }, "e-s."},
      {[](ProcessStack& stack) { stack.Clear(); }, "-sel"},
      {[](ProcessStack&) { Raise("tripped"); }, "sel tripped"},
  };
  for (const auto& [midway, then] : cases) {
    Diary diary{midway};
    diary.stack.Push(diary.Life());
    CHECK(diary.text == "");
    diary.stack.Advance();
    CHECK(std::exchange(diary.text, "") == "LES");
    try {
      diary.stack.Advance();
    } catch (const Error& error) {
      diary.text += Format(" {}", error.what());
    }
    CHECK(diary.text == then);
  }
}
