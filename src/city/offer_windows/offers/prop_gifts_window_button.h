#pragma once

#include "city/promotions/hud/promotion_button.h"

namespace platform {
class Button;
}

namespace Ostrel {

// The disc of an offer of bonus items. Its template can have it lead to the plain window of such offers,
// whatever window the promotion names.
class PropGiftsWindowButton final : public PromotionButton {
 public:
  static void Describe(platform::Description<PropGiftsWindowButton>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/PropGiftsWindow/PropGiftsWindow";

  void CleanButton();  // from now on a tap only does OpenWindow
  void OpenWindow();

 private:
  platform::Ref<platform::Button> button;
};

}  // namespace Ostrel
