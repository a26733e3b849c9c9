/*
 * Checks how a save is written, read back, rescued when damaged, sent to the cloud and compared
 * with another copy. The first tests call the save controller directly. PlayedWorld then binds it
 * and the cloud controller in a container, where frames of one second stand for passing time and a
 * counting Cloud shows when an upload happens. The last tests put copies side by side, made by
 * writing a save to text and loading it, and ask which one is kept.
 */
#include "backend/saves/cloud_save.h"
#include "core/constants/environment.h"
#include "merge/board/board_messages.h"
#include "platform/data/json.h"
#include "platform/data/json_object.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/input/input.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "savedata/board/merge_item_local.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_assistant.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/testing.h"

namespace Vestra {
namespace {

using namespace platform;
using Saves = UserProfileSaveController;

KeyValueFile& File() { return SaveFile(Defines::OBSCURED_SAVE_FILE); }

TEST_CASE_FIXTURE(SaveWorld, "a save on the device") {
  CHECK_FALSE(Saves::ExistSaveData());
  const auto save = Saves::Load(false);
  save->EventCoin.Set(7);
  Saves::Save(*save, false);
  CHECK(Saves::ExistSaveData());
  CHECK(Saves::Load(false)->EventCoin.Get() == 7);
  CHECK(Saves::GetSaveUserDataVersion() == UserData::CompatibleDataVersion);
  // The flag decides whether the file reaches the disk. Saved with false, the data is found
  // through the open file only; after true, a KeyValueFile made anew from the same path has it
  // too.
  CHECK_FALSE(FileExists(File().Path()));
  Saves::Save(*save, true);
  CHECK(KeyValueFile(File().Path()).Has("UserData"));
  Saves::ClearSave();
  CHECK_FALSE(Saves::ExistSaveData());
}

TEST_CASE_FIXTURE(SaveWorld, "a save from before numbers were plain") {
  // Such a number is an object, of which fakeValue is taken as it stands: the 5 beside it does not
  // change the 12.
  CHECK(Saves::Load(R"({"EventCoin": {"currentCryptoKey": 5, "fakeValue": 12}})")->EventCoin.Get() == 12);
}

TEST_CASE_FIXTURE(SaveWorld, "a damaged save never stops the game nor costs the last good one") {
  const auto good = Saves::InitUserData();
  good->EventCoin.Set(7);
  Saves::Save(*good, false);
  CHECK(Saves::Load(false)->EventCoin.Get() == 7);
  const std::string text = File().GetText("UserData");

  SUBCASE("cut off anywhere") {
    // Begins with the empty text and goes on in steps of 97. Wherever the cut falls, the load has
    // to come back with the 7 of the good save.
    for (std::size_t end = 0; end < text.size(); end += 97) {
      Saves::Save(text.substr(0, end), false);
      REQUIRE(Saves::Load(false)->EventCoin.Get() == 7);
    }
  }
  SUBCASE("with members of the wrong kind") {
    for (const std::string_view wrong :
         {"null", "true", "-1", "1e99", R"("x")", "[]", "[[1]]", R"({"x": {}})"}) {
      const JsonObject whole = JsonObject::Parse(text);
      for (const JsonObject::Member& member : whole) {
        // Parsed anew for each member, so that one member at a time is wrong and the damage does
        // not add up. The load must give some save; what became of the damaged member is left
        // open.
        JsonObject damaged = JsonObject::Parse(text);
        damaged.Set(member.key, ParseJson(wrong));
        Saves::Save(damaged.ToJson(), false);
        REQUIRE(Saves::Load(false));
      }
    }
  }
  SUBCASE("with the whole file") {
    File().Clear();
    // A save counts as existing as long as the good copy can be loaded, even when the file has
    // lost its text.
    CHECK(Saves::ExistSaveData());
    CHECK(Saves::Load(false)->EventCoin.Get() == 7);
  }
  SUBCASE("and there is no other one") {
    Saves::ClearSave();
    Saves::Save("{\"EventCoin\": 7,", false);
    CHECK_FALSE(Saves::Load(false));
    CHECK_FALSE(Saves::ExistSaveData());
    Saves::Save("[]", false);
    // "[]" is proper JSON but no object, so it is refused like the text that was cut off.
    // Load(true) still ends with a live save, where Load(false) gave none. Both refused texts are
    // put aside, the second under a numbered name, so that it does not overwrite the first.
    CHECK(Saves::Load(true) == UserData::Instance);
    CHECK(ReadFile(File().Path() + ".unreadable") == "{\"EventCoin\": 7,");
    CHECK(ReadFile(File().Path() + ".unreadable2") == "[]");
  }
  TakeErrors();
}

// The merge game's scene, as far as its save needs it.
struct PlayedWorld : SaveWorld {
  // There is a player from the outset; the subcase without one empties the identifier again before
  // Start.
  PlayedWorld() {
    UidController::Instance->SetId("player");
    container = New<Container>();
    data = Saves::InitUserData();
    container->Give(*data);
    container->Bind<Saves>().AtOnce();
    container->Bind<UserProfileSaveServerController>().AtOnce();
  }
  // Kept apart from the constructor, so that a test can put its Cloud in place or change the
  // player before the controllers start.
  void Start() {
    container->Start();
    container->Initialize();
    Frame();
  }
  ~PlayedWorld() { container->Dispose(); }

