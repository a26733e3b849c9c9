/*
 * Draws triangles on the processor, into bitmaps in memory. Draw gives bands of rows to threads,
 * and DrawRows takes each band through the triangles in their order. DrawTriangle finds the span
 * of pixels in a row, Sampler fetches the texel, Shader colours it and Blend lays it on the
 * target. Pixels are premultiplied by their alpha throughout. Surface 0 is the picture of the
 * window, which Present copies to the screen.
 */
#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <thread>

#include "platform/draw/graphics.h"

namespace platform {
namespace {

struct Surface {
  Bitmap image;
  TextureKind kind = TextureKind::Picture;
};

// Picks two of the four channels and leaves eight free bits above each, so that one multiplication
// serves both.
constexpr std::uint32_t kEven = 0x00FF00FF;

std::uint32_t Word(const Pixel& pixel) { return __builtin_bit_cast(std::uint32_t, pixel); }

// Between two pixels, two channels at a time; part runs from 0 to 256.
std::uint32_t Mix(std::uint32_t from, std::uint32_t to, std::uint32_t part) {
  // The parts add up to 256, so a channel reaches at most 255 * 256 = 65280 and cannot spill into
  // its neighbour. The odd pair is not shifted back: its result already stands in the upper bytes.
  const std::uint32_t rest = 256 - part;
  const std::uint32_t even = ((from & kEven) * rest + (to & kEven) * part) >> 8;
  const std::uint32_t odd = ((from >> 8) & kEven) * rest + ((to >> 8) & kEven) * part;
  return (even & kEven) | (odd & ~kEven);
}

// a * b / 255, rounded, without a division. 255 and 255 give 65025 + 128 = 65153, then 65153 + 254
// = 65407, and that shifted by 8 is 255 again.
int Times(int a, int b) {
  const int product = a * b + 128;
  return (product + (product >> 8)) >> 8;
}

struct Sampler {
  const Pixel* pixels;
  int width, height;
  int rows;  // that have been written
  bool repeated;

  // Keeps a bare pointer, so the surface must not grow while the sampler is in use. rows is less
  // than height for a picture that is not fully written.
  explicit Sampler(const Surface& surface)
      : pixels(surface.image.pixels.data()),
        width(surface.image.width),
        height(surface.image.height),
        rows(width > 0 ? int(surface.image.pixels.size() / std::size_t(width)) : 0),
        repeated(surface.kind == TextureKind::Repeated) {}

  // The remainder of a negative number is negative in C++, hence the second step: -1 of 4 gives
  // -1, then 3. Otherwise the texel at the edge goes on.
  int Held(int at, int size) const {
    if (repeated) return ((at % size) + size) % size;
    return at < 0 ? 0 : at >= size ? size - 1 : at;
  }

