#pragma once

#include "platform/draw/bitmap.h"

// A start loads hundreds of pictures and shows few of them, and to fill fresh memory with their pixels would
// take longer than all else. So a picture may wait packed: its width and height are right, and `pixels` hold
// the bytes of a stream that gives them.
namespace platform {

Bitmap Packed(const Bitmap& image);
Bitmap Unpacked(const Bitmap& packed);
inline bool IsPacked(const Bitmap& image) {
  return !image.pixels.empty() && image.pixels.size() != std::size_t(image.width) * std::size_t(image.height);
}

}  // namespace platform
