#pragma once

#include "city/feature_windows/action_tooltips/smart_action_tooltip.h"
#include "city/hud/lists/data_views.h"
#include "platform/loop/time.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class Button;
class Image;
class Slider;
class Text;
}  // namespace platform

namespace Ostrel {

class CooldownSpeedUpHelper;
class DecorEntity;
class ISpeedUp;
class LocalizationComponent;
enum class PayResult;

// One line of what a building yields.
class BonusItemSpeedUp final : public platform::Component, public IDataView<Resource> {
 public:
  static void Describe(platform::Description<BonusItemSpeedUp>);
  void SetData(const Resource& award) override;
  void SetData(const ResourceRate& rate);

 private:
  platform::Ref<platform::Text> Text;
  platform::Ref<platform::Image> Icon;
};

// Counts down over a building, and sells the rest of the wait.
class TimerActionTooltip : public SmartActionTooltip {
 public:
  static void Describe(platform::Description<TimerActionTooltip>);

 protected:
  void OnLateUpdate() override;
  void UpdateValues();
  void AskAgain(PayResult result, platform::Button& button);  // after a tap that has not paid

  platform::Ptr<ISpeedUp> speedUp;  // empty for a kind of building that cannot be hurried
  platform::TimeSpan totalTime;
  platform::Ref<platform::Text> TimerField, CostField;
  platform::Ref<platform::Slider> Slider;

 private:
  platform::Ref<platform::Image> SpeedUpButtonImage;
  platform::Tween blinking_;
  int shownSeconds_ = -1;
};

// Over a running production.
class SpeedUpTooltip final : public TimerActionTooltip {
 public:
  static void Describe(platform::Description<SpeedUpTooltip>);
  static constexpr std::string_view PREFAB_PATH_ITEM = "Prefabs/Tooltips/ActionTooltips/BonusItem";

  void Init(Ostrel::Entity& building) override;
  void SpeedUp();
  void OnAdClick();

  platform::Ref<platform::Button> SpeedUpButton;

 private:
  void ShowYield();
  void OfferFilm();

  platform::Ref<LocalizationComponent> NameField;
  platform::Ref<platform::SceneObject> Layout, SuperBuckImage, TutorialFree, ProductionName;
  platform::Ref<platform::Button> SkinButton, AdButton;
};

// Over the workers of a construction step. Young cities hurry them for nothing.
class CooldownSpeedUpTooltip final : public TimerActionTooltip {
 public:
  static void Describe(platform::Description<CooldownSpeedUpTooltip>);

  void Init(Ostrel::Entity& site) override;
  platform::Button& SpeedUpButton() const;  // the one that is shown

 private:
  void OnSpeedUpClick();

  platform::Ref<platform::Text> titleTextField, stepsTextField;
  platform::Ref<platform::Button> speedUpButton, freeSpeedUpButton;
  platform::Ref<LocalizationComponent> freeSpeedUpTextField;
};

// How long a decoration has until it withers.
class DecorTimeTooltip final : public ActionTooltip {
 public:
  static void Describe(platform::Description<DecorTimeTooltip>);
  void Init(Ostrel::Entity& decor) override;

 private:
  platform::Ref<platform::Text> TimerField;
  platform::Ref<LocalizationComponent> NameField;
};

// What digging an obstacle away brings.
class DemolishBonusTooltip final : public SmartActionTooltip {
 public:
  static void Describe(platform::Description<DemolishBonusTooltip>);
  void Init(Ostrel::Entity& obstacle) override;

 private:
  platform::Ref<platform::SceneObject> Layout;
  platform::Ref<LocalizationComponent> NameField;
};

// Only names its entity.
class BeaconTooltip final : public SmartActionTooltip {
 public:
  static void Describe(platform::Description<BeaconTooltip>);
  void Init(Ostrel::Entity& home) override;

 private:
  platform::Ref<LocalizationComponent> NameField;
};

}  // namespace Ostrel
