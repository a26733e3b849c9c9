/*
 * Keeps pictures on the graphics device. Small ones share large pages: a page is cut into shelves
 * from top to bottom, a shelf into gaps from left to right, and the first page with room takes the
 * picture. StoredImage::At makes the copy for a scale when it is first needed and remembers its
 * place. Remembered places hold as long as the device's number stays the same and, on the pages,
 * the epoch that grows whenever they are emptied. Places of ended pictures wait in a list until
 * Tidy frees them before the next frame.
 */
#include "platform/draw/texture.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/draw/packed.h"

namespace platform {
namespace {

constexpr int kMostPages = 10;
constexpr int kLargestShared = 1024;  // larger pictures get a texture of their own
constexpr int kEdge = 1;              // clear pixels around each picture, so that neighbours do not shine in

// Rows of pictures of about the same height, with what is free between them from left to right.
struct Shelf {
  struct Gap {
    int left, width;
  };
  int top, height;
  // Sorted by left. A gap that is used up stays with width 0 until a neighbour is freed into it;
  // no search finds it, as a picture with its edges is at least 2 wide.
  std::vector<Gap> gaps{{0, Pages::kSize}};

  std::vector<Gap>::iterator GapFor(int width) {
    return std::ranges::find_if(gaps, [width](const Gap& gap) { return gap.width >= width; });
  }
  int Take(int width) {
    const auto gap = GapFor(width);
    gap->width -= width;
    return std::exchange(gap->left, gap->left + width);
  }
  // Joins the strip with the gaps it touches on both sides, so that wide pictures fit again and an
  // unused shelf ends as one gap. With gaps {0, 100} and {300, 50}, freeing 200 from 100 on gives
  // {0, 350}.
  void Free(int left, int width) {
    auto gap = gaps.insert(std::ranges::upper_bound(gaps, left, {}, &Gap::left), {left, width});
    if (gap != gaps.begin() && gap[-1].left + gap[-1].width == left) {
      gap[-1].width += width;
      gap = gaps.erase(gap) - 1;
    }
    if (gap + 1 == gaps.end() || gap->left + gap->width != gap[1].left) return;
    gap->width += gap[1].width;
    gaps.erase(gap + 1);
  }
  bool IsEmpty() const { return gaps.front().width == Pages::kSize; }
};

struct Page {
  TextureId texture;
  std::vector<Shelf> shelves;
  int filled = 0;

  std::optional<Vector2> Find(int width, int height) {
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
      if (shelf.height < height || shelf.GapFor(width) == shelf.gaps.end()) continue;
      // Low pictures do not waste high shelves: one of 100 rows takes only shelves of 100 to 133.
      if (shelf.height > height * 5 / 4 + 8) continue;
      if (!best || shelf.height < best->height) best = &shelf;
    }
    if (!best) {
      const int room = height < 64 ? (height + 7) / 8 * 8 : height;
      if (filled + room > Pages::kSize) return {};
      best = &shelves.emplace_back(filled, room);
      filled += room;
    }
    return Vector2(float(best->Take(width)), float(best->top));
  }

  void Free(int left, int top, int width) {
    std::ranges::find(shelves, top, &Shelf::top)->Free(left, width);
    // Only shelves at the lower end give their rows back. An empty one between others keeps its
    // height, since those below it cannot move.
    while (!shelves.empty() && shelves.back().IsEmpty()) {
      filled = shelves.back().top;
      shelves.pop_back();
    }
  }
};

std::vector<Page> pages;
int epoch = 0, deviceOfPages = -1;
// Of pictures that have ended. They never end by themselves: the last pictures go after all else.
std::vector<Place>& freed = *new std::vector<Place>;

void Empty(bool release) {
  if (release) {
    for (const Page& page : pages) CurrentGraphics().Release(page.texture);
  }
  pages.clear();
  freed.clear();
  ++epoch;
}

// What has been drawn still shows them, until the next frame is.
void FreePlaces() {
  for (const Place& place : std::exchange(freed, {})) {
    const int left = int(std::lround(place.left * Pages::kSize)),
              top = int(std::lround(place.top * Pages::kSize));
    // A Place leaves out the clear edge, so it is added again here. A picture 300 wide at the left
    // of a page has left 1/2048 and right 301/2048, which frees 302 columns from 0 on.
    const int width = int(std::lround((place.right - place.left) * Pages::kSize));
    std::ranges::find(pages, place.texture, &Page::texture)
        ->Free(left - kEdge, top - kEdge, width + 2 * kEdge);
  }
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
  FreePlaces();
  // Freeing places does not lower the number of pages. The eleventh empties them all, and pictures
  // still in use are added anew at their next At.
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
  // Ids from an earlier device mean nothing to this one and are just forgotten. Own textures end
  // at once; places on the pages wait in freed, unless the pages were emptied since. Levels never
  // made have texture 0 and are skipped.
  if (device_ == GraphicsNumber()) {
    for (const TextureId id : own_) CurrentGraphics().Release(id);
    const bool isOnPages = own_.empty() && epoch_ == epoch && device_ == deviceOfPages;
    if (isOnPages) std::ranges::copy_if(places_, std::back_inserter(freed), &Place::texture);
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

// A part of a page cannot repeat, so shared places are given up and the next At makes a texture
// for this picture alone.
void StoredImage::Repeat() {
  if (kind_ != TextureKind::Picture) return;
  Release();
  kind_ = TextureKind::Repeated;
}

const Place& StoredImage::At(float scale) {
  const int now = Pages::Epoch();
  // Release compares the old device_ and epoch_, so they are renewed only after it. Textures of
  // its own outlast an emptying of the pages.
  if (device_ != GraphicsNumber() || (epoch_ != now && !StandsAlone())) Release();
  device_ = GraphicsNumber(), epoch_ = now;

  const int most = kind_ == TextureKind::Picture ? 5 : 0;
  // Level n is the picture halved n times: scale 0.3 gives 1, 0.25 gives 2, 1 and more give 0. The
  // .01 lets 0.502 count as a half already.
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
