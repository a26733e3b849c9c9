/*
 * Keeps a list of the voices that a source has started and hands its settings on to them. Play and
 * PlayOnce both go through Start, which adds a voice; each setter stores its value and calls
 * Follow, so sounding voices change at once.
 */
#include "platform/sound/audio_source.h"

#include <algorithm>

#include "platform/object/described.h"

namespace platform {

DESCRIBE(AudioSource) {
  BASE(Component);
  FIELDS(clip, volume, mute, loop, playOnEnable, maxDistance, group);
  OPERATIONS(Play, Stop);
}

void AudioSource::OnEnable() {
  if (playOnEnable) Play();
}

void AudioSource::Play() {
  // Only the voices of its own clip end here, and they do so even when there is no clip to start.
  for (const Sounding& sounding : sounding_) {
    if (sounding.isOwn) sounding.voice->Stop();
  }
  if (clip) Start(*clip, 1, true);
}

void AudioSource::PlayOnce(SoundClip& once, float gain) { Start(once, gain, false); }

void AudioSource::Start(SoundClip& sound, float gain, bool isOwn) {
  if (!IsActive()) return;
  // Ended voices are dropped here, which keeps the list from growing with every sound.
  std::erase_if(sounding_, [](const Sounding& sounding) { return !sounding.voice->IsPlaying(); });
  sounding_.push_back({Voice::Play(sound), gain, isOwn});
  // The new voice gets its volume, loop and group right away.
  Follow();
}

void AudioSource::Stop() {
  for (const Sounding& sounding : sounding_) sounding.voice->Stop();
  sounding_.clear();
}

bool AudioSource::IsPlaying() const {
  return std::ranges::any_of(sounding_, [](const Sounding& sounding) { return sounding.voice->IsPlaying(); });
}

void AudioSource::Follow() {
  for (const auto& [voice, gain, isOwn] : sounding_) {
    // The gain of the single playing stays apart from the volume, so a later change keeps their
    // ratio: 0.5 at volume 0.8 gives 0.4.
    voice->gain = gain * volume;
    voice->muted = mute;
    voice->loop = loop;
    voice->reach = maxDistance;
    voice->group = group;
    voice->place = Object();
  }
}

void AudioSource::SetVolume(float value) {
  volume = value;
  Follow();
}
void AudioSource::SetMuted(bool value) {
  mute = value;
  Follow();
}
void AudioSource::SetLoop(bool value) {
  loop = value;
  Follow();
}
void AudioSource::SetMaxDistance(float value) {
  maxDistance = value;
  Follow();
}
void AudioSource::SetGroup(std::string value) {
  group = std::move(value);
  Follow();
}

}  // namespace platform
