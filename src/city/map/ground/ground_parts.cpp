/*
 * Builds the ground of a location out of templates, pictures and database rows. Ground finds the
 * content, and MakeSquare puts a template at its cell and then calls Lay on the parts below it. A
 * part may make further squares in its own Lay, so landscape and expansions nest through that one
 * helper. Geometry is collected in cells, turned into pixels as it enters a Mesh, and handed over
 * by Draw. CellArea stands apart: it builds its mesh on waking and asks for its land only when it
 * has dashes.
 */
#include "city/map/ground/ground_parts.h"

#include <algorithm>
#include <cmath>

#include "city/config/database/data_base_controller.h"
#include "city/map/expansions/expansions.h"
#include "city/map/ground/background.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/profile/profile_controller.h"
#include "core/resources/resources_manager.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

DESCRIBE(CellArea) {
  BASE(Component);
  FIELDS(cells, color, picture, cellsPerPicture, dashes, fade, surface);
}
DESCRIBE(ExpansionSet) {
  BASE(Component);
  FIELDS(prefix, piece, meadows);
}
DESCRIBE(Woods) {
  BASE(Component);
  FIELDS(pictures, density);
}
DESCRIBE(Landscape) {
  BASE(Component);
  FIELDS(picture, woods, surface);
}

namespace {

constexpr int kSquare = Expansions::EXPANSION_SIZE;
constexpr float kCellsPerGroundPicture = 4;

// Only the first star is replaced. For location "farm" and name "*_river" the last two paths end
// in "farm/farm_river" and "Common/common_river". The season's folder goes in as it comes, with no
// slash added, so GetSeason has to supply any separator itself.
std::vector<std::string> PathsToTry(std::string_view location, std::string_view name) {
  const auto path = [&](std::string_view folder, std::string_view id) {
    std::string file(name);
    if (const auto star = file.find('*'); star != std::string::npos) file.replace(star, 1, id);
    return Format("{}{}{}", Map::BACKGROUNDS_FOLDER_PATH, folder, file);
  };
  return {path(TheProfile().GetSeason(location), location), path(Format("{}/", location), location),
          path("Common/", "common")};
}

// Inactive parts are laid too, so that one which is switched on later already has its content.
void LayParts(SceneObject& object, std::string_view location) {
  for (const Ref<IGroundPart>& part : object.FindAllBelow<IGroundPart>(Inactive::Include))
    part->Lay(location);
}

// The position has to be set before the parts are laid, because Woods reads it to learn which
// cells it covers.
SceneObject& MakeSquare(const Template& original, Vector2i position, SceneObject& parent,
                        std::string_view location) {
  SceneObject& square = Instantiate(original, &parent);
  square.SetLocalPosition(MapUtils::MakePixelsFromIsometric(position));
  LayParts(square, location);
  return square;
}

// The triangles go in first, while the vertex count is still the index of this sprite's first
// vertex. Scaling is about the sprite's own origin, so the foot stays put whatever the size.
void AddSprite(Mesh& mesh, const Sprite& sprite, Vector2 foot, float scale) {
  for (const int corner : sprite.Triangles())
    mesh.triangles.push_back(static_cast<int>(mesh.vertices.size()) + corner);
  for (const Vector2 vertex : sprite.Vertices()) mesh.vertices.push_back(foot + vertex * scale);
  for (const Vector2 place : sprite.TexturePlaces()) mesh.texturePlaces.push_back(place);
}

}  // namespace

namespace Ground {

Ptr<Template> FindTemplate(std::string_view location, std::string_view name) {
  for (const std::string& path : PathsToTry(location, name)) {
    if (const auto found = ResourcesManager::Instance->TryLoadAsset<Template>(path, true)) return found;
  }
  return {};
}

Ptr<Sprite> FindPicture(std::string_view location, std::string_view name) {
  for (const std::string& path : PathsToTry(location, name)) {
    if (const Ptr<Sprite> found = platform::FindPicture(path)) return found;
  }
  return {};
}

// The result has already been laid when it is returned, and it stands at cell (0, 0) of its
// parent. It is null when no path leads to a template.
Ref<SceneObject> Instantiate(std::string_view location, std::string_view name, SceneObject& parent) {
  const Ptr<Template> original = FindTemplate(location, name);
  return original ? Ref(MakeSquare(*original, {}, parent, location)) : nullptr;
}

// Each call makes a new material, so two meshes with the same picture do not share one.
Ptr<Material> MaterialOf(const Ptr<Sprite>& picture) {
  if (!picture) return {};
  const auto material = New<Material>("Custom/Ground");
  material->SetMainTexture(picture->Picture());
  return material;
}

// The table takes y before x, and both are shifted by the same indent.
bool IsClosed(std::string_view location, Vector2i cell) {
  return TheDataBase().MapDB->CheckPathMapType(location, cell.y + MapDB::XIndent, cell.x + MapDB::XIndent,
                                               PathType::close);
}

void AddCells(Mesh& mesh, const Rect& cells, const Rect& ofPicture, const Color& color) {
  // The corners below are numbered 0 to 3 in their order there, and the two triangles share the
  // diagonal from 1 to 2. A second area in the same mesh gets 4, 5, 6 and 5, 7, 6. Changing either
  // list means changing the other.
  for (const int corner : {0, 1, 2, 1, 3, 2})
    mesh.triangles.push_back(static_cast<int>(mesh.vertices.size()) + corner);
  for (const Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    mesh.vertices.push_back(MapUtils::MakePixelsFromFloatIsometric(cells.At(corner)));
    mesh.texturePlaces.push_back(ofPicture.At(corner));
    mesh.colors.push_back(color);
  }
}

MeshRenderer& Draw(SceneObject& object, Ptr<Mesh> mesh, const Ptr<Sprite>& picture) {
  mesh->RecalculateBounds();
  object.FindOrAdd<MeshFilter>().SetSharedMesh(std::move(mesh));
  MeshRenderer& renderer = object.FindOrAdd<MeshRenderer>();
  // Without a picture the renderer keeps the material it already has, which is how plain coloured
  // areas are drawn.
  if (picture) renderer.SetSharedMaterial(MaterialOf(picture));
  return renderer;
}

}  // namespace Ground

