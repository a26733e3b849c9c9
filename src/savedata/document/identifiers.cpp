/*
 * Keeps who the player, his guild and his device are. Setting the player's identifier writes it to
 * the save file, tells the receivers of UserIdUpdate and names him to telemetry; another player
 * first loses the guild. Of the guild only a mark goes to the preferences.
 */
#include "savedata/document/identifiers.h"

#include "core/constants/environment.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

void UidController::UserIdUpdate::Publish() { platform::Publish(UserIdUpdate()); }

Stream<Nothing> UidController::UserIdUpdate::Receive() {
  return platform::Receive<UserIdUpdate>().GatherPerFrame();
}

void UidController::Init() {
  const KeyValueFile& file = SaveFile(Defines::OBSCURED_SAVE_FILE);
  if (file.Has(Key)) Id = file.GetText(Key);
  InitId(Id);
}

void UidController::SetId(std::string id) {
  if (id != Id) {  // another player is in another guild, or in none
    GuildIdController::Instance->SetId("");
    GuildIdController::Instance->SetLogo(0);
  }
  Id = std::move(id);
  KeyValueFile& file = SaveFile(Defines::OBSCURED_SAVE_FILE);
  file.Set(Key, Id);
  file.Flush();
  // Published after the write, so that receivers find the new identifier both in Id and in the
  // file.
  UserIdUpdate::Publish();
  InitId(Id);
}

void UidController::InitId(const std::string& id) {
  const Ref<Services> services = Services::Instance();
  // Init comes here with an empty Id when the file holds none.
  if (id.empty() || !services) return;
  services->telemetry->SetCrashUser(id);
  services->telemetry->SetFirebaseUser(id);
}

void GuildIdController::Init() {
  Id.clear();
  Logo = 0;
  IsGuildJoined = Preferences().GetText(Key) == "1";
}

void GuildIdController::SetId(std::string id) {
  Id = std::move(id);
  ReactiveId.Set(Id);
  // Leaving a guild ends here: the mark stays "1" and IsGuildJoined is not taken back.
  if (Id.empty()) return;
  Preferences().Set(Key, std::string_view("1"));
  Preferences().Flush();
  IsGuildJoined = true;
}

void GuildIdController::SetLogo(int logo) {
  Logo = logo;
  ReactiveLogo.Set(logo);
}

void DeviceIdController::Init() { DeviceId = Defines::GetUniqueIdentifier(); }

}  // namespace Vestra
