#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/math.h"

// With IN_LANGUAGE=German in the environment the journeys are played on a German device, which shows where
// that language has too little room. They go on looking for their English words.
namespace Journeys {

std::string PlayedLanguage();  // "English" without it
void ChoosePlayedLanguage();   // as in the settings: a device does not begin with every language

// What these words, or the texts that contain them, are called in that language. Places that the game fills
// are left out.
std::vector<std::string> Translated(std::string_view words);

// A pixel of the window as it is in English. Where one reads from the right, it is its mirror image.
platform::Vector2 AsRead(platform::Vector2 pixel);

}  // namespace Journeys
