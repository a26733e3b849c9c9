#include "city/feature_windows/fortune_wheel/wheel_rotation.h"

#include <cmath>

#include "city/windows/controls/buttons.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr float ARROW_MAX_DELTA = 7, ARROW_CORR_DELTA = 4, ARROW_MAX_ANGLE = 35;
constexpr float arrowAngleDeltaPerSecond = 90, arrowRestBand = 0.8f;
constexpr float ANIM_START_SPEED = 0.3f, ANIM_DELTA_SPEED = 0.00004f;
constexpr float MAX_ROTATION_SPEED = 7, SPEED_UP_KF = 0.4f, SPEED_DOWN_KF = 0.034f;
constexpr int MAX_CYCLES_COUNT = 25, mostAimingSteps = 102;
constexpr float spinUpdateIntervalSeconds = 1 / 30.0f;
constexpr float sectorAngle = 60, brakingWindow = 20;

}  // namespace

DESCRIBE(FortuneWheelRotationHelper) {
  BASE(Component);
  FIELDS(WheelTransform, ArrowTransform, WheelBehaviour, LeftLightsList, RightLightsList);
}

void FortuneWheelRotationHelper::Init() {
  wheelAngle = static_cast<float>(RandomInt(0, 360));
  Turn(0);
  PlayLights(IdleAnim());
  WheelBehaviour->OnDown.Add(this, &FortuneWheelRotationHelper::OnWheelDown);
  WheelBehaviour->OnUp.Add(this, [this] { wheelDrag = false; });
}

void FortuneWheelRotationHelper::OnClose() {
  StopLights();
  ready = wheelDrag = false;
}

void FortuneWheelRotationHelper::SetReady() {
  ready = true;
  PlayLights(IdleAnim());
}

int FortuneWheelRotationHelper::GetSector() const {
  return static_cast<int>((wheelAngle + sectorAngle / 2) / sectorAngle) % 6 + 1;
}

// --- The wheel and its arrow

void FortuneWheelRotationHelper::Turn(float degrees) {
  prevWheelAngle = wheelAngle;
  wheelAngle -= degrees;
  if (wheelAngle < 0) wheelAngle += 360;
  if (wheelAngle > 360) wheelAngle -= 360;
  WheelTransform->SetLocalAngle(wheelAngle);
  OnRotate();
}

// A pin between two sectors pushes the arrow aside, the more the further it has come.
void FortuneWheelRotationHelper::OnRotate() {
  const float side = isRightWheelDir ? 1 : -1;
  targetArrowAngle = 0;
  for (float pin = sectorAngle / 2; pin < 360; pin += sectorAngle) {
    const auto depthAt = [&](float angle) { return ARROW_CORR_DELTA + side * (pin - angle); };
    const float depth = depthAt(wheelAngle), before = depthAt(prevWheelAngle);
    const bool touches = depth > 0 && depth < ARROW_MAX_DELTA;
    const bool hasPassed =
        (before > 0 && before < ARROW_MAX_DELTA) || (before <= 0 && depth >= ARROW_MAX_DELTA);
    if (!touches && !hasPassed) continue;
    const float push = touches ? depth * ARROW_MAX_ANGLE / ARROW_MAX_DELTA : ARROW_MAX_ANGLE;
    if (touches) targetArrowAngle = side * push;
    arrowAngle = side * std::max(side * arrowAngle, push);
    return ArrowTransform->SetLocalAngle(arrowAngle);
  }
}

// The arrow swings back as far as the pin lets it.
void FortuneWheelRotationHelper::OnLateUpdate() {
  const float side = arrowAngle < 0 ? -1 : 1, aside = side * arrowAngle, held = side * targetArrowAngle;
  if (aside <= arrowRestBand || aside <= held) return;
  arrowAngle = side * std::max({0.0f, aside - FrameStep() * arrowAngleDeltaPerSecond, held});
  ArrowTransform->SetLocalAngle(arrowAngle);
}

// --- By hand

void FortuneWheelRotationHelper::OnWheelDown() {
  wheelDrag = ready;
  lastDragPoint = Input::PointerPosition();
}

