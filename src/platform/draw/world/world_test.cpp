/*
 * Tests what a camera shows by drawing into a small texture and reading single pixels back. Stage
 * makes the camera, Put adds coloured squares, and See draws the world anew and returns the colour
 * at a place. The tests change one thing after another on the same stage, so each check builds on
 * the steps before it.
 */
#include "platform/draw/world/camera.h"

#include <cmath>

#include "platform/data/json.h"
#include "platform/draw/world/particles.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/world.h"
#include "platform/scenes/scene.h"

using namespace platform;

namespace {

// The camera sees 5 units to each side of the middle on 100 pixels, so a unit takes 10 pixels: x =
// 1 lies at pixel 60.
struct Stage : World {
  Stage() {
    SceneObject& object = SceneObject::Make("Camera");
    object.SetPosition({0, 0, -10});
    camera = object.Add<Camera>();
    camera->SetSize(5);
    camera->SetTarget(New<Texture>(100, 100));
  }
  ~Stage() {
    // Has to come before DestroyAll, while the camera still exists.
    camera->SetTarget(nullptr);
    Scenes::DestroyAll();
  }

  SpriteRenderer& Put(const Color& color, Vector3 at, float size = 2) {
    SceneObject& object = SceneObject::Make("Sprite");
    object.SetPosition(at);
    SpriteRenderer& renderer = object.Add<SpriteRenderer>();
    // The last argument is pixels per unit: 64 / 2 = 32 makes the 64 pixels 2 units wide.
    renderer.SetSprite(New<Sprite>(New<Texture>(Bitmap(64, 64, Pixel::Of(color))), 64 / size));
    return renderer;
  }

  // The colour at a place of the world, without the faults of rounding.
  Color See(Vector2 at) {
    // Draws at each call, so a change made just before is seen. Places must lie inside the view: x
    // = 5 would be pixel 100, one past the last.
    camera->RenderNow();
    const Vector3 pixel = camera->WorldToScreen(at);
    const Color seen = camera->Target()->Pixels().ColorAt(int(pixel.x), int(pixel.y));
    // Rounds to sixteenths: .98 * 16 = 15.68 becomes 16, and so 1.
    const auto rounded = [](float part) { return std::round(part * 16) / 16; };
    return {rounded(seen.r), rounded(seen.g), rounded(seen.b), rounded(seen.a)};
  }

  Ref<Camera> camera;
};

constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1};

}  // namespace

TEST_CASE_FIXTURE(Stage, "layer, order, depth and place in the tree decide who is in front") {
  SpriteRenderer& red = Put(kRed, {0, 0, 0});
  SpriteRenderer& green = Put(kGreen, {0, 0, 0});
  // With all else equal, the sprite made later is in front.
  CHECK(See({0, 0}) == kGreen);
  // The camera stands at z = -10, so z = 1 is farther away than 0.
  green.Object().SetPosition({0, 0, 1});
  CHECK(See({0, 0}) == kRed);
  // The order outweighs the depth, and below the layer outweighs even this large order.
  green.SetSortingOrder(100000);
  CHECK(See({0, 0}) == kGreen);
  red.SetSortingLayer("Road");
  CHECK(See({0, 0}) == kRed);
  red.Object().SetActive(false);
  CHECK(See({0, 0}) == kGreen);
  // Bounds are still given for an object that is switched off.
  CHECK(red.Bounds() == Rect{-1, -1, 2, 2});
}

TEST_CASE_FIXTURE(Stage, "places turn into pixels and back") {
  CHECK(camera->WorldToScreen({5, 5, 0}).XY() == Vector2(100, 100));
  CHECK(Near(camera->ScreenToWorld({0, 50, 0}).x, -5));
  CHECK(camera->ViewToWorld({.5f, .5f, 0}).XY() == Vector2(0, 0));
  camera->SetSize(10);
  // Now 20 units share the 100 pixels, 5 for each: 50 + 5 * 5 = 75.
  CHECK(camera->WorldToScreen({5, 5, 0}).XY() == Vector2(75, 75));
  // The view ends at x = 10; a rectangle from 9 to 14 reaches into it, one from 11 to 16 does not.
  CHECK(camera->Sees({9, 0, 5, 1}));
  CHECK(!camera->Sees({11, 0, 5, 1}));
}

TEST_CASE_FIXTURE(Stage, "a camera with roots draws nothing else") {
  Put(kRed, {0, 0, 0});
  SpriteRenderer& green = Put(kGreen, {3, 0, 0});
  camera->SetRoots({green.Object()});
  CHECK(See({0, 0}).a == 0);
  CHECK(See({3, 0}) == kGreen);
}