  Ptr<Container> container;
  Ptr<UserData> data;
};

TEST_CASE_FIXTURE(PlayedWorld, "the save is written when the player looks away, and every ten minutes") {
  Start();
  // Deletes the save as it looks, so that the next call tells only of what was written since.
  const auto written = [&] {
    const bool exists = Saves::ExistSaveData();
    File().Delete("UserData");
    return exists;
  };
  Application::Pause(true);
  CHECK(written());
  Application::Focus(false);
  CHECK_FALSE(written());  // in the same frame
  // Coming back writes nothing, neither with the end of the pause nor with the focus.
  Application::Pause(false);
  Frame();
  Application::Focus(true);
  CHECK_FALSE(written());

  // 601 frames of one second carry the game just past the ten minutes. The same stretch without
  // EnableAutoSave leaves nothing behind.
  for (int i = 0; i < 601; ++i) Frame(1);
  CHECK(written());
  Saves::Instance->EnableAutoSave = false;
  for (int i = 0; i < 601; ++i) Frame(1);
  CHECK_FALSE(written());
}

TEST_CASE_FIXTURE(PlayedWorld, "a save that was cleared does not come back when the player looks away") {
  Start();
  Saves::Save(*data, true);
  Saves::ClearSave();
  // The live data is still in memory here, and an ordinary pause would write it out again.
  Application::Pause(true);
  CHECK_FALSE(Saves::ExistSaveData());
  Application::Pause(false);
}

// Counts the uploads instead of sending them. An empty answer, given while isThere is false, is
// what the controller has to take for a failure.
struct Cloud final : Implements<ICloudSave> {
  Cloud() { Instance = *this; }
  Task<std::optional<ResPacketDataSetUser>> SaveUserData(Ptr<UserData>) override {
    ++uploads;
    co_return isThere ? std::optional(ResPacketDataSetUser()) : std::nullopt;
  }
  int uploads = 0;
  bool isThere = false;
};

TEST_CASE_FIXTURE(PlayedWorld,
                  "the cloud hears of the first change, of the quiet after the last, and of requests") {
  const auto cloud = New<Cloud>();
  // Lets the seconds pass one by one, then hands out the uploads counted since the last call and
  // begins again at zero.
  const auto wait = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) Frame(1);
    return std::exchange(cloud->uploads, 0);
  };
  // No pointer is touched here, so PlayersDeeds would not take the merge for the player's own; the
  // deed is noted by hand.
  const auto play = [&] {
    data->Visits->NoteDeed();
    Publish(ItemMerge{});
  };
  cloud->isThere = true;
  SUBCASE("changes") {
    Start();
    CHECK(wait(700) == 1);  // the level and the experience tell themselves at the start
    // Thirty rounds of 4 seconds take 120, with the last change at 116. One upload falls into them
    // and the second after. The next comes in the last ten seconds of the waits below, so 295 to
    // 305 seconds after that last change.
    for (int i = 0; i < 30; ++i) {
      play();
      Frame(4);
    }
    CHECK(wait(1) == 1);
    CHECK(wait(290) == 0);
    CHECK(wait(10) == 1);
    Publish(ItemSpawn{ItemType::Gold_01, ItemSpawn::SpawnedFrom::Exist});
    CHECK(wait(700) == 0);
  }
  SUBCASE("requests") {
    Start();
    wait(700);
    // Three requests a second apart become a single upload, which waits until they have ceased.
    for (int i = 0; i < 3; ++i) {
      UserProfileSaveServerController::Instance->RequestAsync();
      Frame(1);
    }
    CHECK(cloud->uploads == 0);
    CHECK(wait(3) == 1);
    UserProfileSaveServerController::Instance->SetState(false);
    UserProfileSaveServerController::Instance->RequestAsync();
    CHECK(wait(5) == 0);
    // A hold is a thing of its own: switching the state on again does not lift it.
    UserProfileSaveServerController::Instance->Hold(true);
    UserProfileSaveServerController::Instance->SetState(true);  // he has looked away, and is back
    UserProfileSaveServerController::Instance->RequestAsync();
    CHECK(wait(5) == 0);
  }
  SUBCASE("the end of the game") {
    Start();
    wait(700);
    data->Visits->NoteDeed();
    // The upload has to begin within this call, since no frame follows it.
    Application::OnQuit().Raise();
    CHECK(cloud->uploads == 1);
  }
  SUBCASE("failures") {
    cloud->isThere = false;
    Start();
    // An upload that failed is tried again without any new change. Once the cloud answers, one
    // more goes up and then there is quiet.
    CHECK(wait(10) == 1);
    CHECK(wait(20) == 1);
    cloud->isThere = true;
    CHECK(wait(100) == 1);
  }
  SUBCASE("without a player there is nobody to save for") {
    UidController::Instance->SetId("");
    Start();
    play();
    CHECK(wait(400) == 0);
  }
}

