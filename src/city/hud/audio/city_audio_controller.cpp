/*
 * Plays the effects, the music and the ambience of the city. Init loads the sound description with
 * its clips, then listens to the settings, the zoom of the map and the windows. An effect goes
 * from its type to an AudioList, which names a clip and its volume, and on to the caller's source
 * or one from a pool. Music runs as one task per track, which ends by raising canPlayNextTrack for
 * OnUpdate to start the next. Two flags, for a journey and for an open window, choose the mixer
 * snapshot.
 */
#include "city/hud/audio/city_audio_controller.h"

#include "city/config/languages/localization.h"
#include "city/economy/client_settings.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/audio/audio_components.h"
#include "city/hud/map_places.h"
#include "city/hud/ui_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/loading/loader_behaviour.h"
#include "city/windows/loading/loader_manager.h"
#include "city/windows/window_manager.h"
#include "core/constants/city_game.h"
#include "core/resources/resources_manager.h"
#include "platform/content/content.h"
#include "platform/data/json_object.h"
#include "platform/draw/world/camera.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/sound/audio_source.h"
#include "platform/sound/mixer.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;

namespace {

using enum AudioClipType;

// The sign tells spending from gaining: money at -50 gives SpendMoney, at 50 LootMoney. Cash
// sounds the same both ways, and energy is silent unless it grows.
AudioClipType CollectSoundOf(AwardType type, int param) {
  switch (type) {
    case AwardType::money:
      return param < 0 ? SpendMoney : LootMoney;
    case AwardType::material:
      return param < 0 ? BuildingLoad : GenericResourceLoot;
    case AwardType::experience:
      return LootXP;
    case AwardType::cash:
      return SpendSuperbucks;
    case AwardType::energy:
    case AwardType::expedition_energy:
    case AwardType::protectEnergy:
      return param > 0 ? LootEnergy : None;
    case AwardType::item:
      return param == ItemID::STAR_ITEM    ? LootPopularity
             : param == ItemID::HEART_ITEM ? LootLoveHeart
                                           : LootItem;
    case AwardType::needItem:
    case AwardType::collection_score:
      return GenericResourceLoot;
    default:
      return None;
  }
}

struct AmbientBuilding {
  int entityId;
  AudioClipType sound;
  float interval = 0;  // none: without a pause
};

constexpr AmbientBuilding ambientBuildings[] = {{EntityID::AIRPORT, Airport},
                                                {EntityID::SKI, SkiElevator},
                                                {EntityID::WATER_BIKE, JetSkiLoop},
                                                {EntityID::PORT_ID, Seaport},
                                                {EntityID::NESSY_ID, LochnessRoar, 4}};

}  // namespace

DESCRIBE(CityAudioController) {
  BASE(Component);
  FIELDS(AmbientSoundMap, BackgroundMusicThemes, SfxGroup, SilenceSnapshot, GameSnapshot, WindowSnapshot,
         MusicPlayer);
}

CityAudioController::CityAudioController() = default;
CityAudioController::~CityAudioController() = default;

// --- The start

Task<> CityAudioController::Init() {
  // This is the theme PlayNextTrack will load first, as currentTrackIndex starts at 0.
  if (!BackgroundMusicThemes.empty()) SoundClip::Prepare(BackgroundMusicThemes.front());
  co_await LoadResources();

  ClientSettings& settings = TheClientSettings();
  // The listeners hear only later changes, so the present settings are applied by hand. This comes
  // after LoadResources because OnSoundChange needs the soundMap_ made there.
  OnMusicChange(settings.Music());
  settings.OnMusicChange.Add(this, &CityAudioController::OnMusicChange);
  OnSoundChange(settings.Sound());
  settings.OnSoundChange.Add(this, &CityAudioController::OnSoundChange);
  MapZoomChanges().Add(this, &CityAudioController::OnZoomChange);

  WindowManager& windows = TheWindows();
  windows.OnWindowOpened.Add(this, [this] { SetWindowOpened(true); });
  windows.OnLastWindowClosed.Add(this, [this] { SetWindowOpened(false); });
  sourcesObject_ = SceneObject::Make("SFXAudioSources", &MapCamera().Object());
}

Task<> CityAudioController::LoadResources() {
  Log("AudioController: LoadResources: request");
  Log("[bundle progress] AUDIO");
  TheLoader().FireDownloadingTitleChanged(Localization::Loc("#MOBILE_DOWNLOADING #MOBILE_DOWNLOADING_AUDIO"));
  const std::optional<std::string> text = ReadContent(Format("{}.json", Consts::AUDIO_SOUND_DATA));
  // Without the description IsInitialized stays false and PlaySound plays nothing, but Init goes
  // on, so there can still be music.
  if (!text) {
    Logger::LogError(LogType::Assets, "AudioController: LoadResources: description is not found");
    co_return;
  }
  Log("AudioController: LoadResources: asset length: {}", text->size());

  // Gathers the clip requests of all lists, so they are waited for together and not one after
  // another.
  const auto loads = New<AssetLoadRequestsBarrier>();
  const JsonObject description = JsonObject::Parse(*text);
  for (const auto& [key, entry] : description) {
    // Keys that are no AudioClipType are skipped.
    if (AudioClipType type; FromName(key, type)) ReadSoundList(type, entry.AsObject(), *loads);
  }
  co_await *loads;
  soundMap_ = Instantiate(*AmbientSoundMap, &Object());
  IsInitialized = true;
}

