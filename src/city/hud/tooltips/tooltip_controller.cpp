#include "city/hud/tooltips/tooltip_controller.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/buildings/production_queue_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/views/city_sign.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/tooltips/actions/action_tooltip_controller.h"
#include "city/hud/tooltips/decor_bonus_tooltips.h"
#include "city/hud/tooltips/feeding_tooltips.h"
#include "city/hud/tooltips/skin_tooltips.h"
#include "city/hud/tooltips/states/entity_tooltip_controllers.h"
#include "city/hud/tooltips/states/state_tooltips.h"
#include "city/hud/tooltips/states/tooltip_rules.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/map_object.h"
#include "city/map/map.h"
#include "city/profile/event_manager.h"
#include "city/profile/friend_profile_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/events/citizens/civilian_tooltips.h"
#include "city/social/friend.h"
#include "city/social/help_tooltips.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

namespace {

Ref<SceneObject> MovingTransformOf(const EntityBehaviour& holder) {
  const auto* moving = dynamic_cast<const IMovingView*>(holder.EntityView.Get());
  return moving ? moving->MovingTransform() : Ref<SceneObject>();
}

// The name on the town's sign stays readable below its bubble.
float LiftOver(const EntityBehaviour& holder) {
  return dynamic_cast<const CitySignView*>(holder.EntityView.Get()) ? 40 : 0;
}

EntityBehaviour* AsEntity(const Ref<IMapObject>& mapObject) {
  return mapObject ? dynamic_cast<EntityBehaviour*>(&*mapObject) : nullptr;
}

Ref<EntityBehaviour> FirstShownOfKind(int entityId) {
  for (const auto& entity : OwnCity().Entities.GetEntitiesById(entityId))
    if (entity->EntityBehaviour) return entity->EntityBehaviour;
  return {};
}

void FillTooltip(TooltipBase& tooltip, EntityBehaviour& holder) {
  Entity& entity = *holder.Entity;
  const auto* building = entity.As<BuildingEntity>();
  if (!building) return;
  if (auto* step = dynamic_cast<BuildingTooltip*>(&tooltip)) step->Init(*building);
  if (auto* cooldown = dynamic_cast<CooldownBuildingTooltip*>(&tooltip)) cooldown->Init(*building);
  if (auto* quest = dynamic_cast<QuestBuildingTooltip*>(&tooltip)) quest->Init(*building);
  if (auto* product = dynamic_cast<ProductTooltip*>(&tooltip)) product->Init(entity);
  if (auto* ticket = dynamic_cast<TicketTooltip*>(&tooltip))
    ticket->Init(TooltipRules::WantedTicket(entity).value(), holder);
  auto* products = dynamic_cast<ProductionQueueCompleteTooltip*>(&tooltip);
  if (auto* workshop = entity.As<ProductionQueueEntity>(); workshop && products) products->Init(*workshop);
}

bool CanYieldItem(const Entity& entity, int itemId) {
  if (!entity.Data->BuildingData) return false;
  for (const auto& [id, production] : entity.Data->BuildingData->Productions) {
    for (const Loot& loot : production->Outcoming) {
      if (loot.Resource->ResourceType() == ItemResourceType(itemId)) return true;
    }
  }
  return false;
}

template <class Rule>
FeedingTooltipController::Entities IdleEntities(Rule fits) {
  FeedingTooltipController::Entities idle;
  for (const auto& entity : OwnCity().EntitiesOnCurLoc()) {
    const bool canWork =
        entity->Enabled() && !entity->Stored() && !entity->HaveNewSkinOffer && entity->EntityBehaviour;
    if (canWork && entity->IsIn(EntityStateType::Waiting) && fits(*entity)) idle.push_back(*entity);
  }
  return idle;
}

}  // namespace

DESCRIBE(TooltipController) { BASE(Component); }

TooltipController::TooltipController()
    : CivilianTooltipController(New<Ostrel::CivilianTooltipController>()) {}
TooltipController::~TooltipController() = default;

std::string TooltipController::GetCustomEntityTooltipPath(int entityId) {
  return Format("{}entity{}", Prefabs_Tooltips, entityId);
}

