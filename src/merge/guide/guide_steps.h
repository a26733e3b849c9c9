#pragma once

#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "telemetry/analytics/events/session_events.h"

namespace Vestra {

class EventQuestController;
class ItemSelectController;

// One lesson of the guide. All that is saved of it is whether it is done; then it is never made again.
class GuideStep : public platform::Counted {
 public:
  void Initialize(TutorialStep step);

  static void ClearHints();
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
  virtual MergeBoardIdent Board() const { return MergeBoardIdent::Main; }
  platform::SignalStream PlayerTurnsAway() const;
  platform::Stream<ScreenState> Screens() const;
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
class GuideStepMerge : public GuideStep {
 public:
  using Funnel = AnalyticsController::FirstProgress_V2;
  GuideStepMerge(ItemType item, std::string msg, std::optional<Funnel> funnel = {})
      : MergeItem(item), _msgDialog(std::move(msg)), _appEventV2(funnel) {}

 protected:
  virtual void Run(const ItemContent& from, const ItemContent& to, float posY);

 private:
  void Register() final;

  const ItemType MergeItem;
  const std::string _msgDialog;
  const std::optional<Funnel> _appEventV2;
};

// At the lemon tree the guide gives up as soon as the player turns away from it.
class GuideStepLemonTreeMerge final : public GuideStepMerge {
 public:
  using GuideStepMerge::GuideStepMerge;

 private:
  MergeBoardIdent Board() const override { return MergeBoardIdent::LemonTree; }
  void Run(const ItemContent& from, const ItemContent& to, float) override;
};

// The tree gives its first lemon, or its second.
class GuideStepLemonTreeProduct final : public GuideStep {
 public:
  static constexpr ItemType NingMengShu = ItemType::ningmeng_shu_09;
  GuideStepLemonTreeProduct(int produced, std::string msg)
      : ProductCntFrom(produced), _msgDialog(std::move(msg)) {}

 private:
  MergeBoardIdent Board() const override { return MergeBoardIdent::LemonTree; }
  void Register() override;

  const int ProductCntFrom;
  const std::string _msgDialog;
  platform::Need<UserData> userData_;
  bool _dialogShown = false;
};

// The first customer is served; then the hand shows where the event's level is.
class GuideStepLemonTreeQuestComplete final : public GuideStep {
 public:
  explicit GuideStepLemonTreeQuestComplete(int questId) : questId_(questId) {}

 private:
  MergeBoardIdent Board() const override { return MergeBoardIdent::LemonTree; }
  void Register() override;
  void WatchCustomer();
  void Conclude();
  platform::Task<> ShowLevel();

  const int questId_;
  platform::Need<EventQuestController> questManager_;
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
  using Funnel = AnalyticsController::FirstProgress_V2;
  explicit GuideStepQuestComplete(int questId, std::optional<Funnel> funnel = {})
      : questId_(questId), appEvent2_(funnel) {}

 private:
  void Register() override;

  const int questId_;
  const std::optional<Funnel> appEvent2_;  // of those who leave the board although it is ready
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

  bool isSaid_ = false;  // since he has come to the board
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

// The button of the selected item tells more of it.
class GuideStepBook final : public GuideStep {
 private:
  void Register() override;
  void TrySelectFirstItem();
  platform::Task<> Run();
  void RunHand() const;
  void RunItemInfo();

  platform::NeedLater<MergeBoardController> boards_;
  bool isPointing_ = false;  // until the player has followed the hand, or done something else
};

}  // namespace Vestra