  // u and v in texels with 16 bits of fraction, half a texel already taken off.
  std::uint32_t operator()(int u, int v) const {
    int x = u >> 16, y = v >> 16;
    int nextX = x + 1, nextY = y + 1;
    // The one test for all four texels, so that the many pixels inside a picture skip the
    // divisions in Held. Below the last written row, that row is repeated.
    if (x < 0 || y < 0 || nextX >= width || nextY >= rows) [[unlikely]] {
      x = Held(x, width), nextX = Held(nextX, width), y = Held(y, rows), nextY = Held(nextY, rows);
    }
    const Pixel* upper = pixels + std::size_t(y) * width;
    const Pixel* lower = pixels + std::size_t(nextY) * width;
    const std::uint32_t a = Word(upper[x]), b = Word(upper[nextX]), c = Word(lower[x]),
                        d = Word(lower[nextX]);
    // Mixing equal texels would give the same value, so even areas are done here.
    if (a == b && a == c && a == d) return a;
    const std::uint32_t across = (u >> 8) & 255, down = (v >> 8) & 255;
    return Mix(Mix(a, b, across), Mix(c, d, across), down);
  }
};

// Values that change evenly over a triangle.
constexpr int kValues = 13;  // u, v, colour 4, added 3, grey, glow, boost, hue

void Fill(const Vertex& vertex, const Sampler& texture, float (&values)[kValues]) {
  // Texel centres lie at halves, so half a texel, 32768, is taken off. With u = .5 and a width of
  // 4 this gives 131072 - 32768 = 98304, or 1.5: halfway between texels 1 and 2.
  values[0] = vertex.u * texture.width * 65536 - 32768;
  values[1] = vertex.v * texture.height * 65536 - 32768;
  for (int i = 0; i < 4; ++i) values[2 + i] = vertex.color[i];
  for (int i = 0; i < 3; ++i) values[6 + i] = vertex.added[i];
  values[9] = vertex.grey, values[10] = vertex.glow, values[11] = vertex.boost;
  values[12] = vertex.hue;
}

// The colour of a vertex laid on the pixels of its texture.
class Shader {
 public:
  explicit Shader(const float (&values)[kValues]) {
    for (int i = 0; i < 4; ++i) color_[i] = int(values[2 + i] + .5f);
    for (int i = 0; i < 3; ++i) added_[i] = int(values[6 + i] + .5f);
    grey_ = int(values[9] + .5f), covers_ = 255 - int(values[10] + .5f), boost_ = int(values[11] + .5f);
    hue_ = values[12] * 360 / 256;
    effects_ = hue_ || grey_ || boost_ || added_[0] || added_[1] || added_[2];
    // No channel exceeds 255, so the sum is 4 * 255 only if each of them is full.
    plain_ = !effects_ && covers_ == 255 && color_[0] + color_[1] + color_[2] + color_[3] == 4 * 255;
  }

  std::uint32_t operator()(std::uint32_t texel) const {
    if (plain_ || texel == 0) return texel;
    const Pixel pixel = __builtin_bit_cast(Pixel, texel);
    int channels[3] = {pixel.r, pixel.g, pixel.b};
    if (effects_) AddEffects(pixel, channels);
    // AddEffects has already multiplied by the colour, so then only the opacity is left to apply.
    for (int i = 0; i < 3; ++i)
      channels[i] = Times(effects_ ? channels[i] : Times(channels[i], color_[i]), color_[3]);
    return __builtin_bit_cast(
        std::uint32_t, Pixel{std::uint8_t(channels[0]), std::uint8_t(channels[1]), std::uint8_t(channels[2]),
                             std::uint8_t(Times(Times(pixel.a, color_[3]), covers_))});
  }

 private:
  // The order matters: hue, then grey, then the vertex colour, then boost and added light.
  void AddEffects(Pixel pixel, int (&channels)[3]) const {
    if (hue_ != 0) {
      const Color turned = Color{float(pixel.r), float(pixel.g), float(pixel.b)}.HueTurned(hue_);
      for (int i = 0; i < 3; ++i) {
        channels[i] = int(std::clamp((&turned.r)[i], 0.0f, float(pixel.a)) + .5f);
      }
      // The grey below is reckoned from the turned colour, so it must be put back first.
      pixel.r = channels[0], pixel.g = channels[1], pixel.b = channels[2];
    }
    const int light = (54 * pixel.r + 184 * pixel.g + 18 * pixel.b) >> 8;
    for (int i = 0; i < 3; ++i) {
      int c = Times(channels[i], 255 - grey_) + Times(light, grey_);
      c = Times(c, color_[i]);
      // A channel may not exceed alpha in a premultiplied pixel. With alpha 255, c = 200 and boost
      // 128, the sum is 200 + 100 = 300 and is held at 255.
      channels[i] = std::min<int>(c + Times(c, boost_) + Times(pixel.a, added_[i]), pixel.a);
    }
  }

