/*
 * Tests the player's records: settings, profile images, the guide, the lobby map and the reward
 * history. Some are read from short JSON texts, to show what a save replaces and what keeps its
 * default; the rest are built fresh and changed through their methods.
 */
#include "platform/data/json.h"
#include "platform/loop/world.h"
#include "savedata/player/guide_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/player/settings_local.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE_FIXTURE(World, "settings that a save leaves out keep their defaults") {
  const auto settings = FromJson<Ptr<SettingsLocal>>(
      R"({"OptionBGM": false, "OptionNotification_SpawnerList": {"bolirongqi": false}})");
  CHECK_FALSE(settings->OptionBGM.Get());
  CHECK(settings->OptionHaptic.Get());
  // The saved map names just one category, and the others keep their default of on.
  CHECK(*settings->OptionNotification_SpawnerList.Find(ItemCategory::huayuan_gongjuxiang));
  CHECK_FALSE(*settings->OptionNotification_SpawnerList.Find(ItemCategory::bolirongqi));
}

TEST_CASE_FIXTURE(World, "images of the profile") {
  const auto profile = New<ProfileDataLocal>();
  profile->AddProfileImage(35, true);  // built in
  // A built-in image is not announced as recent.
  CHECK(profile->RecentProfileImageList.IsEmpty());
  profile->AddProfileImage(std::vector{3, 3});
  // The same image twice is owned once, yet appears twice among the recent ones.
  CHECK(profile->ProfileImageList.Get() == std::vector{3});
  CHECK(profile->RecentProfileImageList.Get() == std::vector{3, 3});
  // Starts at the limit, so the change of name below must not raise the count further.
  profile->nickNameChangeCount.Set(ProfileDataLocal::mostChanges);
  profile->SetNickName("Ada", true);
  CHECK(profile->nickNameChangeCount.Get() == ProfileDataLocal::mostChanges);
}

TEST_CASE_FIXTURE(World, "the guide's first items, unless the save has its own list") {
  const auto guide =
      FromJson<Ptr<GuideLocal>>(R"({"FixedNingMengShu": [], "TutorialStep": {"OpenChest": true}})");
  // An empty list in the save counts as a list and is not refilled.
  CHECK(guide->FixedNingMengShu.IsEmpty());
  CHECK(guide->FixedGardenToolbox.Size() == 20);
  CHECK(guide->GetStep(TutorialStep::OpenChest).Get());
  // A step that the save does not mention reads as unfinished.
  CHECK_FALSE(guide->GetStep(TutorialStep::LevelUp).Get());
}

TEST_CASE_FIXTURE(World, "a new look in the lobby is told as a change of its area") {
  const auto map = New<MapDataLocal>();
  int changes = 0;
  // Listens to replacements alone: the first call below also adds the area, and that is not
  // counted.
  map->MapSaveDatas.Changes(Notice::Replaced).Subscribe(*map, [&] { ++changes; });
  map->SetChangeable("Garden", 2, "Rose", 0);
  map->SetChangeable("Garden", 2, "Lily", -1);
  CHECK(changes == 2);
  CHECK(map->GetChangeable("Garden", 2)->DataKey == "Lily");
  // The second look had the image index -1, which stands for the default.
  CHECK(map->GetChangeable("Garden", 2)->IsDefault());
  map->RemoveChangeable("Garden", 2);
  CHECK_FALSE(map->GetChangeable("Garden", 2));
  // Nothing was stored under this name, so the check itself puts in 0 and then finds it equal.
  CHECK(map->MapAdditionalData->CheckValue("Capsule", 0));
  CHECK(map->MapAdditionalData->ETCDatas.Contains("Capsule"));
}

TEST_CASE_FIXTURE(World, "the history keeps the newest") {
  const auto history = New<RewardHistoryLocal>();
  for (int i = 1; i <= 6; ++i) history->AddJewelHistory(i);
  CHECK(history->JewelQueue.size() == 5);
  // Six entries went in and five are kept, so 1 dropped out and 2 is now the oldest.
  CHECK(history->JewelQueue.front().value == 2);
  // This queue does not exist until its first entry is added.
  CHECK_FALSE(history->ShopItemQueue);
  history->AddShopItemQueueHistory("Gold_01", "Coins_0");
  CHECK(history->ShopItemQueue->front().shopKey == "Coins_0");
}

}  // namespace
}  // namespace Vestra