TEST_CASE_FIXTURE(PlayedWorld, "a device that only lies there tells the cloud nothing") {
  const auto cloud = New<Cloud>();
  cloud->isThere = true;
  const auto uploadsAfter = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) Frame(1);
    return std::exchange(cloud->uploads, 0);
  };
  // Pausing makes PlayersDeeds note what was done and forget the last touch. The second afterwards
  // gives the upload time to go out.
  const auto leave = [&] {
    Application::Pause(true);
    Application::Pause(false);
    return uploadsAfter(1);
  };
  // From the press on, changes count as the player's for 60 seconds, unless he looks away before.
  const auto touch = [this] {
    InputQueue::PressMouse({5, 5});
    Frame();
    InputQueue::ReleaseMouse({5, 5});
  };
  Start();
  CHECK(uploadsAfter(700) == 1);  // there may be none yet
  Publish(ItemRemove{});          // a bubble has burst
  CHECK(uploadsAfter(700) == 0);
  CHECK(leave() == 0);

  touch();
  Publish(ItemMerge{});
  CHECK(uploadsAfter(2) == 1);
  // This second merge follows the first upload closely; leaving sends it at once instead of after
  // the long quiet.
  Publish(ItemMerge{});
  CHECK(leave() == 1);
  CHECK(leave() == 0);
  // leave() has forgotten the touch, so this change is nobody's deed. The touch below takes the 5
  // into the records it compares with, and only the inventory's 7 is new at the next leave().
  data->EventCoin.Set(5);  // he may have earned it elsewhere
  CHECK(leave() == 0);
  touch();
  data->InventoryAmount.Set(7);  // bought, without a word on any board
  CHECK(leave() == 1);
  CHECK(uploadsAfter(700) == 0);
  // Again there is no touch to go by, so the deed is noted by hand. It goes up in time without a
  // leave().
  data->Visits->NoteDeed();
  data->InventoryAmount.Set(8);  // and he lets the game lie there
  CHECK(uploadsAfter(700) == 1);
  data->EventCoin.Set(7);  // nobody was there
  CHECK(leave() == 0);
}

TEST_CASE_FIXTURE(SaveWorld, "which copy is kept") {
  using namespace UserProfileAssistant;
  const auto local = Saves::InitUserData(), server = Saves::InitUserData();
  const auto kept = [&] { return LatestComparison(local, server).first; };
  CHECK(kept() == local);  // nothing speaks against it
  // The two questions differ in patience: five minutes are enough for LatestComparison to choose
  // the server's copy, while LocalIsLatest forgives five but not seven.
  server->DateTimeSave = local->DateTimeSave + TimeSpan::Minutes(5);
  CHECK(kept() == server);
  CHECK(LocalIsLatest(local, server));
  server->DateTimeSave = local->DateTimeSave + TimeSpan::Minutes(7);
  CHECK_FALSE(LocalIsLatest(local, server));

  server->InventoryAmount.Set(24);
  local->InventoryAmount.Set(20);
  // 20 and 5 would beat the server's 24, yet the 5 do not help until the purchase of the pack is
  // on record. Then the local copy wins although it is seven minutes older, until a completed
  // quest outweighs it.
  local->InventoryAmountStarterPack.Set(5);
  CHECK(kept() == server);
  local->Shop->SetPurchaseCount("StarterPack_0", 1);
  CHECK(kept() == local);
  server->Quest->Completed.Add(1000);
  CHECK(kept() == server);
  CHECK_FALSE(LocalIsLatest(local, server));
  CHECK(LatestComparison(local, {}).first == local);

  CHECK_FALSE(RemoveBoard(*local, MergeBoardIdent::Main));
}

