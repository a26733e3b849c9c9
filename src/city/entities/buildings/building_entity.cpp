#include "city/entities/buildings/building_entity.h"

#include <algorithm>

#include "city/config/prices/disaster_db.h"
#include "city/config/progress/settings_tables.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/map/grid/grid.h"
#include "city/map/input/handlers/building_input_handlers.h"
#include "city/net/requests/map_requests.h"
#include "city/net/requests/social_requests.h"
#include "city/profile/awards/full_screen_awards.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/friend.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

AudioClipType BuildSoundOf(int entityId) {
  static constexpr std::pair<int, AudioClipType> sounds[] = {
      {EntityID::UFO_ID, AudioClipType::UfoIdleLoop},
      {EntityID::ZOMBIE_ID, AudioClipType::UfoIdleLoop},
      {EntityID::DUZID_ID, AudioClipType::GodzillaRoar},
      {EntityID::SHIP_ID, AudioClipType::PortOpen},
      {EntityID::NESSY_ID, AudioClipType::LochnessRoar}};
  for (const auto& [id, sound] : sounds) {
    if (id == entityId) return sound;
  }
  return AudioClipType::BuidStep;
}

FriendHelpType HelpTypeOf(BuildingType type) {
  if (type == BuildingType::Club) return FriendHelpType::event;
  if (type == BuildingType::Simple) return FriendHelpType::building;
  if (type == BuildingType::Factory || type == BuildingType::Business) return FriendHelpType::production;
  return FriendHelpType::delete_;
}

// By these numbers the server knows what a visitor has earned.
int HelpAwardOf(const BuildingEntity& building) {
  if (building.IsIn(EntityStateType::Timer)) return 3;
  if (!building.IsIn(EntityStateType::Loot)) return 0;
  return building.Data->BuildingData->Type == BuildingType::Factory ? 2 : 1;
}

}  // namespace

// --- Construction

int BuildingEntity::BuildStepsCount() const {
  const auto& steps = Data->BuildingData->BuildSteps;
  return steps ? static_cast<int>(steps->size()) : 0;
}

const BuildingStep& BuildingEntity::CurrentStep() const {
  return Data->BuildingData->BuildSteps->at(static_cast<std::size_t>(currentBuildStepNumber_));
}

bool BuildingEntity::IsBuildStepCooldownEnabled(int stepId) const {
  if (stepId < 0 || stepId >= BuildStepsCount()) return false;
  const BuildingStep& step = (*Data->BuildingData->BuildSteps)[static_cast<std::size_t>(stepId)];
  return step.Cooldown && (step.Type == BuildingStepType::Click || step.Type == BuildingStepType::Quest);
}

std::string BuildingEntity::CurrentBuildStepFormat() const {
  return Format("{}/{}", currentBuildStepNumber_ + 1, BuildStepsCount());
}

bool BuildingEntity::CheckBuildStep() const {
  if (currentBuildStepNumber_ >= 0 && currentBuildStepNumber_ < BuildStepsCount()) return true;
  Vestra::Report::Error(Format("Invalid build step. Building id: {}; currentStep: {}; stepsCount: {}", Id(),
                               currentBuildStepNumber_, BuildStepsCount()));
  return false;
}

void BuildingEntity::InitBuilding() {
  currentBuildStepNumber_ = 0;
  if (BuildStepsCount() > 0) StartBuildStep();
}

void BuildingEntity::InitBuilding(int step, std::optional<DateTime> endTime, bool isCooldownTime) {
  currentBuildStepNumber_ = std::min(step, BuildStepsCount());
  if (BuildStepsCount() == 0) currentBuildStepNumber_ = 0;
  if (BuildStepsCount() == 0 || !CheckBuildStep()) return;
  if (endTime && isCooldownTime) {
    if (*endTime < DateTime::Now()) return MakeCooldownCompleteState();
    return SetState(New<CooldownState>(CurrentStep(), *endTime,
                                       Vestra::Callback<>(this, &BuildingEntity::MakeCooldownCompleteState)));
  }
  if (endTime && CurrentStep().Type != BuildingStepType::Time) {
    Vestra::Report::Error(
        Format("Wrong build step (have time but step not timing). Building id: {}; currentStep: {};", Id(),
               currentBuildStepNumber_));
  }
  SetState(New<BuildingState>(BuildingStateType::NoCooldown, CurrentStep()));
}

void BuildingEntity::StartBuildStep() {
  if (CurrentStep().Type == BuildingStepType::Click && IsCurrentBuildStepCooldownEnabled()) {
    MakeCooldownState();
  } else {
    SetState(New<BuildingState>(BuildingStateType::NoCooldown, CurrentStep()));
  }
  OnBuildStepStarted.Raise();
  TheEvents().BuildingStepStarted(*this, currentBuildStepNumber_);
}