namespace {

// The border of a piece of land goes no farther than to the shore, and to the road. It may be laid before the
// map is shown.
bool IsBorderless(const SceneObject& strip, Vector2 place) {
  // The place is counted from the corner of the land, so the position of its expansion is added to
  // get a cell of the map. A strip that belongs to no land keeps all its dashes.
  const auto land = strip.FindAbove<ExpansionTile>(Inactive::Include);
  if (!land) return false;
  return Ground::IsClosed(Expansions::GetLocation(land->Id),
                          Expansions::GetExpansionPosition(land->Id) + Vector2i(place));
}

// Around an area, until it is out of sight.
void AddFade(Mesh& mesh, const Rect& cells, float width, const Color& color) {
  const int first = static_cast<int>(mesh.vertices.size());
  // The inner ring gets vertices 0 to 3 in full colour, the outer one 4 to 7 with no alpha, so the
  // colour thins out between them.
  for (const auto& [edge, shade] : {std::pair(cells, color), {cells.Grown(width), color.WithAlpha(0)}}) {
    for (const Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(1, 1), Vector2(0, 1)}) {
      mesh.vertices.push_back(MapUtils::MakePixelsFromFloatIsometric(edge.At(corner)));
      mesh.texturePlaces.push_back({});
      mesh.colors.push_back(shade);
    }
  }
  // Each side is a quad between the rings. The last one closes the loop: side 3 has next 0, which
  // gives 3, 0, 7 and 0, 4, 7.
  for (int side = 0; side < 4; ++side) {
    const int next = (side + 1) % 4;
    for (const int corner : {side, next, side + 4, next, next + 4, side + 4})
      mesh.triangles.push_back(first + corner);
  }
}

}  // namespace

void CellArea::OnWake() {
  const auto mesh = New<Mesh>();
  // An area of 8 by 4 cells with 4 cells per picture shows it twice along and once across.
  if (dashes == 0) Ground::AddCells(*mesh, cells, Rect::Between({}, cells.Size() / cellsPerPicture), color);
  if (fade > 0) AddFade(*mesh, cells, fade, color);
  // The longer side as a vector, so that cells.Size() - along below leaves just the thickness of
  // the strip. A square area is dashed along its height.
  const Vector2 along = cells.width > cells.height ? Vector2(cells.width, 0) : Vector2(0, cells.height);
  for (int i = 0; i < dashes; ++i) {
    const Vector2 step = along / static_cast<float>(dashes);
    // A dash fills the middle .6 of its step. With 10 dashes on 20 cells a step is 2, and the
    // first dash goes from .4 to 1.6. Only its starting corner is tested for the border.
    const Vector2 from = cells.Min() + step * (static_cast<float>(i) + .2f);
    if (IsBorderless(Object(), from)) continue;
    Ground::AddCells(*mesh, Rect::Between(from, from + cells.Size() - along + step * .6f), {0, 0, 1, 1},
                     color);
  }
  Ground::Draw(Object(), mesh, picture);
}

// The whole rectangle counts, with the gaps between dashes but without the fade around it.
SurfaceType CellArea::SurfaceAt(Vector2 point) const {
  const Vector2 cell = MapUtils::MakeFloatIsometricFromPixels(point - Object().Position().XY());
  return cells.Contains(cell) ? surface : SurfaceType::whatever;
}

