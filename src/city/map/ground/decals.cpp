#include "city/map/ground/decals.h"

#include "city/config/database/data_base_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/scenes/scene_object.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(Decals::DecalObjectList) { FIELDS(Decals); }
DESCRIBE(Decals) {
  BASE(Component);
  FIELDS(positions, decals, pictures, perExpansion);
}

void Decals::OnWake() {
  SetData(positions, decals);
  TheMap().Grid->OnSetToPoint.Add(this, &Decals::OnEntityPlaced);
}

void Decals::SetData(std::vector<Vector2i> cells, std::vector<DecalObjectList> lists) {
  if (cells.size() != lists.size())
    Raise("{}: {} positions, but {} decals", LogName(), cells.size(), lists.size());
  positions = std::move(cells);
  decals = std::move(lists);
  decalsMap.clear();
  for (std::size_t i = 0; i < positions.size(); ++i) {
    for (const Ref<SceneObject>& decal : decals[i].Decals) decalsMap.emplace(positions[i], decal);
  }
}

void Decals::Lay(std::string_view location) {
  std::vector<Ptr<Sprite>> kinds;
  for (const std::string& name : pictures) {
    if (const Ptr<Sprite> kind = Ground::FindPicture(location, name)) kinds.push_back(kind);
  }
  if (kinds.empty()) return;
  for (const ExpansionData& row : TheDataBase().MapDB->GetExpansions(location)) {
    Random chance(static_cast<std::uint64_t>(row.Id));
    const auto within = [&] { return static_cast<int>(chance.Bits() % Expansions::EXPANSION_SIZE); };
    for (int i = 0; i < perExpansion; ++i) {
      const Vector2i cell = Expansions::GetExpansionPosition(row.Id) + Vector2i{within(), within()};
      if (Ground::IsClosed(location, cell)) continue;
      SceneObject& flower = SceneObject::Make("Flower", &Object());
      flower.SetLocalPosition(MapUtils::MakePixelsFromFloatIsometric(cell.ToVector2() + Vector2(.5f, .5f)));
      flower.SetLocalScale(Vector3::One * .6f);
      SpriteRenderer& look = flower.Add<SpriteRenderer>();
      look.SetSprite(kinds[chance.Bits() % kinds.size()]);
      look.SetSortingLayer(NameOf(SortingLayers::Ground));
      decalsMap.emplace(cell + TheMap().Indent, flower);
    }
  }
}

void Decals::OnEntityPlaced(Entity&, Vector2i cell) {
  while (const auto entry = decalsMap.extract(cell)) {
    if (entry.mapped()) entry.mapped()->Destroy();
  }
}

}  // namespace Ostrel
