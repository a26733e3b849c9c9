/*
 * Decides what a tap, a tap on the bubble or a drag does to a building. OnClick and OnTooltipClick
 * check that the building can be used, pass through Interact and then report the event. Interact
 * asks the handler of the kind through OpenFeature first, and falls back on the state of the
 * entity when that declines. The order board handlers override Interact itself, while production
 * queues change what the bubble does. The saucer replaces dragging with flight, from the start
 * noted in OnDragBegin to the speed measured in Up.
 */
#include "city/map/input/handlers/building_input_handlers.h"

#include "city/config/quests/quests_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/entities/production_helper.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/surroundings.h"
#include "city/entities/ufo/ufo_isometric_data.h"
#include "city/feature_windows/buildings/building_windows.h"
#include "city/feature_windows/buildings/club_window.h"
#include "city/feature_windows/buildings/multi_production_window.h"
#include "city/feature_windows/buildings/reskin_window.h"
#include "city/feature_windows/craft/craft_window.h"
#include "city/feature_windows/fortune_wheel/fortune_wheel_window.h"
#include "city/feature_windows/production/production_window.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "city/hud/tooltips/feeding_tooltips.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/map/expeditions/expedition_path_manager.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/input/tutorial_gate.h"
#include "city/profile/award_controller.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/orderboard_window.h"
#include "city/quests/quest_manager.h"
#include "city/quests/sea_order_board/sea_order_board_window.h"
#include "city/windows/window_manager.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using enum EntityStateType;

// --- Any building

BuildingInputHandler::BuildingInputHandler(BuildingEntity& entity) : EntityInputHandler(entity) {}

// The constructors take a BuildingEntity and nothing else, so the cast finds one.
BuildingEntity& BuildingInputHandler::Building() const { return *entity->As<BuildingEntity>(); }

// A building that is being moved takes no taps, and on an expedition it must also be within reach
// of the paths.
bool BuildingInputHandler::CanInteract() const {
  return IsAtRest() &&
         (!TheMap().IsExpedition() || TheMap().ZoneManager->pathManager->IsEntityAvailable(*entity));
}

void BuildingInputHandler::OnClick() {
  if (!CanInteract()) return;
  Interact();
  // Sent whatever Interact returned; false marks a tap outside the building mode.
  TheEvents().Interact(*entity, false);
}

void BuildingInputHandler::OnBuildingModeClick() {
  // Asked before the base class, because StartMoving there can end the rest that CanInteract
  // demands.
  if (CanInteract()) TheEvents().Interact(*entity, true);
  EntityInputHandler::OnBuildingModeClick();
}

void BuildingInputHandler::OnTooltipClick(TooltipType type) {
  if (!CanInteract()) return;
  InteractViaTooltip(type);
  TheEvents().Interact(*entity, false);
}

// The order matters: the window of the kind, a resolving that must not be disturbed, a disaster, a
// missing road, and only then the state. A disaster can thus be resolved even while the building
// is disabled.
bool BuildingInputHandler::Interact() {
  // A new skin keeps the window of the kind shut, so that InteractByState gets to show the skin
  // instead.
  if (entity->Enabled() && !entity->HaveNewSkinOffer && OpenFeature()) return true;
  const auto* preparing = entity->StateAs<PreparingState>();
  if (preparing && preparing->PreparingType == PreparingType::Resolving) return false;
  if (entity->IsIn(Disastering)) {
    Building().ResolveDisaster();
    return false;
  }
  if (!entity->Enabled()) {
    OpenTooltip(ActionTooltipType::NoRoad);
    return true;
  }
  // Worked out before InteractByState, which may change the state by building or looting.
  const bool isBeingBuilt = preparing && preparing->PreparingType == PreparingType::Building;
  return InteractByState() || isBeingBuilt;
}

// Counts only what is sure to drop. Of two drops without a Need, with rates 1 and 0.3, the first
// needs room and the second is left out.
static bool HasRoomForYield(const Entity& entity) {
  const auto* const ripe = entity.StateAs<ProductionLootState>();
  const Ptr<Production> made =
      ripe ? entity.Data->BuildingData->Productions.Find(ripe->ProductionId) : nullptr;
  Resources certain;
  // The word class is needed: using enum also brings in a state named Loot, which would hide the
  // type. Without a production the loop runs over an empty list.
  for (const auto& drop : made ? made->Outcoming : std::vector<class Loot>()) {
    if (drop.Rate >= 1 && !drop.Need) certain.push_back(drop.Resource);
  }
  return ProductionHelper::CheckRoomFor(certain);
}

