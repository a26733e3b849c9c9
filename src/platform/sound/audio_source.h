#pragma once

#include <vector>

#include "platform/object/enum.h"
#include "platform/scenes/component.h"
#include "platform/sound/voice.h"

namespace platform {

// Sounds that come from an object. A disabled one, or one on an inactive object, plays nothing and forgets
// what it played; with playOnEnable its own clip begins anew each time it is switched on.
class AudioSource final : public Component {
 public:
  static void Describe(Description<AudioSource>);

  void Play();                                     // its own clip, in place of its last playing
  void PlayOnce(SoundClip& clip, float gain = 1);  // over what already sounds
  void Stop();
  bool IsPlaying() const;

  const Ptr<SoundClip>& Clip() const { return clip; }
  void SetClip(Ptr<SoundClip> value) { clip = std::move(value); }
  float Volume() const { return volume; }
  void SetVolume(float value);
  void SetMuted(bool value);  // it goes on unheard
  bool Loops() const { return loop; }
  void SetLoop(bool value);          // also of what it plays already
  void SetMaxDistance(float value);  // from the listener; 0: heard everywhere
  const std::string& Group() const { return group; }
  void SetGroup(std::string value);  // of the mixer

 private:
  struct Sounding {
    Ptr<Voice> voice;
    float gain;
    bool isOwn;  // the clip of the source, not one played once
  };

  void OnEnable() override;
  void OnDisable() override { Stop(); }
  void Start(SoundClip& clip, float gain, bool isOwn);
  void Follow();  // the voices take over its settings

  Ptr<SoundClip> clip;
  float volume = 1;
  bool mute = false, loop = false, playOnEnable = false;
  float maxDistance = 0;
  std::string group;

  std::vector<Sounding> sounding_;
};

}  // namespace platform