// --- What it listens to

void TooltipController::Init() {
  TheMap().OnEntityAdd.Add(this, &TooltipController::OnAdd);
  ActionTooltipController = New<Ostrel::ActionTooltipController>();
  decorBonusTooltipController = New<DecorBonusTooltipController>();
  FeedingTooltipController = New<Ostrel::FeedingTooltipController>();
  SkinsTooltipController = New<Ostrel::SkinsTooltipController>();
  HelpTooltipManager = New<Ostrel::HelpTooltipManager>();
  HelpTooltipManager->Init();
  FollowInput();
  FollowProfile();

  ActionTooltipController->OnTooltipOpened.Add(this, [this] {
    if (const auto holder = HiddenByActionTooltip()) Show(*holder, false);
  });
  ActionTooltipController->OnTooltipClosing.Add(this, [this] {
    const auto holder = HiddenByActionTooltip();
    if (holder && holder->Entity->IsometricData->Action == MoveEntityAction::None) Show(*holder, true);
  });
}

void TooltipController::FollowInput() {
  MapInput().OnInputModeChanged.Add(this, [this](InputMode mode) {
    for (const auto& [key, shown] : currentTooltips) {
      if (shown.tooltip) shown.tooltip->CheckVisibility();
    }
    CivilianTooltipController->OnInputModeChanged(mode);
  });
  MapInput().OnLongClickBeginEvent.Add(this, [this](const Ref<IMapObject>& pressed) {
    const EntityBehaviour* holder = AsEntity(pressed);
    if (holder && holder->Entity->IsMovable()) Show(*holder, false);
  });
  MapInput().OnLongClickCancelEvent.Add(this, [this](const Ref<IMapObject>& pressed) {
    if (EntityBehaviour* holder = AsEntity(pressed)) OnLongClickCancel(*holder);
  });
}

void TooltipController::FollowProfile() {
  ProfileController& profile = TheProfile();
  profile.EventManager->OnFindTicketStarts.Add(this, &TooltipController::OnFindTicketStarts);
  profile.EventManager->OnHelpFriend.Add(this, [this] {
    const Ptr<Friend>& visited = FriendProfileController::Instance->Friend;
    if (visited && !visited->CanBeHelped()) DestroyAll();
  });
  profile.EntityController->OnEntityUnlocked.Add(this, [this](int entityId) {
    if (const auto holder = FirstShownOfKind(entityId)) RefreshTooltip(*holder);
  });
  profile.SocialController->OnFriendStatusChanged.Add(
      this, [this](Friend& changed, FriendStatus, FriendStatus status) {
        if (TheMap().IsFriend && FriendProfileController::Instance->Friend.Get() == &changed)
          OnFriendStatusChanged(status);
      });
}

// All of this is tied to the entity's object, and ends with its view.
void TooltipController::OnAdd(EntityBehaviour& holder) {
  Entity& entity = *holder.Entity;
  const auto refresh = [holder = &holder] { Instance->RefreshTooltip(*holder); };
  holder.EntityView->OnViewStateChange.Add(holder, refresh);
  entity.OnEnableChange.Add(holder, refresh);
  entity.OnDestroyEventView.Add(holder, [holder = &holder] {
    if (!Instance) return;
    Remove(Instance->currentTooltips, holder);
    Remove(Instance->currentEventOpens, holder);
    Instance->currentSliders.erase(holder);
  });
  entity.IsometricData->OnMoveActionStart.Add(
      holder, [holder = &holder](MoveEntityAction action) { Instance->OnMoveActionStart(*holder, action); });
  entity.IsometricData->OnMoveActionFinish.Add(holder,
                                               [holder = &holder] { Instance->OnMoveActionFinish(*holder); });
  if (holder.TooltipController) {
    holder.TooltipController->Init();
    holder.TooltipController->OnSetTooltip.Add(holder, refresh);
  }
  decorBonusTooltipController->AddEntity(entity);
  RefreshTooltip(holder);
}

