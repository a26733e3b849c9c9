#include "platform/sound/sound_device.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <map>
#include <string>

#include "platform/loop/frame.h"
#include "platform/object/errors.h"
#include "platform/sound/sound_clip.h"

namespace platform::internal {

namespace {

constexpr int kChannels = 64;  // sounds at one time; more than anybody can tell apart
constexpr int kBytesPerSecond = SoundClip::kSamplesPerSecond * 2 * static_cast<int>(sizeof(std::int16_t));

void RaiseAll(void*, std::uint8_t* stream, int bytes) {
  auto* const samples = reinterpret_cast<std::int16_t*>(stream);
  std::transform(samples, samples + bytes / 2, samples, Raised);
}

bool Open() {
  if (Mix_OpenAudioDevice(SoundClip::kSamplesPerSecond, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) return false;
  Mix_AllocateChannels(kChannels);
  Mix_SetPostMix(RaiseAll, nullptr);
  return true;
}

bool OpenWith(const std::string& driver) {
  Mix_CloseAudio();
  return SDL_AudioInit(driver.c_str()) == 0 && Open();
}

// Without a loudspeaker everything plays into the void, in the same time.
bool OpenVoid() { return OpenWith("dummy"); }

std::atomic isLost = false;

// Called by the thread that plays. Of the devices that go, only the one in use has a number.
int NoteLoss(void*, SDL_Event* event) {
  if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which != 0)
    isLost = true;
  return 0;
}

// The driver that plays aloud. Any other might take the card away from a sound server that is just starting.
std::string& Driver() {
  static auto& driver = *new std::string;
  return driver;
}

bool IsOpen() {
  static const bool isOpen = [] {
    SDL_InitSubSystem(SDL_INIT_AUDIO);
    SDL_AddEventWatch(NoteLoss, nullptr);
    if (Open()) {
      Driver() = SDL_GetCurrentAudioDriver();
      return true;
    }
    LogWarning("there is no sound: {}", Mix_GetError());
    Driver() = SDL_GetAudioDriver(0);  // that of the desktop's sound server, which may start after the game
    isLost = true;
    return OpenVoid();
  }();
  return isOpen;
}

Mix_Chunk* Chunk(void* sound) { return static_cast<Mix_Chunk*>(sound); }

// The library plays them where they are: music is too long to be copied within a frame.
auto& SamplesBySound() {
  static auto& samples = *new std::map<void*, std::vector<std::int16_t>>;
  return samples;
}

int Volume(float loudness) { return static_cast<int>(loudness * MIX_MAX_VOLUME / 2 + 0.5f); }

}  // namespace

void OpenSound(bool heard) {
  if (!heard) SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
  IsOpen();
}

// Each look holds the game up for some 50 ms, so they become rarer.
bool FindSoundAgain() {
  constexpr double firstPause = 5, longestPause = 60;  // seconds
  static double pause = firstPause, nextLook = 0;
  if (!isLost || RealTime() < nextLook) return false;
  isLost = !OpenWith(Driver());
  pause = isLost ? std::min(2 * pause, longestPause) : firstPause;
  nextLook = RealTime() + pause;
  return !isLost || OpenVoid();
}

void* DecodeSound(std::string_view file) {
  if (!IsOpen()) return nullptr;
  return Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
}

void* MakeSound(std::vector<std::int16_t> samples) {
  if (!IsOpen()) return nullptr;
  Mix_Chunk* const chunk = Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples.data()),
                                             static_cast<Uint32>(samples.size() * sizeof samples[0]));
  SamplesBySound()[chunk] = std::move(samples);
  return chunk;
}

void ReleaseSound(void* sound) {
  if (sound) Mix_FreeChunk(Chunk(sound));
  SamplesBySound().erase(sound);
}

float SoundLength(const void* sound) {
  return static_cast<float>(static_cast<const Mix_Chunk*>(sound)->alen) / kBytesPerSecond;
}

int StartChannel(void* sound, bool loop, float loudness) {
  const int channel = Mix_PlayChannel(-1, Chunk(sound), loop ? -1 : 0);
  if (channel >= 0) SetLoudness(channel, loudness);
  return channel;
}

void SetLoudness(int channel, float loudness) { Mix_Volume(channel, Volume(loudness)); }
void StopChannel(int channel) { Mix_HaltChannel(channel); }
void PauseSound(bool pause) { pause ? Mix_Pause(-1) : Mix_Resume(-1); }

std::int16_t Raised(std::int16_t mixed) {
  constexpr float most = 32768, pressedFrom = 0.7f * most, room = most - pressedFrom;
  const float sum = 2.0f * mixed, above = std::abs(sum) - pressedFrom;
  if (above <= 0) return static_cast<std::int16_t>(sum);
  return static_cast<std::int16_t>(std::copysign(pressedFrom + room * above / (room + above), sum));
}

}  // namespace platform::internal
