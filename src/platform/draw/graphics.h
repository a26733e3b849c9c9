#pragma once

#include <cstdint>
#include <vector>

#include "platform/draw/bitmap.h"

// What draws triangles: the graphics card, or this program itself where there is none.
namespace platform {

using TextureId = int;  // 0: none; as a target, the window

struct Vertex {
  float x, y;  // pixels of the target, from its lower left corner
  float u, v;  // 0 to 1, from the upper left corner of the texture
  std::uint8_t color[4] = {255, 255, 255, 255};
  std::uint8_t added[3] = {};  // a colour that is added where the picture is
  std::uint8_t grey = 0;       // 255: without colour
  std::uint8_t glow = 0;       // 255: adds its light to what lies below
  std::uint8_t boost = 0;      // 255: twice as bright
  std::uint8_t slot = 0;       // which texture of its batch
  std::uint8_t hue = 0;        // turned by so many of 256 parts of the circle of colours
};

// Triangles that go to the device in one call.
struct Batch {
  static constexpr int kSlots = 4;

  TextureId textures[kSlots] = {};
  int slots = 0;
  int start = 0, count = 0;  // among the indices
  int firstVertex = 0;       // its corners run from here to those of the next batch

  bool operator==(const Batch&) const = default;
};

struct Triangles {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;
  std::vector<Batch> batches;
};

enum class TextureKind { Picture, Repeated, Target };

class Graphics {
 public:
  virtual ~Graphics() = default;

  virtual TextureId Make(int width, int height, TextureKind kind) = 0;
  // x and y of its upper left corner.
  virtual void Write(TextureId texture, int x, int y, const Bitmap& image) = 0;
  virtual void Release(TextureId texture) = 0;

  virtual void Clear(TextureId target, const Color& color) = 0;
  virtual void Draw(TextureId target, const Triangles& triangles) = 0;
  virtual Bitmap Read(TextureId target) = 0;
  // Fills a picture, which has its size already, from the lower left corner of the target.
  virtual void ReadInto(Bitmap& picture, TextureId target) = 0;

  virtual void Resize(int width, int height) = 0;  // of the window, in pixels
  virtual void Present() = 0;
};

// The one in use. As long as no window is open, the program draws in memory.
Graphics& CurrentGraphics();
// Counts the devices used so far: what was made on an older one is gone.
int GraphicsNumber();

// On a window of SDL: the graphics card when it can, else by itself. Without a window: in memory.
void UseGraphics(void* sdlWindow, int width, int height);

namespace internal {
Graphics* NewSoftwareGraphics(void* sdlWindow, int width, int height);
Graphics* NewGlGraphics(void* sdlWindow);  // none where OpenGL does not do
}  // namespace internal

}  // namespace platform
