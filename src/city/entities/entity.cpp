/*
 * Carries what the things on the map share: their data and place, the current state, the awards
 * and the taking down of the view. Init has to run before nearly everything else, since Data and
 * IsometricData come from there. SetState ends the old state and tells the listeners of the new
 * one, and MakePrepareState joins a state to an answer that comes later.
 */
#include "city/entities/entity.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/isometric_data_kinds.h"
#include "city/entities/states/preparing_states.h"
#include "city/entities/surroundings.h"
#include "city/entities/ufo/ufo_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/map/input/handlers/entity_input_handler.h"
#include "city/map/map_utils.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;

namespace {

Ptr<EntityIsometricData> MakeIsometricData(Entity& entity, const EntityOrigin& origin) {
  const EntityData& data = *entity.Data;
  const auto make = [&]<class Kind> {
    return New<Kind>(entity, origin.Position, data.MapData.Size, origin.Direction);
  };
  if (SpecZoneIsometricData::IsSpecial(data.Id)) return make.operator()<SpecZoneIsometricData>();
  if (data.Id == EntityID::DUZID_ID) return make.operator()<GodzillaIsometricData>();
  if (data.Id == EntityID::UFO_ID) return make.operator()<UFOIsometricData>();
  // Only a road with a size of 2 along x counts as a street; other roads get the plain kind.
  const bool isStreet = data.DecorData && data.DecorData->Type == DecorType::Road && data.MapData.Size.x == 2;
  if (isStreet) return make.operator()<RoadIsometricData>();
  return make.operator()<EntityIsometricData>();
}

Stream<Ref<Entity>> EntitiesOf(Event<Entity&>& event, Entity& owner) {
  // The event is a member of the owner, so its address is good only while the owner lives. The
  // reference is asked first, and a subscription after the owner's end gets nothing.
  return Stream<Ref<Entity>>::Make([event = &event, owner = Ref(owner)](Receiver<Ref<Entity>>& to) {
    if (owner) event->Add(to, [to = &to](Entity& entity) { to->Next(entity); });
  });
}

}  // namespace

Entity::Entity(Ptr<EntityState> initialState) : state(std::move(initialState)) {}
Entity::~Entity() = default;

void Entity::Init(const EntityOrigin& origin) {
  Location = origin.Location;
  Data = origin.Data;
  SceneId = origin.SceneId;
  EditorId = origin.EditorId;
  OfFriend = origin.OfFriend;
  stored = origin.Stored;
  // Comes last because MakeIsometricData reads Data through the entity.
  IsometricData = MakeIsometricData(*this, origin);
}

Stream<Ptr<EntityState>> Entity::EntityStateChangedObservable() {
  return ValuesOf(OnEntityStateChanged, *this);
}
Stream<Ref<Entity>> Entity::EntityEnableChangeObservable() { return EntitiesOf(OnEnableChange, *this); }
Stream<Ref<Entity>> Entity::DestroyViewObservable() { return EntitiesOf(OnDestroyEventView, *this); }

int Entity::Id() const { return Data->Id; }
Direction Entity::Direction() const { return IsometricData->Direction(); }
std::string Entity::ToString() const { return Format("{}:{}:{}", Data->ViewData.Model, Id(), SceneId); }

EntityOnMap Entity::OnMap() const {
  const Vestra::Vector2i cell = IsometricData->Position();
  return {SceneId, Id(), cell.x, cell.y, Direction(), Location, stored, enabled};
}

void Entity::SetEnabled(bool value) {
  enabled = value;
  OnEnableChange.Raise(*this);
}

void Entity::SetSkinData(Ptr<Ostrel::SkinData> value) {
  if (value == skinData) return;
  skinData = std::move(value);
  if (EntityBehaviour) EntityBehaviour->EntityView->UpdateSkin();
}

bool Entity::IsMovable() const {
  const bool burns = IsIn(EntityStateType::Disastering) || StateAs<ResolvingDisasterState>();
  return Data->MapData.IsMovable && !burns;
}

