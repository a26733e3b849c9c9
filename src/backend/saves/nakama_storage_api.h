#pragma once

#include <map>
#include <vector>

#include "backend/saves/cloud_save.h"
#include "backend/session/nakama_session_api.h"

namespace Vestra {

// The merge game's save at the backend: a packed text, with a note of the player's level beside it.
//
// A save never replaces one that this device has not seen, since the player may have gone on elsewhere. So
// each has a version, and an upload names those that it goes on from: what this device has seen, and the
// visits that the save holds. When the backend has another one by now, it refuses, and
// Publish(SavedElsewhere()) tells the game to look at that one. A backend that knows nothing of this takes
// every save; there only the looks of GameFocusChecker guard the other devices.
class NakamaStorageApi final : public platform::Extends<MonoSingleton<NakamaStorageApi>, ICloudSave> {
 public:
  static void Describe(platform::Description<NakamaStorageApi>);
  using MonoSingleton::Instance;

  static constexpr std::string_view SAVE_UPLOAD_KEY = "save_player_data";
  static constexpr std::string_view SAVE_METADATA_KEY = "save_metadata";
  static constexpr std::string_view SAVE_VERSION_KEY = "save_version";

  using Keys = std::vector<std::string>;
  using Texts = std::map<std::string, std::string, std::less<>>;

  static std::string GetPlayerDataString(const UserData& userData);
  static std::string GetPlayerDataStringCompressed(const UserData& userData);

  platform::Task<std::optional<ResPacketDataSetUser>> SaveUserData(platform::Ptr<UserData> userData) override;

  // What is stored under the keys; none when it fails.
  platform::Task<std::optional<Texts>> Download(Keys keys = SaveKeys());

  struct Loaded {
    bool downloaded = false;
    bool isTooNew = false;         // a newer version of the game has written it: it is not read
    platform::Ptr<UserData> save;  // empty also when there is no save that can be used
    std::string version;
  };
  platform::Task<Loaded> LoadUserData();
  // What is uploaded from now on holds all that this one does, or the player has given it up. False when that
  // was known.
  bool GoOnFrom(const Loaded& cloud);

  // Both parts must be there.
  static bool ParseUserData(const Texts& map, platform::Ptr<UserData>& save,
                            std::optional<NakamaSessionApi::UserMetadata>& metadata);

  // The save of whoever has linked this account of another platform: "facebook", "googlesign", "applesign".
  platform::Task<std::optional<Texts>> SyncDataWithAuth(std::string userId, std::string provider,
                                                        std::string token, Keys keys = SaveKeys());

  platform::Task<bool> Upload(Texts data);
  using Values = std::map<std::string, platform::JsonValue, std::less<>>;
  platform::Task<std::optional<Values>> FilterUsers(int limit, int offset);

 protected:
  void OnWake() override;

 private:
  static Keys SaveKeys() { return {std::string(SAVE_UPLOAD_KEY), std::string(SAVE_METADATA_KEY)}; }

  void AddSeen(std::string version);

  Keys seen_;  // the latest versions, also the device's own ones that the backend has not answered yet
};

}  // namespace Vestra
