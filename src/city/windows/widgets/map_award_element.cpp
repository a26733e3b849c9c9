/*
 * Flies things between the map and the HUD. MapAwardElement carries a sticker or resource to a
 * given destination, MaterialElement brings an icon from the HUD to a building, and
 * EntityScaleElement takes a building itself to the warehouse. Their flights are tasks owned by
 * the element. Callbacks tell the caller when a collecting flight starts and ends.
 */
#include "city/windows/widgets/map_award_element.h"

#include "city/config/languages/localization.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/views/entity_view.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/message_controller.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/map_utils.h"
#include "city/profile/award_controller.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/shapes/collider.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

namespace {

// A resource that is not simple shows just its count, such as "+3". A simple one adds its
// translated name, singular for exactly 1 and plural for anything else, 0 included.
std::string GainText(const Resource& resource) {
  const ResourceType type = resource.ResourceType();
  const std::string count = Format("+{}", resource.Count());
  if (!type.IsSimple()) return count;
  return InReadingOrder({count, " ",
                         Localization::Loc(Localization::GetResourceTag(type), "main",
                                           resource.Count() == 1 ? "singular" : "plural")});
}

}  // namespace

// --- MapAwardElement

DESCRIBE(MapAwardElement) {
  BASE(BaseScaleElement);
  FIELDS(spriteRenderer, worldCanvas);
}

MapAwardElement& MapAwardElement::LoadTemplate(AwardDropType dropType) {
  const std::string_view path = dropType == AwardDropType::Sticker ? "Prefabs/Elements/StickerAwardElement"
                                                                   : "Prefabs/Elements/AwardElement";
  // This is the component on the template's own root, not a fresh copy, so changes to it would
  // change the template.
  return *ResourcesManager::Instance->LoadAsset<Template>(path, true)->Root().Find<MapAwardElement>();
}

void MapAwardElement::Init(AwardPart& part, Vector3 position) {
  Object().SetPosition(position);
  if (const auto* sticker = dynamic_cast<const StickerAwardPart*>(&part))
    return IconsManager::Instance->SetStickerIconToImage(*spriteRenderer, sticker->StickerId);
  // A sticker has returned by now, without a message. Any part that is neither sticker nor
  // resource makes this reference cast throw std::bad_cast.
  const Resource& resource = *dynamic_cast<const ResourceAwardPart&>(part).Resource;
  IconsManager::Instance->SetResourceToIcon(*spriteRenderer, resource);
  if (const auto message = MessageController::Instance->DoMessage<PictureMessage>(Object()))
    message->SetInfo(GainText(resource), resource);
}

// It flies on while the awards' layer is switched off for a picture of the map.
void MapAwardElement::StartRelease(Vector3 destination, Vestra::Callback<> onStartFly,
                                   Vestra::Callback<> onEndFly) {
  Init(0.f);
  worldCanvas->SetSortingLayer(ToText(SortingLayers::C2));
  collecting_ = CollectCoroutine(onStartFly, onEndFly, destination, true).OwnedBy(this);
}

void MapAwardElement::Remove() {
  // The flight is stopped before its element goes, and the emptied handle keeps a second call from
  // stopping it again.
  if (collecting_) std::exchange(collecting_, nullptr)->Stop();
  Object().Destroy();
}

// --- MaterialElement

DESCRIBE(MaterialElement) {
  BASE(BaseScaleElement);
  FIELDS(spriteRenderer);
}

MaterialElement& MaterialElement::Create() {
  return *ResourcesManagerExt::InstantiatePrefab<MaterialElement>(
      *ResourcesManager::Instance, "Prefabs/Elements/MaterialElement", &*TheMap().Awards);
}

void MaterialElement::Init(int index, AwardType uiElementSource, EntityBehaviour& entityBehaviour,
                           bool center) {
  Init(index, IconsManager::GetIconPath(uiElementSource, 1).value_or(""),
       AwardController::GetDestination(uiElementSource), entityBehaviour, center);
}