void BuildingEntity::MakeCooldownState() {
  SetState(New<CooldownState>(CurrentStep(), EndOf(CurrentStep().Cooldown.value()),
                              Vestra::Callback<>(this, &BuildingEntity::MakeCooldownCompleteState)));
}

DateTime BuildingEntity::EndOf(TimeSpan duration) const {
  const PreparingState* const action = StateAs<PreparingState>();
  return (action ? action->EndedAt() : DateTime::Now()) + duration;
}

void BuildingEntity::MakeCooldownCompleteState() {
  SetState(New<BuildingState>(BuildingStateType::CooldownComplete, CurrentStep()));
}

void BuildingEntity::Build() {
  const BuildingState* const building = StateAs<BuildingState>();
  if (!building) return;
  const BuildingStepType stepType = CurrentStep().Type;
  const bool takesEnergy =
      stepType == BuildingStepType::Click && building->BuildingStateType == BuildingStateType::NoCooldown;
  if (takesEnergy && !TheProfile().Energy->TryToUse(SceneId, 1)) return;

  // Such a step is done twice: to set the workers going, and when they have finished.
  const bool hasWait = stepType == BuildingStepType::Quest && IsCurrentBuildStepCooldownEnabled();
  const bool hasWaited = building->BuildingStateType == BuildingStateType::CooldownComplete;
  const bool finishesStep = !hasWait || hasWaited;
  PlaySound(BuildSoundOf(Id()));
  const Answered answered = MakePrepareState(
      hasWait && hasWaited ? PreparingType::BuildingFinish : PreparingType::Building,
      {this, finishesStep ? &BuildingEntity::BuildStepFinished : &BuildingEntity::MakeCooldownState});
  SendBuildStep(hasWaited, finishesStep && currentBuildStepNumber_ + 1 == BuildStepsCount(), answered);
  if (!finishesStep) return;
  TheEvents().StartBuildNextStep(*this, currentBuildStepNumber_);
  OnStartBuildNextStep.Raise();
}

void BuildingEntity::SendBuildStep(bool isCooldownCompletion, bool finishesBuilding, Answered callback) {
  Send(NetworkRequests::BuildBuildingRequest(SceneId, isCooldownCompletion,
                                             GivingAwards(finishesBuilding ? Answered() : callback)));
  if (!finishesBuilding) return;
  const auto finish = [give = GivingAwards(), callback](const Resources& awards,
                                                        const std::vector<int>& stickers) {
    give(awards);
    for (const int sticker : stickers)
      AwardController::Instance->FullScreenAwardController->AddAward(New<FullScreenStickerAward>(sticker));
    callback({});
  };
  Send(NetworkRequests::FinishBuildingRequest(SceneId, {TheProfile(), finish}));
}

void BuildingEntity::BuildStepFinished() {
  TheEvents().BuildingStepFinished(*this, currentBuildStepNumber_);
  ++currentBuildStepNumber_;
  OnBuildStepFinished.Raise();
  if (!IsBuildingFinished()) return StartBuildStep();

  TheEvents().BuildingFinished(*this);
  SetFirstState();
  if (Data->MapData.NeedRoad) SetEnabled(TheMap().Grid->HaveRoad(*this));
  PlaySound(AudioClipType::BuildingFinished);
  CityAudioController::Instance->SetupAmbient(*this);
}

void BuildingEntity::FinishBuilding() {
  if (IsBuildingFinished()) return;
  currentBuildStepNumber_ = BuildStepsCount() - 1;
  Build();
}

void BuildingEntity::CheatFinishBuilding(int buildingEntityId) {
  const auto entity = OwnCity().GetEntityByEntityId(buildingEntityId);
  auto* const building = entity ? entity->As<BuildingEntity>() : nullptr;
  if (!building) Raise("finish failed: can't find building {}", buildingEntityId);
  building->FinishBuilding();
}

// --- Collecting and help

void BuildingEntity::Loot() {
  NetworkSendLoot(MakePrepareState(PreparingType::Looting, {this, &BuildingEntity::Looted}));
}

void BuildingEntity::NetworkSendLoot(Answered callback) { CityServer().ClickBuilding(SceneId, {}, callback); }

void BuildingEntity::Looted() {
  TheEvents().CollectFromBuilding(Id());
  SetFirstState();
}

bool BuildingEntity::TakesHelp() const {
  return HelpTypeOf(Data->BuildingData->Type) != FriendHelpType::delete_;
}

