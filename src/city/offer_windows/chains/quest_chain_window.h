#pragma once

#include <deque>

#include "city/offer_windows/gifts/award_windows.h"

namespace platform {
class Animator;
class CanvasGroup;
class Image;
}  // namespace platform

namespace Ostrel {

class PartAwardElement;
class YieldList;

class QuestChainPromotionWindow final : public AwardPromotionWindow {
 public:
  static void Describe(platform::Description<QuestChainPromotionWindow>);
  void OnShow();  // starts its quests, and opens the next of them

 private:
  void Fill() override;
  void ShowPictures();

  platform::Ref<LocalizationComponent> CaptureButton;
  platform::Ref<YieldList> yields;  // of the building that it gives
  platform::Ref<platform::Image> bgImagePlaceholder;
};

// The card in the award window of a promotion with quests: the awards of its present stage, and their claim.
class UniversalQuestChainPromotionAward : public platform::Component {
 public:
  static void Describe(platform::Description<UniversalQuestChainPromotionAward>);

  void Init(Promotion& claimed, BaseWindow& window);
  virtual void GetAward();
  void Close();

  // For its animations.
  void OnAppeared();
  void StartTrigger(const std::string& name);  // with the ending of its stage
  void PlayUE();                               // the awards, one after the other
  void FadeOut();                              // and then the rest

 protected:
  virtual void LoadPrefabs();
  platform::Ptr<Promotion> promotion;

 private:
  platform::Ref<platform::SceneObject> front, back, top;  // of the card before it turns
  std::vector<std::string> stagesTriggerPostfix;
  platform::Ref<WaitingButton> okButton;
  platform::Ref<platform::Animator> animator;
  platform::Ref<platform::SceneObject> awardLayout;
  platform::Ref<platform::CanvasGroup> canvasGroup;  // may be missing

  platform::Ref<BaseWindow> promotionWindow;
  int promotionStage = 0;
  std::deque<platform::Ref<PartAwardElement>> _effects;
};

}  // namespace Ostrel