// The first matching branch wins, so a new skin comes before a lock, and a lock before any
// building or looting. True comes back only for the unlock window and for a building site; the
// other branches fall through to false.
bool BuildingInputHandler::InteractByState() {
  const EntityBuildingData& data = *entity->Data->BuildingData;
  const bool isResidence = data.Type == BuildingType::NewResidence,
             isFinished = Building().IsBuildingFinished();
  if (entity->HaveNewSkinOffer) {
    ReskinWindow::OpenInPlaceOfCurrent(*entity);
  } else if (entity->Data->MapData.IsLocked) {
    Say("#MOBILE_COMING_SOON");
  } else if ((data.IsMapObject || isResidence) && !isFinished &&
             !OwnCity().IsEntityUnlocked(entity->Id(), true)) {
    TheWindows().AddWindowToQueue(UnlockMapObjectWindow::PATH_PREFAB, Ptr<Entity>(*entity));
    return true;
  } else if (isFinished && isResidence && !entity->IsIn(Loot) && data.Upgrade) {
    TheWindows().AddWindowToQueue(MayorUpWindow::PATH_PREFAB, Ptr<Entity>(*entity));
  } else if (const auto* site = entity->StateAs<BuildingState>()) {
    OnBuildStateClick(*site);
    return true;
  } else if (entity->IsIn(Timer)) {
    OpenTooltip(ActionTooltipType::SpeedUp);
  } else if (entity->IsIn(Loot) && HasRoomForYield(*entity) &&
             TheProfile().Energy->TryToUse(entity->SceneId, 1)) {
    // Room is checked before energy is used, so a tap that finds no room for the yield costs none.
    Building().Loot();
    PlaySound(AudioClipType::BuildingTap);
  }
  return false;
}

// The hindrances are taken in turn: the cooldown, a quest holder that can be activated, then the
// unfinished quest of the step. Each opens its own window or tooltip and ends the tap. Building
// goes on only for a click step or a quest step already finished; other steps do nothing here.
void BuildingInputHandler::OnBuildStateClick(const BuildingState& state) {
  if (state.BuildingStateType == BuildingStateType::Cooldown)
    return OpenTooltip(ActionTooltipType::CooldownSpeedUp);
  const QuestManager& quests = TheQuests();
  const std::optional<int> holder = TheDataBase().QuestsDB->GetQuestHolderIdByEntityId(entity->Id());
  if (holder && quests.CanActivateQuestHolder(*holder)) return QuestsWindow::OpenWindow(*holder);
  const BuildingStep& step = state.BuildStep;
  if (step.Type == BuildingStepType::Quest && !quests.IsQuestFinished(step.QuestId.value()))
    return QuestsWindow::OpenWindow(*step.QuestId);
  if (step.Type == BuildingStepType::Quest || step.Type == BuildingStepType::Click) Building().Build();
}

// --- The kinds

bool AdministrationInputHandler::OpenFeature() {
  if (entity->State()) return false;
  StickerbookWindow::Open(StickerbookPageType::Categories);
  return true;
}

bool FortuneWheelInputHandler::OpenFeature() {
  // No state at all, a coupon or an advertisement opens the wheel. Any other state is left to the
  // usual handling.
  if (entity->State() && !entity->IsIn(Coupon) && !entity->IsIn(Advertisement)) return false;
  TheWindows().AddWindowToQueue(FortuneWheelWindow::PREFAB_PATH);
  return true;
}

bool BusinessInputHandler::OpenFeature() {
  constexpr int kStocking = 1;  // its production
  if (!entity->IsIn(Waiting)) return false;
  BusinessEntity& business = *entity->As<BusinessEntity>();
  // A removed tooltip means that the charging mode was showing this shop, so this is the second
  // tap. When there was none to remove, the tap only turns that mode on.
  if (!TooltipController::Instance->FeedingTooltipController->RemoveTooltip(business)) {
    TooltipController::Instance->ChargingModeOn(business);
    return true;
  }
  // Only the first incoming resource is paid for, and both value() and at() throw when the
  // production has none.
  const Ptr<Resource> goods = business.Data->BuildingData->Productions.Get(kStocking).Incoming.value().at(0);
  // Carries its own Ref for the time when the payment answers; any result but success leaves the
  // shop waiting.
  const auto start = [business = Ref(business)](PayResult result) {
    if (result == PayResult::Success) business->StartBussines(false, kStocking);
  };
  // The change of state serves as the cancel signal, which ties the payment to the waiting state
  // checked above.
  TheCurrencies().TryToStartBusiness(goods, business.SceneId, {business, start},
                                     {.CancelObservable = business.EntityStateChangedObservable().Signal()});
  return true;
}