  int color_[4], added_[3], grey_, covers_, boost_;
  float hue_;
  bool effects_, plain_;
};

// Lays top over below: what was there is kept by 255 - alpha, then top is added unscaled, being
// premultiplied. With alpha 0 but some colour, top is light that is purely added. Alpha is the
// highest byte of the word, as on little-endian machines.
void Blend(Pixel& below, std::uint32_t top) {
  const std::uint32_t covers = top >> 24;
  if (covers == 255) {
    below = __builtin_bit_cast(Pixel, top);
    return;
  }
  const std::uint32_t rest = 255 - covers, old = Word(below);
  // The rounding of Times, for two channels at once.
  std::uint32_t even = (old & kEven) * rest + 0x00800080;
  std::uint32_t odd = ((old >> 8) & kEven) * rest + 0x00800080;
  even = ((even + ((even >> 8) & kEven)) >> 8) & kEven;
  odd = ((odd + ((odd >> 8) & kEven)) >> 8) & kEven;
  // Light that is added may go beyond the brightest.
  even += top & kEven, odd += (top >> 8) & kEven;
  // Two bytes add up to at most 510, so bit 8 alone tells that a channel ran over. 300 is 0x12C:
  // the bit becomes 255, which fills the lower byte.
  const auto held = [](std::uint32_t pair) {
    const std::uint32_t over = (pair >> 8) & 0x00010001;
    return (pair | (over * 255)) & kEven;
  };
  below = __builtin_bit_cast(Pixel, held(even) | (held(odd) << 8));
}

// A pixel belongs to the triangle if its centre does. Only rows from firstRow up to, but not
// including, endRow are touched; threads rely on that.
void DrawTriangle(Bitmap& target, const Sampler& texture, const Vertex* corners[3], int firstRow,
                  int endRow) {
  // Rows from the top.
  struct Corner {
    float x, y;
    const Vertex* vertex;
  } c[3];
  for (int i = 0; i < 3; ++i) c[i] = {corners[i]->x, target.height - corners[i]->y, corners[i]};
  const float top = std::min({c[0].y, c[1].y, c[2].y}), bottom = std::max({c[0].y, c[1].y, c[2].y});
  // The first row whose centre is not above the top: 2.3 gives row 2 with its centre at 2.5, and
  // 2.6 gives row 3. Limiting the values first keeps far corners from overflowing int.
  const int start = std::max(firstRow, int(std::ceil(std::max(top, -1.0f) - .5f)));
  const int end = std::min(endRow, int(std::ceil(std::min(bottom, target.height + 1.0f) - .5f)));
  if (start >= end) return;
  // Twice the area, with a sign for the direction of the corners. Dividing by it below cancels
  // that sign, so both directions are drawn.
  const float area = (c[1].x - c[0].x) * (c[2].y - c[0].y) - (c[2].x - c[0].x) * (c[1].y - c[0].y);
  if (area == 0 || !std::isfinite(area)) return;

  float values[3][kValues], across[kValues], down[kValues];
  for (int i = 0; i < 3; ++i) Fill(*c[i].vertex, texture, values[i]);
  bool even = true;  // the colours are the same along a row: so it is for nearly everything
  for (int i = 0; i < kValues; ++i) {
    const float a = values[1][i] - values[0][i], b = values[2][i] - values[0][i];
    across[i] = (a * (c[2].y - c[0].y) - b * (c[1].y - c[0].y)) / area;
    down[i] = (b * (c[1].x - c[0].x) - a * (c[2].x - c[0].x)) / area;
    // u and v may change freely. The rest counts as even if it changes by no more than half a step
    // over the whole width of the target.
    if (i >= 2 && std::abs(across[i]) * target.width > .5f) even = false;
  }
  for (int row = start; row < end; ++row) {
    const float y = row + .5f;
    float left = INFINITY, right = -INFINITY;
    for (int i = 0; i < 3; ++i) {
      // Always from the upper to the lower end, so that neighbours meet without gap or overlap.
      const Corner *from = &c[i], *to = &c[(i + 1) % 3];
      if (from->y > to->y || (from->y == to->y && from->x > to->x)) std::swap(from, to);
      // The upper end counts and the lower does not, so a corner shared by two edges is met once.
      // Level edges drop out here, which also avoids dividing by zero.
      if (y < from->y || y >= to->y) continue;
      const float x = from->x + (to->x - from->x) * ((y - from->y) / (to->y - from->y));
      left = std::min(left, x), right = std::max(right, x);
    }
    // Also true if no edge crossed the row, as left is then still infinite.
    if (!(left < right)) continue;
    const int first = int(std::ceil(std::max(left, 0.0f) - .5f));
    const int last = int(std::ceil(std::min(right, float(target.width)) - .5f));
    if (first >= last) continue;
    // Each row starts afresh from the first corner, so errors do not add up from row to row.
    const float stepX = first + .5f - c[0].x, stepY = y - c[0].y;
    float now[kValues];
    for (int i = 0; i < kValues; ++i) now[i] = values[0][i] + across[i] * stepX + down[i] * stepY;
    // Faults of rounding must not leave the range.
    for (int i = 2; i < kValues; ++i) now[i] = std::clamp(now[i], 0.0f, 255.0f);
    Pixel* pixel = &target.At(first, row);
    std::int64_t u = std::int64_t(now[0]), vv = std::int64_t(now[1]);
    const std::int64_t stepU = std::int64_t(std::lround(across[0])),
                       stepV = std::int64_t(std::lround(across[1]));
    if (even) {
      const Shader shade(now);
      // A texel of 0 is shaded to 0, so this pair is right from the start. Runs of equal texels
      // are then shaded once.
      std::uint32_t before = 0, shaded = 0;
      for (int x = first; x < last; ++x, ++pixel, u += stepU, vv += stepV) {
        const std::uint32_t texel = texture(int(u), int(vv));
        if (texel != before) before = texel, shaded = shade(texel);
        if (shaded) Blend(*pixel, shaded);
      }
      continue;
    }
    for (int x = first; x < last; ++x, ++pixel, u += stepU, vv += stepV) {
      Blend(*pixel, Shader(now)(texture(int(u), int(vv))));
      for (int i = 2; i < kValues; ++i) now[i] = std::clamp(now[i] + across[i], 0.0f, 255.0f);
    }
  }
}

class SoftwareGraphics final : public Graphics {
 public:
  SoftwareGraphics(int width, int height, SDL_Window* window) : window_(window) {
    surfaces_[0] = {Bitmap(width, height), TextureKind::Target};
  }

