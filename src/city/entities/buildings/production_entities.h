#pragma once

#include "city/entities/buildings/building_entity.h"

// Buildings that wait until the player gives them something to do.
namespace Ostrel {

class ClubEvent;

class WaitingBuildingEntity : public BuildingEntity {
 public:
  WaitingBuildingEntity() : BuildingEntity(platform::New<EntityState>(EntityStateType::Waiting)) {}

  void SetFirstState() override { SetPlainState(EntityStateType::Waiting); }
};

// A factory.
class ProductionEntity final : public WaitingBuildingEntity {
 public:
  void InitProduction(int productionId, platform::DateTime endTime);
  // Its time counts from the end of the preparation.
  void PrepareProduction(int productionId, platform::TimeSpan duration, const PrepareHandler& callback);
  void Loot() override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;

 private:
  void MakeHelpingPrepareState(FriendHelpType friendHelpType, std::string_view assistKey) override;
  void Looted() override;
  Answered MakeLootingState();
  void MakeProductionState(int productionId, platform::DateTime endTime);
  void MakeLootState(int productionId);
};

// A shop that is stocked and then sells.
class BusinessEntity final : public WaitingBuildingEntity {
 public:
  void InitBusiness(platform::DateTime endTime, int productionId);
  void StartBussines(bool noRequest, int id);
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;

 private:
  void MakeTimerState(platform::DateTime endTime, int productionId);
};

class ClubEntity final : public WaitingBuildingEntity {
 public:
  // The members are the guests beside the player. start: it begins just now.
  void InitEvent(platform::Ptr<ClubEvent> event, platform::DateTime endTime, std::vector<int> membersList,
                 bool start);
  void Loot() override;
  platform::Ptr<BaseInputHandler> CreateInputHandler() override;

 private:
  void NetworkSendLoot(Answered callback) override;

  platform::Ptr<ClubEvent> clubEvent;  // the present or the last one
};

}  // namespace Ostrel
