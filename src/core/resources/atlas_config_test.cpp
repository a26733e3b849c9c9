/*
 * Checks the sprite caches, the late setting of item icons and the spawning of effects from
 * PrefabConfig. Each case starts from a Game fixture, which binds a fresh AtlasConfig and so makes
 * it the Instance that the static methods use. Frame runs what was put off to the end of the
 * frame.
 */
#include "core/resources/atlas_config.h"

#include "core/resources/prefab_config.h"
#include "platform/content/settings.h"
#include "platform/loop/world.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/tables/testing.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Game : World {
  // The only item row is the one named Gold_01, which lets the first case use Gold_02 as an item
  // without a picture.
  const GivenTables tables{R"({"Item": {"31": {"Type": 30, "Level": 1, "Name": "Gold_01"}}})"};
  const Ptr<Container> container = New<Container>();
  const Ptr<AtlasConfig> atlases = New<AtlasConfig>();
  Game() { atlases->InstallBindings(*container); }
};

}  // namespace

TEST_CASE_FIXTURE(Game, "pictures come from their atlases and stay the same") {
  CHECK(&container->Resolve<AtlasConfig>() == AtlasConfig::Instance.Get());
  const Ptr<Sprite> icon = atlases->GetItemIcon(ItemType::Gold_01);
  REQUIRE(icon);
  CHECK(icon == atlases->GetSprite(AtlasType::AtlasMissionGame, "Gold_01"));
  CHECK(atlases->GetProfileIcon(3) == atlases->GetSprite(AtlasType::AtlasProfile, "yonghu_tupian_3"));
  CHECK_FALSE(atlases->GetShopIcon(""));
  CHECK_FALSE(atlases->GetItemIcon(ItemType::Gold_02));
  // The one error is that of Gold_02; the empty shop key returns none before anything is logged.
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(Game, "an icon is as large as its parent allows") {
  RectTransform& frame = RectTransform::Of(SceneObject::Make());
  Image& image = SceneObject::Make("icon", &frame.Object()).Add<Image>();
  const RectTransform& rect = RectTransform::Of(image.Object());
  const Vector2 native = atlases->GetItemIcon(ItemType::Gold_01)->Area().Size();
  const auto heightIn = [&](float height) {
    frame.SetSize({1000, height});
    AtlasConfig::SetItemIcon(ItemType::Gold_01, image);
    // For a frame of twice the native height, half of it is the height expected in the end, so
    // this shows that nothing is set before Frame.
    CHECK(rect.Height() != doctest::Approx(height / 2));
    Frame();
    return rect.Height();
  };
  // Room to spare does not enlarge the icon: it keeps its native height.
  CHECK(heightIn(native.y * 2) == native.y);
  CHECK(heightIn(native.y / 2) == doctest::Approx(native.y / 2));
  // The width shrinks by the same half as the height, so the proportions stay.
  CHECK(rect.Width() == doctest::Approx(native.x / 2));
  // Grows back from half size, so each fit starts from the sprite's own size and not from the last
  // result.
  CHECK(heightIn(native.y * 2) == native.y);
  CHECK(rect.AnchoredPosition() == Vector2::Zero);

  // Who has gone by then gets none.
  AtlasConfig::SetItemIcon(ItemType::Gold_01, image);
  AtlasConfig::SetItemIcon2(ItemType::Gold_01, image);
  // Both closures are still waiting here, and neither may touch the destroyed image when the frame
  // ends.
  image.Object().DestroyNow();
  Frame();
}

TEST_CASE_FIXTURE(Game, "effects are spawned from their templates") {
  const GivenContent effect("templates/Effects/Merge.json", R"({"Image": {}})");
  const GivenContent file("settings/Prefabs.json", R"({"prefabs": {"Effect_MergeAble": "Effects/Merge"}})");
  const Ptr<PrefabConfig> prefabs = LoadSettings<PrefabConfig>("Prefabs");
  prefabs->InstallBindings(*container);
  SceneObject& board = SceneObject::Make();
  const Ref<Image> first = PrefabConfig::Instance->SpawnPool<Image>(PrefabType::Effect_MergeAble, &board);
  REQUIRE(first);
  CHECK(first->Object().Parent() == &board);
  CHECK(prefabs->SpawnPool(PrefabType::Effect_MergeAble, Vector3(1, 2), Quaternion())->Position() ==
        Vector3(1, 2));
  // No template is configured for this type, while the next line asks a known template for a
  // component it lacks. Both give none, and only the second error names the component.
  CHECK_FALSE(prefabs->SpawnPool(PrefabType::Effect_DestroyMergeItem, &board));
  CHECK_FALSE(prefabs->SpawnPool<Button>(PrefabType::Effect_MergeAble, &board));
  CHECK(TakeErrors() == std::vector<std::string>{"not found prefab Effect_DestroyMergeItem",
                                                 "not found prefab Effect_MergeAble, platform::Button"});
}
