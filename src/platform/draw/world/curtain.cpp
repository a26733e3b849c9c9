/*
 * Keeps a list of the active curtains, which they join when enabled and leave when disabled, and
 * answers from it whether there is one at all or one on the canvas object itself.
 */
#include "platform/draw/world/curtain.h"

#include <algorithm>

#include "platform/object/described.h"

namespace platform {

DESCRIBE(Curtain) { BASE(Component); }

namespace {

std::vector<const Curtain*>& Closed() {
  static std::vector<const Curtain*> closed;
  return closed;
}

}  // namespace

bool Curtain::IsAnyClosed() { return !Closed().empty(); }

bool Curtain::IsClosedOn(const SceneObject& canvas) {
  return std::ranges::any_of(Closed(), [&](const Curtain* curtain) { return &curtain->Object() == &canvas; });
}

void Curtain::OnEnable() { Closed().push_back(this); }
void Curtain::OnDisable() { std::erase(Closed(), this); }

}  // namespace platform