FriendHelpAction BuildingEntity::AcceptHelp(std::string_view assistKey) {
  const FriendHelpType type = HelpTypeOf(Data->BuildingData->Type);
  if (TakesHelp() && IsIn(EntityStateType::Loot)) {
    MakeHelpingPrepareState(type, assistKey);
    return FriendHelpAction::Collect;
  }
  if (TakesHelp() && IsIn(EntityStateType::Timer)) {
    TimerState& running = *StateAs<TimerState>();
    running.Pause();
    const auto helping = New<AcceptHelpSpeedUpState>(PreparingType::Helping, running);
    NetworkAcceptHelp(type, assistKey, MakePrepareState(helping, {this, &BuildingEntity::HelpSpeedUp}));
    return FriendHelpAction::Time;
  }
  NetworkAcceptHelp(type, assistKey, {});
  return FriendHelpAction::None;
}

void BuildingEntity::MakeHelpingPrepareState(FriendHelpType friendHelpType, std::string_view assistKey) {
  NetworkAcceptHelp(friendHelpType, assistKey,
                    MakePrepareState(PreparingType::Helping, {this, &BuildingEntity::Looted}));
}

void BuildingEntity::NetworkAcceptHelp(FriendHelpType friendHelpType, std::string_view key,
                                       Answered callback) {
  const auto helped = [this, callback](const Resources& awards) {
    if (auto* const helping = StateAs<AcceptHelpSpeedUpState>()) helping->HasCollected = !awards.empty();
    callback({});
  };
  const auto request =
      NetworkRequests::UseAssistanceRequest(Id(), SceneId, friendHelpType, key, {this, helped});
  if (const auto* house = As<SimpleEntity>()) request->Data.Set("bonus", house->TotalBonus());
  Send(request);
}

void BuildingEntity::HelpSpeedUp() {
  const Ptr<AcceptHelpSpeedUpState> helping = StateAs<AcceptHelpSpeedUpState>();
  const Ptr<TimerState> running = helping->PreviousState;
  running->Resume(helping->EndedAt());
  SetState(running);
  if (helping->HasCollected) return Looted();
  running->SpeedUpTimer(TheDataBase().ConstantsDB->FriendHelpTime());
}

void BuildingEntity::Help(bool friendHelpAward) {
  const int awardId = HelpAwardOf(*this);
  const Answered answered =
      MakePrepareState(PreparingType::Helping, {this, [this] {
                                                  TheEvents().HelpFriend(Id());
                                                  SetPlainState(EntityStateType::Waiting);
                                                }});
  const Friend& host = *FriendProfileController::Instance->Friend;
  CityServer().HelpFriend(SceneId, awardId, host.PlayerId, host.Type == FriendType::Bot, friendHelpAward,
                          Id(), answered);
}

// --- Fires

void BuildingEntity::SetBurning(DateTime endTime, DisasterContainer& data) {
  if (TimerState* const running = StateAs<TimerState>()) running->Pause();
  SetState(New<DisasteringState>(endTime, State(), data));
}

void BuildingEntity::ResolveDisaster() {
  DisasteringState* const burning = StateAs<DisasteringState>();
  if (!burning) return;
  burning->Resolve(
      SceneId,
      {this, [this] {
         const Ptr<DisasteringState> paid = StateAs<DisasteringState>();
         if (!paid) return;
         const DisasterData& disaster = *paid->GetData().data;
         // The building rests until the firemen have left: a time that ended meanwhile would cut their work
         // short.
         const Answered answered = MakePrepareState(
             New<ResolvingDisasterState>(disaster.DisasterType, disaster.Id, disaster.ProgressBarTime),
             {this,
              [this, paid] { SetState(paid->StopTimerAndGetState(StateAs<PreparingState>()->EndedAt())); }});
         CityServer().DeactivateDisaster(disaster.DisasterType, disaster.Id, SceneId, answered);
       }});
}

void BuildingEntity::DisasterEndBySelf() {
  if (DisasteringState* const burning = StateAs<DisasteringState>())
    SetState(burning->ResolveByTimeOut(SceneId));
}

// --- As an entity

bool BuildingEntity::CanMoveToWarehouse() const {
  return IsBuildingFinished() && Entity::CanMoveToWarehouse();
}

Ptr<BaseInputHandler> BuildingEntity::CreateInputHandler() {
  const BuildingType type = Data->BuildingData->Type;
  if (type == BuildingType::SpecialEvent && Id() == EntityID::UFO_ID) return New<UFOInputHandle>(*this);
  if (type == BuildingType::Administration) return New<AdministrationInputHandler>(*this);
  if (type == BuildingType::FortuneWheel) return New<FortuneWheelInputHandler>(*this);
  return New<BuildingInputHandler>(*this);
}

Ptr<IEntityTooltipController> BuildingEntity::CreateTooltipController() {
  if (Data->BuildingData->Type != BuildingType::Administration) return {};
  return New<AdministrationTooltipController>(*this);
}

std::string BuildingEntity::ToString() const {
  return Format("type:{}, id:{}, state:[{}]", ClassNameOf(*this), Id(), State() ? State()->ToString() : "");
}

}  // namespace Ostrel
