/*
 * Declares the two pages and the quest row, which share one promotion handed to them by Init. The
 * base class ties a page to its toggle; the quest page serves as the source of a recycling list,
 * while the awards page holds a fixed row for each level. The tutorial walks use the toggle, the
 * scrolling and the award buttons offered here.
 */
#pragma once

#include "city/feature_windows/quests/quest_exercise_element.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/quests/slots/quest_slots.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Toggle;
}

// The two pages of the pass card's window.
namespace Ostrel {

class BaseTimer;
class PassCardItem;
class PassCardPairItem;
class TwoDirectionsSmoothScroller;

class QuestPasscardPromotionWindowTab : public platform::Component {
 public:
  static void Describe(platform::Description<QuestPasscardPromotionWindowTab>);

  // An override calls this one first, since the promotion is set here.
  virtual void Init(QuestPassCardPromotion& pass);
  void Show();
  bool IsCurrent() const;
  platform::Toggle& GetToggle() const { return *tab; }

 protected:
  // Empty until Init.
  platform::Ptr<QuestPassCardPromotion> promotion;

 private:
  platform::Ref<platform::Toggle> tab;
  QuestPasscardWindowTabType type = QuestPasscardWindowTabType::Quests;
};

// The quest of one slot, or the wait for it.
class PassCardQuestElement final : public ExerciseView, public IExerciseSkip {
 public:
  static void Describe(platform::Description<PassCardQuestElement>);
  using Slot = RandomQuestSlot<RandomPromotionQuest>;

  // The slot is read during the call and not kept; a change of its quest needs another Init.
  void Init(QuestPassCardPromotion& pass, const Slot& slot);
  void Skip(std::optional<int> boosterId) override;
  void ShowHint();

 private:
  void OnWake() override;
  void UpdateData() override;
  void UpdateCount() override;
  void OnReset() override;
  // Called with each update of the data and at both ends of a claim.
  void UpdateButtonsLayoutState();

  platform::Ref<platform::SceneObject> questView, loadImage, hintButton;
  platform::Ref<platform::Image> awardImg, icon;
  platform::Ref<platform::Text> awardText, countField, descText;
  platform::Ref<ExerciseSkipButton> skipButton;
  std::vector<platform::Ref<platform::SceneObject>> reachObjs;  // shown while it can be handed in
  platform::Ref<platform::CanvasGroup> buttonLayoutCanvasGroup;
  // Set before the quest is bound, because the updates of the row read it.
  platform::Ref<QuestPassCardPromotion> promotion;
  // The listener of the latest skip, kept so that the next one can cut it.
  platform::Ref<platform::Tie> skipReport;
};

// The quests, below the awards of the next level and of the last.
class PasscardQuestPanel final : public QuestPasscardPromotionWindowTab, public platform::IListSource {
 public:
  static void Describe(platform::Description<PasscardQuestPanel>);

  void Init(QuestPassCardPromotion& pass) override;

 private:
  using SlotPtr = platform::Ptr<PassCardQuestElement::Slot>;

  void OnEnable() override;
  void AddOpenSlots();
  // Redraws the rows as well, where UpdateProgress sees to the awards, the panels and the timer.
  void Reload();
  void UpdateProgress();
  // Counted from 1, and never past the last level.
  int NextLevel() const;

  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_questSlots.size()); }
  float GetCellViewSize(platform::RecyclingList&, int) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<platform::ListCell> _listItemCellView;
  platform::Ref<BaseTimer> intervalTimer;
  platform::Ref<platform::SceneObject> levelMaxLabel, timePanel, questContainer;
  platform::Ref<PassCardItem> _normalPass, _premiumLockPass;    // of the last level
  std::vector<platform::Ref<PassCardItem>> _premiumUnLockPass;  // both of the next
  // In the order shown, each slot once: sorted in Init, later ones added at the end, finished ones
  // taken out.
  std::vector<SlotPtr> _questSlots;
};

// A row for each level.
class PasscardAwardPanel final : public QuestPasscardPromotionWindowTab {
 public:
  static void Describe(platform::Description<PasscardAwardPanel>);

  void Init(QuestPassCardPromotion& pass) override;
  // Moves smoothly; the callback is used only when toTop is false.
  void ScrolltoCurrentLevel(bool toTop, Vestra::Callback<> done = {});
  void SetScrollerToIndex();
  bool IsScrolling() const;
  platform::Task<> ShowAwardTutorialScroll();  // from the first level to the last
  platform::Button& GetCurrentLevelRewardButton(bool isExtra) const;

 private:
  // An index into views, not a level.
  int CurrentRow() const;

  // The second is used once, for the last level.
  platform::Ref<PassCardPairItem> itemPrefab, LastReward;
  platform::Ref<platform::ScrollView> scrollRect;
  float duration = 1;
  // In the order of the levels, starting with level 1 at index 0.
  std::vector<platform::Ref<PassCardPairItem>> views;
  // Made at the end of Init, so none of the scrolling calls may come earlier.
  platform::Ref<TwoDirectionsSmoothScroller> scrollController;
};

}  // namespace Ostrel
