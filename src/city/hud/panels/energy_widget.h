#pragma once

#include "city/windows/widgets/timer_behaviour.h"

namespace platform {
class Button;
class Image;
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

class Energy;

// The time to the next point, written as the board writes it.
class EnergyTimer final : public TimerBehaviour {
 public:
  static void Describe(platform::Description<EnergyTimer>);
  std::string FormatString(platform::TimeSpan timeLeft) const override;
};

// One pool of energy: how full it is, when the next point comes, and the best way to more.
class EnergyWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<EnergyWidget>);

  void InitEnergy(bool isExpedition);
  void OpenEnergyWindow();

  platform::Ref<Energy> energy;
  platform::Ref<platform::Image> EnergyIcon;

 private:
  void OnDestroy() override;
  void UpdateValue();
  void UpdateButtons();
  void WatchFreeEnergy();
  void ShowRecovering(bool recovering);
  void FollowProtection();

  platform::Ref<platform::Text> EnergyField;
  platform::Ref<platform::Slider> EnergyProgreesBar;
  // A template may leave these out.
  platform::Ref<TimerBehaviour> EnergyTimeField, ProtectEnergyField;
  platform::Ref<platform::SceneObject> timebg, showWhenEnergyIsRecovering, energyPlus, EnergyPanel,
      ProtectEnergyPanel;
  platform::Ref<platform::Button> EnergyButton, ADButton, FreeButton;
};

}  // namespace Ostrel
