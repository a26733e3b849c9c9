#pragma once

#include <cstddef>
#include <new>

namespace platform::internal {

// The memory of counted objects and of tasks, on the main thread. Both come and go in crowds of a few sizes,
// so a block that is given back waits for the next one of its size.
class Blocks {
 public:
  static void* Take(std::size_t size) {
    if (!IsReused(size)) return ::operator new(size);
    Shelf& shelf = shelves_[ShelfOf(size)];
    if (!shelf.top) return ::operator new(Rounded(size));
    Spare* spare = shelf.top;
    shelf.top = spare->below;
    shelf.bytes -= Rounded(size);
    return spare;
  }

  static void GiveBack(void* block, std::size_t size) {
    if (!IsReused(size)) return ::operator delete(block);
    Shelf& shelf = shelves_[ShelfOf(size)];
    if (shelf.bytes >= mostBytesOnShelf) return ::operator delete(block);
    shelf.top = ::new (block) Spare{shelf.top};
    shelf.bytes += Rounded(size);
  }

 private:
  struct Spare {
    Spare* below;
  };
  struct Shelf {
    Spare* top;
    std::size_t bytes;
  };

  // At most 16 MB lie here, and only after every size has had its crowd.
  static constexpr std::size_t shelfCount = 64;
  static constexpr std::size_t mostBytesOnShelf = 256 * 1024;

  // The allocator's own steps are 24, 40, 56 and so on: rounding up to them wastes nothing.
  static constexpr std::size_t ShelfOf(std::size_t size) { return (size + 7) / 16; }
  static constexpr std::size_t Rounded(std::size_t size) { return ShelfOf(size) * 16 + 8; }

  // The address sanitizer finds leaks and stale pointers only in memory that really goes back.
  static constexpr bool IsReused(std::size_t size) {
    return !__has_feature(address_sanitizer) && ShelfOf(size) < shelfCount;
  }

  static inline Shelf shelves_[shelfCount];
};

}  // namespace platform::internal
