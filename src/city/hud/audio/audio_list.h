#pragma once

#include <string>
#include <vector>

#include "platform/object/ordered_map.h"

namespace Ostrel {

// The variants of one kind of sound, each with its volume in percent.
class AudioList {
 public:
  int Distance = 0;  // from which it can be heard; 0 leaves that to the source

  void AddSound(const std::string& name, int volume) { volumesBySoundName[name] = volume; }
  void SetVolume(const std::string& name, int value);  // of one that is there
  float GetVolume(const std::string& name) const { return GetRawVolume(name) / 100.0f; }
  int GetRawVolume(const std::string& name) const;
  std::vector<std::string> SoundNames() const;

  void UpdateEnabledList();
  std::string GetRandomSoundName();  // never the same twice in a row

 private:
  platform::OrderedMap<std::string, int> volumesBySoundName;
  std::vector<std::string> enabledList;
  int lastRandomIndex = 0;
};

}  // namespace Ostrel
