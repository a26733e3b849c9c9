/*
 * Shows how much the player has of one currency or item. Init picks the resource and reads its
 * count once; after that the listeners added in OnWake pass each change to Follow, which drops
 * those of other resources. Init can be called again to turn the counter to another resource,
 * since the listeners do not depend on the type. The plus button, if there is one, is shown for
 * cash alone and leads to the bank.
 */
#include "city/feature_windows/widgets/resource_counter.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/profile_controller.h"
#include "city/windows/widgets/changing_counter.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ItemResourceCounterSetup) {
  BASE(Component);
  FIELDS(itemId, showLimit);
}

DESCRIBE(ResourceCounter) {
  BASE(Component);
  FIELDS(image, plusButton, counter);
}

void ResourceCounter::OnWake() {
  const ProfileController& player = TheProfile();
  player.CurrencyManager->OnCurrencyCountChanged.Add(
      this, [this](AwardType type, int count) { Follow(Ostrel::ResourceType(type), count); });
  player.Inventory->OnItemCountChanged.Add(
      this, [this](int id, int count) { Follow(ItemResourceType(id), count); });
  if (plusButton) plusButton->OnClick.Add(this, &ResourceCounter::OnPlusClick);
}

void ResourceCounter::Init(const std::optional<Ostrel::ResourceType>& type, bool showLimit) {
  type_ = type;
  if (plusButton) plusButton->Object().SetActive(type && type->Type == AwardType::cash);
  if (!type) {
    image->SetSprite({});
    return counter->Init(0);
  }
  IconsManager::Instance->SetResourceToIcon(*image, *type);
  const bool hasLimit = showLimit && type->Type == AwardType::item && type->Id;
  // With showLimit off, or for anything but an item with an id, this stays null and the counter
  // gets no limit.
  const Ptr<ItemData> item = hasLimit ? TheDataBase().GetItemData(*type->Id) : Ptr<ItemData>();
  counter->Init(TheCurrencies().GetResourceCount(*type), item ? std::optional(item->Limit) : std::nullopt);
}

Vector3 ResourceCounter::FlyTargetPosition() const { return image->Object().Position(); }

void ResourceCounter::Follow(const Ostrel::ResourceType& changed, int count) {
  // An empty type_ equals no resource, so before Init, or after Init without a type, changes leave
  // the counter alone.
  if (changed == type_) counter->ChangeTo(count);
}

void ResourceCounter::OnPlusClick() {
  if (type_->Type != AwardType::cash)
    return Vestra::Report::Error(Format("Unsupported resource type {}", type_->ToString()));
  BankWindow::OpenWindowOnTop(BankType::Cash);
}

}  // namespace Ostrel