void TooltipController::OnMoveActionStart(EntityBehaviour& holder, MoveEntityAction action) {
  Show(holder, false);
  ActionTooltipController->OnMoveActionStart(holder, action);
}

void TooltipController::OnMoveActionFinish(EntityBehaviour& holder) {
  const Ref<TooltipBase> tooltip = GetTooltip(holder);
  if (!tooltip || holder.Entity->Stored()) return;
  Show(holder, true);
  tooltip->RemoveFromCulling();  // it is filed under its old place
  tooltip->AddToCulling();
}

void TooltipController::OnLongClickCancel(EntityBehaviour& holder) {
  const Entity& entity = *holder.Entity;
  if (entity.IsMovable() && entity.IsometricData->Action != MoveEntityAction::Moving &&
      HiddenByActionTooltip() != &holder)
    Show(holder, true);
}

void TooltipController::OnFindTicketStarts(int ticketItemId) {
  for (const auto& [key, shown] : Tooltips(currentTooltips)) {
    if (shown.holder && shown.holder->Entity->IsIn(EntityStateType::Loot) &&
        CanYieldItem(*shown.holder->Entity, ticketItemId))
      RefreshTooltip(*shown.holder);
  }
}

void TooltipController::OnFriendStatusChanged(FriendStatus status) {
  if (status == FriendStatus::Removed) DestroyAll();
  if (status != FriendStatus::Friend) return;
  for (const Ptr<Entity>& entity : TheMap().Entities()) {
    if (entity->EntityBehaviour) RefreshTooltip(*entity->EntityBehaviour);
  }
}

// --- The tooltips

Ref<TooltipBase> TooltipController::GetTooltip(const EntityBehaviour& holder) const {
  for (const Tooltips* tooltips : {&currentTooltips, &currentSliders}) {
    const auto found = tooltips->find(&holder);
    if (found != tooltips->end() && found->second.tooltip) return found->second.tooltip;
  }
  return {};
}

void TooltipController::RefreshTooltip(EntityBehaviour& holder) {
  Remove(currentTooltips, &holder);
  const Entity& entity = *holder.Entity;
  if (entity.Stored() || entity.EntityBehaviour != &holder) return;
  const std::optional<TooltipType> type =
      TheMap().IsFriend ? TooltipRules::InFriendsCity(entity) : TooltipRules::InOwnCity(entity);
  if (type) CreateStateTooltip(*type, holder);
}

Ref<TooltipBase> TooltipController::Create(std::string_view path, EntityBehaviour& holder) {
  auto known = templates_.find(path);
  if (known == templates_.end())
    known = templates_.emplace(path, ResourcesManager::Instance->TryLoadAsset<Template>(path)).first;
  const Ref<TooltipBase> original =
      known->second ? known->second->Root().Find<TooltipBase>() : Ref<TooltipBase>();
  if (!original) {
    Vestra::Report::Error(
        Format("TooltipController: CreateTooltip: error reading prefab for tooltip {}", path));
    return {};
  }
  const Ref<SceneObject> moving = MovingTransformOf(holder);
  return Instantiate(*original, moving ? &*moving : &holder.Object());
}

void TooltipController::CreateStateTooltip(TooltipType type, EntityBehaviour& holder) {
  const std::string path = type == TooltipType::customForEntity
                               ? GetCustomEntityTooltipPath(holder.Entity->Id())
                               : std::string(Prefabs_Tooltips) + ToText(type);
  const Ref<TooltipBase> tooltip = Create(path, holder);
  if (!tooltip) return;
  if (auto* bar = dynamic_cast<SliderTooltip*>(&*tooltip)) return StartSlider(*bar, holder);

  SceneObject& object = tooltip->Object();
  object.SetLocalPosition(object.LocalPosition() + Vector3(0, LiftOver(holder), 0));
  FillTooltip(*tooltip, holder);
  currentTooltips[&holder] = {holder, tooltip};
  holder.EntityView->EditModeAppliedObservable().Subscribe(
      tooltip, [tooltip](bool isApplied) { tooltip->Object().SetActive(!isApplied); });
  tooltip->SetType(type);
  tooltip->SetTooltipTween(tooltip->CreateTween());
}

