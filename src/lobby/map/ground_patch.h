#pragma once

#include "platform/draw/world/renderer.h"

namespace Vestra {

// A lawn, a path or a square of the garden. It is drawn as a shape, since a picture of it would be huge.
class GroundPatch final : public platform::Renderer {
 public:
  static void Describe(platform::Description<GroundPatch>);
  void DrawInWorld(platform::DrawList& list) const override;

 private:
  platform::Rect LocalBounds() const override;
  void DrawPiece(platform::DrawList& list, const platform::Rect& area, float radius,
                 const platform::Color& paint) const;

  platform::Vector2 cells{1, 1};  // towards the lower right and the lower left
  float corner = 0;               // in cells
  platform::Color color;
  platform::Color rim = platform::Color::Clear;
  platform::Color stripes = platform::Color::Clear;  // as a mower leaves them
  platform::Color snow = platform::Color::Clear;     // that covers it while the town has winter
};

}  // namespace Vestra
