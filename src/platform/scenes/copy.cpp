#include "platform/scenes/copy.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

class Copier {
 public:
  explicit Copier(const Copies& copies) : copies_(copies) {}

  void CopyRecord(const Class& described, const void* from, void* to) const {
    described.BeforeWriting(const_cast<void*>(from));
    for (const Field& field : described.Fields()) {
      if (!field.compute) Copy(*field.type, field.In(from), field.In(to));
    }
    described.AfterReading(to);
  }

  void Copy(const Type& type, const void* from, void* to) const {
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
    type.clear(to);
    type.walk(from, &walk, [](void* context, const void* key, void* value) {
      auto& [copier, type, to, index] = *static_cast<Walk*>(context);
      if (type.insert) Raise("a set of such values cannot be copied");
      void* place = type.kind == Kind::Map ? type.slot(to, key) : type.append(to, index++);
      copier.Copy(*type.item, value, place);
    });
  }

  const Copies& copies_;
};

Ptr<SceneObject> CopyObjects(const SceneObject& original, Copies& copies) {
  const Ptr<SceneObject> copy = New<SceneObject>(original.Name());
  copies[&original] = copy.Get();
  copy->SetActive(original.IsSwitchedOn());
  copy->SetLayer(original.Layer());
  copy->SetTag(original.Tag());
  copy->SetLocalPosition(original.LocalPosition());
  copy->SetLocalRotation(original.LocalRotation());
  copy->SetLocalScale(original.LocalScale());
  for (const Ptr<Component>& component : original.Components()) {
    const Class* described = ClassOf(*component);
    if (!described) Raise("{} has no description, so it cannot be copied", component->LogName());
    const Ptr<Counted> made = described->Make();
    copies[component.Get()] = made.Get();
    copy->Attach(static_cast<Component&>(*made));
  }
  for (const Ptr<SceneObject>& child : original.Children()) {
    CopyObjects(*child, copies)->SetParent(copy.Get(), Keep::Local);
  }
  return copy;
}

void CopyAllFields(const SceneObject& original, const SceneObject& copy, const Copies& copies) {
  for (std::size_t i = 0; i < original.Components().size(); ++i) {
    CopyFields(*original.Components()[i], *copy.Components()[i], copies);
  }
  for (int i = 0; i < original.ChildCount(); ++i) CopyAllFields(original.Child(i), copy.Child(i), copies);
}

SceneObject& Enter(const Ptr<SceneObject>& copy, SceneObject* parent, Keep keep) {
  copy->SetName(copy->Name() + "(Clone)");
  copy->Enter(parent, keep);
  return *copy;
}

}  // namespace

void CopyFields(const Counted& from, Counted& to, const Copies& copies) {
  const Class* described = ClassOf(from);
  if (!described) Raise("a class without a description cannot be copied");
  Copier(copies).CopyRecord(*described, &from, &to);
}

Ptr<SceneObject> CopyTree(const SceneObject& original) {
  Copies copies;
  const Ptr<SceneObject> copy = CopyObjects(original, copies);
  CopyAllFields(original, *copy, copies);
  return copy;
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent, Keep keep) {
  return Enter(CopyTree(original), parent, keep);
}

SceneObject& Instantiate(const SceneObject& original, const Vector3& position, const Quaternion& rotation,
                         SceneObject* parent) {
  const Ptr<SceneObject> copy = CopyTree(original);
  copy->SetLocalPosition(parent ? parent->ToLocal(position) : position);
  copy->SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
  return Enter(copy, parent, Keep::Local);
}

Component& InCopy(const Component& original, const SceneObject& copy) {
  const auto& components = original.Object().Components();
  const auto place =
      std::ranges::find_if(components, [&](const auto& component) { return component == &original; });
  return *copy.Components()[place - components.begin()];
}

}  // namespace platform
