#include "city/hud/tooltips/decor_bonus_tooltips.h"

#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/entities/buildings/simple_entity.h"
#include "city/entities/decor_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_tweens.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/action_tooltips/tooltip_targets.h"
#include "city/hud/tooltips/actions/move_tooltips.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "core/collections/sequences.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

namespace {

bool IsHouse(const Entity& entity) {
  return entity.As<SimpleEntity>() && entity.Data->ShopData &&
         entity.Data->ShopData->ShopPage == ShopPage::houses;
}

bool GivesBonus(const Entity& entity) {
  return entity.As<DecorEntity>() && entity.Data->DecorData->BonusData;
}

bool KeepsDistance(const Entity& entity) { return entity.Data->MapData.ForbiddenZoneRadius.has_value(); }

template <class Kind>
Ref<Kind> OpenTooltipOf(const Entity& entity) {
  const Ref<ActionTooltip> open =
      entity.EntityBehaviour ? entity.EntityBehaviour->TooltipHelper->ActiveTooltip : Ref<ActionTooltip>();
  return open ? open->Object().Find<Kind>() : Ref<Kind>();
}

}  // namespace

DESCRIBE(DecorBonusTooltip) {
  BASE(Component);
  FIELD(label);
}

void DecorBonusTooltip::Init(int bonus, int subBonus) {
  label->Object().SetActive(bonus >= 1);
  if (bonus < 1) return label->SetText("");
  label->SetText(Localization::LocEx(subBonus ? "[name]: +[all]% ([part]%)" : "[name]: +[all]%",
                                     JsonObject{{"name", "#BONUS"}, {"all", bonus}, {"part", subBonus}}));
}

DecorBonusTooltipController::DecorBonusTooltipController() {
  EntityPlaceManager& placing = *TheMap().EntityPlaceManager;
  placing.OnPlaceEntityFromShop.Add(this, [this](EntityBehaviour& placed) { Follow(*placed.Entity); });
  placing.OnPlaceEntityFromItem.Add(this, [this](EntityBehaviour& placed) { Follow(*placed.Entity); });
  placing.OnPlaceEntityFromWarehouse.Add(this, [this](EntityBehaviour& placed) { Follow(*placed.Entity); });
  placing.OnEndBuildSequence.Add(this, &DecorBonusTooltipController::ClearAll);
}

DecorBonusTooltipController::~DecorBonusTooltipController() = default;

void DecorBonusTooltipController::AddEntity(Entity& entity) {
  const bool isOther = !entity.As<SimpleEntity>() && !entity.As<DecorEntity>();
  if (!IsHouse(entity) && !GivesBonus(entity) && !(isOther && KeepsDistance(entity))) return;
  const Ref<DecorBonusTooltipController> self = *this;
  entity.IsometricData->OnMoveActionStart.Add(entity.EntityBehaviour,
                                              [self, entity = Ref(entity)] { self->Follow(*entity); });
  entity.OnDestroyEventView.Add(entity.EntityBehaviour, [self] {
    if (self) self->ClearAll();
  });
}

// --- One move

void DecorBonusTooltipController::Follow(Entity& entity) {
  if (!IsHouse(entity) && !GivesBonus(entity) && !KeepsDistance(entity)) return;
  StopFollowing();
  currentEntity = entity;
  entity.IsometricData->OnPositionChanged.Add(this, &DecorBonusTooltipController::OnPositionChanged);
  entity.IsometricData->OnMoveActionFinish.Add(this, &DecorBonusTooltipController::OnMoveFinished);
  OnPositionChanged();
}

void DecorBonusTooltipController::StopFollowing() {
  const Ref<Entity> entity = std::exchange(currentEntity, {});
  if (!entity) return;
  entity->IsometricData->OnPositionChanged.Remove(this, &DecorBonusTooltipController::OnPositionChanged);
  entity->IsometricData->OnMoveActionFinish.Remove(this, &DecorBonusTooltipController::OnMoveFinished);
}

