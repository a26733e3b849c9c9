/*
 * Checks the scene helpers on small scenes with distances that can be worked out by hand. Cases
 * with objects build them in the World fixture, where Run lets the loading tasks proceed. Expected
 * values often sit just on either side of a limit, so that a changed comparison shows. The screen
 * size and the services are state outside the cases: the first is put back afterwards, the second
 * is set up before it is asked for.
 */
#include "platform/content/content.h"
#include "platform/device/services.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/event_system.h"
#include "scene/helpers/colors.h"
#include "scene/helpers/device_facts.h"
#include "scene/helpers/directions.h"
#include "scene/helpers/numbers.h"
#include "scene/helpers/objects.h"
#include "scene/helpers/random_points.h"
#include "scene/helpers/screen_places.h"

using namespace platform;
using namespace Vestra;

TEST_CASE("directions as angles and rotations") {
  CHECK(Near(AppUtils::GetAngle1802D({1, 1}, {1, 3}), 90));
  CHECK(Near(AppUtils::GetAngle90({}, {-1, 0, 0}), 0));
  // The plain angle is -135, and its mirror image to the right is -45.
  CHECK(Near(AppUtils::GetAngle90({}, {-1, 0, -1}), -45));
  CHECK(Near(AppUtils::LookAt2D({1, 0}) * Vector3::Up, Vector3::Right));
  CHECK(AppUtils::LookAt3DtoYAxis({}, 30) == Quaternion());
  CHECK(Near(AppUtils::LookAt3DtoYAxis({1, 0, 0}) * Vector3::Forward, Vector3::Right));
  // An offset of 90 cancels the 90 that the function takes off, so only the look rotation remains,
  // and looking along z turns nothing.
  CHECK(Near(AppUtils::LookAt3DtoZAxis({0, 0, 1}, 90) * Vector3::Forward, Vector3::Forward));

  CHECK(AppUtils::GetIntersectionPointsCirvles({}, 5, {8, 0, 0}, 5).size() == 2);
  CHECK(Near(AppUtils::GetIntersectionPointsCirvles({}, 5, {8, 0, 0}, 5)[0], {4, 0, 3}));
  // The distance 3 is just 1 + 2, so the circles touch in one point.
  CHECK(Near(AppUtils::GetIntersectionPointsCirvles({}, 1, {3, 0, 0}, 2).at(0), {1, 0, 0}));
  CHECK(AppUtils::GetIntersectionPointsCirvles({}, 1, {4, 0, 0}, 2).empty());
  CHECK(AppUtils::GetIntersectionPointsCirvles({}, 1, {0.5f, 0, 0}, 5).empty());
}

TEST_CASE_FIXTURE(World, "what stands around a place, and places away from it") {
  const auto make = [](const Vector3& place) -> SceneObject& {
    SceneObject& object = SceneObject::Make();
    object.SetLocalPosition(place);
    return object;
  };
  SceneObject& house = make({0, 0});
  // The collider sits on a child and the renderer on its parent, so the hits below are found only
  // by searching upwards.
  BoxCollider& wall = SceneObject::Make("Wall", &house).Add<BoxCollider>();
  house.Add<SpriteRenderer>();
  // The wall reaches to x = 0.5. A circle around x = 1 with radius 0.6 comes to 0.4 and touches
  // it; with 0.4 it ends at 0.6.
  CHECK(AppUtils::SphereOverlapedOther<SpriteRenderer>({1, 0}, 0.6f));
  CHECK_FALSE(AppUtils::SphereOverlapedOther<SpriteRenderer>({1, 0}, 0.4f));
  CHECK_FALSE(AppUtils::SphereOverlapedOther<Camera>({0, 0}, 1));
  CHECK(AppUtils::AheadOther2D<SpriteRenderer>({5, 0}, {-1, 0}, 5));
  // The line ends at x = 1, half a unit before the wall.
  CHECK_FALSE(AppUtils::AheadOther2D<SpriteRenderer>({5, 0}, {-1, 0}, 4));
  CHECK_FALSE(AppUtils::ComponentHitCheck<SpriteRenderer>({wall}, [](const auto&) { return false; }));
  CHECK(AppUtils::IsPointWithinCollider(wall, {0.5f, 0.5f}));

  BoxCollider& garden = make({10, 0}).Add<BoxCollider>();
  garden.SetSize({4, 2});
  // Points must be found in a box that is switched off as well; after the draws it is on.
  garden.SetEnabled(false);
  for (int i = 0; i < 50; ++i) {
    CHECK(garden.Contains(AppUtils::RandomPointInBox2D(garden)));
    // The small surplus leaves room for rounding at the rim.
    CHECK(AppUtils::RandomPositionInCircle(2).Length() <= 2.001f);
    CHECK(Near(Distance(AppUtils::RandomCircleOutline2D({1, 1}, 2), {1, 1}), 2));
    CHECK(std::abs(AppUtils::RandomPositionInBox(2).x) <= 2);
  }
  CHECK(garden.IsEnabled());
  CHECK(AppUtils::RandomPointInBox2DFromCenter({}) == Vector2());

  const std::vector<Ref<SceneObject>> all{house, make({3, 0}), make({-3, 0})};
  // Both others are 3 away, so the first in the list wins, and the house itself is passed over.
  // The range is exclusive: with 3 there is none.
  CHECK(AppUtils::FindNearestObject(all, house, 4) == all[1]);
  CHECK_FALSE(AppUtils::FindNearestObject(all, house, 3));
  CHECK(AppUtils::FindNearestObject<Collider>({wall}, *all[1], 4).Get() == &wall.Object());
  // The threshold is compared with the squared distance, 9, and has to be exceeded.
  CHECK(AppUtils::IsFarFrom(house, *all[1], 8));
  CHECK_FALSE(AppUtils::IsFarFrom(house, *all[1], 9));
}

