#pragma once

#include "lobby/passes/pass_marks.h"
#include "lobby/passes/widgets/pass_source.h"
#include "platform/ui/layout/recycling_list.h"

// The steps of a pass with their gifts.
namespace Vestra {

class RewardImage;

// One gift. A tap takes it, or else leads to what the player lacks for it.
class PassRewardView : public PassWidget {
 public:
  static void Describe(platform::Description<PassRewardView>);

  void SetData(PassSlot slot);
  PassSlot Slot() const { return slot_; }
  void GetEffect();  // it has been paid, and now flies to its place

 protected:
  void Redraw(const PassSource& pass) override;

  PassSlot slot_;

 private:
  void OnWake() override;
  void OnClickAccept();
  void OnClickItem();
  void Refuse(bool showsItem);

  platform::Ref<RewardImage> uiImageIcon;
  platform::Ref<platform::Button> _buttonAccept, _buttonItem;
  std::vector<ObjectRef> _goVip, _goFree;
  ObjectRef _goLock, _goAlreadyReward, _goCanReceive;
  ObjectRef _goTicket;        // in place of the gift that stands for the purchase
  bool _fixed = false;        // shows what the template shows, whatever the gift
  bool _explains = false;     // a gift out of reach opens the help
  bool _promisesVip = false;  // a gift that only lacks the ticket looks ready
};

// The gift that is to be taken next, or else the next one to be reached.
class NextRewardMiniPassItemView final : public PassRewardView {
 public:
  static void Describe(platform::Description<NextRewardMiniPassItemView>);

 private:
  void Redraw(const PassSource& pass) override;
};

// Always the next one to be reached.
class LevelRewardMiniPassItemView final : public PassRewardView {
 public:
  static void Describe(platform::Description<LevelRewardMiniPassItemView>);

 private:
  void Redraw(const PassSource& pass) override;
};

// Takes the lowest gift that waits. Its button is away while there is none.
class MiniPassReceiveNextButton final : public PassWidget {
 public:
  static void Describe(platform::Description<MiniPassReceiveNextButton>);

 private:
  void OnWake() override;
  void Redraw(const PassSource& pass) override;

  platform::Ref<platform::Button> _button;
};

// What a row says about one step.
class PassStepWidget : public PassWidget {
 public:
  static void Describe(platform::Description<PassStepWidget>);
  virtual void SetData(int step);

 protected:
  int _step = 0;
};

// Its number and its two gifts.
class PassStepView final : public PassStepWidget {
 public:
  static void Describe(platform::Description<PassStepView>);

  void SetData(int step) override;
  platform::Task<> GetEffectAsync(std::vector<PassSlot> unreceived);

 private:
  void Redraw(const PassSource& pass) override;

  platform::Ref<PassRewardView> _rewardFree, _rewardVip;
  platform::Ref<LobbyEventPassLevelIconVIew> _stepLevelIcon;
  ObjectRef _goBGUnlocked, _goBGLocked;
};

// All steps of a pass.
class PassStepsView : public platform::Component {
 public:
  static void Describe(platform::Description<PassStepsView>);

  virtual void Reload(int firstShown) = 0;
  virtual std::vector<platform::Ref<PassStepView>> ShownSteps() const = 0;  // rising
};

// Of a short pass: the template has a place for each step from 1 on.
class PassStepRow final : public PassStepsView {
 public:
  static void Describe(platform::Description<PassStepRow>);

  void Reload(int firstShown) override;
  std::vector<platform::Ref<PassStepView>> ShownSteps() const override;
};

// Of a long one: a heading and the steps from 0, on the recycling list beside it. With a mission row, that
// stands before the first step that is not open.
class PassStepList final : public platform::Extends<PassStepsView, platform::IListSource> {
 public:
  static void Describe(platform::Description<PassStepList>);

  void Reload(int firstShown) override;
  std::vector<platform::Ref<PassStepView>> ShownSteps() const override;
  void ReloadCurrent();  // where it stands
  void MoveToStep(int step, float second);
  void MoveToBottom();
  platform::RecyclingList& GetScroller() const { return *Object().Find<platform::RecyclingList>(); }
  int GetDataCount() const { return static_cast<int>(_datas.size()); }  // with the heading and the mission

 private:
  struct Entry {
    platform::Ref<platform::ListCell> kind;
    int step = -1;
  };

  int GetNumberOfCells(platform::RecyclingList&) override { return GetDataCount(); }
  float GetCellViewSize(platform::RecyclingList&, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;
  void ReloadData(float ratio);

  platform::Ref<platform::ListCell> _header, _cell, _mission;
  std::vector<Entry> _datas;
};

}  // namespace Vestra
