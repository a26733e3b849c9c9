/*
 * Tries the list and map helpers on small inputs, empty ones included, and the overlap and sorting
 * of map objects on local structs. Those structs work because the functions ask only for members
 * of the right names, not for a base class. Cases with chance check what holds for every draw.
 */
#include "core/collections/sequences.h"

#include <doctest/doctest.h>

#include <optional>

#include "core/collections/map_objects.h"
#include "core/geometry/vector2i.h"

using namespace Vestra;

TEST_CASE("lists are filled, searched and cut into rows") {
  std::vector<int> list;
  AddRangeIfNotContained(list, std::vector{1, 1, 2, 1});
  CHECK(list == std::vector{1, 2});
  const auto isBig = [](int value) { return value > 5; };
  CHECK(FirstOr(list, isBig, 9) == 9);
  // Nothing exceeds 5, so the first element stands in.
  CHECK(WhereOrFirstOrDefault(list, isBig) == 1);
  CHECK(WhereOrFirstOrDefault(std::vector<int>(), isBig) == 0);
  CHECK(SelectWhereNotNull(list, [](int value) {
          return value > 1 ? std::optional(value) : std::nullopt;
        }).size() == 1);

  using Rows = std::vector<std::vector<int>>;
  CHECK(Split(std::vector{1, 2, 3, 4, 5, 6, 7}, 3) == Rows{{1, 2, 3}, {4, 5, 6}, {7}});
  CHECK(Split(std::vector{1, 2, 3, 4}, 2) == Rows{{1, 2}, {3, 4}});
  CHECK(Split(std::vector{1, 2}, 0).empty());
  CHECK(Reverse(std::map<int, char>{{1, 'v'}, {2, 'v'}}) == std::map<char, int>{{'v', 1}});
  CHECK(ToHumanReadableString(std::vector{1, 2, 3}) == "[ 1, 2, 3 ]");
  CHECK(ToHumanReadableString(std::vector<int>()) == "[  ]");
}

TEST_CASE("chance takes what is there") {
  std::vector<int> list{1, 2, 3, 4};
  Shuffle(list);
  std::ranges::sort(list);
  CHECK(list == std::vector{1, 2, 3, 4});
  CHECK(RandomOf(std::vector<int>()) == 0);
  CHECK(RandomOf(std::vector{7}) == 7);
  int tested = 0;
  // The predicate fails every time and counts its calls: 4 shows that the search from a random
  // start wraps around and meets each item once.
  CHECK(RandomOrDefault(list, [&](int) { return ++tested < 0; }) == 0);
  CHECK(tested == 4);
  for (int i = 0; i < 20; ++i) CHECK(RandomOrDefault(list, [](int value) { return value == 3; }) == 3);
  CHECK(RandomOrDefault(std::vector<int>(), [](int) { return true; }) == 0);
}

TEST_CASE("objects of the map overlap and cover each other") {
  struct Bounds {
    Vector2i min, max;
  };
  const Bounds bounds{{0, 0}, {4, 4}};
  CHECK(Overlap(bounds, Bounds{{3, 3}, {5, 5}}));
  // The maximum is exclusive: sharing only the edge x = 4 is no overlap.
  CHECK_FALSE(Overlap(bounds, Bounds{{4, 0}, {8, 4}}));
  CHECK(Overlap(bounds, bounds));
  CHECK_FALSE(Overlap(Bounds{{1, 1}, {1, 4}}, Bounds{{1, 1}, {1, 4}}));

  struct Tree {
    int layer, order;
    int SortingLayerName() const { return layer; }
    int SortingOrder() const { return order; }
  };
  CHECK(CompareSorting(Tree{2, 0}, Tree{1, 9}) == 1);
  CHECK(CompareSorting(Tree{1, 9}, Tree{2, 0}) == -1);
  // In one layer the result is the difference of orders, 9 - 4, and not a mere sign.
  CHECK(CompareSorting(Tree{1, 9}, Tree{1, 4}) == 5);
}
