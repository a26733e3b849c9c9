/*
 * Tests the reward picture and the jumping item. The first builds its object from a template in
 * JSON and checks which child is shown with which text; the second lets time run in steps and
 * records in one string which callbacks were called, and in what order.
 */
#include "core/resources/atlas_config.h"
#include "platform/scenes/template.h"
#include "savedata/tables/reward_data.h"
#include "ui/behaviours/jump_move_item_view.h"
#include "ui/behaviours/reward_image.h"
#include "ui/testing.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "behaviours: a reward shows one picture and its amount") {
  const auto atlases = New<AtlasConfig>();
  AtlasConfig::Instance = atlases;
  SceneObject& root = SceneObject::Make("Reward");
  Problems problems;
  const auto original = Template::Read(
      R"({"RectTransform": {}, "RewardImage": {"_imgEnergy": "Energy", "_imgShopItem": "Good", "_text": "Text"},
          "/Energy": {"RectTransform": {}, "Image": {}}, "/Good": {"RectTransform": {}, "Image": {}},
          "/Text": {"RectTransform": {}, "Text": {}}})",
      "Reward", problems);
  CHECK(problems.empty());
  SceneObject& shown = Instantiate(*original, &root);
  RewardImage& image = *shown.Find<RewardImage>();
  const Ref<Text> amount = shown.FindChild("Text")->Find<Text>();
  image.SetIcon({.RewardType = RewardType::Currency, .Count = 5, .Currency = Currencies::Energy});
  CHECK(amount->GetText() == "+5");
  CHECK(shown.FindChild("Energy")->IsActive());
  image.SetIcon({.RewardType = RewardType::Currency, .Count = 3, .Currency = Currencies::Coin});
  CHECK(amount->GetText() == "x3");
  // The second reward must hide the picture of the first, as the same object is used again.
  CHECK_FALSE(shown.FindChild("Energy")->IsActive());
  CHECK(image.GetSprite());
}

TEST_CASE_FIXTURE(World,
                  "behaviours: an item jumps farther in a longer time, and a new jump forgets the old") {
  SceneObject& item = SceneObject::Make("Item");
  auto& jump = item.Add<JumpMoveItemView>();
  std::string told;
  jump.JumpMove({140, 0, 0}, 0, {item, [&] { told += "old "; }});
  Run(0.3f);
  // Starts from wherever the first jump has got to. The way is again 140, which is share 0 in
  // JumpTo at scale 1, so the shortest regular time applies: between 0.5 and 0.6 seconds.
  jump.JumpMove(item.Position() + Vector3{140, 0, 0}, 0, {item, [&] { told += "near "; }});
  const float goal = item.Position().x + 140;
  Run(0.5f);
  // The first jump would have ended by now, yet "old" must not be told.
  CHECK(told.empty());
  Run(0.1f);
  CHECK(told == "near ");
  CHECK(item.Position().x == doctest::Approx(goal));
  jump.JumpMove(item.Position() + Vector3{1400, 0, 0}, 0, {item, [&] { told += "far "; }});
  Run(1.2f);
  // 1400 is share 1, the longest regular time: between 1.2 and 1.3 seconds.
  CHECK(told == "near ");
  Run(0.1f);
  CHECK(told == "near far ");
}
