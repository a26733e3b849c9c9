/*
 * Walks and changes the object trees of a scene: builds paths, moves or destroys children and
 * gathers buttons. The methods that change a tree go through a copy of the child list, because
 * moving or destroying a child can alter the list itself.
 */
#include "core/helpers/scene_objects.h"

#include "platform/ui/input/button.h"

namespace Vestra {

using namespace platform;

std::string TransformExt::GetPath(const SceneObject& transform, int maxDepth) {
  std::string path = transform.Name();
  const SceneObject* parent = transform.Parent();
  // The object's own name counts as the first, so a maxDepth of 2 gives "parent/name".
  for (int depth = 1; parent && depth < maxDepth; ++depth, parent = parent->Parent()) {
    path.insert(0, parent->Name() + "/");
  }
  return path;
}

}  // namespace Vestra

namespace Ostrel {

using namespace platform;

void Utils::MoveAllChildren(SceneObject& t, SceneObject& target, bool resetScale) {
  for (const Ptr<SceneObject>& child : std::vector(t.Children())) {
    child->SetParent(&target, Keep::World);
    if (resetScale) child->SetLocalScale(Vector3::One);
  }
}

void Utils::DestroyAllChildren(SceneObject& t) {
  for (const Ptr<SceneObject>& child : std::vector(t.Children())) child->Destroy();
  // Destroy takes effect later, so the children are detached here to leave the parent empty at
  // once.
  t.DetachChildren();
}

void Utils::DestroyImmediateAllChildren(SceneObject& t) {
  for (const Ptr<SceneObject>& child : std::vector(t.Children())) child->DestroyNow();
}

std::vector<Ref<Button>> Utils::GetAllButtons(const SceneObject& tr) {
  std::vector<Ref<Button>> buttons;
  for (const Ptr<SceneObject>& child : tr.Children()) {
    // The search starts at the child itself, so buttons on tr's own object are left out.
    for (const Ref<Button>& button : child->FindAllBelow<Button>(Inactive::Include))
      buttons.push_back(button);
  }
  return buttons;
}

}  // namespace Ostrel
