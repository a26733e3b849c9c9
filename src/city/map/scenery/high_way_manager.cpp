/*
 * Builds a highway out of sprites, four cells apart, under one road object for each call of Init.
 * PiecesOf lists the pieces of a location, and Init places, sorts and layers them. The roads form
 * a stack: Terminate takes off the newest, while Highway gives the oldest.
 */
#include "city/map/scenery/high_way_manager.h"

#include "city/config/ground/locations_db.h"
#include "city/entities/rendering/edit_mode_applicable.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "core/collections/sequences.h"
#include "core/constants/city_game.h"
#include "platform/draw/world/renderer.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

namespace {

constexpr int pieceSize = 4;

struct HighWayPiece {
  Vector2i cell;
  bool isOnColumns, isMirrored;
  SortingLayers layer;
};

// A location other than these two gets an empty list, and so a road without pieces.
std::vector<HighWayPiece> PiecesOf(std::string_view loc) {
  std::vector<HighWayPiece> pieces;
  if (loc == LocationData::def) {
    for (int y = -96; y <= 168; y += pieceSize) {
      // With y in steps of four, the columns begin at 32 and leave out 40; the layer changes
      // between 36 and 40.
      pieces.push_back({{98, y},
                        y > 31 && y != 40,
                        false,
                        y < 37 ? SortingLayers::delimiter_a : SortingLayers::delimiter_b});
    }
  } else if (loc == LocationData::valley) {
    for (int x = 20; x <= 128; x += pieceSize)
      pieces.push_back({{x, 5}, false, true, SortingLayers::delimiter_2});
  }
  return pieces;
}

}  // namespace

// Fades the pieces below it while the city is rearranged.
class HighWayFade final : public Component, public IEditModeApplicable {
 public:
  static void Describe(Description<HighWayFade>);

  void ApplyEditMode(EditMode, bool apply) override {
    // Looks the pieces up at each call, because Init attaches this before it makes them.
    for (const Ref<SpriteRenderer>& piece : Object().FindAllBelow<SpriteRenderer>())
      piece->SetAlpha(apply ? 0.6f : 1);
  }
};

DESCRIBE(HighWayFade) { BASE(Component); }

void HighWayManager::Init(std::string_view loc, SceneObject& parent, Vector2 pivot,
                          const std::optional<std::vector<Vector2i>>& availablePositions) {
  SceneObject& road = SceneObject::Make("road", &parent);
  roads_.push_back(road);
  road.SetLayer(parent.Layer());
  if (loc == LocationData::def) road.Add<EditModeApplicable>().AddDelegate(road.Add<HighWayFade>());
  for (const HighWayPiece& piece : PiecesOf(loc)) {
    // Compares just the piece's own cell: one at (98, 32) is dropped if only (99, 33) is listed,
    // though it is sorted as four cells by four.
    if (availablePositions && !Vestra::Contains(*availablePositions, piece.cell)) continue;
    SceneObject& object = SceneObject::Make("piece", &road);
    object.SetLayer(parent.Layer());
    object.SetLocalPosition(MapUtils::MakePixelsFromIsometric(piece.cell) + Vector3(pivot.x, pivot.y, 0));
    auto& picture = object.Add<SpriteRenderer>();
    picture.SetSprite(Sprite::Load(piece.isOnColumns ? "roaddefcolumn" : "roaddef"));
    picture.SetFlipped(piece.isMirrored);
    picture.SetSortingOrder(
        MapSortingData::GetSortingOrder(piece.cell, {pieceSize, pieceSize}, Direction::se));
    picture.SetSortingLayer(Consts::GetSortingLayerName(piece.layer));
  }
}

void HighWayManager::Terminate() {
  if (roads_.empty()) return;
  // The reference may be empty by now, but the entry goes in either case, so that calls of Init
  // and Terminate stay paired.
  if (roads_.back()) roads_.back()->Destroy();
  roads_.pop_back();
}

}  // namespace Ostrel
