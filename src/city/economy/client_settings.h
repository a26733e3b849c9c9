#pragma once

#include <optional>

#include "platform/data/json_object.h"
#include "platform/stream/event.h"
#include "platform/stream/property.h"

namespace Ostrel {

// What the player has switched on and off. The server keeps it.
class ClientSettings final : public platform::Counted {
 public:
  explicit ClientSettings(const std::optional<platform::JsonObject>& profile);

  platform::Event<bool> OnMusicChange, OnSoundChange, OnSuperBucksConfirmationChange;

  // Setting one saves it and tells everybody, also when it stays as it was.
  bool Music() const { return music.Get(); }
  void SetMusic(bool on) { music.SetAndTell(on); }
  bool Sound() const { return sound.Get(); }
  void SetSound(bool on) { sound.SetAndTell(on); }
  bool SuperBucksConfirmation() const { return superBucksConfirmation.Get(); }  // before diamonds are spent
  void SetSuperBucksConfirmation(bool on) { superBucksConfirmation.SetAndTell(on); }

  // For the garden's settings, which show the same two switches.
  platform::Property<bool> ShareMusic() const { return music.Share(); }
  platform::Property<bool> ShareSound() const { return sound.Share(); }

  void Save() const;
  std::string ToString() const;

 private:
  platform::Property<bool> music{true}, sound{true}, superBucksConfirmation{false};
  int quality = 0;
};

ClientSettings& TheClientSettings();

}  // namespace Ostrel
