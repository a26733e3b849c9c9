#pragma once

#include "lobby/map/conditions/conditions.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"

// Where an area could take the player's eye. The garden leaves the view to the player, so they keep what the
// area says and move nothing.
namespace Vestra {

class CameraController;

class CameraFollowObj final : public platform::Component {
 public:
  static void Describe(platform::Description<CameraFollowObj>);
  void Follow(bool /*onOff*/) const {}

 private:
  platform::Ref<CameraController> _cameraManager;
};

class CameraMoveObj : public platform::Component {
 public:
  static void Describe(platform::Description<CameraMoveObj>);
  void MoveToHere() const {}

 private:
  platform::Vector3 offset;
};

// Once, at its line.
class CameraMoveByDialogueObj final : public CameraMoveObj {
 public:
  static void Describe(platform::Description<CameraMoveByDialogueObj>);

 private:
  void OnStart() override;

  DialogueMoment line;
};

}  // namespace Vestra
