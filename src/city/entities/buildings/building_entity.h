#pragma once

#include "city/entities/entity.h"
#include "platform/loop/time.h"

namespace Ostrel {

namespace NetworkRequests {
enum class FriendHelpType;
}

class DisasterContainer;
struct BuildingStep;
ENUM(FriendHelpAction, None, Collect, Time);  // what the help of a friend has done
using NetworkRequests::FriendHelpType;

// Goes through the steps of its construction, and then works as its kind does.
class BuildingEntity : public Entity {
 public:
  using Entity::Entity;

  platform::Event<> OnBuildStepStarted;
  platform::Event<> OnStartBuildNextStep;  // the player has done a step, and the server is being told
  platform::Event<> OnBuildStepFinished;
  platform::SignalStream BuildStepStartedObservable() { return ValuesOf(OnBuildStepStarted, *this); }
  platform::SignalStream StartBuildNextStepObservable() { return ValuesOf(OnStartBuildNextStep, *this); }
  platform::SignalStream BuildStepFinishedObservable() { return ValuesOf(OnBuildStepFinished, *this); }

  // --- Construction
  int CurrentBuildStepNumber() const { return currentBuildStepNumber_; }
  int BuildStepsCount() const;
  bool IsBuildingFinished() const { return currentBuildStepNumber_ == BuildStepsCount(); }
  bool IsBuildStepCooldownEnabled(int stepId) const;
  bool IsCurrentBuildStepCooldownEnabled() const {
    return IsBuildStepCooldownEnabled(currentBuildStepNumber_);
  }
  std::string CurrentBuildStepFormat() const;  // "3/5"

  void InitBuilding();                                                                          // a new one
  void InitBuilding(int step, std::optional<platform::DateTime> endTime, bool isCooldownTime);  // as saved
  void InitBuildingFinished() { currentBuildStepNumber_ = BuildStepsCount(); }
  void Build();  // the player does the present step
  static void CheatFinishBuilding(int buildingEntityId);

  // --- Work
  virtual void Loot();
  virtual void Looted();   // the server has paid out what it held
  bool TakesHelp() const;  // else nobody can collect from it or shorten its wait
  FriendHelpAction AcceptHelp(std::string_view assistKey);
  void Help(bool friendHelpAward);  // in a friend's city

  // --- Fires
  void SetBurning(platform::DateTime endTime, DisasterContainer& data);
  void ResolveDisaster();
  void DisasterEndBySelf();

  void SetPromotionId(int id) { promotionId = id; }
  std::optional<int> PromotionId() const { return promotionId; }

  bool CanMoveToWarehouse() const override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;
  platform::Ptr<IEntityTooltipController> CreateTooltipController() override;
  std::string ToString() const override;

 protected:
  virtual void NetworkSendLoot(Answered callback);
  virtual void MakeHelpingPrepareState(FriendHelpType friendHelpType, std::string_view assistKey);
  void NetworkAcceptHelp(FriendHelpType friendHelpType, std::string_view key, Answered callback);
  void MakeLootState() { SetPlainState(EntityStateType::Loot); }
  // Of what begins now. When an action of the player leads to it, it began with the end of that.
  platform::DateTime EndOf(platform::TimeSpan duration) const;

 private:
  const BuildingStep& CurrentStep() const;
  bool CheckBuildStep() const;
  void StartBuildStep();
  void MakeCooldownState();
  void MakeCooldownCompleteState();
  void SendBuildStep(bool isCooldownCompletion, bool finishesBuilding, Answered callback);
  void BuildStepFinished();
  void FinishBuilding();
  void HelpSpeedUp();

  std::optional<int> promotionId;
  int currentBuildStepNumber_ = 0;
};

}  // namespace Ostrel
