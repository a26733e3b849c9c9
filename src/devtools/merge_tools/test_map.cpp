/*
 * Draws two crossing families of lines over the garden and writes a list of the things that stand
 * in an area. Test_SetBaseValue turns the distance and the angles into steps, which DrawInWorld
 * reads at each drawing. Both ways of writing the list end in GetSpecificAreaDatas_AddCharPos,
 * which looks for the area below this object by its name.
 */
#include "devtools/merge_tools/test_map.h"

#include <numbers>

#include "lobby/map/camera/map_positions.h"
#include "lobby/map/map_area_facade.h"
#include "platform/draw/draw_list.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/object/described.h"
#include "scene/placeables/placeable_obj_facade.h"
#include "scene/scene_game.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TestMap) {
  BASE(Renderer);
  FIELDS(GizmoOnOff, width, height, offset, angle1, angle2, xValue1, yValue1, xValue2, yValue2);
}

namespace {

// Each line starts one step.x beside the last and is count steps long; every fifth is red,
// beginning with the first. A fraction in count adds a line: 2.5 draws three.
void DrawFamily(DrawList& list, float count, Vector2 first, Vector2 step) {
  constexpr float thickness = 0.03f;
  for (int k = 0; static_cast<float>(k) < count; ++k) {
    const Vector2 from = first + Vector2{static_cast<float>(k) * step.x, 0};
    const Vector2 line[] = {from, from + step * count};
    list.Line(line, thickness, k % 5 == 0 ? Color{1, 0, 0, 0.3f} : Color{0, 1, 0, 0.3f});
  }
}

int NearestPlaceOfGuide(const MapAreaFacade& area, const SceneObject& object) {
  const auto places = area.GetAllCharacterPos("Zudovi");
  if (places.empty()) Raise("Zudovi has no place in {}", area.GetName());
  const auto distance = [&](const Ref<MapCharacterPos>& place) {
    const Vector3 way = place->Object().Position() - object.Position();
    // The square is enough to find the nearest, so no root is taken.
    return way.x * way.x + way.y * way.y + way.z * way.z;
  };
  return std::ranges::min(places, {}, distance)->GetIndex();
}

}  // namespace

// Lines that lie offset apart, measured at right angles, are offset / sin(angle) apart along x.
// With 0.34 and 26 degrees that is about 0.776, and the step in y about 0.378. Angles between 0
// and 90 give positive steps.
void TestMap::Test_SetBaseValue() {
  constexpr float degree = std::numbers::pi_v<float> / 180;
  xValue1 = offset / std::sin(angle1 * degree);
  yValue1 = std::tan(angle1 * degree) * xValue1;
  xValue2 = offset / std::sin(angle2 * degree);
  yValue2 = std::tan(angle2 * degree) * xValue2;
}

void TestMap::Test_SetTestEnum() {
  for (const auto& area : Object().FindAllBelow<MapAreaFacade>(Inactive::Include))
    area->SetName(Format("Crossroads{}", area->Object().SiblingIndex() + 1));
}

void TestMap::GetNewAreaDatas_AddCharPos() {
  SceneGame::SetNewMap();
  GetSpecificAreaDatas_AddCharPos(SceneGame::newMap);
}

void TestMap::GetSpecificAreaDatas_AddCharPos(std::string_view mapKey) {
  std::string text = "阅读所有区域信息\n";
  for (const auto& area : Object().FindAllBelow<MapAreaFacade>()) {
    if (area->GetName() != mapKey) continue;
    text += area->GetName() + "\n";
    // The columns are a running number, 0 for what is on at first and 1 for what is not, the
    // object's name, and the index of the nearest place.
    for (int i = 0; const auto& thing : area->placeableObjList) {
      text += Format("\t{}\t{}\t{}\t{}\n", i++, thing->InitOnOff() ? 0 : 1, thing->Object().Name(),
                     NearestPlaceOfGuide(*area, thing->Object()));
    }
  }
  // Written even if no area matched; the file then holds just its heading.
  WriteFile(Folders().data + "/Prefabs/Resources/SceneGame/defaultAreas.text", text);
}

void TestMap::DrawInWorld(DrawList& list) const {
  if (!GizmoOnOff) return;
  // A step of 0 or less draws nothing and keeps the division sound. With width 100 and a step of 1
  // there are 300 lines, starting from x = -190 rightwards; the second family starts at 240 and
  // runs to the left.
  if (xValue1 > 0) DrawFamily(list, 3 * width / xValue1, {-1.9f * width, -height}, {xValue1, yValue1});
  if (xValue2 > 0) DrawFamily(list, 3 * width / xValue2, {2.4f * width, -height}, {-xValue2, yValue2});
}

}  // namespace Vestra
