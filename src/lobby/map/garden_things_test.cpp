/*
 * Plays through the garden's things in a running scene: the tests place objects from JSON or use
 * those of the scene, let game time pass with Run, and compare what is shown or saved afterwards.
 * EmptyGarden builds the scene on top of SaveWorld, and CloudedGarden adds an area that has to be
 * fetched from a server in the test. Where a test needs the player's save, InitUserData and Init
 * come before the objects that read it. The seconds given to Run belong to the checks, so a longer
 * fade or walk in the game can make a test fail.
 */
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/camera/map_positions.h"
#include "lobby/map/camera/pan_and_zoom_extension.h"
#include "lobby/map/changeables/changeable_authoring.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/flower_garden_objects.h"
#include "lobby/map/characters/ai_character_facade.h"
#include "lobby/map/characters/character_manager.h"
#include "lobby/map/conditions/active_by_objects.h"
#include "lobby/map/conditions/animate_by_objects.h"
#include "lobby/map/interactions/map_download_obj.h"
#include "lobby/map/interactions/reward_ads.h"
#include "lobby/map/map_controller.h"
#include "lobby/map/marks/marks.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "platform/content/content.h"
#include "platform/content/delivery.h"
#include "platform/draw/world/renderer.h"
#include "platform/files/zip.h"
#include "platform/motion/animator.h"
#include "platform/net/http_service.h"
#include "platform/net/testing.h"
#include "platform/scenes/template.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/testing.h"
#include "scene/game_time.h"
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
    // One frame passes before the object is handed back, so the tests see it after its first
    // update.
    Frame();
    return placed;
  }
  SceneObject* root = nullptr;
};

TEST_CASE_FIXTURE(EmptyGarden, "the garden can be dragged again when all who held it have let go") {
  CameraController& eye = *CameraController::Instance;
  eye.AllowPanAndZoom("A", false);
  eye.AllowPanAndZoom("B", false);
  // A lets go while B still holds, so dragging has to stay off. A plain switch in place of a
  // record of the holders would fail here.
  eye.AllowPanAndZoom("A", true);
  CHECK_FALSE(eye.Extension()->AllowPan());
  eye.AllowPanAndZoom("B", true);
  CHECK(eye.Extension()->AllowPan());
  eye.UpdateScreenToMin();
  // The size is compared exactly afterwards, so the time has to cover the whole zoom.
  Run(0.6f);
  CHECK(CameraController::GetScreenSize() == 3.5f);
}

TEST_CASE_FIXTURE(EmptyGarden, "a look switches its objects, and a wrong one is told") {
  SceneObject& bench = Place(R"({
    "ChangeablePressInteractionObj": {"changeableChildDatas": [{"imageDatas": [
        {"goList": ["New"], "goListOff": ["Old"], "additionalDatas": [{"changeableType": "Flowers_0", "goList": ["More"]}]}]}]},
    "ChangeableAuthoring": {}, "/New": {}, "/Old": {}, "/More": {}})");
  auto& looks = *bench.Find<ChangeablePressInteractionObj>();
  // Joins the names of the active children in the order of the JSON, so one string tells both what
  // is on and what is off.
  const auto shown = [&] {
    std::string names;
    for (const auto& child : bench.Children()) names += child->IsActive() ? child->Name() : "";
    return names;
  };
  CHECK(shown() == "Old");
  looks.TryChange(0, true);
  CHECK(shown() == "NewMore");
  // There is one look, with index 0. Index 1 is the first one past the end, and the message names
  // the count and then the index: 1 <= 1.
  looks.TryChange(1, true);
  CHECK(TakeErrors() ==
        std::vector<std::string>{"ChangeablePressInteractionObj ChildImageDatas TryChange Failed 1 <= 1"});

  // Adds a second look, which makes the index that failed above valid. It switches everything off,
  // hence the empty string.
  bench.Find<ChangeableAuthoring>()->Test_AddEmptyDataWithDisableObjects();
  looks.TryChange(1, true);
  CHECK(shown() == "");
  // Goes back to the state before the first look and not just one step, which would give NewMore.
  looks.Rollback(true);
  CHECK(shown() == "Old");
}

