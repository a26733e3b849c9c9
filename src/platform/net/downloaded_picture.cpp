/*
 * Turns the bytes of a PNG or JPEG into a Bitmap, but reads width and height from the raw header
 * first. SizeOfPng and SizeOfJpeg also decide which decoder runs, so bytes that neither recognises
 * never reach SDL_image. What is decoded goes to Take, which converts it to the pixel format of
 * Bitmap and frees it.
 */
#include "platform/net/downloaded_picture.h"

#include <SDL_image.h>

#include "platform/object/errors.h"

namespace platform {

namespace {

struct Size {
  std::uint32_t width, height;
};

// The highest byte comes first.
std::uint32_t NumberAt(std::string_view bytes, std::size_t at, std::size_t count) {
  std::uint32_t number = 0;
  for (const char byte : bytes.substr(at, count)) number = number << 8 | static_cast<std::uint8_t>(byte);
  return number;
}

std::optional<Size> SizeOfPng(std::string_view bytes) {
  // The length is given because the text holds zeros, at which it would otherwise end.
  constexpr std::string_view start("\x89PNG\r\n\x1A\n\0\0\0\rIHDR", 16);
  if (!bytes.starts_with(start) || bytes.size() < start.size() + 8) return {};
  return Size{NumberAt(bytes, 16, 4), NumberAt(bytes, 20, 4)};
}

// It stands in the first segment that begins a frame. Marks without a length don't belong before that one.
std::optional<Size> SizeOfJpeg(std::string_view bytes) {
  // Mark 2, length 2, precision 1, height 2 and width 2 bytes: a frame's size ends 9 bytes after
  // its start.
  constexpr std::size_t sizeEnd = 9;
  if (!bytes.starts_with("\xFF\xD8")) return {};
  for (std::size_t at = 2; at + sizeEnd <= bytes.size();) {
    const std::uint32_t mark = NumberAt(bytes, at, 2);
    if (mark == 0xFFFF) {  // a filling byte
      ++at;
      continue;
    }
    if (mark < 0xFFC0 || (mark >= 0xFFD0 && mark <= 0xFFDA)) return {};
    // These three lie among the frame marks but begin no frame.
    const bool isTable = mark == 0xFFC4 || mark == 0xFFC8 || mark == 0xFFCC;
    if (mark < 0xFFD0 && !isTable) return Size{NumberAt(bytes, at + 7, 2), NumberAt(bytes, at + 5, 2)};
    // The length counts its own two bytes but not the mark. With a length of 16 at 2, the next
    // mark is at 20. Even a length of 0 moves on by 2, so the loop ends.
    at += 2 + NumberAt(bytes, at + 2, 2);
  }
  return {};
}

// Laid over a clear picture, its colours are multiplied by the alpha, as those of a Bitmap are.
std::optional<Bitmap> Take(SDL_Surface* decoded) {
  if (!decoded) return {};
  Bitmap picture(decoded->w, decoded->h);
  // The target borrows the pixels of the picture, so freeing it below leaves them intact.
  SDL_Surface* const target = SDL_CreateRGBSurfaceWithFormatFrom(
      picture.pixels.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool isDone = target && SDL_SetSurfaceBlendMode(decoded, SDL_BLENDMODE_BLEND) == 0 &&
                      SDL_BlitSurface(decoded, nullptr, target, nullptr) == 0;
  SDL_FreeSurface(target);
  SDL_FreeSurface(decoded);
  return isDone ? std::optional(std::move(picture)) : std::nullopt;
}

}  // namespace

std::optional<Bitmap> DecodeDownloaded(std::string_view bytes) {
  const std::optional<Size> png = SizeOfPng(bytes), size = png ? png : SizeOfJpeg(bytes);
  if (!size) return {};
  if (size->width > largestDownloadedPicture || size->height > largestDownloadedPicture) {
    LogWarning("A server has sent a picture of {} x {} pixels, which is too large", size->width,
               size->height);
    return {};
  }
  SDL_RWops* const stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  const auto decoded = Take(png ? IMG_LoadPNG_RW(stream) : IMG_LoadJPG_RW(stream));
  // The loaders leave the stream open, and it only borrows the bytes.
  SDL_RWclose(stream);
  return decoded;
}

}  // namespace platform