TEST_CASE_FIXTURE(World, "places as shares of the screen") {
  const Vector2 before = Canvas::Screen();
  Canvas::SetScreen({540, 960});
  // Puts the shared screen size back however the case ends.
  const Finally back([before] { Canvas::SetScreen(before); });
  Canvas& canvas = SceneObject::Make().Add<Canvas>();
  CHECK(AppUtils::GetRelativeScreenX(0.5f) == 270);
  CHECK(AppUtils::GetRelativeYValue(96) == 0.1f);
  // Given a canvas, shares refer to its own units, here 1080 by 1920, and not to the 540 by 960 of
  // the screen.
  CHECK(AppUtils::GetRelativeScreenY(canvas, 0.5f) == 960);
  CHECK(AppUtils::GetRelativeXValue(canvas, 108) == 0.1f);

  RectTransform& rect = SceneObject::Make("Panel", &canvas.Object()).Add<RectTransform>();
  rect.FillParent();
  AppUtils::SetRectLeft(rect, 10);
  AppUtils::SetRectRight(rect, 20);
  AppUtils::SetRectTop(rect, 30);
  AppUtils::SetRectBottom(rect, 40);
  // Left and right take 10 + 20 from the width, top and bottom 30 + 40 from the height.
  CHECK(rect.Size() == Vector2(1080 - 30, 1920 - 70));
  CHECK_FALSE(AppUtils::IsPointerOverUIObject());
  rect.Object().Add<TouchBlock>();
  EventSystem::FollowInput();
  CHECK(EventSystem::IsOverUi({270, 480}));
}

TEST_CASE("colours as texts write them") {
  CHECK(AppUtils::GetColorFromHtmlString("#FF000080").r == 1);
  CHECK(AppUtils::GetColorFromHtmlString("no colour") == Color::White);
  // Half a channel is 127.5, rounded to 128, which is 80.
  CHECK(AppUtils::GetHtmlStringFromColor({1, 0, 0.5f}) == "FF0080");
  CHECK(AppUtils::GetTextMeshProColor(Color::Black) == "<color=#000000>");
}

TEST_CASE_FIXTURE(World, "objects are found and changed by whole trees, and made from templates") {
  SceneObject& root = SceneObject::Make("Root");
  SceneObject& area = SceneObject::Make("Area_1", &root);
  SceneObject& tree = SceneObject::Make("Area_1_Tree", &area);
  SceneObject::Make("Tree", &root);
  // A part of the name is enough, and the search goes down into the area before it reaches the
  // root's later child "Tree".
  CHECK(AppUtils::FindGameObjectNameIndex(root, "Tree").Get() == &tree);
  CHECK(AppUtils::FindGameObjectNameEquals(root, "Tree")->Parent() == &root);
  // The object that the search starts from is not a candidate.
  CHECK_FALSE(AppUtils::FindGameObjectNameEquals(root, "Root"));
  AppUtils::SetTagRecursively(root, "Map");
  CHECK(tree.Tag() == "Map");
  // Switched off first, to show that inactive objects get the order too.
  tree.SetActive(false);
  tree.Add<SpriteRenderer>();
  AppUtils::SetSpriteOrderinLayer(root, 7);
  CHECK(tree.Find<SpriteRenderer>()->SortingOrder() == 7);

  const GivenContent lamp("templates/Lamp.json", R"({"SpriteRenderer": {}})");
  // Captures nothing: the parent is a parameter, which the coroutine keeps while it waits for the
  // template.
  const auto light = [](Ref<SceneObject> parent) -> Task<> {
    (co_await AppUtils::GetResource<SpriteRenderer>("Lamp"))->Object().SetParent(parent.Get(), Keep::Local);
  };
  light(root).OwnedBy(Process());
  Run(0.1f);
  CHECK(root.FindChild("Lamp(Clone)"));
  AppUtils::GetResource("None").OwnedBy(Process());
  Run(0.1f);
  CHECK(TakeErrors().at(0) == "GetResource is null None");
}

TEST_CASE("sums, and facts of the device") {
  // First term 5, difference 3, four terms.
  CHECK(AppUtils::GetArithmeticalProgression(5, 3, 4) == 5 + 8 + 11 + 14);
  CHECK(AppUtils::SumList<int>({{1}, {}, {2, 3}}) == std::vector{1, 2, 3});
  // Tenfold and without the fraction: 12.5 becomes 12.
  CHECK(AppUtils::FloatToInt10({1.25f, -0.5f}) == std::vector{12, -5});
  const Ptr<Services> services = New<Services>();
  // Has to be in place before the first question for the version, because the answer is kept for
  // the rest of the run. The word after the number must not disturb the reading.
  services->device->system = "Android OS 14 / API-34 (build)";
  CHECK(AppUtils::AndroidSDKVersion() == 34);
}
