/*
 * Loads, saves and reworks pictures in memory. Take turns what SDL_image decodes into colours
 * multiplied by their alpha, and PlainBytes undoes that before a PNG is written, so the steps
 * between can add and average the bytes directly. Resized works with the weights from Spans,
 * Widened with the squared distances from Distances, and Blurred with running sums. These return a
 * new picture and leave their own as it is, while Put changes the one it is called on.
 */
#include "platform/draw/bitmap.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>

namespace platform {
namespace {

// Multiplies two shares of 255 and rounds to the nearest: 128 and 128 give (16384 + 127) / 255 =
// 64, and 255 leaves the other number as it was.
std::uint8_t Multiply(int a, int b) { return std::uint8_t((a * b + 127) / 255); }

// What the top leaves uncovered is filled from below. As long as no colour of the top exceeds its
// alpha, the sums stay within a byte: 128 with alpha 128 over 255 gives 128 + 127 = 255.
Pixel Over(Pixel top, Pixel below) {
  const int rest = 255 - top.a;
  return {std::uint8_t(top.r + Multiply(below.r, rest)), std::uint8_t(top.g + Multiply(below.g, rest)),
          std::uint8_t(top.b + Multiply(below.b, rest)), std::uint8_t(top.a + Multiply(below.a, rest))};
}

// Takes over the surface and frees it on every way out. Null, as SDL_image returns on failure,
// becomes an empty result.
std::optional<Bitmap> Take(SDL_Surface* loaded) {
  if (!loaded) return {};
  const bool isPlain = loaded->format->format == SDL_PIXELFORMAT_RGBA32;
  SDL_Surface* surface = isPlain ? loaded : SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  // Freed before the check below, so the loaded surface does not leak when the conversion fails.
  if (!isPlain) SDL_FreeSurface(loaded);
  if (!surface) return {};
  Bitmap image(surface->w, surface->h);
  for (int y = 0; y < image.height; ++y) {
    // Rows are found by the pitch, since a surface may pad them beyond four bytes a pixel.
    const auto* row = static_cast<const std::uint8_t*>(surface->pixels) + std::size_t(y) * surface->pitch;
    for (int x = 0; x < image.width; ++x, row += 4) {
      image.At(x, y) = {Multiply(row[0], row[3]), Multiply(row[1], row[3]), Multiply(row[2], row[3]), row[3]};
    }
  }
  SDL_FreeSurface(surface);
  return image;
}

// Files hold plain colours.
std::vector<std::uint8_t> PlainBytes(const Bitmap& image) {
  std::vector<std::uint8_t> bytes;
  bytes.reserve(image.pixels.size() * 4);
  for (const Pixel pixel : image.pixels) {
    const auto plain = [&](int value) {
      // Divides by the alpha with rounding: 64 at alpha 128 gives (16320 + 64) / 128 = 128. Alpha
      // 0 would divide by zero, and the upper limit catches a colour greater than its alpha.
      return std::uint8_t(pixel.a ? std::min(255, (value * 255 + pixel.a / 2) / pixel.a) : 0);
    };
    bytes.insert(bytes.end(), {plain(pixel.r), plain(pixel.g), plain(pixel.b), pixel.a});
  }
  return bytes;
}

template <class Write>
bool WithSurface(const Bitmap& image, Write write) {
  // The surface only borrows these bytes, so they must live until it is freed.
  auto bytes = PlainBytes(image);
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), image.width, image.height, 32,
                                                            image.width * 4, SDL_PIXELFORMAT_RGBA32);
  if (!surface) return false;
  const bool done = write(surface);
  SDL_FreeSurface(surface);
  return done;
}

// The weights belong to neighbouring pixels, beginning with the first.
struct Span {
  int first;
  std::vector<float> parts;
};

