#include "platform/scenes/pool.h"

#include "platform/object/errors.h"
#include "platform/scenes/scene.h"

namespace platform {

namespace {

// Carried by every copy of a pool.
struct Pooled final : Component {
  explicit Pooled(const SceneObject& original) : original(original) {}
  const Ref<const SceneObject> original;
  bool idle = false;
};

// Where the idle copies of one original wait. The reference keeps its address, so no other one can take its
// place.
struct Shelf final : Component {
  explicit Shelf(const SceneObject& original) : original(original) {}
  const Ref<const SceneObject> original;
};

// All shelves stand below one hidden object that survives all loads.
SceneObject& Store() {
  static Ref<SceneObject> store;
  if (!store || store->IsDoomed()) {
    store = SceneObject::Make("Idle copies");
    store->SurviveLoads();
    store->SetActive(false);
  }
  return *store;
}

SceneObject& ShelfOf(const SceneObject& original) {
  SceneObject* found = nullptr;
  for (const Ptr<SceneObject>& shelf : Store().Children()) {
    const auto& kept = static_cast<const Shelf&>(*shelf->Components()[0]).original;
    if (!kept) {
      shelf->Destroy();  // nobody can ask for these copies any more
    } else if (kept == &original) {
      found = shelf.Get();
    }
  }
  if (found) return *found;
  SceneObject& shelf = SceneObject::Make(original.Name(), &Store());
  shelf.Add<Shelf>(original);
  return shelf;
}

// An idle copy, placed like its original in the active scene, still switched off. None when all are in use.
SceneObject* TakeIdle(const SceneObject& original) {
  const SceneObject& shelf = ShelfOf(original);
  for (int i = shelf.ChildCount(); i-- > 0;) {
    SceneObject& copy = shelf.Child(i);
    if (copy.IsDoomed()) continue;
    copy.SetParent(nullptr, Keep::Local);
    copy.MoveTo(Scenes::Active());
    copy.SetLocalPosition(original.LocalPosition());
    copy.SetLocalRotation(original.LocalRotation());
    copy.SetLocalScale(original.LocalScale());
    copy.Find<Pooled>()->idle = false;
    return &copy;
  }
  return nullptr;
}

SceneObject& Hand(SceneObject& copy) {
  copy.SetActive(true);
  return copy;
}

SceneObject& HandNew(SceneObject& copy, const SceneObject& original) {
  copy.Add<Pooled>(original);
  return Hand(copy);
}

}  // namespace

SceneObject& TakeCopy(const SceneObject& original, SceneObject* parent, Keep keep) {
  SceneObject* idle = TakeIdle(original);
  if (!idle) return HandNew(Instantiate(original, parent, keep), original);
  idle->SetParent(parent, keep);
  return Hand(*idle);
}

SceneObject& TakeCopy(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                      SceneObject* parent) {
  SceneObject* idle = TakeIdle(original);
  if (!idle) return HandNew(Instantiate(original, position, rotation, parent), original);
  idle->SetParent(parent, Keep::Local);
  idle->SetPosition(position);
  idle->SetRotation(rotation);
  return Hand(*idle);
}

void GiveBack(SceneObject& copy) {
  const Ref<Pooled> pooled = copy.Find<Pooled>();
  if (!pooled) return LogError("{} comes from no pool", copy.Name());
  if (pooled->idle) return LogError("{} was given back twice", copy.Name());
  if (!pooled->original) return copy.Destroy();
  pooled->idle = true;
  copy.SetActive(false);
  copy.SetParent(&ShelfOf(*pooled->original), Keep::Local);
}

}  // namespace platform