void FortuneWheelRotationHelper::OnUpdate() {
  if (!wheelDrag) return;
  const Vector2 hub = Canvas::Around(Object())->ToScreen(WheelTransform->Position());
  const auto angleOf = [&](Vector2 point) {
    return std::atan2(point.y - hub.y, point.x - hub.x) * 180 / kPi;
  };
  const float delta = DeltaAngle(angleOf(Input::PointerPosition()), angleOf(lastDragPoint));
  prevWheelAngle = wheelAngle;
  if (delta == 0) return;
  isRightWheelDir = delta > 0;
  Turn(delta);
  lastDragPoint = Input::PointerPosition();
}

// --- A spin

void FortuneWheelRotationHelper::StartSpin() {
  ready = wheelDrag = false;
  targetSector = 0;
  PlayLights(SpinAnim());
  DoSpin().OwnedBy(this);
}

Task<> FortuneWheelRotationHelper::Step() {
  isRightWheelDir = true;
  Turn(rotationSpeed);
  co_await Until([&] { return GameTime() >= spinNextTimeToUpdate; });
  spinNextTimeToUpdate += spinUpdateIntervalSeconds;
}

bool FortuneWheelRotationHelper::CheckTargetSector() const {
  return GetSector() == targetSector &&
         std::abs(DeltaAngle(wheelAngle, static_cast<float>(targetSector - 1) * sectorAngle)) < brakingWindow;
}

// From where it begins to brake it goes two full turns and 1.43 degrees.
Task<> FortuneWheelRotationHelper::DoSpin() {
  spinNextTimeToUpdate = GameTime() + spinUpdateIntervalSeconds;
  for (rotationSpeed = 0; rotationSpeed < MAX_ROTATION_SPEED; rotationSpeed += SPEED_UP_KF) co_await Step();
  rotationSpeed = MAX_ROTATION_SPEED;
  for (int i = 0; i < MAX_CYCLES_COUNT || targetSector == 0; ++i) co_await Step();
  for (int i = 0; i < mostAimingSteps && !CheckTargetSector(); ++i) co_await Step();

  for (; rotationSpeed > 0; rotationSpeed -= SPEED_DOWN_KF) {
    co_await Step();
    lightAnimSpeed += lightAnimDSpeed;
    lightAnimDSpeed += ANIM_DELTA_SPEED;
  }
  while (rotationSpeed > -5 * SPEED_DOWN_KF) {  // it rocks back,
    rotationSpeed -= SPEED_DOWN_KF / 2;
    co_await Step();
  }
  while (rotationSpeed < 0) {  // and settles
    rotationSpeed += SPEED_DOWN_KF / 4;
    co_await Step();
  }
  co_await Seconds(1);
  StopLights();
  OnStopSpin();
}

// --- The lights

void FortuneWheelRotationHelper::PlayLights(Task<> lights) {
  StopLights();
  lights_ = std::move(lights).WhileActive(this);
}

void FortuneWheelRotationHelper::StopLights() {
  if (lights_) std::exchange(lights_, {})->Stop();
}

void FortuneWheelRotationHelper::SetLights(std::size_t index, bool on) {
  LeftLightsList.at(index)->SetActive(on);
  RightLightsList.at(index)->SetActive(on);
}

Task<> FortuneWheelRotationHelper::IdleAnim() {
  co_await Seconds(3);
  for (;;) {
    for (const bool on : std::array{true, false, true, false}) {
      for (std::size_t i = 0; i < RightLightsList.size(); ++i) SetLights(i, on);
      co_await Seconds(on ? 1 : 0.4f);
    }
    co_await Seconds(3);
    for (const bool on : std::array{true, false}) {
      for (std::size_t i = 0; i < RightLightsList.size(); ++i) {
        SetLights(i, on);
        co_await Seconds(0.2f);
      }
    }
    co_await Seconds(5);
  }
}

Task<> FortuneWheelRotationHelper::SpinAnim() {
  lightAnimSpeed = ANIM_START_SPEED;
  lightAnimDSpeed = ANIM_DELTA_SPEED;
  for (;;) {
    SetLights(lightAnimIndex, false);
    lightAnimIndex = (lightAnimIndex + 1) % std::min(LeftLightsList.size(), RightLightsList.size());
    SetLights(lightAnimIndex, true);
    co_await Seconds(lightAnimSpeed);
  }
}

}  // namespace Ostrel
