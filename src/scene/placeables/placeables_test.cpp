/*
 * Plays the coming and going of things in a small garden, and the switching of whole placeable
 * objects. A test builds its thing from a few lines of content, starts a change, moves time on
 * with Run and then reads position, scale, alpha, drawing order and the count of callbacks. The
 * times and heights expected are worked out from the defaults in AppearSettings and from a thing
 * that rests at height 2 with scale 2, so a changed default has to be followed here.
 */
#include "platform/content/content.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/world.h"
#include "platform/scenes/template.h"
#include "scene/placeables/map_obj_effect_facade.h"
#include "scene/placeables/placeable_obj_facade.h"
#include "scene/scene_game.h"

using namespace platform;
using namespace Vestra;

namespace {

// A garden below the scene's root, with one thing that rests at (1, 2).
struct Garden : World {
  // The scene has to exist first: its object becomes the root below which things are made, and its
  // pools lend out effects and masks.
  Garden() {
    SceneGame::InstantiateSceneGame();
    root = &SceneGame::Instance()->Object();
  }

  // Puts the content between the braces of placeableChildContainer, below a component of the given
  // kind; doubled braces come out of Format as single ones. With empty content all fields keep
  // their defaults. The thing belongs to the world, so a loop over cases destroys it itself.
  AppearingObject& Plant(std::string_view content, std::string_view kind = "MapObjEffectFacade") {
    Frame();  // the template of the last one has gone
    const GivenContent thing("templates/Thing.json",
                             Format(R"({{"position": [1, 2], "scale": 2, "SpriteRenderer": {{"size": [1, 2]}},
                                       "{}": {{"placeableChildContainer": {{{}}}}}}})",
                                    kind, content));
    return *Instantiate(*Template::Load("Thing"), root).Find<AppearingObject>();
  }
  static float Height(const AppearingObject& thing) { return thing.Object().LocalPosition().y; }
  static float Alpha(const AppearingObject& thing) { return thing.GetSpriteRenderer()->GetColor().a; }

  // The callback belongs to whatever root is at the time of the call, which matters to a test that
  // replaces root.
  Callback<> Tell() {
    return {root, [this] { ++done; }};
  }

  SceneObject* root = nullptr;
  int done = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Garden, "things come as their kind says, and end where they rest") {
  struct Case {
    std::string_view content;
    float startHeight, seconds;  // it is done after so long
    int done;
  };
  // The thing rests at height 2 and appearOrderY is 1.5, so it starts at 3.5 when it drops and at
  // 0.5 when it comes from below. A tree needs the full appearMoveTime of 0.5 s, a wipe the 0.7 s
  // of appearCutOffTime. The last two kinds expect no callback at all.
  for (const auto& [content, startHeight, seconds, finished] : std::vector<Case>{
           {R"("placeableAppearType": "UpToDown", "placeableItemType": "Tree")", 3.5f, 0.5f, 1},
           {R"("placeableAppearType": "UpToDown", "placeableItemType": "Rock")", 3.5f, 0.334f, 1},
           {R"("placeableAppearType": "DownToUp")", 0.5f, 0.5f, 1},
           {R"("placeableAppearType": "Scale")", 2, 0.45f, 1},
           {R"("placeableAppearType": "ScaleUp", "placeableItemType": "Stone")", 2, 0.5f, 1},
           {R"("placeableAppearType": "ScaleUp", "placeableItemType": "Flower")", 2, 0.45f, 1},
           {R"("placeableAppearType": "ScaleYoyo")", 2, 0.375f, 1},
           {R"("placeableAppearType": "CutOffFromLeft")", 2, 0.7f, 1},
           {R"("placeableAppearType": "Fade")", 2, 0, 1},
           {R"("placeableAppearType": "Immediate")", 2, 0, 0},
           {R"("placeableAppearType": "Animation")", 2, 0, 0}}) {
    CAPTURE(content);
    AppearingObject& thing = Plant(content);
    // Hidden first, so that the check after StartAppear shows that coming switches the object on.
    thing.SetAppear(false);
    CHECK_FALSE(thing.Object().IsActive());
    done = 0;
    thing.StartAppear(true, Tell());
    CHECK(thing.Object().IsActive());
    CHECK(Height(thing) == startHeight);
    Run(seconds - 0.05f);
    // Shortly before its time a kind that takes time must not have called back. Those with 0
    // seconds must have reached their final count already.
    CHECK(done == (seconds > 0 ? 0 : finished));
    Run(0.15f);
    CHECK(done == finished);
    // One more second lets movement that outlasts the callback end before the resting state is
    // compared.
    Run(1);
    CHECK(thing.Object().LocalPosition() == Vector3(1, 2));
    CHECK(thing.Object().LocalScale() == Vector3::One * 2);
    CHECK(Alpha(thing) == 1);
    // A wipe must not leave the sprite masked once it is over.
    CHECK(thing.GetSpriteRenderer()->Masked() == MaskInteraction::None);
    thing.Object().Destroy();
  }
}