// Which pixels of the old row make each pixel of the new one, and how much each of them gives.
std::vector<Span> Spans(int from, int to) {
  std::vector<Span> spans(to);
  const float step = float(from) / to;
  for (int i = 0; i < to; ++i) {
    if (step <= 1) {
      // Enlarging mixes two neighbours by the distance of the pixel centres. From 2 to 4 pixels,
      // pixel 1 lies at 1.5 * 0.5 - 0.5 = 0.25 and takes 0.75 of the first and 0.25 of the second.
      const float at = std::clamp((i + .5f) * step - .5f, 0.0f, from - 1.0f);
      // Held one before the last, so that the second neighbour exists at the right end too.
      const int first = std::min(int(at), std::max(from - 2, 0));
      spans[i] = {first, from == 1 ? std::vector{1.0f} : std::vector{1 - (at - first), at - first}};
      continue;
    }
    // Shrinking weighs each old pixel by how much of it is covered. From 3 to 2 pixels, the first
    // new one reaches from 0 to 1.5 and takes two thirds of pixel 0 and one third of pixel 1. The
    // limit keeps rounding from reading past the row.
    const float start = i * step, end = std::min(start + step, float(from));
    spans[i].first = int(start);
    for (int x = int(start); x < end; ++x) {
      spans[i].parts.push_back((std::min(end, x + 1.0f) - std::max(start, float(x))) / (end - start));
    }
  }
  return spans;
}

// Finite on purpose: the difference of two infinities in Distances would be no number.
constexpr float kFar = 1e12f;

// For each place the squared distance to the nearest one, when `row` holds the squared distances of the other
// axis: the lower envelope of the parabolas that stand on it.
void Distances(float* row, int count, int stride, std::vector<float>& values, std::vector<int>& places,
               std::vector<float>& borders) {
  values.resize(count), places.resize(count), borders.resize(count + 1);
  // A copy, because the row is overwritten with the results while its old values are still needed.
  for (int i = 0; i < count; ++i) values[i] = row[i * stride];
  int last = 0;
  places[0] = 0, borders[0] = -kFar, borders[1] = kFar;
  for (int i = 1; i < count; ++i) {
    float border;
    while (true) {
      const int p = places[last];
      // Where the parabolas of p and i cross: with equal values at 0 and 4 that is 16 / 8 = 2, the
      // middle. If the new one takes over before the last one even begins, the last is nowhere
      // lowest and drops out.
      border = (values[i] - values[p] + float(i) * i - float(p) * p) / (2.0f * (i - p));
      if (border > borders[last] || last == 0) break;
      --last;
    }
    if (border <= borders[last]) border = borders[last];
    places[++last] = i, borders[last] = border, borders[last + 1] = kFar;
  }
  // The borders ascend, so k only moves forward and the whole row takes linear time.
  for (int i = 0, k = 0; i < count; ++i) {
    while (borders[k + 1] < i) ++k;
    row[i * stride] = float(i - places[k]) * (i - places[k]) + values[places[k]];
  }
}

}  // namespace

Pixel Pixel::Of(const Color& color) {
  return {ByteOf(color.r * color.a), ByteOf(color.g * color.a), ByteOf(color.b * color.a), ByteOf(color.a)};
}

Color Pixel::Plain() const {
  if (a == 0) return Color::Clear;
  return {float(r) / a, float(g) / a, float(b) / a, a / 255.0f};
}

Bitmap::Bitmap(int width, int height, Pixel fill)
    : width(width), height(height), pixels(std::size_t(width) * height) {
  if (fill != Pixel()) std::ranges::fill(pixels, fill);  // clear ones are made far faster
}

std::optional<Bitmap> Bitmap::Load(const std::string& path) { return Take(IMG_Load(path.c_str())); }

