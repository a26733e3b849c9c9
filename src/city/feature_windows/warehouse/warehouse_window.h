#pragma once

#include <map>

#include "city/feature_windows/warehouse/warehouse_stock.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class EntityYields;
class LocalizationComponent;
class SkinData;
class TileList;

// An entry of the warehouse: to be placed, or with the reason why it cannot be.
class WarehouseWindowItem final : public platform::Component {
 public:
  static void Describe(platform::Description<WarehouseWindowItem>);

  void Reuse(const WarehouseWindowItemData& entry);
  platform::Button& TutorialButton() const;

  void Place();
  void ShowLocationHint();
  void OnTravelClick();

 private:
  platform::Ptr<SkinData> GetSkinData() const;
  void UpdateLock(bool isSkin);
  void Lock(const std::string& reason, platform::Button& button, bool hasHint);

  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> nameField, countField, unlockInfo;
  platform::Ref<LocalizationComponent> travelButtonText;
  platform::Ref<platform::Button> placeButton, backgroundButton, unlockHintButton, travelButton;
  platform::Ref<platform::SceneObject> lockOverlay, unlockTitle, skinImage;
  platform::Ref<EntityYields> yields;

  WarehouseWindowItemData data;
};

// What the player owns and has not placed: all of it, or one page of the shop.
class WarehouseWindow final : public BaseWindow, public IWindowFromData<ShopPage> {
 public:
  static void Describe(platform::Description<WarehouseWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/Warehouse/WarehouseWindow";
  static constexpr std::string_view ALL_EMPTY_KEY = "#EMPTY_WAREHOUSE",
                                    CUR_EMPTY_KEY = "#NOT_CURRENTLY_OWNED";

  // Points at the entry of an entity, and is over when the window closes.
  class Step final : public WindowedTutorialStep {
   public:
    Step(int id, bool lockVisual, const TutorialStepOptions& options)
        : WindowedTutorialStep(PREFAB_PATH, options, id, TutorialStepInfo::none, lockVisual), entityId_(id) {}

   private:
    void OnStartWindowStep() override;
    void OnStepInterruptedByWindowClose() override { Finish(); }

    const int entityId_;
  };

  void Init() override { InitInternal({}); }
  void Init(const ShopPage& page) override { InitInternal(page); }
  void SetToggle(ShopPage page, bool enable);
  void GoShopPage();

 private:
  void InitInternal(std::optional<ShopPage> page);
  void ShowBuildings(std::optional<ShopPage> page);

  std::map<ShopPage, platform::Ref<platform::Toggle>> tabs;
  platform::Ref<platform::Toggle> allTab;
  platform::Ref<LocalizationComponent> EmptyStorageLoc;
  platform::Ref<platform::SceneObject> emptyPanel;
  platform::Ref<TileList> scroll;

  std::vector<WarehouseWindowItemData> entries_;
};

}  // namespace Ostrel
