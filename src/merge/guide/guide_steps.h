#pragma once

#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "telemetry/analytics/session_events.h"

namespace Vestra {

class ItemChestController;
class ItemSelectController;
class ItemStackController;

// One lesson of the guide. All that is saved of it is whether it is done; then it is never made again.
class GuideStep : public platform::Counted {
 public:
  void Initialize(TutorialStep step);

  static bool HaveViewPopup();
  static bool HaveOtherTutorial() { return GuideHandClick::IsShow() || GuideHandMerge::IsShow(); }

 protected:
  virtual void Register() = 0;
  virtual std::optional<TutorialStep> PreSolving() const { return {}; }  // it begins when that one is done

  // Until the step is done.
  template <class T, class F>
  void Watch(const platform::Stream<T>& trigger, F deed) {
    trigger.Until(Done(step_)).Subscribe(this, std::move(deed));
  }
  void Finish() { guide_->SetFinish(step_); }
  bool IsOnFreeBoard() const;                   // and nothing covers it
  platform::SignalStream BoardAppears() const;  // the player comes to it, or what covered it goes
  platform::SignalStream BoardChanges() const;  // that, or an item comes or moves
  platform::SceneObject& Anchor(const char* id) const;
  GuideController::Item Toolbox() const;

  platform::Need<GuideController> guide_;
  platform::Need<QuestController> quests_;
  platform::Need<ItemSelectController> selection_;

 private:
  platform::Stream<bool> Done(TutorialStep step) const {
    return guide_->GetStep(step).Values().First(std::identity());
  }

  platform::Need<ScreenController> screens_;
  platform::Need<platform::Container> container_;
  TutorialStep step_{};
};

// Two of a kind become one.
class GuideStepMerge final : public GuideStep {
 public:
  using Funnel = AnalyticsController::FirstProgress_V2;
  GuideStepMerge(ItemType item, std::string msg, std::optional<Funnel> funnel = {})
      : MergeItem(item), _msgDialog(std::move(msg)), _appEventV2(funnel) {}

 private:
  void Register() override;

  const ItemType MergeItem;
  const std::string _msgDialog;
  const std::optional<Funnel> _appEventV2;
};

// A tap on the toolbox gives an item.
class GuideStepProduct final : public GuideStep {
 private:
  void Register() override;

  platform::Need<UserData> userData_;
  bool _dialogShown = false;
};

// An order is handed in.
class GuideStepQuestComplete final : public GuideStep {
 public:
  explicit GuideStepQuestComplete(int questId) : questId_(questId) {}

 private:
  void Register() override;

  const int questId_;
};

// Shows nothing: the toolbox rests until it is done.
class GuideStepQuestClear final : public GuideStep {
 public:
  explicit GuideStepQuestClear(int questId) : questId_(questId) {}

 private:
  void Register() override;

  const int questId_;
};

// Until that order, each one that is ready is pointed at.
class GuideStepQuestsComplete final : public GuideStep {
 public:
  explicit GuideStepQuestsComplete(int questId) : questId_(questId) {}

 private:
  void Register() override;
  std::optional<TutorialStep> PreSolving() const override { return TutorialStep::Quest1000; }

  const int questId_;
};

// The city has quests too.
class GuideStepMainQuestButtonClick final : public GuideStep {
 private:
  void Register() override;
  std::optional<TutorialStep> PreSolving() const override { return TutorialStep::Quest1000; }
};

// Back on the board, the toolbox is where to go on.
class GuideStepItemSelect final : public GuideStep {
 private:
  void Register() override;
  std::optional<TutorialStep> PreSolving() const override { return TutorialStep::MainQuestButtonClick; }
};

// There is a bag.
class GuideStepShowClickInventory final : public GuideStep {
 private:
  void Register() override;
};

// A chest is taken from the stack, selected, opened and emptied.
class GuideStepOpenChest final : public GuideStep {
 private:
  void Register() override;
  GuideController::Item BlueChest(ChestState state) const;
  void PointTheWay();
  platform::Task<> PointAtOpened();

  platform::Need<ItemChestController> chests_;
  platform::Need<ItemStackController> stack_;
};

// The button of the selected item tells more of it.
class GuideStepBook final : public GuideStep {
 private:
  void Register() override;
  platform::Task<> Run();
};

}  // namespace Vestra
