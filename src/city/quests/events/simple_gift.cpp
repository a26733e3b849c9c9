/*
 * Sets up a gift event that starts by itself, and puts its text and picture into the window when
 * that is filled.
 */
#include "city/quests/events/simple_gift.h"

#include "city/config/languages/localization_component.h"
#include "city/promotions/triggers/conditions.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

// The base is built before the members, so PrefabsPrefix is ready when WindowImageName is made
// from it.
SimpleGiftPromotion::SimpleGiftPromotion(const PromotionSource& source)
    : Promotion(PromotionType::simple_gift, source, Starts::ByItself),
      WindowImageName(PrefabsPrefix + "WindowImage"),
      DescKey(source.Parameters().GetText("descKey")) {
  AddCondition(PromotionStatus::showed, AndroidDeviceCondition());
}

DESCRIBE(SimpleGiftPromotionWindow) { BASE(AwardPromotionWindow); }

void SimpleGiftPromotionWindow::Fill() {
  AwardPromotionWindow::Fill();
  const auto& gift = promotion->As<SimpleGiftPromotion>();
  description->SetAsLangKey(gift.DescKey);
  ShowContent(gift.WindowImageName, *promoImagePlaceholder);
}

}  // namespace Ostrel
