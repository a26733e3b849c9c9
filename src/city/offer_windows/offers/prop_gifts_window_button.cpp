/*
 * Can tie a promotion's button to one fixed window: CleanButton clears the click handlers and then
 * adds OpenWindow, in that order, or the new handler would be lost too.
 */
#include "city/offer_windows/offers/prop_gifts_window_button.h"

#include "city/offer_windows/widgets/promotion_window.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PropGiftsWindowButton) {
  BASE(PromotionButton);
  FIELDS(button);
  OPERATIONS(CleanButton, OpenWindow);
}

void PropGiftsWindowButton::CleanButton() {
  button->OnClick.Clear();
  button->OnClick.Add(this, &PropGiftsWindowButton::OpenWindow);
}

void PropGiftsWindowButton::OpenWindow() { PromotionWindow::Queue(PREFAB_PATH, Promotion); }

}  // namespace Ostrel
