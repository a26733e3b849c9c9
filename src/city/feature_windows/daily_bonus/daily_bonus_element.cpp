#include "city/feature_windows/daily_bonus/daily_bonus_element.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/daily_bonus_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/windows/window_parts.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(DailyBonusElement) {
  BASE(Component);
  FIELDS(dayField, currencyField, energyField, otherField, background, itemImage);
}

void DailyBonusElement::Init(int day, DailyBonusElementState state) {
  using enum DailyBonusElementState;
  dayField->SetText(Localization::LocEx("#DAILY_BONUS_DAY", day));
  ShowBackground(state);
  for (const Ref<Image>& image : Object().FindAllBelow<Image>()) {
    if (!image->Object().Name().contains("iconBG")) continue;
    SetShown(*image, state != prevDay);
    IconsManager::SetWaitAssetToImage(*image, state == current ? "Sprite/Windows/DailyWindow/greenDB_under"
                                                               : "Sprite/Windows/DailyWindow/yellowDB_under");
  }
  for (const Ref<Text>& field : {currencyField, energyField, otherField}) SetShown(*field, state != prevDay);
  if (state != prevDay) return ShowAwards(day);
  ResourcesManagerExt::InstantiatePrefab(*ResourcesManager::Instance,
                                         "Prefabs/UI/Windows/DailyBonus/CheckDailyBonus", &Object());
}

void DailyBonusElement::ShowBackground(DailyBonusElementState state) {
  constexpr float todaysExtraHeight = 40;
  constexpr const char* byState[] = {"Sprite/Windows/DailyWindow/backPrev",
                                     "Sprite/Windows/DailyWindow/backCurrent",
                                     "Sprite/Windows/DailyWindow/backNext"};
  IconsManager::SetWaitAssetToImage(*background, byState[std::to_underlying(state)]);
  if (state != DailyBonusElementState::current) return;
  RectTransform& rect = RectTransform::Of(background->Object());
  rect.SetLength(Axis::Vertical, rect.Height() + todaysExtraHeight);
}

void DailyBonusElement::ShowAwards(int day) {
  for (const Ptr<Resource>& award : TheDataBase().DailyBonusDB->DailyAwardsData[day])
    FieldOf(award->Type).SetText(Format("+{}", award->Count()));
}

Text& DailyBonusElement::FieldOf(AwardType type) const {
  if (type == AwardType::cash || type == AwardType::money) return *currencyField;
  return type == AwardType::energy ? *energyField : *otherField;
}

void DailyBonusElement::SetItemdInfo(int itemId) {
  if (itemId > 0) IconsManager::Instance->SetItemIconToImage(*itemImage, itemId);
}

}  // namespace Ostrel
