/*
 * Holds the tree of scene objects together: birth, activity, destruction, order and placement.
 * Join puts an object below a parent or among the roots of a scene. A stored object sleeps until
 * Enter or WakeAll; once it is awake, components attached to it wake at once. Destroy only marks,
 * and DestroyDoomed later ends what is marked. World matrices are computed when asked for, after
 * Moved has declared them old.
 */
#include "platform/scenes/scene_object.h"

#include <algorithm>

#include "platform/container/need.h"
#include "platform/object/errors.h"
#include "platform/scenes/scene.h"
#include "platform/scenes/turns.h"

namespace platform {

namespace {

// References that own nothing: what has ended in another way meanwhile is empty here and is passed
// over.
std::vector<Ref<SceneObject>> doomedObjects;
std::vector<Ref<Component>> doomedComponents;

}  // namespace

SceneObject& SceneObject::Make(std::string name, SceneObject* parent) {
  const Ptr<SceneObject> object = New<SceneObject>(std::move(name));
  // From here the parent or the active scene owns the object, so the reference outlives the local
  // pointer.
  object->Enter(parent);
  return *object;
}

std::string SceneObject::PathText() const { return parent_ ? parent_->PathText() + "/" + name_ : name_; }

void SceneObject::SetLayerOfAll(int layer) {
  layer_ = layer;
  for (const Ptr<SceneObject>& child : children_) child->SetLayerOfAll(layer);
}

// --- Birth

void SceneObject::Enter(SceneObject* parent, Keep keep) {
  if (awake_ || parent_) Raise("{} is not stored on its own", PathText());
  // Only a root knows its scene; all others find it through their parents, so it is null beside a
  // parent.
  Join(parent, parent ? nullptr : &Scenes::Active(), keep);
  // Below a stored parent it stays asleep and wakes together with that tree.
  if (!parent || parent->awake_) WakeAll({this});
}

// Each step runs over all components before the next begins. So when one wakes, every other in
// these trees has had its needs injected, and none is switched on before all have woken.
void SceneObject::WakeAll(const std::vector<SceneObject*>& roots) {
  std::vector<Component*> components;
  for (SceneObject* root : roots) {
    root->FollowActivity();
    root->Collect(components);
  }
  Needs::TreeStands();
  for (Component* component : components) component->Inject();
  for (Component* component : components) component->Wake();
  for (Component* component : components) component->FollowActivity();
}

// Parents first, in the order in which they are stored.
void SceneObject::Collect(std::vector<Component*>& components) {
  // Set before any callback runs. A component that a callback adds is not in the collected list,
  // but Attach sees an awake object and wakes it.
  awake_ = true;
  for (const Ptr<Component>& component : components_) components.push_back(component.Get());
  for (const Ptr<SceneObject>& child : children_) child->Collect(components);
}

void SceneObject::Attach(Component& component) {
  if (ending_ || !IsAlive()) Raise("{} is being destroyed and takes no {}", name_, component.LogName());
  if (component.object_) Raise("{} belongs to an object already", component.LogName());
  component.object_ = this;
  components_.reserve(4);  // most objects have no more
  components_.push_back(component);
  ++componentVersion_;
  MarkChanged();
  // Components of a stored object wait for WakeAll.
  if (!awake_) return;
  component.Inject();
  component.Wake();
  component.FollowActivity();
}

// --- Activity

void SceneObject::SetActive(bool active) {
  switchedOn_ = active;
  FollowActivity();
}

void SceneObject::FollowActivity() {
  // The own switch is kept apart from the result. A child that is switched on below an inactive
  // parent is inactive, and comes back by itself when the parent does.
  const bool active = switchedOn_ && !ending_ && (!parent_ || parent_->activeInScene_);
  if (active == activeInScene_) return;
  std::vector<Component*> changed;
  SpreadActivity(active, changed);
  // The callbacks may change anything, so each component looks at what holds when its turn comes.
  for (Component* component : changed) component->FollowActivity();
}

void SceneObject::SpreadActivity(bool active, std::vector<Component*>& changed) {
  activeInScene_ = active;
  MarkChanged();
  for (const Ptr<Component>& component : components_) changed.push_back(component.Get());
  for (const Ptr<SceneObject>& child : children_) {
    // A branch that is switched off is inactive already and stays so whichever way its parent
    // changes.
    if (child->switchedOn_ && !child->ending_) child->SpreadActivity(active, changed);
  }
}

// --- Destruction

void SceneObject::Destroy() {
  if (doomed_ || ending_) return;
  doomed_ = true;
  doomedObjects.push_back(*this);
}

void Component::Destroy() {
  if (doomed_ || life_ == Life::Gone) return;
  doomed_ = true;
  doomedComponents.push_back(*this);
}

void DestroyDoomed() {
  // Those who go may doom others, but not keep the frame from ending.
  for (int round = 0; round < 10 && !(doomedObjects.empty() && doomedComponents.empty()); ++round) {
    // The list is exchanged for an empty one, so what is doomed meanwhile goes into the next
    // round. What remains after ten rounds waits for the next call.
    for (const Ref<SceneObject>& object : std::exchange(doomedObjects, {})) {
      if (object) object->DestroyNow();
    }
    for (const Ref<Component>& component : std::exchange(doomedComponents, {})) {
      if (component) component->DestroyNow();
    }
  }
}

bool SceneObject::IsDoomed() const { return doomed_ || ending_ || (parent_ && parent_->IsDoomed()); }

void SceneObject::DestroyNow() {
  if (ending_) return;
  // Set before FollowActivity, which then finds the object inactive and switches its components
  // off. They say goodbye while the object still has its place in the tree; only then does it
  // leave and let go of its parts.
  ending_ = true;
  FollowActivity();
  std::vector<SceneObject*> ended;
  SayGoodbye(ended);
  Leave();
  for (SceneObject* object : ended) {
    for (const Ptr<Component>& component : std::exchange(object->components_, {})) component->Release();
    for (const Ptr<SceneObject>& child : std::exchange(object->children_, {})) child->parent_ = nullptr;
    platform::End(*object);
  }
}

// What its callbacks move out in time survives, so each child is asked again when its turn comes.
void SceneObject::SayGoodbye(std::vector<SceneObject*>& ended) {
  ending_ = true;
  ended.push_back(this);
  // Both loops run over copies, because the callbacks may change the lists.
  for (const Ptr<Component>& component : std::vector(components_)) component->SayGoodbye();
  for (const Ptr<SceneObject>& child : std::vector(children_)) {
    if (child->parent_ == this && !child->ending_) child->SayGoodbye(ended);
  }
}

// Runs no callback of its own. Component::Destroy also does nothing once a component counts as
// gone.
void SceneObject::Silence() {
  for (const Ptr<Component>& component : components_) {
    component->LeaveTurns();
    component->life_ = Component::Life::Gone;
  }
  for (const Ptr<SceneObject>& child : children_) child->Silence();
}

// --- The tree

std::vector<Ptr<SceneObject>>* SceneObject::Siblings() const {
  if (parent_) return &parent_->children_;
  return scene_ ? &scene_->roots_ : nullptr;
}

void SceneObject::Leave() {
  // The list may hold the last pointer to this object, which must survive until the function
  // returns.
  const Ptr<SceneObject> keep(*this);
  if (auto* siblings = Siblings()) std::erase(*siblings, keep);
  if (parent_) parent_->ChildrenChanged();
  parent_ = nullptr;
  scene_ = nullptr;
}

void SceneObject::Join(SceneObject* parent, Scene* scene, Keep keep) {
  // Checked before Leave, so a refused object stays where it was.
  if (parent && (parent->ending_ || !parent->IsAlive())) {
    Raise("{} is being destroyed and takes no {}", parent->name_, name_);
  }
  const bool keepsWorld = keep == Keep::World;
  // Read while the old parent still holds; after Leave these would give other values.
  const Vector3 position = keepsWorld ? Position() : Vector3::Zero;
  const Quaternion rotation = keepsWorld ? Rotation() : Quaternion();
  const Vector3 scale = keepsWorld ? Scale() : Vector3::One;

  const Ptr<SceneObject> self(*this);
  Leave();
  parent_ = parent;
  scene_ = scene;
  if (auto* siblings = Siblings()) siblings->push_back(self);
  // Moved stops at an object whose matrix is old already. The reset makes it go on to the
  // children.
  worldIsOld_ = false;
  Moved();
  if (keepsWorld) {
    SetPosition(position);
    SetRotation(rotation);
    const Vector3 outer = parent ? parent->Scale() : Vector3::One;
    // A world scale of 2 below a parent with 4 gives 0.5. Where the parent has 0 no value could
    // keep the scale, so 0 is taken instead of dividing.
    const auto share = [](float own, float outer) { return outer == 0 ? 0 : own / outer; };
    SetLocalScale({share(scale.x, outer.x), share(scale.y, outer.y), share(scale.z, outer.z)});
  }
  // Also carries the change mark upward: if this object was marked before, MarkChanged stopped at
  // it and did not reach the new parent.
  if (parent_) parent_->ChildrenChanged();
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  if (parent == parent_) return;
  if (ending_ || !IsAlive()) Raise("{} is being destroyed and stays where it is", name_);
  if (parent && parent->IsBelow(*this)) Raise("{} cannot be put below itself", PathText());
  // Stored objects come into a scene through Enter, which wakes them; here both sides must be
  // awake or both stored.
  if (parent && parent->awake_ != awake_) Raise("{} is stored and cannot be put into a scene", name_);
  // Without a parent it becomes a root of the scene it is in, which need not be the active one. A
  // stored one then stands alone.
  Join(parent, parent ? nullptr : Root().scene_, keep);
  if (awake_) {
    for (const Ptr<Component>& component : std::vector(components_)) {
      Fence([&] { component->OnParentChange(keep); });
    }
  }
  // The new parent may be inactive where the old one was not, or the other way round.
  FollowActivity();
}

SceneObject& SceneObject::Root() { return parent_ ? parent_->Root() : *this; }
Scene* SceneObject::GetScene() const { return parent_ ? parent_->GetScene() : scene_; }

SceneObject& SceneObject::Child(int index) const {
  if (index < 0 || index >= ChildCount())
    Raise("{} has {} children and no number {}", name_, ChildCount(), index);
  return *children_[index];
}

void SceneObject::DetachChildren() {
  // Over a copy, as each child takes itself out of children_.
  for (const Ptr<SceneObject>& child : std::vector(children_)) child->SetParent(nullptr, Keep::World);
}

void SceneObject::MoveTo(Scene& scene) {
  if (parent_) Raise("{} has a parent, with which it is unloaded", PathText());
  // The local values of a root are its world values, so nothing moves.
  if (scene_ != &scene) Join(nullptr, &scene, Keep::Local);
}

void SceneObject::SurviveLoads() { MoveTo(Scenes::Persistent()); }

bool SceneObject::IsBelow(const SceneObject& other) const {
  // An object counts as below itself, so SetParent also refuses to make it its own parent.
  return this == &other || (parent_ && parent_->IsBelow(other));
}

int SceneObject::SiblingIndex() const {
  const auto* siblings = Siblings();
  if (!siblings) return 0;
  const auto own = std::ranges::find_if(*siblings, [this](const auto& sibling) { return sibling == this; });
  return static_cast<int>(own - siblings->begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto* siblings = Siblings();
  if (!siblings) return;
  const auto from = siblings->begin() + SiblingIndex();
  // Among three siblings -1 becomes 0 and 99 becomes 2. The list holds at least this object, so
  // the upper bound is never below 0.
  const auto to = siblings->begin() + std::clamp<int>(index, 0, static_cast<int>(siblings->size()) - 1);
  if (from < to) {
    // Moving A to 2 in A B C D gives B C A D; in the other branch, moving D to 1 gives A D B C.
    // The others keep their order.
    std::rotate(from, from + 1, to + 1);
  } else {
    std::rotate(to, from, from + 1);
  }
  if (parent_) parent_->ChildrenChanged();
}

void SceneObject::MoveLast() {
  if (const auto* siblings = Siblings()) SetSiblingIndex(static_cast<int>(siblings->size()) - 1);
}

Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
  // Without a slash find gives npos, the largest value, and min turns it into the whole length.
  // "Row1/Name" gives 4, so the name is "Row1" and the rest "Name".
  const std::size_t end = std::min(path.find('/'), path.size());
  const std::string_view name = path.substr(0, end);
  for (const Ptr<SceneObject>& child : children_) {
    // Names of siblings mostly begin alike: "Row1", "Row2".
    if (child->name_.size() != end || (end > 0 && child->name_.back() != name.back())) continue;
    if (child->name_ != name) continue;
    if (end == path.size()) return child;
    // If the rest of the path is not below this child, a later sibling of the same name is tried.
    if (const Ref<SceneObject> found = child->FindChild(path.substr(end + 1))) return found;
  }
  return {};
}

Ref<SceneObject> SceneObject::FindParent(std::string_view name) const {
  for (SceneObject* parent = parent_; parent; parent = parent->parent_) {
    if (parent->name_ == name) return parent;
  }
  return {};
}

bool SceneObject::Search(Where where, Inactive inactive, void* found, Visitor visit) const {
  // Only the components are passed over; the search goes on, since a parent of an inactive object
  // may be active.
  if (inactive == Inactive::Include || activeInScene_) {
    for (const Ptr<Component>& component : components_) {
      if (visit(*component, found)) return true;
    }
  }
  if (where == Where::Above) return parent_ && parent_->Search(where, inactive, found, visit);
  if (where == Where::Here) return false;
  return std::ranges::any_of(
      children_, [&](const Ptr<SceneObject>& child) { return child->Search(where, inactive, found, visit); });
}

// --- Place, rotation and scale

void SceneObject::MarkChanged() const {
  // Whoever is marked has marked parents up to the root, so the climb can stop at the first mark.
  for (const SceneObject* object = this; object && !object->changed_; object = object->parent_) {
    object->changed_ = true;
  }
}

void SceneObject::ForgetChanges() const {
  // By the same rule nothing below an unmarked object is marked, and the branch is skipped.
  if (!changed_) return;
  changed_ = false;
  for (const Ptr<SceneObject>& child : children_) child->ForgetChanges();
}

void SceneObject::ChildrenChanged() const {
  MarkChanged();
  if (!awake_) return;
  for (const Ptr<Component>& component : std::vector(components_)) {
    Fence([&] { component->OnChildrenChange(); });
  }
}

void SceneObject::Moved() const {
  MarkChanged();
  // A child can only have a fresh matrix after its parents have, because World asks them first. So
  // below an old one all are old already.
  if (worldIsOld_) return;
  worldIsOld_ = true;
  for (const Ptr<SceneObject>& child : children_) child->Moved();
}

const Matrix& SceneObject::World() const {
  if (worldIsOld_) {
    world_ = Matrix::Of(position_, rotation_, scale_);
    if (parent_) world_ = parent_->World() * world_;
    worldIsOld_ = false;
  }
  return world_;
}

void SceneObject::SetLocalPosition(const Vector3& position) {
  // Setting the same value marks nothing as changed and keeps the matrices.
  if (position == position_) return;
  position_ = position;
  Moved();
}
void SceneObject::SetLocalRotation(const Quaternion& rotation) {
  if (rotation == rotation_) return;
  rotation_ = rotation;
  Moved();
}
void SceneObject::SetLocalScale(const Vector3& scale) {
  if (scale == scale_) return;
  scale_ = scale;
  Moved();
}

void SceneObject::SetPosition(const Vector3& position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}
Quaternion SceneObject::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }
void SceneObject::SetRotation(const Quaternion& rotation) {
  // Undoes what Rotation puts in front: the parent's rotation times this local one gives the
  // wanted rotation again.
  SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}

// How long the axes have become along the object's own rotation: so a mirrored one keeps its sign.
Vector3 SceneObject::Scale() const {
  // An unrotated root with the scale {-1, 1, 1} has {-1, 0, 0} as its right axis. The dot product
  // with {1, 0, 0} gives -1, where the length would give 1.
  const Matrix& world = World();
  const Quaternion rotation = Rotation();
  return {Dot(world.right, rotation * Vector3::Right), Dot(world.up, rotation * Vector3::Up),
          Dot(world.forward, rotation * Vector3::Forward)};
}

}  // namespace platform