TEST_CASE_FIXTURE(EmptyGarden, "what has faded away can be seen again when it is back") {
  const auto save = UserProfileSaveController::InitUserData();
  save->Init();
  const SceneObject& owl = Place(R"({
    "SpriteRenderer": {"size": [1, 1]},
    "ActiveByMapAdditionalObj": {"onOff": false, "initOnOff": true, "isFaded": true, "bothSide": true,
                                 "mapAdditionalDatas": [{"key": "IsDay", "value": 1}]}})");
  // onOff is false, so the object goes away when the condition holds. It stays active while it
  // fades, which is why the check waits 1.2 seconds.
  ActiveByMapAdditionalData::Saved().SetValue("IsDay", 1);
  Run(1.2f);
  CHECK_FALSE(owl.IsActive());
  ActiveByMapAdditionalData::Saved().SetValue("IsDay", 0);
  Run(0.1f);
  CHECK(owl.IsActive());
  // Being active is not enough: if the fade had left its alpha at 0, the owl would be on but could
  // not be seen.
  CHECK(owl.Find<SpriteRenderer>()->GetColor().a == 1);
}

// The gate is still at the server.
struct GateAtServer {
  // Old is on in the template and New has no such setting. The test expects the reverse, so the
  // result cannot come from the template alone.
  const std::string area = Zip({{"templates/Far/Gate.json", R"({
    "MapAreaFacade": {"mapAreaContainer": {"name": "FrontGate", "localPos": [1, 2, 3]}, "placeableObjList": ["Old", "New"]},
    "/Old": {"PlaceableObjFacade": {"currentOnOff": true}, "/Part": {"PlaceableChildFacade": {}}},
    "/New": {"PlaceableObjFacade": {}, "/Part": {"PlaceableChildFacade": {}}}})"}});
  // Hash and size are worked out from the archive itself, so the entry still fits when the JSON
  // above is changed. The members depend on each other in this order: area, catalogue, shipped.
  const std::string catalogue = Format(
      R"({{"bundles": [{{"name": "gate", "hash": "{}", "size": {}}}], "assets": [)"
      R"({{"key": "SceneGame", "labels": ["All"], "path": "templates/SceneGame/SceneGame.json"}},)"
      R"({{"key": "FrontGate", "labels": ["AtlasLobby_FrontGate_sd"], "path": "templates/Far/Gate.json", "bundle": "gate"}}]}})",
      ContentHash(area), area.size());
  const GivenContent shipped{"catalogue.json", catalogue};
  const GivenContent garden{"templates/SceneGame/Garden/Garden.json", R"({
    "Vestra::MapController": {"mapParent": ".", "mapDownloadObjs": ["Cloud"]},
    "/Cloud": {"MapDownloadObj": {"MapKey": "FrontGate", "_goCloud": "Cloud/Sky", "_mapDownloadInteractionObj": "Cloud/Sign"},
               "/Sky": {"SpriteRenderer": {}}, "/Sign": {"MapDownloadInteractionObj": {}}}})"};
};
// The order of the bases matters: the catalogue and the garden's template have to be given before
// the constructor of EmptyGarden builds the scene.
struct CloudedGarden : GateAtServer, EmptyGarden {
  CloudedGarden() {
    // The server knows the catalogue but not yet the bundle, so a first download is bound to fail.
    server->files["/android/bundles/catalogue.json"] = catalogue;
    ServeHost("merge.localhost", *server);
  }
  const Ptr<FileServer> server = New<FileServer>();
};

