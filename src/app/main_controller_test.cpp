#include "app/messages.h"
#include "app/start_controller.h"
#include "app/testing.h"
#include "backend/session/nakama_session_api.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "platform/files/key_value_file.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(StartedGame, "loading: the player is the one that the city's server has described") {
  const JsonObject& profile = servers->city->Profile();
  profile.Set("testGroups", JsonArray::Of(1, 8));
  profile.Set("paymentCount", 3);
  profile.Set("settings", JsonObject{{"music", 0}, {"sound", 1}});
  servers->city->Player().Set("level", 7);
  servers->city->Player().Set("city_name", "Rose &amp; Thorn");
  servers->city->Player().Set("merge_udid", nullptr);
  Start();
  REQUIRE(Arrives());

  const auto& player = Ostrel::TheProfile();
  CHECK(player.Level->Value.Get() == 7);
  CHECK(player.CityName == "Rose & Thorn");
  CHECK(player.MergeUdid.size() == 36);
  CHECK(player.TestGroups == std::vector{Ostrel::TestGroup::Timers, Ostrel::TestGroup::InitFailStat});
  CHECK_FALSE(player.ClientSettings->Music());
  CHECK(Ostrel::BillingController::Instance->IsPayer());
}

TEST_CASE_FIXTURE(StartedGame, "loading: the device's save counts only when it is this player's") {
  const std::string player = servers->city->Player().GetText("merge_udid");
  std::string owner = player;
  SUBCASE("his own") {}
  SUBCASE("another's") { owner = "somebody else"; }
  UserProfileSaveController::Save(JsonObject{{"UDID", owner}, {"InventoryAmount", 9}}.ToJson(), true);
  Start();
  REQUIRE(Arrives());
  CHECK(TheSave().InventoryAmount.Get() == (owner == player ? 9 : 5));
  CHECK(TheSave().UDID == player);
}

TEST_CASE_FIXTURE(StartedGame, "loading: a save that can't be read gives way once, and never stops a start") {
  const std::string player = servers->city->Player().GetText("merge_udid");
  const std::string save = JsonObject{{"UDID", player}, {"InventoryAmount", 9}}.ToJson();
  UserProfileSaveController::Save(save, true);
  Start();
  REQUIRE(Arrives());

  std::string damaged = save;
  SUBCASE("on the device") {
    damaged.replace(damaged.find('9'), 1, "99999999999");
    SaveFile(Defines::OBSCURED_SAVE_FILE).Set("UserData", damaged);
    UserProfileSaveController::Instance->EnableAutoSave = false;  // it would write the good one over it
  }
  SUBCASE("in the cloud") {
    const std::string id = NakamaSessionApi::Instance->Account->id;
    const JsonObject storage = SectionOf(servers->backend->Users()[id].AsObject(), "storage");
    std::string packed = storage.GetText("save_player_data");
    REQUIRE(packed.size() > 100);
    packed[packed.size() / 2] = packed[packed.size() / 2] == 'A' ? 'B' : 'A';
    storage.Set("save_player_data", packed);
  }
  for (int start = 0; start < 2; ++start) {
    Publish(ReloadMain());
    REQUIRE(ArrivesAgain());
    CHECK(TheSave().InventoryAmount.Get() == 9);
  }
  CHECK(TakeErrors().empty());
}

TEST_CASE_FIXTURE(StartedGame, "loading: a restart in any of its first frames leaves one game") {
  Start();
  REQUIRE(RunUntil([] { return static_cast<bool>(StartController::Instance); }));
  for (int frames = 0; frames < 40; frames += 1 + frames / 4) {
    Publish(ReloadMain());
    for (int frame = 0; frame < frames; ++frame) Frame();
  }
  REQUIRE(Arrives());
  CHECK(Scenes::FindAll<MainController>().size() == 1);
}
