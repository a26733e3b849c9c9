#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/counted.h"

namespace platform {

// A sound in memory, shared by all who play it.
class SoundClip final : public Counted {
 public:
  // "Audio/Data/coin" is content/sounds/Audio/Data/coin.ogg or .wav, else the recipe "coin" of
  // content/sounds.json. Empty, with one warning, when there is none.
  static Ptr<SoundClip> Load(std::string_view path);
  static bool Exists(std::string_view path);
  // Writes the sound of a recipe on another thread, so that a later Load takes no time: music is long.
  static void Prepare(std::string_view path);

  // From numbers between -1 and 1, kSamplesPerSecond of them for each second.
  static constexpr int kSamplesPerSecond = 44100;
  static Ptr<SoundClip> Make(std::string name, const std::vector<float>& samples);

  SoundClip(std::string name, void* data, float length)
      : name_(std::move(name)), data_(data), length_(length) {}
  ~SoundClip() override;

  const std::string& Name() const { return name_; }
  float Length() const { return length_; }  // in seconds
  void* Data() const { return data_; }      // what the device plays

 private:
  std::string name_;
  void* data_;
  float length_;
};

}  // namespace platform
