/*
 * Makes map templates out of pictures and animation rows, as JSON text. Write is handed to
 * Template as a writer, so a caller asks by name only. The name loses its ending, is looked up
 * among the film rows first and among the pictures after that, and the match is turned into an
 * object tree. Exists asks in the same order, so a row goes ahead of a picture in both.
 */
#include "core/resources/models/model_templates.h"

#include <algorithm>
#include <cmath>

#include "platform/content/content.h"
#include "platform/data/json_object.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/scenes/template.h"
#include "platform/shapes/outline.h"

namespace Ostrel {

using namespace platform;

namespace {

// Registers while the program's globals are set up; the comma expression is there only to give the
// constant a value after the call.
const bool writesModels = (Template::AddWriter(ModelTemplates::Write), true);

constexpr std::string_view templateEnding = "_pref", picturesEnding = "_tex", clickAreaEnding = "_path";

// Cuts at the last underscore: "bakery_sw_frame2_pref" gives "bakery_sw_frame2". A name without an
// underscore stays whole, since rfind then gives npos.
std::string_view WithoutEnding(std::string_view name) { return name.substr(0, name.rfind('_')); }

// The first row with whose key the name begins.
std::optional<JsonObject> FilmRowOf(std::string_view stem) {
  // Read at the first call and kept, so later changes to the file are not seen. A missing file
  // counts as an empty object: no name is a film then.
  static const JsonObject films =
      MakeForGood([] { return JsonObject::Parse(ReadContent("settings/entity_films.json").value_or("{}")); });
  for (const auto& [start, row] : films) {
    if (stem.starts_with(start)) return row.AsObject();
  }
  return {};
}

struct ModelPicture {
  std::string name;
  bool mirrored = false;
};

// A picture with exactly this name wins and is not mirrored. Otherwise the direction is cut out
// from before the frame, and the picture without it is tried.
std::optional<ModelPicture> PictureOfModel(std::string_view stem) {
  if (HasPicture(stem)) return ModelPicture{std::string(stem)};
  // Without "_frame" rfind gives npos; min makes that the length, so that substr(step) below is
  // empty instead of throwing.
  const std::size_t step = std::min(stem.rfind("_frame"), stem.size());
  const std::string_view turned = stem.substr(0, step);
  for (const std::string_view direction : {"_se", "_ne", "_sw", "_nw"}) {
    if (!turned.ends_with(direction)) continue;
    // "bakery_sw_frame2" splits at 9 into "bakery_sw" and "_frame2", which gives "bakery_frame2".
    const std::string name = Format("{}{}", WithoutEnding(turned), stem.substr(step));
    // A picture without a direction counts as looking "_se"; for the other three it is mirrored.
    if (HasPicture(name)) return ModelPicture{name, direction != "_se"};
  }
  return {};
}

// Around what is solid in the picture, band by band, and around the cell in its middle: shadows and clear
// corners let a tap through, and a tiny flower can still be hit.
Path ClickOutline(const Sprite& sprite) {
  // The least alpha, out of 255, that counts as solid.
  constexpr int solid = 160;
  constexpr float band = 8, halfCellX = 48, halfCellY = 24;
  const Bitmap& image = sprite.Picture().Pixels();
  const Rect area = sprite.Bounds();
  const float density = sprite.PixelsPerUnit();
  Path left, right;
  // Starts on a multiple of the band at or below both the picture and the cell: a lower edge of
  // -30 gives -32.
  for (float y = std::floor(std::min(area.y, -halfCellY) / band) * band; y <= std::max(area.Top(), halfCellY);
       y += band) {
    // Half the width of the cell's diamond at this height: 48 at y = 0, 24 at y = 12, 0 at y = 24,
    // negative beyond.
    const float cell = halfCellX * (1 - std::abs(y) / halfCellY);
    // Outside the cell the span starts inside out, from 1e6 to -1e6, so the first solid pixel sets
    // both ends.
    float from = cell >= 0 ? -cell : 1e6f, to = -from;
    // Rows count downwards while y goes up. Where the cell reaches past the picture the row is out
    // of range, and the loop below does not run.
    const int row = image.height - 1 - static_cast<int>((y - area.y) * density);
    for (int x = 0; row >= 0 && row < image.height && x < image.width; x += 2) {
      if (image.At(x, row).a < solid) continue;
      from = std::min(from, area.x + static_cast<float>(x) / density);
      to = std::max(to, area.x + static_cast<float>(x) / density);
    }
    // Still inside out: neither the cell nor a solid pixel is in this band.
    if (from > to) continue;
    left.push_back({from, y});
    right.push_back({to, y});
  }
  // Up the left side and back down the right one, so that the points form one closed loop.
  left.insert(left.end(), right.rbegin(), right.rend());
  return left;
}

JsonArray PointsAsJson(const std::vector<Vector2>& points, bool mirrored, bool withDepth = false) {
  JsonArray list;
  for (const Vector2 point : points) {
    const JsonArray numbers = JsonArray::Of(mirrored ? -point.x : point.x, point.y);
    if (withDepth) numbers.Add(0);
    list.Add(numbers);
  }
  return list;
}

// Vertices and click area are mirrored together, or taps would miss the picture; the texture
// places stay, which is what turns the image round. The picture must exist, as it does when
// PictureOfModel has named it.
JsonObject ModelTemplate(const ModelPicture& picture) {
  const Ptr<Sprite> sprite = Sprite::Load(picture.name);
  const JsonObject mesh{{"vertices", PointsAsJson(sprite->Vertices(), picture.mirrored, true)},
                        {"uv", PointsAsJson(sprite->TexturePlaces(), false)},
                        {"triangles", JsonArray::From(sprite->Triangles())}};
  const JsonObject clickArea{{"mas", JsonArray::Of(PointsAsJson(ClickOutline(*sprite), picture.mirrored))}};
  const JsonObject helper{{"Mirror", true},      {"Centered", true},
                          {"MeshFilter", "."},   {"PolygonCollider2D", "."},
                          {"MeshRenderer", "."}, {"MainTexture", picture.name},
                          {"Mesh", mesh},        {"PCArrayInternal", clickArea}};
  return {{"MeshFilter", JsonObject()},
          {"MeshRenderer", JsonObject()},
          {"PolygonCollider", JsonObject()},
          {"BuildingPrefabHelper", helper}};
}

// Only the film itself has no default here: scale is 1, the place is 0, 0, and it loops unless the
// row says "once".
JsonObject FilmTemplate(const JsonObject& row) {
  const double scale = row.GetNumber("scale", 1);
  const JsonObject player{
      {"film", row["film"]}, {"loop", !row.GetBool("once", false)}, {"playOnEnable", false}};
  return {{"/Film", JsonObject{{"position", row.GetArray("at").value_or(JsonArray::Of(0, 0))},
                               {"scale", JsonArray::Of(scale, scale, 1)},
                               {"SpriteRenderer", JsonObject()},
                               {"FilmPlayer", player}}}};
}

}  // namespace

bool ModelTemplates::IsModelName(std::string_view name) {
  return name.ends_with(templateEnding) || name.ends_with(picturesEnding) || name.ends_with(clickAreaEnding);
}

bool ModelTemplates::Exists(std::string_view name) {
  // Click areas come from their own settings file alone, so neither rows nor pictures are asked.
  if (name.ends_with(clickAreaEnding)) return ReadContent(Format("settings/{}.json", name)).has_value();
  // A row answers for "_tex" as well as for "_pref", whether or not there is a picture of that
  // name.
  if (FilmRowOf(WithoutEnding(name))) return true;
  // Looked up with its ending and without the fallback for directions.
  if (name.ends_with(picturesEnding)) return HasPicture(name);
  return PictureOfModel(WithoutEnding(name)) || ReadContent(Format("templates/{}.json", name));
}

std::optional<std::string> ModelTemplates::Write(std::string_view name) {
  // Pictures and click areas are not templates, so their names get none here although Exists may
  // know them.
  if (!name.ends_with(templateEnding)) return {};
  if (const auto row = FilmRowOf(WithoutEnding(name))) return FilmTemplate(*row).ToJson();
  if (const auto picture = PictureOfModel(WithoutEnding(name))) return ModelTemplate(*picture).ToJson();
  return {};
}

}  // namespace Ostrel
