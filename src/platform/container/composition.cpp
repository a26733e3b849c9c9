/*
 * Turns stored scene objects into bindings. Compose gathers marks and installers from all roots,
 * inactive objects included, before it binds anything, so a marked object without a name wins a
 * look-up over whatever an installer binds for the same type. GiveInterfaces adds components to a
 * container that exists already.
 */
#include "platform/container/composition.h"

#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene_object.h"

namespace platform {

DESCRIBE(Bound) {
  BASE(Component);
  FIELDS(name);
}

void Bound::Give(Container& container) const {
  container.Give(Object()).Named(name);
  for (const Ptr<Component>& component : Object().Components()) {
    // The mark itself is left out, as nobody should find a Bound by look-up.
    if (component != this) container.GiveDescribed(*component).Named(name);
  }
}

Ptr<Container> Compose(const std::vector<Ptr<SceneObject>>& roots, Needs& needs) {
  std::vector<Ref<Bound>> marked;
  std::vector<Ref<Installer>> installers;
  for (const Ptr<SceneObject>& root : roots) {
    for (const auto& found : root->FindAllBelow<Bound>(Inactive::Include)) marked.push_back(found);
    for (const auto& found : root->FindAllBelow<Installer>(Inactive::Include)) installers.push_back(found);
  }
  if (installers.empty()) return {};

  const Ptr<Container> container = New<Container>(&ProcessContainer());
  for (const Ref<Bound>& mark : marked) mark->Give(*container);
  for (const Ref<Installer>& installer : installers) {
    // Fenced, so an installer that throws loses only the rest of its own bindings.
    Fence([&] { installer->InstallBindings(*container); });
  }
  container->Start();
  needs.Fill(*container);
  return container;
}

void GiveInterfaces(const SceneObject& root, Container& container) {
  for (const Ref<Component>& component : root.FindAllBelow<Component>(Inactive::Include)) {
    const Class* described = ClassOf(*component);
    if (described && described->Answers()->count > 1) container.GiveDescribed(*component);
  }
}

}  // namespace platform
