#include "core/helpers/defaults.h"

#include <array>

#include <doctest/doctest.h>

#include "core/constants/city_game.h"

using namespace Vestra;

TEST_CASE("what is missing is replaced by its default") {
  int (*half)(int) = [](int number) { return number / 2; };
  CHECK(ActionExt::NotNullCall(half, 8) == 4);
  half = nullptr;
  CHECK(ActionExt::NotNullCall(half, 8) == 0);
  Actions::Empty();
  Actions::Empty(5, "text");
  // ValuesOf sorts by signed value here, so the negative Undefined comes first.
  CHECK(EnumHelper::ValuesOf<Ostrel::Platform>().front() == Ostrel::Platform::Undefined);
  CHECK(Dummies::Lists<int>::Empty.empty());
  std::array<std::array<int, 2>, 3> table{};
  ArrayHelper::Fill(table, 7);
  CHECK(table == std::array<std::array<int, 2>, 3>{{{7, 7}, {7, 7}, {7, 7}}});
}