void MaterialElement::Init(int index, std::string_view iconPath, Vector3 start,
                           EntityBehaviour& entityBehaviour, bool center) {
  constexpr float offsetNextElement = 50;
  // The icon arrives asynchronously, so the element may already be on its way when its sprite is
  // set.
  if (!iconPath.empty()) {
    ResourcesManagerExt::TrySetAssetToObjAsync<Sprite>(
        *ResourcesManager::Instance, *this,
        [this](const Ptr<Sprite>& icon) { spriteRenderer->SetSprite(icon); }, iconPath);
  }
  // One above the building in the building's own layer, so the icon is drawn over it.
  spriteRenderer->SetSortingLayer(NameOf(entityBehaviour.SortingLayerName()));
  spriteRenderer->SetSortingOrder(entityBehaviour.SortingOrder() + 1);
  Object().SetPosition(MapUtils::MakeWorldFromCanvas(start).XY());
  if (index > 0) Object().SetLocalScale(Object().LocalScale() * 0.9f);
  Init(1.f);

  Vector2 dest = entityBehaviour.Object().LocalPosition().XY();
  // Several elements spread out around the building instead of landing on one spot. For index 2
  // the x offset lies between (2 - 1) * 50 = 50 and 2 * 50 = 100, the y offset between -50 and 50.
  if (!center)
    dest += Vector2(static_cast<float>(index) - RandomFloat(0, 1), RandomFloat(-1, 1)) * offsetNextElement;
  // The flight is owned by the element, so it ends too when the building's entity is destroyed.
  entityBehaviour.Entity->OnDestroyEventView.Add(this, [this] { Object().DestroyNow(); });
  Fly(index, dest, entityBehaviour).OwnedBy(this);
}

Task<> MaterialElement::Fly(int index, Vector3 dest, Ref<EntityBehaviour> building) {
  constexpr float rest = 0.462f, vanishing = 0.132f;
  // Index 0 leaves at once and each later one a further WAIT_DURATION behind, which makes a row of
  // them.
  co_await Seconds(static_cast<float>(index) * WAIT_DURATION);
  const auto move = [this, start = Object().LocalPosition(), dest](float share) {
    SetProgress(1 - share);
    Object().SetLocalPosition(FlightPoint(start, dest, share));
  };
  co_await Animate(this, 0.f, 1.f, FLY_DURATION, move).Eased(Ease::InQuad).Ended();
  co_await Seconds(rest);
  // The building may have gone during the waits. The punch and the move are not awaited: they run
  // beside the shrinking below, and the punch ends after 0.033 + 0.066 = 0.099 seconds, before the
  // 0.132 of the shrinking are over.
  if (building) {
    PunchScale(building->Object(), {0.02f, 0.02f, 0}, 0.066f).Delayed(0.033f);
    MoveTo(Object(), building->Object().Position(), vanishing);
  }
  co_await ScaleTo(Object(), 0, vanishing).Ended();
  Object().Destroy();
}

// --- EntityScaleElement

DESCRIBE(EntityScaleElement) { BASE(BaseScaleElement); }

void EntityScaleElement::StartFly(Entity& entity, Vestra::Callback<> onStartReleaseNextAward,
                                  Vestra::Callback<> onEndFly) {
  // The entity must have its behaviour here, as it is used at once; the lift, which may come
  // later, checks it again.
  const Ref<EntityBehaviour> building = entity.EntityBehaviour;
  Object().SetPosition(building->Object().Position());
  Init(0.f);
  // The caller is told first and the building is taken up afterwards, so the callback still finds
  // it in its old place.
  const Vestra::Callback<> lift(this, [this, building, onStartReleaseNextAward] {
    onStartReleaseNextAward();
    if (building) PickUp(*building);
  });
  const Vestra::Callback<> arrive(this, [this, onEndFly] {
    onEndFly();
    Object().Destroy();
  });
  CollectCoroutine(lift, arrive, AwardController::GetWarehouse(), false).OwnedBy(this);
}

void EntityScaleElement::PickUp(EntityBehaviour& building) {
  SceneObject& load = building.Object();
  // Out of culling first, so that it no longer governs the renderers that are switched on next,
  // even those on inactive objects.
  building.EntityView->RemoveFromCulling();
  for (const auto& renderer : load.FindAllBelow<MeshRenderer>(Inactive::Include)) renderer->SetEnabled(true);
  // A building in flight must not be hit by touches or other collider queries.
  for (const auto& collider : load.FindAllBelow<Collider>(Inactive::Include)) collider->SetEnabled(false);
  // Its world rotation and scale survive the change of parent; after that it is centred on the
  // element and follows it.
  load.SetParent(&Object(), Keep::World);
  load.SetLocalPosition({});
  building.EntityView->SetSortingLayerName(SortingLayers::C2);
}

}  // namespace Ostrel
