#include "lobby/map/changeables/changeable_authoring.h"

#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/placeable_child_facade.h"
#include "platform/object/described.h"
#include "platform/shapes/collider.h"
#include "scene/chance.h"
#include "scene/effects/sprite_flash.h"
#include "scene/game_log.h"
#include "scene/helpers/collections.h"
#include "scene/placeables/placeable_obj_facade.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeableAuthoring) {
  using Self = ChangeableAuthoring;
  BASE(Component);
  FIELDS(testLocalPos);
  OPERATIONS(Test_Init, Test_CheckEmptyData, Test_ResetTargetOrders, Test_InitLocalPos, Test_MovePosToCenter);
  OPERATIONS(Test_AddEmptyDataWithDisableAddtionalObjects, Test_AddDisableTargetRendererData, Test_SetPos);
  described.AddOperation("Test_AddEmptyDataWithDisableObjects",
                         static_cast<void (Self::*)() const>(&Self::Test_AddEmptyDataWithDisableObjects));
  described.AddOperation("Test_MovePos", static_cast<void (Self::*)()>(&Self::Test_MovePos));
}

namespace {

using Look = ChangeableChildImageData;

void CollectBelow(const SceneObject& object, Inactive inactive, SceneObjects& all) {
  for (const Ptr<SceneObject>& child : object.Children()) {
    if (inactive == Inactive::Skip && !child->IsSwitchedOn()) continue;
    all.push_back(child);
    CollectBelow(*child, inactive, all);
  }
}

Vector3 MiddleOf(const SceneObjects& objects) {
  Vector3 sum;
  for (const Ref<SceneObject>& object : objects) sum = sum + object->Position();
  return sum / static_cast<float>(objects.size());
}

Look LookOf(const SpriteRenderer& renderer, Ptr<Sprite> image) {
  Look look;
  look.image = std::move(image);
  look.localPos = renderer.Object().LocalPosition();
  return look;
}

std::vector<Ref<PlaceableChildFacade>> PlaceablesShowing(const Ptr<Sprite>& sprite,
                                                         const SceneObject& parent) {
  auto children = parent.FindAllBelow<PlaceableChildFacade>(Inactive::Include);
  std::erase_if(children, [&](const auto& child) { return child->GetMainSprite() != sprite; });
  return children;
}

// The lowest sorting order of what a look hides.
int OrderBelow(const Look& look) {
  int lowest = 100;
  for (const Ref<PlaceableObjFacade>& placeable : look.placeableListOff) {
    for (const auto& child : placeable->GetChildList()) lowest = std::min(lowest, child->GetInitOrder());
  }
  if (!look.placeableListOff.empty()) return lowest;
  for (const Ref<SceneObject>& object : look.goListOff) {
    for (const auto& sprite : object->FindAllBelow<SpriteRenderer>())
      lowest = std::min(lowest, sprite->SortingOrder());
  }
  return lowest;
}

void Renumber(const Look& look, const std::string& parent, int order) {
  const auto isNamed = [&](const SceneObject* object) { return object && object->Name() == parent; };
  std::vector<Ref<SpriteRenderer>> sprites;
  for (const Ref<SceneObject>& object : look.goList) {
    const SceneObject* const above = object ? object->Parent() : nullptr;
    if (!above || !(isNamed(above) || isNamed(above->Parent()))) continue;
    for (const auto& sprite : object->FindAllBelow<SpriteRenderer>()) AppCommonUtils::TryAdd(sprites, sprite);
  }
  std::ranges::stable_sort(sprites, {}, [](const auto& sprite) { return sprite->SortingOrder(); });
  for (const Ref<SpriteRenderer>& sprite : sprites) sprite->SetSortingOrder(order++);
}

}  // namespace

std::vector<ChangeableChildData>& ChangeableAuthoring::Parts() const {
  return Object().Find<ChangeablePressInteractionObj>()->changeableChildDatas;
}

void ChangeableAuthoring::Test_Init() {
  SceneObject& object = Object();
  if (object.ChildCount() == 0 && object.Find<SpriteRenderer>()) {
    SceneObject& wrap = SceneObject::Make(object.Name(), object.Parent());
    wrap.SetLocalPosition(object.LocalPosition());
    wrap.SetSiblingIndex(object.SiblingIndex());
    object.SetParent(&wrap, Keep::World);
  }
  Parts().assign(1, {.imageDatas = std::vector<Look>(1)});
  CollectBelow(object, Inactive::Skip, Parts().front().imageDatas.front().goList);
}

