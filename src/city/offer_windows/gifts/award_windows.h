#pragma once

#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

// Windows of promotions that give their award for nothing once something has been done.
namespace Ostrel {

class OfferContents;
class PartialSlider;
class WaitingButton;
struct WindowsText;

// Shows what is still to be done, and then the button that takes the award.
class AwardPromotionWindow : public PromotionWindow {
 public:
  static void Describe(platform::Description<AwardPromotionWindow>);

 protected:
  AwardPromotionWindow() = default;
  void Fill() override;
  void Refresh() override;
  bool IsReady() const { return promotion->Status() == PromotionStatus::canTakeAward; }
  void ShowTexts(const WindowsText& texts);  // one that is empty stays as it is
  void ShowQuestProgress(const std::vector<int>& questIds);

  // Each may be missing.
  platform::Ref<LocalizationComponent> description;
  platform::Ref<platform::SceneObject> promoImagePlaceholder;

 private:
  platform::Ref<WaitingButton> getButton;
  // And these too.
  platform::Ref<platform::SceneObject> InProgressState, CompleteState;
  platform::Ref<OfferContents> awards;
  platform::Ref<PartialSlider> progressBar;
  platform::Ref<platform::Text> currentCount;
};

class ComeBackWindow final : public AwardPromotionWindow {
 public:
  static void Describe(platform::Description<ComeBackWindow>);

 private:
  void Refresh() override;
  bool ClosesOnFailure() const override { return false; }
  void OnUpdate() override;
  platform::Ref<platform::Slider> ProgressBar;
};

class ConnectFBWindow final : public AwardPromotionWindow {
 public:
  static void Describe(platform::Description<ConnectFBWindow>);
  void OnFbConnectClick();

 private:
  void Fill() override;
  void Refresh() override;
  bool ClosesOnFailure() const override { return false; }
  platform::Ref<WaitingButton> FbButton;
};

class BuildEntityPromotionWindow final : public AwardPromotionWindow {
 public:
  static void Describe(platform::Description<BuildEntityPromotionWindow>);
  void Show();  // the way to the next step of the building

 private:
  void Fill() override;
};

class ItemExchangePromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<ItemExchangePromotionWindow>);
  void OnClickShow();

 private:
  void Fill() override;

  platform::Ref<LocalizationComponent> description;
  platform::Ref<OfferContents> leftovers;
  platform::Ref<platform::Text> count;
  platform::Ref<WaitingButton> showButton;
};

}  // namespace Ostrel
