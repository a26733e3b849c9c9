#pragma once

#include "city/offer_windows/widgets/promotion_window.h"
#include "platform/loop/task.h"
#include "platform/stream/event.h"

namespace platform {
class Slider;
class Template;
}  // namespace platform

namespace Ostrel {

class RandomQuestPromotion;
class RandomQuestPromotionHint;

// The walkthrough that lies over the window of an event.
class EventRules : public platform::Component {
 public:
  static void Describe(platform::Description<EventRules>);

  platform::Event<> OnClosed;
  bool IsOpen() const { return Object().IsSwitchedOn(); }
  virtual void Close() = 0;
  virtual void NextStep() { SetStep(currentStepIndex + 1); }
  void PrevStep();

 protected:
  void OnWake() override;
  virtual void SetStep(int index) = 0;

  platform::Ref<platform::Button> nextButton, backButton;
  int currentStepIndex = 0;

 private:
  platform::Ref<platform::Button> closeButton;
};

// What the main windows of the events share: the gift of the stage, the bar, the hint and the rules. It makes
// way for the award's window when the stage is won.
class EventWindow : public PromotionWindow {
 public:
  static void Describe(platform::Description<EventWindow>);

  void ShowHint();
  void ShowRules();
  void TryClose() override;  // the rules first

 protected:
  RandomQuestPromotion& TheEvent() const;
  virtual void FillQuests(bool hasJustStarted) = 0;
  virtual void OnProgressChanged();
  virtual EventRules& Rules() const = 0;
  virtual void OpenRules() = 0;

  platform::Ref<platform::Button> giftView;
  platform::Ref<platform::Text> progressText;

 private:
  bool StartsPromotion() const final { return false; }
  void Fill() final;
  void Refresh() final;
  void ShowGift();
  platform::Task<> ShowRulesDelayed();

  platform::Ref<platform::Button> hintButton, rulesButton;
  platform::Ref<platform::SceneObject> progressPanel;  // of the hint
  platform::Ref<platform::Slider> progressSlider;
  std::vector<platform::Ptr<platform::Template>> giftPrefabs;  // by stage
  platform::Ref<RandomQuestPromotionHint> promotionHint;
};

}  // namespace Ostrel
