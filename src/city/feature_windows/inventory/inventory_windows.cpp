#include "city/feature_windows/inventory/inventory_windows.h"

#include <climits>

#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/collect/collect_items.h"
#include "city/feature_windows/inventory/use_item.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/messages.h"
#include "city/profile/profile_controller.h"
#include "city/windows/lists/tile_list.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/collections/sequences.h"
#include "devtools/debug_controller.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/input/double_click.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(InventoryCategoryWindow) {
  BASE(BaseWindow);
  FIELDS(categoryButtons);
}
DESCRIBE(InventoryItem) {
  BASE(Component);
  FIELDS(Name, Number, Icon, Button);
  OPERATIONS(Use);
}
DESCRIBE(InventoryWindow) {
  BASE(BaseWindow);
  FIELDS(scroll, treasures);
  OPERATIONS(Back);
}

namespace {

struct CategoryRule {
  InventoryCategory category;
  ItemType type;
  std::vector<ItemSource> sources;
  std::optional<ItemType> except = {};

  bool Takes(const ItemData& item) const {
    return item.Type != except && (item.Type == type || Vestra::Contains(sources, item.Source));
  }
};

const CategoryRule kCategoryRules[] = {
    {InventoryCategory::Rewards,
     ItemType::Blueprint,
     {ItemSource::Earn, ItemSource::BingoShop, ItemSource::BingoShopOffer, ItemSource::Orderboard,
      ItemSource::PromotionCraft}},
    {InventoryCategory::Port, ItemType::NeedToCraftItem, {ItemSource::Craft}, ItemType::BonusItem},
    {InventoryCategory::Specialists, ItemType::NeedToLearn, {ItemSource::Colledge, ItemSource::University}},
    {InventoryCategory::Energy, ItemType::BonusItem, {ItemSource::Buy}},
};

InventoryItems VisibleItemsOf(InventoryCategory category) {
  InventoryItems items = InventoryCategoryWindow::GetItemsByCategory(category);
  std::erase_if(items, [](const Ptr<ItemData>& item) { return item->Hidden; });
  return items;
}

}  // namespace

// --- The categories

bool InventoryCategoryWindow::BelongsTo(InventoryCategory category, const ItemData& item) {
  const bool isTheRest = category == InventoryCategory::Miscellaneous;
  return isTheRest != std::ranges::any_of(kCategoryRules, [&](const CategoryRule& rule) {
           return (isTheRest || rule.category == category) && rule.Takes(item);
         });
}

InventoryItems InventoryCategoryWindow::GetItemsByCategory(InventoryCategory category) {
  InventoryItems items;
  for (const ItemContainer& held : TheInventory().Items()) {
    if (BelongsTo(category, *held.Data)) items.push_back(held.Data);
  }
  return items;
}

void InventoryCategoryWindow::OpenInventory(InventoryItems items) {
  TheWindows().OpenWindowOnTop(InventoryWindow::PrefabPath, std::move(items), true);
}

void InventoryCategoryWindow::Init() {
  for (const auto& [category, button] : categoryButtons)
    button->OnClick.Add(this, [category] { OpenInventory(VisibleItemsOf(category)); });
  UpdateButtons();
  TheInventory().OnItemCountChanged.Add(this, &InventoryCategoryWindow::UpdateButtons);
}

void InventoryCategoryWindow::UpdateButtons() {
  for (const auto& [category, button] : categoryButtons)
    button->SetInteractable(!VisibleItemsOf(category).empty());
}

// --- An item

void InventoryItem::Reuse(ItemData& shown) {
  item_ = shown;
  const std::string name = Localization::Loc(Localization::GetItem(shown.Id));
  Name->SetText(DebugController::Instance->DebugUtils ? Format("{} ({})", name, shown.Id) : name);
  IconsManager::Instance->SetItemIconToImage(*Icon, shown.Id);
  const int count = TheInventory().GetItemCount(shown.Id);
  const bool isLimited = shown.Limit < INT_MAX;
  Number->SetText(isLimited ? Localization::LocEx("#X_OF_Y", JsonObject{{"x", count}, {"y", shown.Limit}})
                            : std::to_string(count));
  SetShown(*Button, IsUsable(shown));
}

void InventoryItem::Use() {
  const Ptr<ItemData> used = item_;
  const Ref<BaseWindow> window = Object().FindAbove<BaseWindow>();
  const Vector3 position = Button->Object().Position();
  UseInventoryItem(used->Id);
  // Another item moves up to its place, and the next quick tap is not meant for that.
  if (!TheInventory().HaveItems(used->Id, 1)) DoubleClick::CountsOnce();
  for (const Ptr<Resource>& bonus : used->Bonus.value_or(Resources())) {
    if (bonus->Type == AwardType::energy) PictureCanvasMessage::CreateResourseMsg(*bonus, true, position);
    TheProfile().AddResource(*bonus);
  }
  if (Vestra::Contains(kCollectItems, used->Id, &CollectItem::itemId)) window->Close();
}

// --- The list

void InventoryWindow::Init(const InventoryItems& items) {
  items_ = items;
  std::ranges::stable_partition(items_, [](const Ptr<ItemData>& item) { return IsEnergyItem(*item); });
  const bool hasUsable =
      std::ranges::any_of(items_, [](const auto& item) { return InventoryItem::IsUsable(*item); });
  SetShown(*scroll, hasUsable);
  SetShown(*treasures, !hasUsable);
  if (!hasUsable) scroll = treasures;
  UpdateItemsViewList();
  TheInventory().OnItemCountChanged.Add(this, &InventoryWindow::UpdateItemsViewList);
}

void InventoryWindow::UpdateItemsViewList() {
  shown_ = items_;
  std::erase_if(shown_, [](const Ptr<ItemData>& item) { return !TheInventory().HaveItems(item->Id, 1); });
  const auto fill = [this](InventoryItem& tile, int index) { tile.Reuse(*shown_[index]); };
  scroll->Show<InventoryItem>(this, shown_.size(), fill, std::optional(scroll->GetState()));
}

void InventoryWindow::Back() { WindowManager->OpenWindowOnTop(InventoryCategoryWindow::PREFAB_PATH, true); }

void InventoryWindow::TryClose() {
  if (CanClose()) Back();
}

}  // namespace Ostrel
