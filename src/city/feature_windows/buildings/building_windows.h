#pragma once

#include "city/config/entities/entity_data.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class BuildingEntity;
class Entity;
class LocalizationComponent;

// Moves the map so that the building stands a quarter of the view to the left of its middle.
void ScrollCameraBeside(const Entity& building);

// What one mayor's house yields.
class MayorHouseElement final : public platform::Component {
 public:
  static void Describe(platform::Description<MayorHouseElement>);

  void Init(const EntityData& data);

 private:
  platform::Ref<platform::Text> Time, Coins, Energy, Cash;
  platform::Ref<platform::SceneObject> CashGroup;
  platform::Ref<platform::Image> picture;
};

// Compares the mayor's house with the next one, and starts that.
class MayorUpWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Entity>> {
 public:
  static void Describe(platform::Description<MayorUpWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/MayorWindow";

  using BaseWindow::Init;
  void Init(const platform::Ptr<Entity>& house) override;
  void OnClickUnlockUpgrade();
  void OnClickUpgrade();

 private:
  void ShowLock(bool isLocked);

  platform::Ref<MayorHouseElement> curElement, nextElement;
  platform::Ref<platform::Text> cashField, nextLevelField;
  platform::Ref<platform::Button> ButtonCash, ButtonUpgarde;
  platform::Ref<platform::SceneObject> LockGroup;

  platform::Ptr<Entity> entity;
  platform::Ptr<EntityData> next_;
};

// Tells what a locked landmark needs, and offers it for diamonds.
class UnlockMapObjectWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Entity>> {
 public:
  static void Describe(platform::Description<UnlockMapObjectWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/UnlockMapObjectWindow";

  using BaseWindow::Init;
  void Init(const platform::Ptr<Entity>& building) override;
  std::optional<TrackData> GetTrackData() const override;

 private:
  void Unlock();
  void ShowNeededBuilding();

  platform::Ref<platform::Image> logo;
  platform::Ref<platform::Text> title, topText, bottomText, unlockCost, unlockLevel;
  platform::Ref<platform::SceneObject> levelDisc;
  platform::Ref<platform::Button> unlockButton, showButton;
  platform::Ptr<EntityData> row_;
};

// Leads to the quest that upgrades a fire station.
class RescueStationWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Entity>> {
 public:
  static void Describe(platform::Description<RescueStationWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/Resque/WindowResqueStation";

  using BaseWindow::Init;
  void Init(const platform::Ptr<Entity>& building) override;

 private:
  platform::Ref<platform::SceneObject> upgradePanel;
  platform::Ref<LocalizationComponent> upgradeRequirementText;
  platform::Ref<platform::Button> upgradeButton;
};

// Marks its object as that of one kind of decorations.
class DecorNotifier final : public platform::Component {
 public:
  static void Describe(platform::Description<DecorNotifier>);

  DecorTag decorTag{};
};

}  // namespace Ostrel
