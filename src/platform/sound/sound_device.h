#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

// The only place that knows the library which decodes and mixes.
namespace platform::internal {

void OpenSound(bool heard);
// Its device may go while the game runs, or be there only later: a headset, or the desktop's sound server.
// True when another one has just taken its place, be it the void; no channel plays then.
bool FindSoundAgain();

void* DecodeSound(std::string_view file);            // none when it is no sound
void* MakeSound(std::vector<std::int16_t> samples);  // in stereo, left and right in turn
void ReleaseSound(void* sound);
float SoundLength(const void* sound);

int StartChannel(void* sound, bool loop, float loudness);  // below 0: no channel is free
void SetLoudness(int channel, float loudness);
void StopChannel(int channel);
void PauseSound(bool pause);

// Sounds are mixed at half their loudness, so that many have room at one time. This makes a sample of their
// sum as loud as it was meant; the loudest ones are pressed together instead of cut off.
std::int16_t Raised(std::int16_t mixed);

}  // namespace platform::internal
