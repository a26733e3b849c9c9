#include "platform/draw/pictures/baker.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace platform {
namespace {

constexpr int kLarger = 3, kStep = 320;

// In large steps, so that it seldom happens again.
int Grown(int present, int needed) { return std::max(present, (needed + kStep - 1) / kStep * kStep); }

}  // namespace

Baker::Baker(float pixelsPerUnit) : pixelsPerUnit_(pixelsPerUnit) {
  const float scale = pixelsPerUnit * kLarger;
  list.view.matrix = Matrix::Of({}, {}, {scale, scale, 1});
  list.view.density = scale;
}

Bitmap Baker::Drawn(const Rect& pixels) const {
  const int width = std::max(1, int(pixels.width)), height = std::max(1, int(pixels.height));
  DrawList moved;
  moved.Add(list, -pixels.Min() * kLarger);

  // Fresh memory would take longer than the drawing, and so would clearing a large target for a small
  // picture.
  static std::optional<StoredImage> targets[3];
  static Bitmap large;
  large.width = width * kLarger, large.height = height * kLarger;
  const int side = std::max(large.width, large.height);
  std::optional<StoredImage>& target = targets[side <= kStep ? 0 : side <= 3 * kStep ? 1 : 2];
  large.pixels.resize(std::size_t(large.width) * std::size_t(large.height));
  if (!target || target->Width() < large.width || target->Height() < large.height) {
    target.emplace(Grown(target ? target->Width() : 0, large.width),
                   Grown(target ? target->Height() : 0, large.height));
  }
  const TextureId id = target->At(1).texture;
  CurrentGraphics().Clear(id, Color::Clear);
  CurrentGraphics().Draw(id, moved.Content());
  CurrentGraphics().ReadInto(large, id);
  return large.Resized(width, height);
}

Baker::Result Baker::Bake() const {
  const Rect drawn = list.Drawn();
  const Vector2 low(std::floor(drawn.x / kLarger), std::floor(drawn.y / kLarger));
  const Vector2 high(std::ceil(drawn.Right() / kLarger), std::ceil(drawn.Top() / kLarger));
  return {Drawn(Rect::Between(low, high)), -low};
}

Bitmap Baker::Bake(const Rect& area) const {
  const auto pixels = [&](float units) { return std::round(units * pixelsPerUnit_); };
  return Drawn({pixels(area.x), pixels(area.y), pixels(area.width), pixels(area.height)});
}

}  // namespace platform
