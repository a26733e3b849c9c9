#pragma once

#include <functional>

#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/slots/random_quest_object.h"
#include "city/windows/base_window.h"

namespace platform {
class Template;
}
namespace Vestra {
class CustomMeshImage;
}

namespace Ostrel {

class BingoTableObject;
class BingoWindow;
class ChooseBingoTables;
class FlyingBall;
class TooltipPanel;
class WaitingSpinner;

// One of the three slots below the card.
class BingoQuestObject final : public RandomQuestObject<BingoQuest> {
 public:
  static void Describe(platform::Description<BingoQuestObject>);
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Bingo/BingoQuestObject";
  static BingoQuestObject& Create(platform::SceneObject& layout, BingoSlot& shown, BingoWindow& owner);

  void Init(BingoSlot& shown, BingoWindow& owner);
  void CreatAndPlayBall(int number, platform::SceneObject& tr, platform::Vector3 target,
                        Vestra::Callback<> onEndCallback, platform::Vector3 middlePos);

  void Skip(std::optional<int> boosterId) override;
  void OnCompleteClick() override;
  void OnSpeedUpClick() override;
  void OnClickHint() override;

 private:
  void OnWake() override;
  void CheckIsCompleted() override;
  void ClearSubscriptions() override;
  void ShowQuest();
  void CheckSameLetter();
  void OnQuestEnded(BingoSlot& itsSlot, const BingoQuest& ended);
  void SetWaiting(bool isWaiting);
  int Column() const;  // from the left
  void OnClickRemoveQuest(platform::Button& button);

  platform::Ref<Ostrel::FlyingBall> FlyingBall;
  platform::Ref<WaitingSpinner> waitingSpinner;
  std::vector<platform::Ref<platform::Button>> removeQuestButtons;
  platform::Ref<platform::SceneObject> removeQuestTooltipLayout;
  platform::Ptr<platform::Template> removeQuestTooltipPrefab;
  float leftX = 0, midX = -100, rightX = -200;  // shift the hint, by slot

  platform::Ref<BingoWindow> window;
  platform::Ref<BingoController> controller;
  std::vector<platform::Ptr<platform::Tie>> subscriptions;
};

// Shows what the bingo's controller has: three cards to choose from, the card with its quests, or its reward.
class BingoWindow : public BaseWindow {
 public:
  static void Describe(platform::Description<BingoWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/Bingo/BingoWindow";
  static std::string CurrentPath();  // that of the bingo shop's own while it has one
  static void CreateAndShow();

  platform::Event<> OnRefresh;  // a new quest has got its view

  void Init() override;
  void OnChooseTable(Vestra::Callback<> callBackAnim);
  // Made at the end of this frame, it lies over all else. The quests count as unseen for as long as one hides
  // them.
  void CreateTooltip(std::function<platform::Ref<TooltipPanel>()> make, bool blocksQuestsView,
                     platform::Keep keep);
  void WindowComeDown() override;
  void WindowComeOnTop() override;

  void OnShowRewards();
  void OnTakeReward();
  void JumpBlueprint();

  void SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) override;
  void UnSetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo alternative) override;

 protected:
  virtual TooltipPanel& CreateRewardsTooltip(platform::SceneObject& parent);

  platform::Ref<BingoController> bingoController;

 private:
  void UpdateView(bool initTable);
  void ShowPlayingArea(bool initTable);
  void ShowAwardState();
  void RemoveQuestCards();
  void ShowRules(bool show);
  void Freeze(Vestra::Callback<> next = {});
  void Unfreeze();
  void MarkQuestsViewed();

  void OnMainStatusChanged(MainBingoStatus status);
  void OnChosen();
  void OnQuestStarted(BingoQuest& quest);
  void OnQuestFinished(BingoSlot& slot, int number, BingoTable& table, BingoQuest& quest);

  void LeadToQuestReward();
  void LeadToRewards();
  void LeadToChoice();
  void LeadThroughRules();
  void FinishStepOn(platform::Button& button);

  platform::Ref<BingoTableObject> TableObject;
  platform::Ref<Ostrel::ChooseBingoTables> ChooseBingoTables;
  platform::Ref<platform::SceneObject> ActiveContainer, GetRewardObject, QuestsLayout, BingoHelpContainer,
      loader;
  platform::Ref<platform::Button> RewardButton, chestButton, rewardInfo, rulePanel, ruleTip;
  std::vector<platform::Ref<platform::SceneObject>> MiddlePositions;  // by slot: where its ball flies first
  platform::Ref<WaitingSpinner> waitingSpinner;
  platform::Ref<platform::Animator> ruleAnim, fadeInAnim, chooseHideAnim;
  bool skipAnim = false;
  float heightOfChoice = 0;  // the three cards need less room than the game

  platform::Vector2 size_;
  std::array<platform::Ref<BingoQuestObject>, BingoController::MAX_ONE_TIME_QUESTS> questCards_;
  platform::Ref<WindowedTutorialStep> tutorialStep;
  int blockingTooltips = 0;
  platform::Ref<TooltipPanel> currentTooltip;  // the latest
  std::vector<platform::Ref<Vestra::CustomMeshImage>> disabledMeshImages;
  bool isWindowDown = false;
  double standsStillFrom = 0;  // game time
  bool readyToRewardInited = false, isChoosingComplete = false;
  bool hasTutor = false;  // the rules are to be shown with the card
  bool hasAnim = false;   // the card is to fade in
};

}  // namespace Ostrel