// A bar ends by itself, whatever the entity does meanwhile.
void TooltipController::StartSlider(SliderTooltip& bar, EntityBehaviour& holder) {
  constexpr float appearing = 0.297f, vanishing = 0.198f, height = 148;
  Remove(currentSliders, &holder);
  SceneObject& object = bar.Object();
  MoveLocalYTo(object, MovingTransformOf(holder) ? object.LocalPosition().y + 3 : height, appearing);
  FadeTo(*object.Find<CanvasGroup>(), 1, appearing);

  const TooltipRules::Bar look =
      TooltipRules::BarOf(*holder.Entity, *holder.Entity->StateAs<PreparingState>());
  bar.Init(Localization::Loc(look.textKey), look.seconds);
  currentSliders[&holder] = {holder, bar};
  bar.OnEnd.Add(this, [this](SliderTooltip& full) {
    full.OnEnd.Clear();
    std::erase_if(currentSliders, [&](const auto& entry) { return entry.second.tooltip == &full; });
    FadeTo(*full.Object().Find<CanvasGroup>(), 0, vanishing).OnCompleted(full, [full = &full] {
      full->Object().Destroy();
    });
  });
}

void TooltipController::CreateMergeEventOpenTooltip(bool isOpen, int entityId, std::string_view type,
                                                    std::string eventKey, int questId) {
  const Ref<EntityBehaviour> holder = FirstShownOfKind(entityId);
  if (!holder) return;
  Remove(currentEventOpens, &*holder);
  const Ref<TooltipBase> tooltip = Create(Format("{}{}", Prefabs_Tooltips, type), *holder);
  if (!tooltip) return;
  if (auto* entrance = dynamic_cast<EventOpenTooltip*>(&*tooltip))
    entrance->Init(isOpen, std::move(eventKey), questId);
  TheWindows().HideWhileMapIsStill(*tooltip);
  currentEventOpens[&*holder] = {holder, tooltip};
}

void TooltipController::Show(const EntityBehaviour& holder, bool show) {
  const auto found = currentTooltips.find(&holder);
  if (found != currentTooltips.end() && found->second.tooltip) found->second.tooltip->ShowTooltip(show);
}

Ref<EntityBehaviour> TooltipController::HiddenByActionTooltip() const {
  const Ref<ActionTooltip> tooltip = ActionTooltipController->Tooltip();
  return tooltip && tooltip->Entity() && tooltip->ShouldHideEntityTooltip()
             ? tooltip->Entity()->EntityBehaviour
             : Ref<EntityBehaviour>();
}

void TooltipController::Remove(Tooltips& tooltips, const EntityBehaviour* holder) {
  const auto entry = tooltips.extract(holder);
  if (!entry || !entry.mapped().tooltip) return;
  entry.mapped().tooltip->RemoveFromCulling();
  entry.mapped().tooltip->Object().Destroy();
}

void TooltipController::RemoveAll(Tooltips& tooltips) {
  while (!tooltips.empty()) Remove(tooltips, tooltips.begin()->first);
}

void TooltipController::DestroyAll() {
  RemoveAll(currentTooltips);
  RemoveAll(currentEventOpens);
}

// --- The feeding mode

void TooltipController::FeedingModeOn(ProductionEntity& productionEntity, Production& production) {
  const auto others = IdleEntities([&](const Entity& entity) {
    return &entity != &productionEntity && entity.Id() == productionEntity.Id() &&
           entity.As<ProductionEntity>();
  });
  if (others.empty()) return;
  FeedingTooltipController->SetProductionsList(others, production);
  MapInput().FeedingModeOn();
}

void TooltipController::ChargingModeOn(BusinessEntity& businessEntity) {
  const auto businesses = IdleEntities([](const Entity& entity) {
    return entity.As<BusinessEntity>() && entity.Data->BuildingData->Type != BuildingType::BoatStation;
  });
  FeedingTooltipController->SetBusinessList(businesses, businessEntity);
  MapInput().FeedingModeOn();
}

}  // namespace Ostrel
