#pragma once

#include <optional>

#include "platform/data/json_object.h"
#include "platform/stream/event.h"

namespace Ostrel {

// What the player has switched on and off. The server keeps it.
class ClientSettings final : public platform::Counted {
 public:
  explicit ClientSettings(const std::optional<platform::JsonObject>& profile);

  platform::Event<bool> OnMusicChange, OnSoundChange, OnSuperBucksConfirmationChange;

  bool Music() const { return music; }
  void SetMusic(bool on) { Set(music, on, OnMusicChange); }
  bool Sound() const { return sound; }
  void SetSound(bool on) { Set(sound, on, OnSoundChange); }
  bool SuperBucksConfirmation() const { return superBucksConfirmation; }  // before diamonds are spent
  void SetSuperBucksConfirmation(bool on) { Set(superBucksConfirmation, on, OnSuperBucksConfirmationChange); }

  void Save() const;
  std::string ToString() const;

 private:
  void Set(bool& setting, bool on, platform::Event<bool>& changed);

  bool music = true, sound = true, superBucksConfirmation = false;
  int quality = 0;
};

ClientSettings& TheClientSettings();

}  // namespace Ostrel
