#include "city/windows/widgets/part_award_element.h"

#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/message_controller.h"
#include "core/resources/atlas_config.h"
#include "core/resources/resources_manager.h"
#include "core/time/time_formatter.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PartAwardElement) {
  BASE(Component);
  FIELDS(count, img, bg);
  OPERATIONS(OnAppeared);
}

Ptr<Template> PartAwardElement::GetPrefab(RewardTemplateType type) {
  constexpr std::string_view paths[] = {"Prefabs/UI/Windows/AwardWindow/PromotionAwardElement",
                                        "Prefabs/UI/Windows/Res/HorizontalPartAward",
                                        "Prefabs/UI/Windows/LevelUpWindows/PartAwardElement"};
  return ResourcesManager::Instance->LoadAsset<Template>(paths[static_cast<std::size_t>(type)], true);
}

void PartAwardElement::ShowIcon(const ResourceType& type) {
  IconsManager::Instance->SetResourceToIcon(*img, type);
  const Ref<OutlineEffect> outline = count->Object().Find<OutlineEffect>();
  if (outline && type.Type != AwardType::item)
    outline->SetColor(MessageController::Instance->GetColorByType(type.Type).colorOutLine);
}

void PartAwardElement::Init(const Resource& award, bool needBg) {
  ShowIcon(award.ResourceType());
  count->SetText(
      award.Type == AwardType::protectEnergy
          ? TimeFormatter::StaticTimeToString(TimeSpan::Seconds(award.Count()), StaticTimeFormat::MIN)
          : Format("+{}", award.Count()));
  if (bg) bg->SetActive(needBg);
}

void PartAwardElement::Init(const ResourceRate& resourceRate) {
  const AwardType type = resourceRate.ResourceType.Type;
  ShowIcon(resourceRate.ResourceType);
  if (type != AwardType::item) count->SetColor(MessageController::Instance->GetColorByType(type).colorText);
  count->SetText(resourceRate.Rate.ToString());
}

void PartAwardElement::Init(char bingoLetter) {
  IconsManager::Instance->SetIconToImage(*img, bingoLetter);
  count->SetText("1");
}

void PartAwardElement::Init(Vestra::ItemType itemType, bool needBg, int num) {
  img->SetSprite(Vestra::AtlasConfig::Instance->GetItemIcon(itemType));
  count->SetText(Format("+{}", num));
  if (bg) bg->SetActive(needBg);
}

void PartAwardElement::ResetAlpha() {
  if (const auto group = Object().Find<CanvasGroup>()) group->SetAlpha(1);
}

}  // namespace Ostrel