TEST_CASE_FIXTURE(CloudedGarden,
                  "an area is fetched from under its cloud, and comes as the orders have left it") {
  const auto save = UserProfileSaveController::InitUserData();
  save->Init();
  // Has to be there before the garden is laid out; the states of the gate checked below depend on
  // the orders completed in the save.
  save->Quest->Completed.Add(1000);
  MapController::LayOut(*root);
  Run(0.1f);
  MapController& map = *MapController::Instance;
  const Ref<SceneObject> cloud = map.Object().FindChild("Cloud"), sign = cloud->FindChild("Sign");
  CHECK_FALSE(map.ContainsArea("FrontGate"));
  const auto taps = [&] { sign->Find<MapDownloadInteractionObj>()->OnClicked(); };

  taps();
  CHECK_FALSE(sign->IsActive());
  // The sign is hidden while the download runs, and its return shows that the download was given
  // up and can be tried again.
  FramesUntil(*this, [&] { return sign->IsActive(); });
  const auto errors = TakeErrors();
  REQUIRE_FALSE(errors.empty());
  // Just the last message is compared, since the failed request may have reported errors of its
  // own before it.
  CHECK(errors.back() == "FrontGate 区域可寻址下载失败!");

  // From here on the server has the bundle, and a second tap has to succeed without laying out the
  // garden anew.
  server->files["/android/bundles/gate"] = area;
  taps();
  FramesUntil(*this, [&] { return map.ContainsArea("FrontGate"); });
  CHECK(map.GetArea("FrontGate")->LocalPosition() == Vector3(1, 2, 3));
  CHECK_FALSE(map.GetPlaceableOnOff("FrontGate", 0));
  CHECK(map.GetPlaceableOnOff("FrontGate", 1));
  // The area has two placeable objects, so index 2 is past the end and has to answer false instead
  // of failing.
  CHECK_FALSE(map.GetPlaceableOnOff("FrontGate", 2));
  Run(1.2f);
  CHECK_FALSE(cloud->FindChild("Sky")->IsActive());
  CHECK_FALSE(sign->IsActive());

  map.RemoveArea("FrontGate");
  CHECK_FALSE(map.ContainsArea("FrontGate"));
  CHECK(map.ContainsArea_Download("FrontGate"));  // it is on the device
  TakeErrors();
}

TEST_CASE_FIXTURE(EmptyGarden,
                  "a character walks his way point by point, and only when they are switched on") {
  const Ref<CharacterManager> people = root->FindBelow<CharacterManager>();
  const Ref<MapCharacterPos> place = Place(R"({"position": [1.4, 0.7],
    "MapCharacterPos": {"fromPositionList": ["Corner", "Start"]},
    "/Corner": {"position": [0, -0.7]}, "/Start": {"position": [-1.4, -0.7]}})")
                                         .Find<MapCharacterPos>();
  // Asked for while characters are switched off, she must not appear. The same call after the
  // switch brings her.
  people->GetCharacterAsync("Orlisa").OwnedBy(people);
  CHECK_FALSE(people->GetMainChar());
  people->CharacterOnOff = true;
  people->GetCharacterAsync("Orlisa").OwnedBy(people);
  const Ref<AICharacterFacade> she = people->GetMainChar();
  REQUIRE(she);

  // The callback shares the counter, so it stays valid even if the callback outlives this scope.
  // One arrival is expected, not one for each point of the way.
  const auto arrivals = New<platform::internal::Shared<int>>(0);
  people
      ->StartCharMove(she, place, DialogueExpressionType::POSITIVE2,
                      {people, [arrivals] { ++arrivals->value; }})
      .OwnedBy(people);
  Run(1);
  CHECK(she->CheckMoving());
  // The points lie relative to the place, so the way leads from (0, 0) over (1.4, 0) to (1.4, 0.7)
  // and is 2.1 long. At 0.7 after one second she needs about three seconds, and the 3.25 in all
  // leave some room.
  CHECK(she->Object().Position().x == doctest::Approx(0.7).epsilon(0.05));
  Run(2.25f);
  CHECK(she->Object().Position() == place->GetPos());
  CHECK(arrivals->value == 1);
  CHECK(she->GetCharacterModel()->animator->State() == "Jumping");
}

