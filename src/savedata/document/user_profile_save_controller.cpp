#include "savedata/document/user_profile_save_controller.h"

#include "core/codecs/json_util.h"
#include "core/codecs/save_load_tool.h"
#include "core/constants/environment.h"
#include "core/helpers/debug.h"
#include "merge/economy/invalidate.h"
#include "platform/files/free_name.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/waits.h"
#include "platform/scenes/application.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/players_deeds.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "savedata/document/visits_local.h"
#include "savedata/player/settings_local.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view key = "UserData";
constexpr std::string_view readableFile = ".data_cache_readable.bin";
constexpr float secondsOfAutoSave = 600;

KeyValueFile& File() { return SaveFile(Defines::OBSCURED_SAVE_FILE); }
// The latest save that could be read, in a file of its own: it stands in when the other one is damaged.
KeyValueFile& Readable() { return SaveFile(readableFile); }

}  // namespace

UserProfileSaveController::UserProfileSaveController() : deeds_(New<PlayersDeeds>(*userData_)) {
  Instance = *this;
}

void UserProfileSaveController::Initialize() {
  // Whoever hears of these must be done when he returns: the program may be stopped at once.
  Application::OnPause().Add(this, [this](bool paused) {
    if (paused) SaveOncePerFrame();
  });
  Application::OnFocus().Add(this, [this](bool focused) {
    if (!focused) SaveOncePerFrame();
  });
  Application::OnQuit().Add(this, [this] { SaveOncePerFrame(); });
  Every(secondsOfAutoSave, secondsOfAutoSave).Subscribe(this, [this] {
    if (EnableAutoSave) Save(true);
  });
  deeds_->Watch();
  SaveAfterDeeds();
}

// Whatever ends the program then, the boards lose no deed of the player, nor what he has paid for or been
// given, nor a switch that both games share: the city has saved its side already.
void UserProfileSaveController::SaveAfterDeeds() {
  const auto isKeptByCity = [](const Invalidate& change) {
    using enum Invalidate::TargetType;
    return change.targetType == Gold || change.targetType == Jewel || change.targetType == Energy;
  };
  Merge(std::vector<SignalStream>{deeds_->BoardsChanged(), userData_->Exp.Values().Signal(),
                                  userData_->Level.Values().Signal(),
                                  userData_->Settings->OptionBGM.Changes().Signal(),
                                  userData_->Settings->OptionSoundEffect.Changes().Signal(),
                                  Receive<Invalidate>().Filter(isKeptByCity).Signal()})
      .GatherPerFrame()
      .Subscribe(this, [this] {
        if (!EnableAutoSave || isGivenUp_) return;
        Save(false);
        File().FlushSoon();
      });
}

void UserProfileSaveController::SaveOncePerFrame() {
  if (std::exchange(savedInFrame_, FrameNumber()) != FrameNumber()) Save(true);
}

void UserProfileSaveController::Save(bool forced) {
  if (isGivenUp_) return;
  deeds_->Note();
  Save(*userData_, forced);
}

void UserProfileSaveController::SaveBeforeLeaving() {
  if (Instance && Instance->EnableAutoSave) Fence([] { Instance->Save(true); });
}

void UserProfileSaveController::Save(const UserData& userData, bool forced) {
  static std::string text;  // kept: a save is about as long as the one before
  text.clear();
  WriteJson(typeOf<UserData>, &userData, text);
  Save(text, forced);
}

void UserProfileSaveController::Save(std::string_view json, bool forced) {
  if (forced) {
    SaveLoadTool::SaveES3(key, json);
  } else {
    File().Set(key, json);
  }
}

Ptr<UserData> UserProfileSaveController::Load(bool init) {
  auto userData = LoadStored();
  if (!init) return userData;
  if (!userData) userData = InitUserData();
  // A fault in here costs what was to be mended, never the start of the game.
  Fence([&] { userData->OnDeserializedAdditional(); });
  userData->Init();
  userData->StartRestorePurchase();
  return userData;
}

Ptr<UserData> UserProfileSaveController::LoadStored() {
  if (!ExistSaveData()) return InitUserData();
  const std::string stored = File().GetText(key);
  if (auto userData = Load(stored)) {
    Readable().Set(key, stored);
    Fence([] { Readable().Flush(); });
    return userData;
  }
  WriteFile(FreeFileName(File().Path() + ".unreadable"), stored);  // it may be mended
  File().Delete(key);
  if (Readable().GetText(key) == stored) Readable().Clear();
  const bool hasOther = ExistSaveData();
  Fence([] { File().Flush(); });  // else the next start would begin with the same one
  return hasOther ? LoadStored() : nullptr;
}

Ptr<UserData> UserProfileSaveController::Load(std::string_view json) {
  try {
    std::string text(json);
    ObscuredUtils::ParseFakeValueToValue(text);
    return ObscuredUtils::DeserializeObject<Ptr<UserData>>(text);
  } catch (const std::exception& error) {
    LogWarning("UserData Json Load Error : {}", error.what());
    return nullptr;
  }
}

Ptr<UserData> UserProfileSaveController::InitUserData() { return Load("{}"); }

bool UserProfileSaveController::ExistSaveData() {
  if (!File().Has(key) && Readable().Has(key)) File().Set(key, Readable().GetText(key));
  return File().Has(key);
}

void UserProfileSaveController::ClearSave() {
  if (Instance) Instance->isGivenUp_ = true;
  for (KeyValueFile* file : {&File(), &Readable()}) {
    file->Clear();
    file->Flush();
  }
}

void UserProfileSaveController::PutSaveAside() {
  WriteFile(FreeFileName(File().Path() + ".former"), File().GetText(key));
  ClearSave();
}

void UserProfileSaveController::DeleteAll() {
  Preferences().Clear();
  Preferences().Flush();
  ClearSave();
}

int UserProfileSaveController::GetSaveUserDataVersion() {
  const std::string stored = File().GetText(key);
  if (stored.empty()) return 0;
  const std::optional<int> version = DataVersionOf(stored);
  if (!version) Debug::LogErrorFormat("UserData(DataFormatVersion) Json Load Error : {}", stored);
  return version.value_or(0);
}

std::optional<int> UserProfileSaveController::DataVersionOf(std::string_view json) {
  try {
    const JsonObject save = JsonObject::Parse(json);
    const JsonValue* const version = save.Find("DataVersion");
    return version ? FromJson<int>(version->ToJson()) : 0;
  } catch (const std::exception&) {
    return {};
  }
}

void StoreEverywhere() {
  UserProfileSaveController::Instance->Save(true);
  if (const auto cloud = UserProfileSaveServerController::Instance) cloud->RequestAsync();
}

void SaveEverywhere() {
  if (const auto save = UserData::Instance) save->Visits->NoteDeed();
  StoreEverywhere();
}

}  // namespace Vestra
