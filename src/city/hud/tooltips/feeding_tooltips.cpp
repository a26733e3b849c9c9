/*
 * Puts a tappable tooltip over each building of a list and, once the tap is paid for, sets that
 * building to work. SetProductionsList and SetBusinessList clear the old list, make one tooltip
 * per entity from a prefab and store the pairs in list. A tap reaches the tooltip's OnClick, which
 * asks the currency manager for payment and starts the work in the callback. The tooltips find
 * their controller through Shown(), so it has to exist in TooltipController before they are used.
 */
#include "city/hud/tooltips/feeding_tooltips.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/economy/pay/pay_data.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/hud/hear_once.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/map_places.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/input/map_object.h"
#include "city/map/map_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

template <class T>
T& MakeFeedingTooltip(const Template& prefab) {
  return *Instantiate(prefab, &UIController::Instance->ActionTooltips()).template Find<T>();
}

FeedingTooltipController& Shown() { return *TooltipController::Instance->FeedingTooltipController; }

// Sends nothing itself: the server request travels as a callback into PrepareProduction. The
// callback keeps a copy of the id, so it does not depend on the production object.
void StartPaidProduction(ProductionEntity& factory, const Production& production) {
  const auto ask = [factory = &factory, id = production.Id](const Entity::Answered& answered) {
    CityServer().DoStartProduction(id, factory->Id(), factory->SceneId, answered);
  };
  factory.PrepareProduction(production.Id, production.Time, {factory, ask});
}

}  // namespace

DESCRIBE(BaseFeedingTooltip) {
  BASE(AnimatedTooltip);
  FIELD(image);
}

// The entity has to be set before Place, which dereferences it unchecked.
void BaseFeedingTooltip::Init(Entity& building, Production& offered) {
  AnimatedTooltip::Init();
  entity = building;
  production = offered;
  // A move of one building clears the whole list, not just its own tooltip. The tie is kept so
  // that OnClose can cut it.
  moves_ = building.IsometricData->OnMoveActionStart.Add(this, [] { Shown().ClearAll(); });
  // This closes the tooltip without telling the controller, which is why the list code tests each
  // tooltip before closing it.
  building.OnDestroyEventView.Add(this, [this] { Close(true); });
  Place();
}

// Once closed, this tooltip must not clear the list on a later move, since the list may then hold
// others. Needs Init to have run, which sets moves_.
void BaseFeedingTooltip::OnClose() { moves_->Cut(); }

// One that is far out of view stays where it is, outside the screen.
void BaseFeedingTooltip::OnLateUpdate() {
  if (!entity || !entity->EntityBehaviour) return;
  const bool isNear = IsNearTheView(entity->EntityBehaviour->Object().Position());
  // Places it while near, and once more on the first frame after it leaves. For near, far, far it
  // places twice and then rests; without that second time it could stay at its last spot on the
  // screen. The exchange stands first so that wasNear_ is updated even when the result is already
  // decided.
  if (std::exchange(wasNear_, isNear) || isNear) Place();
}

// A failure is logged and goes no further, so it breaks off neither Init nor the late update.
void BaseFeedingTooltip::Place() {
  try {
    HoverOverMapPoint(Object(), UpperHalfOf(*entity));
  } catch (...) {
    LogError("BaseFeedingTooltip LateUpdate Error: {}", CurrentErrorText());
  }
}

DESCRIBE(FeedingTooltip) {
  BASE(BaseFeedingTooltip);
  OPERATIONS(OnClick);
}

void FeedingTooltip::Init(Production& offered, ProductionEntity& productionEntity) {
  BaseFeedingTooltip::Init(productionEntity, offered);
  IconsManager::Instance->SetItemIconToImage(*image, offered.Icon);
}

void FeedingTooltip::OnClick() {
  // Set before the payment begins, so a second tap cannot pay twice.
  if (std::exchange(isClicked, true)) return;
  // A window for what is missing closes the tooltip, but the factory still gets what was paid for.
  const auto onPaid = [tooltip = Ref(*this), factory = entity->As<ProductionEntity>(),
                       production = production](PayResult result) {
    if (result == PayResult::Success) StartPaidProduction(*factory, *production);
    // Runs for a failed payment too. The lookup goes by factory, so without the test a late answer
    // could remove a newer tooltip over the same factory.
    if (tooltip) Shown().RemoveTooltip(*factory);
  };
  // A production without Incoming is paid with an empty Resources. A change of the entity's state
  // serves as the signal to cancel.
  TheCurrencies().TryToUseResources(production->Incoming.value_or(Resources()), {entity, onPaid},
                                    {.CancelObservable = entity->EntityStateChangedObservable().Signal()});
}

DESCRIBE(ChargeTooltip) {
  BASE(BaseFeedingTooltip);
  FIELD(Count);
  OPERATIONS(OnClick);
}

// The production must have at least one incoming resource: value() and at(0) throw otherwise. The
// first is the one shown, and the one OnClick pays.
void ChargeTooltip::Init(Production& offered, BusinessEntity& businessEntity) {
  BaseFeedingTooltip::Init(businessEntity, offered);
  const Resource& price = *offered.Incoming.value().at(0);
  IconsManager::Instance->SetResourceToIcon(*image, price);
  Count->SetText(Localization::LocNumber(price.Count()));
}

