/*
 * Switches the objects and sprites that make up one look of a map object, and animates the change.
 * Both ways of switching take the same path: Prepare finds the look among its siblings and
 * collects its sprites, the objects go on or off, and Finish settles the additional objects, the
 * bounce and the dust. The sprites are gathered once, and later bounces and flashes work from the
 * positions recorded then. The facade at the end wraps the single renderer of a part and remembers
 * the sprite, position and scale of the template, so that a rollback can return to them.
 */
#include "lobby/map/changeables/changeable_child.h"

#include "lobby/map/placeable_child_facade.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/effects/sprite_flash.h"
#include "scene/game_log.h"
#include "scene/placeables/map_obj_effect_facade.h"
#include "scene/placeables/placeable_obj_facade.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeableChildAppearFXData) { FIELDS(goList, goListOff, appearTime); }
DESCRIBE(ChangeableObjects) { FIELDS(goList, goListOff, placeableListOff, appearFXData); }
DESCRIBE(ChangeableChildAdditionalData) {
  BASE(ChangeableObjects);
  FIELDS(changeableType);
}
DESCRIBE(ChangeableChildImageData) {
  BASE(ChangeableObjects);
  FIELDS(image, spriteAfter, localPos, additionalDatas);
}
DESCRIBE(ChangeableChildData) { FIELDS(spriteRenderer, imageDatas); }

void SwitchAll(const SceneObjects& objects, bool on) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) object->SetActive(on);
  }
}

namespace {

// An object with a MapObjEffectFacade comes or goes by its own animation; one without is switched
// at once.
void AnimateAll(const SceneObjects& objects, bool on) {
  for (const Ref<SceneObject>& object : objects) {
    if (!object) continue;
    if (const auto appearing = object->Find<MapObjEffectFacade>()) {
      appearing->StartAppear(on);
    } else {
      object->SetActive(on);
    }
  }
}

// The deed receives the placeable as well as the child, because some callers ask the placeable
// whether the child may show and others ask the child.
template <class Deed>
void ForEachChild(const std::vector<Ref<PlaceableObjFacade>>& placeables, Deed deed) {
  for (const Ref<PlaceableObjFacade>& placeable : placeables) {
    if (!placeable) continue;
    for (const Ref<PlaceableChildFacade>& child : placeable->GetChildList()) {
      if (child) deed(*placeable, *child);
    }
  }
}

// What is hidden from the beginning neither bounces nor flashes.
void CollectSprites(const SceneObjects& objects, std::vector<ChangeableChildImageFXData>& sprites) {
  for (const Ref<SceneObject>& object : objects) {
    if (!object) continue;
    for (const auto& sprite : object->FindAllBelow<SpriteRenderer>()) sprites.emplace_back(*sprite);
  }
}

// A missing object still takes a place, as false, so that state i always belongs to object i of
// the list.
std::vector<bool> StatesOf(const SceneObjects& objects) {
  std::vector<bool> states;
  for (const Ref<SceneObject>& object : objects) states.push_back(object && object->IsSwitchedOn());
  return states;
}

}  // namespace

// --- What shows for a while

void ChangeableChildAppearFXData::SetActiveDatas() {
  isActive = StatesOf(goList);
  isActiveOff = StatesOf(goListOff);
}

void ChangeableChildAppearFXData::Begin() {
  // The states have to be recorded before the switching below. Taken afterwards, they would say
  // that all of goListOff was off, and End would bring nothing back.
  SetActiveDatas();
  SwitchAll(goList, true);
  SwitchAll(goListOff, false);
}

void ChangeableChildAppearFXData::End() {
  // goList goes off whatever it was before; only goListOff returns to its recorded states, so an
  // object that was already off stays off. Without an earlier Begin nothing is recorded,
  // IsActiveOff gives false, and goListOff ends up off too.
  SwitchAll(goList, false);
  for (std::size_t i = 0; i < goListOff.size(); ++i) {
    if (goListOff[i]) goListOff[i]->SetActive(IsActiveOff(i));
  }
}

// --- More of a look

Ref<GDEChangeableObjectData> ChangeableChildAdditionalData::GetChangeableObjectData() const {
  // The name of the kind is the key of its row. The result can be null, and callers check it.
  return GDEDataManager::Get<GDEChangeableObjectData>(NameOf(changeableType));
}

void ChangeableChildAdditionalData::Show(bool show) const {
  SwitchAll(goList, show);
  SwitchAll(goListOff, !show);
  ForEachChild(placeableListOff,
               [&](auto&, auto& child) { child.Object().SetActive(!show && child.CheckOnOff()); });
}

// --- One sprite

ChangeableChildImageFXData::ChangeableChildImageFXData(SpriteRenderer& renderer)
    : spriteRenderer(renderer),
      localPos(renderer.Object().LocalPosition()),
      localScale(renderer.Object().LocalScale()) {}

