/*
 * Draws a list of shapes at three times its size into a kept target, reads it back and reduces it.
 * Both forms of Bake settle on a rectangle of whole pixels and leave the rest to Drawn. The
 * targets and the reading buffer are static, so all bakers share them, and a result must be read
 * before the next is drawn.
 */
#include "platform/draw/pictures/baker.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

namespace platform {
namespace {

constexpr int kLarger = 3, kStep = 320;

// Rounds up: 700 pixels need 3 steps, a target of 960.
int StepsFor(int pixels) { return (pixels + kStep - 1) / kStep; }

// Transparent, and at least so large. Fresh memory would take longer than the drawing, and so would clearing
// a large target for a small picture: so there is one for each small size in steps, and one for all others.
TextureId TargetFor(int width, int height) {
  constexpr int kMostSteps = 3;
  static std::map<std::pair<int, int>, StoredImage> small;
  static std::optional<StoredImage> large;
  StoredImage* target = nullptr;
  const int columns = StepsFor(width), rows = StepsFor(height);
  if (std::max(columns, rows) <= kMostSteps) {
    target = &small.try_emplace({columns, rows}, columns * kStep, rows * kStep).first->second;
  } else {
    // Grows in both directions and never shrinks, so tall and wide pictures taking turns do not
    // replace it each time.
    if (!large || large->Width() < width || large->Height() < height) {
      large.emplace(std::max(columns * kStep, large ? large->Width() : 0),
                    std::max(rows * kStep, large ? large->Height() : 0));
    }
    target = &*large;
  }
  const TextureId id = target->At(1).texture;
  CurrentGraphics().Clear(id, Color::Clear);
  return id;
}

}  // namespace

Baker::Baker(float pixelsPerUnit) : pixelsPerUnit_(pixelsPerUnit) {
  const float scale = pixelsPerUnit * kLarger;
  list.view.matrix = Matrix::Of({}, {}, {scale, scale, 1});
  list.view.density = scale;
}

Bitmap Baker::Drawn(const Rect& pixels) const {
  const int width = std::max(1, int(pixels.width)), height = std::max(1, int(pixels.height));
  // Moves the lower left corner of the wanted part to (0, 0), where ReadInto starts. The list is
  // already enlarged, so the shift is too.
  DrawList moved;
  moved.Add(list, -pixels.Min() * kLarger);

  static Bitmap large;
  large.width = width * kLarger, large.height = height * kLarger;
  const std::size_t pixelCount = std::size_t(large.width) * std::size_t(large.height);
  if (large.pixels.size() < pixelCount) large.pixels.resize(pixelCount);  // never shorter: growing clears
  const TextureId id = TargetFor(large.width, large.height);
  CurrentGraphics().Draw(id, moved.Content());
  CurrentGraphics().ReadInto(large, id);
  return large.Resized(width, height);
}

Baker::Result Baker::Bake() const {
  const Rect drawn = list.Drawn();
  // Rounded outwards so that nothing is cut off: a left edge at -100 gives floor(-33.3) = -34, and
  // the origin then lies at 34.
  const Vector2 low(std::floor(drawn.x / kLarger), std::floor(drawn.y / kLarger));
  const Vector2 high(std::ceil(drawn.Right() / kLarger), std::ceil(drawn.Top() / kLarger));
  return {Drawn(Rect::Between(low, high)), -low};
}

Bitmap Baker::Bake(const Rect& area) const {
  const auto pixels = [&](float units) { return std::round(units * pixelsPerUnit_); };
  return Drawn({pixels(area.x), pixels(area.y), pixels(area.width), pixels(area.height)});
}

}  // namespace platform