TEST_CASE_FIXTURE(SaveWorld,
                  "of two devices the one that was played keeps its game, however late the other writes") {
  // A copy passes through the text, so OnSerializing dates it anew.
  const auto copyOf = [](const Ptr<UserData>& save) { return Saves::Load(ToJson(*save)); };
  const auto phone = Saves::InitUserData();
  phone->Visits->NoteDeed();
  const auto tablet = copyOf(phone);
  const auto latest = [&] { return UserProfileAssistant::LatestComparison(phone, tablet); };

  // The phone's deed falls an hour before its last date, and the tablet writes two days later. The
  // deed decides and not the date, whichever way round the two are given.
  clock.Move(TimeSpan::Hours(-1));
  phone->Visits->NoteDeed();
  clock.Move(TimeSpan::Days(2));
  REQUIRE(copyOf(tablet)->DateTimeSave > phone->DateTimeSave);
  CHECK(latest() == std::pair(phone, true));
  CHECK(UserProfileAssistant::LatestComparison(tablet, phone) == std::pair(phone, true));
  CHECK(UserProfileAssistant::LocalIsLatest(phone, tablet));
  CHECK_FALSE(UserProfileAssistant::LocalIsLatest(tablet, phone));

  // Now each device holds a deed that the other lacks, so the second value turns false. Once the
  // phone has taken over the tablet's visits it is kept for certain, even against the quest
  // completed there.
  tablet->Visits->NoteDeed();
  tablet->Quest->Completed.Add(1000);  // more than the other one, but not all that was done there
  CHECK_FALSE(latest().second);
  phone->Visits->Replace(*tablet->Visits);
  CHECK(latest() == std::pair(phone, true));

  // An older program says nothing of deeds, and dates whatever it writes.
  const auto olderCopy = [&] {
    const JsonObject text = JsonObject::Parse(ToJson(*phone));
    text.Remove("Visits");
    return Saves::Load(text.ToJson());
  };
  CHECK(UserProfileAssistant::LatestComparison(phone, olderCopy()) == std::pair(phone, true));
  const auto older = olderCopy();
  clock.Move(TimeSpan::Hours(1));
  // An hour's lead in a copy that knows no deeds is enough for doubt, but not after this program
  // has written it, as below.
  older->DateTimeSave = DateTime::Now();
  CHECK_FALSE(UserProfileAssistant::LatestComparison(phone, older).second);

  // The other device has got this program, and the game has lain open there since.
  const auto idle = copyOf(older);
  REQUIRE(idle->DateTimeSave > phone->DateTimeSave);
  CHECK(UserProfileAssistant::LatestComparison(phone, idle) == std::pair(phone, true));
  CHECK(UserProfileAssistant::LatestComparison(idle, phone) == std::pair(phone, true));
  CHECK_FALSE(UserProfileAssistant::LocalIsLatest(idle, phone));

  // Who comes back to an old device has forgotten that he ever played there.
  auto save = phone;
  // 200 visits eight hours apart make some 66 days, after which the save must still know the
  // tablet's deeds for its own.
  for (int visit = 0; visit < 200; ++visit) {
    clock.Move(TimeSpan::Hours(8));
    save = copyOf(save);
    save->Visits->NoteDeed();
  }
  CHECK(UserProfileAssistant::LatestComparison(tablet, save) == std::pair(save, true));
}

TEST_CASE_FIXTURE(SaveWorld, "of two copies the one that was written last is kept, whatever the clock does") {
  const auto save = Saves::InitUserData();
  const auto copy = [&] { return Saves::Load(ToJson(*save)); };
  auto older = copy();
  // Writing dates the save itself too, so each copy is later than the one before. With the clock
  // two hours back it is later by TimeSpan(1) only; after the 500 days the clock leads again and
  // gives the date.
  for (const TimeSpan passed : {TimeSpan::Hours(-2), TimeSpan(), TimeSpan::Days(-400), TimeSpan::Days(500)}) {
    clock.Move(passed);
    const auto newer = copy();
    CHECK(UserProfileAssistant::LatestComparison(newer, older).first == newer);
    CHECK(UserProfileAssistant::LatestComparison(older, newer).first == newer);
    older = newer;
  }
}

}  // namespace
}  // namespace Vestra
