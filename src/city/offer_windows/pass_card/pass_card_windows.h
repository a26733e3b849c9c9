/*
 * Declares the windows of a running pass card and the data that the main one hands to the level-up
 * window. The main window lives on events and a check in each update, the level-up window on one
 * claim and its completion, and the remaining ones are filled once when they open. Those derived
 * from PromotionWindow work on the promotion they were opened with, while the level-up window gets
 * its own through PassCardLevelUpData.
 */
#pragma once

#include "city/feature_windows/rewards/reward_window.h"
#include "city/offer_windows/widgets/promotion_window.h"

namespace platform {
class Slider;
}

// The windows of a pass card's season.
namespace Ostrel {

class OfferBuyButton;
class PassCardLevelDisc;
class PasscardAwardPanel;
class PasscardQuestPanel;
class QuestPassCardGuidePanel;
class QuestPassCardPromotion;
class QuestPassCardRules;
class WaitingButton;

// Its promotion has to be a QuestPassCardPromotion: Pass() casts it at each use, and no second
// reference is kept.
class QuestPasscardPromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<QuestPasscardPromotionWindow>);

  void OpenBuyExtraPassCardWindow();
  void OpenCommonPassCardTips();
  void OnClickToScroll();
  void ClickToQuest();
  void OnClickRule();
  void OnCloseClick();
  // Turns closing by a free click back on after a window on top has gone, except during the rules.
  void WindowComeOnTop() override;

  // --- For its rules
  using BaseWindow::LockAllExcept;
  bool IsUndisturbed() const;  // it is in front, and no claim is under way

 private:
  QuestPassCardPromotion& Pass() const;
  void Fill() override;
  void Refresh() override;
  void OnUpdate() override;
  void OnAwardsShown(bool isShown);
  int ClaimableCount() const;
  void UpgradePasscardLevel();
  platform::Task<> ShowRules();
  platform::Task<> ShowRewardRules();
  // Both tutorials call it in pairs, true before their first wait and false at the end. A missed
  // second call would leave the window locked.
  void SetRulesOpen(bool isOpen);

  platform::Ref<platform::Image> scoreImg;
  platform::Ref<platform::Text> scoreText;
  platform::Ref<platform::Slider> progress;
  platform::Ref<PassCardLevelDisc> levelDisc;
  // The button and the mark of ownership follow separate questions to the pass, so both are hidden
  // when the extra card is neither owned nor for sale.
  platform::Ref<platform::SceneObject> buyExtraPasscardBtn, extraOwned, _normalBgButton;
  platform::Ref<platform::Text> _tipsCount;  // on its badge
  platform::Ptr<platform::Template> _tips;
  platform::Ref<PasscardQuestPanel> questsTab;
  platform::Ref<PasscardAwardPanel> awardsTab;
  platform::Ref<QuestPassCardRules> rules;
  platform::Ref<QuestPassCardGuidePanel> guidePopup;
  // The first is true while a tutorial runs, the second records a click on the X during that time,
  // and the third is set by the level-up window and cleared when OnUpdate starts the reward
  // tutorial.
  bool areRulesOpen = false, closesAfterRules = false, isRewardTutorialDue = false;
};

struct PassCardLevelUpData : RewardWindowData {
  // Build it before the level is claimed: header and awards are those of GetPassCardLevel() + 1,
  // so at level 4 it announces level 5. Built after the claim, it would announce level 6.
  PassCardLevelUpData(QuestPassCardPromotion& pass, Vestra::Callback<> toAwards,
                      Vestra::Callback<> toTutorial);

  platform::Ptr<QuestPassCardPromotion> Promotion;
  // The first runs only for the button that leads to the awards, the second after either button if
  // the reward tutorial is still needed.
  Vestra::Callback<> onClickToScroll, onNeedShowRewardTutorial;
};

// Takes the next level, and shows the awards that wait there. It closes only once the level has come.
class PromotionPassCardLevelUpWindow final : public RewardWindow,
                                             public IWindowFromData<PassCardLevelUpData> {
 public:
  static void Describe(platform::Description<PromotionPassCardLevelUpWindow>);
  using Data = PassCardLevelUpData;

  using RewardWindow::Init;
  void Init(const Data& given) override;
  void CloseHandler();
  void OnClickToScroll();

 private:
  void CloseAnd(const Vestra::Callback<>& goOn);
  void CloseWindowIfNeed();

  platform::Ref<WaitingButton> CloseButton, toScrollCloseButton;
  // Empty until Init has been given its data; both buttons rely on it.
  std::optional<Data> levelUp;
  // Set by the first click on a button. Until then a completed claim leaves the window open, so
  // the awards can be looked at.
  bool waitForClose = false;
};

// The best of what the extra card brings, and the wonders that its last award is good for. Each part may be
// missing.
class ExtraPassCardShowcase final : public platform::Component {
 public:
  static void Describe(platform::Description<ExtraPassCardShowcase>);

  void Init(const QuestPassCardPromotion& pass);

 private:
  // The first shows the extra award of level 10, the second that of the last level, and the third
  // is the tile copied for each wonder.
  platform::Ref<platform::Image> halfExtraIcon, extraImage, entityPrefab;
  platform::Ref<platform::Text> EnergyExtraIconName, extraName;
  platform::Ref<platform::Button> extraHintButton;
  platform::Ref<platform::SceneObject> entityContent;
};

// Closes itself as soon as its button reports the purchase.
class BuyExtraPassCardWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<BuyExtraPassCardWindow>);

 private:
  void Fill() override;

  platform::Ref<ExtraPassCardShowcase> showcase;
  platform::Ref<OfferBuyButton> buyButton;
};

// Announces a season.
class BasePromotionBannerWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<BasePromotionBannerWindow>);

  void OnGotoClick();

 private:
  void Fill() override;

  platform::Ref<ExtraPassCardShowcase> showcase;
};

}  // namespace Ostrel
