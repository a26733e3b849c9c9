#pragma once

#include "core/results/callback.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Toggle;
}  // namespace platform

namespace Ostrel {

// Shows some objects while a toggle is on, and others while it is off. The toggle is the first at or below
// it.
class ToggleHider : public platform::Component {
 public:
  static void Describe(platform::Description<ToggleHider>);

  platform::Ref<platform::Toggle> Toggle;

 private:
  void OnWake() override;
  virtual bool AppliesAtOnce() const { return true; }
  void Apply(bool isOn);

  std::vector<platform::Ref<platform::SceneObject>> ActiveElements, InactiveElements;
};
using Tab = ToggleHider;

// It leaves them as the template has them until the first change.
class ToggleChildrenHider final : public ToggleHider {
 public:
  static void Describe(platform::Description<ToggleChildrenHider>);

 private:
  bool AppliesAtOnce() const override { return false; }
};

// A toggle that stands for one value of an enumeration, and tells it when it is switched on.
class ToggleEnum : public platform::Component {
 public:
  static void Describe(platform::Description<ToggleEnum>);

  void SetListener(Vestra::Callback<int> listener) { callBack = std::move(listener); }

 protected:
  virtual void CallBack();

  Vestra::Callback<int> callBack;

 private:
  void OnWake() override;
};

// Hears all such toggles below it.
class ToggleGroupAssister final : public platform::Component {
 public:
  static void Describe(platform::Description<ToggleGroupAssister>);

  void SetCallback(Vestra::Callback<int> listener) { callback = std::move(listener); }

 private:
  void OnWake() override;

  Vestra::Callback<int> callback;
};

// --- How the two are used

ENUM(RTY, one, two, three, four);

class ToggleExample final : public ToggleEnum {
 public:
  static void Describe(platform::Description<ToggleExample>);

 private:
  void CallBack() override { callBack(std::to_underlying(rt)); }

  RTY rt = RTY::one;
};

class ToggleGroupOwner final : public platform::Component {
 public:
  static void Describe(platform::Description<ToggleGroupOwner>);

 private:
  void OnWake() override;
};

}  // namespace Ostrel