void ChangeableAuthoring::Test_CheckEmptyData() const {
  const auto tidy = [](SceneObjects& list, std::string_view name) {
    for (auto gone = std::erase_if(list, std::logical_not()); gone > 0; --gone)
      AppUtils::Error(Format("[Changeable] {} has Empty", name));
  };
  for (ChangeableChildData& part : Parts()) {
    for (Look& look : part.imageDatas) {
      tidy(look.goList, "goList");
      tidy(look.goListOff, "goListOff");
    }
  }
}

void ChangeableAuthoring::Test_AddSpriteRenderer(SpriteRenderer& added) const {
  ChangeableChildData part;
  if (!Parts().empty()) part = {added, Parts().front().imageDatas};
  for (Look& look : part.imageDatas) {
    look.localPos = added.Object().LocalPosition();
    if (look.appearFXData) look.appearFXData->appearTime = ChangeableChildAppearFXData().appearTime;
  }
  Parts().push_back(std::move(part));
}

void ChangeableAuthoring::Test_AddSpriteFlash(const Ptr<Material>& material) const {
  for (ChangeableChildData& part : Parts()) {
    for (Look& look : part.imageDatas) look.AddSpriteRenderers(material);
  }
}

// A look that hides nothing begins where the lowest of those begins that hide plain objects.
void ChangeableAuthoring::Test_ResetTargetOrders(std::string parent) const {
  for (const ChangeableChildData& part : Parts()) {
    int base = 100;
    std::vector<const Look*> hidingNothing;
    for (const Look& look : part.imageDatas) {
      if (look.placeableListOff.empty() && look.goListOff.empty()) {
        hidingNothing.push_back(&look);
        continue;
      }
      const int start = OrderBelow(look);
      if (look.placeableListOff.empty()) base = std::min(base, start);
      Renumber(look, parent, start);
    }
    for (const Look* look : hidingNothing) Renumber(*look, parent, base);
  }
}

// --- Flowers

template <class Deed>
void ChangeableAuthoring::ForEachFlowerPart(Deed deed) const {
  for (ChangeableChildData& part : Parts()) {
    if (part.imageDatas.empty()) {
      AppUtils::Error("无花样例数据");
    } else {
      deed(part);
    }
  }
}

void ChangeableAuthoring::Test_AddSpriteToFlower(const Sprite& added) const {
  const auto showsIt = [&](const Look& look) { return look.image && look.image->Name() == added->Name(); };
  ForEachFlowerPart([&](ChangeableChildData& part) {
    if (std::ranges::any_of(part.imageDatas, showsIt)) return AppUtils::Error("花已经在那里了");
    const Look& first = part.imageDatas.front();
    Look look;
    look.image = added;
    look.spriteAfter = first.spriteAfter;
    look.localPos = first.localPos;
    look.goList = first.goList;
    look.goListOff = first.goListOff;
    part.imageDatas.push_back(std::move(look));
  });
}

void ChangeableAuthoring::Test_AddWitheredFlower(const Sprite& after) const {
  ForEachFlowerPart([&](ChangeableChildData& part) {
    for (Look& look : part.imageDatas) look.spriteAfter = after;
  });
}

void ChangeableAuthoring::Test_InitLocalPos() const {
  ForEachFlowerPart([](ChangeableChildData& part) {
    for (Look& look : part.imageDatas) look.localPos = part.spriteRenderer->Object().LocalPosition();
  });
}

// --- One more look

template <class Deed>
void ChangeableAuthoring::AddLook(Deed copyFromFirst) const {
  if (Parts().empty()) Parts().emplace_back();
  std::vector<Look>& looks = Parts().front().imageDatas;
  Look look;
  if (!looks.empty()) copyFromFirst(looks.front(), look);
  looks.push_back(std::move(look));
}

void ChangeableAuthoring::Test_AddEmptyDataWithDisableObjects() const {
  AddLook([](const Look& first, Look& look) {
    look.goListOff = first.goListOff;
    look.placeableListOff = first.placeableListOff;
  });
}

void ChangeableAuthoring::Test_AddEmptyDataWithDisableAddtionalObjects() const {
  Test_AddEmptyDataWithDisableObjects();
  std::vector<Look>& looks = Parts().front().imageDatas;
  for (const auto& more : std::vector(looks.front().additionalDatas)) {
    ChangeableChildAdditionalData& copy = looks.back().additionalDatas.emplace_back();
    copy.changeableType = more.changeableType;
    copy.goListOff = more.goListOff;
  }
}

