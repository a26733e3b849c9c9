#pragma once

#include <optional>
#include <string>

#include "core/results/callback.h"

namespace Ostrel {

class Entity;
class EntityRenderer;
class EntityTweens;

// Dust, workers and fireworks of a building site. A size that has no such animation shows none.
namespace BuildProcessHelper {

bool NeedBoomAnim(const Entity& entity);
// "building_workfolk_3_2_anim_02_sw_x2"
std::string GetName(std::string_view baseName, const Entity& entity, std::optional<int> step = {});

void MakeStepAnim(EntityRenderer& renderer, EntityTweens& entityTweens, Vestra::Callback<> callback = {});
void MakeWorkersAnim(EntityRenderer& renderer, int step, bool loop);
void MakeFinishAnim(EntityRenderer& renderer, EntityTweens& entityTweens);

}  // namespace BuildProcessHelper

}  // namespace Ostrel
