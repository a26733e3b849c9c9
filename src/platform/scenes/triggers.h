#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/stream/stream.h"

// The moments of a component as streams, for those who watch it from outside. A component that has gone, or
// is just being destroyed, has no more of them: its streams complete at once.
namespace platform {

SignalStream WhenEnabled(Ref<Component> component);
SignalStream WhenDisabled(Ref<Component> component);
// One value, also when it has gone already.
SignalStream WhenDestroyed(Ref<Component> component);
SignalStream WhenDestroyed(Ref<SceneObject> object);

class ComponentTriggers final : public Counted {
 public:
  Event<> enabled, disabled, destroyed;
};

}  // namespace platform
