/*
 * Fills an icon and an amount for a resource, with the text depending on where the element is
 * used. Init stores type and count and then draws them, while Create copies a prefab for a rate
 * and writes its text directly. A later change of the amount can be animated from the stored
 * count.
 */
#include "city/hud/widgets/resource_element.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/windows/widgets/changing_counter.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ResourceElement) {
  BASE(Component);
  FIELDS(Image, Count, glow, unknownEnabled);
}

ResourceElement& ResourceElement::Create(const ResourceRate& resourceRate, const ResourceElement& prefab,
                                         SceneObject& parent) {
  ResourceElement& element = Instantiate(prefab, &parent);
  // Activated explicitly, so an inactive element can serve as the prefab.
  element.Object().SetActive(true);
  element.Count->SetText(resourceRate.Rate.ToString());
  IconsManager::Instance->SetResourceToIcon(*element.Image, resourceRate.ResourceType);
  return element;
}

void ResourceElement::Init(const Resource& resource, ResourceElementType type) {
  Init(resource.ResourceType(), resource.Count(), type);
}

void ResourceElement::Init(const Ostrel::ResourceType& resourceType, int count, ResourceElementType type) {
  // Both fields must be stored before CountText, which reads them.
  resourceType_ = resourceType;
  resourceCount = count;
  Count->SetText(CountText(type));
  // Without an icon the rest is skipped, the glow included.
  if (!Image) return;

  if (type == ResourceElementType::big && !resourceType.IsSimple()) {
    IconsManager::Instance->SetIconToImageBig(*Image, resourceType.Type);
  } else {
    IconsManager::Instance->SetResourceToIcon(*Image, resourceType, {}, unknownEnabled);
  }
  if (glow) glow->SetActive(type == ResourceElementType::questComplete);
}

std::string ResourceElement::CountText(ResourceElementType type) const {
  // For this type the count is a number of seconds and is shown as a time.
  if (resourceType_.Type == AwardType::protectEnergy)
    return TimeFormatter::StaticTimeToString(TimeSpan::Seconds(resourceCount), StaticTimeFormat::MIN);
  if (resourceType_.Type == AwardType::item && unknownEnabled) {
    const Ptr<ItemData> item = TheDataBase().GetItemData(resourceType_.Id.value_or(0));
    if (item && item->IsCompensationAvailable()) return {};  // it is a surprise
  }
  // A count of 50 reads 50 as a price and +50 for the other kinds.
  return Format("{}{}", type == ResourceElementType::price ? "" : "+", resourceCount);
}

void ResourceElement::SetCountAnimated(int value) {
  auto& counter = Count->Object().FindOrAdd<ChangingCounter>();
  counter.rectToScale = Object();
  // The exchange hands the old count to the counter as its start and stores the new one at once.
  // Going from 10 to 25, ResourceCount() already returns 25 while the counter starts at 10.
  counter.Init(std::exchange(resourceCount, value));
  counter.ChangeTo(value);
}

}  // namespace Ostrel
