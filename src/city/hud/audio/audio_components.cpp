/*
 * Gives scene objects their sounds, which are played through CityAudioController. An emitter hands
 * the controller one of its own sources, so the sound comes from its object; buttons, toggles and
 * text fields name just a type and leave the source to the controller. An emitter can also repeat
 * a sound on a timer, which OnUpdate counts down.
 */
#include "city/hud/audio/audio_components.h"

#include "city/hud/audio/city_audio_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/sound/audio_source.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(AudioEmitter) { BASE(Component); }

AudioEmitter& AudioEmitter::CreateAndAttach(SceneObject& parent) {
  return *ResourcesManagerExt::InstantiatePrefab<AudioEmitter>(*ResourcesManager::Instance,
                                                               "Prefabs/Audio/AttachedSoundEmitter", &parent);
}

void AudioEmitter::OnWake() { list = Object().FindAllBelow<AudioSource>(Inactive::Include); }

Ref<AudioSource> AudioEmitter::Play(AudioClipType type, bool loop) {
  for (const Ref<AudioSource>& source : list) {
    if (source->IsPlaying()) continue;
    CityAudioController::Instance->PlaySound(type, source);
    // Written on each use because sources are reused: a single sound has to clear the flag that a
    // loop left behind.
    source->SetLoop(loop);
    return source;
  }
  return {};
}

void AudioEmitter::LoopWithInterval(AudioClipType type, float seconds, float delta) {
  loopType = type;
  loopSeconds = seconds;
  loopRandomDelta = delta;
  loopActive = true;
  BeginPeriod();
}

// Ends the repeats only. A sound that has already begun, also one from Loop, is not cut off.
void AudioEmitter::Stop() {
  loopActive = false;
  loopTimer = 0;
}

// With 4 seconds and a delta of 1 the period lasts from 3 to 5 seconds; with the default delta of
// 0 all periods are equal.
void AudioEmitter::BeginPeriod() { loopTimer = loopSeconds + RandomFloat(-loopRandomDelta, loopRandomDelta); }

void AudioEmitter::OnUpdate() {
  if (!loopActive) return;
  if (loopTimer > 0) {
    loopTimer -= FrameStep();
    return;
  }
  // If all sources are busy this turn is skipped, and the next period begins all the same.
  Play(loopType, false);
  BeginPeriod();
}

DESCRIBE(ButtonSound) {
  BASE(Component);
  FIELD(ClickSound);
}

void ButtonSound::OnStart() {
  Object().Find<Button>()->OnClick.Add(this,
                                       [this] { CityAudioController::Instance->PlaySound(ClickSound); });
}

DESCRIBE(ToggleSound) {
  BASE(Component);
  FIELDS(CheckSound, UncheckSound);
}

void ToggleSound::OnStart() {
  Object().Find<Toggle>()->OnValueChanged.Add(this, [this](bool on) {
    CityAudioController::Instance->PlaySoundForced(on ? CheckSound : UncheckSound);
  });
}

DESCRIBE(ParticleSound) {
  BASE(Component);
  FIELD(soundType);
}

AudioInputField::AudioInputField(InputField& field) : field(field) {
  field.OnValueChanged.Add(this, &AudioInputField::OnValueChanged);
}

void AudioInputField::Remove() {
  if (field) field->OnValueChanged.Clear();
}

void AudioInputField::OnValueChanged() {
  // The caret tells erasing from typing: from 5 to 4 is an erase, from 4 to 5, or no move, counts
  // as typing.
  const int before = std::exchange(caretPos, field->CaretPosition());
  CityAudioController::Instance->PlaySound(caretPos < before ? AudioClipType::TextErase
                                                             : AudioClipType::TextType);
}

}  // namespace Ostrel
