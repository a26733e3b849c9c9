#include "city/promotions/hud/promotion_status_helper.h"

#include "city/promotions/hud/promotion_button.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PromotionStatusHelper) {
  BASE(Component);
  FIELDS(ExclamationObj, RightAlignLocation);
}

PromotionStatusHelper& PromotionStatusHelper::Create(PromotionButton& promotionButton, Align align) {
  SceneObject& button = promotionButton.Object();
  Ref<PromotionStatusHelper> helper = button.FindBelow<PromotionStatusHelper>();
  if (!helper)
    helper = ResourcesManagerExt::InstantiatePrefab<PromotionStatusHelper>(*ResourcesManager::Instance, PATH,
                                                                           &button);
  helper->Init(*promotionButton.Promotion);
  if (align == Align::Right) {
    Vector3 place = helper->ExclamationObj->Position();
    place.x = helper->RightAlignLocation->Position().x;
    helper->ExclamationObj->SetPosition(place);
  }
  return *helper;
}

// At the first load of a day its window speaks for it.
void PromotionStatusHelper::Init(Promotion& shown) {
  promotion = shown;
  SetMark(!shown.firstLogin && !shown.redIconShowed);
  AdaptMarkToKind(*this, shown);
}

void PromotionStatusHelper::SetMark(bool value) {
  _mark = value;
  if (!ExclamationObj) return LogError("UpdateMark ExclamationObj null");
  ExclamationObj->SetActive(value);
  OnUpdatePromotionButton();
}

void PromotionStatusHelper::ShowMark() { ExclamationObj->SetActive(true); }

void PromotionStatusHelper::Clicked() {
  OnPromotionUIclick();
  if (Click != OnClick::Ignore) promotion->MarkRedIconAsShowed();
  if (Click == OnClick::ClearMark) SetMark(false);
}

}  // namespace Ostrel
