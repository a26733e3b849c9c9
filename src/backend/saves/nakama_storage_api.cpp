#include "backend/saves/nakama_storage_api.h"

#include "backend/logins/login_platform_controller.h"
#include "core/codecs/gzip_util.h"
#include "core/codecs/json_util.h"
#include "core/collections/sequences.h"
#include "platform/device/service_memory.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/visits_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(NakamaStorageApi) { BASE(Component); }
DESCRIBE(ResOptionData) {
  FIELDS(IosCouponInvisibleVersion, BeginnerRankView, ReportSuspicious, VersionAosMin, VersionAosMax,
         VersionIosMin, VersionIosMax, AppEventButtonEnabled);
}
DESCRIBE(ResPacketDataSetUser) { FIELDS(optionData, timestamp); }

namespace {

constexpr int success = 1;  // of all functions around saves
constexpr int savedElsewhere = 2;

// The payload of a successful answer; none for every failure. The log hears only of answers that make no
// sense.
template <class T>
Task<std::optional<T>> Ask(std::string function, JsonObject question) {
  try {
    const auto answer = co_await NakamaSessionApi::Instance->CallFunction(function, question.ToJson());
    if (answer.status_code == success) co_return answer.template PayloadAs<T>();
  } catch (const BackendError&) {
  } catch (const UnreadableAnswer& error) {
    Debug::LogErrorFormat("[Nakama] {}: {}", function, error.what());
  } catch (const std::exception&) {
  }
  co_return std::nullopt;
}

std::string VersionAfter(const Visit& visit) {
  return Format("{} {}", visit.Id, visit.LastDeed.ToUtc().Ticks());
}

// One for all copies that hold the same deeds: a device on which the game only lay open saves nothing new.
std::string VersionOf(const UserData& save) {
  constexpr std::string_view beforeAnyVisit = "no visit";
  return save.Visits->Latest.empty() ? std::string(beforeAnyVisit) : VersionAfter(save.Visits->Latest.back());
}

std::string_view Provider() {
  const LoginPlatformController& logins = TheLogins();
  if (!logins.FacebookId.empty()) return "Facebook";
  return logins.AppleId().empty() ? "" : "Apple";
}

std::string TextUnder(const NakamaStorageApi::Texts& map, std::string_view key) {
  const auto found = map.find(key);
  return found == map.end() ? "" : GzipUtil::Decompress(found->second).value_or("");
}

}  // namespace

void NakamaStorageApi::OnWake() {
  MonoSingleton::OnWake();
  if (HasObject()) ICloudSave::Instance = *this;
}

std::string NakamaStorageApi::GetPlayerDataString(const UserData& userData) {
  return ObscuredUtils::SerializeObject(userData);
}

std::string NakamaStorageApi::GetPlayerDataStringCompressed(const UserData& userData) {
  const auto packed = GzipUtil::Compress(GetPlayerDataString(userData));
  if (!packed) Raise("The save can't be packed");
  return *packed;
}

Task<std::optional<ResPacketDataSetUser>> NakamaStorageApi::SaveUserData(Ptr<UserData> userData) {
  const Ref<NakamaSessionApi> session = NakamaSessionApi::Instance;
  try {
    const std::string version = VersionOf(*userData);
    const JsonObject data{{std::string(SAVE_UPLOAD_KEY), GetPlayerDataStringCompressed(*userData)},
                          {std::string(SAVE_VERSION_KEY), version}};
    // The game may have started without a connection, and not have seen what the cloud has from this device.
    Keys replaced = seen_;
    for (const Visit& visit : userData->Visits->Latest) replaced.push_back(VersionAfter(visit));
    const JsonObject request{{"data", data},
                             {"level", userData->Level.Get()},
                             {"vip_level", 0},
                             {"vip_point", 0},
                             {"play_time", 0},
                             {"provider", Provider()},
                             {"replaces", JsonArray::From(replaced)}};
    AddSeen(version);
    if (!session->IsAuthenticated() && !co_await session->Authenticate()) co_return std::nullopt;
    const auto answer = co_await session->CallFunction("set_user_data", request.ToJson());
    if (answer.status_code == savedElsewhere) Publish(SavedElsewhere());
    if (answer.status_code == success) co_return answer.PayloadAs<ResPacketDataSetUser>();
  } catch (const BackendError& refusal) {
    if (session) session->TakeRefusal(refusal);
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("[SaveUserData] Request {}", error.what());
    if (session) session->Invalidate();
  }
  co_return std::nullopt;
}

