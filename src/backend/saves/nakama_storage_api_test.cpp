#include "backend/saves/nakama_storage_api.h"

#include "backend/logins/login_platform_controller.h"
#include "backend/testing.h"
#include "core/codecs/gzip_util.h"
#include "platform/data/encoding.h"
#include "platform/device/accounts.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE_FIXTURE(BackendWorld, "the cloud keeps the save") {
  CHECK_FALSE(Await(NakamaStorageApi::Instance->LoadUserData()).downloaded);
  const auto save = UserProfileSaveController::InitUserData();
  save->EventCoin.Set(7);
  save->Level.Set(12);
  CHECK(Await(NakamaStorageApi::Instance->SaveUserData(save)));  // signs in by itself
  Begin();
  CHECK_FALSE(Await(NakamaStorageApi::Instance->SaveUserData(
      save)));  // the session is forgotten: a new one is made meanwhile
  Run(1);
  const auto loaded = Await(NakamaStorageApi::Instance->LoadUserData());
  REQUIRE(loaded.save);
  CHECK(loaded.save->EventCoin.Get() == 7);

  const auto texts = Await(NakamaStorageApi::Instance->Download());
  CHECK(NakamaSessionApi::GetUserMetadata(texts->at("save_metadata"))->Level == 12);

  constexpr std::int64_t in2040 = 2'208'988'800;
  CHECK(NakamaSessionApi::GetUserMetadata(Format(R"({{"Save_Timestamp": {}}})", in2040))->Save_Timestamp ==
        in2040);

  const std::string ann(People()[0].id), token = MakeLogInToken(ann);
  CHECK(Await(NakamaStorageApi::Instance->SyncDataWithAuth(ann, "facebook", token))->empty());
  REQUIRE(Await(Session().HijackFacebookLink(ann, token)));
  CHECK(
      Await(NakamaStorageApi::Instance->SyncDataWithAuth(ann, "facebook", token))->empty());  // it is her own
  PlayOn("device-2");
  CHECK_FALSE(Await(NakamaStorageApi::Instance->LoadUserData()).save);
  CHECK(Await(NakamaStorageApi::Instance->SyncDataWithAuth(ann, "facebook", token)) == texts);
  CHECK_FALSE(Await(NakamaStorageApi::Instance->SyncDataWithAuth(ann, "facebook", "made up")));

  CHECK(Await(NakamaStorageApi::Instance->Upload({{"Level_Home", "x"}})));
  CHECK(Await(NakamaStorageApi::Instance->Download({"Level_Home"}))->at("Level_Home") == "x");
  CHECK(Await(NakamaStorageApi::Instance->FilterUsers(10, 1))->size() == 1);
}

TEST_CASE_FIXTURE(BackendWorld, "the cloud's save is replaced only by a device that has seen it") {
  NakamaStorageApi& cloud = *NakamaStorageApi::Instance;
  const auto save = UserProfileSaveController::InitUserData();
  int refusals = 0;
  Receive<SavedElsewhere>().Subscribe(&object, [&] { ++refusals; });
  Await(Session().Authenticate());
  for (auto both = std::pair(cloud.SaveUserData(save), cloud.SaveUserData(save)); !both.second.IsDone();)
    Frame();
  CHECK(Await(cloud.SaveUserData(save)));
  CHECK(refusals == 0);

  save->EventCoin.Set(7);
  const JsonObject data{{"save_player_data", NakamaStorageApi::GetPlayerDataStringCompressed(*save)}};
  Await(Session().CallFunction("set_user_data", JsonObject{{"data", data}}.ToJson()));  // by an older program
  save->EventCoin.Set(8);
  CHECK_FALSE(Await(cloud.SaveUserData(save)));
  CHECK(refusals == 1);
  const auto present = Await(cloud.LoadUserData());
  CHECK(present.save->EventCoin.Get() == 7);
  CHECK(cloud.GoOnFrom(present));
  CHECK(Await(cloud.SaveUserData(save)));
  CHECK(Await(cloud.LoadUserData()).save->EventCoin.Get() == 8);

  const auto version = [&] { return Await(cloud.LoadUserData()).version; };
  // Another device on which nothing was done doesn't keep this one from saving.
  save->Visits->NoteDeed();
  CHECK(Await(cloud.SaveUserData(save)));
  const std::string played = version();
  CHECK(Await(cloud.SaveUserData(UserProfileSaveController::Load(ToJson(*save)))));
  CHECK(version() == played);
  save->Visits->NoteDeed();
  CHECK(Await(cloud.SaveUserData(save)));
  CHECK(version() != played);
}

TEST_CASE_FIXTURE(BackendWorld, "a game that started without a connection goes on from the cloud's") {
  const auto startsWith = [&](const Ptr<UserData>& save) {  // and has not seen the cloud's
    NakamaStorageApi::Instance->DestroyNow();
    object.Add<NakamaStorageApi>();
    return UserProfileSaveController::Load(ToJson(*save));
  };
  const auto plays = [](const Ptr<UserData>& save) {
    save->Visits->NoteDeed();
    return save;
  };
  const auto isTaken = [&](const Ptr<UserData>& save) {
    return Await(NakamaStorageApi::Instance->SaveUserData(save)).has_value();
  };
  Await(Session().Authenticate());
  const auto first = plays(UserProfileSaveController::InitUserData());
  REQUIRE(isTaken(first));
  plays(first);  // without a connection from here on
  const auto second = plays(startsWith(first)), third = plays(startsWith(second));
  CHECK(isTaken(third));

  const auto tablet = startsWith(third);
  CHECK(isTaken(plays(tablet)));
  startsWith(third);
  CHECK_FALSE(isTaken(plays(third)));
}

TEST_CASE_FIXTURE(BackendWorld, "a save needs both its parts") {
  const std::string packed =
      NakamaStorageApi::GetPlayerDataStringCompressed(*UserProfileSaveController::InitUserData());
  Ptr<UserData> save;
  std::optional<NakamaSessionApi::UserMetadata> metadata;
  const auto parses = [&](std::string text, std::string note) {
    const bool parsed = NakamaStorageApi::ParseUserData({{"save_player_data", text}, {"save_metadata", note}},
                                                        save, metadata);
    CHECK(parsed == (save && metadata));
    return parsed;
  };
  CHECK(parses(packed, R"({"level": 3, "vip_level": 2})"));
  CHECK(metadata->Vip_Level == 2);
  CHECK(parses(packed, *GzipUtil::Compress(R"({"level": 4})")));
  CHECK(metadata->Level == 4);
  CHECK_FALSE(parses(packed, ""));
  CHECK_FALSE(parses(packed, "null"));
  CHECK_FALSE(parses("", "{}"));
  CHECK(TakeErrors().empty());
  CHECK(parses(packed, "no JSON"));
  CHECK(metadata->Level == 0);
  CHECK_FALSE(parses(ToBase64("not packed"), "{}"));
  CHECK_FALSE(parses(packed.substr(0, packed.size() / 8 * 4), "{}"));
  CHECK_FALSE(TakeErrors().empty());
}

}  // namespace
}  // namespace Vestra
