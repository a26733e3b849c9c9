#pragma once

#include "platform/draw/world/renderer.h"

namespace Vestra {

// On the root of the garden, for those who lay it out: lines along its two directions, and a list of what
// stands in an area.
class TestMap final : public platform::Renderer {
 public:
  static void Describe(platform::Description<TestMap>);

  bool GizmoOnOff = false;
  void Test_SetBaseValue();  // the steps of the lines, from their distance and their angles
  void Test_SetTestEnum();   // numbers the areas
  // Both write defaultAreas.text, among the player's files.
  void GetNewAreaDatas_AddCharPos();
  void GetSpecificAreaDatas_AddCharPos(std::string_view mapKey);

  void DrawInWorld(platform::DrawList& list) const override;

 private:
  platform::Rect LocalBounds() const override { return {-2 * width, -height, 5 * width, 3 * width}; }

  float width = 100, height = 0, offset = 0.34f;
  float angle1 = 26, angle2 = 26;  // degrees
  float xValue1 = 1, yValue1 = 0.3f, xValue2 = 1, yValue2 = 0.3f;
};

}  // namespace Vestra
