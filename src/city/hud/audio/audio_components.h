#pragma once

#include <vector>

#include "city/hud/audio/audio_clip_type.h"
#include "platform/scenes/component.h"

namespace platform {
class AudioSource;
class InputField;
}  // namespace platform

namespace Ostrel {

// Plays the sounds of something on the map, from where that stands.
class AudioEmitter final : public platform::Component {
 public:
  static void Describe(platform::Description<AudioEmitter>);
  static AudioEmitter& CreateAndAttach(platform::SceneObject& parent);

  platform::Ref<platform::AudioSource> Play(AudioClipType type,
                                            bool loop);  // empty when all its sources are busy
  platform::Ref<platform::AudioSource> Loop(AudioClipType type) { return Play(type, true); }
  void LoopWithInterval(AudioClipType type, float seconds, float delta = 0);  // first after one period
  void Stop();

 private:
  void OnWake() override;
  void OnUpdate() override;
  void BeginPeriod();

  std::vector<platform::Ref<platform::AudioSource>> list;
  bool loopActive = false;
  float loopTimer = 0, loopSeconds = 0, loopRandomDelta = 0;
  AudioClipType loopType = AudioClipType::None;
};

class ButtonSound final : public platform::Component {
 public:
  static void Describe(platform::Description<ButtonSound>);
  AudioClipType ClickSound = AudioClipType::GenericClick;

 private:
  void OnStart() override;
};

// Heard also with the sound off, as the switch of the sound itself must be.
class ToggleSound final : public platform::Component {
 public:
  static void Describe(platform::Description<ToggleSound>);

 private:
  void OnStart() override;

  AudioClipType CheckSound = AudioClipType::SettingsCheck, UncheckSound = AudioClipType::SettingsUncheck;
};

// What is heard when the effect of its object appears.
class ParticleSound final : public platform::Component {
 public:
  static void Describe(platform::Description<ParticleSound>);
  AudioClipType soundType = AudioClipType::None;
};

// The keys of a text field click for as long as this is kept.
class AudioInputField final : public platform::Counted {
 public:
  explicit AudioInputField(platform::InputField& field);
  void Remove();  // with all other listeners of the field

 private:
  void OnValueChanged();

  platform::Ref<platform::InputField> field;
  int caretPos = 0;
};

}  // namespace Ostrel
