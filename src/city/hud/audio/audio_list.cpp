/*
 * Keeps the volumes of a sound's variants and draws from enabledList, a copy of their names that
 * UpdateEnabledList has to renew after sounds are added.
 */
#include "city/hud/audio/audio_list.h"

#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

void AudioList::SetVolume(const std::string& name, int value) {
  if (volumesBySoundName.contains(name)) volumesBySoundName[name] = value;
}

int AudioList::GetRawVolume(const std::string& name) const {
  const auto found = volumesBySoundName.find(name);
  return found == volumesBySoundName.end() ? 0 : found->second;
}

std::vector<std::string> AudioList::SoundNames() const {
  std::vector<std::string> names;
  for (const auto& [name, volume] : volumesBySoundName) names.push_back(name);
  return names;
}

void AudioList::UpdateEnabledList() {
  enabledList = SoundNames();
  // The first name now counts as the last one heard, so with two or more the first draw passes
  // over it.
  lastRandomIndex = 0;
}

std::string AudioList::GetRandomSoundName() {
  if (enabledList.size() < 2) return enabledList.empty() ? "" : enabledList.front();
  const int drawn = RandomInt(0, static_cast<int>(enabledList.size()) - 1);
  // The draw leaves out one index, and results from the last one on move up: with last 1 of three,
  // 0 stays 0 and 1 becomes 2.
  lastRandomIndex = drawn >= lastRandomIndex ? drawn + 1 : drawn;
  return enabledList[lastRandomIndex];
}

}  // namespace Ostrel
