#pragma once

#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Button;
}

namespace Ostrel {

class Hole;
class LocalizationComponent;
class PasscardAwardPanel;
class QuestPasscardPromotionWindow;

// A few pages about the pass card, over its window. The back key puts them away.
class QuestPassCardGuidePanel final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestPassCardGuidePanel>);

  void Open();
  void Hide();
  void OnClickNextPage() { OnSetPageState(pageNum + 1); }
  void OnClickLastPage() { OnSetPageState(pageNum - 1); }
  bool IsOpen() const { return Object().IsSwitchedOn(); }
  platform::Event<> OnHidden;

 private:
  void OnWake() override;
  void OnSetPageState(int page);

  std::vector<platform::Ref<platform::SceneObject>> guideContentList;
  int pageNum = 0;
};

// Walks the player through the window, which is locked meanwhile. Each walk is over when its task is.
class QuestPassCardRules final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestPassCardRules>);
  static constexpr std::string_view locTag = "#PASSPORT_GUIDANCE", locRewardTag = "#PASSCARD_REWARD_GUIDE";

  platform::Task<> Show();                                      // in his first season
  platform::Task<> ShowAwardTutorial(std::string tutorialKey);  // in each later one
  platform::Task<> ShowRewardTutorial(bool isExtraForSale);     // at his first award
  void bgClick() { isBackgroundTapped = true; }
  void ShowWayOut(bool show);  // the X, which is locked during most steps

 private:
  void OnDestroy() override;
  void SetRuleText(std::string_view key);  // none hides the bubble
  void LockTo(platform::Ref<platform::SceneObject> control = {});
  Hole& CreateHole();
  void StopPointing();

  platform::Task<> WaitForBackground();
  platform::Task<> Say(std::string key);
  void LockToOrLeave(platform::SceneObject& control);
  template <class Test>
  platform::Task<> WaitUntilLeftOr(Test isDone);
  platform::Task<bool> LeadToAwards(bool byHand);
  platform::Task<> LeadToBuyButton(std::string key, bool byHand);
  platform::Task<> PointAtAward(bool isExtra);

  platform::Ref<QuestPasscardPromotionWindow> window;
  platform::Ref<PasscardAwardPanel> awardsTab;
  platform::Ref<QuestPassCardGuidePanel> guidePopup;
  platform::Ref<LocalizationComponent> rulesText;
  platform::Ref<platform::SceneObject> rulesPanel, backgroundBtn;
  platform::Ref<platform::Button> buyButton, closeButton;
  platform::Ref<Hole> hole;
  bool isBackgroundTapped = false;
};

}  // namespace Ostrel
