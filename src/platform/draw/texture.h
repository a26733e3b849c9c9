#pragma once

#include "platform/draw/graphics.h"
#include "platform/object/counted.h"

namespace platform {

// Where pixels stand on the device.
struct Place {
  TextureId texture = 0;
  float left = 0, top = 0, right = 0, bottom = 0;  // parts of the texture, from its upper left corner
};

// All small pictures share a few large pages, so that most things on the screen are drawn in one call.
namespace Pages {
constexpr int kSize = 2048;
Place Add(const Bitmap& image);
// Changes when the pages were emptied: every Place from before is worthless.
int Epoch();
// Once a frame, before anything is drawn: empties the pages when too many have filled up.
void Tidy();
}  // namespace Pages

// Pixels in memory and their copies on the device. Whoever draws them smaller gets a copy that was reduced
// once and well.
class StoredImage {
 public:
  explicit StoredImage(Bitmap pixels, TextureKind kind = TextureKind::Picture);
  StoredImage(int width, int height);  // a target to draw into
  StoredImage(const StoredImage&) = delete;
  StoredImage& operator=(const StoredImage&) = delete;
  ~StoredImage() { Release(); }

  int Width() const { return width_; }
  int Height() const { return height_; }
  TextureKind Kind() const { return kind_; }
  const Bitmap& Pixels();  // of a target: what it shows now
  void SetPixels(Bitmap pixels);
  void Repeat();  // from now on the picture goes on beyond its edges

  // For drawing at so many pixels of the target per pixel of the picture.
  const Place& At(float scale);

 private:
  bool StandsAlone() const;
  void Release();

  int width_, height_;
  TextureKind kind_;
  Bitmap pixels_;
  std::vector<Place> places_;  // whole, half, quarter ...
  std::vector<TextureId> own_;
  int epoch_ = -1, device_ = -1;
};

// A picture that sprites, materials and cameras share.
class Texture : public Counted {
 public:
  explicit Texture(Bitmap pixels, std::string name = {}, TextureKind kind = TextureKind::Picture)
      : stored_(std::move(pixels), kind), name_(std::move(name)) {}
  Texture(int width, int height, std::string name = {}) : stored_(width, height), name_(std::move(name)) {}

  int Width() const { return stored_.Width(); }
  int Height() const { return stored_.Height(); }
  const std::string& Name() const { return name_; }

  const Bitmap& Pixels() { return stored_.Pixels(); }
  void SetPixels(Bitmap pixels) { stored_.SetPixels(std::move(pixels)); }
  StoredImage& Stored() { return stored_; }
  TextureId Target() { return stored_.At(1).texture; }  // to draw into

 private:
  StoredImage stored_;
  std::string name_;
};

}  // namespace platform
