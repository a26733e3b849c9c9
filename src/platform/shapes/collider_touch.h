#pragma once

namespace platform {

// For components beside a collider that the player touches through the main camera. Of several colliders over
// each other the front one is told. What the user interface shows above makes no difference: ask
// EventSystem::IsOverUi.
class IColliderTouch {
 public:
  virtual void TouchDown() = 0;       // a press began over it
  virtual void TouchDrag() = 0;       // every frame while that press is held, and when it ends elsewhere
  virtual void TouchUpAsClick() = 0;  // it was released over the collider that it began on

 protected:
  ~IColliderTouch() = default;
};

namespace internal {
void FollowColliderTouches();  // from now on
}

}  // namespace platform
