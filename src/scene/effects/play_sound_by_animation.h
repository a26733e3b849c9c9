#pragma once

#include <map>

#include "platform/shapes/collider.h"
#include "ui/sound/sounds.h"

namespace Vestra {

// A voice, else a music, else an effect.
struct PlaySound {
  static void Describe(platform::Description<PlaySound>);

  void Play() const;
  void Stop() const;  // a voice speaks to its end

  SFX _Sfx{};
  BGM _BGM{};
  VoiceSound _Voice{};
};

// The sounds that belong to the movements of a character, by the names of their triggers. They are heard only
// while the camera sees the character.
class PlaySoundByAnimation final : public platform::Component {
 public:
  static void Describe(platform::Description<PlaySoundByAnimation>);

  void TriggerSound(std::string_view trigger) { PlaySound(trigger, true); }
  void PlaySound(std::string_view trigger, bool onOff);

 private:
  void OnWake() override;
  void OnFixedStep() override;

  std::map<std::string, Vestra::PlaySound, std::less<>> _playSoundDictionary;
  platform::Ref<platform::Collider> Collider2D;
  bool _canPlay = false;
};

}  // namespace Vestra
