/*
 * Copies a tree of scene objects with its components and, on request, brings the copy to life.
 * TreeCopier first makes a counterpart of each object and component and enters it in a map from
 * original to copy. Only then does Copier fill the described fields, looking up each reference in
 * that map. The result stays stored until Enter puts it into a scene or below a parent, so fields
 * and placement are settled before its components wake.
 */
#include "platform/scenes/copy.h"

#include <algorithm>
#include <memory_resource>
#include <unordered_map>

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

// What a copied tree has in place of each object and component of the original.
using Copies = std::pmr::unordered_map<const Counted*, Counted*>;

// Copies described fields. References to what is among the copies point to the copy, all others to the same
// as before.
class Copier {
 public:
  explicit Copier(const Copies& copies) : copies_(copies) {}

  void CopyRecord(const Class& described, const void* from, void* to) const {
    // The hook takes a mutable pointer, so it may change the original, although that is const
    // here.
    described.BeforeWriting(const_cast<void*>(from));
    for (const Field& field : described.Fields()) {
      if (!field.compute) Copy(*field.type, field.In(from), field.In(to));
    }
    described.AfterReading(to);
  }

  void Copy(const Type& type, const void* from, void* to) const {
    // The kind counts only for types without assign. With it the value goes over in one call, and
    // no reference inside is redirected.
    if (type.assign) return type.assign(to, from);
    switch (type.kind) {
      case Kind::Record:
        return CopyRecord(type.described(), from, to);
      case Kind::Holder:
        return CopyContent(type, from, to);
      case Kind::List:
      case Kind::Map:
        return CopyItems(type, from, to);
      case Kind::Reference: {
        Counted* target = type.target(from);
        const auto copy = copies_.find(target);
        // Null is never a key of the map, so an empty reference takes the same way as one that
        // leads out of the tree.
        type.point(to, copy == copies_.end() ? target : copy->second);
        return;
      }
      default:
        Raise("a field of this kind cannot be copied");
    }
  }

 private:
  void CopyContent(const Type& type, const void* from, void* to) const {
    if (const void* content = type.content(from)) {
      Copy(*type.item, content, type.renew(to));
    } else {
      type.clear(to);
    }
  }

  void CopyItems(const Type& type, const void* from, void* to) const {
    struct Walk {
      const Copier& copier;
      const Type& type;
      void* to;
      std::size_t index = 0;
    } walk{*this, type, to};
    // The copy was just constructed and may hold default items, which would otherwise stand before
    // or among the copied ones.
    type.clear(to);
    type.walk(from, &walk, [](void* context, const void* key, void* value) {
      // The names are bound to the Walk itself, so index counts on from one call to the next: 0,
      // 1, 2.
      auto& [copier, type, to, index] = *static_cast<Walk*>(context);
      if (type.insert) Raise("a set of such values cannot be copied");
      void* place = type.kind == Kind::Map ? type.slot(to, key) : type.append(to, index++);
      copier.Copy(*type.item, value, place);
    });
  }

  const Copies& copies_;
};

// An object with two components and one bare child gives 3 + 1 = 4.
std::size_t CountAll(const SceneObject& object) {
  std::size_t count = 1 + object.Components().size();
  for (const Ptr<SceneObject>& child : object.Children()) count += CountAll(*child);
  return count;
}

class TreeCopier {
 public:
  // First all objects and components, then their fields: so every reference finds its target.
  Ptr<SceneObject> Copy(const SceneObject& original) {
    const std::size_t count = CountAll(original);
    // A monotonic buffer takes nothing back before its end, so tables that grow would leave their
    // old blocks behind. For unfilled_ the count is more than enough, as it holds components only.
    copies_.reserve(count);
    unfilled_.reserve(count);
    const Ptr<SceneObject> copy = CopyObject(original);
    for (const auto& [described, from, to] : unfilled_) Copier(copies_).CopyRecord(*described, from, to);
    return copy;
  }

 private:
  struct Unfilled {
    const Class* described;
    const Component* from;
    Counted* to;
  };

  Ptr<SceneObject> CopyObject(const SceneObject& original) {
    const Ptr<SceneObject> copy = New<SceneObject>(original.Name());
    copies_.emplace(&original, copy.Get());
    copy->SetActive(original.IsSwitchedOn());
    copy->SetLayer(original.Layer());
    copy->SetTag(original.Tag());
    copy->SetLocalPosition(original.LocalPosition());
    copy->SetLocalRotation(original.LocalRotation());
    copy->SetLocalScale(original.LocalScale());
    for (const Ptr<Component>& component : original.Components()) AttachCopy(*component, *copy);
    for (const Ptr<SceneObject>& child : original.Children()) {
      // Both sides are still stored, which SetParent demands, and the children of the copy get the
      // order of the original.
      CopyObject(*child)->SetParent(copy.Get(), Keep::Local);
    }
    return copy;
  }

  void AttachCopy(const Component& original, SceneObject& object) {
    const Class* described = ClassOf(original);
    // Raised before the copy enters a scene, so no half-made tree ever wakes.
    if (!described) Raise("{} has no description, so it cannot be copied", original.LogName());
    const Ptr<Counted> made = described->Make();
    copies_.emplace(&original, made.Get());
    unfilled_.push_back({described, &original, made.Get()});
    // The object is not awake, so this only stores the component; it wakes later, with its fields
    // filled.
    object.Attach(static_cast<Component&>(*made));
  }

  // Must stand before the two containers: members are destroyed in reverse order, and their memory
  // has to outlast them.
  std::pmr::monotonic_buffer_resource memory_;
  Copies copies_{&memory_};
  std::pmr::vector<Unfilled> unfilled_{&memory_};
};

SceneObject& Enter(const Ptr<SceneObject>& copy, SceneObject* parent, Keep keep) {
  // Only the root is renamed. A copy of a copy ends with "(Clone)(Clone)".
  copy->SetName(copy->Name() + "(Clone)");
  copy->Enter(parent, keep);
  return *copy;
}

}  // namespace

Ptr<SceneObject> CopyTree(const SceneObject& original) { return TreeCopier().Copy(original); }

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent, Keep keep) {
  return Enter(CopyTree(original), parent, keep);
}

SceneObject& Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                         SceneObject* parent) {
  const Ptr<SceneObject> copy = CopyTree(original);
  // Position and rotation are meant in the world and are converted before the copy wakes. Below an
  // unrotated, unscaled parent at {10, 0, 0}, {5, 5, 5} becomes {-5, 5, 5}.
  copy->SetLocalPosition(parent ? parent->ToLocal(position) : position);
  copy->SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
  return Enter(copy, parent, Keep::Local);
}

Component& InCopy(const Component& original, const SceneObject& copy) {
  const auto& components = original.Object().Components();
  // The component is recognized by its place in the list, so both objects must still have their
  // components in the same order.
  const auto place =
      std::ranges::find_if(components, [&](const auto& component) { return component == &original; });
  return *copy.Components()[place - components.begin()];
}

}  // namespace platform
