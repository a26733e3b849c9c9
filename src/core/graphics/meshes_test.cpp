/*
 * Checks grids, mesh images, material helpers and stored click outlines on real components. The
 * first test passes the mesh made by GenerateMesh on to CustomMeshImage, so its drawn sizes rest
 * on a grid of 2 by 1 cells. The others read back what a renderer, a camera or a collider holds
 * after the call.
 */
#include "core/graphics/meshes.h"

#include "core/geometry/click_paths.h"
#include "core/graphics/materials.h"
#include "platform/content/content.h"
#include "platform/draw/draw_list.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/world.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a grid is made and drawn in a rectangle") {
  GenerateMesh& grid = SceneObject::Make().Add<GenerateMesh>();
  grid.XSize = 2;
  grid.MakeMesh();
  // YSize stays 1, so there are 3 * 2 vertices, and two cells of six indices each.
  CHECK(grid.mesh->vertices.size() == 6);
  CHECK(grid.mesh->triangles.size() == 12);
  CHECK(std::vector(grid.mesh->triangles.begin(), grid.mesh->triangles.begin() + 3) == std::vector{0, 3, 1});
  CHECK(grid.Object().Find<MeshRenderer>()->Bounds() == Rect(0, 0, 2, 1));

  CustomMeshImage& image = SceneObject::Make().Add<CustomMeshImage>();
  const auto drawnIn = [&](const Rect& rect) {
    DrawList list;
    image.Draw(list, rect);
    return list.IsEmpty() ? Rect() : list.Drawn();
  };
  // No mesh is set yet, so nothing is drawn and the helper answers with an empty rectangle.
  CHECK(drawnIn({0, 0, 20, 10}) == Rect());
  image.SetMesh(grid.mesh);
  CHECK(drawnIn({0, 0, 20, 30}) == Rect(0, 0, 20, 30));
  // The height already fits, so the width is not stretched to 20 either.
  CHECK(drawnIn({0, 0, 20, 1}) == Rect(0, 0, 2, 1));
}

TEST_CASE_FIXTURE(World, "materials of their own, colours and what a camera shows") {
  SpriteRenderer& renderer = SceneObject::Make().Add<SpriteRenderer>();
  const Ptr<Material> shared = New<Material>("Custom/Ground");
  const Ptr<Texture> picture = New<Texture>(4, 4), second = New<Texture>(4, 4);
  shared->SetMainTexture(picture);
  CHECK(MaterialExt::TrySetTexture(*shared, "_SecondTexture", second));
  // This shader has no texture of that name, so the call refuses it.
  CHECK_FALSE(MaterialExt::TrySetTexture(*shared, "_LetterTex", second));
  shared->SetNumber("_Alpha", 0.5f);
  renderer.SetSharedMaterial(shared);
  Ostrel::Utils::UpdateShader(renderer, {"_SecondTexture"});
  CHECK(renderer.SharedMaterial() != shared);
  CHECK(renderer.SharedMaterial()->MainTexture() == picture);
  CHECK(renderer.SharedMaterial()->GetTexture("_SecondTexture") == second);
  // Only the textures were carried over; the 0.5 set on the shared material was not.
  CHECK(renderer.SharedMaterial()->GetNumber("_Alpha") == 0);

  CHECK(Extensions::HexToColor("FF6464") == Color::Hex(0xFF6464));
  CHECK(Extensions::HexToColor("FF#6464") == Color::Clear);

  Camera& camera = SceneObject::Make().Add<Camera>();
  camera.SetSize(10);
  // The size of a camera is half the height it shows, hence 20 for 10.
  CHECK(Ostrel::Utils::MakeFullScreenMesh(camera)->Bounds().height == doctest::Approx(20));
}

TEST_CASE_FIXTURE(World, "stored outlines become those of a collider") {
  const GivenContent file("settings/mill_path.json",
                          R"({"mas": [[[0, 0], [1, 0], [1, 1]], [[5, 5], [6, 5], [6, 6]]]})");
  PolygonCollider& collider = SceneObject::Make().Add<PolygonCollider>();
  const Ptr<Ostrel::PCArray> stored = Ostrel::PCArray::Load("mill_path");
  REQUIRE(stored);
  stored->SetPaths(collider);
  CHECK(collider.PathCount() == 2);
  // A single outline now stands in the array; the count below falls from 2 to 1, so new paths
  // replace the old ones.
  stored->array = {{0, 0}, {3, 0}, {3, 3}};
  New<Ostrel::PCArrayInternal>(*stored)->SetPaths(collider);
  CHECK(collider.PathCount() == 1);
  // The point lies below the slanted side from {0, 0} to {3, 3}, so inside the triangle.
  CHECK(collider.Contains({2, 1}));
}
