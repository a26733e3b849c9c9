#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/camera/map_positions.h"
#include "lobby/map/camera/pan_and_zoom_extension.h"
#include "lobby/map/changeables/changeable_authoring.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/flower_garden_objects.h"
#include "lobby/map/characters/ai_character_facade.h"
#include "lobby/map/characters/character_manager.h"
#include "lobby/map/interactions/reward_ads.h"
#include "platform/content/content.h"
#include "platform/motion/animator.h"
#include "platform/scenes/template.h"
#include "savedata/testing.h"
#include "scene/scene_game.h"

namespace Vestra {
namespace {

using namespace platform;

struct EmptyGarden : SaveWorld {
  EmptyGarden() {
    SceneGame::InstantiateSceneGame();
    root = &SceneGame::Instance()->Object();
  }
  SceneObject& Place(std::string json) {
    const GivenContent thing("templates/Thing.json", std::move(json));
    SceneObject& placed = Instantiate(*Template::Load("Thing"), root);
    Frame();
    return placed;
  }
  SceneObject* root = nullptr;
};

TEST_CASE_FIXTURE(EmptyGarden, "the garden can be dragged again when all who held it have let go") {
  CameraController& eye = *CameraController::Instance;
  eye.AllowPanAndZoom("A", false);
  eye.AllowPanAndZoom("B", false);
  eye.AllowPanAndZoom("A", true);
  CHECK_FALSE(eye.Extension()->AllowPan());
  eye.AllowPanAndZoom("B", true);
  CHECK(eye.Extension()->AllowPan());
  eye.UpdateScreenToMin();
  Run(0.6f);
  CHECK(CameraController::GetScreenSize() == 3.5f);
}

TEST_CASE_FIXTURE(EmptyGarden, "a look switches its objects, and a wrong one is told") {
  SceneObject& bench = Place(R"({
    "ChangeablePressInteractionObj": {"changeableChildDatas": [{"imageDatas": [
        {"goList": ["New"], "goListOff": ["Old"], "additionalDatas": [{"changeableType": "Flowers_0", "goList": ["More"]}]}]}]},
    "ChangeableAuthoring": {}, "/New": {}, "/Old": {}, "/More": {}})");
  auto& looks = *bench.Find<ChangeablePressInteractionObj>();
  const auto shown = [&] {
    std::string names;
    for (const auto& child : bench.Children()) names += child->IsActive() ? child->Name() : "";
    return names;
  };
  CHECK(shown() == "Old");
  looks.TryChange(0, true);
  CHECK(shown() == "NewMore");
  looks.TryChange(1, true);
  CHECK(TakeErrors() ==
        std::vector<std::string>{"ChangeablePressInteractionObj ChildImageDatas TryChange Failed 1 <= 1"});

  bench.Find<ChangeableAuthoring>()->Test_AddEmptyDataWithDisableObjects();
  looks.TryChange(1, true);
  CHECK(shown() == "");
  looks.Rollback(true);
  CHECK(shown() == "Old");
}

TEST_CASE_FIXTURE(EmptyGarden,
                  "a character walks his way point by point, and only when they are switched on") {
  const Ref<CharacterManager> people = root->FindBelow<CharacterManager>();
  const Ref<MapCharacterPos> place = Place(R"({"position": [1.4, 0.7],
    "MapCharacterPos": {"fromPositionList": ["Corner", "Start"]},
    "/Corner": {"position": [0, -0.7]}, "/Start": {"position": [-1.4, -0.7]}})")
                                         .Find<MapCharacterPos>();
  people->GetCharacterAsync("Orlisa").OwnedBy(people);
  CHECK_FALSE(people->GetMainChar());
  people->CharacterOnOff = true;
  people->GetCharacterAsync("Orlisa").OwnedBy(people);
  const Ref<AICharacterFacade> she = people->GetMainChar();
  REQUIRE(she);

  const auto arrivals = New<platform::internal::Shared<int>>(0);
  people
      ->StartCharMove(she, place, DialogueExpressionType::POSITIVE2,
                      {people, [arrivals] { ++arrivals->value; }})
      .OwnedBy(people);
  Run(1);
  CHECK(she->CheckMoving());
  CHECK(she->Object().Position().x == doctest::Approx(0.7).epsilon(0.05));
  Run(2.25f);
  CHECK(she->Object().Position() == place->GetPos());
  CHECK(arrivals->value == 1);
  CHECK(she->GetCharacterModel()->animator->State() == "Jumping");
}

TEST_CASE("the rules of the garden's things") {
  using Counts = std::vector<int>;
  CHECK(RewardAdsSchedule::Replacements(1, 0, 3) == Counts{1});
  CHECK(RewardAdsSchedule::Replacements(2, 1, 3) == Counts{1, 0});
  CHECK(RewardAdsSchedule::Replacements(1, 1, 3) == Counts{2, 1, 0});
  CHECK(ChangeableFlowerInventoryObj::SlotIndex(4, 2) == 20);
  CHECK(ChangeableFlowerInventoryObj::SlotIndex(2, 1) == 5);
  CHECK(DialogueInteractionObj::NextTalk(7) == 5);
}

}  // namespace
}  // namespace Vestra
