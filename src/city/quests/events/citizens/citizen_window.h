/*
 * Declares the window of a citizens' quest event and the parts it drives: building buttons,
 * time-out panel, leaderboard tab and two-step rules. The window owns the flow and hands each part
 * the promotion or itself in Init, while the parts answer through events such as OnRestarted and
 * OnClosed. The Ref and Ptr fields named in each Describe are filled from the described scene
 * data, so they are not set in constructors.
 */
#pragma once

#include "city/quests/events/citizens/citizen_list.h"
#include "city/quests/events/event_window.h"
#include "city/windows/controls/toggles.h"
#include "platform/stream/event.h"

namespace platform {
class Toggle;
}  // namespace platform

namespace Ostrel {

class EntityData;
class GroupLeaderboard;
class LeaderboardPanel;
class RandomQuestChainPromotion;

// The ways to the buildings of a craft chain.
class ActionPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<ActionPanel>);

  // Takes any promotion, but the two building buttons come alive only for a craft chain that has
  // such buildings.
  void Init(CitizenQuestPromotionWindow& window, Promotion& promotion);

 private:
  platform::Ref<platform::Button> showOrderboardButton, showCraftButton, showQuestsButton;
};

// When the time is up: begin the stage anew, or pay for more.
class CitizenQuestTimeoutPanel final : public platform::Component {
 public:
  static void Describe(platform::Description<CitizenQuestTimeoutPanel>);

  void Init(RandomQuestPromotion& event);
  // Raised after the promotion's Restart has been called, so that the window can redraw its
  // progress.
  platform::Event<> OnRestarted;

 private:
  void Show();

  platform::Ref<platform::Text> description, itemText, restartTime, timeText, restartButtonText,
      prolongButtonText, prolongButtonCost;
  platform::Ref<platform::Image> itemIcon;
  platform::Ref<platform::SceneObject> prolongation;  // offered to one who has something to lose
  platform::Ref<platform::Button> restartButton, prolongButton;
  // Empty until Init, which the window calls only for events that can be prolonged on time-out.
  platform::Ptr<RandomQuestPromotion> promotion;
};

// Shows the player's rank, and whether it has risen or fallen since he last saw it.
class LeaderboardTab final : public Tab {
 public:
  static void Describe(platform::Description<LeaderboardTab>);

  // One look of the tab. There may be several, and UpdateTab fills them alike, so none shows an
  // older rank than another.
  struct Content {
    static void Describe(platform::Description<Content>);

    platform::Ref<platform::SceneObject> container, higherRankContainer, lowerRankContainer;
    platform::Ref<platform::Text> rankLabel;
  };

  // Sets the locked or open look. It may be called again when the player joins a group, and
  // UpdateTab then fills in the rank.
  void Init(CitizenQuestPromotionWindow& window, bool isEnabled);
  // Null stands for a leaderboard that is still loading. Otherwise the call also stores the shown
  // rank as viewed, so calling it twice removes the arrows.
  void UpdateTab(RandomQuestChainPromotion& promotion, const GroupLeaderboard* leaderboard);

 private:
  platform::Ref<platform::SceneObject> loaderContainer, lockContainer;
  platform::Ref<platform::Button> disabledButton;
  std::vector<Content> contentList;
};

// Two steps: the citizens, and the bar that their quests fill.
class CitizenQuestRules final : public EventRules {
 public:
  static void Describe(platform::Description<CitizenQuestRules>);
  // The last step is STEPS_COUNT - 1, here 1. The list of text keys needs at least this many
  // entries.
  static constexpr int STEPS_COUNT = 2;

  CitizenListController listController;  // its own rows
  void Init(const CitizenQuestPromotionWindow& window);
  void Show();
  void SetProgressIcon(const platform::Ptr<platform::Sprite>& icon);
  void Close() override;
  // Does nothing on the last step, where the complete button ends the rules instead.
  void NextStep() override;

 private:
  void SetStep(int index) override;

  platform::Ref<platform::Text> rulesTextField;
  platform::Ref<platform::Animator> questAnimator, progresAnimator;
  platform::Ref<platform::Button> completeButton;
  // The contents of the first are copied into the second when the rules open, and destroyed there
  // when they close.
  platform::Ref<platform::SceneObject> progresSource, progresContainer;
  platform::Ref<platform::SceneObject> stepsContainer;  // may be missing
  std::vector<std::string> locKeys;                     // by step
};

// Ties the quest rows, the stage awards and the contest together for one chain promotion. Its
// parts call back into it for switching tabs and showing hints.
class CitizenQuestPromotionWindow final : public EventWindow {
 public:
  static void Describe(platform::Description<CitizenQuestPromotionWindow>);

  // Meaningful once ShowTabs has run, and false before that.
  bool TabsEnabled() const { return tabsEnabled_; }
  float TabsOffset() const { return tabsOffset; }
  void ShowQuestsPanel();
  void ShowBuildHint();
  void ShowLeaderboardLockedHint(platform::Button& button);
  void JumpToBlueprint();

 private:
  // Views the base window's promotion as a chain, so the window must be opened for an event of
  // that kind.
  RandomQuestChainPromotion& Chain() const;
  void FillQuests(bool hasJustStarted) override;
  void OnProgressChanged() override;
  EventRules& Rules() const override { return *rules; }
  void OpenRules() override;
  void FollowSlots();
  bool HasNewsInSlots() const;
  void ShowTabs();
  void FindLeaderboard(int groupId);
  void OnLeaderboardFetched(const platform::Ptr<GroupLeaderboard>& board);
  void UpdateLeaderboardTab();
  void ShowLeaderboardHint();

  std::vector<platform::Ref<platform::SceneObject>> stageAwardViews;
  platform::Ref<platform::Image> progressItemIcon;
  platform::Ptr<platform::Template> listItemPrefab;
  CitizenListController listController;
  platform::Ref<platform::Button> buildingTip;  // may be missing
  platform::Ptr<platform::Template> tipPrefab, leaderboardHintPrefab, leaderboardLockedHintPrefab;
  platform::Ref<platform::SceneObject> tipLayout, questsPanel, tabsPanel, leaderboardHintLayout;
  platform::Ref<CitizenQuestRules> rules;
  platform::Ref<ActionPanel> actionPanel;  // may be missing
  platform::Ref<CitizenQuestTimeoutPanel> timeoutPanel;
  // How far the rules' steps move along x when tabs are shown. It is a described field, so the
  // scene data can replace this default.
  float tabsOffset = 88;
  platform::Ref<platform::Toggle> questsTab;
  platform::Ref<LeaderboardPanel> leaderboardPanel;
  platform::Ref<LeaderboardTab> leaderboardTab;

  // Null while a fetch is under way, which the tab shows as loading.
  platform::Ptr<GroupLeaderboard> leaderboard;
  bool tabsEnabled_ = false;
};

}  // namespace Ostrel
