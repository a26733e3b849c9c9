#pragma once

#include "platform/container/container.h"
#include "platform/scenes/component.h"

namespace platform {

// Marks an object of a scene: the scene's container knows the object and its other components, under the name
// where there is one.
//   "/StackButton": {"Bound": {"name": "StackButton"}, "Button": {...}}
class Bound final : public Component {
 public:
  static void Describe(Description<Bound>);
  void Give(Container& container) const;

 private:
  std::string name;
};

// A component that says what else the scene's container holds.
class Installer : public Component {
 public:
  virtual void InstallBindings(Container& container) = 0;
};

// Makes the container of a scene from its stored objects: what is marked, then what the installers bind, in
// the order in which they are stored; then it starts and fills the needs of the scene's components. None when
// the scene has no installer. Afterwards the scene wakes; then Initialize, and before its end Dispose.
//
//   Needs needs;
//   ... build the scene's objects ...
//   const Ptr<Container> container = Compose(roots, needs);
Ptr<Container> Compose(const std::vector<Ptr<SceneObject>>& roots, Needs& needs);

// Gives the container all components of a tree that name interfaces.
void GiveInterfaces(const SceneObject& root, Container& container);

}  // namespace platform