// It jumps up stretched, lands squashed, and comes to rest.
void ChangeableChildImageFXData::Bounce(float restY) const {
  if (!spriteRenderer) return;
  SceneObject& object = spriteRenderer->Object();
  const auto scaled = [&](float x, float y, float seconds) {
    return ScaleTo(object, {localScale.x * x, localScale.y * y, localScale.z}, seconds);
  };
  // Older tweens are stopped so that two bounces don't pull at one object. All targets are built
  // on restY and localScale, not on where the object is now, so a bounce cut short leaves no drift
  // in the next.
  StopTweens(object);
  // With restY 1 the object rises to 1.2 within 0.2 s, hangs until 0.3 s, drops to 0.92 by 0.5 s
  // and rests at 1 by 0.6 s. The squash builds up during the fall, and the last tween brings back
  // the recorded scale.
  Sequence()
      .Insert(0, MoveLocalYTo(object, restY + 0.2f, 0.2f))
      .Insert(0, scaled(1, 1.15f, 0.1f))
      .Insert(0.1f, scaled(1, 1, 0.1f))
      .Insert(0.3f, MoveLocalYTo(object, restY - 0.08f, 0.2f))
      .Insert(0.3f, scaled(1.1f, 0.85f, 0.2f))
      .Insert(0.5f, MoveLocalYTo(object, restY, 0.1f))
      .Insert(0.5f, scaled(1, 1, 0.1f));
}

// Null covers three cases at once: the renderer is gone, it has no flash, or its flash is not
// active.
Ref<SpriteFlash> ChangeableChildImageFXData::ActiveFlash() const {
  const Ref<SpriteFlash> flash = spriteRenderer ? spriteRenderer->Object().Find<SpriteFlash>() : nullptr;
  return flash && flash->IsActive() ? flash : nullptr;
}

// --- A look

void ChangeableChildImageData::ObjectOnOff(const ChangeableChildData& parent, bool onOff,
                                           const LookSwitch& how) {
  // Prepare comes first because it collects the sprites before this look switches anything, and
  // Finish needs both those sprites and _index.
  Prepare(parent);
  SwitchAll(goList, onOff);
  SwitchAll(goListOff, !onOff);
  ForEachChild(placeableListOff, [&](auto& placeable, auto& child) {
    // When the look goes, a child returns only if its placeable agrees.
    child.Object().SetActive(!onOff && placeable.CheckOnOff());
  });
  Finish(parent, onOff, how, false);
}

void ChangeableChildImageData::ObjectOnOffAsync(const ChangeableChildData& parent, bool onOff,
                                                const LookSwitch& how, bool force) {
  Prepare(parent);
  AnimateAll(goListOff, !onOff);
  AnimateAll(goList, onOff);
  ForEachChild(placeableListOff,
               [&](auto& placeable, auto& child) { child.StartAppear(!onOff && placeable.CheckOnOff()); });
  Finish(parent, onOff, {how.fromInit, how.forceChangeableType, {}}, force);
}

void ChangeableChildImageData::Prepare(const ChangeableChildData& parent) {
  const auto& looks = parent.imageDatas;
  // The look is found by its address, so this must run on the element inside parent.imageDatas; a
  // copy would not be found. In that case _index becomes -1, and HaveObjects asks for all needed
  // decorations.
  const auto self = std::ranges::find_if(looks, [&](const auto& look) { return &look == this; });
  if (self == looks.end()) AppUtils::Error("index not found!");
  _index = self == looks.end() ? -1 : static_cast<int>(self - looks.begin());
  AddSpriteRenderers();
}

void ChangeableChildImageData::Finish(const ChangeableChildData& parent, bool onOff, const LookSwitch& how,
                                      bool force) const {
  for (const auto& more : additionalDatas) more.Show(force || HaveObjects(more, parent, onOff, how));
  if (!how.fromInit) TryChangeFX(onOff);
  // The temporary objects show only between Begin and End, so a plain switch hides them in either
  // direction.
  if (appearFXData) SwitchAll(appearFXData->goList, false);
}

// A kind with as many decorations as this part has looks goes look by look; of another one all are needed.
bool ChangeableChildImageData::HaveObjects(const ChangeableChildAdditionalData& changeable,
                                           const ChangeableChildData& parentData, bool onOff,
                                           const LookSwitch& how) const {
  if (!onOff) return false;
  if (how.forceChangeableType == changeable.changeableType) return true;
  const auto row = changeable.GetChangeableObjectData();
  if (!row) return false;
  const auto isOwned = [&](const std::string& key) {
    // An empty key is ruled out first, or the default LookSwitch would match an empty entry in the
    // list.
    return (!key.empty() && key == how.forceKey) || TheSave().LobbyObjectData->HaveObject(key);
  };
  const auto& needed = row->NeedLobbyObjects;
  // With three looks and three needed decorations, look 1 asks for needed[1] alone. With three
  // looks and two decorations, both must be owned. An empty list passes the check below, so such a
  // kind needs nothing.
  if (_index != -1 && needed.size() == parentData.imageDatas.size()) return isOwned(needed[_index]);
  return std::ranges::all_of(needed, isOwned);
}

