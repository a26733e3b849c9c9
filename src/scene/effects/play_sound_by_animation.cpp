/*
 * Plays and stops the sounds that content assigns to animation triggers. Each fixed step tests
 * whether the main camera sees the collider found on waking, and a trigger then acts by that
 * stored answer. A change of visibility thus takes effect with the next fixed step, not at once.
 */
#include "scene/effects/play_sound_by_animation.h"

#include "platform/object/described.h"
#include "scene/helpers/visibility.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlaySound) { FIELDS(_Sfx, _BGM, _Voice); }
DESCRIBE(PlaySoundByAnimation) {
  BASE(Component);
  FIELD(_playSoundDictionary).Named("sounds");
}

void PlaySound::Play() const {
  const Ref<GameSoundController> sounds = GameSoundController::Instance;
  if (!sounds) return;
  if (_Voice != VoiceSound::None) return sounds->PlayVoice(_Voice);
  if (_BGM != BGM::None) return sounds->PlayBGM(_BGM);
  // The effect is the fallback and is not compared with a none value: an entry without any sound
  // still gets here with the default SFX.
  sounds->PlaySfx(_Sfx);
}

void PlaySound::Stop() const {
  const Ref<GameSoundController> sounds = GameSoundController::Instance;
  if (!sounds) return;
  if (_BGM != BGM::None) return sounds->PlayBGM();
  sounds->StopSfx(_Sfx);
}

void PlaySoundByAnimation::OnWake() { Collider2D = Object().Find<Collider>(); }

void PlaySoundByAnimation::OnFixedStep() {
  const Ref<Camera> camera = Camera::Main();
  // Without a collider or a main camera the last answer stays, which is false until the first
  // test.
  if (Collider2D && camera) _canPlay = AppCommonUtils::CheckVisible(*camera, *Collider2D);
}

void PlaySoundByAnimation::PlaySound(std::string_view trigger, bool onOff) {
  const auto found = _playSoundDictionary.find(trigger);
  if (found == _playSoundDictionary.end() || !_canPlay) return;
  onOff ? found->second.Play() : found->second.Stop();
}

}  // namespace Vestra