TEST_CASE_FIXTURE(Garden, "only the parts of placeable objects can keep another order") {
  for (const auto& [kind, order] :
       {std::pair("MapObjEffectFacade", 0), std::pair("PlaceableChildFacade", 9)}) {
    AppearingObject& thing = Plant(R"("placeableAppearType": "Fade", "orderCustom": true)", kind);
    // The order changes from 0 to 9 after waking. Both kinds have orderCustom set, yet the first
    // goes back to 0 and only the placeable child stays at 9.
    thing.GetSpriteRenderer()->SetSortingOrder(9);
    thing.StartAppear(true);
    CHECK(thing.GetSpriteRenderer()->SortingOrder() == order);
  }
}

TEST_CASE_FIXTURE(Garden, "plants are squashed as they land, trees are not") {
  AppearingObject& grass = Plant(R"("placeableItemType": "Grass")");
  AppearingObject& tree = Plant(R"("placeableItemType": "Tree")");
  grass.StartAppear(true);
  tree.StartAppear(true);
  Run(0.4f);
  // After 0.4 s the grass is at 0.8 of its resting scale, 0.8 * 2 = 1.6, while the tree still has
  // its full 2.
  CHECK(grass.Object().LocalScale().y == doctest::Approx(1.6f).epsilon(0.01));
  CHECK(tree.Object().LocalScale().y == 2);
}

TEST_CASE_FIXTURE(Garden, "things go as their kind says") {
  struct Case {
    std::string_view content;
    float endHeight, seconds;
    int done;
  };
  // Going down ends at 2 - 1.5 = 0.5, going up at 2 + 1.5 = 3.5. Shrinking and then growing takes
  // 0.4 + 0.6 = 1 s. Fade and Immediate end hidden without a callback.
  for (const auto& [content, endHeight, seconds, finished] : std::vector<Case>{
           {R"("placeableDisappearType": "UpToDown")", 0.5f, 1, 1},
           {R"("placeableDisappearType": "Scale")", 2, 1, 1},
           {R"("placeableDisappearType": "DownToUp", "placeableItemType": "Rock")", 3.5f, 0.6f, 1},
           {R"("placeableDisappearType": "CutOffFromUp")", 2, 0.7f, 1},
           {R"("placeableDisappearType": "Fade")", 2, 0.5f, 0},
           {R"("placeableDisappearType": "Immediate")", 2, 0, 0}}) {
    CAPTURE(content);
    AppearingObject& thing = Plant(content);
    done = 0;
    thing.StartAppear(false, Tell());
    CHECK_FALSE(thing.CheckOnOff());
    // A thing with an animation stays active until that has ended; Immediate hides it within the
    // call.
    CHECK(thing.Object().IsActive() == (seconds > 0));
    Run(std::max(seconds - 0.05f, 0.0f));
    CHECK(done == 0);
    Run(0.15f);
    CHECK(done == finished);
    CHECK_FALSE(thing.Object().IsActive());
    // Going leaves the thing where its movement ended; it is not put back to its resting height.
    CHECK(Height(thing) == doctest::Approx(endHeight));
    thing.Object().Destroy();
  }
}

