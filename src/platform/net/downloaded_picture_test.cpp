/*
 * Encodes small pictures as PNG and JPEG and checks what DecodeDownloaded makes of them: the
 * pixels, the limit of size, foreign formats and data cut short. Jpeg writes its files through
 * SDL_image, and Bitmap::Png gives the others.
 */
#include "platform/net/downloaded_picture.h"

#include <SDL_image.h>
#include <doctest/doctest.h>

using namespace platform;

namespace {

std::string Jpeg(const Bitmap& picture) {
  // SDL wants pixels it may write to, so it gets a copy.
  std::vector<Pixel> pixels = picture.pixels;
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
      pixels.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  std::string bytes(65536, '\0');
  SDL_RWops* const stream = SDL_RWFromMem(bytes.data(), static_cast<int>(bytes.size()));
  REQUIRE(IMG_SaveJPG_RW(surface, stream, 0, 95) == 0);
  // The position after writing is the length of the file; the rest of the buffer is cut off.
  bytes.resize(static_cast<std::size_t>(SDL_RWtell(stream)));
  SDL_RWclose(stream);
  SDL_FreeSurface(surface);
  return bytes;
}

}  // namespace

TEST_CASE("pictures from the network: PNG and JPEG come as they are") {
  Bitmap picture(40, 20, Pixel::Of(Color(1, 0, 0)));
  const auto photo = DecodeDownloaded(Jpeg(picture));
  REQUIRE(photo);
  CHECK(photo->width == 40);
  CHECK(photo->height == 20);
  // JPEG loses a little, so the colours are only compared roughly, while PNG must give back each
  // pixel exactly.
  CHECK(photo->At(20, 10).r > 240);
  CHECK(photo->At(20, 10).g < 15);

  picture.At(0, 0) = {};
  const auto drawing = DecodeDownloaded(picture.Png());
  REQUIRE(drawing);
  CHECK(drawing->pixels == picture.pixels);

  picture.At(0, 0) = Pixel::Of(Color(1, 1, 1, 0.5f));  // its colours are multiplied by the alpha
  const Pixel glass = DecodeDownloaded(picture.Png())->At(0, 0);
  CHECK(std::abs(glass.a - 128) <= 1);
  CHECK(glass.r == glass.a);
}

TEST_CASE("pictures from the network: what would unfold to gigabytes is refused unread") {
  const Bitmap small(4, 4), largest(largestDownloadedPicture, 1), tooWide(largestDownloadedPicture + 1, 1);
  CHECK(DecodeDownloaded(largest.Png()));
  CHECK_FALSE(DecodeDownloaded(tooWide.Png()));

  std::string photo = Jpeg(small);
  const std::size_t frame = photo.find("\xFF\xC0");
  REQUIRE(frame != photo.npos);
  // Height and width stand 5 bytes after the start of the frame's mark. Both become 32767.
  photo.replace(frame + 5, 4, "\x7F\xFF\x7F\xFF");
  CHECK_FALSE(DecodeDownloaded(photo));

  const std::string drawing =
      R"(<svg xmlns="http://www.w3.org/2000/svg" width="16000" height="16000"><rect width="9" height="9"/></svg>)";
  CHECK_FALSE(DecodeDownloaded(drawing));
  // The segment claims 257 bytes, so the search goes on at 2 + 2 + 257 = 261, beyond the end.
  CHECK_FALSE(DecodeDownloaded("\xFF\xD8\xFF\xFE\x01\x01" + drawing));  // in the guise of a photo

  for (const std::string& whole : {small.Png(), Jpeg(small)}) {
    // The outcome is not checked: a file cut short need only be survived, the empty one included.
    for (std::size_t length = 0; length < whole.size() / 2; length += 3)
      DecodeDownloaded(std::string_view(whole).substr(0, length));
  }
}
