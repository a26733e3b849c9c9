#include "city/hud/tooltips/states/tooltip_rules.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/prices/disaster_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/buildings/disaster_container.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/states/timer_states.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"

namespace Ostrel {

using namespace platform;

namespace TooltipRules {

namespace {

using Choice = std::optional<TooltipType>;

Choice OfConstruction(const Entity& entity) {
  const auto* state = entity.StateAs<BuildingState>();
  if (!state || entity.Data->ViewData.NoBuildingStepsTooltip) return {};
  if (!OwnCity().IsSceneEntityUnlocked(entity, true)) return TooltipType::buildingLocked;
  if (state->BuildingStateType == BuildingStateType::Cooldown) return TooltipType::cooldownBuilding;
  const bool waitsForQuest = state->BuildingStateType == BuildingStateType::NoCooldown &&
                             state->BuildStep.Type == BuildingStepType::Quest;
  return waitsForQuest ? TooltipType::questBuilding : TooltipType::building;
}

Choice OfDisaster(const Entity& entity) {
  const auto* state = entity.StateAs<DisasteringState>();
  if (!state) return {};
  return state->GetData().data->DisasterType == DisasterType::flood ? TooltipType::flood : TooltipType::fire;
}

Choice OfParty(const Entity& club) {
  using enum TooltipType;
  constexpr TooltipType byEventType[] = {star, star, cup, cup, cup, heart, heart, heart};
  const Ptr<ClubEvent> event = TheDataBase().GetEventDataByBuildingId(club.Id());
  const auto index = event ? static_cast<std::size_t>(event->Type) : std::size(byEventType);
  return index < std::size(byEventType) ? Choice(byEventType[index]) : Choice();
}

Choice OfLoot(const Entity& entity) {
  const BuildingType type = entity.Data->BuildingData->Type;
  if (type == BuildingType::Factory) return TooltipType::material;
  if (type == BuildingType::Club) return OfParty(entity);
  return WantedTicket(entity) ? TooltipType::ticket : TooltipType::money;
}

bool IsPreparing(const Entity& entity, PreparingType type) {
  const auto* state = entity.StateAs<PreparingState>();
  return state && state->PreparingType == type;
}

// Some buildings have words of their own, a few even for each step.
std::string ConstructionKey(const BuildingEntity& building) {
  const int detail = building.Data->BuildingData->CustomBuildKey.value_or(0);
  std::string key = "#PROGRESS_BAR_BUILDING";
  if (detail >= 1) key += Format("_{}", building.Id());
  if (detail >= 2) key += Format("_{}", building.CurrentBuildStepNumber() + 1);
  return key;
}

Bar RescueBar(const ResolvingDisasterState& state) {
  const auto restoration = TheDataBase().DisasterDB->RestorationsData.Find(state.DisasterType);
  return {state.DisasterType == DisasterType::flood ? "#PROGRESS_BAR_BUILDING_3026_1" : "#EXTINGUISHING",
          restoration ? static_cast<int>(restoration->ProgressBarTime.TotalSeconds()) : 0};
}

}  // namespace

std::optional<TooltipType> InOwnCity(const Entity& entity) {
  if (!entity.Enabled()) return TooltipType::disabled;
  if (entity.HaveNewSkinOffer) return {};  // the offer stands there
  const Ptr<IEntityTooltipController>& own = entity.EntityBehaviour->TooltipController;
  if (own && own->Tooltip()) return own->Tooltip();
  if (!entity.State()) return {};

  switch (entity.State()->StateType) {
    case EntityStateType::Building:
      return OfConstruction(entity);
    case EntityStateType::Disastering:
      return OfDisaster(entity);
    case EntityStateType::Loot:
      return OfLoot(entity);
    case EntityStateType::Waiting:
      return TooltipType::zzz;
    case EntityStateType::Preparing:
      return IsPreparing(entity, PreparingType::Demolishing) ? Choice() : TooltipType::slider;
    case EntityStateType::Coupon:
      return TooltipType::coupon;
    case EntityStateType::Advertisement:
      return TooltipType::advertisement;
    default:
      return {};
  }
}

std::optional<TooltipType> InFriendsCity(const Entity& entity) {
  if (IsPreparing(entity, PreparingType::Helping)) return TooltipType::slider;
  const auto* building = entity.As<BuildingEntity>();
  if (!entity.State() || !building || !FriendProfileController::Instance->CanHelpFriendBuilding(*building))
    return {};
  if (entity.IsIn(EntityStateType::Timer)) return TooltipType::timer;
  return entity.IsIn(EntityStateType::Loot) ? TooltipType::money : Choice();
}

std::optional<int> WantedTicket(const Entity& entity) {
  return TheQuests().CheckOnTicketExercise(entity.Data->BuildingData->Productions);
}

Bar BarOf(const Entity& entity, const PreparingState& state) {
  switch (state.PreparingType) {
    case PreparingType::Resolving:
      return RescueBar(dynamic_cast<const ResolvingDisasterState&>(state));
    case PreparingType::Building:
      return {ConstructionKey(*entity.As<BuildingEntity>())};
    case PreparingType::BuildingFinish:
      return {"#PROGRESS_BAR_BUILDING_3016_11"};
    case PreparingType::Looting:
      return {WantedTicket(entity) ? "#PROGRESS_BAR_DELIVERING" : "#PROGRESS_BAR_COLLECTING"};
    case PreparingType::Starting:
      return {"#PROGRESS_BAR_STARTING_PRODUCTIOIN"};
    default:
      return {"#HELPING"};
  }
}

}  // namespace TooltipRules

}  // namespace Ostrel