  // Pictures get their rows as these are written: a page for many of them is large, and long nearly empty.
  TextureId Make(int width, int height, TextureKind kind) override {
    // The bitmap starts without rows but states its full height, which Fill needs for v. The
    // memory is reserved at once, so growing in Write does not move the pixels.
    Bitmap image(width, kind == TextureKind::Picture ? 0 : height);
    image.height = height;
    image.pixels.reserve(std::size_t(width) * height);
    surfaces_[++last_] = {std::move(image), kind};
    return last_;
  }

  void Write(TextureId texture, int x, int y, const Bitmap& image) override {
    Bitmap& target = surfaces_.at(texture).image;
    // Grows to the last row written, in whole rows: an image 20 high at y = 100 makes 120 rows,
    // and skipped ones are filled with empty pixels.
    const std::size_t end = std::size_t(y + image.height) * target.width;
    if (target.pixels.size() < end) target.pixels.resize(end);
    for (int row = 0; row < image.height; ++row) {
      std::copy_n(&image.At(0, row), image.width, &target.At(x, y + row));
    }
  }

  void Release(TextureId texture) override { surfaces_.erase(texture); }

  void Clear(TextureId target, const Color& color) override {
    auto& pixels = surfaces_.at(target).image.pixels;
    if (color == Color::Clear) {
      std::memset(static_cast<void*>(pixels.data()), 0,
                  pixels.size() * sizeof(Pixel));  // quick in every build
    } else {
      std::fill(pixels.begin(), pixels.end(), Pixel::Of(color));
    }
  }