std::optional<Bitmap> Bitmap::Decode(std::string_view bytes) {
  // Left to the first picture, the decoder's set-up could run on two threads at once.
  [[maybe_unused]] static const int ready = IMG_Init(IMG_INIT_PNG);
  // The 1 makes SDL_image close the stream. The bytes are not copied, but are needed only during
  // this call.
  return Take(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
}

bool Bitmap::Save(const std::string& path) const {
  return WithSurface(*this, [&](SDL_Surface* surface) { return IMG_SavePNG(surface, path.c_str()) == 0; });
}

std::string Bitmap::Png() const {
  // The stream cannot grow, so the buffer gets more room than the four bytes that each pixel
  // holds.
  std::string bytes(std::size_t(width) * height * 5 + 4096, '\0');
  SDL_RWops* stream = SDL_RWFromMem(bytes.data(), int(bytes.size()));
  const bool saved =
      WithSurface(*this, [&](SDL_Surface* surface) { return IMG_SavePNG_RW(surface, stream, 0) == 0; });
  // The position tells how much was written and must be read before the stream closes, which is
  // why the save above leaves it open.
  bytes.resize(saved ? std::size_t(SDL_RWtell(stream)) : 0);
  SDL_RWclose(stream);
  return bytes;
}

Color Bitmap::ColorAt(int x, int y) const {
  if (pixels.empty()) return Color::Clear;
  // Turns the row around: in a picture 10 high, y = 0 reads row 9.
  return At(std::clamp(x, 0, width - 1), height - 1 - std::clamp(y, 0, height - 1)).Plain();
}

Bitmap Bitmap::Part(int left, int top, int partWidth, int partHeight) const {
  Bitmap part(partWidth, partHeight);
  // Visits only what both rectangles share. With top = -2 it begins at row 2 of the part, which
  // takes row 0 of this picture; WithEdge gets its clear border in this way.
  for (int y = std::max(0, -top); y < std::min(partHeight, height - top); ++y) {
    for (int x = std::max(0, -left); x < std::min(partWidth, width - left); ++x) {
      part.At(x, y) = At(x + left, y + top);
    }
  }
  return part;
}

Bitmap Bitmap::Resized(int newWidth, int newHeight) const {
  newWidth = std::max(newWidth, 1), newHeight = std::max(newHeight, 1);
  if (pixels.empty()) return Bitmap(newWidth, newHeight);
  if (newWidth == width && newHeight == height) return *this;
  const auto columns = Spans(width, newWidth), rows = Spans(height, newHeight);
  Bitmap result(newWidth, newHeight);
  // One new row at the old width, kept in floats, so that rounding happens only once, after the
  // columns are mixed too.
  std::vector<float> row(std::size_t(width) * 4);
  for (int y = 0; y < newHeight; ++y) {
    std::fill(row.begin(), row.end(), 0.0f);
    for (std::size_t i = 0; i < rows[y].parts.size(); ++i) {
      const Pixel* from = &At(0, rows[y].first + int(i));
      const float part = rows[y].parts[i];
      for (int x = 0; x < width; ++x) {
        row[x * 4] += from[x].r * part, row[x * 4 + 1] += from[x].g * part;
        row[x * 4 + 2] += from[x].b * part, row[x * 4 + 3] += from[x].a * part;
      }
    }
    for (int x = 0; x < newWidth; ++x) {
      // Begins at one half, so that cutting off the fraction below rounds to the nearest.
      float sum[4] = {.5f, .5f, .5f, .5f};
      const float* from = &row[std::size_t(columns[x].first) * 4];
      for (const float part : columns[x].parts) {
        for (int i = 0; i < 4; ++i) sum[i] += *from++ * part;
      }
      result.At(x, y) = {std::uint8_t(sum[0]), std::uint8_t(sum[1]), std::uint8_t(sum[2]),
                         std::uint8_t(sum[3])};
    }
  }
  return result;
}

Bitmap Bitmap::WithEdge(int edge) const { return Part(-edge, -edge, width + 2 * edge, height + 2 * edge); }

Bitmap Bitmap::Widened(float radius, const Color& color) const {
  std::vector<float> distance(pixels.size());
  for (std::size_t i = 0; i < pixels.size(); ++i) {
    const float missing = 1 - pixels[i].a / 255.0f;  // how far the edge lies inside a half covered pixel
    // Alpha below 16 does not count as shape, else faint traces would grow as well.
    distance[i] = pixels[i].a < 16 ? kFar : missing * missing;
  }
  std::vector<float> values, borders;
  std::vector<int> places;
  // The columns must be finished before the rows, which add their own squared distance to them: 4
  // down and 3 across give 16 + 9 = 25, so 5 after the root.
  for (int x = 0; x < width; ++x) Distances(&distance[x], height, width, values, places, borders);
  for (int y = 0; y < height; ++y) {
    Distances(&distance[std::size_t(y) * width], width, 1, values, places, borders);
  }
  Bitmap result(width, height);
  for (std::size_t i = 0; i < pixels.size(); ++i) {
    // Fades over one pixel at the rim: with radius 2, full up to 1.5, half at 2 and nothing from
    // 2.5 on.
    result.pixels[i] = Pixel::Of(color.WithAlpha(color.a * Clamp01(radius + .5f - std::sqrt(distance[i]))));
  }
  return result;
}

// Three passes of a box come close to a true blur.
Bitmap Bitmap::Blurred(int radius) const {
  Bitmap from = *this, to(width, height);
  // Serves rows and columns alike: step leads to the next pixel of a line, lineStep to the next
  // line.
  const auto pass = [&](int count, int lines, int step, int lineStep) {
    for (int line = 0; line < lines; ++line) {
      const Pixel* source = &from.pixels[std::size_t(line) * lineStep];
      Pixel* target = &to.pixels[std::size_t(line) * lineStep];
      // Beyond the ends the outermost pixel repeats, so the border does not fade to clear.
      const auto at = [&](int i) { return source[std::size_t(std::clamp(i, 0, count - 1)) * step]; };
      int sum[4] = {};
      const auto add = [&](Pixel p, int sign) {
        sum[0] += sign * p.r, sum[1] += sign * p.g, sum[2] += sign * p.b, sum[3] += sign * p.a;
      };
      const int size = 2 * radius + 1;
      for (int i = -radius; i <= radius; ++i) add(at(i), 1);
      for (int i = 0; i < count; ++i) {
        target[std::size_t(i) * step] = {std::uint8_t(sum[0] / size), std::uint8_t(sum[1] / size),
                                         std::uint8_t(sum[2] / size), std::uint8_t(sum[3] / size)};
        // Moves the window on by one pixel, so the cost per pixel does not depend on the radius.
        add(at(i + radius + 1), 1), add(at(i - radius), -1);
      }
    }
    std::swap(from, to);
  };
  if (pixels.empty() || radius <= 0) return from;
  // Each pass swaps the two pictures at its end, so the latest result is in from.
  for (int i = 0; i < 3; ++i) pass(width, height, 1, width), pass(height, width, width, 1);
  return from;
}

Bitmap Bitmap::Grey() const {
  Bitmap result = *this;
  // The weights add up to 1, so a grey made from multiplied colours does not exceed the alpha
  // either.
  for (Pixel& p : result.pixels)
    p.r = p.g = p.b = std::uint8_t(.213f * p.r + .715f * p.g + .072f * p.b + .5f);
  return result;
}

Rect Bitmap::Drawn() const {
  int left = width, right = -1, top = height, bottom = -1;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      if (At(x, y).a == 0) continue;
      left = std::min(left, x), right = std::max(right, x);
      top = std::min(top, y), bottom = std::max(bottom, y);
    }
  }
  // Nothing but clear pixels leaves right at -1.
  if (right < 0) return {};
  // Both ends are included, hence the 1: a single pixel at (3, 4) gives a width and height of 1.
  return {float(left), float(top), float(right - left + 1), float(bottom - top + 1)};
}

void Bitmap::Put(const Bitmap& other, int left, int top) {
  // What would lie outside this picture is skipped, so left and top may be negative.
  for (int y = std::max(0, -top); y < std::min(other.height, height - top); ++y) {
    for (int x = std::max(0, -left); x < std::min(other.width, width - left); ++x) {
      Pixel& below = At(x + left, y + top);
      below = Over(other.At(x, y), below);
    }
  }
}

}  // namespace platform
