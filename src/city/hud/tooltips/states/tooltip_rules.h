#pragma once

#include <optional>
#include <string>

#include "city/hud/tooltips/tooltip_type.h"

namespace Ostrel {

class Entity;
class PreparingState;

// What an entity shows over itself.
namespace TooltipRules {

std::optional<TooltipType> InOwnCity(const Entity& entity);
std::optional<TooltipType> InFriendsCity(const Entity& entity);

std::optional<int> WantedTicket(const Entity& entity);  // the item that a quest wants brought there

struct Bar {
  std::string textKey;
  int seconds = 0;  // 0: the usual time
};
Bar BarOf(const Entity& entity, const PreparingState& state);

}  // namespace TooltipRules

}  // namespace Ostrel
