/*
 * Checks how awards are split: exact pieces for small, predictable amounts, and only sum, sign and
 * number for large ones, where chance may play a part. PiecesOf reduces the parts to their amounts
 * and checks on the way that each keeps the type of the whole.
 */
#include "city/profile/awards/award_division.h"

#include <algorithm>
#include <numeric>

#include "platform/loop/world.h"

namespace Ostrel {

using namespace platform;

namespace {

std::vector<int> PiecesOf(const Ptr<Resource>& resource, std::size_t partsSoFar = 0) {
  std::vector<int> amounts;
  for (const auto& part : AwardDivision::DivideToParts(resource, partsSoFar)) {
    CHECK(part->ResourceType() == resource->ResourceType());
    amounts.push_back(part->Count());
  }
  return amounts;
}

}  // namespace

// The money case is exact despite the random stack: 79 is below the smallest base of 80, so it
// flies as one piece.
TEST_CASE_FIXTURE(World, "an award flies in pieces that suit its kind") {
  using enum AwardType;
  const struct {
    Ptr<Resource> resource;
    std::vector<int> pieces;
  } cases[] = {
      {New<Resource>(cash, 5), {1, 1, 1, 1, 1}},
      {New<Resource>(cash, 6), {2, 2, 2}},
      {New<Resource>(cash, 23), {5, 5, 5, 5, 3}},
      {New<Resource>(energy, 7), {3, 3, 1}},
      {New<Resource>(energy, 5), {3, 1, 1}},
      {New<ItemResource>(9, 3), {1, 1, 1}},
      {New<ItemResource>(9, 11), {2, 2, 2, 2, 3}},
      {New<Resource>(material, 60), {60}},
      {New<Resource>(experience, 99), {99}},
      {New<SkinResource>(2, 1), {1}},
      {New<Resource>(money, 79), {79}},
      {New<ChestResource>(1, 1), {}},
  };
  for (const auto& [resource, pieces] : cases)
    CHECK_MESSAGE(PiecesOf(resource) == pieces, resource->ToString());
  // Two parts so far are enough to keep cash whole; with none, the same 6 splits into 2, 2, 2.
  CHECK(PiecesOf(New<Resource>(cash, 6), 2) == std::vector{6});
}

TEST_CASE_FIXTURE(World, "nothing is lost in the pieces of large awards, and they stay few") {
  for (const AwardType type : {AwardType::money, AwardType::material, AwardType::energy}) {
    // Starts just above 60, where material begins to split, and grows by about half each round:
    // 61, 91, 136.
    for (int count = 61; count < 200'000; count = count * 3 / 2) {
      const std::vector<int> pieces = PiecesOf(New<Resource>(type, count));
      CHECK(std::reduce(pieces.begin(), pieces.end()) == count);
      CHECK(std::ranges::min(pieces) > 0);
      CHECK(pieces.size() < 60);
    }
  }
}

}  // namespace Ostrel