Task<std::optional<NakamaStorageApi::Texts>> NakamaStorageApi::Download(Keys keys) {
  return Ask<Texts>("save_download",
                    {{"keys", JsonArray::From(keys)}, {"platformId", TheLogins().CurrentPlatformId()}});
}

Task<NakamaStorageApi::Loaded> NakamaStorageApi::LoadUserData() {
  Keys keys = SaveKeys();
  keys.emplace_back(SAVE_VERSION_KEY);
  const std::optional<Texts> texts = co_await Download(std::move(keys));
  if (!texts) co_return Loaded();
  const auto version = UserProfileSaveController::DataVersionOf(TextUnder(*texts, SAVE_UPLOAD_KEY));
  Loaded loaded{.downloaded = true, .isTooNew = version > UserData::CompatibleDataVersion};
  if (loaded.isTooNew) co_return loaded;
  if (const auto found = texts->find(SAVE_VERSION_KEY); found != texts->end()) loaded.version = found->second;
  std::optional<NakamaSessionApi::UserMetadata> metadata;
  ParseUserData(*texts, loaded.save, metadata);
  co_return loaded;
}

bool NakamaStorageApi::GoOnFrom(const Loaded& cloud) {
  if (cloud.version.empty() || Contains(seen_, cloud.version)) return false;
  AddSeen(cloud.version);
  return true;
}

void NakamaStorageApi::AddSeen(std::string version) {
  constexpr std::size_t mostOnTheirWay = 20;
  std::erase(seen_, version);
  if (seen_.size() == mostOnTheirWay) seen_.erase(seen_.begin());
  seen_.push_back(std::move(version));
}

bool NakamaStorageApi::ParseUserData(const Texts& map, Ptr<UserData>& save,
                                     std::optional<NakamaSessionApi::UserMetadata>& metadata) {
  save = nullptr;
  metadata.reset();
  const std::string metadataText = TextUnder(map, SAVE_METADATA_KEY), text = TextUnder(map, SAVE_UPLOAD_KEY);
  if (metadataText.empty() || text.empty()) return false;
  const auto note = NakamaSessionApi::GetUserMetadata(metadataText);
  if (!note) return false;
  save = UserProfileSaveController::Load(std::string_view(text));
  if (save) metadata = note;
  return static_cast<bool>(save);
}

Task<std::optional<NakamaStorageApi::Texts>> NakamaStorageApi::SyncDataWithAuth(std::string userId,
                                                                                std::string provider,
                                                                                std::string token,
                                                                                Keys keys) {
  const auto& session = NakamaSessionApi::Instance->Session;
  return Ask<Texts>("sync_data_with_auth", {{"userId", userId},
                                            {"provider", provider},
                                            {"token", token},
                                            {"keys", JsonArray::From(keys)},
                                            {"nkUserId", session ? session->userId : ""}});
}

Task<bool> NakamaStorageApi::Upload(Texts data) {
  const JsonObject texts;
  for (const auto& [key, text] : data) texts.Add(key, text);
  const auto answer =
      co_await Ask<JsonValue>("save_upload", {{"data", texts}, {"binding", 2}, {"provider", ""}});
  co_return answer.has_value();
}

Task<std::optional<NakamaStorageApi::Values>> NakamaStorageApi::FilterUsers(int limit, int offset) {
  return Ask<Values>("filter_users", {{"limit", limit}, {"offset", offset}});
}

}  // namespace Vestra
