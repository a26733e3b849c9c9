/*
 * Packs the pixels of a picture with zlib and unpacks them again, keeping the stream in the same
 * `pixels` vector.
 */
#include "platform/draw/packed.h"

#include <zlib.h>

#include "platform/object/errors.h"

namespace platform {
namespace {

std::size_t BytesOf(const Bitmap& image) { return image.pixels.size() * sizeof(Pixel); }

}  // namespace

// A tiny one may not shrink: it stays as it is.
Bitmap Packed(const Bitmap& image) {
  if (IsPacked(image)) return image;
  uLongf length = compressBound(BytesOf(image));
  Bitmap packed;
  packed.width = image.width, packed.height = image.height;
  packed.pixels.resize(length / sizeof(Pixel) + 1);
  const int result = compress(reinterpret_cast<Bytef*>(packed.pixels.data()), &length,
                              reinterpret_cast<const Bytef*>(image.pixels.data()), BytesOf(image));
  // Rounded up to whole pixels: 10 bytes take 3. The spare bytes do no harm, as the stream marks
  // its own end.
  packed.pixels.resize((length + sizeof(Pixel) - 1) / sizeof(Pixel));
  // Must be shorter, since IsPacked tells a packed picture by its number of pixels alone.
  return result == Z_OK && packed.pixels.size() < image.pixels.size() ? packed : image;
}

Bitmap Unpacked(const Bitmap& packed) {
  if (!IsPacked(packed)) return packed;
  Bitmap image(packed.width, packed.height);
  uLongf length = BytesOf(image);
  const int result = uncompress(reinterpret_cast<Bytef*>(image.pixels.data()), &length,
                                reinterpret_cast<const Bytef*>(packed.pixels.data()), BytesOf(packed));
  if (result != Z_OK || length != BytesOf(image)) LogWarning("A packed picture is damaged");
  return image;
}

}  // namespace platform
