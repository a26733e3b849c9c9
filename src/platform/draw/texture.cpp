#include "platform/draw/texture.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/packed.h"

namespace platform {
namespace {

constexpr int kMostPages = 10;
constexpr int kLargestShared = 1024;  // larger pictures get a texture of their own
constexpr int kEdge = 1;              // clear pixels around each picture, so that neighbours do not shine in

// Rows of pictures of about the same height.
struct Shelf {
  int top, height, used;
};

struct Page {
  TextureId texture;
  std::vector<Shelf> shelves;
  int filled = 0;

  std::optional<Vector2> Find(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
      if (shelf.height < height || shelf.used + width > Pages::kSize) continue;
      if (shelf.height > height * 5 / 4 + 8) continue;
      if (!best || shelf.height < best->height) best = &shelf;
    }
    if (!best) {
      const int room = height < 64 ? (height + 7) / 8 * 8 : height;
      if (filled + room > Pages::kSize) return {};
      best = &shelves.emplace_back(filled, room, 0);
      filled += room;
    }
    const Vector2 corner(float(best->used), float(best->top));
    best->used += width;
    return corner;
  }
};

std::vector<Page> pages;
int epoch = 0, deviceOfPages = -1;

void Empty(bool release) {
  if (release) {
    for (const Page& page : pages) CurrentGraphics().Release(page.texture);
  }
  pages.clear();
  ++epoch;
}

void FollowDevice() {
  CurrentGraphics();
  if (deviceOfPages == GraphicsNumber()) return;
  Empty(false);
  deviceOfPages = GraphicsNumber();
}

}  // namespace

int Pages::Epoch() {
  FollowDevice();
  return epoch;
}

void Pages::Tidy() {
  FollowDevice();
  if (int(pages.size()) > kMostPages) Empty(true);
}

Place Pages::Add(const Bitmap& image) {
  FollowDevice();
  const int width = image.width + 2 * kEdge, height = image.height + 2 * kEdge;
  std::optional<Vector2> corner;
  Page* page = nullptr;
  for (Page& candidate : pages) {
    if ((corner = candidate.Find(width, height))) {
      page = &candidate;
      break;
    }
  }
  if (!page) {
    page = &pages.emplace_back(CurrentGraphics().Make(kSize, kSize, TextureKind::Picture));
    corner = page->Find(width, height);
  }
  const int x = int(corner->x), y = int(corner->y);
  CurrentGraphics().Write(page->texture, x, y, image.WithEdge(kEdge));
  const float size = kSize;
  return {page->texture, (x + kEdge) / size, (y + kEdge) / size, (x + kEdge + image.width) / size,
          (y + kEdge + image.height) / size};
}

StoredImage::StoredImage(Bitmap pixels, TextureKind kind)
    : width_(pixels.width), height_(pixels.height), kind_(kind), pixels_(std::move(pixels)) {}

StoredImage::StoredImage(int width, int height)
    : width_(std::max(width, 1)), height_(std::max(height, 1)), kind_(TextureKind::Target) {}

void StoredImage::Release() {
  if (device_ == GraphicsNumber()) {
    for (const TextureId id : own_) CurrentGraphics().Release(id);
  }
  own_.clear();
  places_.clear();
}

bool StoredImage::StandsAlone() const {
  return kind_ != TextureKind::Picture || std::max(width_, height_) > kLargestShared;
}

const Bitmap& StoredImage::Pixels() {
  if (kind_ == TextureKind::Target && !own_.empty() && device_ == GraphicsNumber())
    pixels_ = CurrentGraphics().Read(own_.front());
  if (IsPacked(pixels_)) pixels_ = Unpacked(pixels_);
  return pixels_;
}

void StoredImage::SetPixels(Bitmap pixels) {
  Release();
  if (kind_ == TextureKind::Target) kind_ = TextureKind::Picture;
  pixels_ = std::move(pixels);
  width_ = pixels_.width, height_ = pixels_.height;
}

void StoredImage::Repeat() {
  if (kind_ != TextureKind::Picture) return;
  Release();
  kind_ = TextureKind::Repeated;
}

const Place& StoredImage::At(float scale) {
  const int now = Pages::Epoch();
  if (device_ != GraphicsNumber() || (epoch_ != now && !StandsAlone())) Release();
  device_ = GraphicsNumber(), epoch_ = now;

  const int most = kind_ == TextureKind::Picture ? 5 : 0;
  const int level = scale > 0 ? std::clamp(int(std::floor(-std::log2(scale) + .01f)), 0, most) : 0;
  if (level < int(places_.size()) && places_[level].texture) return places_[level];
  if (level >= int(places_.size())) places_.resize(level + 1);

  const auto show = [&](const Bitmap& image) {
    if (!StandsAlone()) return Pages::Add(image);
    own_.push_back(CurrentGraphics().Make(image.width, image.height, kind_));
    if (!image.pixels.empty()) CurrentGraphics().Write(own_.back(), 0, 0, image);
    return Place{own_.back(), 0, 0, 1, 1};
  };
  if (kind_ == TextureKind::Target) {
    own_.push_back(CurrentGraphics().Make(width_, height_, kind_));
    return places_[level] = {own_.back(), 0, 0, 1, 1};
  }
  // The device has its pixels now: here a packed one stays packed.
  const Bitmap unpacked = IsPacked(pixels_) ? Unpacked(pixels_) : Bitmap();
  const Bitmap& whole = IsPacked(pixels_) ? unpacked : pixels_;
  return places_[level] = show(level ? whole.Resized(width_ >> level, height_ >> level) : whole);
}

}  // namespace platform
