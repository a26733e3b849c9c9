#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/sound/sound_clip.h"

namespace platform {

// One sounding of a clip. Its time is that of the frames, whether a device is there or not.
class Voice final : public Counted {
 public:
  // Takes as long as several frames: a program does it before its first one, or else its first sound will.
  static void OpenLoudspeaker();
  static void PlayUnheard();  // instead
  // Begins at the end of this frame; until then everything about it can still be set.
  static Ptr<Voice> Play(SoundClip& clip);
  static void StopAll();
  static void PauseAll(bool pause);  // while the program is in the background

  bool IsPlaying() const { return isPlaying_; }
  void Stop();

  float gain = 1;
  bool loop = false;  // may change while it plays: it then ends with its round, or goes on
  bool muted = false;
  std::string group;       // of the mixer
  Ref<SceneObject> place;  // where it comes from; with a reach it fades away towards it
  float reach = 0;

  explicit Voice(SoundClip& clip) : clip_(clip) {}

 private:
  friend class Voices;
  void Step();
  void Sound();
  void GoOnAnew();  // music does, on another device; a short sound is over
  float Loudness() const;

  Ptr<SoundClip> clip_;
  bool isPlaying_ = true;
  double endsAt_ = -1;  // of this round; below 0 before its first
  int channel_ = -1;
  bool loopsOnChannel_ = false;
  float shownLoudness_ = -1;
};

// Where the ears are: the map camera's object. Without one everything is near.
void SetListener(const Ref<SceneObject>& listener);

}  // namespace platform
