/*
 * Locks everything below a root object through its canvas group, and exempts chosen children by
 * letting their own groups ignore the parents.
 */
#include "city/tutorials/tutorial_lock.h"

#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

TutorialLock::TutorialLock(SceneObject& root, Type type)
    : rootCanvasGroup(root.FindOrAdd<CanvasGroup>()), type(type) {
  SetLock(true);
}

void TutorialLock::UnlockChild(SceneObject& child) {
  unlockedChildsCanvasGroups.emplace_back(child.FindOrAdd<CanvasGroup>())->SetIgnoresParents(true);
}

void TutorialLock::UnlockAll() {
  SetLock(false);
  // The list is emptied before the loop, so a second call finds nothing to undo. Children
  // destroyed in the meantime are skipped.
  for (const Ref<CanvasGroup>& child : std::exchange(unlockedChildsCanvasGroups, {}))
    if (child) child->SetIgnoresParents(false);
}

void TutorialLock::SetLock(bool isLocked) {
  if (!rootCanvasGroup) return;
  if (type == Type::Raycast) return rootCanvasGroup->SetBlocksTouches(!isLocked);
  rootCanvasGroup->SetInteractable(!isLocked);
}

}  // namespace Ostrel
