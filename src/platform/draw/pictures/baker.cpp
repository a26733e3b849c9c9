#include "platform/draw/pictures/baker.h"

#include <cmath>

namespace platform {
namespace {

constexpr int kLarger = 3;

}  // namespace

Baker::Baker(float pixelsPerUnit) : pixelsPerUnit_(pixelsPerUnit) {
  const float scale = pixelsPerUnit * kLarger;
  list.view.matrix = Matrix::Of({}, {}, {scale, scale, 1});
  list.view.density = scale;
}

Bitmap Baker::Drawn(const Rect& pixels) const {
  const int width = std::max(1, int(pixels.width)), height = std::max(1, int(pixels.height));
  const Ptr<Texture> target = New<Texture>(width * kLarger, height * kLarger);
  DrawList moved;
  moved.Add(list, -pixels.Min() * kLarger);
  CurrentGraphics().Clear(target->Target(), Color::Clear);
  CurrentGraphics().Draw(target->Target(), moved.Content());
  return target->Pixels().Resized(width, height);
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
