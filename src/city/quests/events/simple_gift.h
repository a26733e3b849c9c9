/*
 * Declares a gift event and its window; the event holds the picture name and text key that the
 * window reads as it fills itself.
 */
#pragma once

#include "city/offer_windows/gifts/award_windows.h"

namespace Ostrel {

// A present that is taken with one tap.
class SimpleGiftPromotion final : public Promotion {
 public:
  static constexpr std::string_view WINDOW_PREFAB_PREFIX = "SimpleGift";

  explicit SimpleGiftPromotion(const PromotionSource& source);

  const std::string WindowImageName, DescKey;
  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  // Unlike the button's path, this one does not depend on PrefabsPrefix.
  std::string WindowPrefabPath() const override { return MainWindowPath(WINDOW_PREFAB_PREFIX); }
};

class SimpleGiftPromotionWindow final : public AwardPromotionWindow {
 public:
  static void Describe(platform::Description<SimpleGiftPromotionWindow>);

 private:
  void Fill() override;
  bool ClosesOnFailure() const override { return false; }
};

}  // namespace Ostrel