void ChangeableAuthoring::Test_AddDisableTargetRendererData() const {
  AddLook([&](const Look&, Look& look) {
    for (const ChangeableChildData& part : Parts()) {
      if (!part.spriteRenderer || !part.spriteRenderer->Object().Find<PlaceableChildFacade>()) continue;
      const SceneObject* const parent = part.spriteRenderer->Object().Parent();
      if (const auto placeable = parent ? parent->Find<PlaceableObjFacade>() : nullptr)
        AppCommonUtils::TryAdd(look.placeableListOff, placeable);
    }
  });
}

void ChangeableAuthoring::Test_AddEmptyDataWithDisableObjects(int index) const {
  for (ChangeableChildData& part : Parts()) {
    if (!part.spriteRenderer) continue;
    const Look now = LookOf(*part.spriteRenderer, part.spriteRenderer->GetSprite());
    std::vector<Look>& looks = part.imageDatas;
    if (std::ssize(looks) == index) {
      looks.push_back(now);
    } else if (std::ssize(looks) == index + 1 && looks.back().goList.empty()) {
      looks.back().image = now.image;
      looks.back().localPos = now.localPos;
    }
  }
}

// --- All placeables that show one sprite

void ChangeableAuthoring::Test_CustomLobbyFromTo(bool isClear, const Sprite& from, Sprite to,
                                                 const Sprite& to2, const Ref<SceneObject>& targetParent,
                                                 int targetIndex) const {
  if (!from || !to || !targetParent) return;
  if (targetIndex < 0) return AppUtils::Error(Format("用 sprite 替换所有东西 {}按索引设置失败", targetIndex));
  if (to2 && AppUtils::RandomBool()) to = to2;
  if (isClear) Parts().clear();
  const auto place = static_cast<std::size_t>(targetIndex);
  for (const Ref<PlaceableChildFacade>& child : PlaceablesShowing(from, *targetParent)) {
    const Ref<SpriteRenderer> renderer = child->GetSpriteRenderer();
    auto part = std::ranges::find(Parts(), renderer, &ChangeableChildData::spriteRenderer);
    if (part == Parts().end()) part = Parts().insert(part, {renderer, std::vector<Look>(place)});
    std::vector<Look>& looks = part->imageDatas;
    if (looks.size() <= place) looks.resize(place + 1, LookOf(*renderer, renderer->GetSprite()));
    looks[place].image = to;
    looks[place].localPos = renderer->Object().LocalPosition();
  }
}

void ChangeableAuthoring::Test_CustomLobbyFromTo(const Sprite& from, const Ref<SceneObject>& targetParent) {
  if (!from || !targetParent) return;
  for (const Ref<PlaceableChildFacade>& child : PlaceablesShowing(from, *targetParent))
    child->GetSpriteRenderer()->Object().FindOrAdd<SpriteFlash>();
}

// --- Moving the object

void ChangeableAuthoring::MoveWithout(const SceneObjects& staying, const Vector3& to) const {
  std::vector<Vector3> places;
  for (const Ref<SceneObject>& object : staying) places.push_back(object->Position());
  Object().SetPosition(to);
  for (std::size_t i = 0; i < staying.size(); ++i) staying[i]->SetPosition(places[i]);
}

void ChangeableAuthoring::Test_MovePosToCenter() const {
  if (Parts().empty() || Parts().front().imageDatas.empty()) return;
  const SceneObjects& shown = Parts().front().imageDatas.front().goList;
  if (!shown.empty()) MoveWithout(shown, MiddleOf(shown));
}

void ChangeableAuthoring::Test_MovePos(const Ref<SceneObject>& target) const {
  SceneObjects below;
  CollectBelow(Object(), Inactive::Include, below);
  if (!target && below.empty()) return;
  for (const Ref<SceneObject>& object : below) object->SetParent(&Object(), Keep::World);
  MoveWithout(below, target ? target->Position() : MiddleOf(below));
}

void ChangeableAuthoring::Test_SetPos() { testLocalPos = Object().LocalPosition(); }

void ChangeableAuthoring::Test_MovePos() {
  const Vector3 back = testLocalPos - Object().LocalPosition();
  for (const Ref<Collider>& collider : Object().FindAll<Collider>())
    collider->SetOffset(collider->Offset() + back.XY());
  for (ChangeableChildData& part : Parts()) {
    if (part.spriteRenderer && &part.spriteRenderer->Object() == &Object()) continue;
    for (Look& look : part.imageDatas) look.localPos = look.localPos + back;
  }
  for (const Ptr<SceneObject>& child : Object().Children())
    child->SetLocalPosition(child->LocalPosition() + back);
  Test_SetPos();
}

}  // namespace Vestra
