#include "city/windows/widgets/need_resource_element.h"

#include "city/economy/currency_manager.h"
#include "city/economy/inventory.h"
#include "city/profile/profile_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "core/widgets/city_texts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

// By ResourceElementType.
constexpr std::string_view elementPaths[] = {
    "Prefabs/UI/Windows/Res/BigResourceContainer",
    "Prefabs/UI/Windows/QuestCompleteWindow/ResourceElement",
    "Prefabs/UI/Windows/SocialWindow/Mail/MailAwardElement",
    "Prefabs/UI/Windows/ShopWindow/PriceElement",
    "Prefabs/UI/Windows/QuestsWindow/QuestAwardElement",
    "Prefabs/UI/Windows/QuestCompleteWindow/ResourceElement",
    "Prefabs/UI/Windows/QuestCompleteWindow/ResourceElementRent",
    "Prefabs/UI/Windows/SettingsWindow/NewsAwardElement",
    "Prefabs/UI/Windows/MailAward",
    "Prefabs/UI/Windows/DailyBonusWindow/DailyBonusBuildingAward",
    "Prefabs/UI/Windows/Promotions/DailyOfferBuildingProducion",
};
static_assert(std::size(elementPaths) == static_cast<std::size_t>(ResourceElementType::dailyOffer) + 1);

}  // namespace

DESCRIBE(NeedResourceElement) {
  BASE(ResourceElement);
  FIELDS(colorChangeEnabled);
  OPERATIONS(OnAppeared);
}

NeedResourceElement& NeedResourceElement::Create(const Resource& res, SceneObject& layout,
                                                 ResourceElementType type) {
  NeedResourceElement& element = *ResourcesManagerExt::InstantiatePrefab<NeedResourceElement>(
      *ResourcesManager::Instance, elementPaths[static_cast<std::size_t>(type)], &layout);
  element.Init(res, type, element.colorChangeEnabled);
  return element;
}

NeedResourceElement& NeedResourceElement::Create(const NeedResourceElement& source, const Resource& res,
                                                 SceneObject& layout, ResourceElementType type) {
  NeedResourceElement& element = Instantiate(source, &layout);
  element.Object().SetActive(true);
  element.Init(res, type, element.colorChangeEnabled);
  return element;
}

void NeedResourceElement::OnWake() {
  // It holds still until it is its turn to appear.
  if (const auto animator = Object().Find<Animator>()) animator->SetEnabled(false);
  const Ref<ProfileController> profile = ProfileController::Instance;
  if (!profile || !profile->CurrencyManager) return;
  profile->CurrencyManager->OnCurrencyCountChanged.Add(this, &NeedResourceElement::UpdateColor);
  profile->Inventory->OnItemCountChanged.Add(this, &NeedResourceElement::UpdateColor);
}

void NeedResourceElement::Init(const Resource& resource, ResourceElementType typeElement,
                               bool showsShortage) {
  colorChangeEnabled = showsShortage;
  Init(resource, typeElement);
  UpdateColor();
}

void NeedResourceElement::UpdateColor() {
  if (!colorChangeEnabled || ResourceType().Type == AwardType::unknown) return;
  if (TheCurrencies().HaveResource(*Resource::Create(ResourceType(), ResourceCount())))
    return Utils::SetDefaultCounterColorWithOutline(*Count);
  Utils::SetNotEnoughCounterColorWithOutline(*Count);
}

}  // namespace Ostrel
