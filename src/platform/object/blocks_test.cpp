/*
 * Tests that Blocks hands returned blocks out again and that a shelf keeps a limited number of
 * them.
 */
#include "platform/object/blocks.h"

#include <doctest/doctest.h>

#include <cstdint>
#include <cstring>
#include <set>
#include <vector>

using platform::internal::Blocks;

// The sanitizers watch the ends of each block, and that all are freed once.
TEST_CASE("a block serves again, for every size that it is large enough for") {
  Blocks blocks;
  std::set<void*> reused;
  for (std::size_t size = 1; size < 1100; ++size) {
    void* const first = blocks.Take(size);
    void* const second = blocks.Take(size);
    REQUIRE(first != second);
    REQUIRE(reinterpret_cast<std::uintptr_t>(first) % 16 == 0);
    for (void* const block : {first, second}) {
      std::memset(block, 0xFF, size);
      blocks.GiveBack(block, size);
      // 1016 is the last size with a shelf: (1016 + 7) / 16 = 63. Larger blocks go straight back
      // to the allocator.
      if (size <= 1016) reused.insert(block);
    }
  }
  // Both blocks are taken before either is returned, so each shelf comes to hold two, which serve
  // all its sizes.
  CHECK(reused.size() == 2 * Blocks::shelfCount);
}

TEST_CASE("of a crowd of blocks only a shelf full is kept, each time") {
  // The limit is checked before a block is added: after 262 blocks the shelf holds 262000 bytes,
  // less than 262144, so the 263rd still stays.
  constexpr std::size_t size = 1000, kept = Blocks::mostBytesOnShelf / size + 1;
  Blocks blocks;
  std::vector<void*> crowd(2 * kept);
  for (void*& block : crowd) block = blocks.Take(size);
  for (int round = 0; round < 3; ++round) {
    // A shelf is a stack, so the last block it accepted is the first to come out.
    void* const lastKept = crowd[kept - 1];
    for (void* const block : crowd) blocks.GiveBack(block, size);
    for (void*& block : crowd) block = blocks.Take(size);
    CHECK(crowd.front() == lastKept);
  }
  for (void* const block : crowd) blocks.GiveBack(block, size);
}
