#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

// The only place that knows the library which decodes and mixes.
namespace platform::internal {

void* DecodeSound(std::string_view file);                         // none when it is no sound
void* MakeSound(const std::int16_t* samples, std::size_t count);  // in stereo, left and right in turn
void ReleaseSound(void* sound);
float SoundLength(const void* sound);

int StartChannel(void* sound, bool loop, float loudness);  // below 0: no channel is free
void SetLoudness(int channel, float loudness);
void StopChannel(int channel);
void PauseSound(bool pause);

}  // namespace platform::internal