void ExpansionSet::Lay(std::string_view location) {
  for (const ExpansionData& row : TheDataBase().MapDB->GetExpansions(location)) {
    // MakeSquare lays the parts of the piece before the tile gets its Id below, so no Lay in a
    // piece can rely on that Id.
    SceneObject& square = MakeSquare(*piece, Expansions::GetExpansionPosition(row.Id), Object(), location);
    square.SetName(ExpansionsHelper::NameInSet(prefix, row.Id));
    const auto tile = square.Find<ExpansionTile>();
    if (!tile) continue;
    tile->Id = row.Id;
    if (std::ranges::count(meadows, row.Id)) tile->ExpColor = ExpansionTile::ExpansionColor::Secondary;
  }
}

// One mesh for each kind. The places lie so far apart that no tree hides much of another.
void Woods::Lay(std::string_view location) {
  constexpr int kPlaces = 4;  // along each side
  // The square's position is a point where cells meet. One step down lies inside its first cell,
  // so rounding cannot pick a neighbour.
  const Vector2i origin = MapUtils::MakeIsometricFromPixels(Object().LocalPosition().XY() + Vector2::Down);
  // The seed depends on the cell alone, which brings the same trees back each time. The order and
  // number of draws matter as well: one draw more or less changes the trees after it.
  Random chance(std::hash<Vector2i>()(origin));
  const auto share = [&] { return static_cast<float>(chance.Next()); };
  std::vector<std::vector<Vector2>> feet(pictures.size());
  ForEachCell({0, 0, kPlaces - 1, kPlaces - 1}, [&](Vector2i place) {
    // A tree stands between .3 and .8 of its place, so trees of adjoining places are at least half
    // a place apart. The braces matter, as they fix which draw is for x and which for y.
    const Vector2 cell =
        (place.ToVector2() + Vector2{.3f + .5f * share(), .3f + .5f * share()}) * kSquare / kPlaces;
    // A place that is passed over draws no kind, so another density or a newly closed cell can
    // alter the places after it too.
    if (share() > density || Ground::IsClosed(location, origin + Vector2i(cell))) return;
    feet[chance.Bits() % feet.size()].push_back(MapUtils::MakePixelsFromFloatIsometric(cell).XY());
  });
  for (std::size_t kind = 0; kind < pictures.size(); ++kind) {
    const Ptr<Sprite> tree = Ground::FindPicture(location, pictures[kind]);
    if (!tree || feet[kind].empty()) continue;
    const auto mesh = New<Mesh>();
    for (const Vector2 foot : feet[kind]) AddSprite(*mesh, *tree, foot, 1 + .35f * share());
    Ground::Draw(SceneObject::Make(pictures[kind], &Object()), mesh, tree)
        .SetSortingLayer(NameOf(SortingLayers::Flowers));
  }
}

// The answer depends on location_, so Lay must have run first.
SurfaceType Landscape::SurfaceAt(Vector2 point) const {
  const int id = Expansions::GetExpansionIdByPosition(MapUtils::MakeIsometricFromPixels(point), location_);
  return TheDataBase().MapDB->GetExpansionData(id) ? SurfaceType::whatever : surface;
}

void Landscape::Lay(std::string_view location) {
  location_ = location;
  const Ptr<LocationData> row = TheDataBase().GetLocationData(location);
  // A square reaches this far sideways from its middle, so one that only just touches the
  // background still has its middle inside the grown area.
  const Rect world = Background::RectOf(*row, TheMap().Expedition()).Grown(kSquare * MapUtils::TileHalfSizeX);
  const auto squareAt = [&](Vector2 corner) {
    return MapUtils::MakeIsometricFromPixels(world.At(corner)) / kSquare;
  };
  // Cell x grows to the lower right and y to the lower left, so each limit comes from a different
  // corner. The lower limits go one further because whole division rounds towards zero: with a
  // side of 10, cell -13 gives -1 though it lies in square -2.
  const Vestra::IntRect squares{squareAt({0, 1}).x - 1, squareAt({1, 1}).y - 1, squareAt({1, 0}).x,
                                squareAt({0, 0}).y};

  const auto mesh = New<Mesh>();
  ForEachCell(squares, [&](Vector2i square) {
    const Vector2i top = square * kSquare;
    const Vector2 middle = MapUtils::MakePixelsFromIsometric(top + Vector2i::one * (kSquare / 2)).XY();
    // The limits span a diamond around the view, and many of its squares lie wholly outside.
    if (!world.Contains(middle)) return;
    const int id = Expansions::GetExpansionIdByPosition(top, location);
    // Expansions are left out here, except on an expedition, where this ground runs on beneath
    // everything and no woods are planted.
    if (!row->IsExpedition && TheDataBase().MapDB->GetExpansionData(id)) return;
    Ground::AddCells(*mesh, {top.ToVector2().x, top.ToVector2().y, kSquare, kSquare},
                     Rect::Between({}, Vector2::One * kSquare / kCellsPerGroundPicture));
    if (woods && !row->IsExpedition) MakeSquare(*woods, top, Object(), location);
  });
  Ground::Draw(Object(), mesh, Ground::FindPicture(location, picture));
}

}  // namespace Ostrel