bool MultipleBusinessInputHandler::OpenFeature() {
  if (entity->State() && !entity->IsIn(Waiting)) return false;
  MultiProductionWindow::Open(*entity->As<BusinessEntity>());
  return true;
}

bool ClubInputHandler::OpenFeature() {
  // Taking the timer here as well means that an enabled club without a new skin shows its window
  // rather than the speed-up tooltip.
  if (!entity->IsIn(Waiting) && !entity->IsIn(Timer)) return false;
  TheWindows().AddWindowToQueue(EventWindowBehaviour::PREFAB_PATH, Ptr(*entity->As<ClubEntity>()));
  return true;
}

bool FactoryInputHandler::OpenFeature() {
  if (!entity->IsIn(Waiting)) return false;
  ProductionWindow::AddToQueue(*entity->As<ProductionEntity>());
  return true;
}

bool CraftInputHandler::OpenFeature() {
  // The queue state counts too, so the window can be opened while something is in production.
  if (!entity->IsIn(ProductionQueue) && !entity->IsIn(Waiting)) return false;
  CraftWindow::Open(*entity->As<CraftEntity>());
  return true;
}

// Only the bubble of finished goods collects, and not during the tutorial. If nothing could be
// collected, the tap acts like one on the building.
void ProductionQueueInputHandler::InteractViaTooltip(TooltipType type) {
  const bool collects = type == TooltipType::productionQueueComplete && !TutorialGate::IsActive();
  if (!collects || !CollectAll()) Interact();
}

// Whether there was anything.
bool ProductionQueueInputHandler::CollectAll() {
  const auto* queue = entity->StateAs<ProductionQueueState>();
  Resources loot;
  // Goes from the last complete slot down to 0, and not at all without a queue, where the start is
  // -1. Each call gets the loot so far, and the first refusal ends the loop. With slots 2, 1 and 0
  // ready and 1 refused, only the product of 2 is awarded.
  for (int slot = queue ? queue->LastCompleteSlotIndex() : -1; slot >= 0; --slot) {
    const std::optional<Resources> product =
        entity->As<ProductionQueueEntity>()->LootProductionSlot(slot, loot);
    if (!product) break;
    loot.insert(loot.end(), product->begin(), product->end());
  }
  if (loot.empty()) return false;
  GiveBuildingAwards(Resource::MergeResources(loot), entity->SceneId, false);
  PlaySound(AudioClipType::BuildingTap);
  return true;
}

bool OrderboardInputHandler::Interact() {
  // A promoted craft chain takes the tap before any check of road, disaster or state in the base
  // class.
  const auto chain = CraftChainPromotion::Of(*entity);
  if (!chain) return BuildingInputHandler::Interact();
  OrderboardWindow::Open(*chain);
  return true;
}

bool SeaOrderBoardInputHandler::Interact() {
  // The base class goes first, and the board opens only when it returns false. The caller gets
  // true either way.
  if (!BuildingInputHandler::Interact()) SeaOrderBoardWindow::Create();
  return true;
}

// --- The saucer

UFOIsometricData& UFOInputHandle::Flight() const {
  // Casting to a reference throws std::bad_cast if the entity has another kind of isometric data.
  return dynamic_cast<UFOIsometricData&>(*entity->IsometricData);
}

void UFOInputHandle::OnLongClick(float progress) {
  Flight().SetControllable();
  BuildingInputHandler::OnLongClick(progress);
}

// The base class is not asked, since the saucer flies without being lifted; true keeps the camera
// still. Time and place are noted for the speed in Up.
bool UFOInputHandle::OnDragBegin() {
  StartTime = GameTime();
  startMove = Input::PointerPosition();
  return true;
}

// Uses the pointer on the screen, not the passed step in the world.
void UFOInputHandle::OnDrag(const Vector3&) { Flight().UpdatePressed(Input::PointerPosition()); }

void UFOInputHandle::Up(bool isDragging) {
  constexpr float kFlingSquared = 1842503;  // pixels a second
  Flight().UnSetControllable();
  // At least one frame long, so the division below never meets a zero time.
  const float seconds = std::max(static_cast<float>(GameTime() - StartTime), FrameStep());
  const Vector2 speed = (startMove - Input::PointerPosition()) / seconds;
  // Squares are compared, which saves a root; the limit is about 1357 pixels a second. A finger
  // that covers 300 pixels in 0.2 seconds makes 1500, squared 2250000, and flings; 200 pixels make
  // 1000 and do not.
  if (speed.SquaredLength() > kFlingSquared) {
    Flight().InpulseTo(speed);
  } else {
    Flight().FlySomewhere();
  }
  BuildingInputHandler::Up(isDragging);
}

}  // namespace Ostrel
