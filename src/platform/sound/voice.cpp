/*
 * Keeps all voices in one list and brings them up to date once a frame. Play only adds a voice;
 * its first Step sets the end of the round from the clip's length and starts a channel. From then
 * on game time decides when it ends, so it does so even without a channel. Stop halts the sound at
 * once, but the voice leaves the list in the next frame's step.
 */
#include "platform/sound/voice.h"

#include <algorithm>

#include "platform/loop/frame.h"
#include "platform/sound/mixer.h"
#include "platform/sound/sound_device.h"

namespace platform {

namespace {

Ref<SceneObject>& Listener() {
  static auto& listener = *new Ref<SceneObject>;
  return listener;
}

}  // namespace

// All that are sounding. They begin, end and change their loudness once a frame, after everything has moved.
class Voices {
 public:
  static std::vector<Ptr<Voice>>& All() {
    static auto& all = *MakeForGood([] {
      During(Phase::Draw).Add(Platform(), [] { Step(); });
      return new std::vector<Ptr<Voice>>;
    });
    return all;
  }

 private:
  static void Step() {
    auto& all = All();
    // Stands before the check for an empty list, so that a lost device is looked for even while
    // nothing plays.
    if (internal::FindSoundAgain()) {
      for (const Ptr<Voice>& voice : all) voice->GoOnAnew();
    }
    if (all.empty()) return;
    for (const Ptr<Voice>& voice : all) voice->Step();
    std::erase_if(all, [](const Ptr<Voice>& voice) { return !voice->IsPlaying(); });
  }
};

void SetListener(const Ref<SceneObject>& listener) { Listener() = listener; }

Ptr<Voice> Voice::Play(SoundClip& clip) {
  const auto voice = New<Voice>(clip);
  Voices::All().push_back(voice);
  return voice;
}

void Voice::StopAll() {
  for (const Ptr<Voice>& voice : Voices::All()) voice->Stop();
}

void Voice::OpenLoudspeaker() { internal::OpenSound(true); }
void Voice::PlayUnheard() { internal::OpenSound(false); }
void Voice::PauseAll(bool pause) { internal::PauseSound(pause); }

void Voice::Stop() {
  isPlaying_ = false;
  // Forgets the channel as well, or a second Stop could halt another sound that has got it since.
  if (channel_ >= 0) internal::StopChannel(std::exchange(channel_, -1));
}

void Voice::Step() {
  if (!isPlaying_) return;
  const double now = UnscaledGameTime();
  if (place.Counts() && !place) return Stop();
  if (endsAt_ < 0) {
    endsAt_ = now + clip_->Length();
    return Sound();
  }
  if (now >= endsAt_) {
    // A clip without length must stop here, since adding 0 to endsAt_ would never get past now.
    if (!loop || clip_->Length() <= 0) return Stop();
    while (endsAt_ <= now) endsAt_ += clip_->Length();
    // A channel started without looping has played its one round and must be started again; a
    // looping one goes on by itself.
    if (!loopsOnChannel_) return Sound();
  }
  const float loudness = Loudness();
  if (channel_ >= 0 && loudness != shownLoudness_) internal::SetLoudness(channel_, loudness);
  shownLoudness_ = loudness;
}

void Voice::Sound() {
  if (channel_ >= 0) internal::StopChannel(channel_);
  loopsOnChannel_ = loop;
  shownLoudness_ = Loudness();
  channel_ = internal::StartChannel(clip_->Data(), loop, shownLoudness_);
}

void Voice::GoOnAnew() {
  // Only forgotten, not halted: the number belonged to the closed device and may already be
  // another voice's. A voice that has not begun is left to its first Step.
  channel_ = -1;
  if (isPlaying_ && loop && endsAt_ >= 0) Sound();
}

float Voice::Loudness() const {
  if (muted) return 0;
  const Ref<SceneObject>& listener = Listener();
  float nearness = 1;
  if (reach > 0 && place && listener) {
    // Falls evenly with the distance on the map: with a reach of 10, a place 4 away has 0.6, and
    // beyond 10 it is silent.
    nearness = Clamp01(1 - Distance(place->Position().XY(), listener->Position().XY()) / reach);
  }
  return Clamp01(gain * nearness * Mixer::Main().Gain(group));
}

}  // namespace platform
