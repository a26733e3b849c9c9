#include "platform/scenes/triggers.h"

#include "platform/object/described.h"

namespace platform {

namespace {

// Stands for an object that is watched as a whole. It is described since the object may be copied.
class Watched final : public Component {
 public:
  static void Describe(Description<Watched>);
};

DESCRIBE(Watched) { BASE(Component); }

SignalStream Moments(Ref<Component> component, Event<> ComponentTriggers::* moment) {
  return SignalStream::Make([component, moment](Receiver<Nothing>& to) {
           ComponentTriggers* triggers = component ? component->Triggers() : nullptr;
           if (!triggers) return to.Complete();
           (triggers->*moment).Add(to, [to = &to] { to->Next({}); });
         })
      .Until(WhenDestroyed(component));
}

}  // namespace

SignalStream WhenEnabled(Ref<Component> component) { return Moments(component, &ComponentTriggers::enabled); }
SignalStream WhenDisabled(Ref<Component> component) {
  return Moments(component, &ComponentTriggers::disabled);
}

SignalStream WhenDestroyed(Ref<Component> component) {
  return SignalStream::Make([component](Receiver<Nothing>& to) {
    const auto tell = [to = &to] {
      to->Next({});
      to->Complete();
    };
    ComponentTriggers* triggers = component ? component->Triggers() : nullptr;
    if (!triggers) return tell();
    triggers->destroyed.Add(to, tell);
  });
}

SignalStream WhenDestroyed(Ref<SceneObject> object) {
  const bool there = object && !object->IsEnding();
  return WhenDestroyed(there ? Ref<Component>(object->FindOrAdd<Watched>()) : Ref<Component>());
}

}  // namespace platform
