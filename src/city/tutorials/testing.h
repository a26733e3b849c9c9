#pragma once

#include <algorithm>

#include "city/tutorials/cutscenes/cut_scene_manager.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "platform/content/content.h"
#include "platform/data/json.h"

namespace Ostrel {

// Makes a profile that of somebody who has seen every tutorial and scene, but for those with these keys.
inline void PassTutorials(const platform::JsonObject& profile,
                          const std::vector<std::string_view>& unseen = {}) {
  const platform::JsonObject variables = profile["clientVars"].AsObject();
  profile.Set("new_player", false);
  profile.Set("social", platform::JsonObject{{"isQuiet", true}});  // nor do friends write or help unasked
  if (std::ranges::count(unseen, "News") == 0)
    profile["news"].AsObject()["read"].AsArray().Add(1);  // of the update
  for (const std::string_view key : InTimeTutorialController::Tutorials)
    if (std::ranges::count(unseen, key) == 0) variables.Set(InTimeTutorialController::MakePath(key), 1);
  for (int scene = 1; scene < 10; ++scene) {
    const std::string key = CutSceneManager::SeenVar(scene);
    if (std::ranges::count(unseen, key) == 0) variables.Set(key, true);
  }
}

inline std::string StartCityWithoutTutorials() {
  const auto profile = platform::JsonObject::Parse(platform::ReadContent("local/city.json").value());
  PassTutorials(profile);
  return profile.ToJson();
}

}  // namespace Ostrel
