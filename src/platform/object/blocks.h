#pragma once

#include <cstddef>
#include <new>
#include <utility>

namespace platform::internal {

// Memory for what comes and goes in crowds of a few sizes: a block that is given back waits for the next one
// of its size.
class Blocks {
 public:
  // At most 16 MB lie here, and only after every size has had its crowd.
  static constexpr std::size_t shelfCount = 64;
  static constexpr std::size_t mostBytesOnShelf = 256 * 1024;

  constexpr Blocks() = default;
  Blocks(const Blocks&) = delete;
  Blocks& operator=(const Blocks&) = delete;
  ~Blocks() {
    for (Shelf& shelf : shelves_) {
      while (shelf.top) ::operator delete(std::exchange(shelf.top, shelf.top->below));
    }
  }

  void* Take(std::size_t size) {
    if (ShelfOf(size) >= shelfCount) return ::operator new(size);
    Shelf& shelf = shelves_[ShelfOf(size)];
    if (!shelf.top) return ::operator new(Rounded(size));
    shelf.bytes -= Rounded(size);
    return std::exchange(shelf.top, shelf.top->below);
  }

  void GiveBack(void* block, std::size_t size) {
    if (ShelfOf(size) >= shelfCount) return ::operator delete(block);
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

  // The allocator's own steps are 24, 40, 56 and so on: rounding up to them wastes nothing.
  static constexpr std::size_t ShelfOf(std::size_t size) { return (size + 7) / 16; }
  static constexpr std::size_t Rounded(std::size_t size) { return ShelfOf(size) * 16 + 8; }

  Shelf shelves_[shelfCount]{};
};

// Of counted objects and of tasks, on the main thread.
#if __has_feature(address_sanitizer)
// It finds leaks and stale pointers only in memory that really goes back.
inline void* TakeBlock(std::size_t size) { return ::operator new(size); }
inline void GiveBackBlock(void* block, std::size_t) { ::operator delete(block); }
#else
[[clang::no_destroy]] inline constinit Blocks blocks;  // statics let go as late as they like
inline void* TakeBlock(std::size_t size) { return blocks.Take(size); }
inline void GiveBackBlock(void* block, std::size_t size) { blocks.GiveBack(block, size); }
#endif

}  // namespace platform::internal