TEST_CASE_FIXTURE(Garden,
                  "effects come after their delay, before or behind the thing, and go back to the pool") {
  // Pools look for "FX/Puff" below SceneGame/GamePools. The content has to live as long as the
  // test, since the template is loaded only when the first puff is due.
  const GivenContent puff("templates/SceneGame/GamePools/FX/Puff.json",
                          R"({"DespawnEffect": {}, "Particles": {"duration": 0.1, "lifetime": 0.1}})");
  const auto& pool = *SceneGame::Instance()->gamePools;
  AppearingObject& thing = Plant(R"("placeableAppearType": "Immediate",
      "appearEffectList": [{"effectKey": "Puff", "isFollowing": true, "localPos": [0, 1]},
                           {"effectKey": "Puff", "isFront": false}, {"effectKey": "FX_in_water_001"}, {}])");
  thing.SetSortingOrder(5);
  thing.StartAppear(true);
  // The default delay is 0.47 s: nothing is there after 0.4 s, and both puffs are after 0.5 s.
  Run(0.4f);
  CHECK_FALSE(pool.IsSpawned("FX/Puff"));
  Run(0.1f);
  const auto puffs = pool.GetSpawnedItems("FX/Puff");
  REQUIRE(puffs.size() == 2);
  CHECK(puffs[0]->Parent() == &thing.Object());
  // The offset (0, 1) is added to (1, 2) in units of the map. Were it stretched by the thing's
  // scale of 2, the puff would be at height 4.
  CHECK(puffs[0]->Position() == Vector3(1, 3));
  // The thing is drawn at 5, so a puff in front gets 6 and one behind it gets 4.
  CHECK(puffs[0]->Find<Renderer>()->SortingOrder() == 6);
  CHECK(puffs[1]->Parent() == root);
  CHECK(puffs[1]->Find<Renderer>()->SortingOrder() == 4);
  Run(0.5f);
  CHECK_FALSE(pool.IsSpawned("FX/Puff"));

  // What is hidden meanwhile has none.
  thing.StartAppear(true);
  // Hiding the thing before the 0.47 s are over has to stop the effects that still wait.
  thing.SetAppear(false);
  Run(0.6f);
  CHECK_FALSE(pool.IsSpawned("FX/Puff"));
}

TEST_CASE_FIXTURE(Garden, "what has faded away is seen when it is back at once") {
  AppearingObject& thing = Plant(R"("placeableAppearType": "Immediate", "placeableDisappearType": "Scale")");
  thing.StartAppear(false);
  // Longer than the 1 s that the going takes, so the fade has reached 0.
  Run(1.1f);
  CHECK(Alpha(thing) == 0);
  thing.StartAppear(true);
  CHECK(Alpha(thing) == 1);
}

TEST_CASE_FIXTURE(Garden, "what comes or goes in a hidden garden has done so when that is shown again") {
  SceneObject& around = SceneObject::Make("Area", root);
  AppearingObject& thing = Plant(R"("placeableAppearType": "UpToDown", "placeableDisappearType": "Scale")");
  // Keeps its place in the world, so the resting height stays 2 below the new parent.
  thing.Object().SetParent(&around, Keep::World);
  thing.StartAppear(false);
  Run(1.1f);
  for (const bool comes : {true, false, true}) {
    around.SetActive(false);
    // No time runs between these steps, so the end state and all three callbacks must come without
    // any animation.
    thing.StartAppear(comes, Tell());
    around.SetActive(true);
    CHECK(thing.Object().IsActive() == comes);
  }
  CHECK((Alpha(thing) == 1 && Height(thing) == 2 && done == 3));

  thing.StartAppear(false);  // and is called back on its way
  Run(.1f);
  around.SetActive(false);
  thing.StartAppear(true);
  around.SetActive(true);
  // The going would have ended after 1 s. After 1.1 s the thing is still there, so nothing left of
  // the going may hide it or fade it.
  Run(1.1f);
  CHECK((thing.Object().IsActive() && Alpha(thing) == 1 && Height(thing) == 2));
}

TEST_CASE_FIXTURE(Garden, "a sprite is wiped from an edge, or from a corner") {
  using enum SpriteGradation::GradationType;
  struct Case {
    int type;
    Vector3 first, last;
  };
  // The sprite measures 1 by 2. Across the sweep the mask stays at 1.7 times that size; along it,
  // it grows from 0 to twice as much. Upwards, x stays 1.7 and y goes from 0 to 2 * 3.4 = 6.8. A
  // corner adds two directions, and both sides grow from 0.
  for (const auto& [type, first, last] :
       {Case{int(Up), {1.7f, 0, 1}, {1.7f, 6.8f, 1}}, Case{int(Right), {0, 3.4f, 1}, {3.4f, 3.4f, 1}},
        Case{int(Down) + int(Left), {0, 0, 1}, {3.4f, 6.8f, 1}}}) {
    CAPTURE(type);
    AppearingObject& thing = Plant("");
    const auto mask =
        SceneGame::Instance()->gamePools->Spawn<SpriteGradation>("SpriteGradation", true, &thing.Object());
    mask->StartGradation_Show(thing.GetSpriteRenderer(), SpriteGradation::GradationType(type), 1, Tell())
        .OwnedBy(mask);
    CHECK(Distance(mask->Object().LocalScale(), first) < 0.01f);
    Run(0.99f);
    // The tolerance is wider here because the last hundredth of a second is still to come.
    CHECK(Distance(mask->Object().LocalScale(), last) < 0.2f);
    Run(0.1f);
  }
  // The count is not reset between cases, so it is one callback for each of the three.
  CHECK(done == 3);
}