void ChangeableChildImageData::AddSpriteRenderers(const Ptr<Material>& material) {
  // The first call settles everything: it records resting positions and scales, so it must come
  // before the sprites move, and a material handed to a later call is not used.
  if (std::exchange(hasRenderers_, true)) return;
  CollectSprites(goList, _spriteRenderers);
  CollectSprites(goListOff, _spriteRenderersOff);
  ForEachChild(placeableListOff, [&](auto&, auto& child) {
    if (const auto sprite = child.GetSpriteRenderer()) _spriteRenderersOff.emplace_back(*sprite);
  });
  // Additional sprites join the look's own lists and so bounce and flash together with it.
  for (const auto& more : additionalDatas) {
    CollectSprites(more.goList, _spriteRenderers);
    CollectSprites(more.goListOff, _spriteRenderersOff);
  }
  AddSpriteFlash(material);
}

void ChangeableChildImageData::AddSpriteFlash(const Ptr<Material>& material) const {
  for (const auto* sprites : {&_spriteRenderers, &_spriteRenderersOff}) {
    for (const ChangeableChildImageFXData& sprite : *sprites) {
      SceneObject& object = sprite.spriteRenderer->Object();
      // A sprite can be in both lists or belong to several looks. The first pass gives it a flash,
      // and later ones leave that flash and its material alone.
      if (object.Find<SpriteFlash>()) continue;
      if (material) sprite.spriteRenderer->SetSharedMaterial(material);
      SpriteFlash& flash = object.Add<SpriteFlash>();
      flash.flashColor = Color::White.WithAlpha(0);
      flash.flashDuration = 1;
    }
  }
}

void ChangeableChildImageData::TryChangeFX(bool onOff) const {
  // What has just come into view bounces: the look's own sprites when it goes on, those it had
  // hidden when it goes off.
  for (const auto& sprite : onOff ? _spriteRenderers : _spriteRenderersOff) sprite.Bounce();
  for (const Ref<SceneObject>& object : onOff ? goList : goListOff) {
    if (object) UIPoolsManager::Instance->Spawn("FX/FX_PropInstall", true, &*object);
  }
}

void ChangeableChildImageData::ChangeFinished(bool onOff) const {
  for (const auto& sprite : onOff ? _spriteRenderers : _spriteRenderersOff) {
    if (const auto flash = sprite.ActiveFlash()) flash->Flash();
  }
}

void ChangeableChildImageData::TryFlashLoop(bool onOff) const {
  // Here onOff starts or stops the loop; it does not choose between the two lists as in
  // ChangeFinished.
  for (const auto& sprite : _spriteRenderers) {
    if (const auto flash = sprite.ActiveFlash()) flash->FlashLoop(onOff);
  }
}

// --- The sprite of a part

ChangeableChildFacade::ChangeableChildFacade(const Ref<SpriteRenderer>& renderer) {
  // Without a renderer rest_ stays empty, and the other methods then leave the sprite work out.
  if (!renderer) return;
  rest_.emplace(*renderer);
  defaultSprite = renderer->GetSprite();
}

void ChangeableChildFacade::Change(Ptr<Sprite> sprite, const Vector3& localPos) const {
  const Ref<SpriteRenderer> renderer = Renderer();
  if (!renderer) return;
  // Rollback disables the renderer of a part whose template has no sprite, so it has to be enabled
  // again here.
  renderer->SetEnabled(true);
  renderer->SetSprite(std::move(sprite));
  renderer->Object().SetLocalPosition(localPos);
}

void ChangeableChildFacade::Rollback() const {
  colorTweener.Kill();
  const Ref<SpriteRenderer> renderer = Renderer();
  if (!renderer) return;
  // This also stops the tweens on the object, so it comes before the position is set; a bounce
  // still running would move the sprite away again.
  ResetScale();
  renderer->Object().SetLocalPosition(rest_->localPos);
  renderer->SetSprite(defaultSprite);
  if (!defaultSprite) renderer->SetEnabled(false);
}

void ChangeableChildFacade::ResetScale() const {
  if (!Renderer()) return;
  StopTweens(Renderer()->Object(), true);
  Renderer()->Object().SetLocalScale(rest_->localScale);
}

void ChangeableChildFacade::SetOnOff(bool onOff) const {
  if (const auto renderer = Renderer()) renderer->SetEnabled(onOff);
}

void ChangeableChildFacade::SetAlpha(float alpha) const {
  if (const auto renderer = Renderer()) renderer->SetAlpha(alpha);
}

void ChangeableChildFacade::Flash() const {
  if (const auto flash = rest_ ? rest_->ActiveFlash() : nullptr) flash->Flash();
}

void ChangeableChildFacade::Bounce(std::optional<float> restY) const {
  if (rest_) rest_->Bounce(restY.value_or(rest_->localPos.y));
}

}  // namespace Vestra