void CityAudioController::ReadSoundList(AudioClipType type, const JsonObject& entry,
                                        AssetLoadRequestsBarrier& loads) {
  SetSoundListEnabled(type, entry.GetInt("enabled", 1) > 0);
  const JsonObject data = entry.GetObject("data").value_or(JsonObject());
  // Such a list never gets into sounds and requests no clips. Switching it on later with
  // SetSoundListEnabled does not load it.
  if (!IsSoundListEnabled(type) || data.IsEmpty()) return;

  AudioList& list = sounds[type];
  list.Distance = entry.GetInt("distance", 0);
  for (const auto& [name, volume] : data) {
    // A volume below 1 percent leaves the variant out, and its clip is not requested for this
    // list.
    if (volume.ToInt() < 1) continue;
    RequestClip(name, loads);
    list.AddSound(name, volume.ToInt());
  }
  list.UpdateEnabledList();
}

void CityAudioController::RequestClip(const std::string& name, AssetLoadRequestsBarrier& loads) {
  // The empty entry marks the clip as requested, so one that several lists name is loaded once.
  if (!audioClips.try_emplace(name).second) return;
  const auto keep = [this, name](const Ptr<SoundClip>& clip) {
    // A failed load leaves the entry null, which Play passes over in silence; the other clips are
    // not affected.
    if (!clip) LogError("AudioController: LoadResources: failed to load audio clip: {}", name);
    audioClips[name] = clip;
  };
  const std::string path = std::string(Consts::AUDIO_RESOURCES) + name;
  SoundClip::Prepare(path);
  loads.Add(*ResourcesManager::Instance->LoadAssetAsync<SoundClip>(path, {this, keep}));
}

// --- Effects

bool CityAudioController::IsSoundListEnabled(AudioClipType type) const {
  const auto found = soundsListEnabled.find(type);
  return found == soundsListEnabled.end() || found->second;
}

AudioList* CityAudioController::GetAudioList(AudioClipType type) {
  const auto found = sounds.find(type);
  return found == sounds.end() ? nullptr : &found->second;
}

// Hands out a copy, empty if there is no list, so changes to it do not reach the stored one.
bool CityAudioController::GetSoundList(AudioClipType type, AudioList& audioList) {
  const AudioList* found = GetAudioList(type);
  audioList = found ? *found : AudioList();
  return found;
}

void CityAudioController::PlaySound(AudioClipType type, Ref<AudioSource> externalSource) {
  const Ref<ProfileController> profile = ProfileController::Instance;  // it ends before the last window
  if (IsInitialized && profile && IsSoundListEnabled(type) && profile->ClientSettings->Sound())
    PlaySoundForced(type, externalSource);
}

// Skips the checks of PlaySound but still needs a list: a type that the description switches off
// has none and stays silent.
void CityAudioController::PlaySoundForced(AudioClipType type, Ref<AudioSource> externalSource) {
  if (AudioList* list = GetAudioList(type)) Play(*list, list->GetRandomSoundName(), externalSource);
}

void CityAudioController::PlayExactSound(AudioClipType type, const std::string& soundName) {
  if (const AudioList* list = GetAudioList(type)) Play(*list, soundName, {});
}

void CityAudioController::PlayToggleSound(bool value) { PlaySound(value ? SettingsCheck : SettingsUncheck); }

void CityAudioController::CollectItem(AwardType type, int param) { PlaySound(CollectSoundOf(type, param)); }

// The rule of one start per frame goes by clip name and holds for pooled sources only. Two
// variants of one type may begin in the same frame, the same clip may not, and a source from the
// caller is exempt.
void CityAudioController::Play(const AudioList& list, const std::string& soundName, Ref<AudioSource> source) {
  const auto clip = audioClips.find(soundName);
  if (clip == audioClips.end() || !clip->second) return;
  // What comes by the dozen, like the tiles of a shop, would sound a dozen times as loud.
  if (!source && std::exchange(lastFrames_[soundName], FrameNumber()) == FrameNumber()) return;
  if (!source) source = FreeSource();
  if (!source || !source->IsActive()) return;
  if (list.Distance > 0) source->SetMaxDistance(list.Distance);
  Log("Play Sound: {}", soundName);
  source->PlayOnce(*clip->second, list.GetVolume(soundName));
}

// Takes the first idle source and adds one only when none is free, so the pool grows to what
// sounds at once and does not shrink. There is no source until Init has made sourcesObject_, or
// while that is inactive.
Ref<AudioSource> CityAudioController::FreeSource() {
  if (!sourcesObject_ || !sourcesObject_->IsActive()) return {};
  for (const Ref<AudioSource>& source : audioSources) {
    if (source->IsActive() && !source->IsPlaying()) return source;
  }
  AudioSource& source = sourcesObject_->Add<AudioSource>();
  source.SetGroup(SfxGroup);
  return audioSources.emplace_back(source);
}