void ChargeTooltip::OnClick() {
  if (std::exchange(isClicked, true)) return;
  const auto onPaid = [business = entity->As<BusinessEntity>()](PayResult result) {
    if (result == PayResult::Success) business->StartBussines(false, 1);
  };
  TheCurrencies().TryToStartBusiness(production->Incoming->front(), entity->SceneId, {entity, onPaid},
                                     {.CancelObservable = entity->EntityStateChangedObservable().Signal()});
  // Does not wait for the payment, unlike FeedingTooltip. The callback therefore holds the
  // business itself and uses nothing of the tooltip.
  Shown().RemoveTooltip(*entity);
}

void ChargeTooltip::ScrollToScreen() {
  constexpr float border = 200;  // canvas units
  const Vector2 ground = entity->EntityBehaviour->Object().Position().XY(), top = UpperHalfOf(*entity).XY();
  // The border is turned from canvas into world units, and the negative growth shrinks the visible
  // area by it on each side.
  const Rect free =
      MapCamera().VisibleWorld().Grown(-border * UIController::Instance->Canvas->ScaleFactor() * MapZoom());
  // The shortest way that brings the building inside. With free.x from 100 to 500, a ground.x of
  // 60 gives -40 and a top.x of 530 gives +30; a point within gives 0.
  const Vector2 way = Min(ground - free.Min(), {}) + Max(top - free.Max(), {});
  if (way == Vector2::Zero) return;
  CameraBehaviour& camera = TheCamera();
  const Vector2 target = camera.LocalPosition().XY() + way;
  camera.ScrollCameraTo(target.x, target.y, 0.3f);
}

// Each entity must be a ProductionEntity, as the cast is dereferenced unchecked. All tooltips
// offer the same production.
void FeedingTooltipController::SetProductionsList(const Entities& entities2Feed, Production& production) {
  ClearAll();
  const auto prefab = ResourcesManager::Instance->LoadAsset<Template>(FeedingTooltip::PATH_PREFAB);
  for (const Ptr<Entity>& entity : entities2Feed) {
    auto& tooltip = MakeFeedingTooltip<FeedingTooltip>(*prefab);
    tooltip.Init(production, *entity->As<ProductionEntity>());
    list.push_back({entity, tooltip});
  }
  WatchWindows();
}

void FeedingTooltipController::SetBusinessList(const Entities& entities2Feed, BusinessEntity& first) {
  ClearAll();
  const auto prefab = ResourcesManager::Instance->LoadAsset<Template>(ChargeTooltip::PATH_PREFAB, true);
  for (const Ptr<Entity>& entity : entities2Feed) {
    auto& tooltip = MakeFeedingTooltip<ChargeTooltip>(*prefab);
    // Here each tooltip offers production 1 of its own building, which must exist.
    tooltip.Init(*entity->Data->BuildingData->Productions.Find(1), *entity->As<BusinessEntity>());
    list.push_back({entity, tooltip});
    if (entity.Get() == &first) tooltip.ScrollToScreen();
  }
  WatchWindows();
}

// Works once: the first window cuts the tie, then ends the mode. Both callers run ClearAll first,
// which cuts the tie of the previous list.
void FeedingTooltipController::WatchWindows() {
  windows_ = TheWindows().OnWindowOpened.Add(this, [this] {
    windows_->Cut();
    MapInput().OnBuildingModeOff();
  });
}

// Compares by address and gives an empty Ref when the entity has no entry.
Ref<AnimatedTooltip> FeedingTooltipController::GetTooltip(const Entity& entity) const {
  const auto found = std::ranges::find_if(list, [&](const Entry& entry) { return entry.entity == &entity; });
  return found == list.end() ? Ref<AnimatedTooltip>() : found->tooltip;
}

bool FeedingTooltipController::ContainsEntity(const Ref<IMapObject>& pressedMapObject) const {
  const auto* pressed = pressedMapObject ? dynamic_cast<const EntityBehaviour*>(&*pressedMapObject) : nullptr;
  return pressed && GetTooltip(*pressed->Entity);
}

// The mode ends with the last of them.
bool FeedingTooltipController::RemoveTooltip(const Entity& entity) {
  const Ref<AnimatedTooltip> tooltip = GetTooltip(entity);
  if (!tooltip) return false;
  tooltip->Close();
  // Also sweeps out entries whose tooltip has gone by itself; left in, they would keep the list
  // from becoming empty and the mode from ending.
  std::erase_if(list, [&](const Entry& entry) { return !entry.tooltip || entry.entity == &entity; });
  if (list.empty()) MapInput().OnBuildingModeOff();
  return true;
}

void FeedingTooltipController::ClearAll() {
  if (windows_) windows_->Cut();
  // The list is emptied before the first Close, so code that Close may reach finds no old entries
  // and cannot disturb the loop.
  for (const Entry& entry : std::exchange(list, {})) {
    if (entry.tooltip) entry.tooltip->Close();
  }
}

}  // namespace Ostrel
