#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"

namespace platform {

// A sound written as notes. Each line is an instrument, which may be quieter, and what it plays: a note,
// several at once or a rest, each for one beat or as many as stand behind it.
//
//   "coin": {"beat": 0.08, "lines": ["bell E6 B6:3"]}
//   "stroll": {"beat": 0.3, "loop": true, "lines": ["pluck*0.6 C4+E4:2 - G4", "bass C2:4"]}
struct SoundRecipe {
  static void Describe(Description<SoundRecipe>);

  // The sound, as numbers between -1 and 1. What is wrong in a line raises.
  std::vector<float> Samples() const;

  float beat = 0.1f;  // in seconds
  bool loop = false;  // then what still rings at the end rings on at the beginning
  std::vector<std::string> lines;
};

}  // namespace platform