void DecorBonusTooltipController::OnPositionChanged() {
  if (!currentEntity) return;
  if (IsHouse(*currentEntity)) {
    SimpleEntity& house = *currentEntity->As<SimpleEntity>();
    return UpdateBonusTooltip(house, house.GetCurrentSimpleEntityBonus(), 0);
  }
  if (GivesBonus(*currentEntity)) return UpdateTooltipsForAffectedEntities(*currentEntity->As<DecorEntity>());
  WarnOfForbiddenZone(*currentEntity);
}

// Bonuses stay on the map while the next piece follows at once.
void DecorBonusTooltipController::OnMoveFinished() {
  const bool isAboutBonus = currentEntity && (IsHouse(*currentEntity) || GivesBonus(*currentEntity));
  StopFollowing();
  if (!isAboutBonus || !TheMap().EntityPlaceManager->IsNext()) ClearAll();
}

// --- What is shown

void DecorBonusTooltipController::UpdateTooltipsForAffectedEntities(const DecorEntity& decor) {
  const std::vector<Ref<SimpleEntity>> affected = TheMap().GetAffectedSimpleEntities(decor);
  for (const Ref<SimpleEntity>& left : std::exchange(oldAffectedEntities, affected)) {
    if (!left || Vestra::Contains(affected, left)) continue;
    const auto entry = tooltipByEntity.extract(&*left);
    if (entry && entry.mapped()) entry.mapped()->Object().Destroy();
  }
  for (const Ref<SimpleEntity>& house : affected) {
    const bool isCounted = house->IsAffectedBy(decor);
    const int share =
        isCounted || house->CanGetBonusFromDecor() ? decor.Data->DecorData->BonusData->Percent : 0;
    UpdateBonusTooltip(*house, house->TotalBonus() + (isCounted ? 0 : share), share);
  }
}

void DecorBonusTooltipController::UpdateBonusTooltip(SimpleEntity& house, int totalBonus, int subBonus) {
  if (!house.EntityBehaviour) return;
  Ref<DecorBonusTooltip>& label = tooltipByEntity[&house];
  if (!label) {
    // On the map also for a house that is being moved: its tooltip stands below it, and the label above.
    label = ResourcesManagerExt::InstantiatePrefab<DecorBonusTooltip>(
        *ResourcesManager::Instance, DecorBonusTooltipPath, &house.EntityBehaviour->Object());
  }
  label->Init(totalBonus, subBonus);
}

void DecorBonusTooltipController::WarnOfForbiddenZone(const Entity& entity) {
  const auto tooClose = TheMap().Grid->CheckForbiddenZoneEntities(entity);
  if (tooClose.empty()) return ClearAll();
  const std::optional<int> group = entity.Data->MapData.ForbiddenZoneId;
  SetHeader(Localization::Loc("#TOO_CLOSE_" + (group ? std::to_string(*group) : "")));
  RemoveBlinkingTweens();
  for (const Ptr<Entity>& other : tooClose) {
    if (other.Get() != &entity && other->EntityBehaviour)
      blinkingTweens.push_back(other->EntityBehaviour->EntityView->MakeExtraBlinking());
  }
}

void DecorBonusTooltipController::SetHeader(std::string text) const {
  if (!currentEntity) return;
  if (const auto tooltip = OpenTooltipOf<MapActionTooltip>(*currentEntity))
    tooltip->HeaderText->SetText(std::move(text));
}

void DecorBonusTooltipController::ClearAll() {
  for (const auto& [house, label] : std::exchange(tooltipByEntity, {})) {
    if (label) label->Object().Destroy();
  }
  SetHeader("");
  RemoveBlinkingTweens();
}

void DecorBonusTooltipController::RemoveBlinkingTweens() {
  for (const Ptr<ExtraBlinking>& blinking : std::exchange(blinkingTweens, {})) blinking->Kill();
}

}  // namespace Ostrel
