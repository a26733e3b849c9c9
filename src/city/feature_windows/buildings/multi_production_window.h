#pragma once

#include "city/config/resource.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class BusinessEntity;
class Production;

// One item that a production takes: how much of it is there, and the ways to more.
class ProductionIncomingItem final : public platform::Component {
 public:
  static void Describe(platform::Description<ProductionIncomingItem>);

  void Init(platform::Ptr<Resource> need);

 private:
  void UpdateData();
  void OnShowClick();

  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> count, cashCount, itemName;
  platform::Ref<platform::Button> buyButton, showButton;
  std::vector<platform::Ref<platform::SceneObject>> enoughPanel;
  platform::Ref<platform::SceneObject> notEnoughPanel;
  platform::Ptr<ItemResource> resource;
};

// The player has no choice here: one of the building's productions is drawn, and stays until it is started.
class MultiProductionWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<BusinessEntity>> {
 public:
  static void Describe(platform::Description<MultiProductionWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/MultiProductionWindow/MultiProductionWindow";
  static constexpr std::string_view CurrProductionIdKey = "CurrProductionId";

  static void Open(BusinessEntity& building);  // in place of the current window
  using BaseWindow::Init;
  void Init(const platform::Ptr<BusinessEntity>& building) override;

 private:
  platform::Ptr<Production> PickProduction() const;  // empty when none is open at the player's level
  void ShowProduction();
  void UpdateStartButton();
  void StartProduction();

  platform::Ptr<platform::Template> itemPrefab;
  platform::Ref<platform::Text> title, desc, time;
  platform::Ref<platform::Button> startButton, closeButton;
  platform::Ref<platform::SceneObject> incomingLayout, outgoingLayout;

  platform::Ptr<BusinessEntity> entity;
  platform::Ptr<Production> production;
};

}  // namespace Ostrel
