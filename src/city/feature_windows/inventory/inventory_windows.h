#pragma once

#include <map>

#include "city/config/goods/items_db.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

class TileList;

ENUM(InventoryCategory, Miscellaneous, Rewards, Port, Specialists, Energy);
using InventoryItems = std::vector<platform::Ptr<ItemData>>;

// A button for each category of which the player has something.
class InventoryCategoryWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<InventoryCategoryWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/Inventory/InventoryCategoryWindow";

  static bool BelongsTo(InventoryCategory category, const ItemData& item);  // perhaps to several
  static InventoryItems GetItemsByCategory(InventoryCategory category);     // of those that he has
  static void OpenInventory(InventoryItems items);
  static void OpenInventoryByCategory(InventoryCategory category) {
    OpenInventory(GetItemsByCategory(category));
  }

  void Init() override;
  std::optional<TrackData> GetTrackData() const override {
    return TrackData{FirstSessionTrackName::inventory};
  }

 private:
  void UpdateButtons();

  std::map<InventoryCategory, platform::Ref<platform::Button>> categoryButtons;
};

// An item with its count. One with a bonus can be used.
class InventoryItem final : public platform::Component {
 public:
  static void Describe(platform::Description<InventoryItem>);

  static bool IsUsable(const ItemData& item) { return item.Type == ItemType::BonusItem; }
  void Reuse(ItemData& shown);
  void Use();

 private:
  platform::Ref<platform::Text> Name, Number;
  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::Button> Button;
  platform::Ptr<ItemData> item_;
};

// The items of one category, those that can be used first.
class InventoryWindow final : public BaseWindow, public IWindowFromData<InventoryItems> {
 public:
  static void Describe(platform::Description<InventoryWindow>);
  static constexpr std::string_view PrefabPath = "Prefabs/UI/Windows/Inventory/InventoryWindow";

  static bool IsEnergyItem(const ItemData& item) {
    return item.Source == ItemSource::Buy || item.Type == ItemType::BonusItem;
  }

  using BaseWindow::Init;
  void Init(const InventoryItems& items) override;
  void Back();
  void TryClose() override;  // the back key leads back to the categories

 private:
  void UpdateItemsViewList();

  platform::Ref<TileList> scroll, treasures;  // larger tiles with buttons, or smaller ones without
  InventoryItems items_, shown_;
};

}  // namespace Ostrel
