#pragma once

#include "platform/container/need.h"
#include "platform/loop/time.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Text;
}

namespace Vestra {

class EnergyController;
class UserData;

// The time to the next point of energy.
class EnergyChargeTimeText final : public platform::Component {
 public:
  static void Describe(platform::Description<EnergyChargeTimeText>);

  static std::string InMinutes(platform::TimeSpan left);  // 1:05, in the town as on the board

 private:
  void OnInjected() override;
  void OnUpdate() override;

  platform::Ref<platform::SceneObject> _root;
  platform::Need<EnergyController> energy_;
};

// Takes the place of the number while energy is free.
class Recthuoli_wuqiong final : public platform::Component {
 public:
  static void Describe(platform::Description<Recthuoli_wuqiong>);

 private:
  void OnInjected() override;
  void OnUpdate() override;

  platform::Ref<platform::SceneObject> _energyPanel;
  platform::Ref<platform::Text> _protectEnergyField;
  platform::Need<EnergyController> energy_;
};

// How many helps of the guild wait to be taken.
class FreeEnergyRedBadget final : public platform::Component {
 public:
  static void Describe(platform::Description<FreeEnergyRedBadget>);

 private:
  void OnInjected() override;

  platform::Ref<platform::Text> _textCount;
};

// Counts down the booster of the shop, and switches it on and off.
class EnergyBoosterView final : public platform::Component {
 public:
  static void Describe(platform::Description<EnergyBoosterView>);

 private:
  void OnInjected() override;
  void Refresh();
  void ShowLeft();

  platform::Ref<platform::Text> Text_EnergyBooster;
  platform::Ref<platform::SceneObject> Icon_Energy, FX_EnergyBooster, Obj_EnergyBoosterTimer;
  platform::Need<EnergyController> energy_;
  platform::Need<UserData> userData_;
  platform::Ptr<platform::Tie> countdown_;
};

// Glows while the flowers of an event speed energy up, and notices when they wither.
class TopHudEnergyBoosterView final : public platform::Component {
 public:
  static void Describe(platform::Description<TopHudEnergyBoosterView>);

 private:
  void OnInjected() override;
  void Refresh();

  platform::Ref<platform::SceneObject> FX_EnergyBooster;
  platform::Need<EnergyController> energy_;
  platform::Ptr<platform::Tie> timer_;
};

}  // namespace Vestra
