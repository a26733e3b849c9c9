/*
 * Pins down how int and float properties speak to subscribers: the present value at once, then
 * changes in order, even when a handler sets the value or subscribes while being told. Closing,
 * JSON and unusual floats are covered too.
 */
#include "core/reactive/obscured_property.h"

#include <cmath>

#include "platform/data/json.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a counter tells its changes in the order of subscription") {
  ObscuredIntReactiveProperty count(5);
  std::string told;
  const auto as = [&](std::string name) {
    return [&told, name](int value) { told += Format("{}{} ", name, value); };
  };
  const Ptr<Tie> first = count.Subscribe(Process(), as("a"));
  count.Subscribe(Process(), as("b"));
  // Setting an equal value is silent, while SetAndTell below speaks regardless: hence one pair of
  // 5s and two pairs of 6s.
  count.Set(5);
  count.Set(6);
  count.SetAndTell(6);
  CHECK(told == "a5 b5 a6 b6 a6 b6 ");
  first->Cut();
  first->Cut();
  told.clear();
  count.Set(7);
  CHECK(told == "b7 ");

  // Once closed it still holds values, and completes who comes.
  told.clear();
  count.Values().Subscribe(Process(), as("c"), [&] { told += "end "; });
  count.Close();
  count.Set(8);
  count.Subscribe(Process(), as("d"));
  count.Values().Subscribe(Process(), as("e"), [&] { told += "late end "; });
  CHECK(count.Get() == 8);
  // c hears 7 and the completion. The 8 is stored but told to nobody; d stays silent and e gets
  // only the completion.
  CHECK(told == "c7 end late end ");
}

TEST_CASE_FIXTURE(World, "a value that is set while it is told leaves nobody on the older one") {
  ObscuredIntReactiveProperty energy(1);
  std::vector<int> early, late;
  energy.Subscribe(Process(), [&](int now) {
    early.push_back(now);
    // Sets the value inside its own telling. The early subscriber hears 9 and then 5; the later
    // one skips 9 and hears just 5.
    if (now > 5) energy.Set(5);
  });
  energy.Subscribe(Process(), [&](int now) { late.push_back(now); });
  energy.Set(9);
  CHECK(early == std::vector{1, 9, 5});
  CHECK(late == std::vector{1, 5});

  // Who is added while a value is told hears it at once, and again in its turn.
  std::vector<int> added;
  energy.Subscribe(Process(), [&](int now) {
    if (now == 3) energy.Subscribe(Process(), [&](int value) { added.push_back(value); });
  });
  energy.Set(3);
  CHECK(added == std::vector{3, 3});

  // But only once when nobody else is left.
  ObscuredIntReactiveProperty coins(0);
  std::vector<int> heard;
  Ptr<Tie> only = coins.Subscribe(Process(), [&](int now) {
    // Subscribing calls this with 0 before `only` has been assigned, so it must return before the
    // Cut().
    if (now == 0) return;
    only->Cut();
    coins.Subscribe(Process(), [&](int value) { heard.push_back(value); });
  });
  coins.Set(1);
  coins.Set(2);
  CHECK(heard == std::vector{1, 2});
}

TEST_CASE_FIXTURE(World, "counters are bare numbers in texts, and reading makes new ones") {
  std::vector<ObscuredIntReactiveProperty> counts(1);
  int told = 0;
  counts[0].Subscribe(Process(), [&] { ++told; });
  CHECK(ToJson(counts) == "[0]");
  // Reading replaces the elements, so the old subscription hears neither 12 nor 13; its one call
  // came from subscribing.
  FromJson("[12]", counts);
  CHECK(counts[0].Get() == 12);
  counts[0].Set(13);
  CHECK(told == 1);

  ObscuredFloatReactiveProperty share(0.0f);
  int changes = 0;
  share.Subscribe(Process(), [&] { ++changes; });
  // -0.0f equals 0.0f, so this is no change. NaN doesn't equal even itself, so both settings below
  // are told: 1 + 2 = 3.
  share.Set(-0.0f);
  CHECK(changes == 1);
  share.Set(std::nanf(""));
  share.Set(std::nanf(""));
  CHECK(changes == 3);
}
