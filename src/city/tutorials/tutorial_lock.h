#pragma once

#include "platform/scenes/scene_object.h"

namespace platform {
class CanvasGroup;
}

namespace Ostrel {

// Keeps the player from all controls below an object, but for those that he is meant to use.
class TutorialLock final : public platform::Counted {
 public:
  // Touches pass through to what lies behind; or the controls look and are switched off.
  enum class Type { Raycast, Interactable };
  TutorialLock(platform::SceneObject& root, Type type);

  void UnlockChild(platform::SceneObject& child);
  void UnlockAll();

 private:
  void SetLock(bool isLocked);

  const platform::Ref<platform::CanvasGroup> rootCanvasGroup;
  std::vector<platform::Ref<platform::CanvasGroup>> unlockedChildsCanvasGroups;
  const Type type;
};

}  // namespace Ostrel
