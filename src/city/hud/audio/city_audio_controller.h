#pragma once

#include <map>
#include <set>

#include "city/hud/audio/audio_clip_type.h"
#include "city/hud/audio/audio_list.h"
#include "core/results/singletons.h"
#include "platform/loop/task.h"

namespace platform {
class AudioSource;
class JsonObject;
class SoundClip;
}  // namespace platform

namespace Ostrel {

class AssetLoadRequestsBarrier;
class Entity;
enum class AwardType;

// All that the city sounds like: effects, music and the noise of its streets. What cannot be played is
// dropped without a word.
class CityAudioController final : public Vestra::SingletonBehaviour<CityAudioController> {
 public:
  static void Describe(platform::Description<CityAudioController>);
  static constexpr float TIME_BETWEEN_TRACKS = 5;

  CityAudioController();
  ~CityAudioController() override;
  platform::Task<> Init();
  bool IsInitialized = false;

  // --- Effects
  void PlaySound(AudioClipType type, platform::Ref<platform::AudioSource> externalSource = {});
  void PlaySoundForced(AudioClipType type,
                       platform::Ref<platform::AudioSource> externalSource = {});  // whatever is switched off
  void PlayExactSound(AudioClipType type, const std::string& soundName);
  void PlayToggleSound(bool value);
  void CollectItem(AwardType type, int param);  // the change of a balance, or the id of an item

  void SetSoundListEnabled(AudioClipType type, bool value) { soundsListEnabled[type] = value; }
  bool IsSoundListEnabled(AudioClipType type) const;
  AudioList* GetAudioList(AudioClipType type);  // null when it has none
  bool GetSoundList(AudioClipType type, AudioList& audioList);

  // --- Ambience
  void SetupAmbient(Entity& picked);  // a few finished buildings make noises of their own
  void FadeAmbient();                 // for a journey,
  void RestoreAmbient();              // and on arrival
  void DestroySoundMap();

 private:
  void OnUpdate() override;

  platform::Task<> LoadResources();
  void ReadSoundList(AudioClipType type, const platform::JsonObject& entry, AssetLoadRequestsBarrier& loads);
  void RequestClip(const std::string& name, AssetLoadRequestsBarrier& loads);
  void Play(const AudioList& list, const std::string& soundName, platform::Ref<platform::AudioSource> source);
  platform::Ref<platform::AudioSource> FreeSource();
  platform::Task<> PlayNextTrack();

  void OnMusicChange(bool on);
  void OnSoundChange(bool on);
  void OnZoomChange(float zoom);
  void SetWindowOpened(bool opened);
  void ChangeSnapshot(float seconds);

  platform::Ptr<platform::Template> AmbientSoundMap;
  std::vector<std::string> BackgroundMusicThemes;
  std::string SfxGroup, SilenceSnapshot, GameSnapshot, WindowSnapshot;
  platform::Ref<platform::AudioSource> MusicPlayer;

  std::map<AudioClipType, AudioList> sounds;
  std::map<AudioClipType, bool> soundsListEnabled;                       // on, unless it is named
  std::map<std::string, platform::Ptr<platform::SoundClip>> audioClips;  // empty while it is on its way
  std::vector<platform::Ref<platform::AudioSource>> audioSources;
  std::map<std::string, long> lastFrames_;  // in which each clip began on one of them
  platform::Ref<platform::SceneObject> sourcesObject_, soundMap_;
  platform::Ptr<platform::Job> track_;
  std::size_t currentTrackIndex = 0;
  bool canPlayNextTrack = false, fadeInActive = false, isLocationLoading = false, isWindowOpened = false;
};

}  // namespace Ostrel
