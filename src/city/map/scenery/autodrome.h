#pragma once

#include "platform/scenes/component.h"
#include "platform/shapes/collider.h"

namespace platform {
class Animator;
}  // namespace platform

namespace Ostrel {

// Bumper cars, and other small things that move by themselves. None of them touches the game.

class AutodromePoint final : public platform::Component {
 public:
  static void Describe(platform::Description<AutodromePoint>);
  static constexpr int nobody = -1;

  platform::Vector3 Point() const { return Object().LocalPosition(); }

  bool IsSmooth = false;  // it is passed in a wide curve
  std::vector<platform::Ref<AutodromePoint>> Neighbours;
  int CarIndex = nobody;  // that stands on it, or drives to it
};

// It drives in the plane of x and z.
class AutodromeCar final : public platform::Component, public platform::IContact {
 public:
  static void Describe(platform::Description<AutodromeCar>);
  static constexpr float SPEED_CONST = 150, AREA_MAGNITUDE = 256;

  void Init(AutodromePoint& point, int idx);
  void SetDestination(AutodromePoint& point);
  void Wait();  // the second time it is stuck, and may turn back
  void Stuck() { IsStuck = true; }
  void Crash();
  static bool GetRotateDirection(float fromYaw, float toYaw);  // true: to the right

  int CarIndex = 0;
  platform::Ref<AutodromePoint> CurrentPoint, NextPoint, LastPoint;
  bool IsWaiting = false, IsStuck = false;

 private:
  void OnUpdate() override { MoveForward(); }
  void OnContact(platform::Collider&) override;
  platform::Quaternion Heading() const;
  void AnimateTurn();
  void MoveForward();
  void MoveNextPoint();

  platform::Ref<platform::Animator> DriverAnimator;
  float speed = 0;
  platform::Vector3 destination;
  bool isCrushed = false;
};

class AutodromeController final : public platform::Component {
 public:
  static void Describe(platform::Description<AutodromeController>);

  void NextPoint(AutodromeCar& car);

 private:
  void OnStart() override;
  void OnUpdate() override;

  std::vector<platform::Ref<AutodromeCar>> Cars;
  std::vector<platform::Ref<AutodromePoint>> Points;
};

// Keeps an animal that walks about in the order of the cell that it is on.
class AnimalSort final : public platform::Component {
 public:
  static void Describe(platform::Description<AnimalSort>);

 private:
  void OnLateUpdate() override;

  std::string SortingLayerName;
};

class BouyAnimation final : public platform::Component {
 public:
  static void Describe(platform::Description<BouyAnimation>);

 private:
  void OnWake() override;
  void OnUpdate() override;

  float randomTimeOffset = 0;
};

// A sign that turns a little to and fro.
class ValleySignAnim final : public platform::Component {
 public:
  static void Describe(platform::Description<ValleySignAnim>);

 private:
  void OnUpdate() override;

  platform::Vector3 scaleXUpper{1, 1, 1}, scaleXLower{0.75f, 1, 1};
  bool dir = false;  // to the upper one
  float timer = 0;
};

}  // namespace Ostrel
