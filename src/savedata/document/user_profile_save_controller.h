#pragma once

#include <optional>
#include <string>

#include "platform/container/container.h"

namespace Vestra {

class PlayersDeeds;
class UserData;

// The device's copy of the save. It writes the live one when the program loses the player's attention, every
// ten minutes, and, without holding up the frame, after each deed on a board and whenever coins or diamonds
// come or go.
class UserProfileSaveController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<UserProfileSaveController> Instance;  // the latest

  UserProfileSaveController();
  void Initialize() override;
  PlayersDeeds& Deeds() const { return *deeds_; }

  bool EnableAutoSave = true;  // of the ten minutes and the deeds; off in the background
  // One that is not forced reaches the disk with the next that is.
  void Save(bool forced);
  // Before the game's scene goes. In the background nothing was played since the last save.
  static void SaveBeforeLeaving();

  static void Save(const UserData& userData, bool forced);
  static void Save(std::string_view json, bool forced);

  // Without a save there is a fresh one. One that can't be read is put aside, and the latest that could be
  // read takes its place; none when there is no such. With init it becomes the live save, and there always is
  // one.
  static platform::Ptr<UserData> Load(bool init);
  static platform::Ptr<UserData> Load(std::string_view json);  // none when it can't be read
  static platform::Ptr<UserData> Load(const char* json) {
    return Load(std::string_view(json));
  }  // is no bool
  static platform::Ptr<UserData> InitUserData();

  static bool ExistSaveData();
  static void ClearSave();              // with the player's identifiers; the live one is not written any more
  static void PutSaveAside();           // the same, but a copy stays beside it
  static void DeleteAll();              // and with the device's preferences
  static int GetSaveUserDataVersion();  // 0 when there is none
  // Also of a save whose other members can't be read.
  static std::optional<int> DataVersionOf(std::string_view json);

 private:
  static platform::Ptr<UserData> LoadStored();
  void SaveOncePerFrame();
  void SaveAfterDeeds();

  platform::Need<UserData> userData_;
  platform::Ptr<PlayersDeeds> deeds_;
  long savedInFrame_ = -1;
  bool isGivenUp_ = false;
};

// The live save: on the device now, in the cloud soon.
void StoreEverywhere();
void SaveEverywhere();  // what the player has just done

}  // namespace Vestra