bool Entity::CanMoveToWarehouse() const {
  if (!Data->MapData.IsStorable) return false;
  if (!state || !Data->BuildingData) return true;
  using enum EntityStateType;
  // In other states only a production queue keeps the building on the map; Timer, Loot and
  // Preparing are left to the type.
  if (!IsIn(Timer) && !IsIn(Loot) && !IsIn(Preparing)) return !IsIn(ProductionQueue);
  // These are never idle.
  const BuildingType type = Data->BuildingData->Type;
  return type == BuildingType::Simple || type == BuildingType::NewResidence || type == BuildingType::Yacht;
}

MinMax Entity::MakeCullingBounds() const {
  const Vestra::IntRect cells = IsometricData->Footprint();
  const auto corner = [](int x, int y) {
    return Vestra::Vector2i(MapUtils::MakePixelsFromIsometric({x, y}, false).XY());
  };
  // The far edges of the footprint are inclusive, hence the 1. For cells 2 to 3 by 5 to 6 these
  // are 4 and 7: the least x comes from corner (2, 7), the least y from (4, 7), the greatest x
  // from (4, 5) and the greatest y from (2, 5).
  const int x1 = cells.xmax + 1, y1 = cells.ymax + 1;
  return MinMax(Vestra::Vector2i(corner(cells.xmin, y1).x, corner(x1, y1).y),
                Vestra::Vector2i(corner(x1, cells.ymin).x, corner(cells.xmin, cells.ymin).y));
}

Ptr<BaseInputHandler> Entity::CreateInputHandler() { return New<EntityInputHandler>(*this); }
Ptr<IEntityTooltipController> Entity::CreateTooltipController() { return {}; }

// --- States

void Entity::SetFirstState() {
  SetState({});
  if (!enabled) SetPlainState(EntityStateType::Disabled);
}

void Entity::SetState(Ptr<EntityState> value) {
  if (state) state->OnDestroy();
  // Listeners already find the new state in place. The parameter keeps it alive for the last line
  // even if one of them sets another state.
  state = value;
  OnEntityStateChanged.Raise(value);
  if (value) TheEvents().EntityStateChanged(*this, *value);
}

Entity::Answered Entity::MakePrepareState(const Ptr<PreparingState>& prepareState,
                                          Vestra::Callback<> onPrepared) {
  // Added before SetState, so that nothing the new state sets off can be missed.
  prepareState->OnPrepared.Add(this, onPrepared);
  SetState(prepareState);
  return {this, [this, type = prepareState->PreparingType] { Prepare(type); }};
}

Entity::Answered Entity::MakePrepareState(PreparingType type, Vestra::Callback<> onPrepared) {
  return MakePrepareState(New<PreparingState>(type), std::move(onPrepared));
}

void Entity::Prepare(PreparingType type) {
  // The answer may come after the entity has gone on to another state, or to preparing of another
  // kind; then it is dropped.
  PreparingState* const preparing = StateAs<PreparingState>();
  if (preparing && preparing->PreparingType == type) preparing->Prepare();
}

// --- Awards

void Entity::GiveBuildingAwards(const Resources& awards) const {
  if (awards.empty()) return;
  if (EntityBehaviour) return AwardController::Instance->GiveBuildingAwards(awards, SceneId, false);
  AwardController::Instance->GiveAwards(awards,
                                        MapUtils::MakePixelsFromIsometric(IsometricData->Position(), false));
}

Vestra::Callback<Resources> Entity::GivingAwards(Answered then) {
  // The held pointer keeps the entity until the answer is through. The awards go first, as the
  // callback after them may destroy the entity.
  return {TheProfile(), [self = Ptr(*this), then](const Resources& awards) {
            self->GiveBuildingAwards(awards);
            then({});
          }};
}

// --- The end

void Entity::DestroyView() {
  // Reset ahead of the test, so also for an entity without a view.
  IsFlyingToWarehouse = false;
  // Cancelling the action of what has never stood on the map comes back here.
  if (!EntityBehaviour || std::exchange(isDestroyingView_, true)) return;
  const Finally done([this] { isDestroyingView_ = false; });
  OnDestroyEventView.Raise(*this);
  IsometricData->Disable();
  IsometricData->CancelAction();
  // The member is emptied first, so whatever Destroy sets off finds no view left.
  if (const auto shown = std::exchange(EntityBehaviour, nullptr)) shown->Destroy();
}

void Entity::Destroy() {
  // Called directly and not through SetState, so the listeners hear of no change of state here.
  if (state) state->OnDestroy();
  DestroyView();
}

}  // namespace Ostrel
