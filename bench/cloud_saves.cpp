/*
 * Measures the round trip of a save through the storage format, with no network in it. The save is
 * filled once, outside the clock; each pass writes the request text, reads it back as an answer
 * and rebuilds the user data from it.
 */
#include <benchmark/benchmark.h>

#include "backend/saves/nakama_storage_api.h"
#include "platform/data/json_object.h"
#include "platform/device/services.h"
#include "platform/files/folders.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/purchase_data_local.h"

namespace Vestra {
namespace {

using namespace platform;

// A save of 1 MB is packed, put into a request, taken out of an answer, unpacked and read.
void UploadAndDownload(benchmark::State& state) {
  constexpr std::size_t wanted = 1'000'000;
  StartWithEmptyFolders();
  const auto services = New<Services>();
  const auto save = UserProfileSaveController::InitUserData();
  for (int i = 0; NakamaStorageApi::GetPlayerDataString(*save).size() < wanted; ++i) {
    for (int k = 0; k < 2000; ++k) {
      const int number = 2000 * i + k;
      // 7919 and 10007 share no factor, so the first 10007 numbers give different ids in a
      // scattered order: 1 gives 7919, 2 gives 5831.
      save->PurchaseData->Add("product_" + std::to_string(number * 7919 % 10007),
                              DateTime::Now() + TimeSpan::Seconds(number));
    }
  }
  for (auto _ : state) {
    const JsonObject stored{{"save_player_data", NakamaStorageApi::GetPlayerDataStringCompressed(*save)},
                            {"save_metadata", R"({"level":12})"}};
    // The inner object goes in as text, not as an object, so its quotes are escaped and it has to
    // be parsed a second time after GetText.
    const std::string wire = JsonObject{{"payload", JsonObject{{"payload", stored}}.ToJson()}}.ToJson();
    const auto answer = RpcResponse<>::Read(JsonObject::Parse(wire).GetText("payload"));
    Ptr<UserData> loaded;
    std::optional<NakamaSessionApi::UserMetadata> metadata;
    if (!NakamaStorageApi::ParseUserData(answer.PayloadAs<NakamaStorageApi::Texts>(), loaded, metadata)) {
      state.SkipWithError("the save can't be read");
      // SkipWithError doesn't leave a range-based loop by itself, so the break has to.
      break;
    }
  }
  state.counters["KB"] = static_cast<double>(NakamaStorageApi::GetPlayerDataString(*save).size()) / 1000;
}
BENCHMARK(UploadAndDownload)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Vestra
