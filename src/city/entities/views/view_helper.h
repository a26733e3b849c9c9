#pragma once

#include <string_view>
#include <vector>

#include "core/results/request_result.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

class Entity;

// What is known about the pictures of entities before they are loaded.
namespace ViewHelper {

bool ExistStandartBuildAnim(std::string_view name);
bool CheckColliderOnly(int id);       // its animation is all that is seen of it
bool CheckWaitForAnimations(int id);  // its model and its animation change together

platform::Task<> PreparePreloadAnimations();
platform::Ptr<Vestra::RequestResult<>> PreloadAnimations();
void PreloadForLocationBuildingWindow(const std::vector<platform::Ptr<Entity>>& list,
                                      platform::SceneObject& parent);

}  // namespace ViewHelper

}  // namespace Ostrel
