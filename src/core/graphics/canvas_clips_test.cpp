/*
 * Tries both canvas components in a running world. The film test adds sheets to the resources step
 * by step and makes a new object for each attempt, since the sheets are looked for when the helper
 * starts. The mesh test checks the points by themselves and then the area that a template's
 * component draws.
 */
#include "core/graphics/canvas_clips.h"

#include "core/resources/resources_manager.h"
#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/draw/sprite.h"
#include "platform/draw/world/mesh.h"
#include "platform/loop/world.h"
#include "platform/motion/film.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct Sheets : World {
  // The member resources is initialised before this body runs, so it can be used here.
  Sheets() { resources.Init(); }
  void Add(const std::string& name) { resources.MakeAssetCached(name, New<Texture>(Bitmap(4, 4))); }
  SceneObject& Miner(const std::string& film) {
    SceneObject& object = SceneObject::Make("Miner");
    object.Add<RectTransform>();
    object.Add<Image>();
    const auto read = New<Film>();
    FromJson(film, *read);
    // The film has to be set before the world runs, because the helper reads its length on
    // starting.
    object.Add<FilmPlayer>().SetFilm(read);
    object.Add<GafCanvasHelper>();
    Run(0.1f);
    return object;
  }

  ResourcesManager& resources = SceneObject::Make().Add<ResourcesManager>();
};

}  // namespace

TEST_CASE_FIXTURE(Sheets, "a film on the canvas shows itself when all its sheets are there") {
  for (const char* name : {"Miner_tex", "Miner_alpha", "Miner_2_tex"}) Add(name);
  // The second sheet still lacks its alpha, so the object stays hidden.
  CHECK_FALSE(Miner(R"({"pictures": ["a", "b"]})").IsActive());
  // The same sheets are enough for a mirrored film.
  CHECK(Miner(R"({"pictures": ["a", "b"], "mirror": true})").IsActive());
  Add("Miner_2_alpha");
  SceneObject& whole = Miner(R"({"pictures": ["a", "b"]})");
  REQUIRE(whole.IsActive());
  CHECK(whole.Find<Image>()->GetSprite()->Area().width == 4);
}

TEST_CASE_FIXTURE(World, "the squares of a mesh are drawn on the canvas, a hundred times as large") {
  const GivenContent mesh("settings/flag.json", R"({
      "vertices": [[0.5, -0.25, 0], [1, 0, 0], [0, 1, 0], [1, 1, 0], [5, 5, 0], [6, 6, 0]],
      "uv": [[0, 0], [1, 0], [0, 1], [1, 1], [0, 0], [0, 0]],
      "colors32": ["#FF0000", "#FFFFFF", "#FFFFFF", "#FFFFFF", "#FFFFFF", "#FFFFFF"],
      "triangles": [0, 1, 2, 2, 1, 3]})");
  const GivenContent flag("templates/Flag.json", R"({"RectTransform": {}, "Tk2dOnCanvasComponent": {
      "meshSource": "flag", "materialSource": "UI/Default", "textureSource": "zuv_icon_coin_2"}})");
  const auto points = Tk2dOnCanvasComponent::MakeVertexes(*Mesh::Load("flag"));
  // Six vertices hold one whole square; the last two are left out.
  REQUIRE(points.size() == 4);
  CHECK(points[0].place == Vector2(50, -25));
  CHECK(points[0].color == Color::Hex(0xFF0000));
  // Point 2 is vertex 3, as the last two corners are swapped.
  CHECK(points[2].place == Vector2(100, 100));

  DrawList list;
  Instantiate(*Template::Load("Flag")).Find<Tk2dOnCanvasComponent>()->Draw(list, {});
  // The lowest corner is at -25 and the highest at 100, which makes a height of 125.
  CHECK(list.Drawn() == Rect(0, -25, 100, 125));
}
