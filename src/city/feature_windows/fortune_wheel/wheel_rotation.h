#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace Ostrel {

class ColliderDownAndUpBehaviour;

// Turns the wheel, with its arrow and its lights. A spin is made of steps, thirty a second, so that it ends
// in the same place at any frame rate. Sector k is under the arrow at (k - 1) x 60 degrees.
class FortuneWheelRotationHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<FortuneWheelRotationHelper>);

  void Init();
  void OnClose();
  void SetReady();  // it may be turned by hand again
  void StartSpin();
  // Until it has one it turns at full speed. With one that the wheel lacks it stops anywhere.
  void SetTargetSector(int value) { targetSector = value; }
  int GetSector() const;
  platform::Event<> OnStopSpin;

 private:
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnWheelDown();
  void Turn(float degrees);
  void OnRotate();

  platform::Task<> DoSpin();
  platform::Task<> Step();
  bool CheckTargetSector() const;

  void PlayLights(platform::Task<> lights);
  void StopLights();
  void SetLights(std::size_t index, bool on);
  platform::Task<> IdleAnim();
  platform::Task<> SpinAnim();

  platform::Ref<platform::SceneObject> WheelTransform, ArrowTransform;
  platform::Ref<ColliderDownAndUpBehaviour> WheelBehaviour;
  std::vector<platform::Ref<platform::SceneObject>> LeftLightsList, RightLightsList;

  float wheelAngle = 0, prevWheelAngle = 0;
  float rotationSpeed = 0;  // degrees a step
  bool isRightWheelDir = true;
  float arrowAngle = 0, targetArrowAngle = 0;
  int targetSector = 0;
  double spinNextTimeToUpdate = 0;
  bool ready = true, wheelDrag = false;
  platform::Vector2 lastDragPoint;

  platform::Ptr<platform::Job> lights_;
  std::size_t lightAnimIndex = 0;
  float lightAnimSpeed = 0, lightAnimDSpeed = 0;  // the seconds of one light, and how they grow
};

}  // namespace Ostrel