  void Draw(TextureId target, const Triangles& triangles) override {
    Bitmap& image = surfaces_.at(target).image;
    if (triangles.indices.empty() || image.pixels.empty()) return;
    // hardware_concurrency may answer 0 if it does not know, which becomes one band.
    const int bands = std::clamp(int(std::thread::hardware_concurrency()), 1, 8);
    const bool isSmall = triangles.indices.size() < 600 || image.pixels.size() < 200'000;
    if (isSmall || bands == 1) return DrawRows(image, triangles, 0, image.height);
    // A jthread joins when it is destroyed, so Draw returns only after all bands are done, and the
    // references they hold stay valid.
    std::vector<std::jthread> threads;
    for (int i = 0; i < bands; ++i) {
      // A band ends where the next begins: 100 rows in 8 bands give 0 to 12, 12 to 25 and so on.
      // No row has two writers, and overlapping triangles keep their order within each band.
      threads.emplace_back(
          [&, i] { DrawRows(image, triangles, image.height * i / bands, image.height * (i + 1) / bands); });
    }
  }

  Bitmap Read(TextureId target) override { return surfaces_.at(target).image; }

  void ReadInto(Bitmap& picture, TextureId target) override {
    const Bitmap& image = surfaces_.at(target).image;
    for (int y = 0; y < picture.height; ++y) {
      // Takes the lower left part, the same one as the OpenGL device does. Rows run from the top
      // here, so none are turned round.
      std::copy_n(&image.At(0, image.height - picture.height + y), picture.width, &picture.At(0, y));
    }
  }

  void Resize(int width, int height) override { surfaces_[0].image = Bitmap(width, height); }

  void Present() override {
    if (!window_) return;
    SDL_Surface* screen = SDL_GetWindowSurface(window_);
    if (!screen) return;
    Bitmap& image = surfaces_[0].image;
    // Only wraps the pixels: SDL_FreeSurface below leaves them alone. Without blending they are
    // copied as they are, whatever their alpha.
    SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormatFrom(image.pixels.data(), image.width, image.height,
                                                            32, image.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetSurfaceBlendMode(drawn, SDL_BLENDMODE_NONE);
    SDL_BlitSurface(drawn, nullptr, screen, nullptr);
    SDL_FreeSurface(drawn);
    SDL_UpdateWindowSurface(window_);
  }

 private:
  void DrawRows(Bitmap& image, const Triangles& triangles, int firstRow, int endRow) const {
    for (const Batch& batch : triangles.batches) {
      for (int i = batch.start; i < batch.start + batch.count; i += 3) {
        const Vertex* corners[3];
        for (int k = 0; k < 3; ++k) corners[k] = &triangles.vertices[triangles.indices[i + k]];
        // The first corner decides the texture for the whole triangle, so its three corners must
        // agree on the slot. A texture that was released or has no rows yet draws nothing.
        const auto texture = surfaces_.find(batch.textures[corners[0]->slot]);
        if (texture == surfaces_.end() || texture->second.image.pixels.empty()) continue;
        DrawTriangle(image, Sampler(texture->second), corners, firstRow, endRow);
      }
    }
  }

  std::map<TextureId, Surface> surfaces_;
  // Ids count up from 1 and are not used again after a release; 0 stays with the window.
  TextureId last_ = 0;
  SDL_Window* window_;
};

}  // namespace

Graphics* internal::NewSoftwareGraphics(void* sdlWindow, int width, int height) {
  return new SoftwareGraphics(width, height, static_cast<SDL_Window*>(sdlWindow));
}

}  // namespace platform