TEST_CASE_FIXTURE(EmptyGarden,
                  "an arrow stays while its order is there, and tells when it can be handed in") {
  const auto save = UserProfileSaveController::InitUserData();
  save->Init();
  auto& bed = *Place(R"({"ChangeablePressInteractionObj": {"mapArea": "Beds"}})")
                   .Find<ChangeablePressInteractionObj>();
  const auto order = New<GDECustomQuestData>();
  const QuestArrowController& marks = *SceneGame::Instance()->questMarkManager;
  Property<bool> isMet;
  const auto spawn = [&](bool isOpened) {
    SceneGame::Instance()->questMarkManager->SpawnCustomQuestArrow(bed, *order, isMet.Values(), {}, isOpened);
  };
  const auto arrow = [&] { return root->FindBelow<QuestArrow>(); };

  spawn(true);
  Run(0.5f);
  marks.DespawnCustomQuestArrow(bed, *order);
  Run(0.1f);
  // The arrow is asked for again 0.1 seconds after it was sent away. The removal already under way
  // must not take it, so it has to be there half a second later.
  spawn(false);
  Run(0.5f);
  REQUIRE(arrow());
  // Changes the value after the arrow was made, so the arrow has to follow it and not just read it
  // once.
  isMet.Set(true);
  CHECK(arrow()->IsComplete);
  CHECK(arrow()->order == 1);
  marks.DespawnCustomQuestArrow(bed, *order);
  Run(0.5f);
  CHECK_FALSE(arrow());
}

TEST_CASE_FIXTURE(EmptyGarden, "the sign of a story event changes when the event is over") {
  const auto save = UserProfileSaveController::InitUserData();
  save->Init();
  EventDataLocal& event = *save->EventDataLocal;
  event.EventKey.Set("Lemon");
  event.OpenTime.Set(AppUtils::GetGameTime());
  // The event ends two seconds from now, and the 2.1 seconds below pass that moment. Nothing tells
  // the sign about it in between, so it has to notice the end by itself.
  event.EndTime.Set(AppUtils::GetGameTime() + TimeSpan::Seconds(2));
  const auto sign =
      QuestArrowController::GetEventEntranceArrow(*root, *GDEDataManager::Get<GDELocalEventData>("Lemon"));
  REQUIRE(sign);
  const auto isOver = [&] { return sign->Object().FindChild("Body/Float/Done")->IsActive(); };
  sign->Init("Lemon", {});
  sign->StartOpened();
  CHECK_FALSE(isOver());
  Run(2.1f);
  CHECK(isOver());
  sign->StartDespawn();
  Run(0.5f);
  CHECK_FALSE(root->FindBelow<EventEntranceArrow>());
}

// These are static functions of plain numbers, so the case needs neither a scene nor a save.
TEST_CASE("the rules of the garden's things") {
  using Counts = std::vector<int>;
  CHECK(RewardAdsSchedule::Replacements(1, 0, 3) == Counts{1});
  CHECK(RewardAdsSchedule::Replacements(2, 1, 3) == Counts{1, 0});
  CHECK(RewardAdsSchedule::Replacements(1, 1, 3) == Counts{2, 1, 0});
  CHECK(ChangeableFlowerInventoryObj::SlotIndex(4, 2) == 20);
  CHECK(ChangeableFlowerInventoryObj::SlotIndex(2, 1) == 5);
  // After talk 7 comes 5, neither 8 nor 0: the last talks repeat, and the first ones are not told
  // again.
  CHECK(DialogueInteractionObj::NextTalk(7) == 5);
}

TEST_CASE_FIXTURE(EmptyGarden, "a time capsule that was opened stays open when its discovery is told later") {
  const auto save = UserProfileSaveController::InitUserData();
  save->Init();
  const auto told = Place(R"({"AnimateByDialogueMysteryObj": {}})").Find<AnimateByDialogueMysteryObj>();
  const auto state = [] { return *ActiveByMapAdditionalData::Saved().ETCDatas.Find("ReceivedTimeCapsule"); };
  told->OnAnimateEnd();
  Run(2.1f);
  CHECK(state() == 1);
  // Stands for the opened capsule. Telling the discovery again would write 1, and the check at the
  // end makes sure that the 2 is not overwritten.
  ActiveByMapAdditionalData::Saved().SetValue("ReceivedTimeCapsule", 2);
  told->OnAnimateEnd();
  Run(2.1f);
  CHECK(state() == 2);
}

}  // namespace
}  // namespace Vestra