// --- Music

void CityAudioController::OnMusicChange(bool on) {
  // Switched on during the pause between two tracks, this brings the next one at once; a track
  // still playing is just unmuted.
  if (on && !MusicPlayer->IsPlaying()) canPlayNextTrack = true;
  // Off only mutes: the task of the track runs on, and later tracks follow unheard.
  MusicPlayer->SetMuted(!on);
}

void CityAudioController::OnUpdate() {
  constexpr float fadePerSecond = 0.33f;
  if (std::exchange(canPlayNextTrack, false)) {
    // Left alone, the old task would raise canPlayNextTrack at the end of its pause and cut the
    // new track short.
    if (track_) track_->Stop();  // it may still be sitting out its pause
    track_ = PlayNextTrack().WhileActive(this);
  } else if (fadeInActive) {
    // At 0.33 per second the way from 0 to 1 takes about three seconds.
    MusicPlayer->SetVolume(MoveTowards(MusicPlayer->Volume(), 1, fadePerSecond * FrameStep()));
    fadeInActive = MusicPlayer->Volume() < 1;
  }
}

Task<> CityAudioController::PlayNextTrack() {
  if (BackgroundMusicThemes.empty()) co_return;
  MusicPlayer->SetVolume(0);
  fadeInActive = true;
  // The index only counts up and is wrapped on use: with three themes, 0, 1, 2, 3 give 0, 1, 2, 0.
  // It moves on before the load, so a theme that fails is not the next one tried.
  const std::size_t index = currentTrackIndex++ % BackgroundMusicThemes.size();
  const Ptr<SoundClip> track = SoundClip::Load(BackgroundMusicThemes[index]);
  if (!track) {
    LogError("AudioController: failed: track: {}", index);
    co_return;
  }
  MusicPlayer->SetClip(track);
  MusicPlayer->Play();
  co_await Seconds(track->Length());
  // currentTrackIndex has already moved on, so this prepares the coming theme while the pause
  // runs.
  SoundClip::Prepare(BackgroundMusicThemes[currentTrackIndex % BackgroundMusicThemes.size()]);
  co_await Seconds(TIME_BETWEEN_TRACKS);
  canPlayNextTrack = true;
}

// --- Ambience

void CityAudioController::OnSoundChange(bool on) {
  if (soundMap_) soundMap_->SetActive(on);
}

void CityAudioController::DestroySoundMap() {
  if (soundMap_) soundMap_->Destroy();
}

// From close by one hears the streets, from afar the wind.
void CityAudioController::OnZoomChange(float zoom) {
  // Zoom 1 to 3 becomes 0 to 1, clamped, and the next line smooths both ends. Zoom 1 gives near 0
  // and far -30, zoom 2 gives -7.5 and -15, zoom 3 gives -15 and 0.
  const float t = Clamp01((zoom - 1) / 2);
  const float distance = t * t * (3 - 2 * t);
  Mixer::Main().SetParameter("ambientNear", -15 * distance);
  Mixer::Main().SetParameter("ambientFar", -30 * (1 - distance));
}

void CityAudioController::SetWindowOpened(bool opened) {
  isWindowOpened = opened;
  // During a journey the flag is only remembered; RestoreAmbient then picks the snapshot that fits
  // it.
  if (!isLocationLoading) ChangeSnapshot(0.1f);
}

void CityAudioController::FadeAmbient() {
  isLocationLoading = true;
  ChangeSnapshot(1);
}

void CityAudioController::RestoreAmbient() {
  isLocationLoading = false;
  ChangeSnapshot(1);
}

// A journey outranks an open window, so opening or closing one cannot end the silence early.
void CityAudioController::ChangeSnapshot(float seconds) {
  Mixer::Main().ChangeTo(isLocationLoading ? SilenceSnapshot
                         : isWindowOpened  ? WindowSnapshot
                                           : GameSnapshot,
                         seconds);
}

void CityAudioController::SetupAmbient(Entity& picked) {
  const BuildingEntity* building = picked.As<BuildingEntity>();
  const auto* ambient = std::ranges::find(ambientBuildings, picked.Id(), &AmbientBuilding::entityId);
  // Unlisted entities and unfinished buildings stay quiet. The behaviour is needed too, as the
  // emitter hangs on its view object.
  if (ambient == std::end(ambientBuildings) || !building || !building->IsBuildingFinished() ||
      !picked.EntityBehaviour)
    return;

  AudioEmitter& emitter = AudioEmitter::CreateAndAttach(*picked.EntityBehaviour->EntityView->ViewObject);
  // With an interval of 4 the sound is first heard after 4 seconds and then repeated; without one
  // it loops from the start.
  if (ambient->interval > 0) {
    emitter.LoopWithInterval(ambient->sound, ambient->interval);
  } else {
    emitter.Loop(ambient->sound);
  }
}

}  // namespace Ostrel