TEST_CASE_FIXTURE(Stage, "a mask shows or hides only the sprite above it") {
  SpriteRenderer& red = Put(kRed, {0, 0, 0}, 4);
  SceneObject& hole = SceneObject::Make("Mask", &red.Object());
  // The mask is 1 by 1 around its middle, so it covers -.5 to .5 of a sprite that reaches from -2
  // to 2.
  hole.Add<SpriteMask>();
  red.SetMasked(MaskInteraction::VisibleInsideMask);
  CHECK(See({0, 0}) == kRed);
  CHECK(See({1, 0}).a == 0);
  red.SetMasked(MaskInteraction::VisibleOutsideMask);
  CHECK(See({0, 0}).a == 0);
  CHECK(See({1, 0}) == kRed);
  // Below the hole, in another strip than the place to its right.
  CHECK(See({0, -1}) == kRed);
}

TEST_CASE_FIXTURE(Stage, "a shared material changes all, an own one only its renderer") {
  const Ptr<Material> material = New<Material>("Custom/ETC1AlphaShaderMirror");
  SpriteRenderer &left = Put(Color::White, {-2, 0, 0}), &right = Put(Color::White, {2, 0, 0});
  left.SetSharedMaterial(material), right.SetSharedMaterial(material);
  material->SetColor("_Color", kGreen);
  CHECK(See({-2, 0}) == kGreen);
  CHECK(See({2, 0}) == kGreen);
  right.OwnMaterial().SetColor("_Color", kBlue);
  // A second call makes no further copy, and the own material now stands as the shared one.
  CHECK(&right.OwnMaterial() == right.SharedMaterial().Get());
  CHECK(See({-2, 0}) == kGreen);
  CHECK(See({2, 0}) == kBlue);
  material->SetNumber("_NoSuchThing", 1);
  CHECK(!material->Has("_NoSuchThing"));
  // Only the left sprite still uses this material. It starts at x = -3, so red at -3.1 can come
  // only from the outline.
  material->SetShader(material->ShaderName() + "Outline");
  material->SetColor("_OutlineColor", kRed);
  CHECK(See({-3.1f, 0}) == kRed);
}

TEST_CASE_FIXTURE(Stage, "meshes: unused corners and empty triangles don't count") {
  const Ptr<Mesh> mesh = New<Mesh>();
  mesh->vertices = {{1, 1}, {1, 3}, {3, 3}, {0, 0}, {0, 0}};
  mesh->texturePlaces = {{0, 0}, {0, 2}, {2, 2}};
  // Only the first triangle has an area. The two corners at zero belong to none with an area, so
  // the bounds start at 1.
  mesh->triangles = {0, 1, 2, 3, 3, 3, 0, 0, 0};
  mesh->RecalculateBounds();
  CHECK(mesh->Bounds() == Rect{1, 1, 2, 2});
  SceneObject& object = SceneObject::Make("Mesh");
  object.Add<MeshFilter>().SetSharedMesh(mesh);
  MeshRenderer& renderer = object.Add<MeshRenderer>();
  const Ptr<Material> material = New<Material>("Unlit/Transparent");
  Bitmap halves(2, 2, Pixel::Of(kRed));
  halves.At(1, 0) = halves.At(1, 1) = Pixel::Of(kBlue);
  material->SetMainTexture(New<Texture>(halves));
  renderer.SetSharedMaterial(material);
  // The texture places run from 0 to 2 over 2 units, one picture for each unit. 1.25 falls into
  // its left half, 1.75 into the right, and 2.25 into the left half of the next.
  CHECK(See({1.25f, 2.5f}) == kRed);
  CHECK(See({1.75f, 2.5f}) == kBlue);
  CHECK(See({2.25f, 2.9f}) == kRed);  // the picture begins anew

  // A second texture of ground lies over the first where it is not clear.
  material->SetShader("Custom/Ground");
  // Only the left column is filled; 1.25 falls there.
  Bitmap patch(2, 2);
  patch.At(0, 0) = patch.At(0, 1) = Pixel::Of(kGreen);
  material->SetTexture("_SecondTexture", New<Texture>(patch));
  CHECK(See({1.25f, 2.5f}) == kGreen);
}

TEST_CASE_FIXTURE(Stage, "an effect ends, and its object is switched off when it says so") {
  SceneObject& object = SceneObject::Make("Stars");
  Particles& stars = object.Add<Particles>();
  SceneObject& below = SceneObject::Make("More", &object);
  below.Add<Particles>();
  // The field is set by its described name.
  FromJson(R"({"stopAction": "Disable"})", stars);
  Run(.3f);
  CHECK(stars.IsPlaying());
  CHECK(stars.All().size() > 3);
  CHECK(See(stars.All()[0].position).r > .1f);
  Run(.5f);
  // After .8 seconds the effect has stopped playing, but particles are still alive; the stop
  // action waits until they are gone.
  CHECK(!stars.IsPlaying());
  CHECK(stars.IsAlive());
  CHECK(stars.PlayTime() == stars.Duration());
  Run(1);
  CHECK(!stars.IsAlive());
  CHECK(!object.IsActive());
  // Switching the object on starts the effect again.
  object.SetActive(true);
  CHECK(stars.IsPlaying());
}