TEST_CASE_FIXTURE(Garden, "when the lobby ends, what was coming is not completed") {
  // Stands outside the scene's object, and so do the thing and the owner of its callback.
  root = &SceneObject::Make("Elsewhere");
  AppearingObject& thing = Plant(R"("placeableAppearType": "Scale")");
  thing.StartAppear(true, Tell());
  Frame();
  SceneGame::Cleanup();
  // Scale would call back after 0.45 s, so a full second shows that it no longer does.
  Run(1);
  CHECK(done == 0);
}

TEST_CASE_FIXTURE(Garden, "a placeable object switches all its parts") {
  const GivenContent fence("templates/Fence.json", R"({
    "SpriteRenderer": {},
    "PlaceableObjFacade": {"index": 3, "placeableChildList": ["", "Post"]},
    "PlaceableChildFacade": {},
    "/Post": {"SpriteRenderer": {}, "PlaceableChildFacade": {}}})");
  SceneObject& object = Instantiate(*Template::Load("Fence"), root);
  const Ref<SceneObject> post = object.FindChild("Post");
  auto& whole = *object.Find<PlaceableObjFacade>();
  CHECK(whole.GetChildList()[1]->CheckOnOff());

  // The part that is the object itself only hides its sprites.
  whole.SetPlaceable("Garden", false);
  CHECK(object.IsActive());
  CHECK_FALSE(object.Find<SpriteRenderer>()->IsEnabled());
  CHECK_FALSE(post->IsActive());
  CHECK_FALSE(whole.CheckOnOff());
  // The pause is 0, so the second part has begun by the time the call returns, without a frame
  // between.
  whole.StartPlaceableAsync(true).OwnedBy(whole);
  CHECK(post->IsActive());
  // The post rests at height 0 and starts 1.5 above it.
  CHECK(post->LocalPosition().y == 1.5f);  // about to drop
  CHECK(whole.CheckOnOff());

  PlaceableChildFacade& part = *post->Find<PlaceableChildFacade>();
  post->SetName("Post_After");
  post->SetLocalPosition({3, 4});
  post->Find<SpriteRenderer>()->SetSortingOrder(21);
  // Takes "_After" off the name and the present 21 as the first drawing order, which it reports
  // for being above 20.
  part.Init_Template(whole);
  CHECK(post->Name() == "Post");
  CHECK(part.GetInitOrder() == 21);
  CHECK(TakeErrors() == std::vector<std::string>{"Post 层级 > 20 , 请确认是否正确"});
  part.Test_SetObjFacade("Gate");
  CHECK(object.Children().front()->Find<PlaceableObjFacade>());

  post->Destroy();
  Frame();
  // The destroyed post keeps its slot in the list as an empty reference. Switching reports that
  // slot once, with the area's name and the index 3, and carries on.
  whole.SetPlaceable("Garden", true);
  CHECK(TakeErrors() == std::vector<std::string>{"Garden区域 / 3烧录对象中有一个空项目"});
}

TEST_CASE_FIXTURE(World, "names of placeable objects lose their number and their state") {
  const auto& name = PlaceableObjFacade::RemoveNameAdditional;
  CHECK(name("12_Fence_After", false) == "Fence");
  CHECK(name("12_Old_Fence", false) == "Old_Fence");
  // Taking off "12_" leaves "After", which has no underscore before it and so is no suffix.
  CHECK(name("12_After", false) == "After");
  CHECK(name("12", false) == "");
  CHECK(name("Fence_Before", true) == "Fence");
  CHECK(name("12_Fence", true) == "12_Fence");
  CHECK(TakeErrors().empty());
  // Without a number the error is logged, but the suffix is still taken off.
  CHECK(name("Fence_After", false) == "Fence");
  CHECK(TakeErrors().size() == 1);
}
